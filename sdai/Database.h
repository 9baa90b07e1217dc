// What is open in the process: one database with its schemas and models, found by name or by id.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sdai/Model.h"
#include "sdai/Schema.h"

namespace sdai {

// A schema under the name that a caller gave it ("IFC2x_FINAL"). Its dictionary entries have ids of this session.
struct DefinedSchema {
    std::string name;
    std::shared_ptr<const Schema> schema;
    SdaiSchema id;
    std::uint32_t firstEntryId;    // entities, then types, then inverse and explicit attributes
};

class Database {
public:
    // Null when none is open.
    static Database* open();

    const DefinedSchema* findSchema(std::string_view name) const;      // the caller's name, else the schema's own
    const DefinedSchema* findSchema(const Schema& schema) const;

    // Readers fill a model first and then put it in the place of the one of that name, so that a read that
    // fails leaves no model and the old one as it was.
    SdaiModel replaceModel(std::string_view repository, std::unique_ptr<Model> model);
    Model* findModel(std::string_view repository, std::string_view name);

    // The rest of this class is what Database.cpp and the session calls need.
};

}  // namespace sdai
