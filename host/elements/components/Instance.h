// Copies of a symbol that stand somewhere in the model. They are placed after they were added to the document: their
// place counts from a level that only the document knows.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/Trf.h"

class Instance : public Element {
public:
    ~Instance() override;

    // From the symbol's coordinates to the model's. An instance moves with its level, but taking another level doesn't
    // move it.
    Trf getTrf() const { return Trf::concatTrf(getBase(), trf_); }
    virtual void setTrf(const Trf& trf);
    virtual void move(const XYZ& by);
    double getHeightAboveLevel() const;    // without a level, above 0
    void setHeightAboveLevel(double height);
    void setAssocLevelId(ElementId id) override;

    // Whose graphics it shows; null without a type.
    const ElementType* getSymbol() const;

protected:
    Instance() = default;
    Instance(const Instance&) = default;
    Instance& operator=(const Instance&) = default;

    // What the instance moves with, and where it is from there.
    virtual Trf getBase() const;
    const Trf& getTrfFromBase() const { return trf_; }
    Err makeGRep(GRep& rep) const override;

private:
    Trf trf_;
};
