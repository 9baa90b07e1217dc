#include "module/toolkit/PublicCall.h"

void translateException(const FunctionId& publicFunction) {
    try {
        throw;
    } catch (const ArgumentException& e) {
        if (e.getFunctionId().isImplementationOf(publicFunction)) throw;
        throw InternalException(e.getFunctionId());
    } catch (const InvalidOperationException& e) {
        if (e.isPassThrough() || e.getFunctionId().isImplementationOf(publicFunction)) throw;
        throw InternalException(e.getFunctionId());
    }
}
