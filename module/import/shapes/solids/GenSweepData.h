// What all records of swept solids have in common. So far there are records of extrusions; see ExtrusionData.h.
#pragma once

#include <memory>

#include "module/import/shapes/ImportData.h"

class IFCImportExtrusionData;
class IFCImportManyExtrusionData;

class IFCImportGenSweepData : public IFCImportData {
public:
    ~IFCImportGenSweepData() override;

    IFCImportGenSweepData* asIFCImportGenSweepData() final { return this; }
    Err setMatId(const ElementId& id) override {
        material_ = id;
        return 0;
    }
    ElementId getMatId() const override { return material_; }

    virtual int getNumGenSweeps() const = 0;
    // The number of the solid in the file, or -1.
    virtual int getInstNum() const { return stepId_; }
    void setInstNum(int stepId) { stepId_ = stepId; }

    virtual IFCImportExtrusionData* asIFCImportExtrusionData() { return nullptr; }
    virtual IFCImportManyExtrusionData* asIFCImportManyExtrusionData() { return nullptr; }

protected:
    IFCImportGenSweepData() = default;
    IFCImportGenSweepData(const IFCImportGenSweepData&) = default;
    IFCImportGenSweepData& operator=(const IFCImportGenSweepData&) = default;

private:
    ElementId material_;
    int stepId_ = -1;
};

// The record behind a record; null for another kind, and for none.
IFCImportExtrusionData* asExtrusionData(IFCImportData* record);
IFCImportManyExtrusionData* asManyExtrusionData(IFCImportData* record);
