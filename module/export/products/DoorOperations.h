// Finds how a door opens, from its parameter or from the swings that are drawn in the plan of its family.
#pragma once

#include "IFCEnumerations.h"

class ExportSession;
class FamilyInstance;
class FamilySymbol;

// Returns the operation of doors with this symbol. With the debug switch "IFCCalculateDoorOperationTypes", an operation
// that was found from the swings is written to the symbol's parameter "Operation".
IFCDoorStyleOperation::Enum findDoorOperation(const ExportSession& session, const FamilySymbol& symbol);
// Returns the operation of a door. If the door is mirrored, left and right are swapped.
IFCDoorStyleOperation::Enum findDoorOperation(const ExportSession& session, const FamilyInstance& instance,
                                              const FamilySymbol& symbol);

// Finds the operation from the horizontal arcs in the family. Returns NotDefined if they match none.
IFCDoorStyleOperation::Enum calculateDoorOperationFromSwingArcs(const FamilySymbol& symbol);
