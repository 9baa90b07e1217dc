// A small schema with every kind of value in STEP files, and a function that turns records into a file.
#pragma once

#include <memory>
#include <string>

#include "sdai/schema/Schema.h"

namespace sdai::testing {

inline constexpr const char* kTrialSchema = R"(
SCHEMA TRIAL;
TYPE Label = STRING; END_TYPE;
TYPE Length = REAL; END_TYPE;
TYPE Count = INTEGER; END_TYPE;
TYPE Whole = LIST [1:?] OF INTEGER; END_TYPE;
TYPE Kind = ENUMERATION OF (SOLID, SEE_THROUGH); END_TYPE;
TYPE Measure = SELECT (Label, Length, Count, Whole, Kind); END_TYPE;
TYPE Thing = SELECT (Point, Measure); END_TYPE;
ENTITY Point; Coordinates : LIST [1:3] OF Length; END_ENTITY;
ENTITY Line; Points : LIST [2:?] OF Point; END_ENTITY;
ENTITY Pair; Ends : ARRAY [1:2] OF Point; END_ENTITY;
ENTITY Root ABSTRACT SUPERTYPE; Name : OPTIONAL Label; END_ENTITY;
ENTITY Wall SUBTYPE OF (Root); Place : Point; Load : BOOLEAN; Sort : OPTIONAL Kind; END_ENTITY;
ENTITY Unit; Size : Count; END_ENTITY;
ENTITY Metre SUBTYPE OF (Unit); Prefix : LOGICAL; DERIVE SELF\Unit.Size : Count := 1; END_ENTITY;
ENTITY Value; Given : Thing; Amount : OPTIONAL NUMBER; Bits : OPTIONAL BINARY; END_ENTITY;
ENTITY Grid; Rows : LIST OF LIST OF INTEGER; END_ENTITY;
END_SCHEMA;)";

inline std::shared_ptr<const Schema> trialSchema() {
    static const std::shared_ptr<const Schema> schema = [] {
        SchemaDiagnostics diagnostics;
        return parseSchema(kTrialSchema, diagnostics);
    }();
    return schema;
}

inline std::string stepFileOf(const std::string& records, const std::string& schema = "TRIAL") {
    return "ISO-10303-21;\nHEADER;\nFILE_DESCRIPTION((''),'2;1');\nFILE_NAME('','',(''),(''),'','','');\n"
           "FILE_SCHEMA(('" +
           schema + "'));\nENDSEC;\nDATA;\n" + records + "ENDSEC;\nEND-ISO-10303-21;\n";
}

}    // namespace sdai::testing
