// Shapes that others cut or add to. Booleans aren't built yet: the first shape comes as it is, and the user learns that
// the second one is missing.
#include "ImporterIFC.h"
#include "module/import/geometry/ItemReaders.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportResult.h"

Err readBooleanResult(const IFCAnyHandle& item, ImporterIFC& importer, const ShapeTarget& target) {
    const IFCAnyHandle first = item.get("FirstOperand"), second = item.get("SecondOperand");
    if (!first.hasValue() || !second.hasValue()) return giveExpectedValueWarning(item, kSomeArgument), kNotImported;
    if (Err err = processIFCRepresentationItem(first, importer, target)) return err;
    importer.warnNotImported(second);
    return 0;
}
