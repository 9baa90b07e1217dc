// Keeps track of styles, patterns and pens during an import, for example so that each style of the file is created only
// once.
#pragma once

#include <bitset>
#include <unordered_map>
#include <unordered_set>

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/TextNote.h"
#include "module/import/shapes/styles/GNodeStyles.h"
#include "module/import/shapes/styles/UnnamedStyles.h"

class EDMModel;

class ImportStyles {
public:
    ImportStyles() { availablePens_.set().reset(0).reset(1); }    // pen 1 is for lines without a width

    // Returns the first IfcStyledItem of an item, or no value. Asking the file for "StyledByItem" takes long if
    // thousands of products share an item.
    IFCAnyHandle getStyledItem(const IFCAnyHandle& item) const;
    void readStyledItems(const EDMModel& file);

    // Returns -1 for an unknown style. Setting a style again changes nothing, and warns developers.
    ElementId findStyle(int styleId) const;
    void setStyle(int styleId, ElementId documentStyle);
    // Return or store the line pattern of a curve font, by the font's number. Line styles are stored by setStyle.
    ElementId findLineStyle(int fontId) const;
    void setLineStyle(int fontId, ElementId linePattern);
    // Marks a line style or pattern of the document as one of the file. Returns true the first time.
    bool markAsFromFile(ElementId id) { return stylesFromFile_.insert(id).second; }
    bool isFromFile(ElementId id) const { return stylesFromFile_.contains(id); }
    static constexpr unsigned long kNoColor = 0x1000000;    // one above the last colour
    unsigned long getColorForStyle(int styleId) const;
    void setColorForStyle(int styleId, unsigned long color);
    UnnamedStyles& getUnnamedStylesForWrite() { return unnamed_; }
    // Whether the material was made for a surface style without a name, and so only represents a colour.
    bool isColourOnly(ElementId material) const { return colourOnlyMaterials_.contains(material); }
    void setColourOnly(ElementId material) { colourOnlyMaterials_.insert(material); }
    // The shared graphics that this import has given the material or line style. See GNodeStyles.h.
    StyledSymbols& getSymbolsStyledWith(ElementId materialOrLineStyle) { return styledSymbols_[materialOrLineStyle]; }
    // The document's fill patterns. Empty until first used.
    std::map<FillPattern, ElementId>& getFillPatternsForWrite() { return fillPatterns_; }
    struct TextTypes {
        // Contains each type by its appearance and name, or by the name in the file if this import has added the type.
        // The first type of each appearance is also listed with an empty name.
        std::map<std::pair<TextStyle, AString>, ElementId> byAppearance;
        std::set<AString, AStringLessNoCase> names;
    };
    TextTypes& getTextTypesForWrite() { return textTypes_; }    // empty until first used

    // Returns false if the pen must keep its width, for example because lines of this import rely on it. Doesn't
    // consider lines that the project had before.
    bool isPenWidthAvailable(int pen) const { return pen >= 0 && pen < kEndOfPens && availablePens_[pen]; }
    void setPenWidthUnavailable(int pen) {
        if (pen >= 0 && pen < kEndOfPens) availablePens_.reset(pen);
    }

private:
    static constexpr int kEndOfPens = PenWidthTable::kNumPens + 1;

    std::unordered_map<int, IFCAnyHandle> styledItems_;
    std::unordered_map<int, ElementId> styles_, linePatterns_;
    std::unordered_map<int, unsigned long> colors_;
    std::unordered_set<ElementId> stylesFromFile_, colourOnlyMaterials_;
    UnnamedStyles unnamed_;
    std::unordered_map<ElementId, StyledSymbols> styledSymbols_;
    std::map<FillPattern, ElementId> fillPatterns_;
    TextTypes textTypes_;
    std::bitset<kEndOfPens> availablePens_;
};
