// What may be done to a family that is being edited.
#pragma once

class Family;

enum class FamilyOperationType {
    AddControl = 1,
    AddDimension = 2,
    AddSolid = 4,
    AddConnector = 7,
    AddModelText = 10,
    AddSymbolicCurve = 15
};

// Nobody may add anything to a locked family. Without a family, nothing speaks against it.
bool canPerformFamilyOperation(const Family* family, FamilyOperationType operation);
