#include "module/import/session/ImportInfoIFC.h"

#include "module/common/IFCImportTrfScope.h"
#include "module/import/session/ImportSession.h"

ImportInfoIFC::~ImportInfoIFC() = default;

IFCImportTrfScope::IFCImportTrfScope(ImportSession& session, const XYZ& axisScales)
    : IFCImportTrfScope(&session.getImportInfoIFC(), axisScales) {}
