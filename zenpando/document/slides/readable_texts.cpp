#include "zenpando/document/slides/readable_texts.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/own_colors.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/smartart.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/text/textlayout.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <map>
#include <numeric>
#include <set>
#include <tuple>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr double twipsPerPoint = 20;
constexpr float unseen = 1.05f; // even by somebody who looks for it

// A stretch of text in one colour, with what is to be seen behind it.
struct SeenRun {
    Shape* shape;
    TextRun run;
    QString paragraph;
    int number;   // among equal paragraphs
    int position; // in the paragraph
    std::vector<QRgb> ground;
    float mark = 0; // how far its highlight stands out from the rest, as a contrast
};

// Of the worse parts of the ground: a text is lost as soon as a part of it is. Thin lines across it don't count.
float contrastOn(const std::vector<QRgb>& ground, QRgb color, double worstPart = 0.2)
{
    std::vector<float> contrasts;
    contrasts.reserve(ground.size());
    for (const QRgb below : ground)
        contrasts.push_back(drawing::contrast(drawing::blended(color, below), below));
    const auto place = contrasts.begin() + long(worstPart * double(contrasts.size()));
    std::nth_element(contrasts.begin(), place, contrasts.end());
    return *place;
}

float contrastOf(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Fill& fill = seen.run.fill;
    if (fill.kind() != FillType::Gradient)
        return contrastOn(seen.ground, fill.color().toRgb(theme));
    float least = std::numeric_limits<float>::max(); // letters are lost where their last colour is
    for (const drawing::GradientStop& stop : fill.stops())
        least = std::min(least, contrastOn(seen.ground, stop.color.toRgb(theme)));
    return least;
}

std::optional<QRgb> plainColor(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    return fill.kind() == FillType::Solid ? std::optional(fill.color().toRgb(theme)) : std::nullopt;
}

QRgb meanOf(const std::vector<QRgb>& ground)
{
    int red = 0, green = 0, blue = 0;
    for (const QRgb color : ground) {
        red += qRed(color);
        green += qGreen(color);
        blue += qBlue(color);
    }
    const int count = int(ground.size());
    return qRgb(red / count, green / count, blue / count);
}

bool isAnotherColor(QRgb one, QRgb other)
{
    constexpr int difference = 48;
    return differenceBetween(one, other) > difference;
}

// Letters may look out of their ground: most of it counts.
QRgb middleOf(std::vector<QRgb> ground)
{
    const auto middle = [&](int (*part)(QRgb)) {
        const auto place = ground.begin() + long(ground.size() / 2);
        std::ranges::nth_element(ground, place, {}, part);
        return part(*place);
    };
    return qRgb(middle(qRed), middle(qGreen), middle(qBlue));
}

// The lines around a cell are a good part of the few pixels behind its letters.
void dropRules(std::vector<QRgb>& ground)
{
    constexpr double most = 0.4;
    if (ground.empty())
        return;
    const auto isRule = [middle = middleOf(ground)](QRgb color) { return isAnotherColor(color, middle); };
    if (double(std::ranges::count_if(ground, isRule)) <= most * double(ground.size()))
        std::erase_if(ground, isRule);
}

class Reader
{
public:
    explicit Reader(SlideBase& page)
        : m_shownOn(slideWith(page))
        , m_theme(page.themeAgent().interpreter())
        , m_grounds(page, SlideGrounds::PageAlone)
    {
        for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (!isShown(shape))
                continue;
            m_grounds.add(shape);
            if (const Table* table = shape.table())
                readCells(*table);
            else if (shape.hasSmartArt() == TriTrue)
                readSmartArt(shape);
            else
                readText(shape);
        }
    }

    const std::vector<SeenRun>& runs() const { return m_runs; }
    struct SmartArtText {
        std::vector<QRgb> ground;
        std::optional<float> contrast; // of a plain colour
    };
    const std::map<Shape*, std::vector<SmartArtText>>& smartArts() const { return m_smartArts; }
    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }

private:
    void readSmartArt(Shape& art)
    {
        constexpr int samples = 200;
        recolorSmartArtTexts(art, [&](const QRectF& place, const drawing::Fill& fill) {
            SmartArtText& text = m_smartArts[&art].emplace_back(m_grounds.colorsBehind(QPolygonF(place), samples));
            if (fill.kind() == FillType::Solid && !text.ground.empty())
                text.contrast = contrastOn(text.ground, fill.color().toRgb(m_theme));
            return std::optional<Color>();
        });
    }

    void readCells(const Table& table)
    {
        for (int row = 1; row <= table.rowCount(); ++row)
            for (int column = 1; column <= table.columnCount(); ++column) {
                const CellBlock area = table.mergeArea(row, column);
                if (area.isEmpty() || area.firstRow != row - 1 || area.firstColumn != column - 1)
                    continue;
                Shape& cell = *table.cell(row, column);
                m_lowered = twipsPerPoint * loweringOf(cell, table.shownFrame(row, column));
                readText(cell);
            }
        m_lowered = 0;
    }

    // Rows are painted as high as their texts need, which may be more than the file says.
    static double loweringOf(const Shape& cell, const QRectF& shown)
    {
        const QRectF stated = cell.frame();
        const int anchor = cell.textFrame().anchor();
        return anchor == AnchorTop      ? shown.top() - stated.top()
               : anchor == AnchorMiddle ? shown.center().y() - stated.center().y()
                                        : shown.bottom() - stated.bottom();
    }

    void readText(Shape& shape)
    {
        const text::TextBody* body = shape.drawing().textBody();
        int last = -1;
        for (TextRun& run : textRunsOf(shape)) {
            const int paragraph = body->paragraphAt(run.start);
            const text::TextSpan span = body->paragraph(paragraph);
            const QString words = body->text(span.start, span.length).trimmed();
            if (paragraph != last)
                ++m_counts[words];
            last = paragraph;
            const bool hasColor = run.fill.kind() == FillType::Solid ||
                                  (run.fill.kind() == FillType::Gradient && !run.fill.stops().isEmpty());
            if (!run.isVisible || !hasColor)
                continue;
            for (const TextRun& part : splitAtLastWord(shape, *body, run))
                if (std::vector<QRgb> ground = groundOf(shape, *body, part); !ground.empty())
                    m_runs.push_back({&shape, part, words, m_counts[words] - 1, part.start - span.start,
                                      std::move(ground), contrastOfHighlight(shape, *body, part)});
        }
    }

    float contrastOfHighlight(const Shape& shape, const text::TextBody& body, TextRun run) const
    {
        if (!run.highlight)
            return 0;
        const QRgb highlight = run.highlight->toRgb(m_theme);
        run.highlight.reset();
        const std::vector<QRgb> ground = groundOf(shape, body, run);
        constexpr float pointsApart = 180; // in one channel, where it stands out as a contrast of 2 does
        const QRgb below = ground.empty() ? highlight : meanOf(ground);
        return ground.empty() ? 0
                              : std::max(drawing::contrast(highlight, below),
                                         1 + float(differenceBetween(highlight, below)) / pointsApart);
    }

    // It may look out of the card behind the others, into another ground.
    TextRuns splitAtLastWord(const Shape& shape, const text::TextBody& body, const TextRun& run) const
    {
        const int length = body.text(run.start, run.length).trimmed().lastIndexOf(QLatin1Char(' ')) + 1;
        if (length == 0 || shape.fill())
            return {run};
        TextRun first = run;
        first.length = length;
        TextRun last = run;
        last.start += length;
        last.length -= length;
        const std::vector<QRgb> ground = groundOf(shape, body, first);
        const std::vector<QRgb> groundOfLast = groundOf(shape, body, last);
        if (ground.empty() || groundOfLast.empty() || !isAnotherColor(meanOf(ground), meanOf(groundOfLast)))
            return {run};
        const auto isPlain = [](const std::vector<QRgb>& one) { return !isAnotherColor(meanOf(one), middleOf(one)); };
        if (!run.isLarge && (!isPlain(ground) || !isPlain(groundOfLast)))
            return {run};
        return {first, last};
    }

    std::vector<QRgb> groundOf(const Shape& shape, const text::TextBody& body, const TextRun& run) const
    {
        constexpr int mostSamples = 600;
        constexpr int fewestOfLine = 40;
        if (run.highlight)
            return {run.highlight->toRgb(m_theme)};
        const QTransform toPage = QTransform::fromTranslate(0, m_lowered) * shapeToPage(shape.drawing());
        const text::TextLayout& layout = body.layoutOn(&m_shownOn);
        std::vector<QRectF> lines = layout.selection(run.start, run.length);
        // Lines have air above and below the letters, where a card behind these may have ended.
        constexpr double topOfLetters = 1.05, footOfLetters = 0.2; // above the line's foot, in sizes
        const double size =
            twipsPerPoint *
            getShapeTextRange(const_cast<Shape*>(&shape)).characters(run.start, run.length).font().size();
        for (QRectF& line : lines)
            if (size > 0 && line.height() > size && !layout.isVertical()) {
                line.setTop(std::max(line.top(), line.bottom() - topOfLetters * size));
                line.setBottom(line.bottom() - footOfLetters * size);
            }
        // A text belongs to its own card, also where a few of its letters look out of it.
        const QRectF card({}, shape.drawing().frame().boundingRectangle(nullptr).size());
        const auto isOnCard = [&](const QRectF& line) { return line.intersects(card); };
        if (shape.fill() && std::ranges::any_of(lines, isOnCard)) {
            std::erase_if(lines, std::not_fn(isOnCard));
            for (QRectF& line : lines)
                line &= card;
        }
        std::vector<QRgb> ground;
        for (const QRectF& line : lines) {
            const std::vector<QRgb> part = m_grounds.colorsBehind(
                toPage.map(QPolygonF(line)), std::max(fewestOfLine, mostSamples / int(lines.size())));
            ground.insert(ground.end(), part.begin(), part.end());
        }
        if (shape.isCell())
            dropRules(ground);
        return ground;
    }

    // The sign for a page number is longer than the number, and looks out of what lies behind it.
    static SlideBase& slideWith(SlideBase& page)
    {
        const std::vector<_Slide*> slides = page.presentation().slides().all();
        const auto last = std::ranges::find_if(slides.rbegin(), slides.rend(), [&](const _Slide* slide) {
            return slide->layout() == &page || slide->master() == &page;
        });
        return last == slides.rend() ? page : **last;
    }

    SlideBase& m_shownOn;
    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
    QHash<QString, int> m_counts; // of equal paragraphs
    double m_lowered = 0;         // twips; of the cell that is read
    std::vector<SeenRun> m_runs;
    std::map<Shape*, std::vector<SmartArtText>> m_smartArts;
};

bool isFaintAccent(const Color& color, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 24;
    return color.getScheme() >= Color::Accent1 && color.getScheme() <= Color::Accent6 &&
           chromaOf(color.toRgb(theme)) >= leastChroma;
}

// In any shade, which may look blue beside a blue white.
bool isForPlainTexts(const Color& color)
{
    return color.getScheme() == Color::Text1 || color.getScheme() == Color::Background1;
}

// Pink on red: their contrast says more than the eye sees.
bool isTintOf(QRgb below, QRgb color)
{
    constexpr int sameHue = 25; // degrees
    constexpr int strong = 96;  // of 255; a brown is none
    return isColored(color) && chromaOf(below) >= strong && hueDistance(color, below) < sameHue;
}

// Large letters may be fainter where that keeps a colour, theirs or that of a card. Grey on white is only pale, and
// black or a dark colour on a strong one dull.
float neededContrast(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const QRgb own = seen.run.fill.color().toRgb(theme) | 0xFF000000;
    const auto isColoredBehindLight = [&](QRgb below) {
        return isColored(below) && drawing::relativeLuminance(below) < drawing::relativeLuminance(own) &&
               !isTintOf(below, own);
    };
    const bool keepsColor =
        seen.run.fill.kind() == FillType::Gradient ||
        (isColored(own) && !isForPlainTexts(seen.run.fill.color()) && !isColored(middleOf(seen.ground))) ||
        std::ranges::any_of(seen.ground, isColoredBehindLight);
    return seen.run.isLarge && keepsColor ? drawing::visibleContrast : drawing::readableContrast;
}

constexpr std::array brightnesses{0.0, -0.25, -0.5, 0.2, 0.4, 0.6, 0.8};

Color shadeOf(const Color& color, double brightness)
{
    Color shade = color.base();
    shade.setBrightness(brightness);
    return shade;
}

// The nearest shade of a colour that can be read keeps what the colour says; that for plain texts says nothing.
std::optional<Color> readableShade(const Color& own, const std::vector<QRgb>& ground,
                                   const drawing::SchemeColorInterpreter& theme, float needed)
{
    if (isForPlainTexts(own) || (!isColored(own.toRgb(theme)) && !isFaintAccent(own, theme)))
        return {};
    std::optional<Color> nearest;
    float least = 0;
    for (const double brightness : brightnesses) {
        const Color shade = shadeOf(own, brightness);
        const float reached = contrastOn(ground, shade.toRgb(theme));
        if (reached >= needed && (!nearest || reached < least)) {
            nearest = shade;
            least = reached;
        }
    }
    return nearest;
}

// Where no shade can be read, the better of the two that a theme has for texts and for their grounds. Where the ground
// is light here and dark there, only a colour between shows.
Color readableColor(const Color& own, const std::vector<QRgb>& ground, const drawing::SchemeColorInterpreter& theme,
                    float needed)
{
    const auto contrast = [&](const Color& color) { return contrastOn(ground, color.toRgb(theme)); };
    if (const std::optional<Color> shade = readableShade(own, ground, theme, needed))
        return *shade;
    std::vector<Color> choice{Color(Color::Text1), Color(Color::Background1)};
    const Color plain = std::ranges::max(choice, {}, contrast);
    if (contrast(plain) >= drawing::visibleContrast)
        return plain;
    for (const auto accent :
         {Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6})
        for (const double brightness : brightnesses)
            choice.push_back(shadeOf(Color(accent), brightness));
    return std::ranges::max(choice, {}, contrast);
}

Font fontOf(const SeenRun& seen)
{
    return getShapeTextRange(seen.shape).characters(seen.run.start, seen.run.length).font();
}

bool isBlurred(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const Font font = fontOf(seen);
    if (seen.run.fill.kind() != FillType::Solid || font.shadow() != TriTrue)
        return false;
    const auto shadow = font.effects().outerShadow;
    return drawing::contrast(seen.run.fill.color().toRgb(theme), shadow ? shadow->color.toRgb(theme) | 0xFF000000
                                                                        : qRgb(0, 0, 0)) < drawing::visibleContrast;
}

bool isCovered(const SeenRun& seen, const Reader& reader, const std::function<bool(const SeenRun&)>& isMeantToBeSeen)
{
    constexpr double share = 0.2;
    const QRectF own = shapeTextBounds(seen.shape);
    return std::ranges::any_of(reader.runs(), [&](const SeenRun& other) {
        const QRectF common = other.shape == seen.shape ? QRectF() : shapeTextBounds(other.shape) & own;
        return common.width() * common.height() > share * own.width() * own.height() && isMeantToBeSeen(other);
    });
}

// Its outlines and shadows count, too.
bool leavesNoTrace(const SeenRun& seen)
{
    constexpr double pixelsPerTwip = 1.0 / 40;
    const QRectF area = drawing::CalcOutRect(seen.shape->drawing());
    const QRgb ground = meanOf(seen.ground);
    QImage picture((area.size() * pixelsPerTwip).toSize().expandedTo({1, 1}), QImage::Format_RGB32);
    const ovpt::PixelAllowance allowance(picture.size());
    if (picture.isNull())
        return false;
    picture.fill(ground);
    QPainter painter(&picture);
    painter.scale(pixelsPerTwip, pixelsPerTwip);
    painter.translate(-area.topLeft());
    drawing::paintShapeText(painter, seen.shape->drawing());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (drawing::contrast(picture.pixel(x, y), ground) >= unseen)
                return false;
    return true;
}

Color colorThatHides(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const Color plain(Color::Background1);
    return contrastOn(seen.ground, plain.toRgb(theme)) < unseen ? plain : Color::fromRgb(meanOf(seen.ground));
}

void dropBlurringShadows(SlideBase& page, const TextContrasts& before)
{
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    if (std::ranges::none_of(leaves, [](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && getShapeTextRange(&leaf->api()).font().shadow() != TriFalse;
        }))
        return;
    const Reader reader(page);
    std::vector<Font> blurred;
    for (const SeenRun& seen : reader.runs())
        if (isBlurred(seen, reader.theme()) && !before.wasBlurred(seen.paragraph))
            blurred.push_back(fontOf(seen));
    for (Font& font : blurred) {
        drawing::Effects effects = font.effects();
        effects.outerShadow.reset();
        effects.innerShadow.reset();
        effects.presetShadow.reset();
        font.setEffects(effects);
    }
}

constexpr float tolerance = 0.95f;

const TextContrasts::Stretch* formerOf(const SeenRun& seen, const TextContrasts& before)
{
    return before.at(seen.paragraph, seen.number, seen.position);
}

// Words that were copied from a web page bring its white along: it goes. What was marked in black stays marked.
void keepHighlights(SlideBase& page, const TextContrasts& before)
{
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    const auto isMarked = [](const Shape& text) {
        return std::ranges::any_of(textRunsOf(text), [](const TextRun& run) { return run.highlight.has_value(); });
    };
    const auto hasHighlight = [&](const drawing::AbstractShape* leaf) {
        const Table* table = leaf->api().table();
        for (int row = 1; table && row <= table->rowCount(); ++row)
            for (int column = 1; column <= table->columnCount(); ++column)
                if (const Shape* cell = table->cell(row, column); cell && isMarked(*cell))
                    return true;
        return isMarked(leaf->api());
    };
    if (std::ranges::none_of(leaves, hasHighlight))
        return;
    const Reader reader(page);
    constexpr float clear = 2, lost = 1.5;
    Color none;
    none.setTransparency(1);
    std::vector<std::pair<Font, Color>> changed;
    for (const SeenRun& seen : reader.runs()) {
        const TextContrasts::Stretch* former = formerOf(seen, before);
        if (seen.mark == 0 || !former || former->mark == 0)
            continue;
        if (former->mark < unseen && seen.mark >= unseen)
            changed.emplace_back(fontOf(seen), none);
        else if (former->mark >= clear && seen.mark < lost)
            changed.emplace_back(
                fontOf(seen), std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, [&](auto color) {
                    return drawing::contrast(color.toRgb(reader.theme()), seen.run.highlight->toRgb(reader.theme()));
                }));
    }
    for (auto& [font, highlight] : changed)
        font.setHighlight(highlight);
}

// Nothing for words that came with a design. Without limit for those that have got another ground: nobody has chosen
// their colour for it.
float formerContrast(const SeenRun& seen, const TextContrasts& before)
{
    const TextContrasts::Stretch* former = formerOf(seen, before);
    if (!former)
        return 0;
    return isAnotherColor(former->ground, meanOf(seen.ground)) ? std::numeric_limits<float>::max() : former->contrast;
}

// For plain words that were light on a dark card, or the other way round, and would be so again in it.
std::optional<Color> colorAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                   const drawing::SchemeColorInterpreter& theme)
{
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    const auto isLighter = [](QRgb one, QRgb other) {
        return drawing::relativeLuminance(one) > drawing::relativeLuminance(other);
    };
    if (!own || !former.color || isColored(*own) || present >= drawing::readableContrast)
        return {};
    const bool wasLight = isLighter(*former.color, former.ground);
    const auto contrast = [&](const Color& color) { return contrastOn(seen.ground, color.toRgb(theme)); };
    const Color plain = std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, contrast);
    const bool isTurned = isLighter(*own, ground) != wasLight && isLighter(plain.toRgb(theme), ground) == wasLight;
    return isTurned && contrast(plain) > present ? std::optional(plain) : std::nullopt;
}

// On a photo neither light nor dark words are clear everywhere, and somebody has chosen between them for it.
std::optional<Color> colorOnSamePhoto(const SeenRun& seen, const TextContrasts::Stretch& former,
                                      const drawing::SchemeColorInterpreter& theme)
{
    constexpr double uneven = 0.1, fewLetters = 0.05;
    constexpr float muchClearer = 2, asClear = 0.8f;
    const QRgb ground = meanOf(seen.ground);
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const auto differs = [middle = middleOf(seen.ground)](QRgb color) { return isAnotherColor(color, middle); };
    if (!own || !former.color || isColored(*former.color) || isAnotherColor(former.ground, ground) ||
        double(std::ranges::count_if(seen.ground, differs)) < uneven * double(seen.ground.size()))
        return {};
    const auto isLight = [&](QRgb color) {
        return drawing::relativeLuminance(color) > drawing::relativeLuminance(ground);
    };
    const bool wasLight = isLight(*former.color);
    std::array plain{Color(Color::Text1), Color(Color::Background1)};
    if (isLight(plain[0].toRgb(theme)) != wasLight)
        std::swap(plain[0], plain[1]);
    const auto contrast = [&](const Color& color) { return contrastOn(seen.ground, color.toRgb(theme)); };
    // The other one may be clear on most of it, but not lose the first letters.
    if (contrastOn(seen.ground, plain[1].toRgb(theme), fewLetters) > muchClearer * contrast(plain[0]))
        return {};
    const Color& present = seen.run.fill.color();
    return isLight(*own) == wasLight && contrast(present) >= asClear * contrast(plain[0]) ? present : plain[0];
}

// Words in a colour stay nearly as striking as they were, or quite where they have turned light on a dark ground: there
// they look fainter than their contrast says.
std::optional<Color> strikingColor(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                   const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 16; // a slate is no black
    constexpr float share = 0.7f, most = 7;
    const auto isDark = [](QRgb ground) {
        return drawing::contrast(ground, 0xFFFFFFFF) > drawing::contrast(ground, 0xFF000000);
    };
    const bool hasTurnedDark = isDark(meanOf(seen.ground)) && !isDark(former.ground);
    const float wanted = std::min(
        former.contrast, std::clamp((hasTurnedDark ? 1 : share) * former.contrast, drawing::readableContrast, most));
    if (!former.color || chromaOf(*former.color) < leastChroma || seen.run.fill.kind() != FillType::Solid ||
        present >= tolerance * wanted)
        return {};
    const auto isLight = [ground = meanOf(seen.ground)](QRgb color) {
        return drawing::relativeLuminance(color) > drawing::relativeLuminance(ground);
    };
    // A teal that was faint on a dark page would be as faint in a darker shade.
    const Color& own = seen.run.fill.color();
    const std::optional<Color> shade = readableShade(own, seen.ground, theme, wanted);
    const bool staysFaint = wanted < drawing::visibleContrast;
    return shade && staysFaint && isLight(shade->toRgb(theme)) != isLight(own.toRgb(theme)) ? std::nullopt : shade;
}

// A grey is a shade of the colour for plain texts. Where that is a navy, its lighter shades are a bright blue, and
// paler.
std::optional<Color> greyAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former,
                                  const drawing::SchemeColorInterpreter& theme)
{
    constexpr int leastChroma = 16, slate = 30;
    constexpr double step = 0.05;
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    if (!own || !former.color || chromaOf(*former.color) >= leastChroma)
        return {};
    Color quiet = seen.run.fill.color();
    if (!isForPlainTexts(quiet) || *own == quiet.base().toRgb(theme))
        return {};
    const auto becomeQuiet = [&] {
        if (const QRgb color = quiet.toRgb(theme); isColored(color))
            quiet.setTransform(drawing::ColorTransform::SaturationModulate, drawing::whole * slate / chromaOf(color));
    };
    becomeQuiet();
    while (!isAnotherColor(former.ground, meanOf(seen.ground)) && quiet.brightness() > step &&
           contrastOn(seen.ground, quiet.toRgb(theme)) < tolerance * former.contrast) {
        quiet.setBrightness(quiet.brightness() - step);
        becomeQuiet();
    }
    return quiet == seen.run.fill.color() ? std::nullopt : std::optional(quiet);
}

// A large pale letter behind the words is as pale on its new ground: clearer ones would hide them.
std::optional<Color> paleAsBefore(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                  const Reader& reader)
{
    constexpr float pale = 2, hardlyClearer = 1.15f;
    constexpr double step = 0.04;
    const auto isOther = [&](const SeenRun& other) { return other.shape != seen.shape; };
    if (!seen.run.isLarge || former.contrast < unseen || former.contrast >= pale ||
        present < hardlyClearer * former.contrast || seen.run.fill.kind() != FillType::Solid ||
        !isCovered(seen, reader, isOther))
        return {};
    Color color = seen.run.fill.color();
    for (double clear = std::max(0.0, color.transparency()) + step; clear < 1; clear += step) {
        color.setTransparency(clear);
        if (contrastOn(seen.ground, color.toRgb(reader.theme())) <= former.contrast)
            break;
    }
    return color;
}

// Light words on a strong colour are read more easily than their contrast says, and dark ones are dull there: light
// ones stay where they can be read about as well as before, and dark ones that have become less clear give way to them.
std::optional<Color> lightOnStrongColor(const SeenRun& seen, const TextContrasts::Stretch& former, float present,
                                        const drawing::SchemeColorInterpreter& theme)
{
    constexpr float share = 0.8f, clear = 3.5f;
    const auto isLighter = [](QRgb words, QRgb ground) {
        return drawing::relativeLuminance(words) > drawing::relativeLuminance(ground);
    };
    const std::optional<QRgb> own = plainColor(seen.run.fill, theme);
    const QRgb ground = meanOf(seen.ground);
    if (!own || !former.color || !isColored(ground))
        return {};
    const Color& color = seen.run.fill.color();
    const bool wasLight = isLighter(*former.color, former.ground);
    if (isLighter(*own, ground))
        return wasLight && present >= std::max(drawing::visibleContrast, share * former.contrast) ? std::optional(color)
                                                                                                  : std::nullopt;
    if ((isColored(*own) && !isForPlainTexts(color)) || (!wasLight && present >= tolerance * former.contrast))
        return {};
    const Color light = std::ranges::max({Color(Color::Text1), Color(Color::Background1)}, {}, [&](const Color& plain) {
        return drawing::relativeLuminance(plain.toRgb(theme));
    });
    return contrastOn(seen.ground, light.toRgb(theme)) >= clear ? std::optional(light) : std::nullopt;
}

// A stray full stop in nearly the colour of its ground.
bool isUnseenMark(const SeenRun& seen, const TextContrasts::Stretch& former)
{
    constexpr float hardlySeen = 1.2f;
    const QString letters = seen.shape->drawing().textBody()->text(seen.run.start, seen.run.length);
    return former.contrast < hardlySeen && former.end - seen.position <= seen.run.length &&
           std::ranges::none_of(letters, [](QChar letter) { return letter.isLetterOrNumber(); });
}

// The colour that a text takes to be read; none where it can stay.
std::optional<Color> neededColor(const SeenRun& seen, const TextContrasts& before, const Reader& reader)
{
    constexpr float worthIt = 1.1f;
    const auto wasSeen = [&](const SeenRun& other) { return !before.wasBuried(other.paragraph); };
    const TextContrasts::Stretch* stretch = formerOf(seen, before);
    if ((stretch && isUnseenMark(seen, *stretch)) || before.wasBuriedIn(seen.shape->id(), seen.paragraph) ||
        (before.wasBuried(seen.paragraph) && isCovered(seen, reader, wasSeen)))
        return contrastOf(seen, reader.theme()) < unseen ? std::nullopt
                                                         : std::optional(colorThatHides(seen, reader.theme()));
    const float needed = neededContrast(seen, reader.theme());
    const float former = before.isNull() ? needed : formerContrast(seen, before);
    const float present = contrastOf(seen, reader.theme());
    if (const auto color = stretch ? paleAsBefore(seen, *stretch, present, reader) : std::nullopt)
        return color;
    if (const auto color = stretch ? colorOnSamePhoto(seen, *stretch, reader.theme()) : std::nullopt)
        return *color == seen.run.fill.color() ? std::nullopt : color;
    if (const auto color = stretch ? colorAsBefore(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    if (const auto color = stretch ? strikingColor(seen, *stretch, present, reader.theme()) : std::nullopt)
        return color;
    const std::optional<Color> light =
        stretch ? lightOnStrongColor(seen, *stretch, present, reader.theme()) : std::nullopt;
    if (light && *light != seen.run.fill.color())
        return light;
    // What large letters need is little already: only noise beside their former contrast is let pass.
    const float enough = seen.run.isLarge ? needed : tolerance * needed;
    if (light || present >= std::min(tolerance * former, enough))
        return stretch ? greyAsBefore(seen, *stretch, reader.theme()) : std::nullopt;
    const drawing::Fill& fill = seen.run.fill;
    const Color own = fill.kind() == FillType::Gradient ? fill.stops().first().color : fill.color();
    const Color color = readableColor(own, seen.ground, reader.theme(), needed);
    return contrastOn(seen.ground, color.toRgb(reader.theme())) >= worthIt * present ? std::optional(color)
                                                                                     : std::nullopt;
}

struct Ink {
    const SeenRun* seen;
    Color color;
    bool isNew;
};

struct Choice {
    Color color;
    int letters = 0;
    bool isNew = true;
};

// Coloured texts may share another shade that is read on all their grounds. Plain colours come last.
void addShades(std::vector<Choice>& choices, const std::vector<Ink*>& texts,
               const drawing::SchemeColorInterpreter& theme)
{
    std::vector<QRgb> ground;
    for (const Ink* ink : texts)
        ground.insert(ground.end(), ink->seen->ground.begin(), ink->seen->ground.end());
    for (size_t number = 0, count = choices.size(); number < count; ++number)
        if (const auto shade = readableShade(choices[number].color, ground, theme, drawing::readableContrast))
            choices.push_back({*shade});
    std::ranges::stable_partition(choices, [](const Choice& one) { return !isForPlainTexts(one.color); });
}

// One that needn't change, else the one that most letters have: as long as all of them can be read in it as well as
// before, up to a share, or as well as it takes.
std::optional<Choice> commonColor(const std::vector<Ink*>& texts, const TextContrasts& before,
                                  const drawing::SchemeColorInterpreter& theme, float share,
                                  float neededByLarge = drawing::visibleContrast)
{
    std::vector<Choice> choices;
    std::set<int> accents;
    for (const Ink* ink : texts) {
        auto known = std::ranges::find_if(
            choices, [&](const Choice& one) { return one.color.toRgb(theme) == ink->color.toRgb(theme); });
        if (known == choices.end())
            known = choices.insert(choices.end(), {ink->color});
        known->letters += ink->seen->run.length;
        known->isNew &= ink->isNew;
        if (const int scheme = ink->color.getScheme();
            !ink->isNew && scheme >= Color::Accent1 && scheme <= Color::Accent6)
            accents.insert(scheme);
    }
    if (choices.size() < 2 || accents.size() > 1) // a diagram gives each of its sections an accent
        return {};
    std::ranges::stable_sort(choices, [](const Choice& one, const Choice& other) {
        return std::pair(one.isNew, -one.letters) < std::pair(other.isNew, -other.letters);
    });
    if (isColored(*formerOf(*texts.front()->seen, before)->color))
        addShades(choices, texts, theme);
    for (const auto plain : {Color::Text1, Color::Background1})
        choices.push_back({Color(plain)});
    for (const Choice& one : choices)
        if (std::ranges::all_of(texts, [&](const Ink* ink) {
                const float needed = ink->seen->run.isLarge ? neededByLarge : drawing::readableContrast;
                return contrastOn(ink->seen->ground, one.color.toRgb(theme)) >=
                       share * std::min(needed, formerOf(*ink->seen, before)->contrast);
            }))
            return one;
    return {};
}

// Labels on equal cards, and the words of a sentence, that had one colour have one again. Placeholders follow their
// layout. On several grounds, as on a photo, no colour is given up for that, unless all are of one text and stand
// where they stood.
enum class Grounds { Each, Together };
void shareColors(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme,
                 Grounds grounds)
{
    struct Group {
        int placeholder;
        bool isLarge;
        QRgb former;
        QRgb ground;
        std::vector<Ink*> texts;
    };
    std::vector<Group> groups;
    for (Ink& ink : inks) {
        const Shape& shape = *ink.seen->shape;
        const bool isLeftOut = shape.isCell() && grounds == Grounds::Each; // each row may have its own
        const TextContrasts::Stretch* former = isLeftOut ? nullptr : formerOf(*ink.seen, before);
        if (!former || !former->color || former->shape != shape.id() || former->contrast < unseen)
            continue;
        const int placeholder = shape.isPlaceholder() ? shape.id() : 0;
        const QRgb ground = middleOf(ink.seen->ground);
        auto group = std::ranges::find_if(groups, [&](const Group& one) {
            return one.placeholder == placeholder && one.isLarge == ink.seen->run.isLarge &&
                   one.former == *former->color &&
                   (grounds == Grounds::Together || !isAnotherColor(one.ground, ground));
        });
        if (group == groups.end())
            group = groups.insert(groups.end(), {placeholder, ink.seen->run.isLarge, *former->color, ground, {}});
        group->texts.push_back(&ink);
    }
    constexpr float leastShare = 0.8f; // of the former contrast: a theme's white may be less clear
    for (const Group& group : groups) {
        const bool areOneText =
            grounds == Grounds::Together && std::ranges::all_of(group.texts, [&](const Ink* ink) {
                return ink->seen->shape == group.texts.front()->seen->shape &&
                       !isAnotherColor(formerOf(*ink->seen, before)->ground, meanOf(ink->seen->ground));
            });
        // What is just seen on white and on navy is dim on both.
        const std::optional<Choice> common =
            grounds == Grounds::Each || areOneText
                ? commonColor(group.texts, before, theme, areOneText ? leastShare : tolerance)
                : commonColor(group.texts, before, theme, tolerance, drawing::readableContrast);
        if (grounds == Grounds::Together && !areOneText &&
            (!isColored(group.former) || !common || isForPlainTexts(common->color)))
            continue;
        // What can stay follows only within its sentence, or as one of a drawing's labels.
        constexpr int longestLabel = 24;
        const bool areLabels = group.placeholder == 0 && std::ranges::all_of(group.texts, [](const Ink* ink) {
                                   return ink->seen->paragraph.size() <= longestLabel;
                               });
        std::set<const Shape*> changed;
        for (const Ink* ink : group.texts)
            if (ink->isNew || areLabels || (common && !common->isNew))
                changed.insert(ink->seen->shape);
        for (Ink* ink : group.texts)
            if (common && changed.contains(ink->seen->shape)) {
                ink->isNew |= ink->color != common->color;
                ink->color = common->color;
            }
    }
}

// A white heading above black lines, which had been white as well, would look like two texts in one.
void shareColorsInTexts(std::vector<Ink>& inks, const TextContrasts& before,
                        const drawing::SchemeColorInterpreter& theme)
{
    std::map<std::pair<const Shape*, QRgb>, std::vector<Ink*>> texts; // with the former colour
    for (Ink& ink : inks)
        if (const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
            former && former->color && former->contrast >= unseen && !isColored(*former->color))
            texts[{ink.seen->shape, *former->color}].push_back(&ink);
    for (const auto& [text, inksOfText] : texts)
        if (const std::optional<Choice> common = commonColor(inksOfText, before, theme, tolerance))
            for (Ink* ink : inksOfText) {
                ink->isNew |= ink->color != common->color;
                ink->color = common->color;
            }
}

// What sets a word apart from plain ones in the theme's colours, and can be read as they can: light or dark like them.
std::optional<Color> emphasisFor(
    const SeenRun& seen, QRgb plain, QRgb former, const drawing::SchemeColorInterpreter& theme,
    const std::function<bool(QRgb)>& isFree = [](QRgb) { return true; })
{
    constexpr int clearlyApart = 64;
    const QRgb middle = middleOf(seen.ground);
    const float ground = drawing::relativeLuminance(middle);
    const auto neededIn = [&](QRgb color) {
        return seen.run.isLarge && !isTintOf(middle, color) ? drawing::visibleContrast : drawing::readableContrast;
    };
    for (const Color& accent : accentsLike(former, theme))
        for (const double brightness : brightnesses) {
            const Color shade = shadeOf(accent, brightness);
            const QRgb color = shade.toRgb(theme);
            if (differenceBetween(color, plain) > clearlyApart && isFree(color) &&
                contrastOn(seen.ground, color) >= neededIn(color) &&
                (drawing::relativeLuminance(color) > ground) == (drawing::relativeLuminance(plain) > ground))
                return shade;
        }
    return {};
}

// Words that a change of colours has turned to a hue of no theme take the accent most like their former colour, each
// colour its own.
void keepHues(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    std::map<QRgb, Color> chosen; // by their former colours
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (ink.color.transform(drawing::ColorTransform::HueOffset) == 0 || !former || !former->color ||
            !isColored(*former->color))
            continue;
        const auto isFree = [&](QRgb color) {
            return std::ranges::none_of(chosen, [&](const auto& other) {
                return other.first != *former->color && !isAnotherColor(other.second.toRgb(theme), color);
            });
        };
        const QRgb plain = Color(Color::Text1).toRgb(theme);
        auto known = chosen.find(*former->color);
        if (known == chosen.end())
            if (const auto color = emphasisFor(*ink.seen, plain, *former->color, theme, isFree))
                known = chosen.emplace(*former->color, *color).first;
        if (known == chosen.end() ||
            contrastOn(ink.seen->ground, known->second.toRgb(theme)) < drawing::visibleContrast)
            continue;
        ink.isNew = true;
        ink.color = known->second;
    }
}

// Blue and red words that would both be red: those that have lost their hue take one that is clearly another, or the
// colour for plain texts where they are most. A title is told from them by its place, and goes with the others of its
// deck.
void keepApart(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    constexpr int otherHue = 60, sameHue = 30, anotherHue = 40; // degrees
    struct Kind {
        QRgb now;
        int letters = 0;
        std::vector<Ink*> inks;
    };
    std::map<QRgb, Kind> kinds; // by their former colours
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (!former || former->isTitle || !former->color || !isColored(*former->color) || ink.seen->run.showsLinkColor)
            continue;
        Kind& kind = kinds[*former->color];
        kind.letters += ink.seen->run.length;
        kind.inks.push_back(&ink);
        kind.now = kind.inks.front()->color.toRgb(theme);
    }
    const auto haveJoined = [&](const auto& one, const auto& other) {
        return hueDistance(one.first, other.first) > otherHue && isColored(one.second.now) &&
               isColored(other.second.now) && hueDistance(one.second.now, other.second.now) < sameHue;
    };
    const auto isFree = [&](const Color& color, const auto& moving) {
        const QRgb rgb = color.toRgb(theme);
        return std::ranges::all_of(moving.second.inks,
                                   [&](const Ink* ink) {
                                       return contrastOn(ink->seen->ground, rgb) >= neededContrast(*ink->seen, theme);
                                   }) &&
               std::ranges::all_of(kinds, [&](const auto& kind) {
                   return kind.first == moving.first || !isColored(kind.second.now) ||
                          hueDistance(kind.second.now, rgb) >= anotherHue;
               });
    };
    for (auto one = kinds.begin(); one != kinds.end(); ++one)
        for (auto other = std::next(one); other != kinds.end(); ++other) {
            if (!haveJoined(*one, *other))
                continue;
            const auto lost = [](const auto& kind) { return hueDistance(kind.first, kind.second.now); };
            auto& moving = lost(*one) > lost(*other) ? *one : *other;
            const auto& staying = &moving == &*one ? *other : *one;
            std::vector<Color> choice;
            for (const double brightness : {0.0, -0.25, 0.4})
                for (const Color& accent : accentsLike(moving.first, theme))
                    choice.push_back(shadeOf(accent, brightness));
            if (moving.second.letters > staying.second.letters)
                choice.emplace_back(Color::Text1);
            const auto free = std::ranges::find_if(choice, [&](const Color& color) { return isFree(color, moving); });
            if (free == choice.end())
                continue;
            moving.second.now = free->toRgb(theme);
            for (Ink* ink : moving.second.inks) {
                ink->isNew = true;
                ink->color = *free;
            }
        }
}

// Red and green words beside each other say no and yes in every theme.
void keepSignals(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    const auto says = [&](const Color& color, Signal signal) {
        const QColor shown(color.toRgb(theme));
        return isColored(shown.rgb()) && signalOf(QColor::fromHsl(shown.hslHue(), 255, 127).rgb()) == signal;
    };
    const auto formerSignal = [&](const Ink& ink) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        return former && former->color ? signalOfWords(*former->color) : Signal::None;
    };
    for (const Signal needed : {Signal::Red, Signal::Green})
        if (std::ranges::none_of(inks, [&](const Ink& ink) { return formerSignal(ink) == needed; }))
            return;
    for (Ink& ink : inks) {
        const Signal signal = formerSignal(ink);
        if (signal == Signal::None || says(ink.color, signal))
            continue;
        const float needed = ink.seen->run.isLarge ? drawing::visibleContrast : drawing::readableContrast;
        const Color own = Color::fromRgb(*formerOf(*ink.seen, before)->color);
        if (const std::optional<Color> color = readableShade(own, ink.seen->ground, theme, needed)) {
            ink.isNew = true;
            ink.color = *color;
        }
    }
}

// Headings on equal cards share it, also the one that has more letters than the words below it.
using Emphasis = std::map<std::pair<QRgb, QRgb>, Color>; // by the former colour and the one that stood out no more
void shareEmphasis(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme,
                   const Emphasis& given)
{
    for (Ink& ink : inks) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        if (!former || !former->color || ink.seen->shape->isPlaceholder() || ink.seen->shape->isCell())
            continue;
        const auto shared = given.find({*former->color, ink.color.toRgb(theme)});
        if (shared != given.end() &&
            contrastOn(ink.seen->ground, shared->second.toRgb(theme)) >= neededContrast(*ink.seen, theme)) {
            ink.isNew = true;
            ink.color = shared->second;
        }
    }
}

// A word in bright red among plain ones hardly stands out in a dull brown, where a brighter shade can be read as well.
std::optional<Color> brightAsBefore(const Ink& ink, QRgb former, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double dull = 0.4, brighter = 1.2;
    const int present = chromaOf(ink.color.toRgb(theme));
    if (present >= dull * chromaOf(former))
        return {};
    const std::optional<Color> shade =
        readableShade(ink.color, ink.seen->ground, theme, neededContrast(*ink.seen, theme));
    return shade && chromaOf(shade->toRgb(theme)) > brighter * present ? shade : std::nullopt;
}

// Words that were picked out by a colour among others go on standing out from them.
void keepEmphasis(std::vector<Ink>& inks, const TextContrasts& before, const drawing::SchemeColorInterpreter& theme)
{
    const auto formerColor = [&](const Ink& ink) {
        const TextContrasts::Stretch* former = formerOf(*ink.seen, before);
        return former ? former->color : std::nullopt;
    };
    Emphasis given;
    for (auto first = inks.begin(); first != inks.end();) {
        const auto last =
            std::find_if(first, inks.end(), [&](const Ink& one) { return one.seen->shape != first->seen->shape; });
        std::map<std::pair<QRgb, QRgb>, int> letters; // in each former colour with the present one
        std::map<QRgb, int> lettersOfFormer;
        for (auto ink = first; ink != last; ++ink)
            if (const auto color = formerColor(*ink)) {
                letters[{*color, ink->color.toRgb(theme)}] += ink->seen->run.length;
                lettersOfFormer[*color] += ink->seen->run.length;
            }
        const auto plain = std::ranges::max_element(letters, {}, [&](const auto& one) {
            return std::tuple(lettersOfFormer[one.first.first], !isColored(one.first.first), one.second);
        });
        const std::optional<QRgb> around = plain == letters.end() ? std::nullopt : std::optional(plain->first.first);
        const QRgb now = around ? plain->first.second : 0;
        for (auto ink = first; around && ink != last; ++ink) {
            const std::optional<QRgb> former = formerColor(*ink);
            if (!former || !isColored(*former) || !isAnotherColor(*former, *around) || ink->seen->run.showsLinkColor)
                continue;
            const bool standsOut = isAnotherColor(ink->color.toRgb(theme), now);
            const std::optional<Color> color =
                standsOut ? brightAsBefore(*ink, *former, theme) : emphasisFor(*ink->seen, now, *former, theme);
            if (!color)
                continue;
            if (!standsOut && !ink->seen->shape->isPlaceholder() && !ink->seen->shape->isCell())
                given.emplace(std::pair(*former, ink->color.toRgb(theme)), *color);
            ink->isNew = true;
            ink->color = *color;
        }
        first = last;
    }
    shareEmphasis(inks, before, theme, given);
}

void keepSmartArtReadable(Shape& art, const std::vector<Reader::SmartArtText>& texts, std::vector<float> former,
                          const drawing::SchemeColorInterpreter& theme)
{
    if (former.size() != texts.size())
        former.assign(texts.size(), std::numeric_limits<float>::max());
    // What many words need that were clear. White ones on strong colours are read more easily than their contrast says.
    const auto isFaint = [&](size_t place, float needed) {
        const std::optional<float> now = texts[place].contrast;
        return now && *now < std::min(tolerance * former[place], needed);
    };
    const Color white(Color::Light1);
    bool areWhite = false, bearWhite = true;
    for (size_t place = 0; place < texts.size(); ++place) {
        areWhite |= isFaint(place, drawing::readableContrast);
        bearWhite &=
            texts[place].contrast && contrastOn(texts[place].ground, white.toRgb(theme)) >= drawing::visibleContrast;
    }
    size_t number = 0;
    recolorSmartArtTexts(art, [&](const QRectF&, const drawing::Fill&) -> std::optional<Color> {
        const size_t place = number++;
        if (areWhite && bearWhite)
            return white;
        if (!isFaint(place, drawing::visibleContrast))
            return {};
        return std::ranges::max({Color(Color::Dark1), Color(Color::Light1)}, {}, [&](const Color& color) {
            return contrastOn(texts[place].ground, color.toRgb(theme));
        });
    });
}

// Where one colour has taken the place of two.
std::vector<SeenRun> splitAtFormerColors(SeenRun seen, const TextContrasts& before)
{
    std::vector<SeenRun> parts;
    for (;;) {
        const TextContrasts::Stretch* former = formerOf(seen, before);
        const int length = former ? former->end - seen.position : 0;
        if (length <= 0 || length >= seen.run.length) {
            parts.push_back(std::move(seen));
            return parts;
        }
        SeenRun& part = parts.emplace_back(seen);
        part.run.length = length;
        seen.run.start += length;
        seen.run.length -= length;
        seen.position += length;
    }
}

HRESULT keepReadable(SlideBase& page, const TextContrasts& before, const std::function<bool(const Shape&)>& isMeant)
{
    if (page.isFree())
        return E_FAIL;
    const Reader reader(page);
    std::vector<SeenRun> parts;
    for (const SeenRun& seen : reader.runs())
        if (isMeant(*seen.shape))
            std::ranges::move(splitAtFormerColors(seen, before), std::back_inserter(parts));
    std::vector<Ink> inks;
    for (const SeenRun& seen : parts) {
        const std::optional<Color> color = neededColor(seen, before, reader);
        if (color || plainColor(seen.run.fill, reader.theme()))
            inks.push_back({&seen, color.value_or(seen.run.fill.color()), color.has_value()});
    }
    shareColors(inks, before, reader.theme(), Grounds::Each);
    shareColors(inks, before, reader.theme(), Grounds::Together);
    shareColorsInTexts(inks, before, reader.theme());
    keepHues(inks, before, reader.theme());
    keepApart(inks, before, reader.theme());
    keepSignals(inks, before, reader.theme());
    keepEmphasis(inks, before, reader.theme());
    std::vector<std::pair<Shape*, TextRuns>> changed;
    for (const Ink& ink : inks) {
        if (!ink.isNew)
            continue;
        if (changed.empty() || changed.back().first != ink.seen->shape)
            changed.push_back({ink.seen->shape, {}});
        changed.back().second.emplace_back(ink.seen->run).fill = drawing::Fill::solid(ink.color);
    }
    for (const auto& [shape, runs] : changed) {
        const OwnColors own(*shape);
        setTextFills(*shape, runs);
        if (const HRESULT code = before.isNull() ? S_OK : own.note(); failed(code))
            return code;
    }
    for (const auto& [art, texts] : reader.smartArts())
        if (isMeant(*art))
            keepSmartArtReadable(*art, texts, before.ofSmartArt(art->id()), reader.theme());
    return S_OK;
}

} // namespace

TextContrasts::TextContrasts(SlideBase& page)
{
    const Reader reader(page);
    std::vector<float> contrasts;
    for (const SeenRun& seen : reader.runs())
        contrasts.push_back(contrastOf(seen, reader.theme()));
    const auto contrastOfRun = [&](const SeenRun& seen) { return contrasts[size_t(&seen - reader.runs().data())]; };
    const auto isSeen = [&](const SeenRun& seen) { return contrastOfRun(seen) >= drawing::visibleContrast; };
    int moreSeen = 0; // letters; else the slide may have a ground that can't be painted here
    for (const SeenRun& seen : reader.runs())
        moreSeen += isSeen(seen) ? seen.run.length : -seen.run.length;
    const auto isPainted = [&](const SeenRun& seen) {
        return moreSeen > 0 || meanOf(seen.ground) != QColor(Qt::white).rgb();
    };
    for (const auto& [art, texts] : reader.smartArts())
        for (const Reader::SmartArtText& text : texts)
            m_smartArts[art->id()].push_back(text.contrast.value_or(0));
    const auto isForgotten = [&](const SeenRun& seen) {
        const Shape& shape = *seen.shape;
        return isCovered(seen, reader, isSeen) ||
               (isPainted(seen) && leavesNoTrace(seen) &&
                (!shape.isPlaceholder() || placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind()))));
    };
    const ShapeRange shapes = page.shapes().range();
    const auto titles = std::ranges::count_if(shapes, [](const Shape* shape) { return shape->isTitle(); });
    for (const SeenRun& seen : reader.runs()) {
        std::vector<std::vector<Stretch>>& equal = m_paragraphs[seen.paragraph];
        equal.resize(std::max(equal.size(), size_t(seen.number) + 1));
        equal[size_t(seen.number)].push_back({seen.position + seen.run.length, contrastOfRun(seen), meanOf(seen.ground),
                                              plainColor(seen.run.fill, reader.theme()), seen.shape->id(), seen.mark,
                                              titles == 1 && seen.shape->isTitle()});
        if (isBlurred(seen, reader.theme()))
            m_blurred.insert(seen.paragraph);
        if (contrastOfRun(seen) < unseen && !seen.shape->isCell() && isForgotten(seen))
            m_buried[seen.paragraph].insert(seen.shape->id());
    }
}

const TextContrasts::Stretch* TextContrasts::at(const QString& paragraph, int number, int position) const
{
    const auto equal = m_paragraphs.find(paragraph);
    if (equal == m_paragraphs.end())
        return inJoined(paragraph, position);
    const std::vector<Stretch>& stretches = (*equal)[std::min(size_t(number), equal->size() - 1)];
    if (stretches.empty())
        return nullptr;
    const auto found = std::ranges::find_if(stretches, [&](const Stretch& one) { return position < one.end; });
    return found != stretches.end() ? &*found : &stretches.back();
}

// A change may have made one paragraph of two texts that stood side by side.
const TextContrasts::Stretch* TextContrasts::inJoined(const QString& paragraph, int position) const
{
    constexpr int shortest = 4;
    QString longest;
    int place = 0; // in it
    for (auto part = m_paragraphs.begin(); part != m_paragraphs.end(); ++part) {
        const QString& words = part.key();
        const int start = words.size() < shortest ? -1 : paragraph.indexOf(words);
        if (start >= 0 && start <= position && position < start + words.size() &&
            std::pair(-words.size(), words) < std::pair(-longest.size(), longest)) {
            longest = words;
            place = position - start;
        }
    }
    return longest.isEmpty() ? nullptr : at(longest, 0, place);
}

bool TextContrasts::wasBlurred(const QString& paragraph) const
{
    return m_blurred.contains(paragraph);
}

bool TextContrasts::wasBuried(const QString& paragraph) const
{
    return m_buried.contains(paragraph) && m_paragraphs[paragraph].size() == 1; // else it may be the other one
}

bool TextContrasts::wasBuriedIn(int shape, const QString& paragraph) const
{
    return m_buried.value(paragraph).contains(shape);
}

HRESULT keepTextsReadable(SlideBase& page, const TextContrasts& before)
{
    if (!page.isFree() && !before.isNull())
        keepHighlights(page, before);
    const HRESULT code = keepReadable(
        page, before, [&](const Shape& shape) { return page.kind() == PageKind::Slide || !shape.isPlaceholder(); });
    if (succeeded(code) && !before.isNull())
        dropBlurringShadows(page, before);
    return code;
}

HRESULT keepMarkVisible(Shape& mark, const QColor& ground, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Fill fill = mark.fill();
    if (fill.kind() != FillType::Solid ||
        contrastOn({ground.rgb()}, fill.color().toRgb(theme)) >= tolerance * drawing::visibleContrast)
        return S_FALSE;
    return mark.setFill(
        drawing::Fill::solid(readableColor(fill.color(), {ground.rgb()}, theme, drawing::visibleContrast)));
}

HRESULT keepNewTextsReadable(_Slide& slide, const ShapeRange& added)
{
    const DrawingShapes shapes = collectRangeShapes(added, Collect::Leaves);
    return keepReadable(slide, {}, [&](const Shape& shape) {
        return std::ranges::any_of(shapes, [&](const auto* one) { return &one->api() == &shape; });
    });
}

} // namespace BEAUTIFYDOCUMENT
