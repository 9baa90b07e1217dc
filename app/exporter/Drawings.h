// What is drawn of a component besides its body: its plan, its axis, a frame of wires. And lines that belong
// to nothing else.
#pragma once

#include <tuple>

#include "ExporterIFCUtils.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/Element.h"

class CurveElem;
class FamilyInstance;
struct Output;

void addRepresentation(ExporterIFC& session, const IFCAnyHandle& product, const IFCAnyHandle& representation);

// A representation for each drawing in the component's family, where the product's placement is. False
// when there is none.
bool addDrawings(ExporterIFC& session, const Element& element, const IFCAnyHandle& product);
// Each piece of a column has its part of the axis. The first one has all other drawings, so that plans show them once.
void addDrawingsOfPiece(ExporterIFC& session, const FamilyInstance& column, const IFCAnyHandle& product,
                        const IFCRange& heights, bool isFirst);

// Whether somebody drew the line in the model, or in a view that is exported. Each import draws the ends of rooms anew.
bool isDrawnLine(const CurveElem& line, const ExporterIFC& session);

// A symbol that is seen in such a view. An import makes one of the surfaces and solids of an annotation.
bool isDrawnSymbol(const Element& element, const ExporterIFC& session);

// What was drawn together is one annotation, with the properties of any of its parts. False for the first of them, and
// for anything else.
bool joinOtherDrawings(Output& output, const Element& element);

// Lines, texts and filled areas that came from one annotation of a file share one again, and so do all lines that
// users draw in a view.
class DrawnTogether {
public:
    // Begins the annotation; all of its lines come along with one. Empty when there is nothing to see.
    IFCAnyHandle write(ExporterIFC& session, const Element& drawing, const IFCAnyHandle& placement);
    // Adds to the one that was begun. Empty when there is none yet, or nothing to see.
    IFCAnyHandle join(ExporterIFC& session, const Element& drawing);

private:
    using Key = std::tuple<AString, AString, ElementId, ElementId>;    // GlobalId, name, view and level
    static Key getKey(const Element& drawing);
    GRep takeLinesLike(const CurveElem& line, const ExporterIFC& session);
    std::set<IFCAnyHandle> createItems(ExporterIFC& session, const Element& drawing, const IFCAnyHandle& placement);

    std::optional<std::map<Key, GRep>> lines_;    // of the whole document, but for those that were written
    std::map<Key, IFCAnyHandle> annotations_;
};
