// What kind of thing an element is, as a number of its literal table in module/toolkit/LiteralTables.h.
//
//   int position = getIFCWindowPanelPosition("", window, type, 2);    // from the parameter "PanelPosition2"
//
// Users write the literal into a parameter of the element or of its type, whatever its case, blanks and underscores.
// Without the parameter `defaultText` counts. An unusable text gives the table's last literal, NOTDEFINED, unless a
// comment says otherwise. Element and type may be null.
#pragma once

#include "IFCEnumerations.h"
#include "host/base/AString.h"

class Element;
class ElementType;

// From "IFCType"; a ceiling when it says nothing usable.
IFCCoveringType::Enum getIFCCoveringType(const AString& defaultText, const Element* element, const ElementType* type);

// From "Construction". Any other text makes a door USERDEFINED.
int getIFCDoorStyleConstructionType(const AString& defaultText, const Element* element, const ElementType* type);
int getIFCWindowStyleConstructionType(const AString& defaultText, const Element* element, const ElementType* type);

// From "PanelPosition" and "PanelOperation" with the number of the panel; a door that has one panel passes -1 and needs
// no number.
int getIFCDoorPanelPosition(const AString& defaultText, const Element* element, const ElementType* type, int panel);
int getIFCWindowPanelPosition(const AString& defaultText, const Element* element, const ElementType* type, int panel);
int getIFCWindowPanelOperation(const AString& defaultText, const Element* element, const ElementType* type, int panel);

// From "IfcType"; "spiral" and "spiral stair" are one. When it says nothing usable, the runs show the shape.
int getIFCStairType(const AString& defaultText, const Element* stairs, const ElementType* type);
int getIFCRampType(const AString& defaultText, const Element* ramp, const ElementType* type);

// From the parameters DOOR_OPERATION_TYPE and WINDOW_OPERATION_TYPE of the symbol, which may be null.
IFCDoorStyleOperation::Enum getIFCDoorStyleOperation(const ElementType* symbol);
IFCWindowStyleOperation::Enum getIFCWindowStyleOperation(const ElementType* symbol);

// What a door's operation says of its panels.
int getDoorPanelOperationFromStyleOperation(IFCDoorStyleOperation::Enum operation);

// The other way round, for a door or window that is mirrored: left is right then.
IFCDoorStyleOperation::Enum flipDoorStyleOperation(IFCDoorStyleOperation::Enum operation);
int flipDoorPanelPosition(int position);    // also of windows
int flipWindowPanelOperation(int operation);
IFCWindowStyleOperation::Enum flipWindowStyleOperation(IFCWindowStyleOperation::Enum operation);
