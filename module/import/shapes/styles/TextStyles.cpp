#include "module/import/shapes/styles/TextStyles.h"

#include <cmath>

#include "host/base/Err.h"
#include "host/document/model/Names.h"
#include "module/import/session/ImportDiagnostics.h"
#include "module/import/session/ImportSession.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/styles/Colours.h"
#include "module/import/shapes/styles/ImportStyles.h"
#include "module/import/shapes/styles/LinePatterns.h"
#include "module/import/shapes/styles/StyledItems.h"

namespace {

Err readFont(const IFCAnyHandle& font, ImportSession& session, double mappedItemScale, TextStyle& appearance) {
    if (!font.isType(IFCEntityType::IfcTextStyleFontModel))
        return failWith(kNotImported, "IFC: Expected IfcTextStyleFontModel");
    std::vector<AString> families;
    font.get("FontFamily", families);
    EDMSelect size;
    font.get("FontSize", size);
    if (families.empty() || families[0].empty() || size.getPrimitiveType() != IFCDataPrimitiveType::Real)
        return kNotImported;
    appearance.font = families[0];
    // The file gives the size in the model, not on paper.
    appearance.size = size.asDouble() * session.getLengthScale() * getPaperScale(session) * mappedItemScale;
    return appearance.size > 0 && std::isfinite(appearance.size) ? 0 : kNotImported;
}

void readColor(const IFCAnyHandle& style, TextStyle& appearance) {
    const IFCAnyHandle characters = style.get("TextCharacterAppearance");
    const IFCAnyHandle color = characters.hasValue() ? characters.get("Colour") : characters;
    if (color.hasValue())
        (void)processIFCColour(color, appearance.color);    // on failure, warns developers and keeps black
}

// Rounds the size, whose last digits change when units and scales are converted.
std::pair<TextStyle, AString> makeKey(TextStyle appearance, const AString& name) {
    appearance.size = std::round(appearance.size * 1e9) / 1e9;
    return {appearance, name};
}

void registerType(const TextNoteAttributes& type, const AString& name, ImportStyles::TextTypes& textTypes) {
    textTypes.names.insert(type.getName());
    for (const AString& key : {name, AString()})
        textTypes.byAppearance.try_emplace(makeKey(type.getStyle(), key), type.getId());
}

// Returns a text type with that appearance. Many programs write a style without a name for each text, so equal types
// are shared. A style that is used in drawings of different scales needs several types, because its texts then differ
// in size on paper.
ElementId findOrAddType(const IFCAnyHandle& style, const TextStyle& appearance, ImportSession& session) {
    ADocument& document = *session.getDocument();
    ImportStyles::TextTypes& textTypes = session.getStyles().getTextTypesForWrite();
    if (textTypes.names.empty())
        for (const TextNoteAttributes* type : document.getElements<TextNoteAttributes>())
            registerType(*type, type->getName(), textTypes);
    const AString name = style.getString("Name");
    if (const auto found = textTypes.byAppearance.find(makeKey(appearance, name));
        found != textTypes.byAppearance.end())
        return found->second;
    const AString uniqueName = makeNameUnique(name.empty() ? AString::format("IfcTextStyle #%d", style.stepId()) : name,
                                              [&](const AString& wanted) { return !textTypes.names.contains(wanted); });
    const auto& type = document.add(std::make_unique<TextNoteAttributes>(uniqueName, appearance));
    registerType(type, name, textTypes);
    return type.getId();
}

}    // namespace

Err processIFCTextStyle(const IFCAnyHandle& style, ImportSession& session, const StyledTarget& target) {
    auto* const text = dynamic_cast<IFCImportTextData*>(target.record);
    if (!text) return failWith(kNotImported, "IFC: Can only process IFCImportTextData");
    TextStyle appearance;
    if (Err err = readFont(style.get("TextFontStyle"), session, text->scale, appearance)) return err;
    readColor(style, appearance);
    text->typeId = findOrAddType(style, appearance, session);
    return 0;
}
