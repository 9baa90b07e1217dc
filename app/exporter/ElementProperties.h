// The common property set of each product, and its quantities when the export wants them.
#pragma once

#include "ExporterIFC.h"

class IFCAPIProductWrapper;

class ElementProperties {
public:
    explicit ElementProperties(ExporterIFC& session);

    // Leaves out a set that the element has brought from a file: it goes back as it was.
    void write(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);
    // Those alone that the session describes.
    void writeDescribedSets(const Element& element, const IFCAPIProductWrapper& wrapper);

private:
    void writeCommonSet(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);
    void writeQuantities(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);

    ExporterIFC& session_;
    std::vector<IFCPSetDescription> described_;
};
