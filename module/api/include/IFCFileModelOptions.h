// Options for IFCFileOwner::create.
//
//   IFCFileOwner::create(IFCFileModelOptions::forVersion(IFCVersion::IFC2x3));
#pragma once

#include "QuorbinApi.h"
#include "host/base/AString.h"

enum class IFCVersion;

class IFCFileModelOptions {
public:
    // Options with the schema of that version, from the host's "EDM" folder.
    QUORBIN_API static IFCFileModelOptions forVersion(IFCVersion version);

    // The EXPRESS file that declares the schema, and the toolkit's name for the schema, such as "IFC2x3".
    const AString& getSchemaFile() const { return schemaFile_; }
    void setSchemaFile(const AString& path) { schemaFile_ = path; }
    const AString& getSchemaName() const { return schemaName_; }
    void setSchemaName(const AString& name) { schemaName_ = name; }

    // The size of the toolkit's memory, in blocks. Has no effect, because memory is allocated as needed.
    int getCacheSize() const { return cacheSize_; }
    void setCacheSize(int blocks) { cacheSize_ = blocks; }

    // If true, the caller keeps track of inverse references, and IFCInverseManager finds none.
    bool getUserControlledInverses() const { return userControlledInverses_; }
    void setUserControlledInverses(bool userControlled) { userControlledInverses_ = userControlled; }

    IFCFileModelOptions* __cloneForAPIOnly() const { return new IFCFileModelOptions(*this); }

private:
    AString schemaFile_;
    AString schemaName_;
    int cacheSize_ = 8192;
    bool userControlledInverses_ = false;
};
