#include "zenpando/document/slides/readable_texts.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/text/textlayout.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <numeric>

using drawing::Color;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr double twipsPerPoint = 20;

// A stretch of text in one colour, with what is to be seen behind it.
struct SeenRun {
    Shape* shape;
    TextRun run;
    QString paragraph;
    int number;   // among equal paragraphs
    int position; // in the paragraph
    std::vector<QRgb> ground;
};

// Of the worse parts of the ground: a text is lost as soon as a part of it is. Thin lines across it don't count.
float contrastOn(const std::vector<QRgb>& ground, QRgb color)
{
    constexpr double worstPart = 0.2;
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
    const QVector<drawing::GradientStop> stops = fill.stops();
    return std::accumulate(stops.begin(), stops.end(), 0.f,
                           [&](float sum, const drawing::GradientStop& stop) {
                               return sum + contrastOn(seen.ground, stop.color.toRgb(theme));
                           }) /
           float(stops.size());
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
    return std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                     std::abs(qBlue(one) - qBlue(other))}) > difference;
}

class Reader
{
public:
    explicit Reader(_Slide& slide)
        : m_slide(slide)
        , m_theme(slide.themeAgent().interpreter())
        , m_grounds(slide, SlideGrounds::PageAlone)
    {
        for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            if (!isShown(shape))
                continue;
            m_grounds.add(shape);
            if (const Table* table = shape.table())
                readCells(*table);
            else
                readText(shape);
        }
    }

    const std::vector<SeenRun>& runs() const { return m_runs; }
    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }

private:
    void readCells(const Table& table)
    {
        for (int row = 1; row <= table.rowCount(); ++row)
            for (int column = 1; column <= table.columnCount(); ++column) {
                const CellBlock area = table.mergeArea(row, column);
                if (!area.isEmpty() && area.firstRow == row - 1 && area.firstColumn == column - 1)
                    readText(*table.cell(row, column));
            }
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
                    m_runs.push_back(
                        {&shape, part, words, m_counts[words] - 1, part.start - span.start, std::move(ground)});
        }
    }

    // That of a heading may look out of the card behind the others, into another ground.
    TextRuns splitAtLastWord(const Shape& shape, const text::TextBody& body, const TextRun& run) const
    {
        const int length = body.text(run.start, run.length).trimmed().lastIndexOf(QLatin1Char(' ')) + 1;
        if (!run.isLarge || length == 0 || shape.fill())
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
        return {first, last};
    }

    std::vector<QRgb> groundOf(const Shape& shape, const text::TextBody& body, const TextRun& run) const
    {
        constexpr int mostSamples = 600;
        constexpr int fewestOfLine = 40;
        if (run.highlight)
            return {run.highlight->toRgb(m_theme)};
        QTransform toPage;
        const QRectF frame = shape.drawing().frame().boundingRectangle(&toPage);
        toPage = QTransform::fromTranslate(frame.left(), frame.top()) * toPage *
                 QTransform::fromScale(1 / twipsPerPoint, 1 / twipsPerPoint);
        const text::TextLayout& layout = body.layoutOn(&m_slide);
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
        const QRectF card({}, frame.size());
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
        return ground;
    }

    _Slide& m_slide;
    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
    QHash<QString, int> m_counts; // of equal paragraphs
    std::vector<SeenRun> m_runs;
};

bool isColored(QRgb rgb)
{
    constexpr int leastChroma = 40;
    const auto [least, most] = std::minmax({qRed(rgb), qGreen(rgb), qBlue(rgb)});
    return most - least >= leastChroma;
}

// Large letters may be fainter where that keeps a colour, theirs or that of a card. Grey on white is only pale.
float neededContrast(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme)
{
    const bool keepsColor = seen.run.fill.kind() == FillType::Gradient ||
                            isColored(seen.run.fill.color().toRgb(theme)) ||
                            std::ranges::any_of(seen.ground, isColored);
    return seen.run.isLarge && keepsColor ? drawing::visibleContrast : drawing::readableContrast;
}

constexpr std::array brightnesses{0.0, -0.25, -0.5, 0.4, 0.6, 0.8};

Color shadeOf(const Color& color, double brightness)
{
    Color shade = color.base();
    shade.setBrightness(brightness);
    return shade;
}

// The nearest shade of a colour that can be read keeps what the colour says; that for plain texts says nothing. Else
// the better of the two that a theme has for texts and for their grounds. Where the ground is light here and dark
// there, only a colour between shows.
Color readableColor(const SeenRun& seen, const drawing::SchemeColorInterpreter& theme, float needed)
{
    const drawing::Fill& fill = seen.run.fill;
    const Color own = fill.kind() == FillType::Gradient ? fill.stops().first().color : fill.color();
    const auto contrast = [&](const Color& color) { return contrastOn(seen.ground, color.toRgb(theme)); };
    const bool isPlain = own == Color(Color::Text1) || own == Color(Color::Background1);
    if (!isPlain && isColored(own.toRgb(theme))) {
        std::optional<Color> nearest;
        float least = 0;
        for (const double brightness : brightnesses) {
            const Color shade = shadeOf(own, brightness);
            const float reached = contrast(shade);
            if (reached >= needed && (!nearest || reached < least)) {
                nearest = shade;
                least = reached;
            }
        }
        if (nearest)
            return *nearest;
    }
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
    return seen.run.fill.kind() == FillType::Solid && fontOf(seen).shadow() == TriTrue &&
           drawing::contrast(seen.run.fill.color().toRgb(theme), qRgb(0, 0, 0)) < drawing::visibleContrast;
}

void dropBlurringShadows(_Slide& slide, const TextContrasts& before)
{
    const DrawingShapes leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    if (std::ranges::none_of(leaves, [](const drawing::AbstractShape* leaf) {
            return leaf->hasText() && getShapeTextRange(&leaf->api()).font().shadow() != TriFalse;
        }))
        return;
    const Reader reader(slide);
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

HRESULT keepReadable(_Slide& slide, const TextContrasts& before, const std::function<bool(const Shape&)>& isMeant)
{
    constexpr float tolerance = 0.95f;
    constexpr float worthIt = 1.1f;
    if (slide.isFree())
        return E_FAIL;
    const Reader reader(slide);
    std::vector<std::pair<const SeenRun*, Color>> found;
    for (const SeenRun& seen : reader.runs()) {
        if (!isMeant(*seen.shape))
            continue;
        const float needed = neededContrast(seen, reader.theme());
        const float former =
            before.isNull() ? needed : before.at(seen.paragraph, seen.number, seen.position, meanOf(seen.ground));
        const float present = contrastOf(seen, reader.theme());
        // What large letters need is little already: only noise beside their former contrast is let pass.
        const float enough = seen.run.isLarge ? needed : tolerance * needed;
        if (present >= std::min(tolerance * former, enough))
            continue;
        const Color color = readableColor(seen, reader.theme(), needed);
        if (contrastOn(seen.ground, color.toRgb(reader.theme())) < worthIt * present)
            continue;
        found.emplace_back(&seen, color);
    }
    // Words in one colour on like grounds take another one together.
    std::vector<std::pair<Shape*, TextRuns>> changed;
    for (const SeenRun& seen : reader.runs()) {
        const auto isSame = [&](const auto& one) { return one.first == &seen; };
        const auto isAlike = [&](const auto& one) {
            return one.first->run.fill == seen.run.fill &&
                   !isAnotherColor(meanOf(one.first->ground), meanOf(seen.ground)) &&
                   contrastOn(seen.ground, one.second.toRgb(reader.theme())) >= contrastOf(seen, reader.theme());
        };
        auto color = std::ranges::find_if(found, isSame);
        if (color == found.end() && isMeant(*seen.shape))
            color = std::ranges::find_if(found, isAlike);
        if (color == found.end())
            continue;
        if (changed.empty() || changed.back().first != seen.shape)
            changed.push_back({seen.shape, {}});
        changed.back().second.emplace_back(seen.run).fill = drawing::Fill::solid(color->second);
    }
    for (const auto& [shape, runs] : changed)
        setTextFills(*shape, runs);
    return S_OK;
}

} // namespace

TextContrasts::TextContrasts(_Slide& slide)
{
    const Reader reader(slide);
    for (const SeenRun& seen : reader.runs()) {
        std::vector<std::vector<Stretch>>& equal = m_paragraphs[seen.paragraph];
        equal.resize(std::max(equal.size(), size_t(seen.number) + 1));
        equal[size_t(seen.number)].push_back(
            {seen.position + seen.run.length, contrastOf(seen, reader.theme()), meanOf(seen.ground)});
        if (isBlurred(seen, reader.theme()))
            m_blurred.insert(seen.paragraph);
    }
}

float TextContrasts::at(const QString& paragraph, int number, int position, QRgb ground) const
{
    const auto equal = m_paragraphs.find(paragraph);
    if (equal == m_paragraphs.end())
        return 0;
    const std::vector<Stretch>& stretches = (*equal)[std::min(size_t(number), equal->size() - 1)];
    if (stretches.empty())
        return 0;
    const auto found = std::ranges::find_if(stretches, [&](const Stretch& one) { return position < one.end; });
    const Stretch& stretch = found != stretches.end() ? *found : stretches.back();
    return isAnotherColor(stretch.ground, ground) ? std::numeric_limits<float>::max() : stretch.contrast;
}

bool TextContrasts::wasBlurred(const QString& paragraph) const
{
    return m_blurred.contains(paragraph);
}

HRESULT keepTextsReadable(_Slide& slide, const TextContrasts& before)
{
    const HRESULT code = keepReadable(slide, before, [](const Shape&) { return true; });
    if (succeeded(code) && !before.isNull())
        dropBlurringShadows(slide, before);
    return code;
}

HRESULT keepNewTextsReadable(_Slide& slide, const ShapeRange& added)
{
    const DrawingShapes shapes = collectRangeShapes(added, Collect::Leaves);
    return keepReadable(slide, {}, [&](const Shape& shape) {
        return std::ranges::any_of(shapes, [&](const auto* one) { return &one->api() == &shape; });
    });
}

} // namespace BEAUTIFYDOCUMENT
