// The second item in the first accent; the others take the colours of the first item, toned down.
#include "zenpando/effects/stripe/stripe_colors.h"
#include "zenpando/effects/stripe/stripe_tints.h"

#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/text/textframe.h"

#include <QMap>

#include <algorithm>
#include <memory>

using drawing::Color;

namespace
{

// Counts from 0, which is why applyEmphasisColors needs at least two items.
constexpr size_t stressedItem = 1;
constexpr int stressColor = Color::Accent1;
// Has to equal the value that removeTone looks for in stripe_colors.cpp, or the toning could not
// be taken back.
constexpr double halfLight = 0.5;

bool isGroundColor(int schemeIndex)
{
    return schemeIndex == Color::Background1 || schemeIndex == Color::Background2;
}

// What plays the same part in each item.
QString partKey(Shape* shape)
{
    // The item's own number is left out, so that parts of different items compare equal: letter
    // "a" with leaf "2" gives "a2" in each of them.
    const KBeautifyShapeUnit unit(shape);
    return unit.unitTypeLetter() + unit.leafIndex();
}

Color schemeColor(int schemeIndex, double brightness)
{
    Color color{Color::SchemeColor(schemeIndex)};
    // Without a record the colour stays as it is, and the setters recognise it and do nothing.
    if (schemeIndex != noSchemeColor)
        color.setBrightness(brightness);
    return color;
}

// Of an accent its lighter variant.
Color groundColor(int schemeIndex)
{
    return isAccent(schemeIndex) ? lighterVariant(schemeIndex) : schemeColor(schemeIndex, halfLight);
}

// The colours of one text of the first item and of its background, ready to be put on the same
// part of other items. They come from the tags, so recolouring the first item later does not
// change them.
struct TextColors {
    Color text;
    Color fill;
    Color line;
    Color groundFill;
    Color groundLine;

    explicit TextColors(const TextBackgroundPair& pair)
        : fill(schemeColor(fillSchemeIndex(pair.text), 0))
        , line(schemeColor(lineSchemeIndex(pair.text), 0))
        , groundFill(groundColor(fillSchemeIndex(pair.background)))
        , groundLine(groundColor(lineSchemeIndex(pair.background)))
    {
        // Only the brightness is taken from the present look, not from the record. The text shape
        // must not be null here; the background may be.
        text = schemeColor(textSchemeIndex(pair.text), pair.text->textFrame().textRange().font().color().brightness());
    }

    HRESULT applyTo(const TextBackgroundPair& pair) const
    {
        // A colour without a record leaves its part alone, so an item may keep some of its own
        // colours.
        HRESULT code = setTextColor(pair.text, text);
        if (succeeded(code))
            code = setFillColor(pair.text, fill);
        if (succeeded(code))
            code = setLineColor(pair.text, line);
        if (succeeded(code))
            code = setFillColor(pair.background, groundFill);
        return failed(code) ? code : setLineColor(pair.background, groundLine);
    }
};

// Takes its models from the first item when constructed and then colours the items in four passes.
// It keeps references to the layout, which must outlive it and have at least one item.
class Emphasis
{
public:
    explicit Emphasis(const StripeEnumLayout& layout)
        : m_layout(layout)
        , m_first(layout.items.front())
    {
        // May be noSchemeColor when that text has no record; colorShapeTexts then falls back to
        // Text1.
        if (!m_first.texts.empty())
            m_textRef = textSchemeIndex(m_first.texts.front().text);
        if (!m_first.shapes.empty()) {
            m_shapeRef = fillSchemeIndex(m_first.shapes.front());
            // Minor shapes should not take an accent from here, so an accent or a missing record
            // gives way to the text's colour. A first shape in Accent2 beside a text in Dark2
            // yields Dark2.
            if (isAccent(m_shapeRef) || m_shapeRef >= noSchemeColor)
                m_shapeRef = m_textRef;
        }
        // If two texts of the first item share a key, the later one counts.
        for (const TextBackgroundPair& pair : m_first.texts)
            m_textColors.insert(partKey(pair.text), std::make_shared<TextColors>(pair));
    }

    HRESULT apply() const
    {
        // Titles take no part in the emphasis; they go back to their recorded places in the theme.
        for (const TextBackgroundPair& title : m_layout.titleTexts)
            for (Shape* shape : {title.text, title.background})
                if (const HRESULT code = restoreShapeTagColors(shape); failed(code))
                    return code;
        using Pass = HRESULT (Emphasis::*)(size_t) const;
        // Each pass goes through all items before the next one starts, so for a shape that stands
        // in several lists the last pass decides. A failure ends everything and leaves the earlier
        // changes to the caller's step.
        for (const Pass pass :
             {&Emphasis::colorTexts, &Emphasis::colorShapes, &Emphasis::colorMinorShapes, &Emphasis::colorShapeTexts})
            for (size_t item = 0; item < m_layout.items.size(); ++item)
                if (const HRESULT code = (this->*pass)(item); failed(code))
                    return code;
        return S_OK;
    }

private:
    static HRESULT stress(const std::vector<TextBackgroundPair>& pairs)
    {
        for (const TextBackgroundPair& pair : pairs)
            if (const HRESULT code = applyAccentToPair(pair, stressColor); failed(code))
                return code;
        return S_OK;
    }

    HRESULT colorTexts(size_t item) const
    {
        if (item == stressedItem)
            return stress(m_layout.items[item].texts);
        // A text whose part the first item lacks finds no colours and stays as it is.
        for (const TextBackgroundPair& pair : m_layout.items[item].texts)
            if (const auto colors = m_textColors.value(partKey(pair.text)))
                if (const HRESULT code = colors->applyTo(pair); failed(code))
                    return code;
        return S_OK;
    }

    // The accent of the shape with the same part in the first item.
    int counterpart(Shape* shape, int (*indexOf)(Shape*)) const
    {
        // The tags are read, not the present colours, so it doesn't matter that the first item has
        // already been toned down. Without a matching part the shape's own record is used.
        const auto same = std::ranges::find(m_first.shapes, partKey(shape), partKey);
        return indexOf(same == m_first.shapes.end() ? shape : *same);
    }

    HRESULT colorShapes(size_t item) const
    {
        const std::vector<Shape*>& shapes = m_layout.items[item].shapes;
        for (size_t place = 0; place < shapes.size(); ++place) {
            Shape* shape = shapes[place];
            // The place only decides whether to look at the first item; the match itself goes by
            // part key. If the first item has two shapes, the third shape of another item takes
            // the variant of its own accent.
            const bool hasCounterpart = item > 0 && place < m_first.shapes.size();
            const auto variantOf = [&](int own, int (*indexOf)(Shape*)) {
                // This makes items of different colours alike: a shape recorded as Accent3 whose
                // counterpart is Accent1 gets the lighter variant of Accent1.
                return lighterVariant(hasCounterpart ? counterpart(shape, indexOf) : own);
            };
            const int fill = fillSchemeIndex(shape);
            const int line = lineSchemeIndex(shape);
            HRESULT code = S_OK;
            if (item == stressedItem) {
                code = recolorAccentTaggedParts(shape, stressColor);
            } else {
                // An accent takes the variant with its brightness. Other colours become half light
                // only if they have no brightness yet, so a second run changes nothing more.
                code = isAccent(fill) ? setFillColor(shape, variantOf(fill, fillSchemeIndex))
                                      : setFillSchemeColor(shape, fill, Brightness::HalfIfNone);
                if (succeeded(code))
                    code = isAccent(line) ? setLineColor(shape, variantOf(line, lineSchemeIndex))
                                          : setLineSchemeColor(shape, line, Brightness::HalfIfNone);
            }
            if (failed(code))
                return code;
        }
        return S_OK;
    }

    HRESULT colorMinorShapes(size_t item) const
    {
        if (m_first.minorShapes.empty())
            return S_OK;
        const auto toned = [this](int schemeIndex) {
            // An accent gives way to the reference colour if there is one. With Background2 as
            // reference, a shape in Accent2 becomes Background2.
            return isAccent(schemeIndex) && m_shapeRef < noSchemeColor ? m_shapeRef : schemeIndex;
        };
        for (Shape* shape : m_layout.items[item].minorShapes) {
            const int fill = toned(fillSchemeIndex(shape));
            const int line = toned(lineSchemeIndex(shape));
            HRESULT code = S_OK;
            if (item == stressedItem) {
                code = recolorVisibleParts(shape, stressColor);
            } else {
                // An accent is left here only if the reference is itself an accent or has no
                // record; then its lighter variant is used.
                code = isAccent(fill) ? setFillColor(shape, lighterVariant(fill)) : setFillSchemeColor(shape, fill);
                if (succeeded(code))
                    code = isAccent(line) ? setLineColor(shape, lighterVariant(line)) : setLineSchemeColor(shape, line);
            }
            if (failed(code))
                return code;
        }
        return S_OK;
    }

    // Numbers and the like: neutral, and so that they can be read.
    HRESULT colorShapeTexts(size_t item) const
    {
        if (m_first.shapeTexts.empty())
            return S_OK;
        if (item == stressedItem)
            return stress(m_layout.items[item].shapeTexts);
        const auto neutral = [](int schemeIndex, int instead) { return isAccent(schemeIndex) ? instead : schemeIndex; };
        // The first pair of the first item is the model for all pairs of the unstressed items,
        // whatever their own records say.
        const TextBackgroundPair& model = m_first.shapeTexts.front();
        const int text =
            neutral(textSchemeIndex(model.text), m_textRef < noSchemeColor ? m_textRef : int(Color::Text1));
        // Keeps text and ground apart: text in Background1 stands on Text1, other text on
        // Background1. It replaces only accents; a neutral ground on record stays.
        const int ground = isGroundColor(text) ? Color::Text1 : Color::Background1;
        const int firstText = m_first.texts.empty() ? noSchemeColor : textSchemeIndex(m_first.texts.front().text);
        for (const TextBackgroundPair& pair : m_layout.items[item].shapeTexts) {
            // May be null; the setters below then do nothing. The same goes for firstText when the
            // first item has no texts.
            Shape* behind = pair.background;
            HRESULT code = setTextSchemeColor(pair.text, text);
            if (succeeded(code))
                code = setFillSchemeColor(pair.text, neutral(fillSchemeIndex(model.text), ground));
            if (succeeded(code))
                code = setLineSchemeColor(pair.text, neutral(lineSchemeIndex(model.text), Color::Background2));
            if (succeeded(code))
                code = setTextSchemeColor(behind, neutral(textSchemeIndex(model.background), firstText), halfLight);
            if (succeeded(code))
                code = setFillSchemeColor(behind, neutral(fillSchemeIndex(model.background), ground),
                                          Brightness::HalfIfNone);
            if (succeeded(code))
                code = setLineSchemeColor(behind, neutral(lineSchemeIndex(model.background), Color::Background1));
            if (failed(code))
                return code;
        }
        return S_OK;
    }

    const StripeEnumLayout& m_layout;
    const StripeEnumItem& m_first;
    // This and the next default hold when the first item has no texts or no shapes.
    int m_textRef = Color::Text1;
    int m_shapeRef = Color::Background1;
    // Pointers, so that looking up an unknown part gives null and not a set of default colours.
    QMap<QString, std::shared_ptr<TextColors>> m_textColors;
};

} // namespace

HRESULT applyEmphasisColors(const StripeEnumLayout& layout)
{
    // With fewer items there is none to stress, and the slide stays unchanged with S_OK. An empty
    // list must not reach Emphasis, which takes the front item at once.
    constexpr size_t fewest = 2;
    return layout.items.size() < fewest ? S_OK : Emphasis(layout).apply();
}
