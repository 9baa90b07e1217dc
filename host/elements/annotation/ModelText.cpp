#include "host/elements/annotation/ModelText.h"

#include "host/document/display/GGroup.h"
#include "host/elements/annotation/TextNote.h"
#include "host/elements/sketch/Sketch.h"

Text3dElem::~Text3dElem() = default;

Text3dElem::Text3dElem(ElementId sketchPlane, ElementId type, const ModelTextData& data)
    : sketchPlaneId_(sketchPlane), data_(data) {
    initTypeId(type);
    setName(data.text);
}

// Returns where a text begins relative to its position, as a fraction of its length or height.
static double getRelativeStart(int align, int startBit, int endBit) {
    const bool isAtStart = align & startBit, isAtEnd = align & endBit;
    return isAtStart == isAtEnd ? -0.5 : isAtStart ? 0 : -1;
}

Err Text3dElem::makeGRep(GRep& rep) const {
    constexpr double kLetterWidth = 0.6;    // relative to the height; an estimate
    const auto* sketchPlane = getDocument()->getElementAs<SketchPlane>(sketchPlaneId_);
    if (!sketchPlane) return 1;
    const Plane plane = sketchPlane->getPlane();
    const XYZ baseline = plane.getXVec() * (kLetterWidth * data_.height * static_cast<double>(data_.text.length())),
              up = plane.getYVec() * data_.height;
    const XYZ corner = data_.position + baseline * getRelativeStart(data_.align, kAlignLeft, kAlignRight) +
                       up * getRelativeStart(data_.align, kAlignBottom, kAlignTop);
    const XYZ corners[] = {corner, corner + baseline, corner + baseline + up, corner + up};
    for (int i = 0; i < 4; ++i) rep.attachSubNode(std::make_unique<GLine>(corners[i], corners[(i + 1) % 4]));
    return 0;
}

void Text3dElem::listParents(std::vector<ElementId>& parents) const {
    Element::listParents(parents);
    parents.push_back(sketchPlaneId_);
}
