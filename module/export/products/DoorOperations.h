// How a door opens: by its parameter, or by the swings that are drawn in the plan of its family.
#pragma once

#include "IFCEnumerations.h"

class ExportSession;
class FamilyInstance;
class FamilySymbol;

// Of the symbol itself. With the switch for it, what the swings tell is written to the symbol's parameter "Operation".
IFCDoorStyleOperation::Enum findDoorOperation(const ExportSession& session, const FamilySymbol& symbol);
// Left is right for a door that is mirrored.
IFCDoorStyleOperation::Enum findDoorOperation(const ExportSession& session, const FamilyInstance& instance,
                                              const FamilySymbol& symbol);

// From horizontal arcs among the family's contents. NotDefined when they mean nothing that is known.
IFCDoorStyleOperation::Enum calculateDoorOperationFromSwingArcs(const FamilySymbol& symbol);
