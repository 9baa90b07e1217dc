// Reads the predefined types of elements, as indices into the tables in module/toolkit/LiteralTables.h.
//
//   int position = getIFCWindowPanelPosition("", window, type, 2);    // from the parameter "PanelPosition2"
//
// Users write the literal into a parameter of the element or its type; case, blanks and underscores don't matter.
// Without the parameter, `defaultText` is used. An unknown text gives the table's last literal, NOTDEFINED, unless a
// comment says otherwise. Element and type may be null.
#pragma once

#include "IFCEnumerations.h"
#include "host/base/AString.h"

class Element;
class ElementType;

// Reads "IFCType". An unknown text gives a ceiling.
IFCCoveringType::Enum getIFCCoveringType(const AString& defaultText, const Element* element, const ElementType* type);

// Read "Construction". An unknown text makes a door USERDEFINED.
int getIFCDoorStyleConstructionType(const AString& defaultText, const Element* element, const ElementType* type);
int getIFCWindowStyleConstructionType(const AString& defaultText, const Element* element, const ElementType* type);

// Read "PanelPosition" and "PanelOperation" with the number of the panel. For a door with one panel, -1 reads the
// parameter without a number.
int getIFCDoorPanelPosition(const AString& defaultText, const Element* element, const ElementType* type, int panel);
int getIFCWindowPanelPosition(const AString& defaultText, const Element* element, const ElementType* type, int panel);
int getIFCWindowPanelOperation(const AString& defaultText, const Element* element, const ElementType* type, int panel);

// Read "IfcType"; "spiral" and "spiral stair" are equal. If the text is unknown, the shape of the runs decides.
int getIFCStairType(const AString& defaultText, const Element* stairs, const ElementType* type);
int getIFCRampType(const AString& defaultText, const Element* ramp, const ElementType* type);

// Read DOOR_OPERATION_TYPE and WINDOW_OPERATION_TYPE of the symbol, which may be null.
IFCDoorStyleOperation::Enum getIFCDoorStyleOperation(const ElementType* symbol);
IFCWindowStyleOperation::Enum getIFCWindowStyleOperation(const ElementType* symbol);

int getDoorPanelOperationFromStyleOperation(IFCDoorStyleOperation::Enum operation);

// These swap left and right, for mirrored doors and windows.
IFCDoorStyleOperation::Enum flipDoorStyleOperation(IFCDoorStyleOperation::Enum operation);
int flipDoorPanelPosition(int position);    // also for windows
int flipWindowPanelOperation(int operation);
IFCWindowStyleOperation::Enum flipWindowStyleOperation(IFCWindowStyleOperation::Enum operation);
