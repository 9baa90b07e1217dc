// An export session with a document and an open file in metres. Entities need a transaction on `file`.
#pragma once

#include "ExporterIFC.h"
#include "host/document/model/ADocument.h"
#include "tests/module/toolkit/OpenFile.h"

class ExportSession : public OpenFile {
protected:
    ExportSession() {
        file = *OpenFile::file;
        session.setLinearScale(0.3048);
    }

    ADocument document;
    ExporterIFC session{{}, &document};
    IFCFileOwner& file = session.getFileOwner();
    DiagnosticRecorder recorder;
};
