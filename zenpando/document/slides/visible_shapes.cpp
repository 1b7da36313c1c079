#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/drawn_logos.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/smartart.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/tablestyle.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "host/text/textlayout.h"

#include <QSet>

#include <algorithm>
#include <cmath>
#include <map>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

namespace
{

using Ground = std::vector<QRgb>;
using Look = ShapeContrasts::Look;

constexpr float seen = 1.5f; // least contrast of what was meant to be seen
constexpr float lost = 1.2f;
constexpr float clear = 2;
constexpr float unseen = 1.05f; // even by somebody who looks for it

Ground groundBehind(const Shape& shape, const SlideGrounds& grounds)
{
    constexpr int samples = 200;
    const QRectF frame({}, shape.drawing().frame().boundingRectangle(nullptr).size());
    return grounds.colorsBehind(shapeToPage(shape.drawing()).map(QPolygonF(frame)), samples);
}

// As a contrast; but colours that are equally light are told apart, too.
float difference(QRgb one, QRgb other)
{
    constexpr float pointsApart = 180; // of red, green and blue, where it stands out as a contrast of 2 does
    const auto apart = [&](int (*part)(QRgb)) { return float(part(one) - part(other)); };
    const float distance = std::hypot(apart(qRed), apart(qGreen), apart(qBlue));
    return std::max(drawing::contrast(one, other), 1 + distance / pointsApart);
}

// On the middle part of a ground that is light here and dark there.
template<class Contrast>
float middleOf(const Ground& ground, Contrast contrastWith)
{
    std::vector<float> contrasts;
    contrasts.reserve(ground.size());
    for (const QRgb below : ground)
        contrasts.push_back(contrastWith(below));
    const auto middle = contrasts.begin() + long(contrasts.size() / 2);
    std::nth_element(contrasts.begin(), middle, contrasts.end());
    return contrasts.empty() ? 0 : *middle;
}

float contrastOn(const Ground& ground, QRgb color)
{
    return middleOf(ground, [color](QRgb below) { return difference(drawing::blended(color, below), below); });
}

// Patterns stay: in one colour they would be none.
std::vector<Color> changeableColorsOf(const Fill& fill)
{
    return fill.kind() == FillType::Pattern ? std::vector<Color>() : colorsOf(fill);
}

float contrastOf(const Fill& fill, const Ground& ground, const drawing::SchemeColorInterpreter& theme)
{
    float most = 0;
    for (const Color& color : changeableColorsOf(fill))
        most = std::max(most, contrastOn(ground, color.toRgb(theme)));
    return most;
}

// Where it has others, too.
quint32 stopsInColorOf(const Ground& ground, const Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int most = 32;
    if (fill.kind() != FillType::Gradient || fill.stops().size() > most)
        return 0;
    quint32 hidden = 0;
    for (int number = 0; number < fill.stops().size(); ++number)
        if (contrastOn(ground, fill.stops()[number].color.toRgb(theme)) < unseen)
            hidden |= 1u << number;
    return hidden;
}

bool isPlainDrawing(const Shape& shape)
{
    const drawing::AbstractShape& drawn = shape.drawing();
    return !drawn.isPicture() && !drawn.hasTable() && !drawn.hasChart() && !drawn.hasSmartArt() &&
           !drawn.isEmbeddedObject() && !drawn.isEquation() && drawn.mediaType() < 0 && !drawn.showsBackground();
}

double shareOfPage(const Shape& shape)
{
    const QSizeF page = shape.page().size();
    return shape.frame().width() * shape.frame().height() / (page.width() * page.height());
}

// A branch or a wave covers far less than its frame.
double filledShare(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    const QSizeF size = shape.frame().size();
    if (!form || size.isEmpty())
        return shareOfPage(shape);
    double area = 0;
    for (const drawing::GeometryPath& path : form->outlines(size).paths)
        for (const QPolygonF& figure : path.path.toFillPolygons()) {
            double twice = 0;
            for (int i = 0; i < figure.size(); ++i) {
                const QPointF one = figure[i], next = figure[(i + 1) % figure.size()];
                twice += one.x() * next.y() - next.x() * one.y();
            }
            area += std::abs(twice) / 2;
        }
    return std::min(1.0, area / (size.width() * size.height())) * shareOfPage(shape);
}

bool isThinLine(const Shape& shape)
{
    constexpr int thickest = 4 * 12700; // points; a thicker one may bear others
    return isPlainDrawing(shape) && !shape.fill() && shape.line().isVisible() && shape.line().width() <= thickest;
}

// An arrow, the line from a thing to its name, or a drawn outline such as that of a glass.
bool isOpenLine(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    const bool isDrawn = form && form->isCustom() && isThinLine(shape) && !shape.drawing().hasText();
    return isArrow(shape) || isDrawn ||
           (form && (form->presetName() == "line" || form->presetName() == "straightConnector1") &&
            shape.line().isVisible());
}

class Reader
{
public:
    explicit Reader(SlideBase& slide)
        : m_theme(slide.themeAgent().interpreter())
        , m_grounds(slide, SlideGrounds::PageAlone)
        , m_page(pageOfGround(slide).background().item(1)->fill())
    {
    }

    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }
    const Fill& page() const { return m_page; }
    bool isCovered() const { return m_isCovered; } // by a shape as large as the page, which is its ground then
    Ground groundOf(const Shape& shape) const { return groundBehind(shape, m_grounds); }
    Ground groundAt(const QRectF& place) const // points
    {
        constexpr int samples = 200;
        return m_grounds.colorsBehind(QPolygonF(place.adjusted(-1, -1, 1, 1)), samples);
    }

    void passOn(Shape& shape)
    {
        if (!isThinLine(shape)) // where many meet, each would be compared with the others
            m_grounds.add(shape);
        if (shape.fill() && isPlainDrawing(shape))
            m_cards.push_back({drawing::CalcOutRect(shape.drawing()), plainColorOf(shape.fill())});
        if (groundOfSlide(shape) != Look::NoGround && shape.fill().transparency() <= 0) {
            m_page = shape.fill();
            m_isCovered = true;
        }
        constexpr double smallest = 0.02, largest = 0.8; // of the slide: neither an icon nor its ground
        if (const double share = shareOfPage(shape); shape.drawing().isPicture() && share > smallest &&
                                                     share < largest &&
                                                     !isRecolored(shape.drawing().picture().blip().blipAtom()))
            m_pictures.push_back(shape.frame());
    }

    bool isOnCard(const Shape& shape) const
    {
        const QRectF area = drawing::CalcOutRect(shape.drawing());
        return std::ranges::any_of(m_cards, [&](const Card& card) { return card.area.contains(area); });
    }

    Look lookOf(const Shape& shape, const Ground& ground) const
    {
        const Fill fill = shape.fill();
        const drawing::Outline line = shape.line();
        const std::vector<Color> colors = changeableColorsOf(fill ? fill : line.fill().value_or(fill));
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

    struct Card {
        QRectF area;
        std::optional<QRgb> color;
    };
    bool areNearly(QRgb color, const TextRuns& runs) const // white or black
    {
        constexpr float palest = 1.3f, darkest = 2.2f;
        return !runs.empty() && std::ranges::all_of(runs, [&](const TextRun& run) {
            return run.fill.kind() == FillType::Solid &&
                   drawing::contrast(opaque(run.fill.color()), color) < (qGray(color) > 0 ? palest : darkest);
        });
    }

    // The colour below a text's middle, with the contrast that the letters need: none unless they are nearly white, or
    // nearly black.
    std::optional<std::pair<QRgb, ShapeContrasts::Words>> cardOfWords(Shape& text) const
    {
        constexpr float least = 2;
        const TextRuns runs = text.drawing().hasText() ? textRunsOf(text) : TextRuns();
        const bool areLight = areNearly(0xFFFFFFFF, runs);
        if ((!areLight && !areNearly(0xFF000000, runs)) || haveWordsGivenWay(text))
            return {};
        const Fill own = text.fill();
        const QPointF middle = drawing::CalcOutRect(text.drawing()).center();
        const auto below = std::find_if(m_cards.rbegin(), m_cards.rend(),
                                        [&](const Card& card) { return card.area.contains(middle); });
        const std::optional<QRgb> color = own                       ? plainColorOf(own)
                                          : below != m_cards.rend() ? below->color
                                                                    : std::nullopt;
        if (!color || !isColored(*color))
            return {};
        if (!areLight) {
            constexpr float share = 0.7f, most = 7; // nearly as clear as they were
            constexpr float clearOnColor = 6;       // dark letters look dull sooner than their contrast says
            const float former = drawing::contrast(*color, opaque(runs.front().fill.color()));
            return former < drawing::readableContrast
                       ? std::nullopt
                       : std::optional(std::pair(
                             *color, ShapeContrasts::Words{
                                         0, std::clamp(share * former, std::min(former, clearOnColor), most)}));
        }
        if (drawing::contrast(*color, 0xFFFFFFFF) < least)
            return {};
        const bool areLarge = std::ranges::all_of(runs, &TextRun::isLarge);
        return std::pair(*color,
                         ShapeContrasts::Words{areLarge ? drawing::visibleContrast : drawing::readableContrast, 0});
    }

    // The same for the dark lines and letters of a drawing on nothing of its own.
    std::optional<std::pair<QRgb, ShapeContrasts::Words>> cardOfDrawing(const Shape& shape) const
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
        const float former = drawing::contrast(*below->color, 0xFF000000);
        if (former < drawing::readableContrast)
            return {};
        const QImage picture = atom->image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32);
        int inked = 0, darkOnes = 0;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if (const QRgb pixel = picture.pixel(x, y); qAlpha(pixel) > opaquePart) {
                    ++inked;
                    darkOnes += qGray(pixel) < dark;
                }
        return inked < (1 - leastOpen) * picture.width() * picture.height() && darkOnes > leastDark * inked
                   ? std::optional(
                         std::pair(*below->color, ShapeContrasts::Words{0, std::min(most, float(share) * former)}))
                   : std::nullopt;
    }

    // Below each part of it: one from a picture to its name lies on the page in between.
    Ground groundAlong(const Shape& line) const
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
                    const Ground below = m_grounds.colorsBehind(QPolygonF({start, end, end, start}), samples);
                    ground.insert(ground.end(), below.begin(), below.end());
                }
        return ground;
    }

    double hiddenPartOf(const Fill& line, const Ground& ground) const
    {
        const std::optional<QRgb> color = plainColorOf(line);
        const auto isHidden = [&](QRgb below) { return difference(*color, below) < lost; };
        return color && !ground.empty() ? double(std::ranges::count_if(ground, isHidden)) / double(ground.size()) : 0;
    }

    // Where a part of it lies on the page. That of a small one may be a narrow strip.
    float contrastToPage(const Shape& shape, const Fill& fill, const Ground& ground) const
    {
        constexpr double least = 0.1; // of its area
        if (fill.kind() != FillType::Solid || m_page.kind() != FillType::Solid)
            return 0;
        const QRgb page = opaque(m_page.color());
        const auto count =
            std::ranges::count_if(ground, [page](QRgb below) { return difference(below, page) < unseen; });
        const bool isOnPage = double(count) >= least * double(ground.size()) ||
                              (!isLargeArea(shape) && !isOnCard(shape) && !isInPicture(shape));
        return isOnPage ? difference(opaque(fill.color()), page) : 0;
    }

    bool isInPicture(const Shape& shape) const
    {
        return std::ranges::any_of(
            m_pictures, [frame = thickened(shape.frame())](const QRectF& picture) { return picture.contains(frame); });
    }

    // An arrow may begin beside the picture; other lines there belong to the slide, as do frames.
    std::optional<QRgb> pointerColor(const Shape& shape) const
    {
        constexpr double leastPart = 0.1, largest = 0.5; // of its length, of the picture
        const drawing::Outline line = shape.line();
        if (m_pictures.empty() || shape.drawing().hasText() || shape.fill() || !line.isVisible())
            return {};
        const bool hasHead = isArrow(shape);
        const QRectF frame = thickened(shape.frame());
        const bool isPointing = std::ranges::any_of(m_pictures, [&](const QRectF& picture) {
            const QRectF common = picture & frame;
            return frame.width() * frame.height() < largest * picture.width() * picture.height() &&
                   (hasHead ? common.width() > leastPart * frame.width() && common.height() > leastPart * frame.height()
                            : picture.contains(frame));
        });
        return isPointing ? plainColorOf(*line.fill()) : std::nullopt;
    }

    decltype(Look::ground) groundOfSlide(const Shape& shape) const
    {
        constexpr double clear = 0.5;  // a thicker veil decides how dark the slide is
        constexpr double whole = 0.97; // some are laid on inexactly
        const Fill fill = shape.fill();
        const QRectF page({}, shape.page().size());
        const QRectF seenPart = shape.frame() & page;
        if (fill.kind() != FillType::Solid || fill.transparency() > clear || seenPart.width() < whole * page.width() ||
            seenPart.height() < whole * page.height())
            return Look::NoGround;
        return isDark(fill.color()) ? Look::DarkGround : Look::LightGround;
    }

    bool isDark(const Color& color) const
    {
        const QRgb rgb = opaque(color);
        return drawing::contrast(rgb, 0xFFFFFFFF) > drawing::contrast(rgb, 0xFF000000);
    }

    struct Mark {
        text::TextSpan paragraph;
        float contrast;
        bool isLikeWords; // in their colour, though it has its own
    };
    // Those with a colour of their own.
    std::vector<Mark> marksOf(const Shape& shape, const Ground& ground) const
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
            const float contrast = middleOf(groundOfMark(shape, span, ground), [&](QRgb below) {
                return drawing::contrast(drawing::blended(color, below), below);
            });
            const auto words =
                std::ranges::find_if(runs, [&](const TextRun& run) { return run.start + run.length > span.start; });
            marks.push_back({span, contrast,
                             words != runs.end() && words->fill.kind() == FillType::Solid &&
                                 differenceBetween(words->fill.color().toRgb(m_theme), color) <= alike});
        }
        return marks;
    }

    // What lies behind its words. Empty where its fill has more than one colour.
    Ground withFill(const Shape& shape, Ground ground) const
    {
        const Fill fill = shape.fill();
        if (!fill)
            return ground;
        if (fill.kind() != FillType::Solid)
            return {};
        for (QRgb& below : ground)
            below = drawing::blended(fill.color().toRgb(m_theme), below);
        return ground;
    }

    // One line of a list may stand on a bar.
    Ground groundOfMark(const Shape& shape, const text::TextSpan& paragraph, const Ground& ofShape) const
    {
        constexpr int most = 64;
        const drawing::AbstractShape& drawn = shape.drawing();
        QRectF place = drawn.textBody()->layout().rectangle(paragraph.start, 1);
        place.moveRight(place.left());
        place.setLeft(place.right() - place.height());
        const Ground ground = m_grounds.colorsBehind(shapeToPage(drawn).map(QPolygonF(place)), most);
        return withFill(shape, ground.empty() ? ofShape : ground);
    }

    bool areMarksLikeWords(const Shape& shape, const Ground& ground) const
    {
        const std::vector<Mark> marks = marksOf(shape, ground);
        return !marks.empty() && std::ranges::all_of(marks, &Mark::isLikeWords);
    }

    float clearestMark(const Shape& shape, const Ground& ground) const
    {
        float clearest = 0;
        for (const Mark& mark : marksOf(shape, ground))
            clearest = std::max(clearest, mark.contrast);
        return clearest;
    }

    bool isLighterThan(const Ground& ground, const Color& color) const
    {
        const float own = drawing::relativeLuminance(opaque(color));
        return middleOf(ground, [](QRgb below) { return drawing::relativeLuminance(below); }) < own;
    }

    // That by which a gradient is seen.
    const Color& clearestOf(const std::vector<Color>& colors, const Ground& ground) const
    {
        return *std::ranges::max_element(colors, {},
                                         [&](const Color& color) { return contrastOn(ground, color.toRgb(m_theme)); });
    }

    // Of a pale card on a pale ground.
    double tintOf(const Fill& fill, const Ground& ground) const
    {
        const bool isOpaque = fill.kind() == FillType::Solid && fill.transparency() <= 0;
        return isOpaque && contrastOf(fill, ground, m_theme) < seen ? tintLike(QColor(fill.color().toRgb(m_theme))) : 0;
    }

    // On a plain ground it is a pale card, as long as it can be seen.
    bool isVeil(const Fill& fill, const Ground& ground) const
    {
        constexpr double clear = 0.05, solid = 0.95, nearlyAll = 0.9;
        if (fill.kind() != FillType::Solid || fill.transparency() < clear || fill.transparency() > solid)
            return false;
        const auto isPlain = [&, middle = ground.empty() ? 0 : ground[ground.size() / 2]] {
            const auto alike =
                std::ranges::count_if(ground, [middle](QRgb below) { return difference(below, middle) < unseen; });
            return double(alike) > nearlyAll * double(ground.size());
        };
        return contrastOn(ground, opaque(fill.color())) < lost &&
               (contrastOn(ground, fill.color().toRgb(m_theme)) < unseen || !isPlain());
    }

    // Against the picture that its page has for a ground, or that the pages of the design have whose texts all have it.
    bool isVeilOfDesign(const Shape& shape, const Ground& ground) const
    {
        const Shape* place = shape.placeholderSource();
        const Fill fill = shape.fill();
        return place && fill.kind() == FillType::Solid && fill.transparency() > 0 &&
               contrastOn(ground, opaque(fill.color())) < lost &&
               (m_page.hasBlip() || (place->fill().kind() == FillType::Solid &&
                                     place->fill().color().toRgb(m_theme) == fill.color().toRgb(m_theme)));
    }

private:
    std::optional<QRgb> plainColorOf(const Fill& fill) const
    {
        return fill.kind() == FillType::Solid ? std::optional(opaque(fill.color())) : std::nullopt;
    }
    QRgb opaque(const Color& color) const { return color.toRgb(m_theme) | 0xFF000000; }

    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
    Fill m_page;
    bool m_isCovered = false;
    std::vector<Card> m_cards; // that have been passed
    std::vector<QRectF> m_pictures;
};

bool isAccent(const Color& color)
{
    return color.getScheme() >= Color::Accent1 && color.getScheme() <= Color::Accent6;
}

// Half as light as a white that has a little blue is a strong blue, which was grey beside a plain white.
bool isBlueGrey(const Fill& fill, const Reader& reader)
{
    constexpr int strong = 96, faint = 24; // between the channels
    const auto chroma = [&](const Color& color) { return chromaOf(color.toRgb(reader.theme())); };
    const Color color = fill.color();
    return fill.kind() == FillType::Solid && color.isScheme() && color.brightness() < 0 && chroma(color) > strong &&
           chroma(color.base()) < faint && !reader.isDark(color.base());
}

// Half as light as a white with a little blue, or lighter than a navy, is a strong blue.
Color asGrey(Color shade, const Reader& reader)
{
    constexpr int loud = 64, quiet = 40; // between the channels
    if (const int chroma = chromaOf(shade.toRgb(reader.theme())); chroma > loud)
        shade.addTransform(drawing::ColorTransform::SaturationModulate, drawing::whole / chroma * quiet);
    return shade;
}

// As far from its ground as the lost one was. The lit half of a moon stays lighter than the other, if it can.
std::optional<Color> colorThatShows(bool isColored, const Ground& ground, const Reader& reader, float former,
                                    float needed, bool wasLighter = false)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())); };
    if (isColored) {
        for (const auto accent :
             {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6})
            if (contrast(Color(accent)) >= needed)
                return Color(accent);
        return {};
    }
    std::optional<Color> nearest;
    std::pair<bool, float> least;
    for (const auto plain : {Color::Text1, Color::Background1})
        for (const double brightness : {0.0, 0.35, 0.5, -0.25, -0.5}) {
            Color shade(plain);
            shade.setBrightness(brightness);
            shade = asGrey(shade, reader);
            const float reached = contrast(shade);
            const std::pair distance(wasLighter && !reader.isLighterThan(ground, shade),
                                     std::abs(std::log(reached / former)));
            if (reached >= needed && (!nearest || distance < least)) {
                nearest = shade;
                least = distance;
            }
        }
    return nearest;
}

Fill recolored(const Fill& fill, const Color& color)
{
    return withColors(fill, [&](const Color& own) {
        Color other = color;
        other.setTransparency(own.transparency());
        return other;
    });
}

bool bearsOthers(const Shape& shape)
{
    const QRectF frame = shape.frame();
    const DrawingShapes leaves = collectSlideShapes(shape.page().shapes(), Collect::Leaves);
    return std::any_of(std::ranges::find(leaves, &shape.drawing()), leaves.end(), [&](drawing::AbstractShape* other) {
        return &other->api() != &shape && isShown(other->api()) && frame.contains(other->api().frame().center());
    });
}

bool isBox(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    return !form || form->presetName() == "rect" || form->presetName() == "roundRect";
}

// Words stay readable on a card that nobody sees any more; a large one in another colour would be too much.
bool maySink(const Shape& shape, bool isColoredFill)
{
    constexpr double largestPlain = 0.03, largest = 0.15;                                               // of the slide
    const bool isDrawn = shape.type() == ShapeType::Freeform || (!isBox(shape) && !bearsOthers(shape)); // no card
    const double share = isDrawn ? filledShare(shape) : shareOfPage(shape);
    if (isColoredFill)
        return share > largest;
    return share > (isDrawn ? largest : largestPlain) || shape.drawing().hasText();
}

// The theme's colour that can't be told from the ground, else the ground's own.
Color colorThatHides(const Ground& ground, const Reader& reader)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())); };
    const Color plain =
        std::ranges::min({Color(Color::Background1), Color(Color::Background2), Color(Color::Text1)}, {}, contrast);
    if (contrast(plain) < unseen)
        return plain;
    Ground lightToDark = ground; // a line may cross its middle
    const auto middle = lightToDark.begin() + long(ground.size() / 2);
    std::ranges::nth_element(lightToDark, middle, {}, drawing::relativeLuminance);
    return Color::fromRgb(*middle);
}

// As faint on its ground as this contrast: in a shade of the ground's colour, else in one of what stands out from it.
Fill faintFill(const Fill& fill, const Color& plain, const Ground& ground, const Reader& reader, float wanted)
{
    const double direction = reader.isDark(plain) ? 1 : -1;
    const Color other(plain.getScheme() == Color::Text1 ? Color::Background1 : Color::Text1);
    Fill result = fill;
    const auto isFound = [&](Color shade, double brightness) {
        shade.setBrightness(brightness);
        result = recolored(fill, shade);
        return contrastOf(result, ground, reader.theme()) >= wanted;
    };
    for (const double brightness : {0.03, 0.05, 0.08, 0.12, 0.16, 0.2, 0.25})
        if (isFound(plain, direction * brightness))
            return result;
    for (const double brightness : {0.6, 0.45, 0.3, 0.15, 0.0}) // where little of it is seen at all
        if (isFound(other, -direction * brightness))
            return result;
    return result;
}

void setLineFill(Shape& shape, const Fill& fill)
{
    drawing::Outline line = shape.line();
    line.setFill(fill);
    shape.setLine(line);
}

// What has the colour of its ground: forgotten things between or below words, the inside of a drawn circle.
void keepHidden(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    const auto comesToLight = [](float former, float present) {
        return former > 0 && former < unseen && present >= unseen;
    };
    if (shape.drawing().effects().outerShadow)
        return;
    if (comesToLight(before.fill, now.fill))
        shape.setFill(recolored(shape.fill(), colorThatHides(ground, reader)));
    if (comesToLight(before.line, now.line))
        setLineFill(shape, recolored(*shape.line().fill(), colorThatHides(ground, reader)));
}

// A shadow or a light that ends in the page.
void keepFading(Shape& shape, const Look& before, const Ground& ground, const Reader& reader)
{
    const Fill fill = shape.fill();
    const quint32 torn = before.fadingStops & ~stopsInColorOf(ground, fill, reader.theme());
    if (torn == 0 || before.fill < unseen || fill.kind() != FillType::Gradient)
        return;
    Fill fading = fill;
    QVector<drawing::GradientStop> stops = fill.stops();
    for (int number = 0; number < stops.size(); ++number)
        if (torn & 1u << number) {
            Color hidden = colorThatHides(ground, reader);
            hidden.setTransparency(stops[number].color.transparency());
            stops[number].color = hidden;
        }
    fading.setStops(stops);
    shape.setFill(fading);
}

// One that was pale all over would be a glaring spot between dark ends.
void keepGlowFaint(Shape& shape, const Look& before, const Ground& ground, const Reader& reader)
{
    constexpr double step = 0.1, darkest = -0.8;
    const Fill fill = shape.fill();
    if (before.fadingStops == 0 || before.fill >= clear || fill.kind() != FillType::Gradient ||
        !reader.isDark(Color(Color::Background1)))
        return;
    Fill faint = fill;
    QVector<drawing::GradientStop> stops = fill.stops();
    for (drawing::GradientStop& stop : stops) {
        const auto isLoud = [&](const Color& color) {
            return contrastOn(ground, color.toRgb(reader.theme())) >= clear;
        };
        if (stop.color.transparency() > 0 || !isLoud(stop.color))
            continue;
        Color shade = stop.color.base();
        for (double brightness = 0; isLoud(shade) && brightness > darkest;)
            shade.setBrightness(brightness -= step);
        stop.color = asGrey(shade, reader);
    }
    faint.setStops(stops);
    if (faint != fill)
        shape.setFill(faint);
}

// The picture has kept its colours, too. Where the line begins on the page, it is to be seen there as well.
bool keepPointer(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    constexpr float striking = 2.5f;
    const auto isSeenOnPage = [&] {
        return drawing::contrast(*before.pointer, Color(Color::Background1).toRgb(reader.theme())) >= striking;
    };
    if (!before.pointer || !now.pointer || contrastOn(ground, *before.pointer) < seen ||
        (!reader.isInPicture(shape) && !isSeenOnPage()))
        return false;
    if (now.pointer != before.pointer)
        setLineFill(shape, recolored(*shape.line().fill(), Color::fromRgb(*before.pointer)));
    return true;
}

// It hides a part of a picture, which has kept its colours.
bool keepPatch(Shape& shape, const Look& before, const Look& now, const Reader& reader)
{
    if (!before.color || !now.color || before.color == now.color || before.isColored || before.fill >= seen ||
        shape.drawing().hasText() || shape.fill().transparency() > 0 || !reader.isInPicture(shape))
        return false;
    const std::optional<Fill> line = shape.line().isVisible() ? shape.line().fill() : std::nullopt;
    const Color own = Color::fromRgb(*before.color);
    if (line && line->kind() == FillType::Solid && line->color() == shape.fill().color())
        setLineFill(shape, Fill::solid(own));
    shape.setFill(Fill::solid(own));
    return true;
}

// A door in the wall of a plan, or another piece that something lacks: nothing but the page's colour.
bool isGap(const Shape& shape, const Look& before)
{
    return isPlainDrawing(shape) && isBox(shape) && !shape.drawing().hasText() && before.edgeToPage < unseen &&
           !shape.drawing().effects().outerShadow;
}

// A sheet that goes on what is the page elsewhere, over a photo or a band.
bool keepSheet(Shape& shape, const Look& before, const Look& now, const Reader& reader)
{
    const bool hasFollowed = before.color != now.color && shape.fill().color().isScheme() && !reader.isCovered();
    const bool isSheet = isLargeArea(shape) && !hasFollowed;
    if (before.toPage == 0 || before.toPage >= unseen || now.toPage < unseen || !(isSheet || isGap(shape, before)))
        return false;
    shape.setFill(recolored(shape.fill(), reader.page().color()));
    if (before.edgeToPage >= seen && now.edgeToPage < seen && shape.line().isVisible())
        setLineFill(shape, recolored(*shape.line().fill(), Color(Color::Text1)));
    return true;
}

// White dots and rings on a coloured band, which the page's colours would turn dark beside its light words.
bool keepLight(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    constexpr double largest = 0.03; // of the page
    const bool isFilled = before.fill >= clear;
    const float present = isFilled ? now.fill : now.line;
    if (before.isColored || std::max(before.fill, before.line) < clear || before.isLighter == now.isLighter ||
        (isFilled ? now.fill : now.line) == 0 || shareOfPage(shape) > largest)
        return false;
    for (const auto plain : {Color::Text1, Color::Background1})
        if (const Color color(plain); reader.isLighterThan(ground, color) == before.isLighter &&
                                      contrastOn(ground, color.toRgb(reader.theme())) > std::max(present, seen)) {
            if (isFilled)
                shape.setFill(recolored(shape.fill(), color));
            else
                setLineFill(shape, recolored(*shape.line().fill(), color));
            return true;
        }
    return false;
}

// A grey that let a dark page shine through would be a dull slab on a light one.
bool keepPanelQuiet(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    constexpr double smallest = 0.03, clearest = 0.05; // of the page, of the panel
    constexpr float quiet = 1.12f;
    if (before.isColored || !before.isLighter || now.isLighter || shape.fill().kind() != FillType::Solid ||
        shape.fill().transparency() < clearest || now.fill < seen || shareOfPage(shape) < smallest)
        return false;
    shape.setFill(faintFill(shape.fill(), colorThatHides(ground, reader), ground, reader, quiet));
    return true;
}

// Grey ornaments and cards that were hardly seen. Lines as faint as that don't vanish either.
void keepFaint(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    const auto comesToLight = [](float former, float present) {
        return former > 0 && former < seen && present >= clear;
    };
    const auto vanishes = [](float former, float present) {
        constexpr float share = 0.6f; // of what stood out
        return former >= unseen && former < seen && present - 1 < share * (former - 1);
    };
    if (before.isColored)
        return;
    const Color plain = colorThatHides(ground, reader);
    if (comesToLight(before.fill, now.fill))
        shape.setFill(faintFill(shape.fill(), plain, ground, reader, before.fill));
    if (now.line > 0 && ((comesToLight(before.line, now.line) && !isArrow(shape)) ||
                         (before.fill == 0 && vanishes(before.line, now.line))))
        setLineFill(shape, faintFill(*shape.line().fill(), plain, ground, reader, before.line));
}

// A dark ground in the theme's colour for texts, when that has become light.
bool hasTurnedAgainstPage(const Shape& shape, const Look& before, const Look& now, const Reader& reader)
{
    return before.ground != Look::NoGround && now.ground != Look::NoGround && now.ground != before.ground &&
           shape.fill().color().isScheme() &&
           reader.isDark(Color(Color::Background1)) != (now.ground == Look::DarkGround);
}

// Only some of its colours have gone with the page.
bool isTorn(const Fill& fill, const Ground& ground, const Reader& reader)
{
    const std::vector<Color> colors = changeableColorsOf(fill);
    const auto isSeen = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())) >= seen; };
    const auto count = std::ranges::count_if(colors, isSeen);
    return count > 0 && count < std::ssize(colors);
}

// Such as the cab of a lorry.
bool isPartOfDrawing(const Shape& shape)
{
    return shape.parentGroup() && shape.type() == ShapeType::Freeform && !shape.drawing().hasText();
}

// A pale card that melts into its ground would leave bites in what it covers, unless it has an edge.
bool keepCard(Shape& shape, const Look& before, const Look& now, const Ground& ground, const Reader& reader)
{
    constexpr double smallest = 0.02;               // of the slide
    constexpr float onLight = 1.1f, onDark = 1.17f; // where the same contrast is seen less
    const bool isThinSheet = shape.fill().transparency() > 0.5;
    const Fill fill = shape.fill();
    if (before.fill < unseen || before.fill >= seen || (now.fill >= unseen && !isTorn(fill, ground, reader)) ||
        shareOfPage(shape) < smallest || changeableColorsOf(fill).empty() || before.ground != Look::NoGround ||
        std::min(before.line, now.line) >= clear)
        return false;
    const float wanted = isThinSheet                                 ? before.fill
                         : !reader.isDark(Color(Color::Background1)) ? std::min(before.fill, onLight)
                         : isPartOfDrawing(shape)                    ? std::max(before.fill, onDark)
                                                                     : onDark;
    shape.setFill(faintFill(fill, Color(Color::Background1), ground, reader, wanted));
    return true;
}

// Light enough for the dark words on it.
std::optional<Color> paleColor(const Color& color, float needed, const Reader& reader)
{
    constexpr double step = 0.05, lightest = 0.8;
    const QRgb dark = std::ranges::min(Color(Color::Text1).toRgb(reader.theme()),
                                       Color(Color::Background1).toRgb(reader.theme()), {}, drawing::relativeLuminance);
    const auto contrast = [&](const Color& one) {
        return drawing::contrast(one.toRgb(reader.theme()) | 0xFF000000, dark);
    };
    if (contrast(color) >= needed)
        return {};
    Color result = color;
    for (double brightness = std::max(0.0, color.brightness()); contrast(result) < needed && brightness < lightest;)
        result.setBrightness(brightness += step);
    return result;
}

// A coral becomes it where it gets darker.
bool isAlarming(QRgb color)
{
    constexpr double saturated = 0.6;
    return QColor(color).hslSaturationF() > saturated && hueDistance(color, 0xFFFF0000) <= 15;
}

// Dark enough for the light words that stand on it or on others like it. A design has them on plain accents.
std::optional<Color> bearingColor(const Color& color, const Look& before, float needed, const Reader& reader)
{
    constexpr double step = 0.05, darkest = -0.4;
    constexpr float enoughInDesigns = 2.5f;
    const QRgb light =
        std::ranges::max(Color(Color::Text1).toRgb(reader.theme()), Color(Color::Background1).toRgb(reader.theme()), {},
                         drawing::relativeLuminance);
    const auto contrast = [&](const Color& one) {
        return drawing::contrast(one.toRgb(reader.theme()) | 0xFF000000, light);
    };
    const float enough = before.isOfTheme ? enoughInDesigns : needed;
    if (contrast(color) >= std::min(enough, drawing::contrast(*before.color, 0xFFFFFFFF)))
        return {};
    Color result = color;
    for (double brightness = color.brightness(); contrast(result) < needed && brightness > darkest;)
        result.setBrightness(brightness -= step);
    if (isAlarming(result.toRgb(reader.theme())) && !isAlarming(*before.color))
        return paleColor(color, needed, reader); // the words will be dark
    return contrast(result) >= needed ? std::optional(result) : std::nullopt;
}

// Such as the walls around a floor: another box covers most of it.
bool isRim(const Shape& shape)
{
    constexpr double least = 0.7;
    const QRectF frame = shape.frame();
    const DrawingShapes leaves = collectSlideShapes(shape.page().shapes(), Collect::Leaves);
    return std::any_of(std::ranges::find(leaves, &shape.drawing()), leaves.end(), [&](drawing::AbstractShape* other) {
        const QRectF inner = other->api().frame();
        return &other->api() != &shape && isShown(other->api()) && other->api().fill().kind() == FillType::Solid &&
               other->api().fill().transparency() <= 0 && frame.contains(inner) &&
               inner.width() * inner.height() > least * frame.width() * frame.height();
    });
}

// A black card on a page that has turned as dark, or a white box on one as light, stands out from it a little.
void raiseCard(Shape& shape, const Look& before, const Ground& ground, const Reader& reader)
{
    constexpr float onDark = 1.4f, onLight = 1.12f, ofRim = 3;
    const Color plain = colorThatHides(ground, reader);
    const bool isOnDark = reader.isDark(plain);
    if (const auto grey = isOnDark && !before.isColored && isRim(shape)
                              ? colorThatShows(false, ground, reader, ofRim, ofRim)
                              : std::nullopt) {
        shape.setFill(recolored(shape.fill(), *grey));
        return;
    }
    const bool isCard = isBox(shape) || shape.drawing().hasText(); // or a speech bubble, but no wave
    if (!before.isColored && before.isLighter != isOnDark && (isOnDark || isCard) && before.ground == Look::NoGround &&
        shape.page().kind() == PageKind::Slide && shape.fill().transparency() <= 0 &&
        !shape.drawing().effects().outerShadow)
        shape.setFill(faintFill(shape.fill(), plain, ground, reader, isOnDark ? onDark : onLight));
}

void keepVisible(Shape& shape, const Look& before, const ShapeContrasts::Words& words, const Ground& ground,
                 const Reader& reader)
{
    keepHidden(shape, before, reader.lookOf(shape, ground), ground, reader);
    keepFading(shape, before, ground, reader);
    keepGlowFaint(shape, before, ground, reader);
    const Look now = reader.lookOf(shape, ground);
    if ((before.isVeil && !now.isVeil) || (before.isVeilOfDesign && !now.isVeilOfDesign) ||
        hasTurnedAgainstPage(shape, before, now, reader)) {
        shape.setFill(recolored(shape.fill(), Color(Color::Background1)));
        return;
    }
    if (keepPointer(shape, before, now, ground, reader) || keepPatch(shape, before, now, reader) ||
        keepSheet(shape, before, now, reader) || keepCard(shape, before, now, ground, reader) ||
        keepPanelQuiet(shape, before, now, ground, reader) || keepLight(shape, before, now, ground, reader))
        return;
    if (before.tint > 0 && now.fill >= clear && isAccent(shape.fill().color())) {
        if (shape.page().kind() != PageKind::Slide && reader.isDark(Color(Color::Background1))) { // an ornament
            shape.setFill(
                faintFill(shape.fill(), colorThatHides(ground, reader), ground, reader, std::max(before.fill, lost)));
            return;
        }
        Color paler = shape.fill().color().base();
        paler.setBrightness(before.tint);
        shape.setFill(recolored(shape.fill(), paler));
        return;
    }
    keepFaint(shape, before, now, ground, reader);
    if (now.color && now.color != before.color && shape.fill().transparency() <= 0) {
        const Color present = shape.fill().color();
        const std::optional<Color> color = words.light > 0  ? bearingColor(present, before, words.light, reader)
                                           : words.dark > 0 ? paleColor(present, words.dark, reader)
                                                            : std::nullopt;
        if (color) {
            shape.setFill(Fill::solid(*color));
            return;
        }
    }
    constexpr double large = 0.2; // of the page; a theme's own cards are smaller
    if (before.color && now.color && before.color != now.color && shareOfPage(shape) > large &&
        shape.fill().transparency() <= 0)
        if (const std::optional<Color> quiet = quietColor(shape.fill().color(), *before.color, reader.theme())) {
            shape.setFill(Fill::solid(*quiet));
            return;
        }
    if (before.fill >= seen && !before.isColored && isBlueGrey(shape.fill(), reader)) {
        Color pale(reader.isDark(Color(Color::Background1)) ? Color::Text1 : Color::Background1);
        pale.setBrightness(-0.25);
        shape.setFill(recolored(shape.fill(), pale));
        return;
    }
    const float former = std::max(before.fill, before.line);
    const bool hasText = shape.drawing().hasText();
    const bool isIcon = !hasText && reader.isOnCard(shape);
    // White or black on its ground, like chalk; or the frame of words without a card.
    const bool isDrawn = isIcon || (!before.isColored && (!hasText || before.fill < seen));
    constexpr float clearLine = 3; // thin ones are lost sooner
    const bool isLine = isDrawn && !hasText && before.fill == 0;
    const float needed = isLine    ? std::clamp(former / 2, lost, clearLine)
                         : isDrawn ? std::clamp(std::sqrt(former), lost, clear)
                                   : lost;
    if (former < seen)
        return;
    if (const Look settled = reader.lookOf(shape, ground); std::max(settled.fill, settled.line) >= needed)
        return;
    const bool wasFilled = before.fill >= seen;
    const Fill fill = wasFilled ? shape.fill() : shape.line().fill().value_or(Fill());
    const std::vector<Color> colors = changeableColorsOf(fill);
    // The dark blue of a page is no colour for what was grey.
    const bool isInColor = !colors.empty() && isColored(colors.front().toRgb(reader.theme())) &&
                           (before.isColored || isAccent(colors.front()));
    if (colors.empty())
        return;
    if (wasFilled && maySink(shape, isInColor)) {
        raiseCard(shape, before, ground, reader);
        return;
    }
    const std::optional<Color> color =
        colorThatShows(isIcon ? before.isColored : isInColor, ground, reader, wasFilled ? before.fill : before.line,
                       std::max(seen, needed), before.isLighter);
    if (!color)
        return;
    if (wasFilled) {
        shape.setFill(recolored(fill, *color));
        return;
    }
    drawing::Outline line = shape.line();
    line.setFill(recolored(fill, *color));
    shape.setLine(line);
}

// Seen over its whole length, as far as it was.
void keepOpenLine(Shape& shape, const Look& before, const Reader& reader)
{
    constexpr double largestGap = 12, largestShare = 0.15; // points, of its length
    if (!isOpenLine(shape) || before.pointer)
        return;
    const Fill line = *shape.line().fill();
    const Ground ground = reader.groundAlong(shape);
    const double length = std::hypot(shape.width(), shape.height());
    const double most = before.hiddenPart + std::min(largestShare, largestGap / std::max(length, 1.0));
    const auto isSeen = [&](const Fill& fill) { return reader.hiddenPartOf(fill, ground) <= most; };
    if (isSeen(line))
        return;
    for (const auto other : {Color::Text1, Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4})
        if (const Fill fill = recolored(line, Color(other)); isSeen(fill))
            return setLineFill(shape, fill);
}

// The marks of a list in a colour of their own, which its words may have lost meanwhile. Hidden ones stay hidden.
void keepMarks(Shape& shape, const Look& before, const Ground& ground, const Reader& reader)
{
    constexpr float tolerance = 0.95f;
    const float former = before.marks;
    text::PropertySet look(text::PropertySet::Kind::Paragraph);
    const bool wereHidden = former > 0 && former < unseen;
    const Ground behind = reader.withFill(shape, ground);
    if (wereHidden && behind.empty())
        return;
    if (wereHidden)
        look.put(text::BulletColor, colorThatHides(behind, reader));
    else
        look.put(text::BulletColorFollows, 1);
    for (const Reader::Mark& mark : reader.marksOf(shape, ground))
        if (wereHidden ? mark.contrast >= unseen
                       : (before.areMarksLikeWords && !mark.isLikeWords) ||
                             mark.contrast < tolerance * std::min(drawing::visibleContrast, former))
            shape.drawing().textBody()->apply(look, mark.paragraph.start, mark.paragraph.length);
}

// The lines between cells that show what lies behind the table.
template<class Visit>
void forEachRule(const Table& table, Visit visit)
{
    using objtable::CellEdge;
    const objtable::TableStyle style(table);
    const drawing::IThemeAgent& theme = table.shape().page().themeAgent();
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            const Shape* cell = table.cell(row, column);
            if (!cell || area.firstRow != row - 1 || area.firstColumn != column - 1 ||
                (cell->drawing().hasFillProp() ? bool(cell->drawing().ownFill())
                                               : style.fill(row, column, theme) || style.background(theme)))
                continue;
            for (const auto& [side, edge] : {std::pair(CellBorder::Top, CellEdge::Top),
                                             {CellBorder::Left, CellEdge::Left},
                                             {CellBorder::Bottom, CellEdge::Bottom},
                                             {CellBorder::Right, CellEdge::Right}}) {
                const std::optional<drawing::Outline> own = ownBorder(*cell, side);
                const std::optional<drawing::Outline> line = own ? own : style.border(area, edge, theme);
                if (line && line->isVisible())
                    visit(ShapeContrasts::Rule{row, column, side}, *line);
            }
        }
}

ShapeContrasts::Rules contrastsOfRules(const Table& table, const Ground& ground, const Reader& reader)
{
    ShapeContrasts::Rules contrasts;
    forEachRule(table, [&](const ShapeContrasts::Rule& rule, const drawing::Outline& line) {
        contrasts[rule] = contrastOf(*line.fill(), ground, reader.theme());
    });
    return contrasts;
}

// Faint ones guide the eye, too: they may get fainter, but not vanish.
HRESULT keepRules(Table& table, const ShapeContrasts::Rules& before, const Ground& ground, const Reader& reader)
{
    constexpr float faint = 1.1f;
    std::map<ShapeContrasts::Rule, drawing::Outline> changed;
    forEachRule(table, [&](const ShapeContrasts::Rule& rule, drawing::Outline line) {
        const auto known = before.find(rule);
        const float former = known == before.end() ? 0 : known->second;
        const float least = former >= seen ? seen : former >= faint ? unseen : 0;
        if (contrastOf(*line.fill(), ground, reader.theme()) >= least)
            return;
        if (const auto color = colorThatShows(false, ground, reader, former, std::min(former, seen))) {
            line.setFill(recolored(*line.fill(), *color));
            changed.emplace(rule, line);
        }
    });
    if (changed.empty())
        return S_OK;
    return table.editCells([&] {
        for (const auto& [rule, line] : changed)
            if (const HRESULT code = setOwnBorder(*table.cell(rule.row, rule.column), rule.side, line); failed(code))
                return code;
        return S_OK;
    });
}

// The lines between the boxes of a smart art.
float faintestLine(Shape& art, const Reader& reader)
{
    float least = 0;
    recolorSmartArtLines(art, [&](const QRectF& place, const Fill& fill) {
        const float contrast = contrastOf(fill, reader.groundAt(place), reader.theme());
        least = least == 0 ? contrast : std::min(least, contrast);
        return std::optional<Color>();
    });
    return least;
}

void keepLines(Shape& art, float former, const Reader& reader)
{
    if (former < seen || faintestLine(art, reader) >= seen)
        return;
    recolorSmartArtLines(art, [&](const QRectF& place, const Fill& fill) {
        const Ground ground = reader.groundAt(place);
        return ground.empty() || contrastOf(fill, ground, reader.theme()) >= seen
                   ? std::nullopt
                   : colorThatShows(false, ground, reader, former, seen);
    });
}

template<class Visit>
void forEachFromBack(SlideBase& slide, Reader& reader, Visit visit)
{
    const bool isSlide = slide.kind() == PageKind::Slide;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape) || (!isSlide && shape.isPlaceholder())) // which slides don't show
            continue;
        if (isPlainDrawing(shape) || shape.table() || shape.hasSmartArt() == TriTrue)
            visit(shape);
        reader.passOn(shape);
    }
}

} // namespace

float contrastOnGround(const std::vector<QRgb>& ground, QRgb color)
{
    return contrastOn(ground, color);
}

bool isLargeArea(const Shape& shape)
{
    constexpr double smallest = 0.06; // of the page
    return shareOfPage(shape) >= smallest;
}

std::optional<Color> quietColor(const Color& color, QRgb former, const Color::InterpretingDelegation& theme, int louder)
{
    constexpr int quiet = 48; // between the channels
    constexpr double darker = 0.05, greyer = 0.85, darkest = -0.7;
    constexpr int mostSteps = 30;
    constexpr float enoughForLetters = 5; // which are often not quite white
    const auto toWhite = [](QRgb rgb) { return drawing::contrast(rgb | 0xFF000000, 0xFFFFFFFF); };
    const QRgb present = color.toRgb(theme);
    const bool isLoud = chromaOf(former) < quiet && chromaOf(present) > chromaOf(former) + louder + louder / 2;
    const bool boreWhite = toWhite(former) >= drawing::visibleContrast;
    if (!isColored(present) || (!isLoud && (!boreWhite || toWhite(present) >= drawing::visibleContrast)))
        return {};
    Color result = color;
    double saturation = 1, brightness = color.brightness();
    for (int step = 0; step < mostSteps; ++step) {
        const QRgb now = result.toRgb(theme);
        if (isLoud && chromaOf(now) > chromaOf(former) + louder) {
            saturation *= greyer;
            result.setTransform(drawing::ColorTransform::SaturationModulate, int(drawing::whole * saturation));
        } else if (boreWhite && toWhite(now) < enoughForLetters && brightness > darkest) {
            brightness -= darker;
            result.setBrightness(brightness);
        } else {
            break;
        }
    }
    return result;
}

// That of a slide or layout may be a shade of the theme's, which has another chroma in the next one.
static HRESULT keepGroundQuiet(SlideBase& slide, const std::optional<QRgb>& former)
{
    constexpr int hardlyLouder = 16;
    Shape* page = slide.kind() == PageKind::Master || slide.followMasterBackground() == TriTrue
                      ? nullptr
                      : slide.background().item(1);
    if (!page || !former || page->fill().kind() != FillType::Solid)
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto bearsWhite = [](QRgb rgb) {
        return drawing::contrast(rgb | 0xFF000000, 0xFFFFFFFF) >= drawing::visibleContrast;
    };
    const Color present = page->fill().color();
    const std::optional<Color> quiet = bearsWhite(*former) == bearsWhite(present.toRgb(theme))
                                           ? quietColor(present, *former, theme, hardlyLouder)
                                           : std::nullopt;
    if (!quiet)
        return S_OK;
    const OwnColors own(*page);
    const HRESULT code = page->setFill(Fill::solid(*quiet));
    return failed(code) ? code : own.note();
}

ShapeContrasts::ShapeContrasts(SlideBase& slide)
{
    Reader reader(slide);
    std::map<QRgb, int> letters;
    if (reader.page().kind() == FillType::Solid)
        m_page = reader.page().color().toRgb(reader.theme()) | 0xFF000000;
    forEachFromBack(slide, reader, [&](Shape& shape) {
        const Ground ground = reader.groundOf(shape);
        Look look;
        if (const Table* table = shape.table()) {
            m_rules.insert(shape.id(), contrastsOfRules(*table, ground, reader));
        } else if (shape.hasSmartArt() == TriTrue) {
            look.line = faintestLine(shape, reader);
        } else {
            look = reader.lookOf(shape, ground);
            if (isOpenLine(shape))
                look.hiddenPart = reader.hiddenPartOf(*shape.line().fill(), reader.groundAlong(shape));
        }
        m_looks.insert(shape.id(), look);
        if (isPlainDrawing(shape))
            m_parts.insert(shape.id(), SharedColors::partsOf(shape, ground, m_page, reader.theme()));
        for (const TextRun& run : textRunsOf(shape))
            if (run.fill.kind() == FillType::Solid)
                letters[run.fill.color().toRgb(reader.theme())] += run.length;
        if (const auto card = reader.cardOfWords(shape)) {
            if (card->second.dark > 0)
                m_darkWords.insert(shape.id(), card->first);
            Words& words = m_cards[card->first];
            words = {std::max(words.light, card->second.light), std::max(words.dark, card->second.dark)};
        }
    });
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const auto card =
                leaf->isPicture() && isShown(leaf->api()) ? reader.cardOfDrawing(leaf->api()) : std::nullopt)
            m_cards[card->first].dark = std::max(m_cards[card->first].dark, card->second.dark);
    const auto usual = std::ranges::max_element(letters, {}, &std::pair<const QRgb, int>::second);
    constexpr int fewest = 40; // else it is that of a label
    if (usual != letters.end() && usual->second >= fewest)
        for (std::vector<SharedColors::Former>& parts : m_parts) // it says nothing
            std::erase_if(parts, [&](const SharedColors::Former& one) {
                return one.part == SharedColors::Part::Words && one.color == usual->first;
            });
}

std::optional<QRgb> ShapeContrasts::cardOfDarkWords(int shapeId) const
{
    const auto card = m_darkWords.find(shapeId);
    return card == m_darkWords.end() ? std::nullopt : std::optional(*card);
}

HRESULT keepShapesVisible(SlideBase& slide, const ShapeContrasts& before)
{
    if (slide.isFree())
        return E_FAIL;
    HRESULT code = keepGroundQuiet(slide, before.page());
    Reader reader(slide);
    SharedColors shared(reader.theme(), reader.page().kind() == FillType::Solid
                                            ? std::optional(reader.page().color().toRgb(reader.theme()) | 0xFF000000)
                                            : std::nullopt);
    QHash<QRgb, QRgb> turned; // cards whose dark words have got another colour
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const auto card = before.cardOfDarkWords(leaf->api().id()))
            if (const TextRuns runs = textRunsOf(leaf->api()); !runs.empty() && !reader.areNearly(0xFF000000, runs))
                turned.insert(*card, runs.front().fill.color().toRgb(reader.theme()) | 0xFF000000);
    const auto staysTurned = [&](QRgb former, const std::optional<QRgb>& color) { // else they will be dark again
        const auto words = turned.constFind(former);
        return words != turned.constEnd() &&
               (isColored(*words) || !color || drawing::contrast(*color, *words) >= drawing::readableContrast);
    };
    const QSet<int> ofLogos = partsOfDrawnLogos(slide);
    std::vector<OwnColors> own;
    forEachFromBack(slide, reader, [&](Shape& shape) {
        const Ground ground = reader.groundOf(shape);
        if (ground.empty() || failed(code))
            return;
        const Look former = before.of(shape.id());
        if (Table* table = shape.table()) {
            code = keepRules(*table, before.rulesOf(shape.id()), ground, reader);
            return;
        }
        if (shape.hasSmartArt() == TriTrue)
            return keepLines(shape, former.line, reader);
        own.emplace_back(shape);
        ShapeContrasts::Words words = former.color ? before.wordsOn(*former.color) : ShapeContrasts::Words();
        if (former.color && staysTurned(*former.color, reader.lookOf(shape, ground).color))
            words.dark = 0;
        keepVisible(shape, former, words, ground, reader);
        keepOpenLine(shape, former, reader);
        keepMarks(shape, former, ground, reader);
        if (!former.pointer && !ofLogos.contains(shape.id()))
            shared.add(shape, before.partsOf(shape.id()), ground, words.light > 0);
    });
    shared.keep();
    for (const OwnColors& colors : own)
        if (!failed(code))
            code = colors.note();
    return code;
}

} // namespace BEAUTIFYDOCUMENT
