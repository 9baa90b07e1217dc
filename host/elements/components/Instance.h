// Instances of a symbol, placed in the model. Add an instance to the document before you place it, because the document
// finds the level that the placement is relative to.
#pragma once

#include "host/document/model/ADocument.h"
#include "host/geometry/curves/Trf.h"

class Instance : public Element {
public:
    ~Instance() override;

    // Returns the placement of the instance in the model. It stays the same if the instance gets another level.
    Trf getTrf() const { return Trf::concatTrf(getBase(), trfFromBase_); }
    virtual void setTrf(const Trf& trf);
    virtual void move(const XYZ& by);
    double getHeightAboveLevel() const;    // without a level, above 0
    void setHeightAboveLevel(double height);
    void setAssocLevelId(ElementId id) override;

    // Returns the type of the instance, or null if it has none.
    const ElementType* getSymbol() const;

protected:
    Instance() = default;
    Instance(const Instance&) = default;
    Instance& operator=(const Instance&) = default;

    // Returns the coordinate system that the instance moves with, such as that of its level or host. getTrfFromBase is
    // relative to it.
    virtual Trf getBase() const;
    const Trf& getTrfFromBase() const { return trfFromBase_; }
    Err makeGRep(GRep& rep) const override;

private:
    Trf trfFromBase_;
};
