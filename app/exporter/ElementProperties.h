// Writes property sets and quantities.
#pragma once

#include "ExporterIFC.h"

class IFCAPIProductWrapper;

class ElementProperties {
public:
    explicit ElementProperties(ExporterIFC& session);

    // Writes the element's property sets, and the quantities that the session asks for. Leaves out imported property
    // sets, because ParameterSets writes these.
    void write(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);
    // Writes only the sets that ExporterIFC::exportElementProperties can write. Unlike `write`, this also works for
    // sites and buildings.
    void writeDescribedSets(const Element& element, const IFCAPIProductWrapper& wrapper);

private:
    void writePropertySets(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);
    void writeQuantities(const Element& element, const IFCAnyHandle& product, const IFCAPIProductWrapper& wrapper);

    ExporterIFC& session_;
    std::vector<IFCPSetDescription> describedSets_;
};
