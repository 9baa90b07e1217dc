#include "module/import/session/ImportFrame.h"

#include "module/common/IFCImportTrfScope.h"
#include "module/import/session/ImportSession.h"

ImportFrame::~ImportFrame() = default;

IFCImportTrfScope::IFCImportTrfScope(ImportSession& session, const XYZ& axisScales)
    : IFCImportTrfScope(&session.getFrame(), 1, session.getFrame().getContextTol(), axisScales) {}
