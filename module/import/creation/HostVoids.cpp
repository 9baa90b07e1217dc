#include "module/import/creation/HostVoids.h"

#include "host/components/ImportSymbol.h"
#include "host/shells/Openings.h"
#include "module/import/creation/ExtrusionBuilder.h"
#include "module/import/geometry/ExtrusionData.h"

static Err voidHost(HostObj& host, ElementId voidId, ElementId& opening) {
    if (Err err = voidElementForIFC(*host.getDocument(), voidId, host.getId())) return err;
    opening = host.getCutterIds().back();
    return 0;
}

Err voidHost(HostObj& host, Family& family, const IFCImportExtrusionData& solid, ElementId& opening) {
    GenSweep* made = nullptr;
    if (const Err err = createGenSweepFromExtrusionData(*host.getDocument(), family.getId(), solid, 0, {.isVoid = true}, made)) {
        auto geometry = std::make_unique<Geometry>();
        return addExtrusionToGeometry(solid.getExtrusion(0), *geometry) ? err : voidHost(host, family, std::move(geometry), opening);
    }
    return voidHost(host, made->getId(), opening);
}

Err voidHost(HostObj& host, Family& family, std::unique_ptr<GNode> shape, ElementId& opening) {
    ADocument& document = *host.getDocument();
    auto graphics = std::make_unique<GRep>();
    graphics->attachSubNode(std::move(shape));
    const ImportInstance* made = createImportInstance(document, family.getName(), family.getCategoryId(), std::move(graphics));
    for (const ElementId id : {made->getTypeId(), made->getId()})
        if (Err err = registerElementWithFamily(document, family.getId(), id)) return err;
    return voidHost(host, made->getId(), opening);
}
