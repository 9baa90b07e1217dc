// The frame of an import with what its styles share: which style, colour or line pattern was made for which entity, so
// that each is made once. Entities are named by their numbers in the file.
#pragma once

#include <bitset>
#include <unordered_map>
#include <unordered_set>

#include "IFCAnyHandle.h"
#include "host/base/ElementId.h"
#include "host/document/interop/ItfInfo.h"
#include "host/document/model/StyleSettings.h"
#include "host/elements/annotation/TextNote.h"
#include "module/import/shapes/looks/NamelessStyles.h"

class EDMModel;

class ImportInfoIFC final : public ItfImportInfo {
public:
    explicit ImportInfoIFC(ItfImportExportInfo& info) : ItfImportInfo(info) {}
    ~ImportInfoIFC() override;

    // Forgets the styles and the site. The tolerance stays.
    void reset(bool) override;

    // What gives an item its look, the first where there are several; no value without any. Asking the file for "StyledByItem"
    // takes long when thousands of products share an item.
    IFCAnyHandle getStyledItem(const IFCAnyHandle& item) const;
    void readStyledItems(const EDMModel& file);

    // The first entry stays, and a second one is a developer warning. -1 for an unknown style.
    ElementId findStyle(int styleId) const;
    void setStyle(int styleId, ElementId gStyle);
    ElementId findLineStyle(int styleId) const;
    void setLineStyle(int styleId, ElementId linePattern);
    // Of a line style or pattern that looks as the file says from now on. True the first time.
    bool takeOver(ElementId id) { return takenOver_.insert(id).second; }
    static constexpr unsigned long kNoColor = 0x1000000;    // one above the last colour
    unsigned long getColorForStyle(int styleId) const;
    void setColorForStyle(int styleId, unsigned long color);
    NamelessStyles& getNamelessStylesForWrite() { return nameless_; }
    // Those of the document. Empty until somebody asks.
    crs::Map<FillPattern, ElementId>& getFillPatternsForWrite() { return fillPatterns_; }
    struct TextTypes {
        crs::Map<std::pair<TextStyle, AString>, ElementId> byLook;    // with the name, and again without it
        crs::Set<AString, AStringLessNoCase> names;
    };
    TextTypes& getTextTypesForWrite() { return textTypes_; }    // likewise

    // Whether the import may still give the pen another width.
    bool isPenWidthAvailable(int pen) const { return pen >= 0 && pen < kPens && availablePens_[pen]; }
    void setPenWidthUnavailable(int pen) { if (pen >= 0 && pen < kPens) availablePens_.reset(pen); }

    // Of the representation context that is being read: 0.01 for a drawing at 1:100, and 1 when it doesn't say. See
    // ViewScaleScope.
    double getViewScale() const { return viewScale_; }
    // Nobody draws a building larger than it is, so 100 means 1:100, too. Nothing is 0 as large.
    void setViewScale(double scale) { viewScale_ = scale > 1 ? 1 / scale : scale > 0 ? scale : 1; }
    double getContextTol() const { return contextTolerance_; }    // in feet
    void setContextTol(double tolerance) { contextTolerance_ = tolerance; }

    // The placement that all others leave out, and what undoes it, in file units. See ObjectPlacements.h.
    const IFCAnyHandle& getSitePlacement() const { return sitePlacement_; }
    const Trf& getTrfToSite() const { return toSite_; }
    void setSite(const IFCAnyHandle& placement, const Trf& toSite) { sitePlacement_ = placement, toSite_ = toSite; }

private:
    static constexpr int kPens = PenWidthTable::kNumPens + 1;

    std::unordered_map<int, IFCAnyHandle> styledItems_;
    std::unordered_map<int, ElementId> styles_, lineStyles_;
    std::unordered_map<int, unsigned long> colors_;
    std::unordered_set<ElementId> takenOver_;
    NamelessStyles nameless_;
    crs::Map<FillPattern, ElementId> fillPatterns_;
    TextTypes textTypes_;
    std::bitset<kPens> availablePens_;
    IFCAnyHandle sitePlacement_;
    Trf toSite_;
    double viewScale_ = 1, contextTolerance_ = 1e-9;
};

// What a representation says of its scale ends with it. Otherwise the looks of a building would depend on the order of its file.
class ViewScaleScope {
public:
    explicit ViewScaleScope(ImportInfoIFC& info) : info_(info), around_(info.getViewScale()) {}
    ~ViewScaleScope() { info_.setViewScale(around_); }
    ViewScaleScope(const ViewScaleScope&) = delete;
    ViewScaleScope& operator=(const ViewScaleScope&) = delete;

private:
    ImportInfoIFC& info_;
    const double around_;
};
