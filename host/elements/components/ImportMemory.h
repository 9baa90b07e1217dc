// Stores what files say about elements but the elements can't store themselves, such as names that were already in use,
// or missing colours. Most of it is only valid until users change the element.
#pragma once

#include <optional>

#include "host/document/model/StyleSettings.h"
#include "host/geometry/curves/Trf.h"

class Element;
class FamilyInstance;
class Instance;
class RoomElem;

// Records the element's name in the file if the document had to give it another one.
void rememberNameInFile(const Element& element, const AString& name);
// Returns the element's name or, if the import had to change it, the original until a user renames the element. Returns
// an empty text for imported components without a name of their own, although getName returns that of their type.
AString getNameInFile(const Element& element);

// Records a Tag or GlobalId that identifies the element in its file. For copies of the element, which have the same
// parameters, isIdOfAnotherElement returns true.
void rememberIdInFile(const Element& element, const AString& id);
bool isIdOfAnotherElement(const Element& element, const AString& id);

// Records the element's current type as its type in the file.
void rememberTypeInFile(const Element& element);
ElementId getTypeInFile(const Element& element);    // -1 if none was recorded
// Returns the first imported element that had this element's current type, whatever type it has now. Null if there is
// none, or if it was deleted.
const Element* findFirstOfTypeInFile(const Element& element);

// Records what the file calls the element's type. This is only needed if it isn't the type's name.
void rememberTypeLabel(const Element& element, const AString& label);
// Returns false if the label is from the file, but the element has got another type after the import. Labels that users
// have set stay valid.
bool isTypeLabelValid(const Element& element, const AString& label);

// Call this before each import, because the same names and ids may stand for other materials and types in another file.
void beginNextFile(const ADocument& document);
void rememberFileOf(const Element& element);
std::optional<int> getFileNumber(const Element& element);               // nothing for elements that users made
bool areFromSameFile(const Element& type, const Element& otherType);    // false if users made either

// Records the assembly that a part belongs to. Groups and curtain walls don't need this, because they hold their parts.
void rememberAssemblyInFile(const Element& part, const Element& assembly);
ElementId getAssemblyInFile(const Element& part);    // -1 for none

// Records the element's class and predefined type in the file. This is only needed if they differ from those of the
// element's category.
void rememberClassInFile(const Element& element, const AString& className, const AString& predefinedType);
// Returns whether this label was recorded as the name of the element's type or class.
bool isLabelInFile(const Element& element, const AString& label);
// Returns the class and predefined type of the first element of this type whose class was recorded, or empty texts.
std::pair<AString, AString> getClassOfElements(const Element& type);

// Records whether the file gives the material a colour. If it doesn't, isColoured returns false until the material's
// appearance changes.
void rememberWhetherColoured(const MaterialElem& material, bool isColoured);
bool isColoured(const MaterialElem& material);

// Records which material has this name in the imported file. It can then be found even if users have renamed it.
void rememberMaterialName(const MaterialElem& material, const AString& nameInFile);
// Returns the new name if users have renamed the material that has this name in the product's file. Otherwise returns
// `nameInFile`.
AString getCurrentMaterialName(const Element& product, const AString& nameInFile);

// Records the element's current materials as those in the file.
void rememberMaterialsInFile(const Element& element);
// Returns false if the element's type or the materials of this type differ from the recorded ones. Returns true if
// nothing was recorded.
bool hasMaterialsAsInFile(const Element& element);
// Call this after a change of type. Replaces the component's structural material by that of the new type, unless a user
// has chosen it. A component without one doesn't get any.
void takeStructuralMaterialOfType(FamilyInstance& component, ElementId formerType);

// The position of material layers on an element whose type has no layers.
struct LayersInFile {
    Trf placement;           // the element's placement in the file
    XYZ start, direction;    // where the first layer begins, and the direction in which the others follow
    // A point on the wall's location line, from which the layers are measured. If unset, they are measured from the
    // origin of `placement`.
    std::optional<XYZ> pointOnLocationLine;
};
// Records the position of layers, in model coordinates. They move with the component.
void rememberLayersInFile(const Instance& component, const LayersInFile& layers);
std::optional<LayersInFile> getLayersInFile(const Element& element);

// Records the room that the file gives for the component. The component may be above the ceiling of this room, in its
// wall, or in two overlapping rooms. The record is valid until the component leaves the room.
void rememberRoomInFile(const FamilyInstance& component, const RoomElem& room);
ElementId getRoomInFile(const FamilyInstance& component);    // -1 for none
// Returns the component's getPointForRoom() plus the offset that led from there into its room when the file was
// imported. So when a lamp above a ceiling is moved, it belongs to the room below its new position. Offsets of 3 feet
// or more are ignored.
XYZ getPointOffsetIntoRoom(const FamilyInstance& component);
