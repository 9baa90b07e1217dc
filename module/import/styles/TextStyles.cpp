/*
 * Gives an imported text a text type of the document that matches its font, size and colour. The
 * style's step id is looked up first; only an unknown style is read, matched against the
 * document's existing types or added as a new one, and then remembered under that id. A style that
 * can't be read leaves the text's type unchanged.
 */
#include "module/import/styles/TextStyles.h"

#include "ImporterIFC.h"
#include "host/model/Names.h"
#include "module/common/PaperScale.h"
#include "module/import/geometry/AnnotationData.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportInfoIFC.h"
#include "module/import/session/ImportResult.h"
#include "module/import/styles/Colours.h"
#include "module/import/styles/StyledItems.h"

namespace {

// May have set the font already when it fails on the size, so the caller must drop the look after
// an error.
Err readFont(const IFCAnyHandle& font, ImporterIFC& importer, TextStyle& look) {
    if (!font.isType(IFCEntityType::IfcTextStyleFontModel)) return dbgWarn("IFC: Expected IfcTextStyleFontModel"), kNotImported;
    Arr<AString> families;
    font.get("FontFamily", families);
    EDMSelect size;
    font.get("FontSize", size);
    if (families.empty() || families[0].empty() || size.getPrimitiveType() != IFCDataPrimitiveType::Real) return kNotImported;
    look.font = families[0];
    // The file says how high it stands on the building.
    look.size = size.asDouble() * importer.getLengthScale() / kPaperScale;
    // The comparison refuses zero, negative sizes and NaN, and the second test refuses infinity.
    return look.size > 0 && std::isfinite(look.size) ? 0 : kNotImported;
}

void readColor(const IFCAnyHandle& style, TextStyle& look) {
    const IFCAnyHandle characters = style.get("TextCharacterAppearance");
    // Without a character appearance this copies the empty handle, so that the one check below
    // covers both cases.
    const IFCAnyHandle color = characters.hasValue() ? characters.get("Colour") : characters;
    if (color.hasValue()) processIFCColour(color, look.color);
}

// Many programs write a style without a name for every single text.
ElementId findOrAddType(ADocument& document, const AString& name, const TextStyle& look, int stepId) {
    // A style without a name accepts any type that looks the same, while a named one also needs
    // the same name.
    for (const TextNoteAttributes* type : document.getElements<TextNoteAttributes>())
        if (type->getStyle() == look && (name.empty() || type->getName() == name)) return type->getId();
    // Reached by a named style too if its name belongs to a type that looks different, hence the
    // search for a free name. An unnamed style with step id 57 starts from "IfcTextStyle #57".
    const AString unique = makeNameUnique(name.empty() ? AString::format("IfcTextStyle #%d", stepId) : name,
                                          [&](const AString& wanted) { return isNameFree<TextNoteAttributes>(document, wanted); });
    return document.add(std::make_unique<TextNoteAttributes>(unique, look)).getId();
}

}  // namespace

Err processIFCTextStyle(const IFCAnyHandle& style, ImporterIFC& importer, const StyledTarget& target) {
    IFCImportTextData* const text = target.record ? target.record->asIFCImportTextData() : nullptr;
    if (!text) return dbgWarn("IFC: Can only process IFCImportTextData"), kNotImported;
    ImportInfoIFC& styles = importer.getImportInfoIFC();
    ElementId type = styles.findStyle(style.stepId());
    if (!type.isValid()) {
        TextStyle look;
        if (Err err = readFont(style.get("TextFontStyle"), importer, look)) return err;
        readColor(style, look);
        type = findOrAddType(*importer.getDocument(), style.getString("Name"), look, style.stepId());
        styles.setStyle(style.stepId(), type);
    }
    text->typeId = type;
    return 0;
}
