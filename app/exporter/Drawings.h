// Writes the drawings of components, such as plan symbols and axes, and separate lines, texts, filled areas and
// symbols.
#pragma once

#include <tuple>

#include "ExporterIFCUtils.h"
#include "host/document/display/GGroup.h"
#include "host/document/model/Element.h"

class CurveElem;
class FamilyInstance;
struct Output;

void addRepresentation(ExporterIFC& session, const IFCAnyHandle& product, const IFCAnyHandle& representation);

// Adds a representation for each drawing in the component's family. Returns false if there is none.
bool addDrawings(ExporterIFC& session, const Element& element, const IFCAnyHandle& product);
// Adds the drawings of one piece of a split column. Each piece has its part of the axis, and only the first has the
// other drawings, so that plans show them once.
void addDrawingsOfPiece(ExporterIFC& session, const FamilyInstance& column, const IFCAnyHandle& product,
                        const IFCRange& heights, bool isFirst);

// Lines of sketches are not exported, and neither are room boundaries, which an import creates anew.
bool shouldExportLine(const CurveElem& line, const ExporterIFC& session);

// Returns true for symbols in an exported view, if exports to this schema include them. An import creates such a symbol
// for the surfaces and solids of an annotation.
bool isSymbolInExportedView(const Element& element, const ExporterIFC& session);

// Adds a drawing to the annotation that an earlier drawing has begun. Returns false if that isn't possible, for example
// because there is none.
bool addToSharedAnnotation(Output& output, const Element& element);

// Combines drawings into annotations: those of one imported annotation, and the lines that users draw in one view or on
// one level.
class SharedAnnotations {
public:
    // Creates the annotation. If the drawing is a line, this includes all other lines of the annotation. Returns an
    // empty handle if there is nothing to see.
    IFCAnyHandle write(ExporterIFC& session, const Element& drawing, const IFCAnyHandle& placement);
    // Adds a drawing to its annotation. Returns an empty handle if that annotation doesn't exist yet, or if a text or
    // area has nothing to show.
    IFCAnyHandle add(ExporterIFC& session, const Element& drawing);

private:
    using Key = std::tuple<AString, AString, ElementId, ElementId>;    // GlobalId, name, view and level
    static Key getKey(const Element& drawing);
    GRep takeLinesOfAnnotation(const CurveElem& line, const ExporterIFC& session);
    std::set<IFCAnyHandle> createItems(ExporterIFC& session, const Element& drawing, const IFCAnyHandle& placement);

    std::optional<std::map<Key, GRep>> lines_;    // the lines still to be written; unset before the first one
    std::map<Key, IFCAnyHandle> annotations_;
};
