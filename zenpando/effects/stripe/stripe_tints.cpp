/*
 * Colours the titles and items of a diagram with accents of the theme, in one of three tints, or
 * puts back the colours that their tags hold. applyStripeEnumColors decides which: it analyses the
 * layout, leaves or restores a diagram that has accents of its own, and otherwise applies the tint
 * and marks the slide. The mark tells later calls that the accents on the slide come from a tint,
 * so they don't count as the diagram's own and are taken back before the next tint. Work stops at
 * the first failed step, and what was coloured until then stays for the caller to undo.
 */
#include "zenpando/effects/stripe/stripe_tints.h"

#include "zenpando/effects/stripe/stripe_colors.h"

#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using drawing::Color;

namespace
{

// Tag on the slide, set after the first tint that succeeds. Only whether it is empty matters, not
// its value.
const QString tintedMark = QStringLiteral("originalNoUsedAccent");
constexpr int accentCount = 6;
constexpr size_t fewestForTurns = 3;

using Pairs = std::vector<TextBackgroundPair>;

// Goes by the colours noted in the tags, whatever the shape shows now. showsAccent looks at the
// shape itself.
bool hasAccentTag(const TextBackgroundPair& pair)
{
    return isAccent(textSchemeIndex(pair.text)) || isAccent(fillSchemeIndex(pair.text)) ||
           isAccent(lineSchemeIndex(pair.text));
}

bool showsAccent(const TextBackgroundPair& pair)
{
    return shapeUsesAccentColor(pair.text);
}

// The first failure ends it.
template<class List, class Edit>
HRESULT forAll(const List& list, const Edit& edit)
{
    for (const auto& one : list)
        if (const HRESULT code = edit(one); failed(code))
            return code;
    return S_OK;
}

HRESULT restorePairs(const Pairs& pairs)
{
    return forAll(pairs, [](const TextBackgroundPair& pair) {
        const HRESULT code = restoreShapeTagColors(pair.text);
        return failed(code) ? code : restoreShapeTagColors(pair.background);
    });
}

HRESULT applyAccentToItem(const StripeEnumItem& item, int accent)
{
    const auto toPair = [accent](const TextBackgroundPair& pair) { return applyAccentToPair(pair, accent); };
    HRESULT code = forAll(item.texts, toPair);
    if (succeeded(code))
        code = forAll(item.shapeTexts, toPair);
    // In these shapes only the parts tagged with an accent change. The minor shapes below are
    // recoloured in all their visible parts.
    if (succeeded(code))
        code = forAll(item.shapes, [accent](Shape* shape) { return recolorAccentTaggedParts(shape, accent); });
    return failed(code)
               ? code
               : forAll(item.minorShapes, [accent](Shape* shape) { return recolorVisibleParts(shape, accent); });
}

template<class AccentOf>
HRESULT applyAccents(const StripeEnumLayout& layout, const AccentOf& accentOf)
{
    HRESULT code = forAll(layout.titleTexts,
                          [](const TextBackgroundPair& pair) { return applyAccentToPair(pair, Color::Accent1); });
    // The condition also covers the titles: if they failed, no item is touched.
    for (size_t item = 0; item < layout.items.size() && succeeded(code); ++item)
        code = applyAccentToItem(layout.items[item], accentOf(int(item)));
    return code;
}

// --- where accents are ---

bool fillUsesAccent(const Shape& shape)
{
    const FillFormat fill = shape.fillFormat();
    return fill.type() == FillFormatType::Solid && isAccent(fill.foreColor().getScheme());
}

bool shapesUseAccentFill(SlideBase* page)
{
    if (!page)
        return false;
    const ShapeRange shapes = page->shapes().range();
    return std::ranges::any_of(shapes,
                               [](Shape* shape) { return shape->visible() == TriTrue && fillUsesAccent(*shape); });
}

// The ground that the slide shows, and what lies on its layout and master.
bool slideBackgroundUsesAccent(_Slide& slide)
{
    const Shape* ground = slide.background().item(1);
    SlideBase* layout = slide.parentPage();
    // A slide without a ground shape counts as using accents.
    return !ground || fillUsesAccent(*ground) || shapesUseAccentFill(layout) ||
           shapesUseAccentFill(layout ? layout->parentPage() : nullptr);
}

// An earlier tint may have toned grounds down, and given words another colour to keep them readable.
HRESULT forgetTint(const StripeEnumLayout& layout)
{
    HRESULT code = restoreTagColors(layout);
    for (const StripeEnumItem& item : layout.items)
        for (const Pairs* pairs : {&item.texts, &item.shapeTexts})
            for (const TextBackgroundPair& pair : *pairs)
                for (Shape* shape : {pair.text, pair.background})
                    if (succeeded(code))
                        code = removeTone(shape);
    return code;
}

HRESULT applyTint(const StripeEnumLayout& layout, int tint)
{
    // Each tint starts from the colours of the tags, so going from tint 2 to tint 3 leaves no
    // accents of the former turn behind.
    if (!layout.slide->tags().value(tintedMark).isEmpty())
        if (const HRESULT code = forgetTint(layout); failed(code))
            return code;
    switch (StripeTint(tint)) {
    case StripeTint::OneAccent:
        return applySingleAccentColors(layout);
    case StripeTint::AccentsInTurn:
        return applyCyclingAccentColors(layout);
    case StripeTint::SecondStressed:
        return applyEmphasisColors(layout);
    }
    return E_FAIL;
}

} // namespace

bool hasAccentSchemeTags(const StripeEnumLayout& layout)
{
    // Words on a shape count only if a background belongs to them, while titles and plain texts
    // count without one.
    const auto countsBehindText = [](const TextBackgroundPair& pair) { return pair.background && hasAccentTag(pair); };
    return std::ranges::any_of(layout.titleTexts, hasAccentTag) ||
           std::ranges::any_of(layout.items, [&](const StripeEnumItem& item) {
               return std::ranges::any_of(item.texts, hasAccentTag) ||
                      std::ranges::any_of(item.shapeTexts, countsBehindText);
           });
}

bool hasAccentColors(const StripeEnumLayout& layout)
{
    return std::ranges::any_of(layout.titleTexts, showsAccent) ||
           std::ranges::any_of(layout.items, [](const StripeEnumItem& item) {
               return std::ranges::any_of(item.texts, showsAccent) || std::ranges::any_of(item.shapeTexts, showsAccent);
           });
}

bool usesAccentColors(StripeEnumLayout& layout)
{
    if (!layout.slide)
        return false;
    // On a marked slide the accents come from a tint. The analysis must come before the checks
    // below, which read what it fills in.
    if (!layout.slide->tags().value(tintedMark).isEmpty() || failed(analyzeStripeEnumLayout(layout)))
        return false;
    return slideBackgroundUsesAccent(*layout.slide) || hasAccentColors(layout) || hasAccentSchemeTags(layout) ||
           layout.hasFullAreaShape;
}

HRESULT restoreTagColors(const StripeEnumLayout& layout)
{
    HRESULT code = restorePairs(layout.titleTexts);
    return failed(code) ? code : forAll(layout.items, [](const StripeEnumItem& item) {
        HRESULT restored = restorePairs(item.texts);
        if (succeeded(restored))
            restored = restorePairs(item.shapeTexts);
        if (succeeded(restored))
            restored = forAll(item.shapes, restoreShapeTagColors);
        return failed(restored) ? restored : forAll(item.minorShapes, restoreShapeTagColors);
    });
}

HRESULT applySingleAccentColors(const StripeEnumLayout& layout)
{
    return applyAccents(layout, [](int) { return int(Color::Accent1); });
}

HRESULT applyCyclingAccentColors(const StripeEnumLayout& layout)
{
    // Two items keep the colours that they have. That is a success, so the slide is marked all the
    // same.
    if (layout.items.size() < fewestForTurns)
        return S_OK;
    // Item 0 takes the first accent, item 5 the sixth, and item 6 starts again with the first.
    return applyAccents(layout, [](int item) { return Color::Accent1 + item % accentCount; });
}

HRESULT applyStripeEnumColors(StripeEnumLayout& layout, int tint, bool usedAccentColor)
{
    if (const HRESULT code = analyzeStripeEnumLayout(layout); failed(code))
        return code;
    // Accents in the tags win over the tint, whatever the caller passes for usedAccentColor.
    if (hasAccentSchemeTags(layout) || (usedAccentColor && layout.hasFullAreaShape))
        return restoreTagColors(layout);
    if (usedAccentColor)
        return S_OK;
    const HRESULT code = applyTint(layout, tint);
    if (failed(code) || !layout.slide->tags().value(tintedMark).isEmpty())
        return code;
    return layout.slide->tags().add(tintedMark, QStringLiteral("1"));
}
