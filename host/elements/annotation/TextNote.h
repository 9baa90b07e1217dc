// Texts in a view.
#pragma once

#include "host/document/display/Styles.h"
#include "host/document/model/ADocument.h"
#include "host/elements/sketch/LevelBoundElem.h"
#include "host/geometry/curves/XYZ.h"

// The appearance of texts of one type.
struct TextStyle {
    AString font = "Arial";
    double size = 2.5 * kFeetPerMetre / 1000;    // on paper, in feet
    int pen = 1;
    PackedColor color = 0;
    friend auto operator<=>(const TextStyle&, const TextStyle&) = default;
};

// The type of text notes.
class TextNoteAttributes final : public ElementKind<TextNoteAttributes, ElementType> {
public:
    explicit TextNoteAttributes(const AString& name, const TextStyle& style = {});
    ~TextNoteAttributes() override;

    const TextStyle& getStyle() const { return style_; }
    void setStyle(const TextStyle& style);

protected:
    std::span<const KindParameter> getKindParameters() const override;    // each part of the style

private:
    TextStyle style_;
};

// Bits of an alignment. If neither of two opposite ones is set, the text is centred, even without kAlignMiddle.
enum TextAlign {
    kAlignLeft = 0x40,
    kAlignMiddle = 0x80,
    kAlignRight = 0x100,
    kAlignTop = 0x200,
    kAlignBottom = 0x800,
    kAlignDefault = kAlignLeft | kAlignTop,
};

struct TextData {
    XYZ origin, x{1, 0, 0}, y{0, 1, 0};    // position, reading direction, and upward direction
    double width = 0, height = 0;          // of the whole text on paper, in feet

    double getLineWidth() const { return width; }
    double getHeight() const { return height; }
};

class TextNote final : public ElementKind<TextNote, LevelBoundElem> {
public:
    TextNote(ElementId view, ElementId type, const AString& text, const TextData& data, int align = kAlignDefault);
    ~TextNote() override;

    const AString& getTextString() const { return text_; }
    int getAlign() const { return align_; }
    const TextData& getTextData() const {
        followLevel();
        return data_;
    }

protected:
    void raiseBy(double height) const override { data_.origin.z += height; }

private:
    AString text_;
    mutable TextData data_;
    int align_;
};

using TextElement = TextNote;
using TextElementAttributes = TextNoteAttributes;
