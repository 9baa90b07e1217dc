// Users put a parameter among the IFC ones to steer the export ("IFCExportAs"), or to say something for a common property set ("Fire
// Rating" of a door). What no export has a use for, as the maker of a basin, goes out like their other parameters.
#pragma once

#include <set>
#include <vector>

#include "ExporterIFC.h"

struct ParamDef;

bool isOfUserForIFC(ElementId parameter, const ParamDef& def);

// Which of them the product's common sets, and those that the session describes for it, have taken up.
class TakenIFCParameters {
public:
    TakenIFCParameters(const IFCAnyHandle& product, const std::vector<IFCPSetDescription>& described);
    void add(const AString& name);
    bool contains(const AString& name) const;

private:
    std::set<AString> names_;
};
