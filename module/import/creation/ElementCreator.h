// The data from which an element is created, usually once the whole file has been read. Readers fill a creator and add
// it to the ElementCreatorSet, where other creators find its element by the creator's id.
//
// A new kind of creator derives from this class:
//
//   class LevelElementCreator final : public ElementCreator {
//       bool isValid() const override { return std::isfinite(elevation_); }
//       Err createInternal() override;
//   };
#pragma once

#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"
#include "host/elements/components/ImportMemory.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/creation/TypeInFile.h"

class ADocument;
class ElementCreatorSet;

// ElementCreatorSet creates levels first, then the other elements in these passes, unless one is needed earlier.
enum class CreationPass { Curves, Families, Openings, Others, Rooms, RoomsWithoutNumber };

class ElementCreator {
public:
    explicit ElementCreator(AString globalId = {}, IFCPropertyMap properties = {})
        : globalId_(std::move(globalId)), properties_(std::move(properties)) {}
    virtual ~ElementCreator();
    ElementCreator(const ElementCreator&) = delete;
    ElementCreator& operator=(const ElementCreator&) = delete;

    ElementCreatorId getCreatorId() const { return creatorId_; }
    ElementId getElementId() const { return elementId_; }      // -1 until the element is created
    void setName(AString name) { name_ = std::move(name); }    // of the element, not of its type
    // The data in the file about the element's type, or about the element if it is a type. May be null.
    void setTypeInFile(std::shared_ptr<const TypeInFile> type) { typeInFile_ = std::move(type); }
    // Sets the names that the element's type and the family of that type have in the file. The element's symbol gets
    // the name of the type.
    void setTypeName(AString name, AString family = {}) {
        typeName_ = std::move(name), familyNameInFile_ = std::move(family);
    }
    void setLayersInFile(const std::optional<LayersInFile>& layers) { layers_ = layers; }
    // The description becomes the element's comments.
    void setDescription(AString description) { description_ = std::move(description); }
    const IFCPropertyMap& getProperties() const { return properties_; }
    IFCPropertyMap& getProperties() { return properties_; }    // properties become parameters

    virtual CreationPass getPass() const { return CreationPass::Others; }
    // Whether the data suffice to create the element.
    virtual bool isValid() const = 0;
    // Whether the other creator would create an equal element.
    virtual bool isEqual(const ElementCreator&) const { return false; }
    // Equal creators must have equal hashes, so that one is found quickly among thousands. With 0, all creators of the
    // same class are compared.
    virtual std::size_t getHash() const { return 0; }

protected:
    const AString& getName() const { return name_; }
    const AString& getGlobalId() const { return globalId_; }
    void setElementId(ElementId id) { elementId_ = id; }
    ElementCreatorSet& getSet() const { return *set_; }    // the set that contains this creator
    ADocument& getDocument() const;

    // Returns 0 after setElementId, or kNothingToCreate if no element is needed. After any other code, and after an
    // exception, an element that was set is deleted again.
    virtual Err createInternal() = 0;

private:
    friend class ElementCreatorSet;
    friend class TypeRecords;

    ElementCreatorSet* set_ = nullptr;
    ElementCreatorId creatorId_ = invalidCreatorId;
    ElementId elementId_;
    bool isBeingCreated_ = false;
    bool needsNoElement_ = false;    // set after kNothingToCreate, so that createInternal isn't called again
    AString globalId_, name_, typeName_, familyNameInFile_, description_;
    std::shared_ptr<const TypeInFile> typeInFile_;
    IFCPropertyMap properties_;
    std::optional<LayersInFile> layers_;
};
