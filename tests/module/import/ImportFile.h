// A small IFC file and the document that it is read into.
//
//   begin("#1=IFCPROJECT('p',$,$,$,$,$,$,$,$);");
//   importer->import(nullptr, nullptr);
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "ImporterIFC.h"
#include "host/base/DiagnosticListener.h"
#include "host/base/FileUtil.h"
#include "host/elements/project/NewProject.h"
#include "module/import/session/ImportSession.h"

// Tests call begin() first, because entity() and session() go through `importer`, which is null
// until then.
class ImportFile : public ::testing::Test {
protected:
    static std::string step(const std::string& data, const std::string& schema) {
        return "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
               "FILE_SCHEMA(('" +
               schema + "'));\nENDSEC;\nDATA;\n" + data + "\nENDSEC;\nEND-ISO-10303-21;\n";
    }

    // Begins to import a file with this data, into a new document if there is none yet.
    void begin(const std::string& data, const std::string& schema = "IFC2X3") {
        const std::string path = (std::filesystem::path(folder.getPath().toUtf8()) / "file.ifc").string();
        // The temporary stream is destroyed at the end of this statement, which flushes and closes
        // the file before beginImport() reads it.
        std::ofstream(path) << step(data, schema);
        // A second begin() keeps the document, so a test can import again into what the first
        // import left. It overwrites the same file and replaces the importer.
        if (!document) document = createNewProject();
        importer = std::make_unique<ImporterIFC>(InterfaceFileType{}, document.get());
        Trf placement;
        // A failed ASSERT returns from begin() only, and the calling test goes on.
        ASSERT_EQ(importer->beginImport(path, "file", placement, false, false, {}, 1, nullptr, 1, nullptr),
                  ItfGenericError::Success);
    }

    // Looks only among entities of the three listed types and their subtypes. The number of any
    // other entity gives a test failure and an empty handle.
    IFCAnyHandle entity(int stepId) const {
        std::vector<IFCAnyHandle> entities;
        for (const IFCEntityType type :
             {IFCEntityType::IfcRoot, IFCEntityType::IfcUnitAssignment, IFCEntityType::IfcShapeRepresentation})
            importer->getFileOwner().getEDMModel().getEntityList(type, entities, IFCSubtypes::Include);
        for (const IFCAnyHandle& e : entities)
            if (e.stepId() == stepId) return e;
        ADD_FAILURE() << "no entity #" << stepId;
        return {};
    }

    ImportSession& session() const { return importer->getSession(); }

    const FileUtil::AutoCleanTempFolder folder;
    // Declared before the importer, which gets a raw pointer to it, so that the importer is
    // destroyed first.
    std::unique_ptr<ADocument> document;
    std::unique_ptr<ImporterIFC> importer;
};
