// Finds the instances that refer to another one, through inverse attributes ("PlacesObject", "IsDefinedBy").
//
//   std::set<IFCAnyHandle> products;
//   getIFCInverseManager().getInverse(placement, "PlacesObject", products);
//
// References needn't be registered, nor cleared between two files: the toolkit finds them all, including those in
// lists, and results always reflect the current state of the model.
#pragma once

#include "IFCAggregate.h"
#include "IFCAnyHandle.h"
#include "IFCName.h"

class IFCInverseManager {
public:
    // True if the caller of IFCFileOwner::create keeps its own record of references. The functions below then find
    // none.
    bool isUserControlled() const { return userControlled_; }
    void setUserControlled(bool userControlled) { userControlled_ = userControlled; }

    // Adds the instances that refer to `instance`. Returns the toolkit's code, which is 0 even if there are none.
    int getInverse(const IFCAnyHandle& instance, const IFCName& inverseAttribute,
                   std::set<IFCAnyHandle>& referrers) const;

    // Returns the instances that refer to `instance`, in a list that later changes of the model don't affect. Null if
    // there are none, or if the toolkit refuses.
    IFCReferrers getInverseAggregate(const IFCAnyHandle& instance, const IFCName& inverseAttribute) const;

private:
    bool userControlled_ = false;
};

IFCInverseManager& getIFCInverseManager();
