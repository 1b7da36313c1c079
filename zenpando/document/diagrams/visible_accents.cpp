/*
 * Changes the accents of shapes that don't suit their slide, in three ways: those that vanish on
 * its ground, those foreign to the deck's colours, and those in a hue that the page doesn't show.
 * Each way decides by a function from a fill to its replacement, and changeFills applies it to
 * fills, lines and texts. VisibleAccents holds the ground and the accents for the first way, and
 * also serves lists of plain colours.
 */
#include "zenpando/document/diagrams/visible_accents.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/colours/deck_colours_seen.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/theme.h"

#include <algorithm>
#include <functional>
#include <optional>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Accents are counted from 0 here and turned into scheme colours by adding Accent1, which relies
// on the six following one another.
constexpr int accents = 6;

// As it is seen: layouts and pictures may cover what the master has.
QColor groundOf(_Slide& slide)
{
    // Where no colour can be told from what is seen, the page's own colour stands in.
    const auto seen = SlideGrounds(slide, SlideGrounds::PageAlone).behind({QPointF(), slide.size()});
    return seen.value_or(pageColorOf(slide));
}

bool standsOut(const QColor& color, const QColor& ground)
{
    constexpr float least = 1.3f;
    return drawing::contrast(color.rgb(), ground.rgb()) >= least;
}

class VisibleAccents
{
public:
    VisibleAccents(_Slide& slide)
        : m_ground(groundOf(slide))
    {
        const QVector<QColor> theme = themeColorsOfModel(&slide);
        // May give fewer than six when the theme's list is short; shows() takes the absent ones as
        // visible.
        m_accents = theme.mid(Color::Accent1, accents);
        const drawing::SchemeColorInterpreter colors = slide.themeAgent().interpreter();
        m_hidesText = !standsOut(QColor(Color(Color::Text1).toRgb(colors)), m_ground);
    }
    // For plain colours there is no text colour to judge, so m_hidesText stays false.
    VisibleAccents(_Slide& slide, const QStringList& colors)
        : m_accents(colors.begin(), colors.end())
        , m_ground(groundOf(slide))
    {
    }

    bool areAll() const
    {
        // A hidden text colour needs work even where all six accents show, because fills and lines
        // may use it.
        if (m_hidesText)
            return false;
        for (int accent = 0; accent < accents; ++accent)
            if (!shows(accent))
                return false;
        return true;
    }

    // The same for fills and lines, which have the colour of texts on some designs.
    std::optional<Fill> insteadOfDrawn(const Fill& fill) const
    {
        if (!m_hidesText || fill.kind() != drawing::FillType::Solid || fill.color().getScheme() != Color::Text1)
            return instead(fill);
        // A copy with another scheme colour, so the rest of the colour stays as it was.
        Color color = fill.color();
        color.setScheme(Color::Background1);
        return Fill::solid(color);
    }

    // Nothing for a colour that may stay.
    std::optional<Fill> instead(const Fill& fill) const
    {
        // Fills that aren't solid give -1, and scheme colours outside the six fall out of the
        // range below; neither is replaced.
        const int accent = fill.kind() == drawing::FillType::Solid ? fill.color().getScheme() - Color::Accent1 : -1;
        if (accent < 0 || accent >= accents || shows(accent))
            return {};
        Color color = fill.color();
        color.setScheme(Color::Accent1 + nextShown(accent));
        return Fill::solid(color);
    }

    int nextShown(int accent) const // the same one where none shows
    {
        // Begins with the accent itself, so a visible one is returned unchanged, and wraps around
        // at the end: for a hidden 5 the next one tried is (5 + 1) % 6 = 0.
        for (int other = 0; other < accents; ++other)
            if (const int next = (accent + other) % accents; shows(next))
                return next;
        return accent;
    }

private:
    bool shows(int accent) const { return accent >= m_accents.size() || standsOut(m_accents[accent], m_ground); }

    QVector<QColor> m_accents;
    QColor m_ground;
    bool m_hidesText = false; // a dark slide in a light deck
};

using OtherFill = std::function<std::optional<Fill>(const Fill&)>; // nothing for one that may stay

HRESULT changeFills(const ShapeRange& shapes, const OtherFill& ofDrawn, const OtherFill& ofText)
{
    // Goes on to the next shape only after success. Shapes before a failure stay changed, which is
    // left to the caller's step.
    for (drawing::AbstractShape* drawn : collectRangeShapes(shapes, Collect::Leaves)) {
        Shape& shape = drawn->api();
        HRESULT code = S_OK;
        if (const std::optional<Fill> fill = ofDrawn(shape.fill()))
            code = shape.setFill(*fill);
        // This is a copy, so a new fill has to be handed back with setLine. Invisible lines are
        // skipped.
        if (drawing::Outline line = shape.line(); line.isVisible() && succeeded(code))
            if (const std::optional<Fill> fill = ofDrawn(*line.fill())) {
                line.setFill(*fill);
                code = shape.setLine(line);
            }
        if (shape.hasTextFrame() && succeeded(code)) {
            Font font = shape.textFrame().textRange().font();
            if (const std::optional<Fill> fill = ofText(font.fill()))
                code = font.setFill(*fill);
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT replaceHiddenAccents(_Slide& slide, const ShapeRange& shapes)
{
    const VisibleAccents accents(slide);
    // Texts go through instead(), so those in the text colour keep it here; fills and lines in
    // that colour change to the one of grounds.
    return accents.areAll() ? S_OK
                            : changeFills(
                                  shapes, [&](const Fill& fill) { return accents.insteadOfDrawn(fill); },
                                  [&](const Fill& fill) { return accents.instead(fill); });
}

// On its page, and of its title.
static std::vector<QRgb> strongColorsOf(_Slide& slide)
{
    constexpr int samples = 4000;
    constexpr int strong = 64;       // between the channels
    constexpr double seldom = 0.002; // of the page
    const auto isPale = [](QRgb color) { return chromaOf(color) < strong; };
    std::vector<QRgb> seen =
        SlideGrounds(slide, SlideGrounds::PageAlone).colorsBehind(QPolygonF(QRectF({}, slide.size())), samples);
    // Counted before the pale ones go, as the share is one of the whole page.
    const double all = double(seen.size());
    std::erase_if(seen, isPale);
    // Of 4000 samples, 8 strong ones are still too few and 9 are enough.
    if (double(seen.size()) <= seldom * all)
        seen.clear();
    // Added after the test for the share, which a few entries for titles would hardly pass. The
    // pale ones among them are dropped below.
    for (const Shape* shape : slide.shapes().range())
        if (shape->isTitle() && shape->hasTextFrame())
            seen.push_back(
                shape->textFrame().textRange().font().fill().color().toRgb(slide.themeAgent().interpreter()));
    std::erase_if(seen, isPale);
    return seen;
}

HRESULT replaceForeignAccents(_Slide& slide, const ShapeRange& shapes)
{
    const std::vector<unsigned> colours = deckColours(slide.presentation());
    const QColor page = groundOf(slide);
    // The first of the deck's colours that can be told from the ground replaces the foreign ones,
    // so the order of the list decides. Without such a colour nothing changes.
    const auto own = std::ranges::find_if(colours, [&](unsigned colour) { return standsOut(colour, page); });
    if (own == colours.end())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto instead = [&](const Fill& fill) -> std::optional<Fill> {
        constexpr int near = 25; // of hues
        constexpr int grey = 40; // between the channels; it suits every deck
        if (fill.kind() != drawing::FillType::Solid || !visible::isAccent(fill.color()))
            return {};
        // The base is compared, without the changes made to it, so lighter and darker kinds of one
        // accent are judged alike.
        const QRgb accent = fill.color().base().toRgb(theme);
        // An accent that is nearly grey stays, and so does one close to a deck colour: 20 hues
        // apart is near enough, 30 is not.
        if (chromaOf(accent) < grey ||
            std::ranges::any_of(colours, [&](unsigned colour) { return hueDistance(colour, accent) < near; }))
            return {};
        // The new colour is a fixed one and no longer follows the theme. The changes of the old
        // one are added again, so a tint stays a tint.
        Color color = Color::fromRgb(*own);
        for (const drawing::ColorTransform& change : fill.color().transforms())
            color.addTransform(change.kind, change.value);
        return Fill::solid(color);
    };
    return changeFills(shapes, instead, instead);
}

HRESULT suitAccentsToPage(_Slide& slide, const ShapeRange& shapes)
{
    constexpr int near = 40; // of hues
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const std::vector<QRgb> seen = strongColorsOf(slide);
    if (seen.empty())
        return S_OK;
    const auto isLike = [](QRgb one) { return [one](QRgb other) { return hueDistance(one, other) < near; }; };
    QHash<QRgb, int> counts;
    for (const QRgb one : seen)
        ++counts[one];
    // Of colours seen equally often, the one that comes first wins. A title counts as a single
    // sample, so it decides mostly where the page has no strong colours.
    const QRgb most = *std::ranges::max_element(seen, {}, [&](QRgb one) { return counts.value(one); });
    const std::vector<Color> own = accentsLike(most, theme);
    // Even the theme's first choice may be 40 hues or more away from what is seen; then the
    // accents stay as they are.
    if (own.empty() || !isLike(most)(own.front().toRgb(theme)))
        return S_OK;
    const auto instead = [&](const Fill& fill) -> std::optional<Fill> {
        if (fill.kind() != drawing::FillType::Solid || !visible::isAccent(fill.color()))
            return {};
        const QRgb accent = fill.color().base().toRgb(theme);
        // Accents without a real colour stay, as do those near any strong colour seen, not just
        // the most frequent one.
        if (!isColored(accent) || std::ranges::any_of(seen, isLike(accent)))
            return {};
        Color color = fill.color();
        // Still refers to the theme, unlike the fixed colour in replaceForeignAccents.
        color.setScheme(own.front().getScheme());
        return Fill::solid(color);
    };
    // The second function returns nothing, so texts keep their colours.
    return changeFills(shapes, instead, [](const Fill&) { return std::optional<Fill>(); });
}

QStringList withoutHiddenColors(_Slide& slide, const QStringList& accents)
{
    const VisibleAccents visible(slide, accents);
    QStringList shown;
    // The place found may lie past the end of a list shorter than six; the colour itself is the
    // default then.
    for (int accent = 0; accent < accents.size(); ++accent)
        shown.append(accents.value(visible.nextShown(accent), accents[accent]));
    return shown;
}

} // namespace BEAUTIFYDOCUMENT
