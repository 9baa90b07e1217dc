// One open IFC model: made new or read from a file, filled by its entity constructors, written and closed.
//
//   IFCFileModelOptions options;
//   options.setSchemaFile("EDM/IFC2X3_TC1.exp");
//   options.setSchemaName("IFC2x3");
//   OwnerReturn<IFCFileOwner> file = IFCFileOwner::create(options);
//
//   IFCTransaction transaction(*file);
//   IFCAnyHandle steel = file->createMaterial(IFCLabel("Steel"));
//   transaction.commit();
//
//   IFCFileWriteOptions target;
//   target.setFileName("house.ifc");
//   file->write(target);
//   file->close();
//
// The process has one model at a time: opening another closes the one before. All calls come from one thread.
//
// The class has about 250 entity constructors. Their declarations stand in a file for each group of entities, in
// constructors/, and are included at the end of the class: each group can be read and changed alone, and callers
// still find one class.
#pragma once

#include <initializer_list>
#include <memory>
#include <source_location>
#include <vector>

#include "EDMModel.h"
#include "IFCAnyHandle.h"
#include "IFCEnumerations.h"
#include "IFCFileModelOptions.h"
#include "IFCFileWriteOptions.h"
#include "IFCLabel.h"
#include "IFCName.h"
#include "IFCTransaction.h"
#include "QuorbinApi.h"
#include "host/base/AString.h"
#include "host/base/Arr.h"
#include "host/base/FileUtil.h"
#include "host/base/ItfGenericError.h"
#include "host/base/OwnerReturn.h"
#include "host/base/ReferenceableClass.h"
#include "host/base/Set.h"

class CurveLoop;
class Element;
class ElementId;
class ElementType;
class EntityAttribute;
class ExporterIFC;
class IFCHandleOrValue;
class IFCMeasureValue;
class IFCValue;
class ImporterIFC;
class Plane;
class Trf;
struct IFCOpenTransactions;
struct SchemaSource;
struct XYZ;

// How small and sharp the highlights of a surface are.
using IFCSpecularExponent = double;

// What the constructors of most entities begin with: the attributes of IfcRoot, and those of a product.
#define IFC_ROOT_PARAMETERS \
    const IFCLabel &globalId, const IFCAnyHandle &ownerHistory, const IFCLabel &name, const IFCLabel &description
#define IFC_PRODUCT_PARAMETERS                                                            \
    IFC_ROOT_PARAMETERS, const IFCLabel &objectType, const IFCAnyHandle &objectPlacement, \
        const IFCAnyHandle &representation

class QUORBIN_API IFCFileOwner : public ReferenceableClass {
public:
    // --- the model ---------------------------------------------------------------------------------------
    // A new model in the schema that the options name. InvalidOperationException when the schema file is
    // missing, the name is no name, or the toolkit refuses; nothing is left behind then.
    static OwnerReturn<IFCFileOwner> create(const IFCFileModelOptions& options);

    IFCFileOwner();
    ~IFCFileOwner() override;    // without closing the model: another owner may use it

    // Shares the other's model. Folder and transactions stay each owner's own.
    IFCFileOwner& operator=(const IFCFileOwner& other);

    // Gets ready to read a file of any supported schema or, with `bareModel`, makes an empty IFC2x3 model that
    // has no header.
    ItfGenericError initializeEDM(bool bareModel);

    // Reads a STEP file, an ifcXML file or a zipped one, as the extension says. What the user should know of its
    // faults goes to the importer's warnings. On failure the owner keeps the model that it had.
    ItfGenericError readEDMFile(ImporterIFC& importer, const AString& path);

    // What the model lacks of the file that it was read from. The file's log names it.
    enum class Lost {
        Nothing,
        Something,    // values or whole entities that no model can hold
        End,          // the file breaks off, and nobody knows how much is missing
    };
    Lost getLost() const { return lost_; }

    // Finds out who refers to whom in the model that was read, so that the first question is quick.
    void populateInverseMap();
    // Gives the memory back that this takes. Who asks again waits again.
    void clearInverseMap();

    // Writes the model. On any failure an exception leaves, and the file that was there stays as it was. Another owner
    // may have opened a model since: then there is nothing left to write, which is a failure too.
    void write(const IFCFileWriteOptions& options) const;

    // Closes the model and deletes its database. Does nothing when this owner or another has closed it.
    void close();

    const EDMModel& getEDMModel() const { return model_; }
    EDMModel& getEDMModelForWrite() { return model_; }
    void setEDMModel(const EDMModel& model) { model_ = model; }
    const EDMModel& getEDMHeaderModel() const { return headerModel_; }
    EDMModel& getEDMHeaderModelForWrite() { return headerModel_; }
    void setEDMHeaderModel(const EDMModel& model) { headerModel_ = model; }

    // --- transactions: see IFCTransaction ----------------------------------------------------------------
    static bool isTransactionStarted(const ExporterIFC* exporterIFC);
    bool isTransactionStarted() const;

    // Makes an entity part of the innermost transaction, which must exist.
    void addHandle(const IFCAnyHandle& handle);

    // --- entities ----------------------------------------------------------------------------------------
    // An entity of that name with no attribute set.
    IFCAnyHandle createInstance(const IFCName& entity);
    IFCAnyHandle createHeaderInstance(const IFCName& entity);

    // Deletes the placements that place nothing, and moves those that hang on them to their parents.
    void removeUnusedPointers();
    // Deletes geometry that nothing refers to: parts of a body that then turned out to be another one. Call it before
    // the file is written, when no geometry waits for its product any more.
    void removeUnusedGeometry();

#include "constructors/elements.inc"
#include "constructors/geometry.inc"
#include "constructors/presentation.inc"
#include "constructors/project.inc"
#include "constructors/properties.inc"
#include "constructors/relationships.inc"
#include "constructors/representations.inc"
#include "constructors/types.inc"

private:
    friend class IFCTransaction;

    AString getEDMPath() const;    // empty: nothing of the database is on disk
    // What the toolkit refuses here and below is an exception of the caller.
    void openSession(const SchemaSource& schema, int cacheSize,
                     std::source_location caller = std::source_location::current());
    void createModel(const SchemaSource& schema, std::source_location caller = std::source_location::current());

    // The mechanism of the constructors: module/toolkit/EntityConstructors.h explains it.
    IFCAnyHandle create(const char* entity, std::initializer_list<EntityAttribute> attributes,
                        std::source_location constructor = std::source_location::current());
    IFCAnyHandle createFreely(const char* entity, std::initializer_list<EntityAttribute> attributes,
                              std::source_location constructor = std::source_location::current());
    IFCAnyHandle createIn(const EDMModel& model, const IFCName& entity,
                          std::source_location caller = std::source_location::current());

    std::unique_ptr<FileUtil::AutoCleanTempFolder> databaseFolder_;
    EDMModel model_;
    EDMModel headerModel_;
    bool closed_ = false;
    Lost lost_ = Lost::Nothing;

    const std::shared_ptr<IFCOpenTransactions> transactions_;    // shared with them
};
