/*
 * Turns laid-out lines into glyph outlines and fills them. Painting first moves the painter into
 * the lines' space and fills the highlights of all lines, then goes through the lines again for
 * bullets and letters. Both walks read the letters of a line from one store, which is filled on
 * first use and holds outlines and boxes but no colours. Colours, outlines and effects are settled
 * for each piece while it is painted. Glyph outlines themselves are kept across layouts in a table
 * that all of them share.
 */
#include "host/text/textlayout.h"

#include "host/drawing/effectpainter.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/strokepainter.h"
#include "host/drawing/theme.h"
#include "host/text/textlayout_p.h"

#include <QCoreApplication>
#include <QGlyphRun>
#include <QHash>
#include <QPainter>
#include <QRawFont>

#include <cmath>

namespace text
{

namespace
{

constexpr double emMiddle = 0.38; // of the size, above the baseline: where east Asian characters have their centre

// Outlines of glyphs are asked for again and again: each letter stands many times in a text.
QPainterPath glyphPath(const QRawFont& font, quint32 glyph)
{
    constexpr int mostKept = 20000;
    using Paths = QHash<QPair<QRawFont, quint32>, QPainterPath>;
    // The initializer runs once, so the clean-up is registered once. It empties the table when the
    // application object goes, while the static itself would live on until the process exits.
    static Paths* const known = [] {
        static Paths paths;
        qAddPostRoutine([] { paths.clear(); }); // fonts go before the program ends
        return &paths;
    }();
    const QPair<QRawFont, quint32> key(font, glyph);
    if (const auto found = known->constFind(key); found != known->constEnd())
        return *found;
    // A full table is emptied as a whole. Paths handed out earlier stay valid, as callers hold
    // copies that share their data by reference count.
    if (known->size() >= mostKept)
        known->clear();
    QPainterPath path = font.pathForGlyph(glyph);
    // Contours within a glyph may overlap. With the default odd-even rule the overlaps would come
    // out as holes.
    path.setFillRule(Qt::WindingFill);
    return *known->insert(key, path);
}

QVector<quint32> shownGlyphs(const QGlyphRun& run, const FlowPiece& piece)
{
    QVector<quint32> glyphs = run.glyphIndexes();
    if (!piece.hasStandIns)
        return glyphs;
    const QVector<quint32> standIns = run.rawFont().glyphIndexesForString(QString::fromUtf16(quoteStandIns));
    const QVector<quint32> quotes = run.rawFont().glyphIndexesForString(QString::fromUtf16(quotesBetweenIdeographs));
    for (quint32& glyph : glyphs)
        if (const int which = standIns.indexOf(glyph); which >= 0)
            glyph = quotes[which];
    return glyphs;
}

// Turns a glyph a quarter counterclockwise about the middle of its advance, at the height of
// emMiddle. With advance 20 and size 20 the fixed point is (10, -7.6), and (20, -7.6) goes to (10,
// -17.6). The leftmost transform is applied first.
QTransform turnedUpright(const QPointF& advance, double size)
{
    const QPointF middle(advance.x() / 2, -emMiddle * size);
    return QTransform::fromTranslate(-middle.x(), -middle.y()) * QTransform().rotate(-90) *
           QTransform::fromTranslate(middle.x(), middle.y());
}

// Each glyph is a part of its own, but letters that are written together stay together.
void addParts(std::vector<LetterPart>& parts, const QGlyphRun& run, const FlowPiece& piece, const QPointF& shift)
{
    const QRawFont font = run.rawFont();
    const QVector<quint32> glyphs = shownGlyphs(run, piece);
    const QVector<QPointF> places = run.positions();
    const QVector<QPointF> advances = piece.isUpright ? font.advancesForGlyphIndexes(glyphs) : QVector<QPointF>();
    // When set, parts ends with the group that the next glyph joins. It starts unset for each run,
    // so no group reaches from one run into the next.
    bool isOpen = false;
    for (int i = 0; i < glyphs.size(); ++i) {
        QPainterPath glyph = glyphPath(font, glyphs[i]);
        // A glyph without outline, such as a space, leaves no part and ends the group before it.
        if (glyph.isEmpty()) {
            isOpen = false;
            continue;
        }
        if (piece.isUpright)
            glyph = turnedUpright(advances[i], piece.size).map(glyph);
        // The raise is subtracted because y grows downwards.
        const QPointF place = places[i] + shift + QPointF(piece.inset, -piece.raise);
        // The group is later moved by the place of its first glyph, so a further one is added
        // relative to that: with places 100 and 112 it is shifted by 12. This changes only the
        // part's copy, not the path in the table.
        if (isOpen)
            parts.back().path.addPath(glyph.translated(place - parts.back().place));
        else
            parts.push_back({glyph, place});
        isOpen = piece.script == Script::Complex;
    }
}

// Slower to fill than the single parts, but needed where a gradient, an outline or an effect must
// see the letters as one shape. Winding keeps overlapping letters from cancelling each other.
QPainterPath joined(const std::vector<LetterPart>& parts)
{
    QPainterPath path;
    path.setFillRule(Qt::WindingFill);
    for (const LetterPart& part : parts)
        path.addPath(part.path.translated(part.place));
    return path;
}

// Each step adds half a wave. The control point lies twice the thickness from y, so the curve
// itself gets one thickness away. From 0 to 10 with thickness 2 the steps end at 4, 8 and 10, the
// last one cut short. The thickness must be above zero, or x would not advance.
void addWave(QPainterPath& path, double left, double right, double y, double thickness)
{
    QPainterPath wave(QPointF(left, y));
    const double half = thickness * 2;
    bool isUp = true;
    for (double x = left; x < right; x += half, isUp = !isUp)
        wave.quadTo(x + half / 2, y + (isUp ? -half : half), std::min(x + half, right), y);
    QPainterPathStroker stroker;
    stroker.setWidth(thickness);
    path.addPath(stroker.createStroke(wave));
}

// Lengths of dash and gap in turn. Two neighbouring kinds share a pattern and differ in thickness
// by isHeavy; an empty result means an unbroken line.
QVector<qreal> dashesOf(int underline)
{
    switch (underline) {
    case 4:
    case 5:
        return {1, 1};
    case 6:
    case 7:
        return {4, 2};
    case 8:
    case 9:
        return {8, 3};
    case 10:
    case 11:
        return {4, 2, 1, 2};
    case 12:
    case 13:
        return {4, 2, 1, 2, 1, 2};
    default:
        return {};
    }
}

// These are the odd kinds from 3 to 15; kind 1 stays thin.
bool isHeavy(int underline)
{
    return underline == 3 || underline == 5 || underline == 7 || underline == 9 || underline == 11 || underline == 13 ||
           underline == 15;
}

// Goes by the line's baseline without the piece's raise. At size 20, neither bold nor heavy, the
// line is 1.1 thick and lies 2.4 below the baseline. A piece with a shifted baseline is measured
// at one and a half times its size.
QPainterPath underlineOf(const FlowPiece& piece, double left, double right, double baseline)
{
    const int kind = piece.style->underline;
    const double size = piece.style->baseline == 0 ? piece.size : piece.size * 1.5;
    const double thickness = size * (piece.style->bold ? 0.075 : 0.055) * (isHeavy(kind) ? 1.8 : 1);
    const double y = baseline + size * 0.12;
    QPainterPath path;
    if (kind >= 14 && kind <= 16) {
        const double thin = size * (isHeavy(kind) ? 0.055 : 0.03); // also below bold letters: waves need room
        addWave(path, left, right, y, thin);
        // Both waves start at the same edge with the same half, so they run parallel and do not
        // cross.
        if (kind == 16)
            addWave(path, left, right, y + thin * 3, thin);
        return path;
    }
    // With a thickness of 10 the bars reach from -10 to -2 and from 10 to 18 around y, which
    // leaves 12 between them.
    if (kind == 2) {
        path.addRect(left, y - thickness, right - left, thickness * 0.8);
        path.addRect(left, y + thickness, right - left, thickness * 0.8);
        return path;
    }
    const QVector<qreal> dashes = dashesOf(kind);
    if (dashes.isEmpty()) {
        path.addRect(left, y - thickness / 2, right - left, thickness);
        return path;
    }
    QPainterPath line(QPointF(left, y));
    line.lineTo(right, y);
    QPainterPathStroker stroker;
    stroker.setWidth(thickness);
    // Flat ends keep a dash from growing into the gap.
    stroker.setCapStyle(Qt::FlatCap);
    stroker.setDashPattern(dashes);
    return stroker.createStroke(line);
}

// Follows the raise, unlike the underline, so that it crosses the letters where they stand. The
// two bars of a double strike are one thickness apart.
QPainterPath strikeOf(const FlowPiece& piece, double left, double right, double baseline)
{
    const double thickness = piece.size * 0.05;
    const double y = baseline - piece.raise - piece.size * 0.27;
    QPainterPath path;
    if (piece.style->strike == 2) {
        path.addRect(left, y - thickness * 1.5, right - left, thickness);
        path.addRect(left, y + thickness * 0.5, right - left, thickness);
    } else {
        path.addRect(left, y - thickness / 2, right - left, thickness);
    }
    return path;
}

// Keeps references only, so the painter and the interpreter must outlive it.
class LetterPainter
{
public:
    LetterPainter(QPainter& painter, const drawing::SchemeColorInterpreter& interpreter)
        : m_painter(painter)
        , m_interpreter(interpreter)
    {
    }

    drawing::Fill fillOf(const CharacterStyle& style) const
    {
        if (style.fill && style.fill->kind() != drawing::FillType::Inherited)
            return *style.fill;
        return drawing::Fill::solid(drawing::Color(style.isLink ? drawing::Color::Link : drawing::Color::Text1));
    }

    // The box counts only for fills that are not solid: it is the area they are spread over.
    void fill(const QPainterPath& path, const QRectF& box, const drawing::Fill& fill) const
    {
        if (fill.kind() == drawing::FillType::Solid) {
            m_painter.fillPath(path, fill.color().toQColor(&m_interpreter));
            return;
        }
        drawing::FillArea area;
        area.path = path;
        area.bounds = box;
        drawing::paintFill(m_painter, area, fill, m_interpreter);
    }

    void paint(const Letters& letters) const
    {
        const CharacterStyle& style = *letters.piece->style;
        const drawing::Fill fill = fillOf(style);
        const bool hasOutline = style.outline && style.outline->isVisible();
        const bool hasEffects = style.effects && !style.effects->isEmpty();
        if (fill.kind() == drawing::FillType::Solid && !hasOutline && !hasEffects) {
            const QColor color = fill.color().toQColor(&m_interpreter);
            // Single parts may overlap. A translucent colour would be laid on twice there and look
            // darker, so only opaque letters take the fast way.
            if (color.alpha() == 255) {
                paintParts(letters.parts, color);
                return;
            }
        }
        const QPainterPath path = letters.whole();
        // Takes its painter as an argument because the effects decide where the bare letters are
        // drawn. The outline comes after the fill and lies on top of it.
        const auto paintBare = [&](QPainter& painter) {
            const LetterPainter bare(painter, m_interpreter);
            bare.fill(path, letters.gradientBox, fill);
            if (hasOutline)
                drawing::paintOutline(painter, path, *style.outline, m_interpreter);
        };
        if (hasEffects)
            drawing::paintWithEffects(m_painter, path.boundingRect(), *style.effects, m_interpreter, paintBare);
        else
            paintBare(m_painter);
    }

private:
    void paintParts(const std::vector<LetterPart>& parts, const QColor& color) const
    {
        // The painter is moved instead of the path, so the shared outlines are not copied. The
        // part's shift applies first, then the transform that was there before.
        const QTransform before = m_painter.transform();
        for (const LetterPart& part : parts) {
            m_painter.setTransform(QTransform::fromTranslate(part.place.x(), part.place.y()) * before);
            m_painter.fillPath(part.path, color);
        }
        m_painter.setTransform(before);
    }

    QPainter& m_painter;
    const drawing::SchemeColorInterpreter& m_interpreter;
};

// Needs a paragraph that has a bullet. In text to the right its left edge lies the distance before
// the text. In text to the left its right edge lies the distance after it: with textEnd 1000,
// distance 300 and width 100 it spans 1200 to 1300.
void paintBullet(const LetterPainter& letterPainter, QPainter& painter, const FlowLine& line,
                 const FlowParagraph& paragraph, const drawing::SchemeColorInterpreter& interpreter)
{
    const FlowBullet& bullet = *paragraph.bullet;
    const ParagraphStyle& style = paragraph.source->style;
    if (paragraph.source->text.trimmed().isEmpty() && !letterPainter.fillOf(*bullet.style))
        return; // an unseen blank stands for the words in the picture of a formula
    const double x =
        style.rightToLeft ? line.textEnd + bullet.distance - bullet.width : line.textStart - bullet.distance;
    const double baseline = line.top + line.baseline;
    // Without text the bullet is a picture, a square with four fifths of its height above the
    // baseline.
    if (!bullet.text) {
        const QRectF box(x, baseline - bullet.size * 0.8, bullet.size, bullet.size);
        const QImage picture = drawing::recoloredPicture(style.bullet.picture, box.size().toSize(), interpreter);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        if (!picture.isNull())
            painter.drawImage(box, picture);
        return;
    }
    const QTextLine text = bullet.text->lineAt(0);
    std::vector<LetterPart> parts;
    for (const QGlyphRun& run : text.glyphRuns())
        addParts(parts, run, FlowPiece(), QPointF(x, baseline - text.ascent()));
    const QRectF box(x, line.top, bullet.width, line.height);
    letterPainter.fill(joined(parts), box,
                       style.bullet.color ? drawing::Fill::solid(*style.bullet.color)
                                          : letterPainter.fillOf(*bullet.style));
}

} // namespace

QPainterPath Letters::whole() const
{
    return joined(parts);
}

// The pieces are pointed to, not copied, so the flow must stay unchanged while the letters are
// kept. The store needs an entry for each line beforehand.
const std::vector<Letters>& TextLayout::Private::letters(size_t number) const
{
    auto& known = lettersOfLines[number];
    if (known)
        return *known;
    // Set before the line is checked, so an invalid one is kept as empty and not tried again.
    known.emplace();
    const FlowLine& line = flow.lines[number];
    const FlowParagraph& paragraph = flow.paragraphs[static_cast<size_t>(line.paragraph)];
    const QTextLine text = textLine(line);
    if (!text.isValid())
        return *known;
    const int lineEnd = text.textStart() + text.textLength();
    const double baseline = line.top + line.baseline;
    // Glyph places already hold the line's y and ascent, which are taken off again: with y 40,
    // ascent 15 and baseline 200 the shift is 145, and a glyph at 55 lands on 200.
    const QPointF shift(line.left, baseline - text.ascent() - text.y());
    const QRectF whole = rectangleOf(line, paragraph.start + text.textStart(), paragraph.start + lineEnd);
    for (const FlowPiece& piece : paragraph.pieces) {
        // A piece may span several lines. From 5 to 20 on a line from 10 to 30 it gives 10 to 20;
        // a piece on other lines gives an empty span and is left out.
        const int start = std::max(piece.start, text.textStart());
        const int end = std::min(piece.start + piece.length, lineEnd);
        if (start >= end)
            continue;
        Letters letters;
        letters.piece = &piece;
        for (const QGlyphRun& run : text.glyphRuns(start, end - start))
            addParts(letters.parts, run, piece, shift);
        letters.box = rectangleOf(line, paragraph.start + start, paragraph.start + end);
        letters.gradientBox = whole;
        const double left = letters.box.left();
        const double right = letters.box.right();
        // The path is already in the lines' space, hence the empty place. As a part of the letters
        // it shares their fill, outline and effects.
        if (piece.style->underline != 0 && right > left)
            letters.parts.push_back({underlineOf(piece, left, right, baseline), {}});
        if (piece.style->strike != 0 && right > left)
            letters.parts.push_back({strikeOf(piece, left, right, baseline), {}});
        known->push_back(std::move(letters));
    }
    return *known;
}

std::map<QRgb, QPainterPath> TextLayout::Private::highlights(const drawing::SchemeColorInterpreter& interpreter) const
{
    std::map<QRgb, QPainterPath> areas;
    for (size_t i = 0; i < flow.lines.size(); ++i) {
        for (const Letters& letters : this->letters(i)) {
            if (!letters.piece->style->highlight)
                continue;
            // The key is the resolved colour, so different scheme colours that come out alike
            // share one area.
            QPainterPath& area = areas[letters.piece->style->highlight->toRgb(interpreter)];
            area.setFillRule(Qt::WindingFill);
            area.addRect(letters.box);
        }
    }
    return areas;
}

void TextLayout::paint(QPainter& painter, const drawing::IThemeAgent& agent) const
{
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Combined with the caller's transform, not put in its place, so that scaling set outside
    // still holds.
    painter.setTransform(d->toFrame, true);
    const drawing::SchemeColorInterpreter interpreter = agent.interpreter();
    const LetterPainter letterPainter(painter, interpreter);
    // Done for all lines before any letter, or the highlight of one line could cover letters that
    // reach down from the line above.
    for (const auto& [color, area] : d->highlights(interpreter))
        painter.fillPath(area, QColor::fromRgba(color));

    for (size_t i = 0; i < d->flow.lines.size(); ++i) {
        const FlowLine& line = d->flow.lines[i];
        const FlowParagraph& paragraph = d->flow.paragraphs[static_cast<size_t>(line.paragraph)];
        if (line.number == 0 && paragraph.bullet)
            paintBullet(letterPainter, painter, line, paragraph, interpreter);
        for (const Letters& letters : d->letters(i))
            letterPainter.paint(letters);
    }
    painter.restore();
}

} // namespace text
