// The operations by which users extend a family, unless it is locked.
#pragma once

class Family;

enum class FamilyOperationType {
    AddControl = 1,    // an arrow that flips instances
    AddDimension = 2,
    AddSolid = 4,
    AddConnector = 7,
    AddModelText = 10,
    AddSymbolicCurve = 15
};

// Returns false for a locked family, and true without a family.
bool canPerformFamilyOperation(const Family* family, FamilyOperationType operation);
