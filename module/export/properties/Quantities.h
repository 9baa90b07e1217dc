// Element quantities: what the measuring of one object has given, in the file's unit.
//
//   Quantities quantities(session);
//   quantities.add(IFCQuantityType::Length, "Width", width);
//   quantities.relateTo(wall);
#pragma once

#include "IFCLabel.h"
#include "PropertyDescriptions.h"
#include "module/export/session/ExportSession.h"

// An empty text leaves the description out.
IFCAnyHandle createQuantity(IFCFileOwner& file, IFCQuantityType type, const AString& name, double value,
                            const AString& description = {});

// Needs a transaction. IFC2x2 wants to be told how things were measured, even if nobody says it.
IFCAnyHandle createElementQuantity(ExportSession& session, const AString& setName, const IFCLabel& method,
                                   const std::set<IFCAnyHandle>& quantities);

class Quantities {
public:
    explicit Quantities(ExportSession& session) : session_(session) {}

    void add(IFCQuantityType type, const AString& name, double value) { measured_.push_back({type, name, value}); }
    void addIfAny(IFCQuantityType type, const AString& name, double value) {
        if (value > 0) add(type, name, value);
    }
    // Of the host's, when the element has the parameter.
    void add(IFCQuantityType type, const AString& name, const Element& element, ElementId parameter);
    // Writes nothing without a quantity, or without the object.
    IFCAnyHandle relateTo(const IFCAnyHandle& object, const AString& setName = "BaseQuantities",
                          const IFCLabel& method = {}) const;

private:
    struct Measured {
        IFCQuantityType type;
        AString name;
        double value;
    };

    ExportSession& session_;
    std::vector<Measured> measured_;
};

// Of a section, whose first outline is the outer one: its area and perimeters, and of a rectangle also the sides.
void measureSection(std::span<const CurveLoop> outlines, double linearScale, IFCExportBodyParams& measures);

// What products of its class have, of one whose body was measured: the perimeter of a slab, the length of a beam.
void createQuantitiesOfBody(ExportSession& session, const IFCAnyHandle& product, const IFCExportBodyParams& measures);
// Of a hole that was measured as a body.
void createOpeningQuantities(ExportSession& session, const IFCAnyHandle& opening, const IFCExportBodyParams& measures);
