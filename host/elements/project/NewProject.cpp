#include "host/elements/project/NewProject.h"

#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/components/Family.h"
#include "host/elements/shells/HostObjAttr.h"

namespace {

constexpr double mm(double millimetres) { return millimetres / 1000 * kFeetPerMetre; }
constexpr double kDegree = kPi / 180;

// Lengths of dashes and spaces in turn, in millimetres on paper. 0 is a dot.
struct LinePatternRow {
    const char* name;
    std::vector<double> lengths;
};
const LinePatternRow kLinePatterns[] = {
    {"Dash", {3, 1.5}},
    {"Dot", {0, 1}},
    {"Dash Dot", {6, 1.5, 0, 1.5}},
    {"Dash Dot Dot", {6, 1.5, 0, 1.5, 0, 1.5}},
    {"Centre", {12, 2, 3, 2}},
    {"Hidden", {1.5, 1.5}},
};

// Parallel lines: their angle in degrees, and their distance in millimetres.
struct HatchLines {
    double angle, distance;
};
struct FillPatternRow {
    const char* name;
    FillPatternTarget target;
    std::vector<HatchLines> lines;
};
const FillPatternRow kFillPatterns[] = {
    {"Solid Fill", FillPatternTarget::Drafting, {}},
    {"Diagonal Up", FillPatternTarget::Drafting, {{45, 1.5}}},
    {"Diagonal Down", FillPatternTarget::Drafting, {{135, 1.5}}},
    {"Diagonal Crossed", FillPatternTarget::Drafting, {{45, 3}, {135, 3}}},
    {"Horizontal", FillPatternTarget::Drafting, {{0, 1.5}}},
    {"Vertical", FillPatternTarget::Drafting, {{90, 1.5}}},
    {"Tiles 300 mm", FillPatternTarget::Model, {{0, 300}, {90, 300}}},
    {"Boards 150 mm", FillPatternTarget::Model, {{0, 150}}},
};

struct MaterialRow {
    const char* name;
    PackedColor color;
    float transparency;
    const char* cutPattern;
};
constexpr MaterialRow kMaterials[] = {
    {"Default", packColor(127, 127, 127), 0, ""},
    {"Default Wall", packColor(200, 200, 200), 0, "Diagonal Up"},
    {"Default Floor", packColor(160, 160, 160), 0, "Diagonal Down"},
    {"Default Roof", packColor(150, 90, 70), 0, "Diagonal Down"},
    {"Default Glazing", packColor(170, 210, 230), 0.7f, ""},
};

struct TypeRow {
    const char* name;
    ElementId category;
    double widthMm;
    const char* material;
    std::unique_ptr<HostObjAttr> (*make)(double width);
};
template <class Type>
std::unique_ptr<HostObjAttr> makeType(double width) {
    return std::make_unique<Type>(width);
}
// The first type of a category is the default for new elements.
constexpr TypeRow kTypes[] = {
    {"Wall 200 mm", OST_Walls, 200, "Default Wall", makeType<BasicWallType>},
    {"Wall 100 mm", OST_Walls, 100, "Default Wall", makeType<BasicWallType>},
    {"Floor 300 mm", OST_Floors, 300, "Default Floor", makeType<FloorAttributes>},
    {"Roof 300 mm", OST_Roofs, 300, "Default Roof", makeType<RoofAttributes>},
    {"Ceiling 50 mm", OST_Ceilings, 50, "Default", makeType<CeilingAttributes>},
};

void addPatterns(StyleSettings& styles) {
    for (const LinePatternRow& row : kLinePatterns) {
        LinePattern pattern{row.name};
        for (std::size_t i = 0; i < row.lengths.size(); ++i) {
            const LineSeg::Kind drawn = row.lengths[i] > 0 ? LineSeg::Dash : LineSeg::Dot;
            pattern.segments.push_back({i % 2 ? LineSeg::Space : drawn, mm(row.lengths[i])});
        }
        styles.getLinePatternTableForWrite()->add(std::move(pattern));
    }
    for (const FillPatternRow& row : kFillPatterns) {
        FillPattern pattern{row.name, row.target};
        for (const HatchLines& lines : row.lines)
            pattern.grids.push_back({.angle = lines.angle * kDegree, .deltas = {0, mm(lines.distance)}});
        styles.getFillPatternTableForWrite()->add(std::move(pattern));
    }
}

void addMaterials(StyleSettings& styles) {
    for (const MaterialRow& row : kMaterials) {
        const ElementId pattern = styles.getFillPatternTable()->findByName(row.cutPattern);
        styles.getMaterialTableForWrite()->add(
            {.name = row.name, .color = row.color, .transparency = row.transparency, .cutPatternId = pattern});
    }
}

void addTypes(ADocument& document) {
    for (const TypeRow& row : kTypes) {
        HostObjAttr& type = document.add(row.make(mm(row.widthMm)));
        const ElementId material = document.getStyleSettings()->getMaterialTable()->findByName(row.material);
        type.setCompoundStructure(
            CompoundStructure({{mm(row.widthMm), MaterialFunctionAssignment::Structure, material}}));
        type.setName(row.name);
        if (!document.getDefaultTypeId(row.category).isValid()) document.setDefaultTypeId(row.category, type.getId());
    }
    Family& roomTag = document.add(std::make_unique<Family>("Room Tag", OST_RoomTags));
    document.setDefaultTypeId(OST_RoomTags, roomTag.createSymbol().getId());
    document.setDefaultTypeId(OST_TextNotes, document.add(std::make_unique<TextNoteAttributes>("Text 2.5 mm")).getId());
}

}    // namespace

std::unique_ptr<ADocument> createNewProject() {
    auto document = std::make_unique<ADocument>();
    addPatterns(*document->getStyleSettingsForWrite());
    addMaterials(*document->getStyleSettingsForWrite());
    addTypes(*document);
    return document;
}
