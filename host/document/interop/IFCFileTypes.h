// What a building can be written as, and the schemas of IFC: a table each, in IFCFileTypes.cpp. Whoever adds a schema
// puts its EXPRESS file into the folder EDM, a row into either table, and the row's word into the program's help.
//
//   if (!session.getSchema().hasDrawings) return;    // a text on a plan would be lost
#pragma once

#include <span>

// The number under which users' choice arrives.
enum class InterfaceFileType : int {};

enum class IFCVersion { IFC2x2 = 8, IFC2x2Coordination = 9, IFC2x3 = 10, IFC2x3COBie = 17, NoCutPatterns = 21 };

struct IFCSchema {
    const char* name;    // as the toolkit knows it
    const char* file;    // in the folder EDM

    // What it holds, and what those who read it expect.
    bool hasDrawings;              // lines, texts, plan symbols and layers, and how anything looks
    bool hasMembers;               // and plates: else they are proxies
    bool hasEllipses;              // and arcs that aren't seen from above: else they are polylines
    bool hasExtrusionsOfAll;       // else of walls, floors and columns: other bodies have faces
    bool hasLayersOfPlainWalls;    // else of an IfcWallStandardCase alone
    bool hasTermsOf2x3;            // the names of some properties, and seconds of arc with their fractions
};

struct IFCFileType {
    int number;
    const char* word;    // by which the program's users choose it; null for what only hosts ask for
    IFCVersion version;
    const IFCSchema& schema;
    bool hasQuantities, splitsWallsAndColumns;    // a piece for each storey
};

// The usual ones first. Imports read all of them.
std::span<const IFCSchema> getIFCSchemas();
std::span<const IFCFileType> getIFCFileTypes();
// A number without a row is taken for 0, which is plain IFC2x3, with a warning.
const IFCFileType& getIFCFileType(InterfaceFileType type);
