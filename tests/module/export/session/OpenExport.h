// An export session with a document and an open file in metres. Tests need a transaction on `file` to create entities.
#pragma once

#include "ExporterIFC.h"
#include "host/document/model/ADocument.h"
#include "module/export/session/ExportSession.h"
#include "tests/module/toolkit/OpenFile.h"

class OpenExport : public OpenFile {
protected:
    OpenExport() {
        file = *OpenFile::file;
        session.setLinearScale(0.3048);
    }

    ADocument document;
    ExporterIFC exporter{{}, &document};
    ExportSession& session = exporter.getSession();
    IFCFileOwner& file = session.getFileOwner();
    DiagnosticRecorder recorder;
};
