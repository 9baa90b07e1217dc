#include "module/import/session/ImportTexts.h"

AString loadAndFormatResourceString(ImportText id) {
    const AString textOfHost = AString::loadString(id);
    if (!textOfHost.empty()) return textOfHost;
    switch (id) {
#define X(constant, number, severity, text) \
    case constant: return text;
        IMPORT_TEXTS(X)
#undef X
    }
    return {};
}

bool isLoss(ImportText id) {
    enum { Note, Loss };
    switch (id) {
#define X(constant, number, severity, text) \
    case constant: return severity == Loss;
        IMPORT_TEXTS(X)
#undef X
    }
    return false;
}
