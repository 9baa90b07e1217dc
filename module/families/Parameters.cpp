#include "KIVDataAPI.h"
#include "host/base/Diagnostics.h"
#include "host/document/model/Parameters.h"
#include "host/document/model/StyleSettings.h"
#include "host/document/model/Transaction.h"
#include "host/elements/components/ExternalParameters.h"
#include "module/common/IFCParamElemProjMap.h"
#include "module/families/EditedFamily.h"
#include "module/families/ParameterCreation.h"

bool KIVDataAPI::isDuplicatedParameterName(const AString& name, const ADocument* document, const Family* family) {
    if (!document || !family) {
        dbgWarn("The argument is NULL");
        return false;
    }
    if (family->getDefaultParams().lookup(*document, name)) return true;
    for (const bool forTypes : {false, true})
        for (const ElementId parameter : getBoundParameters(*document, family->getCategoryId(), forTypes))
            if (const ParamDef* def = getParamDef(*document, parameter); def && def->caption == name) return true;
    return false;
}

Err KIVDataAPI::addParameter(ADocument* document, const ZUDParameterDefinition& definition, ElementId* parameter) {
    Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    if (isDuplicatedParameterName(definition.name, document, family)) return kNameIsTaken;
    const ElementId made = createFamilyParameter(*family, definition);
    if (!made.isValid()) return kFamilyUnchanged;
    if (parameter) *parameter = made;
    return 0;
}

Err KIVDataAPI::replaceParameter(ADocument* document, ElementId old, const ZUDParameterDefinition& definition,
                                 ElementId* parameter) {
    if (!findEditedFamily(document)) return kBadInput;
    Transaction transaction(*document, "Replace a parameter");
    ElementId made;
    if (Err err = addParameter(document, definition, &made)) return err;
    if (Err err = findEditedFamily(document)->replaceParam(old, made)) return err;
    transaction.commit();
    if (parameter) *parameter = made;
    return 0;
}

Err KIVDataAPI::replaceParameter(ADocument* document, ElementId old, const Guid& guid, const ParamStorage* value,
                                 const ZUDExternalParameterDefinition& definition, ElementId* parameter) {
    if (!findEditedFamily(document)) return kBadInput;
    Transaction transaction(*document, "Replace a parameter");
    ElementId made;
    if (Err err = addExternalParameter(document, guid, value, definition, &made)) return err;
    if (Err err = findEditedFamily(document)->replaceParam(old, made)) return err;
    // Deletes the old parameter if it was defined in the family. Other elements may still use one that was defined
    // elsewhere.
    if (document->getElementAs<ParamElemFamily>(old))
        if (Err err = document->deleteElementAndChildren(old)) return err;
    transaction.commit();
    if (parameter) *parameter = made;
    return 0;
}

Err KIVDataAPI::addExternalParameter(ADocument* document, const Guid& guid, const ParamStorage* value,
                                     const ZUDExternalParameterDefinition& definition, ElementId* parameter,
                                     bool addToFamily) {
    Family* family = findEditedFamily(document);
    if (!family) return kBadInput;
    Transaction transaction(*document, "Add an external parameter");
    const ElementId id = getOrCreateExternalParameter(*document, guid);
    auto* element = document->getElementAs<ParamElem>(id);
    if (!element) return kFamilyUnchanged;
    ParamDef def = element->getParamDef();
    if (family->getDefaultParams().getParam(id)) return kNameIsTaken;
    if (family->getDefaultParams().lookup(*document, def.caption)) return kFamilyUnchanged;
    std::optional<ParamStorage> initialValue = createDefaultParamStorage(def);
    if (!initialValue) return kFamilyUnchanged;
    if (value && value->getStorageType() == initialValue->getStorageType()) initialValue = *value;
    if (definition.group.isValid()) {
        def.group = definition.group;
        element->acquireParamDef(def);
    }
    // The parameter isn't registered as an element of the family, because it would then be deleted with the family,
    // although others may use it.
    if (addToFamily)
        if (Err err = family->addUserParam({id, *initialValue, definition.isInstance})) return err;
    transaction.commit();
    if (parameter) *parameter = id;
    return 0;
}

Err KIVDataAPI::addExternallyBoundParameterToFamily(ADocument* document, const ZUDParameterDefinition& definition,
                                                    const ParamStorage& value, ElementId element,
                                                    ElementId elementParameter, ElementId* parameter) {
    Family* family = findEditedFamily(document);
    if (!family || !document->getElement(element)) return kBadInput;
    if (isDuplicatedParameterName(definition.name, document, family)) return kNameIsTaken;
    Transaction transaction(*document, "Add a bound parameter");
    const ElementId made = createParamDefFamily(*family, createParamDef(definition), value, definition.isInstance);
    if (!made.isValid()) return kFamilyUnchanged;
    if (Err err = family->bindProp(element, elementParameter, made)) return err;
    transaction.commit();
    if (parameter) *parameter = made;
    return 0;
}

Err KIVDataAPI::demoAddParameterToFamily(ADocument* document, ElementId category,
                                         const ZUDParameterDefinition& definition, ElementId* parameter) {
    if (!document || !document->getStyleSettings()->getCategoryTable()->getCategory(category)) return kBadInput;
    const ElementId parameterId =
        getOrCreateProjectParameter(*document, createParamDef(definition), category, !definition.isInstance);
    if (!parameterId.isValid()) return kFamilyUnchanged;
    if (parameter) *parameter = parameterId;
    return 0;
}

ElementId KIVDataAPI::findElectricalLoadClassificationId(ADocument* document, const AString& name) {
    return document ? getOrCreateLoadClassification(*document, name) : ElementId();
}
