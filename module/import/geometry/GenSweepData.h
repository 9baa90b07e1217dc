// What all records of swept solids have in common: extrusions, revolutions, blends and sweeps along a path.
#pragma once

#include <memory>

#include "module/import/geometry/ImportData.h"

class IFCImportBlendData;
class IFCImportExtrusionData;
class IFCImportManyExtrusionData;
class IFCImportRevolveData;
class IFCImportSweepData;
class IFCImportSweptBlendData;

class IFCImportGenSweepData : public IFCImportData {
public:
    ~IFCImportGenSweepData() override;

    IFCImportGenSweepData* asIFCImportGenSweepData() final { return this; }
    Err setMatId(const ElementId& id) override { return material_ = id, 0; }
    ElementId getMatId() const override { return material_; }

    virtual std::unique_ptr<IFCImportGenSweepData> copy() const = 0;
    virtual int getNumGenSweeps() const = 0;
    // The number of the solid in the file, or -1.
    virtual int getInstNum() const { return stepId_; }
    void setInstNum(int stepId) { stepId_ = stepId; }

    // Whether it keeps the loops of a profile that doesn't close. Readers answer kOpenProfile then.
    virtual bool acceptsOpenProfiles() const { return false; }

    virtual IFCImportBlendData* asIFCImportBlendData() { return nullptr; }
    virtual IFCImportExtrusionData* asIFCImportExtrusionData() { return nullptr; }
    virtual IFCImportManyExtrusionData* asIFCImportManyExtrusionData() { return nullptr; }
    virtual IFCImportRevolveData* asIFCImportRevolveData() { return nullptr; }
    virtual IFCImportSweepData* asIFCImportSweepData() { return nullptr; }
    virtual IFCImportSweptBlendData* asIFCImportSweptBlendData() { return nullptr; }

    // Where the profile is drawn; -1 leaves it to whoever builds the solid.
    ElementId getSketchPlaneId() const { return sketchPlane_; }
    void setSketchPlaneId(ElementId id) { sketchPlane_ = id; }

protected:
    IFCImportGenSweepData() = default;
    IFCImportGenSweepData(const IFCImportGenSweepData&) = default;
    IFCImportGenSweepData& operator=(const IFCImportGenSweepData&) = default;

private:
    ElementId material_, sketchPlane_;
    int stepId_ = -1;
};

// The record behind a record; null for another kind, and for none.
IFCImportExtrusionData* asExtrusionData(IFCImportData* record);
IFCImportManyExtrusionData* asManyExtrusionData(IFCImportData* record);
IFCImportRevolveData* asRevolveData(IFCImportData* record);
inline bool isExtrusionData(IFCImportData* record) { return asExtrusionData(record); }
inline bool isManyExtrusionData(IFCImportData* record) { return asManyExtrusionData(record); }
bool acceptsOpenProfiles(IFCImportData* record);
inline bool holdsExtrusions(IFCImportData* record) { return isExtrusionData(record) || isManyExtrusionData(record); }
