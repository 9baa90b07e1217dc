// Changes to the export session that last as long as a scope. Scopes end in the reverse order of their beginning.
#pragma once

#include "ExporterIFC.h"
#include "host/shapes/Trf.h"

// Writes geometry in another frame.
//
//   IFCTmpTrfSetter frame;
//   frame.initialize(exporter, &doorOrigin, &alongWall, &acrossWall);
class IFCTmpTrfSetter {
public:
    IFCTmpTrfSetter() = default;
    ~IFCTmpTrfSetter();
    IFCTmpTrfSetter(const IFCTmpTrfSetter&) = delete;
    IFCTmpTrfSetter& operator=(const IFCTmpTrfSetter&) = delete;

    // Inside the frame that is there, in feet. What is null stays that of the frame around; z always does.
    // Fails for a setter that is in use, and changes nothing.
    Err initialize(ExporterIFC* exporterIFC, const XYZ* origin, const XYZ* xAxis, const XYZ* yAxis);

private:
    ExporterIFC* exporterIFC_ = nullptr;    // null until something is pushed
};

// Collects geometry in another record.
class ExporterIFCCurrInfoSetter {
public:
    ExporterIFCCurrInfoSetter(ExporterIFC* exporterIFC, IFCInfo* info);
    // Leaves the session alone, with a warning, when another record is the current one.
    ~ExporterIFCCurrInfoSetter();
    ExporterIFCCurrInfoSetter(const ExporterIFCCurrInfoSetter&) = delete;
    ExporterIFCCurrInfoSetter& operator=(const ExporterIFCCurrInfoSetter&) = delete;

private:
    ExporterIFC* exporterIFC_;
    IFCInfo* info_;
};
