// The openings that a component came with, when it was written without them.
#pragma once

class ExportSession;
class FamilyInstance;
class IFCAnyHandle;
class IFCLevelInfo;
class IFCProductWrapper;

void exportOpenings(ExportSession& session, const FamilyInstance& component, const IFCAnyHandle& handle, IFCProductWrapper& wrapper, IFCLevelInfo* storey);
