// Reads texts of drawings.
#include "host/base/Err.h"
#include "module/common/IFCImportTrfScope.h"
#include "module/common/PlacementReader.h"
#include "module/import/session/ImportSession.h"
#include "module/import/session/ImportTexts.h"
#include "module/import/shapes/AnnotationData.h"
#include "module/import/shapes/ItemReaders.h"
#include "module/import/shapes/styles/LinePatterns.h"
#include "module/import/shapes/styles/StyledItems.h"

namespace {

// clang-format off
constexpr struct { const char* name; int align; } kAlignments[] = {
    {"top-left",      kAlignLeft | kAlignTop},
    {"top-middle",    kAlignMiddle | kAlignTop},
    {"top-right",     kAlignRight | kAlignTop},
    {"middle-left",   kAlignLeft | kAlignMiddle},
    {"center",        kAlignMiddle},
    {"middle-right",  kAlignRight | kAlignMiddle},
    {"bottom-left",   kAlignLeft | kAlignBottom},
    {"bottom-middle", kAlignMiddle | kAlignBottom},
    {"bottom-right",  kAlignRight | kAlignBottom},
};
// clang-format on

int readAlignment(const IFCAnyHandle& text, ImportSession& session) {
    // Upper and lower case are treated alike. A missing alignment silently gives the default,
    // while an unknown one gives it with a warning that names the text.
    const AString alignment = text.getString("BoxAlignment");
    if (alignment.empty()) return kAlignDefault;
    for (const auto& row : kAlignments)
        if (alignment.compareNoCase(row.name) == 0) return row.align;
    session.getWarnings().addNumber(IDS_IFC_TEXT_ALIGNMENT, text.stepId(), alignment);
    return kAlignDefault;
}

void processIFCTextLiteralWithExtent(const IFCAnyHandle& literal, ImportSession& session, IFCImportTextData& text) {
    text.align = readAlignment(literal, session);
    const IFCAnyHandle extent = literal.get("Extent");
    if (!extent.hasValue()) return;
    // The file gives the size in the model, not on paper.
    const double toPaper = session.getLengthScale() * getPaperScale(session) * text.scale;
    // Negative sizes become 0. The factor contains text.scale, so the caller must set that before
    // the extent is read.
    const auto read = [&](const char* attribute) { return std::max(0.0, extent.getReal(attribute) * toPaper); };
    text.data.width = read("SizeInX"), text.data.height = read("SizeInY");
}

// Turns the text of a mirrored drawing, such as that of a mirrored flat, so that it stays readable at its mirrored
// position. Plans are read from the bottom and right edges of the sheet.
void makeReadable(IFCImportTextData& text) {
    XYZ& lineDirection = text.data.x;
    // Lines that run up the sheet count as pointing right, and those that run down don't. With x =
    // (0, 1) the y axis is reversed, and with x = (0, -1) the line direction itself becomes (0,
    // 1). Reversing just one axis undoes the mirroring.
    const bool pointsRight = lineDirection.x > kTolerance || (lineDirection.x > -kTolerance && lineDirection.y > 0);
    (pointsRight ? text.data.y : lineDirection) *= -1;
    const int sides = pointsRight ? kAlignTop | kAlignBottom : kAlignLeft | kAlignRight;
    // Reversing an axis would move the text to the other side of its origin, so the alignment on
    // that axis is swapped. If y was reversed, top-left becomes bottom-left, because the exclusive
    // or clears the top flag and sets the bottom one. With neither or both flags set there is
    // nothing to swap.
    if (const int side = text.align & sides; side != 0 && side != sides) text.align ^= sides;
}

}    // namespace

Err processIFCTextLiteral(const IFCAnyHandle& item, ImportSession& session, const ShapeTarget& target) {
    auto* const drawing = dynamic_cast<IFCImportCurveFillTextData*>(target.record);
    if (!drawing) return kNotImported;    // no other target can hold texts
    // The placement applies until this function returns, and getTrf() gives the combined transform
    // once the placement has been read.
    IFCImportTrfScope scope(session);
    if (processIFCAxis2Placement(item.get("Placement"), scope)) return kNotImported;

    IFCImportTextData text;
    text.text = item.getString("Literal");
    if (text.text.empty()) return kNotImported;
    const Trf placement = scope.getTrf();
    text.data.origin = placement.origin, text.data.x = placement.x, text.data.y = placement.y;
    text.scale = std::abs(target.axisScales.y);
    // The alignment must be known before makeReadable() swaps its sides. A negative determinant
    // shows that the placement is mirrored; the scale has no sign that could tell.
    if (item.isType(IFCEntityType::IfcTextLiteralWithExtent)) processIFCTextLiteralWithExtent(item, session, text);
    if (placement.determinant() < 0) makeReadable(text);
    // The style is written to the local text, so it must be read before the text is moved into the
    // drawing.
    processIFCStyledByItem(item, session, StyleKind::Text, {.record = &text});
    drawing->texts.push_back(std::move(text));
    return 0;
}
