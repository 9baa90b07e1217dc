// Shapes written as STEP, read through an import session. In the file, lengths are in metres and angles in degrees.
// The session converts them to feet and radians.
//
//   const int line = add("IFCLINE(#%d,#%d)", point, vector);
//   open();
//   processIFCCurve(entity(line), loop, session());
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "ImporterIFC.h"
#include "host/base/FileUtil.h"
#include "module/import/session/ImportSession.h"
#include "tests/module/common/Near.h"

// Tests collect entities as text with add() and the helpers based on it, and each helper returns a
// number for later entities to refer to. Everything has to be added before open(), which writes
// the text to a file and starts the import. After that, entity() turns the numbers into handles.
class StepGeometry : public ::testing::Test {
protected:
    static constexpr double kFeetPerMetre = 1 / 0.3048;

    // Appends an entity and returns its number.
    template <class... Arguments>
    int add(const char* format, const Arguments&... arguments) {
        // Numbers count up from 1. Nested calls run first, so an argument's entity has a lower
        // number than the one that uses it.
        text += "#" + std::to_string(++last) + "=" + AString::format(AString(format), arguments...).toUtf8() + ";\n";
        return last;
    }
    // 17 significant digits let a double be read back unchanged.
    int point(const XYZ& p) { return add("IFCCARTESIANPOINT((%.17g,%.17g,%.17g))", p.x, p.y, p.z); }
    int direction(const XYZ& d) { return add("IFCDIRECTION((%.17g,%.17g,%.17g))", d.x, d.y, d.z); }
    // The z axis points up, and x sets the direction from which angles are counted.
    int placement(const XYZ& origin, const XYZ& x = {1, 0, 0}) {
        return add("IFCAXIS2PLACEMENT3D(#%d,#%d,#%d)", point(origin), direction({0, 0, 1}), direction(x));
    }
    int polyline(const std::vector<XYZ>& points) {
        std::string list;
        // Every point becomes an entity of its own, so a closed outline ends in a second point
        // with the coordinates of the first.
        for (const XYZ& p : points) list += (list.empty() ? "#" : ",#") + std::to_string(point(p));
        return add("IFCPOLYLINE((%s))", AString(list.c_str()));
    }

    void open() {
        const std::string path = (std::filesystem::path(folder.getPath().toUtf8()) / "shapes.ifc").string();
        // The stream is a temporary that closes at the end of the statement, so the file is
        // complete before the import reads it.
        std::ofstream(path)
            << "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
               "FILE_SCHEMA(('"
            << schema << "'));\nENDSEC;\nDATA;\n"
            << text << "ENDSEC;\nEND-ISO-10303-21;\n";
        Trf placement;
        ASSERT_EQ(importer.beginImport(path, "shapes", placement, false, false, {}, 1, nullptr, 1, nullptr),
                  ItfGenericError::Success);
        // The file declares no units, so the scales are set here, before any shape is read: 1 m
        // becomes about 3.28 feet and 90 degrees become pi / 2.
        session().setLengthScale(kFeetPerMetre);
        session().setAngleScale(kPi / 180);
        for (const IFCEntityType type :
             {IFCEntityType::IfcRepresentationItem, IFCEntityType::IfcProfileDef, IFCEntityType::IfcObjectPlacement,
              IFCEntityType::IfcRepresentationContext, IFCEntityType::IfcConnectionGeometry})
            importer.getFileOwner().getEDMModel().getEntityList(type, entities, IFCSubtypes::Include);
    }
    // An unknown number fails the test and gives an empty handle.
    IFCAnyHandle entity(int number) const {
        for (const IFCAnyHandle& e : entities)
            if (e.stepId() == number) return e;
        ADD_FAILURE() << "no entity #" << number;
        return {};
    }

    ImportSession& session() const { return importer.getSession(); }

    // Declared before the importer and therefore destroyed after it, so the file outlives the
    // import.
    const FileUtil::AutoCleanTempFolder folder;
    ImporterIFC importer;
    std::vector<IFCAnyHandle> entities;
    std::string text, schema = "IFC2X3";
    int last = 0;    // the number of the last entity
};
