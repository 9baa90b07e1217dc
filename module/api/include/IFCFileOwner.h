// One open IFC model: created or read from a file, filled by entity constructors, written and closed.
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
// Only one model is open per process: opening another closes it. All calls must come from one thread.
//
// About 250 entity constructors are declared in constructors/, one file per group of entities, and included at the end
// of the class. Those that create an entity throw an InvalidOperationException without a transaction, unless a comment
// says that they need none.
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

// The first parameters of many entity constructors: the attributes of IfcRoot and those of a product.
#define IFC_ROOT_PARAMETERS \
    const IFCLabel &globalId, const IFCAnyHandle &ownerHistory, const IFCLabel &name, const IFCLabel &description
#define IFC_PRODUCT_PARAMETERS                                                            \
    IFC_ROOT_PARAMETERS, const IFCLabel &objectType, const IFCAnyHandle &objectPlacement, \
        const IFCAnyHandle &representation

class QUORBIN_API IFCFileOwner : public ReferenceableClass {
public:
    // --- the model ---------------------------------------------------------------------------------------
    // Creates a model with the schema in the options. Throws an InvalidOperationException, and leaves nothing behind,
    // if the schema file is missing, the name is invalid or the toolkit refuses.
    static OwnerReturn<IFCFileOwner> create(const IFCFileModelOptions& options);

    IFCFileOwner();
    ~IFCFileOwner() override;    // doesn't close the model, as another owner may use it

    // Shares the other owner's model. Each owner keeps its own temporary folder and transactions.
    IFCFileOwner& operator=(const IFCFileOwner& other);

    // Prepares for reading files of all supported schemas, or creates an empty IFC2x3 model without a header.
    ItfGenericError initializeEDM(bool createEmptyModel);

    // Reads a STEP, ifcXML or zipped file, depending on its extension. The importer gets warnings about faults that
    // users should know about. On failure the owner keeps its previous model.
    ItfGenericError readEDMFile(ImporterIFC& importer, const AString& path);

    // Describes how much of its file the model lacks. The file's log has the details.
    enum class Lost {
        Nothing,
        Something,    // values or whole entities that couldn't be read
        End,          // the file is truncated, so the extent of the loss is unknown
    };
    Lost getLost() const { return lost_; }

    // Indexes all inverse references of the model that was read, so that the first query is fast.
    void populateInverseMap();
    // Frees the memory of the index of inverse references. The next query builds it again.
    void clearInverseMap();

    // Writes the model. Throws on any failure, and leaves an existing file unchanged. It also fails if another owner
    // has opened a model since, because that has closed this one.
    void write(const IFCFileWriteOptions& options) const;

    // Closes the model, unless another owner has closed it, and deletes its database. Further calls do nothing.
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

    // Adds an entity to the innermost transaction, which must exist.
    void addHandle(const IFCAnyHandle& handle);

    // --- entities ----------------------------------------------------------------------------------------
    // Creates an entity of that type, with all attributes unset. Throws an InvalidOperationException if the schema
    // lacks the type, or if it's abstract.
    IFCAnyHandle createInstance(const IFCName& className);
    IFCAnyHandle createHeaderInstance(const IFCName& className);

    // Deletes placements that no product uses. Placements relative to a deleted one keep their position, and become
    // relative to its parent. In schemas before IFC2x3, only deletes placements that nothing refers to. This function
    // and the next do nothing if the caller keeps track of inverse references.
    void removeUnusedPointers();
    // Deletes geometry that nothing refers to, such as parts of a body that was then written in another form. Call it
    // just before writing the file, because it would also delete geometry that is only used later.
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

    AString getEDMPath() const;    // empty if the database has no files on disk
    // If the toolkit refuses, these throw an exception that names the caller.
    void openSession(const SchemaSource& schema, int cacheSize,
                     std::source_location caller = std::source_location::current());
    void createModel(const SchemaSource& schema, std::source_location caller = std::source_location::current());

    // Create an entity. Constructors call the first two: see module/toolkit/EntityConstructors.h. Only `create`
    // requires a transaction.
    IFCAnyHandle create(const char* className, std::initializer_list<EntityAttribute> attributes,
                        std::source_location caller = std::source_location::current());
    IFCAnyHandle createWithoutTransaction(const char* className, std::initializer_list<EntityAttribute> attributes,
                                          std::source_location caller = std::source_location::current());
    IFCAnyHandle createIn(const EDMModel& model, const IFCName& className,
                          std::source_location caller = std::source_location::current());

    std::unique_ptr<FileUtil::AutoCleanTempFolder> databaseFolder_;
    EDMModel model_;
    EDMModel headerModel_;
    bool closed_ = false;
    Lost lost_ = Lost::Nothing;

    const std::shared_ptr<IFCOpenTransactions> transactions_;    // shared with the IFCTransaction objects
};
