// Furniture, equipment and other additions to the sample building.
#include "host/document/model/Groups.h"
#include "host/document/model/Parameters.h"
#include "host/elements/circulation/Stairs.h"
#include "host/elements/components/NewFamily.h"
#include "host/elements/project/SampleBuilding.h"
#include "host/elements/shells/Rebar.h"

namespace {

// Adds an I profile of 0.5 x 0.8, extruded along x. It starts at the origin, which is in the middle of its lower edge.
void addSteelProfile(ADocument& document, const Family& family, double length) {
    std::vector<XYZ> outline;
    for (const UV corner : {UV{0.25, 0}, UV{0.25, 0.05}, UV{0.02, 0.05}, UV{0.02, 0.75}, UV{0.25, 0.75}, UV{0.25, 0.8}})
        outline.push_back({0, corner.u, corner.v});
    for (int i = 5; i >= 0; --i) outline.push_back({0, -outline[i].y, outline[i].z});
    addPrism(document, family, CurveLoop::polygon(outline), {length, 0, 0});
}

}    // namespace

FamilyInstance& SampleBuilding::place(Family& family, const Trf& trf) {
    const std::vector<ElementId> symbols = family.collectExistingMasterIds();
    const FamilySymbol& symbol =
        symbols.empty() ? family.createSymbol() : *document.getElementAs<FamilySymbol>(symbols[0]);
    return FamilyInstance::create(document, symbol, trf, ground.getId());
}

FamilyInstance& SampleBuilding::addGardenWall() {
    Family& family = document.add(std::make_unique<Family>("Garden wall", OST_Walls));
    family.setTraits({.isInPlace = true});
    addBox(document, family, {0, 34, 0}, {20, 1, 3});
    addBox(document, family, {0, 34.25, 3}, {20, 0.5, 3});
    mustWork(finishFamilyImplForIFC(document, family.getId(), ground.getId()));
    FamilyInstance& wall = *document.getElementAs<FamilyInstance>(
        document.getElementAs<FamilySymbol>(family.getOwnerSymbolId())->getOwnerInstanceId());
    mustWork(FamilyInstance::create(document, window, Trf::translation({10, 34.5, 1}), ground.getId())
                 .setHostId(wall.getId()));
    return wall;
}

BaseRailing& SampleBuilding::addRailing() {
    const auto makeBox = [](const XYZ& from, const XYZ& size) {
        auto box = std::make_unique<Geometry>();
        const CurveLoop outline = rectangle(from, size.x, size.y);
        mustWork(box->extrudeCurveLoops({&outline, 1}, kUp, size.z));
        return box;
    };
    auto graphics = std::make_unique<GRep>();
    graphics->attachSubNode(makeBox({0, -3, 3}, {12.1, 0.1, 0.1}));
    auto baluster = std::make_shared<GRep>();
    baluster->attachSubNode(makeBox({0, -3, 0}, {0.1, 0.1, 3}));
    graphics->attachSubNode(
        std::make_unique<GInstanceArray>(std::move(baluster), Trf(), Trf::translation({1, 0, 0}), 13));
    BaseRailing& newRailing = document.add(std::make_unique<BaseRailing>(std::move(graphics)));
    newRailing.setName("Railing");
    newRailing.setAssocLevelId(ground.getId());
    return newRailing;
}

// Adds a column on a reinforced footing to the barn, and a steel post. They carry a beam, which a brace supports.
void SampleBuilding::addStructure() {
    Family& columns = createEmptyFamilyOfCategoryInDocument(document, OST_Columns, "Column");
    addBox(document, columns, {-0.5, -0.5, 0}, {1, 1, 8});
    place(columns, Trf::translation({-16, 10, 0}));
    Family& footings = document.add(std::make_unique<Family>("Footing", OST_StructuralFoundations));
    addBox(document, footings, {-1.5, -1.5, -1}, {3, 3, 1});
    place(footings, Trf::translation({-16, 10, 0}));
    for (const double y : {9., 10., 11.})
        document.add(std::make_unique<Rebar>(GLine({-17.3, y, -0.8}, {-14.7, y, -0.8}), 0.05))
            .setAssocLevelId(ground.getId());

    Family& beams = document.add(std::make_unique<Family>("Steel beam", OST_StructuralFraming));
    addSteelProfile(document, beams, 19);
    place(beams, Trf({0, 1, 0}, {-1, 0, 0}, kUp, {-16, 0.5, 8})).setStructType(StructuralType::Beam);
    Family& posts = createEmptyFamilyOfCategoryInDocument(document, OST_StructuralColumns, "Steel post");
    addBox(document, posts, {-0.2, -0.2, 0}, {0.4, 0.4, 8});
    place(posts, Trf::translation({-16, 1, 0})).setStructType(StructuralType::Column);

    Family& braces = document.add(std::make_unique<Family>("Brace", OST_StructuralFraming));
    addBox(document, braces, {0, -0.1, -0.1}, {3 * std::numbers::sqrt2, 0.2, 0.2});
    const double cosOf45 = std::numbers::sqrt2 / 2;
    FamilyInstance& brace =
        place(braces, Trf({0, cosOf45, cosOf45}, {-1, 0, 0}, {0, -cosOf45, cosOf45}, {-16, 10.5, 5}));
    brace.setStructType(StructuralType::Brace);
    const ParamDef exportAs{.caption = "IFCExportAs", .type = ParamType::Text, .group = PG_IFC};
    mustWork(brace.addParam(document.add(std::make_unique<ParamElemProject>(exportAs)).getId(),
                            ParameterValue(AString("IfcMember"))));
}

// Adds two chairs with one arm each, mirror images of each other, as a group. The study gets a ceiling.
void SampleBuilding::addFurniture() {
    Family& chairs = document.add(std::make_unique<Family>("Chair", OST_Furniture));
    addBox(document, chairs, {-0.75, -0.75, 0}, {1.5, 1.5, 1.5});
    addBox(document, chairs, {0.75, -0.75, 0}, {0.2, 1.5, 2.2});
    const FamilyInstance& right = place(chairs, Trf::translation({21, 5, 0}));
    FamilyInstance& left = place(chairs, Trf::translation({19, 5, 0}));
    left.flipX();
    document.add(std::make_unique<Group>(std::set{right.getId(), left.getId()})).setName("Seats");

    addSlab<Ceiling>(addType<CeilingAttributes>("Plasterboard", {{0.05, Finish2, plaster}}), ground, 8,
                     {rectangle({0.5, 0.5, 0}, 11.25, 19)});
}

void SampleBuilding::addEquipment() {
    // clang-format off
    constexpr struct { ElementId category; const char* name; } kEquipment[] = {
        {OST_AirTerminals,       "Air terminal"},  {OST_CableTrays,         "Cable tray"},    {OST_Conduits,        "Cable"},
        {OST_DuctAccessories,    "Damper"},        {OST_DuctFittings,       "Duct bend"},     {OST_Ducts,           "Duct"},
        {OST_ElectricalEquipment, "Transformer"},  {OST_ElectricalFixtures, "Outlet"},        {OST_FireAlarms,      "Fire alarm"},
        {OST_FurnitureSystems,   "Desk system"},   {OST_GenericModel,       "Letterbox"},     {OST_Lighting,        "Lamp"},
        {OST_MechanicalEquipment, "Heat pump"},    {OST_PipeAccessories,    "Valve"},         {OST_PipeFittings,    "Pipe bend"},
        {OST_Pipes,              "Pipe"},          {OST_Plumbing,           "Basin"},         {OST_Sprinklers,      "Sprinkler"},
        {OST_TransportEquipment, "Lift"},
    };
    // clang-format on
    double x = 0;
    for (const auto& [category, name] : kEquipment) {
        Family& family = document.add(std::make_unique<Family>(name, category));
        addBox(document, family, {}, {1, 1, 1});
        place(family, Trf::translation({x, 30, 0}));
        x += 1.5;
    }
}
