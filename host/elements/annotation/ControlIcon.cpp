#include "host/elements/annotation/ControlIcon.h"

ControlIconElem::~ControlIconElem() = default;

ControlIconElem::ControlIconElem(ElementId view, ControlIconType type, const XYZ& position)
    : type_(type), position_(position) {
    setOwnerDBView(view);
}
