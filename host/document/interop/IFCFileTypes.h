// The file types of exports and the IFC schemas, with a table each in IFCFileTypes.cpp. To add a schema, put its
// EXPRESS file into the folder EDM, add an IFCVersion, add a row to each table, and list the file type's option value
// in the program's help.
//
//   if (!session.getSchema().writesDrawings) return;    // files of this schema get no texts
#pragma once

#include <span>

// The number of a file type: see IFCFileType.
enum class InterfaceFileType : int {};

enum class IFCVersion { IFC2x2 = 8, IFC2x2Coordination = 9, IFC2x3 = 10, IFC2x3COBie = 17, IFC2x3NoCutPatterns = 21 };

struct IFCSchema {
    const char* name;    // the toolkit's name for the schema
    const char* file;    // in the folder EDM

    // What an export writes to files of the schema.
    bool writesDrawings;           // lines, texts, plan symbols, layers and styles
    bool usesIfcMember;            // otherwise, members and the plates of curtain walls are written as proxies
    bool hasEllipses;              // ellipses, and arcs in oblique extrusions; otherwise, they become polylines
    bool canExtrudeAll;            // otherwise, mullions and most shapes that components share are written as faces
    bool writesLayersOnIfcWall;    // otherwise, a VWall only keeps its layers if written as IfcWallStandardCase
    bool has2x3Conventions;        // such as newer names of some properties, and fractions of arc seconds
};

struct IFCFileType {
    int number;
    const char* optionValue;    // for the program's option --as; null if only hosts can choose this type
    IFCVersion version;
    const IFCSchema& schema;
    bool hasQuantities, splitsWallsAndColumns;    // into a part for each storey
};

// Return all schemas and file types, the usual ones first. Imports read all schemas.
std::span<const IFCSchema> getIFCSchemas();
std::span<const IFCFileType> getIFCFileTypes();
// Returns the file type with this number. An unknown one gives plain IFC2x3 and a warning.
const IFCFileType& getIFCFileType(InterfaceFileType type);
