// Texts in the model, such as a house number.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/XYZ.h"

struct ModelTextData {
    AString text;
    double height = 0;    // of the letters
    XYZ position;         // on the sketch plane, in model coordinates
    int align = 0;        // TextAlign bits: which part of the text is at this position
};

class Text3dElem final : public ElementKind<Text3dElem> {
public:
    Text3dElem(ElementId sketchPlane, ElementId type, const ModelTextData& data);
    ~Text3dElem() override;

    const ModelTextData& getData() const { return data_; }
    ElementId getHostId() const override { return sketchPlaneId_; }

protected:
    Err makeGRep(GRep& rep) const override;    // a rectangle in place of the text
    void listParents(std::vector<ElementId>& parents) const override;

private:
    ElementId sketchPlaneId_;
    ModelTextData data_;
};
