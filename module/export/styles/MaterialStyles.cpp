#include "IFCHandleOrValue.h"
#include "IFCLabel.h"
#include "host/base/Numbers.h"
#include "host/document/model/ADocument.h"
#include "host/elements/components/ImportMemory.h"
#include "module/export/session/ExportSession.h"
#include "module/export/session/ExportStyles.h"
#include "module/export/styles/StyleParts.h"
#include "module/toolkit/IFCInverseManager.h"

IFCAnyHandle createColour(IFCFileOwner& file, PackedColor color) {
    const auto component = [color](int shift) { return (color >> shift & 0xFF) / 255.; };
    return file.createColourRgb({}, component(0), component(8), component(16));
}

static const MaterialElem* findMaterial(const ExportSession& session, ElementId id) {
    return session.getDocument().getElementAs<MaterialElem>(id);
}

static IFCAnyHandle createSurfaceStyle(IFCFileOwner& file, const AString& name, const Material& material) {
    const auto ratio = [](double value) { return IFCValue::createAsNormalisedRatioMeasure(roundToDigits(value, 6)); };
    const IFCHandleOrValue none, specular(ratio(material.smoothness / 128));
    const IFCAnyHandle rendering =
        file.createSurfaceStyleRendering(createColour(file, material.color), ratio(material.transparency), none, none,
                                         none, none, specular, material.shininess, IFCReflectanceMethod::NotDefined);
    return file.createSurfaceStyle(name, IFCSurfaceSide::Both, {rendering});
}

IFCAnyHandle ExportSession::getOrCreateMaterialStyle(ElementId id) {
    return styles_->materialStyles.findOrCreate(fileOwner_, id, [&] {
        const MaterialElem* const material = findMaterial(*this, id);
        return material && isColoured(*material)
                   ? createSurfaceStyle(fileOwner_, getNameInFile(*material), material->get())
                   : IFCAnyHandle();
    });
}

static IFCAnyHandle getOrCreateMaterialRepresentation(ExportSession& session, ElementId id, const Material& material,
                                                      const IFCAnyHandle& ifcMaterial) {
    std::set<IFCAnyHandle> representations;
    getIFCInverseManager().getInverse(ifcMaterial, "HasRepresentation", representations);
    if (!representations.empty()) return *representations.begin();

    IFCAnyHandle cutPattern;
    if (session.getFileVersion() != IFCVersion::IFC2x3NoCutPatterns)
        cutPattern =
            session.getOrCreateFillPattern(material.cutPatternId, material.cutPatternColor, kDefaultScaleDenominator);
    std::set<IFCAnyHandle> styles{session.getOrCreateMaterialStyle(id), cutPattern};
    styles.erase(IFCAnyHandle());
    if (styles.empty()) return {};
    IFCFileOwner& file = session.getFileOwner();
    const IFCAnyHandle item = file.createStyledItem({}, {file.createPresentationStyleAssignment(styles)}, {});
    const IFCAnyHandle representation =
        file.createStyledRepresentation(session.get3DContextHandle({}), "Style",
                                        cutPattern.hasValue() ? "Material and Cut Pattern" : "Material", {item});
    return file.createMaterialDefinitionRepresentation({}, {}, {representation}, ifcMaterial);
}

// Writes the material's style, unless the cache has it. Finding an existing style in the file takes longer the more
// layers use the material, and there may be thousands.
void ExportSession::associateMaterialAndStyle(ElementId id, const IFCAnyHandle& ifcMaterial) {
    const MaterialElem* const material = findMaterial(*this, id);
    if (!material || !ifcMaterial.hasValue() || !getSchema().writesDrawings) return;
    if (!isColoured(*material) && !material->get().cutPatternId.isValid()) return;
    (void)styles_->materialRepresentations.findOrCreate(fileOwner_, ifcMaterial, [&] {
        return getOrCreateMaterialRepresentation(*this, id, material->get(), ifcMaterial);
    });
}
