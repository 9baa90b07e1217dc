#include "host/elements/annotation/TextNote.h"

#include "host/document/model/BuiltInCategories.h"
#include "host/document/model/BuiltInParameters.h"

TextNoteAttributes::~TextNoteAttributes() = default;
TextNote::~TextNote() = default;

TextNoteAttributes::TextNoteAttributes(const AString& name, const TextStyle& style) : style_(style) {
    setName(name);
    setCategoryId(OST_TextNotes);
}

void TextNoteAttributes::setStyle(const TextStyle& style) {
    change();
    style_ = style;
}

namespace {

const TextStyle& styleOf(const Element& element) { return static_cast<const TextNoteAttributes&>(element).getStyle(); }

template <auto field>
Err setStyleField(Element& element, decltype(TextStyle().*field) value) {
    TextStyle style = styleOf(element);
    style.*field = std::move(value);
    static_cast<TextNoteAttributes&>(element).setStyle(style);
    return 0;
}

}    // namespace

std::span<const KindParameter> TextNoteAttributes::getKindParameters() const {
    static const KindParameter parameters[] = {
        {TEXT_FONT, [](const Element& e) { return ParameterValue(styleOf(e).font); },
         [](Element& e, const ParameterValue& v) { return setStyleField<&TextStyle::font>(e, v.asString()); }},
        {TEXT_SIZE, [](const Element& e) { return ParameterValue(styleOf(e).size); },
         [](Element& e, const ParameterValue& v) {
             return v.asDouble() > 0 ? setStyleField<&TextStyle::size>(e, v.asDouble()) : 1;
         }},
        {LINE_PEN, [](const Element& e) { return ParameterValue(styleOf(e).pen); },
         [](Element& e, const ParameterValue& v) { return setStyleField<&TextStyle::pen>(e, v.asInteger()); }},
        {LINE_COLOR, [](const Element& e) { return ParameterValue(static_cast<int>(styleOf(e).color)); },
         [](Element& e, const ParameterValue& v) {
             return setStyleField<&TextStyle::color>(e, static_cast<PackedColor>(v.asInteger()));
         }},
    };
    return parameters;
}

TextNote::TextNote(ElementId view, ElementId type, const AString& text, const TextData& data, int align)
    : text_(text), data_(data), align_(align) {
    setOwnerDBView(view);
    initTypeId(type);
    setCategoryId(OST_TextNotes);
}
