// Something that will become an element of the document once the whole file is read. Readers fill a creator and hand it
// to the set; other creators ask the set for its element by the id under which it was registered.
//
// A new kind derives from this class and says how to make its element:
//
//   class LevelElementCreator final : public ElementCreator {
//       bool isValid() const override { return std::isfinite(elevation_); }
//       Err createInternal() override;
#pragma once

#include "host/base/ElementId.h"
#include "host/base/ItfGenericError.h"
#include "host/elements/components/ImportMemory.h"
#include "module/import/creation/ElementCreatorId.h"
#include "module/import/creation/TypeInFile.h"

class ADocument;
class ElementCreatorSet;

// The pass in which the set creates it.
enum class CreationPass { Curves, Families, Openings, Others, Rooms, RoomsWithoutNumber };

class ElementCreator {
public:
    explicit ElementCreator(AString globalId = {}, IFCPropertyMap properties = {})
        : globalId_(std::move(globalId)), properties_(std::move(properties)) {}
    virtual ~ElementCreator();
    ElementCreator(const ElementCreator&) = delete;
    ElementCreator& operator=(const ElementCreator&) = delete;

    ElementCreatorId getCreatorId() const { return creatorId_; }
    ElementId getElementId() const { return elementId_; }      // -1 until it is created
    void setName(AString name) { name_ = std::move(name); }    // the element's, not that of its type
    // What the file says of the element's type, or of the type that it becomes. Null if it has none.
    void setTypeInFile(std::shared_ptr<const TypeInFile> type) { typeInFile_ = std::move(type); }
    const TypeInFile* getTypeInFile() const { return typeInFile_.get(); }
    // The name of its type in the file, which the element's symbol gets. The family may have a name of its own.
    void setTypeName(AString name, AString family = {}) {
        typeName_ = std::move(name), familyName_ = std::move(family);
    }
    void setLayersInFile(const std::optional<LayersInFile>& layers) { layers_ = layers; }
    void setDescription(AString description) { description_ = std::move(description); }    // becomes the comments
    const IFCPropertyMap& getProperties() const { return properties_; }
    IFCPropertyMap& getProperties() { return properties_; }    // those that nobody erases become its parameters

    virtual CreationPass getPass() const { return CreationPass::Others; }
    // Whether there is enough to create the element from.
    virtual bool isValid() const = 0;
    // Whether the other one would become the same element, so that one is enough.
    virtual bool isEqual(const ElementCreator&) const { return false; }
    // Equal creators have equal hashes, by which one is found among thousands. Those with 0 are all compared.
    virtual std::size_t getHash() const { return 0; }

protected:
    const AString& getName() const { return name_; }
    void setElementId(ElementId id) { elementId_ = id; }
    ElementCreatorSet& getSet() const { return *set_; }    // that it was added to
    ADocument& getDocument() const;

    // Returns 0 after setElementId, or kNothingToCreate when no element is needed. After any other code, and after an
    // exception, the element is deleted again if it was set.
    virtual Err createInternal() = 0;

private:
    friend class ElementCreatorSet;
    friend class TypeRecords;

    ElementCreatorSet* set_ = nullptr;
    ElementCreatorId creatorId_ = invalidCreatorId;
    ElementId elementId_;
    bool busy_ = false;
    bool isNothing_ = false;    // and isn't tried again: a million others may ask for it
    AString globalId_, name_, typeName_, familyName_, description_;
    std::shared_ptr<const TypeInFile> typeInFile_;
    IFCPropertyMap properties_;
    std::optional<LayersInFile> layers_;
};
