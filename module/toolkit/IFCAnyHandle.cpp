#include "IFCAnyHandle.h"

#include "module/toolkit/ToolkitErrors.h"

int IFCAnyHandle::stepId() const {
    if (!hasValue()) return 0;
    int number = 0;
    edmiGetStepIdOfInstance(instance_, &number);
    return checkEDMError() ? 0 : number;
}

void IFCAnyHandle::Delete() {
    if (!hasValue()) return;
    edmiDeleteInstanceAndReferences(instance_);
    // An IFCAnyHandleOwner and a transaction may both delete the instance. The second one finds nothing, which does no
    // harm.
    const int code = queryEDMError();
    if (code != sdaiOK && code != sdaiNoSuchInstance && code != sdaiValueUnset)
        dbgWarn("IFC: EDM: Error in edmiDeleteInstance");
    unset();
}

bool IFCAnyHandle::isType(IFCEntityType type) const {
    if (!hasValue()) return false;
    const int answer = edmiIsKindOfNumberedEntity(instance_, static_cast<int>(type));
    return !checkEDMError(kValueUnsetOrNameUnknown) && answer == 2;
}

bool IFCAnyHandle::isValidType(IFCEntityType type) const {
    if (!hasValue()) return false;
    const bool answer = isType(type);
    const int code = lastEDMError();
    if (code != sdaiOK && code != sdaiNoSuchInstance && code != sdaiNoSuchType)
        dbgWarn("IFC: EDM: Unhandled error: %d in isValidType", code);
    return answer;
}

// Returns the toolkit's answer to a question about an instance, or false if there is no such instance. Throws if the
// toolkit refuses.
static bool checkAnswer(int answer, const FunctionId& caller = std::source_location::current()) {
    const int code = queryEDMError();
    if (code != sdaiNoSuchInstance && code != sdaiValueUnset) throwEDMError(code, caller);
    return code == sdaiOK && answer == 2;
}

bool IFCAnyHandle::isTypeOf(const IFCName& className) const {
    return checkAnswer(sdaiIsInstanceOfBN(instance_, className.text()));
}

bool IFCAnyHandle::isSubTypeOf(const IFCName& className) const {
    return checkAnswer(sdaiIsKindOfBN(instance_, className.text()));
}

AString IFCAnyHandle::getTypeName() const {
    const SdaiInstance definition = sdaiGetInstanceType(instance_);
    queryAndThrowEDMError();
    return IFCAnyHandle(definition).getString("Name");
}
