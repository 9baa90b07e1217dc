// Exports documents as the host does, and reads the resulting files.
#pragma once

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "app/LoadedExtension.h"
#include "app/commands/Commands.h"
#include "host/elements/project/NewProject.h"
#include "host/elements/shells/VWall.h"
#include "tests/SimpleGeometry.h"
#include "tests/app/ProgramFixture.h"
#include "tests/valid/FindFaults.h"

// IFC2x3, with and without splitting walls and columns by storey.
constexpr InterfaceFileType kSplitByStorey{24}, kIFC2x3{22};

class ExportTest : public ProgramFixture {
protected:
    // Length and height are in metres. The wall is 0.3 m thick.
    static VWall& addWall(ADocument& document, ElementId level, double length, double height) {
        const ElementId type = document.add(std::make_unique<BasicWallType>(0.3 * kFeetPerMetre)).getId();
        return *makeNewWall(document, std::make_unique<GLine>(XYZ(), XYZ(length * kFeetPerMetre, 0, 0)), type, level,
                            height * kFeetPerMetre);
    }
    // Returns a row of column titles, and then class, GlobalId, kind, category, level, name, volume and box of each
    // product.
    std::vector<std::string> listProducts(const std::string& file) const {
        std::istringstream rows(run("import " + file + " --list").output);
        std::vector<std::string> products;
        for (std::string row; std::getline(rows, row);) products.push_back(row.substr(row.find('\t') + 1));
        return products;
    }
    // Imports a file, and returns a text for each product of this class: the given columns of the product list.
    std::vector<std::string> list(const std::string& file, const std::string& className,
                                  std::initializer_list<int> columns) const {
        std::istringstream rows(run("import " + file + " --list").output);
        std::vector<std::string> products;
        for (std::string row; std::getline(rows, row);) {
            std::istringstream rowStream(row);
            std::vector<std::string> cells(14);
            for (std::string& text : cells) std::getline(rowStream, text, '\t');
            if (cells[1] != className) continue;
            std::string& text = products.emplace_back();
            for (const int column : columns) text += (text.empty() ? "" : " ") + cells[column];
        }
        return products;
    }
    enum Column { LevelName = 5, Volume = 7, Left = 8, Front = 9, Bottom = 10, Top = 13 };
    std::vector<std::string> listWalls(const std::string& file) const {
        return list(file, "IfcWallStandardCase", {LevelName, Volume});
    }
    void importInto(ADocument& document, const char* file) {
        const LoadedExtension module("libQuorbin.so");
        const LoadedLibrary exporter("libexporter.so");
        const std::unique_ptr<ItfFilter> filter = module->createFilter(&document, {}, FilterKind::Import);
        ASSERT_EQ(exporter.function<decltype(importFile)>("importFile")(dynamic_cast<ItfImporter&>(*filter),
                                                                        (folder / file).c_str(), false),
                  0);
    }
    int exportAs(InterfaceFileType type, ADocument& document, const char* file = "out.ifc") {
        const LoadedExtension module("libQuorbin.so");
        const LoadedLibrary exporter("libexporter.so");
        const std::unique_ptr<ItfFilter> filter = module->createFilter(&document, type, FilterKind::Export);
        return exporter.function<decltype(exportFile)>("exportFile")(dynamic_cast<ItfExporter&>(*filter), document,
                                                                     (folder / file).c_str());
    }
    // Counts the records whose text begins with `recordStart`, such as "IFCWALL(".
    int count(const std::string& recordStart, const char* fileName = "out.ifc") const {
        std::ifstream file(folder / fileName);
        int found = 0;
        for (std::string line; std::getline(file, line);) found += line.find('=' + recordStart) != line.npos;
        return found;
    }
};
