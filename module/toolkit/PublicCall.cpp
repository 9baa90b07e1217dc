#include "module/toolkit/PublicCall.h"

void translateException(const FunctionId& publicFunction) {
    try {
        throw;
    } catch (const ArgumentException& e) {
        if (e.functionId().isImplementationOf(publicFunction)) throw;
        throw InternalException(e.functionId());
    } catch (const InvalidOperationException& e) {
        if (e.isPassThrough() || e.functionId().isImplementationOf(publicFunction)) throw;
        throw InternalException(e.functionId());
    }
}
