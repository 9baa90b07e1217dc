#include "module/toolkit/EntityConstructors.h"

// --- units -----------------------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createSIUnit(IFCUnitsType::Enum unitType, IFCUnitsPrefix::Enum prefix,
                                        IFCUnitsName::Enum name) {
    return create("IfcSIUnit", {{"Prefix", getSIPrefixLiteral(prefix)},
                                {"Name", getSIUnitNameLiteral(name)},
                                {"UnitType", getUnitTypeLiteral(unitType)}});
}

IFCAnyHandle IFCFileOwner::createConversionBasedUnit(const IFCAnyHandle& dimensions, IFCUnitsType::Enum unitType,
                                                     const IFCLabel& name, const IFCAnyHandle& conversionFactor) {
    return create("IfcConversionBasedUnit", {{"Name", name},
                                             {"ConversionFactor", conversionFactor},
                                             {"Dimensions", dimensions},
                                             {"UnitType", getUnitTypeLiteral(unitType)}});
}

IFCAnyHandle IFCFileOwner::createDimensionalExponents(int length, int mass, int time, int electricCurrent,
                                                      int thermodynamicTemperature, int amountOfSubstance,
                                                      int luminousIntensity) {
    return create("IfcDimensionalExponents", {{"LengthExponent", length},
                                              {"MassExponent", mass},
                                              {"TimeExponent", time},
                                              {"ElectricCurrentExponent", electricCurrent},
                                              {"ThermodynamicTemperatureExponent", thermodynamicTemperature},
                                              {"AmountOfSubstanceExponent", amountOfSubstance},
                                              {"LuminousIntensityExponent", luminousIntensity}});
}

IFCAnyHandle IFCFileOwner::createMeasureWithUnit(const IFCValue& valueComponent, const IFCAnyHandle& unitComponent) {
    return create("IfcMeasureWithUnit", {{"ValueComponent", valueComponent}, {"UnitComponent", unitComponent}});
}

IFCAnyHandle IFCFileOwner::createUnitAssignment(const std::set<IFCAnyHandle>& units) {
    return create("IfcUnitAssignment", {{"Units", units}});
}

void IFCFileOwner::createNamedUnit(const IFCAnyHandle& entity, IFCUnitsType::Enum unitType) {
    setAttributes(entity, {{"UnitType", getUnitTypeLiteral(unitType)}});
}

void IFCFileOwner::createNamedUnit(const IFCAnyHandle& entity, IFCUnitsType::Enum unitType,
                                   const IFCAnyHandle& dimensions) {
    setAttributes(entity, {{"Dimensions", dimensions}, {"UnitType", getUnitTypeLiteral(unitType)}});
}

// --- people, organizations and the application -----------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createPerson(const IFCLabel& id, const IFCLabel& familyName, const IFCLabel& givenName,
                                        const std::vector<IFCLabel>& middleNames,
                                        const std::vector<IFCLabel>& prefixTitles,
                                        const std::vector<IFCLabel>& suffixTitles,
                                        const std::vector<IFCAnyHandle>& roles,
                                        const std::vector<IFCAnyHandle>& addresses) {
    return create("IfcPerson", {{"Id", id},
                                {"FamilyName", familyName},
                                {"GivenName", givenName},
                                {"MiddleNames", middleNames},
                                {"PrefixTitles", prefixTitles},
                                {"SuffixTitles", suffixTitles},
                                {"Roles", roles},
                                {"Addresses", addresses}});
}

IFCAnyHandle IFCFileOwner::createOrganization(const IFCLabel& id, const IFCLabel& name, const IFCLabel& description,
                                              const std::vector<IFCAnyHandle>& roles,
                                              const std::vector<IFCAnyHandle>& addresses) {
    return create(
        "IfcOrganization",
        {{"Id", id}, {"Name", name}, {"Description", description}, {"Roles", roles}, {"Addresses", addresses}});
}

IFCAnyHandle IFCFileOwner::createPersonAndOrganization(const IFCAnyHandle& thePerson,
                                                       const IFCAnyHandle& theOrganization,
                                                       const std::vector<IFCAnyHandle>& roles) {
    return create("IfcPersonAndOrganization",
                  {{"ThePerson", thePerson}, {"TheOrganization", theOrganization}, {"Roles", roles}});
}

IFCAnyHandle IFCFileOwner::createPostalAddress(IFCAddressType::Enum purpose, const IFCLabel& description,
                                               const IFCLabel& userDefinedPurpose, const IFCLabel& internalLocation,
                                               const std::vector<IFCLabel>& addressLines, const IFCLabel& postalBox,
                                               const IFCLabel& town, const IFCLabel& region, const IFCLabel& postalCode,
                                               const IFCLabel& country) {
    return create("IfcPostalAddress", {{"InternalLocation", internalLocation},
                                       {"AddressLines", addressLines},
                                       {"PostalBox", postalBox},
                                       {"Town", town},
                                       {"Region", region},
                                       {"PostalCode", postalCode},
                                       {"Country", country},
                                       {"Purpose", getAddressTypeLiteral(purpose)},
                                       {"Description", description},
                                       {"UserDefinedPurpose", userDefinedPurpose}});
}

IFCAnyHandle IFCFileOwner::createApplication(const IFCAnyHandle& applicationDeveloper, const IFCLabel& version,
                                             const IFCLabel& applicationFullName,
                                             const IFCLabel& applicationIdentifier) {
    return create("IfcApplication", {{"ApplicationDeveloper", applicationDeveloper},
                                     {"Version", version},
                                     {"ApplicationFullName", applicationFullName},
                                     {"ApplicationIdentifier", applicationIdentifier}});
}

IFCAnyHandle IFCFileOwner::createOwnerHistory(const IFCAnyHandle& owningUser, const IFCAnyHandle& owningApplication,
                                              IFCState::Enum state, IFCChangeAction::Enum changeAction,
                                              int lastModifiedDate, const IFCAnyHandle& lastModifyingUser,
                                              const IFCAnyHandle& lastModifyingApplication, int creationDate) {
    return create("IfcOwnerHistory", {{"OwningUser", owningUser},
                                      {"OwningApplication", owningApplication},
                                      {"State", getStateLiteral(state)},
                                      {"ChangeAction", getChangeActionLiteral(changeAction)},
                                      {"LastModifiedDate", lastModifiedDate},
                                      {"LastModifyingUser", lastModifyingUser},
                                      {"LastModifyingApplication", lastModifyingApplication},
                                      {"CreationDate", creationDate}});
}

IFCAnyHandle IFCFileOwner::createOwnerHistory(const IFCAnyHandle& owningUser, const IFCAnyHandle& owningApplication) {
    return create("IfcOwnerHistory", {{"OwningUser", owningUser},
                                      {"OwningApplication", owningApplication},
                                      {"ChangeAction", getChangeActionLiteral(IFCChangeAction::NoChange)},
                                      {"CreationDate", 0}});
}

IFCAnyHandle IFCFileOwner::createOccupant(IFC_ROOT_PARAMETERS, const IFCLabel& objectType, const IFCAnyHandle& theActor,
                                          int occupantType) {
    return createWithoutTransaction("IfcOccupant", {{"PredefinedType", getOccupantTypeLiteral(occupantType)},
                                                    {"TheActor", theActor},
                                                    {"ObjectType", objectType},
                                                    IFC_ROOT_ATTRIBUTES});
}

// --- the project and groups ------------------------------------------------------------------------------------------

IFCAnyHandle IFCFileOwner::createProject(IFC_ROOT_PARAMETERS, const IFCLabel& objectType, const IFCLabel& longName,
                                         const IFCLabel& phase, const std::set<IFCAnyHandle>& representationContexts,
                                         const IFCAnyHandle& unitsInContext) {
    return create("IfcProject", {{"LongName", longName},
                                 {"Phase", phase},
                                 {"RepresentationContexts", representationContexts},
                                 {"UnitsInContext", unitsInContext},
                                 {"ObjectType", objectType},
                                 IFC_ROOT_ATTRIBUTES});
}

IFCAnyHandle IFCFileOwner::createZone(IFC_ROOT_PARAMETERS, const IFCLabel& objectType) {
    return create("IfcZone", {{"ObjectType", objectType}, IFC_ROOT_ATTRIBUTES});
}

void IFCFileOwner::createGroup(const IFCAnyHandle& entity, IFC_ROOT_PARAMETERS, const IFCLabel& objectType) {
    setAttributes(entity, {{"ObjectType", objectType}, IFC_ROOT_ATTRIBUTES});
}

// --- the header of the file ------------------------------------------------------------------------------------------

void IFCFileOwner::createHeader(const std::vector<AString>& descriptions, const AString& name,
                                const std::vector<AString>& authors, const std::vector<AString>& organisations,
                                const AString& preprocessorVersion, const AString& originatingSystem,
                                const AString& authorisation) {
    createHeaderInstance("file_schema");
    setAttributes(createHeaderInstance("file_description"), {{"description", descriptions}});
    setAttributes(createHeaderInstance("file_name"), {{"name", name},
                                                      {"author", authors},
                                                      {"organisation", organisations},
                                                      {"preprocessor_version", preprocessorVersion},
                                                      {"originating_system", originatingSystem},
                                                      {"authorisation", authorisation}});
}
