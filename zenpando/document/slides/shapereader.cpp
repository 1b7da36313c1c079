/*
 * Measures how a shape stands out from what lies behind it, and which cards and pictures it
 * belongs to. The caller works from the back to the front and asks about a shape before handing it
 * to passOn; the other way round, a shape would be part of its own ground. passOn fills the shared
 * state, namely grounds, cards, pictures, gradients and the page's fill, which the questions only
 * read. The Ground from groundOf is the input for lookOf, which bundles the single measurements
 * into a Look. Theme colours are resolved through m_theme throughout.
 */
#include "zenpando/document/slides/shapereader.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textlayout.h"

#include <algorithm>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::visible
{

ShapeReader::ShapeReader(SlideBase& slide)
    : m_theme(slide.themeAgent().interpreter())
    , m_grounds(slide, SlideGrounds::PageAlone)
    , m_page(pageOfGround(slide).background().item(1)->fill())
{
}

// A gradient may lie on a copy of itself, which it hides: both stand out from what is around them.
Ground ShapeReader::groundOf(const Shape& shape) const
{
    constexpr double near = 1; // points
    // All four edges have to agree to within a point. Colours aren't compared: two gradients in
    // the same place count as copies whatever they show.
    const auto isCopy = [frame = shape.frame()](const auto& below) {
        const QRectF other = below.first;
        return std::max({std::abs(frame.left() - other.left()), std::abs(frame.top() - other.top()),
                         std::abs(frame.right() - other.right()), std::abs(frame.bottom() - other.bottom())}) < near;
    };
    const auto copy =
        shape.fill().kind() == FillType::Gradient ? std::ranges::find_if(m_gradients, isCopy) : m_gradients.end();
    return copy == m_gradients.end() ? groundBehind(shape, m_grounds) : copy->second;
}

Ground ShapeReader::groundAt(const QRectF& place) const
{
    constexpr int samples = 200;
    // Grown by a point on each side, so that a place without width or height still covers
    // something: a width of 0 becomes 2.
    return m_grounds.colorsBehind(QPolygonF(place.adjusted(-1, -1, 1, 1)), samples);
}

void ShapeReader::passOn(Shape& shape)
{
    // This has to come before the shape joins m_grounds. As groundOf itself finds earlier copies,
    // a third gradient in the same place still gets what lay behind the first.
    if (shape.fill().kind() == FillType::Gradient)
        m_gradients.emplace_back(shape.frame(), groundOf(shape));
    if (!isThinLine(shape)) // where many meet, each would be compared with the others
        m_grounds.add(shape);
    // A card with a gradient or picture is kept without a colour. It still counts for isOnCard,
    // and it hides the colours of the cards below it from cardOfWords.
    if (shape.fill() && isPlainDrawing(shape))
        m_cards.push_back({drawing::CalcOutRect(shape.drawing()), plainColorOf(shape.fill())});
    // groundOfSlide also accepts veils up to half transparent. Here only an opaque shape will do,
    // because below a veil the former page still shows.
    if (groundOfSlide(shape) != Look::NoGround && shape.fill().transparency() <= 0) {
        m_page = shape.fill();
        m_isCovered = true;
    }
    constexpr double smallest = 0.02, largest = 0.8; // of the slide: neither an icon nor its ground
    if (const double share = shareOfPage(shape); shape.drawing().isPicture() && share > smallest && share < largest &&
                                                 !isRecolored(shape.drawing().picture().blip().blipAtom()))
        m_pictures.push_back(shape.frame());
}

bool ShapeReader::isOnCard(const Shape& shape) const
{
    const QRectF area = drawing::CalcOutRect(shape.drawing());
    return std::ranges::any_of(m_cards, [&](const Card& card) { return card.area.contains(area); });
}

Look ShapeReader::lookOf(const Shape& shape, const Ground& ground) const
{
    const Fill fill = shape.fill();
    const drawing::Outline line = shape.line();
    // A shape without a fill is judged by its outline, and one with neither passes on an empty
    // fill. The list may be empty, so it is checked before each use below.
    const std::vector<Color> colors = changeableColorsOf(fill ? fill : line.fill().value_or(fill));
    // These values fill Look by position. Neighbouring flags have the same type, so two of them in
    // the wrong order would still compile.
    return {contrastOf(fill, ground, m_theme),
            line.isVisible() ? contrastOf(*line.fill(), ground, m_theme) : 0,
            tintOf(fill, ground),
            isVeil(fill, ground),
            isVeilOfDesign(shape, ground),
            !colors.empty() && isColored(colors.front().toRgb(m_theme)),
            clearestMark(shape, ground),
            areMarksLikeWords(shape, ground),
            plainColorOf(fill),
            fill.kind() == FillType::Solid && fill.color().isScheme(),
            !colors.empty() && isLighterThan(ground, clearestOf(colors, ground)),
            stopsInColorOf(ground, fill, m_theme),
            contrastToPage(shape, fill, ground),
            line.isVisible() ? contrastToPage(shape, *line.fill(), ground) : 0,
            pointerColor(shape),
            groundOfSlide(shape)};
}

bool ShapeReader::areNearly(QRgb color, const TextRuns& runs) const
{
    constexpr float palest = 1.3f, darkest = 2.2f;
    // The test for empty matters: all_of is true for no runs, and a text without words would be
    // white and black at once. A single run with a gradient or another colour makes the answer
    // false.
    return !runs.empty() && std::ranges::all_of(runs, [&](const TextRun& run) {
        return run.fill.kind() == FillType::Solid &&
               drawing::contrast(opaque(run.fill.color()), color) < (qGray(color) > 0 ? palest : darkest);
    });
}

std::optional<std::pair<QRgb, ShapeContrasts::Words>> ShapeReader::cardOfWords(Shape& text) const
{
    constexpr float least = 2;
    const TextRuns runs = text.drawing().hasText() ? textRunsOf(text) : TextRuns();
    const bool areLight = areNearly(0xFFFFFFFF, runs);
    if ((!areLight && !areNearly(0xFF000000, runs)) || haveWordsGivenWay(text))
        return {};
    const Fill own = text.fill();
    const QPointF middle = drawing::CalcOutRect(text.drawing()).center();
    // Searched from the end, because cards are stored from back to front and the topmost one below
    // the middle is wanted.
    const auto below =
        std::find_if(m_cards.rbegin(), m_cards.rend(), [&](const Card& card) { return card.area.contains(middle); });
    // A fill of its own decides alone. If that is a gradient there is no colour, and the cards
    // below aren't asked.
    const std::optional<QRgb> color = own ? plainColorOf(own) : below != m_cards.rend() ? below->color : std::nullopt;
    if (!color || !isColored(*color))
        return {};
    if (!areLight) {
        constexpr float share = 0.7f, most = 7; // nearly as clear as they were
        constexpr float clearOnColor = 6;       // dark letters look dull sooner than their contrast says
        // Measured on the first run only. areNearly has made sure that there is one and that its
        // fill is solid.
        const float former = drawing::contrast(*color, opaque(runs.front().fill.color()));
        // Dark letters fill the second value of Words, light ones the first. From a former
        // contrast of 8 come 5.6, raised to 6; from 9 come 6.3; from 12 come 8.4, cut to 7. Below
        // 6 the former contrast itself is kept. The lower bound never exceeds 6, so the clamp
        // stays valid.
        return former < drawing::readableContrast
                   ? std::nullopt
                   : std::optional(std::pair(
                         *color,
                         ShapeContrasts::Words{0, std::clamp(share * former, std::min(former, clearOnColor), most)}));
    }
    if (drawing::contrast(*color, 0xFFFFFFFF) < least)
        return {};
    // One small run is enough to ask for the higher legibility of the whole text.
    const bool areLarge = std::ranges::all_of(runs, &TextRun::isLarge);
    return std::pair(*color, ShapeContrasts::Words{areLarge ? drawing::visibleContrast : drawing::readableContrast, 0});
}

std::optional<std::pair<QRgb, ShapeContrasts::Words>> ShapeReader::cardOfDrawing(const Shape& shape) const
{
    constexpr int opaquePart = 60, dark = 90; // of 255
    constexpr double leastOpen = 0.3, leastDark = 0.05, share = 0.7;
    constexpr int side = 240;
    constexpr float most = 7;
    const drawing::PictureAtomPtr atom = shape.drawing().picture().blip().blipAtom();
    const QRectF area = drawing::CalcOutRect(shape.drawing());
    const auto below = std::find_if(m_cards.rbegin(), m_cards.rend(),
                                    [&](const Card& card) { return card.area.contains(area.center()); });
    if (!atom || shape.fill() || below == m_cards.rend() || !below->color || !isColored(*below->color))
        return {};
    // Taken against pure black, whatever the darkest ink of the drawing is.
    const float former = drawing::contrast(*below->color, 0xFF000000);
    if (former < drawing::readableContrast)
        return {};
    // Counted on a picture asked for at 240 by 240, so the work doesn't grow with the original.
    const QImage picture = atom->image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32);
    int inked = 0, darkOnes = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (const QRgb pixel = picture.pixel(x, y); qAlpha(pixel) > opaquePart) {
                ++inked;
                darkOnes += qGray(pixel) < dark;
            }
    // At 240 by 240 fewer than 40320 of the 57600 pixels may be inked, or it is taken for a photo
    // or a filled picture. Of 10000 inked ones more than 500 have to be dark. With no ink at all
    // the second test fails. A former contrast of 8 then asks for 5.6, and here nothing raises it.
    return inked < (1 - leastOpen) * picture.width() * picture.height() && darkOnes > leastDark * inked
               ? std::optional(
                     std::pair(*below->color, ShapeContrasts::Words{0, std::min(most, float(share) * former)}))
               : std::nullopt;
}

Ground ShapeReader::groundAlong(const Shape& line) const
{
    constexpr int samples = 200;
    const drawing::AbstractShape& drawn = line.drawing();
    const std::optional<drawing::Geometry2D> form = drawn.geometry();
    if (!form)
        return {};
    Ground ground;
    for (const drawing::GeometryPath& path : form->outlines(drawn.frame().boundingRectangle(nullptr).size()).paths)
        for (const QPolygonF& part : path.path.toSubpathPolygons(shapeToPage(drawn)))
            for (int i = 1; i < part.size(); ++i) {
                const QPointF start = part[i - 1], end = part[i];
                // There and back along the same segment, a polygon that encloses no area, so that
                // the ground beside a slanting line stays out.
                const Ground below = m_grounds.colorsBehind(QPolygonF({start, end, end, start}), samples);
                ground.insert(ground.end(), below.begin(), below.end());
            }
    return ground;
}

double ShapeReader::hiddenPartOf(const Fill& line, const Ground& ground) const
{
    const std::optional<QRgb> color = plainColorOf(line);
    const auto isHidden = [&](QRgb below) { return difference(*color, below) < lost; };
    // isHidden reads the colour unchecked, so the test for it has to come first. If 30 of 200
    // colours are too close to the line's, the answer is 0.15; an empty ground gives 0 instead of
    // a division by zero.
    return color && !ground.empty() ? double(std::ranges::count_if(ground, isHidden)) / double(ground.size()) : 0;
}

float ShapeReader::contrastToPage(const Shape& shape, const Fill& fill, const Ground& ground) const
{
    constexpr double least = 0.1; // of its area
    if (fill.kind() != FillType::Solid || m_page.kind() != FillType::Solid)
        return 0;
    const QRgb page = opaque(m_page.color());
    const auto count = std::ranges::count_if(ground, [page](QRgb below) { return difference(below, page) < unseen; });
    // Of 200 colours 20 like the page are enough, and an empty ground passes too. A small shape
    // may miss even those, so it counts as on the page when neither a card nor a picture holds it.
    const bool isOnPage = double(count) >= least * double(ground.size()) ||
                          (!isLargeArea(shape) && !isOnCard(shape) && !isInPicture(shape));
    return isOnPage ? difference(opaque(fill.color()), page) : 0;
}

bool ShapeReader::isInPicture(const Shape& shape) const
{
    return std::ranges::any_of(
        m_pictures, [frame = thickened(shape.frame())](const QRectF& picture) { return picture.contains(frame); });
}

std::optional<QRgb> ShapeReader::pointerColor(const Shape& shape) const
{
    constexpr double leastPart = 0.1, largest = 0.5; // of its length, of the picture
    const drawing::Outline line = shape.line();
    if (m_pictures.empty() || shape.drawing().hasText() || shape.fill() || !line.isVisible())
        return {};
    const bool hasHead = isArrow(shape);
    // The bare frame of a level or upright line has no height or no width, and QRectF finds no
    // overlap for such a rectangle.
    const QRectF frame = thickened(shape.frame());
    const bool isPointing = std::ranges::any_of(m_pictures, [&](const QRectF& picture) {
        const QRectF common = picture & frame;
        // The limit on size keeps out frames drawn around a picture. An arrow of 100 by 20 points
        // has to reach more than 10 into it one way and more than 2 the other; a line without a
        // head has to lie inside as a whole.
        return frame.width() * frame.height() < largest * picture.width() * picture.height() &&
               (hasHead ? common.width() > leastPart * frame.width() && common.height() > leastPart * frame.height()
                        : picture.contains(frame));
    });
    return isPointing ? plainColorOf(*line.fill()) : std::nullopt;
}

Ground ShapeReader::groundBesidePictures(const Shape& pointer) const
{
    constexpr int steps = 10;
    const QRectF frame = thickened(pointer.frame());
    QPolygonF beside;
    // Both ends are included, which gives 11 by 11 points over the frame, less those on pictures.
    for (int row = 0; row <= steps; ++row)
        for (int column = 0; column <= steps; ++column) {
            const QPointF at = frame.topLeft() + QPointF(frame.width() * column, frame.height() * row) / steps;
            if (std::ranges::none_of(m_pictures, [&](const QRectF& picture) { return picture.contains(at); }))
                beside.push_back(at);
        }
    return m_grounds.colorsAt(beside);
}

decltype(Look::ground) ShapeReader::groundOfSlide(const Shape& shape) const
{
    constexpr double clear = 0.5;  // a thicker veil decides how dark the slide is
    constexpr double whole = 0.97; // some are laid on inexactly
    const Fill fill = shape.fill();
    const QRectF page({}, shape.page().size());
    // Cut to the page first, so that a large shape pushed half off the slide doesn't pass by its
    // size alone. On a page of 960 by 540 at least 931.2 by 523.8 have to be covered.
    const QRectF seenPart = shape.frame() & page;
    if (fill.kind() != FillType::Solid || fill.transparency() > clear || seenPart.width() < whole * page.width() ||
        seenPart.height() < whole * page.height())
        return Look::NoGround;
    return isDark(fill.color()) ? Look::DarkGround : Look::LightGround;
}

bool ShapeReader::isDark(const Color& color) const
{
    // Transparency is dropped, so a veil is judged by its full colour. Dark means here that light
    // words suit it.
    return takesLightWords(opaque(color));
}

std::vector<ShapeReader::Mark> ShapeReader::marksOf(const Shape& shape, const Ground& ground) const
{
    std::vector<Mark> marks;
    const text::TextBody* body = shape.drawing().textBody();
    if (!body || !shape.drawing().hasText())
        return marks;
    constexpr int alike = 32;
    const TextRuns runs = textRunsOf(shape);
    for (int number = 0; number < body->paragraphCount(); ++number) {
        const text::TextSpan span = body->paragraph(number);
        const text::PropertySet present = body->paragraphProperties(span.start);
        if (present.bulletKind() <= BulletNone || !present.has(text::BulletColor) ||
            present.get(text::BulletColorFollows) == 1)
            continue;
        const QRgb color = present.value<Color>(text::BulletColor).toRgb(m_theme);
        // The colour keeps its transparency, so it is mixed with each colour below before the
        // contrast is taken.
        const float contrast = middleOf(groundOfMark(shape, span, ground), [&](QRgb below) {
            return drawing::contrast(drawing::blended(color, below), below);
        });
        // The first run that ends behind the paragraph's start holds its first letter. With runs
        // from 0 to 5 and 5 to 12, a paragraph at 5 gets the second.
        const auto words =
            std::ranges::find_if(runs, [&](const TextRun& run) { return run.start + run.length > span.start; });
        marks.push_back({span, color, contrast,
                         words != runs.end() && words->fill.kind() == FillType::Solid &&
                             differenceBetween(words->fill.color().toRgb(m_theme), color) <= alike});
    }
    return marks;
}

Ground ShapeReader::withFill(const Shape& shape, Ground ground) const
{
    const Fill fill = shape.fill();
    if (!fill)
        return ground;
    if (fill.kind() != FillType::Solid)
        return {};
    // The ground came by value, so the caller's own stays as it was. The fill keeps its
    // transparency, and what lies below goes on to count through a thin one.
    for (QRgb& below : ground)
        below = drawing::blended(fill.color().toRgb(m_theme), below);
    return ground;
}

Ground ShapeReader::groundOfMark(const Shape& shape, const text::TextSpan& paragraph, const Ground& ofShape) const
{
    constexpr int most = 64;
    const drawing::AbstractShape& drawn = shape.drawing();
    QRectF place = drawn.textBody()->layout().rectangle(paragraph.start, 1);
    // Makes a square left of the first letter, where the mark stands. A letter at 100, 8 wide and
    // 20 high, is moved to 92 to 100 and then widened to 80 to 100.
    place.moveRight(place.left());
    place.setLeft(place.right() - place.height());
    const Ground ground = m_grounds.colorsBehind(shapeToPage(drawn).map(QPolygonF(place)), most);
    // Where nothing is found at that place, the ground of the whole shape has to do.
    return withFill(shape, ground.empty() ? ofShape : ground);
}

bool ShapeReader::areMarksLikeWords(const Shape& shape, const Ground& ground) const
{
    const std::vector<Mark> marks = marksOf(shape, ground);
    // Without marks the answer is no, though all_of alone would say yes.
    return !marks.empty() && std::ranges::all_of(marks, &Mark::isLikeWords);
}

float ShapeReader::clearestMark(const Shape& shape, const Ground& ground) const
{
    float clearest = 0;
    for (const Mark& mark : marksOf(shape, ground))
        clearest = std::max(clearest, mark.contrast);
    return clearest;
}

bool ShapeReader::isLighterThan(const Ground& ground, const Color& color) const
{
    const float own = drawing::relativeLuminance(opaque(color));
    // True when the colour is the lighter one, not the ground. The middle luminance counts, so a
    // few bright spots don't decide.
    return middleOf(ground, [](QRgb below) { return drawing::relativeLuminance(below); }) < own;
}

const Color& ShapeReader::clearestOf(const std::vector<Color>& colors, const Ground& ground) const
{
    // The list must not be empty, as there would be nothing to point to; lookOf checks that first.
    // The result refers into the list, which has to live as long as it is used.
    return *std::ranges::max_element(colors, {},
                                     [&](const Color& color) { return contrastOn(ground, color.toRgb(m_theme)); });
}

double ShapeReader::tintOf(const Fill& fill, const Ground& ground) const
{
    const bool isOpaque = fill.kind() == FillType::Solid && fill.transparency() <= 0;
    // A fill that already stands out by its contrast gets 0, as does one that lets anything
    // through.
    return isOpaque && contrastOf(fill, ground, m_theme) < seen ? tintLike(QColor(fill.color().toRgb(m_theme))) : 0;
}

bool ShapeReader::isVeil(const Fill& fill, const Ground& ground) const
{
    constexpr double clear = 0.05, solid = 0.95, nearlyAll = 0.9;
    if (fill.kind() != FillType::Solid || fill.transparency() < clear || fill.transparency() > solid)
        return false;
    // Plain means that more than nine tenths resemble the middle entry: over 180 of 200. An empty
    // ground is never plain, because 0 isn't more than 0.
    const auto isPlain = [&, middle = ground.empty() ? 0 : ground[ground.size() / 2]] {
        const auto alike =
            std::ranges::count_if(ground, [middle](QRgb below) { return difference(below, middle) < unseen; });
        return double(alike) > nearlyAll * double(ground.size());
    };
    // At full strength the fill has to be close to the ground in any case. On a plain ground it
    // must also vanish as it is drawn; on a mixed one, such as a photo, that isn't asked.
    return contrastOn(ground, opaque(fill.color())) < lost &&
           (contrastOn(ground, fill.color().toRgb(m_theme)) < unseen || !isPlain());
}

bool ShapeReader::isVeilOfDesign(const Shape& shape, const Ground& ground) const
{
    const Shape* place = shape.placeholderSource();
    const Fill fill = shape.fill();
    // Compared with the transparency included, so a placeholder of the same colour but another
    // strength doesn't match. A page with a picture needs no such match, but a shape without a
    // placeholder source is ruled out either way.
    return place && fill.kind() == FillType::Solid && fill.transparency() > 0 &&
           contrastOn(ground, opaque(fill.color())) < lost &&
           (m_page.hasBlip() || (place->fill().kind() == FillType::Solid &&
                                 place->fill().color().toRgb(m_theme) == fill.color().toRgb(m_theme)));
}

std::optional<QRgb> ShapeReader::plainColorOf(const Fill& fill) const
{
    // Drops the transparency: a half transparent red is reported as full red. Gradients, pictures
    // and missing fills have no colour.
    return fill.kind() == FillType::Solid ? std::optional(opaque(fill.color())) : std::nullopt;
}

} // namespace BEAUTIFYDOCUMENT::visible
