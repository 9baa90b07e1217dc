// Collects the measured quantities of an object, in the file's unit, and writes them.
//
//   Quantities quantities(session);
//   quantities.add(IFCQuantityType::Length, "Width", width);
//   quantities.relateTo(wall);
#pragma once

#include "IFCLabel.h"
#include "PropertyDescriptions.h"
#include "module/export/session/ExportSession.h"

// Creates a quantity, whose value is in the file's unit. An empty description is left out.
IFCAnyHandle createQuantity(IFCFileOwner& file, IFCQuantityType type, const AString& name, double value,
                            const AString& description = {});

// Creates an IfcElementQuantity, and needs a transaction. IFC2x2 files get an empty method if there is none, because
// they require one.
IFCAnyHandle createElementQuantity(ExportSession& session, const AString& setName, const IFCLabel& method,
                                   const std::set<IFCAnyHandle>& quantities);

class Quantities {
public:
    explicit Quantities(ExportSession& session) : session_(session) {}

    void add(IFCQuantityType type, const AString& name, double value) { quantities_.push_back({type, name, value}); }
    void addIfPositive(IFCQuantityType type, const AString& name, double value) {
        if (value > 0) add(type, name, value);
    }
    // Adds the value of a host parameter, if the element has it.
    void add(IFCQuantityType type, const AString& name, const Element& element, ElementId parameter);
    // Writes the quantities as a set of the object. Does nothing if there are none, or if the handle is empty.
    void relateTo(const IFCAnyHandle& object, const AString& setName = "BaseQuantities",
                  const IFCLabel& method = {}) const;

private:
    struct Quantity {
        IFCQuantityType type;
        AString name;
        double value;
    };

    ExportSession& session_;
    std::vector<Quantity> quantities_;
};

// Measures the area and perimeters of a section and, if its outline is a rectangle, also the sides. The first outline
// is the outer one.
void measureSection(std::span<const CurveLoop> outlines, double fileUnitsPerFoot, IFCExportBodyParams& measures);

// Writes quantities of the product from its measured body. The product's class determines which: only slabs get a
// perimeter, for example.
void createQuantitiesOfBody(ExportSession& session, const IFCAnyHandle& product, const IFCExportBodyParams& measures);
// Writes the quantities of an opening from its measured body.
void createOpeningQuantities(ExportSession& session, const IFCAnyHandle& opening, const IFCExportBodyParams& measures);
