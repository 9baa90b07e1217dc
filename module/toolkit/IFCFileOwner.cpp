// Opens and closes models, and creates entities in them.
#include "IFCFileOwner.h"

#include "IFCFileModelOptions.h"
#include "IFCTransaction.h"
#include "host/base/Diagnostics.h"
#include "module/toolkit/EntityConstructors.h"
#include "module/toolkit/IFCInverseManager.h"
#include "module/toolkit/Session.h"

IFCFileOwner::IFCFileOwner() : transactions_(std::make_shared<IFCOpenTransactions>()) {}
IFCFileOwner::~IFCFileOwner() = default;

IFCFileOwner& IFCFileOwner::operator=(const IFCFileOwner& other) {
    model_ = other.model_;
    headerModel_ = other.headerModel_;
    closed_ = other.closed_;
    lost_ = other.lost_;
    return *this;
}

// --- the model -------------------------------------------------------------------------------------------------------

OwnerReturn<IFCFileOwner> IFCFileOwner::create(const IFCFileModelOptions& options) {
    const SchemaSource schema{options.getSchemaFile(), options.getSchemaName()};
    if (!FileUtil::fileExists(schema.file))
        throw InvalidOperationException(FunctionId::here(), "Schema file does not exist.");
    if (schema.name.empty() || schema.name.contains(","))
        throw InvalidOperationException(FunctionId::here(), "Schema name is not valid.");

    auto owner = std::make_unique<IFCFileOwner>();
    try {
        owner->openSession(schema, options.getCacheSize());
        owner->createModel(schema);
        owner->headerModel_ = createEDMModel("header_section_schema", kHeaderModel);
    } catch (...) {
        closeEDMDatabaseIfOpen();
        throw;
    }
    getIFCInverseManager().setUserControlled(options.getUserControlledInverses());
    return owner;
}

ItfGenericError IFCFileOwner::initializeEDM(bool createEmptyModel) {
    try {
        const auto schemas = getImportSchemas();
        openSession(schemas[0], IFCFileModelOptions().getCacheSize());
        if (createEmptyModel) {
            createModel(schemas[0]);
        } else {
            for (const SchemaSource& older : std::span(schemas).subspan(1)) defineEDMSchema(older);
        }
        return ItfGenericError::Success;
    } catch (const std::exception& problem) {
        dbgWarn("IFC: %s", problem.what());
        return ItfGenericError::SessionFailed;
    }
}

// Returns null if the folder can't be created, for example because the disk is full. The database also works without
// it, as models are kept in memory.
static std::unique_ptr<FileUtil::AutoCleanTempFolder> createDatabaseFolder() {
    try {
        return std::make_unique<FileUtil::AutoCleanTempFolder>();
    } catch (const InternalException&) {
        return nullptr;
    }
}

AString IFCFileOwner::getEDMPath() const { return databaseFolder_ ? databaseFolder_->getPath() : AString(); }

void IFCFileOwner::openSession(const SchemaSource& schema, int cacheSize, std::source_location caller) {
    model_ = headerModel_ = EDMModel();
    closed_ = false;
    lost_ = Lost::Nothing;
    databaseFolder_ = createDatabaseFolder();
    if (databaseFolder_ && isToolkitTraced()) databaseFolder_->keep();
    openEDMSession(getEDMPath(), schema, cacheSize, caller);
    getIFCInverseManager().setUserControlled(false);    // an earlier export may have set it
}

void IFCFileOwner::createModel(const SchemaSource& schema, std::source_location caller) {
    setCurrentSchemaName(schema.name);
    model_ = createEDMModel(schema.name, kDataModel, caller);
}

void IFCFileOwner::close() {
    // Without a model, the open database may be another owner's. The next session closes it.
    if (closed_ || !model_.hasValue()) return;
    // Another owner may have closed the model, and another model may have been opened since.
    if (getOpenEDMModel().id() == model_.id()) {
        closeEDMModel(model_);
        if (headerModel_.hasValue()) closeEDMModel(headerModel_);
        closeEDMDatabase();
    }
    closed_ = true;
    deleteEDMDatabase(getEDMPath());
}

void IFCFileOwner::populateInverseMap() {
    // The first query makes the toolkit index all inverse references. Valid files have a project to query.
    std::vector<IFCAnyHandle> projects;
    model_.getEntityList(IFCEntityType::IfcProject, projects, IFCSubtypes::Exclude);
    if (!projects.empty()) getIFCInverseManager().getInverseAggregate(projects.front(), "IsDecomposedBy");
}

// The toolkit discards its index of inverse references when a model is closed.
void IFCFileOwner::clearInverseMap() {
    closeEDMModel(model_);
    openEDMModel(model_);
}

// --- entities --------------------------------------------------------------------------------------------------------

bool IFCFileOwner::isTransactionStarted() const { return !transactions_->begins.empty(); }

void IFCFileOwner::addHandle(const IFCAnyHandle& handle) {
    requireTransaction(isTransactionStarted());
    if (handle.hasValue()) transactions_->uncommitted.push_back(handle);
}

IFCAnyHandle IFCFileOwner::createInstance(const IFCName& className) { return createIn(model_, className); }

IFCAnyHandle IFCFileOwner::createHeaderInstance(const IFCName& className) { return createIn(headerModel_, className); }

IFCAnyHandle IFCFileOwner::createIn(const EDMModel& model, const IFCName& className, std::source_location caller) {
    const IFCAnyHandle created(sdaiCreateInstanceBN(model.id(), className.text()));
    queryAndThrowEDMError(caller);
    if (isTransactionStarted()) transactions_->uncommitted.push_back(created);
    return created;
}

IFCAnyHandle IFCFileOwner::create(const char* className, std::initializer_list<EntityAttribute> attributes,
                                  std::source_location caller) {
    requireTransaction(isTransactionStarted(), caller);
    return createWithoutTransaction(className, attributes, caller);
}

IFCAnyHandle IFCFileOwner::createWithoutTransaction(const char* className,
                                                    std::initializer_list<EntityAttribute> attributes,
                                                    std::source_location caller) {
    const IFCAnyHandle created = createIn(model_, className, caller);
    setAttributes(created, attributes);
    return created;
}

void setAttributes(const IFCAnyHandle& entity, std::initializer_list<EntityAttribute> attributes) {
    for (const EntityAttribute& attribute : attributes) attribute.writeTo(entity);
}
