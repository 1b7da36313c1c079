/*
 * Takes small wordless shapes that stood before paragraphs of the former slide, or above its
 * largest one, and copies them to the same words on the present slide, scaled to the letters there
 * and recoloured to match. Both slides are first read into Line values, and icons are then found
 * by their distance from these. regainIcons deals with the sign above the headline, then rows,
 * then single lines. The rows have to come before the single lines, because they replace a centred
 * column by separate text boxes, whose places the later step has to read. What areOn finds on the
 * present slide already isn't copied again.
 */
#include "zenpando/beautify/apply/memory/covers/regained_icons.h"

#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// A snapshot: it doesn't follow the slide when that changes, so lines have to be read again after
// words were moved. Size and ink are those of the first character and stand for the whole
// paragraph.
struct Line { // a paragraph
    QString words;
    QRectF place;
    double size;
    int alignment;
    drawing::Fill ink;
};

std::vector<Line> linesOf(_Slide& slide)
{
    std::vector<Line> lines;
    // Sizes become divisors and limits later, as in line.size / former.size, so a paragraph whose
    // first character reports no size is left out here.
    for (const ShownParagraph& one : shownParagraphs(slide))
        if (const Font font = one.range.characters(0, 1).font(); font.size() > 0)
            lines.push_back(
                {one.words, one.place(), font.size(), one.range.paragraphFormat().alignment(), font.fill()});
    return lines;
}

bool isDrawing(Shape& shape)
{
    // A group is judged by its leaves: one leaf with text in it is enough to make the whole group
    // no drawing.
    return isShown(shape) && !shape.isPlaceholder() &&
           std::ranges::none_of(collectRangeShapes(ShapeRange({&shape}), Collect::Leaves),
                                [](const drawing::AbstractShape* leaf) { return leaf->hasText(); });
}

// From the back.
ShapeRange iconsBefore(const Line& line, _Slide& slide)
{
    // For letters of 20 points, an icon is higher than 8, its longer side is below 44, and it ends
    // less than 30 before the words.
    constexpr double smallest = 0.4, largest = 2.2, widestGap = 1.5; // in sizes of the letters
    std::vector<Shape*> icons;
    for (Shape* shape : slide.shapes().range()) {
        const QRectF frame = shape->frame();
        const double gap = line.place.left() - frame.right();
        // The frame has to reach across the middle of the paragraph's height, which keeps out
        // icons of the lines above and below. A shape that touches or overlaps the words has no
        // gap above 0 and doesn't count. Several shapes may pass, such as a loose disc and the
        // sign on it; they are then treated as one icon.
        if (frame.height() > smallest * line.size && std::max(frame.width(), frame.height()) < largest * line.size &&
            frame.top() < line.place.center().y() && frame.bottom() > line.place.center().y() && gap > 0 &&
            gap < widestGap * line.size && isDrawing(*shape))
            icons.push_back(shape);
    }
    return ShapeRange(icons);
}

// A sign on a disc is cut out of it. What has more colours keeps them.
void paint(const ShapeRange& icons, const drawing::Fill& ink, const QColor& ground)
{
    constexpr size_t discAndSign = 2;
    std::vector<QRectF> discs;
    std::vector<drawing::Color> colors;
    // Counts the different solid colours before anything is painted, so that an icon with three of
    // them is left as it was copied. Pictures and other kinds of fill neither count nor get
    // painted.
    for (drawing::AbstractShape* leaf : collectRangeShapes(icons, Collect::Leaves))
        if (const drawing::Fill fill = leaf->api().fill(); !leaf->isPicture() &&
                                                           fill.kind() == drawing::FillType::Solid &&
                                                           std::ranges::count(colors, fill.color()) == 0)
            colors.push_back(fill.color());
    if (colors.size() > discAndSign)
        return;
    // Needs the leaves from back to front, since a leaf can only be found on a disc that was met
    // before it. With a disc from 0 to 30 and a sign from 8 to 22 in both directions, the disc
    // takes the ink and the sign the colour of the ground. Two leaves side by side both take the
    // ink.
    for (drawing::AbstractShape* leaf : collectRangeShapes(icons, Collect::Leaves)) {
        if (leaf->isPicture() || leaf->api().fill().kind() != drawing::FillType::Solid)
            continue;
        const QRectF frame = leaf->api().frame();
        const bool isOnDisc = std::ranges::any_of(discs, [&](const QRectF& disc) { return disc.contains(frame); });
        leaf->api().setFill(isOnDisc ? drawing::Fill::solid(drawing::Color::fromQColor(ground)) : ink);
        discs.push_back(frame);
    }
}

// Keeps the icon's position relative to the left middle of its paragraph, scaled with the letters.
// Everything that can rule the icon out is checked on the computed area first, so a refusal leaves
// the slide without copies.
void putBefore(const Line& line, const Line& former, const ShapeRange& icons, _Slide& slide,
               const std::vector<Line>& lines)
{
    constexpr double ofLine = 0.85; // lines stand closer together than before
    double scale = line.size / former.size;
    for (const Shape* icon : icons)
        scale = std::min(scale, ofLine * line.place.height() / icon->height());
    const auto placeOf = [&](const QRectF& frame) {
        // The way from the left middle of the former words to the icon's corner, so x is negative
        // for an icon before them. At a scale of 1.275, one that began 30 points before the words
        // begins 38.25 before them now.
        const QPointF way = frame.topLeft() - QPointF(former.place.left(), former.place.center().y());
        return QRectF(QPointF(line.place.left(), line.place.center().y()) + scale * way, scale * frame.size());
    };
    QRectF area;
    for (const Shape* icon : icons)
        area |= placeOf(icon->frame());
    const std::optional<QColor> ground = SlideGrounds(slide).behind(area);
    const auto isHit = [&](const Line& other) { return other.place.intersects(area); };
    ShapeRange copies;
    // The line itself is among the lines, too, but can't be hit sideways: the gap before it was
    // above 0 and stays so when scaled.
    if (!ground || !QRectF({}, slide.size()).contains(area) || std::ranges::any_of(lines, isHit) ||
        failed(icons.copyTo(slide, ShapeRange::KeepLook, &copies)))
        return;
    // placeOf expects frames of the former slide, so this counts on the copies still having them,
    // and each copy may be placed just once.
    for (Shape* copy : copies)
        copy->setFrame(placeOf(copy->frame()));
    paint(copies, line.ink, *ground);
}

bool areOn(_Slide& slide, const ShapeRange& icons)
{
    // An id alone could belong to another shape on the other slide, so the name has to agree as
    // well. One icon found is enough to treat the whole set as present.
    return std::ranges::any_of(icons, [&](const Shape* icon) {
        const Shape* same = slide.shapes().findById(icon->id());
        return same && same->name() == icon->name();
    });
}

// Paragraphs one after another at the end of a centred text. Empty where these words aren't.
std::vector<ShownParagraph> centredColumn(const std::vector<Line>& words, _Slide& slide)
{
    std::vector<ShownParagraph> column = shownParagraphs(slide);
    // The words have to follow one another without anything between them. If they don't, first is
    // the end, the erase empties the column and the size check returns nothing. Words mustn't be
    // empty, as column.front() is read below; regainRows passes at least two.
    const auto first = std::ranges::search(column, words, {}, &ShownParagraph::words, &Line::words).begin();
    column.erase(column.begin(), first);
    if (column.size() < words.size())
        return {};
    const Shape* text = column.front().shape;
    // Has to be found before the resize, which drops the paragraph it looks at. With A, B and C in
    // one shape, a search for A and B isn't at the end, and no column is returned.
    const bool isAtEnd = column.size() == words.size() || column[words.size()].shape != text;
    column.resize(words.size());
    return isAtEnd && std::ranges::all_of(column,
                                          [&](const ShownParagraph& one) {
                                              return one.shape == text && one.range.lineCount() == 1 &&
                                                     one.range.paragraphFormat().alignment() == AlignCenter;
                                          })
               ? column
               : std::vector<ShownParagraph>();
}

Shape* textBoxOf(const ShownParagraph& paragraph, const QRectF& place)
{
    Shape* box = paragraph.shape->page().shapes().addTextBox(float(place.left()), float(place.top()),
                                                             float(place.width()), float(place.height()));
    const text::TextBody& source = *paragraph.shape->drawing().textBody();
    // Ranges count characters from 1, the text body from 0. The paragraph's closing return is left
    // out of the length, so that the box doesn't get a second, empty paragraph.
    const int start = paragraph.range.start() - 1;
    const int length = int(paragraph.range.text().remove('\r').size());
    if (!box || failed(box->drawing().textBody()->insertCopy(0, source, {start, length})) ||
        failed(applyLook(*box->drawing().textBody(), {source.paragraphProperties(start), source.runProperties(start)})))
        return nullptr;
    // Without margins and wrapping the words fill the box that was measured for them, and a slight
    // difference in width can't break them into two lines.
    box->textFrame().setMargins(0, 0, 0, 0);
    box->textFrame().setWordWrap(false);
    TextRange words = box->textFrame().textRange();
    words.font().setSize(paragraph.range.characters(0, 1).font().size());
    words.paragraphFormat().setAlignment(AlignCenter);
    words.paragraphFormat().setSpaceBefore(0);
    box->drawing().textBody()->layoutNow();
    return box;
}

// Below each other in the middle, none would begin where another does.
HRESULT putInRow(const std::vector<Line>& former, _Slide& slide)
{
    // Each name takes 1.5 sizes before it for its icon, and 2 sizes separate it from the next
    // icon.
    constexpr double gap = 2, iconAndGap = 1.5; // in sizes of the letters
    const std::vector<ShownParagraph> column = centredColumn(former, slide);
    if (column.empty())
        return S_FALSE;
    const QRectF first = column.front().place();
    const double size = column.front().range.characters(0, 1).font().size();
    // Starts at minus one gap because the loop adds a gap after the last name, too. For letters of
    // 20 points and names 100, 80 and 120 wide this gives -40 + 170 + 150 + 190 = 470.
    double width = -gap * size;
    for (const ShownParagraph& one : column)
        width += one.place().width() + (iconAndGap + gap) * size;
    Shape& text = *column.front().shape;
    // A row that is wider than the text it comes from is given up before anything has changed, and
    // the column stays.
    if (width > text.width())
        return S_FALSE;
    // The column is centred, so the middle of its first line is the middle of them all, and the
    // row keeps it.
    double left = first.center().x() - width / 2;
    for (const ShownParagraph& one : column) {
        left += iconAndGap * size;
        const QRectF place(left, first.top(), one.place().width(), first.height());
        if (!textBoxOf(one, place))
            return E_FAIL;
        left = place.right() + gap * size;
    }
    const int start = column.front().range.start() - 1;
    // Comes last, because the boxes are filled from this text. Where other paragraphs stand before
    // the column, the removal begins one character earlier, at the return that ends them, so that
    // no empty paragraph is left. Otherwise the shape would be empty and goes as a whole.
    return start == 0 ? text.remove() : text.drawing().textBody()->remove(start - 1, -1);
}

// Names that stood beside each other, each behind its icon.
void regainRows(_Slide& former, _Slide& now)
{
    std::vector<Line> lines = linesOf(former);
    // Only lines with an icon that is still to be brought back can form a row; names without one
    // keep the place that the look gave them.
    std::erase_if(lines, [&](const Line& line) {
        const ShapeRange icons = iconsBefore(line, former);
        return icons.count() == 0 || areOn(now, icons);
    });
    for (auto first = lines.begin(); first != lines.end();) {
        // Each line is compared with the first of its run, not with its neighbour. A run of one
        // line isn't a row and is left to the last loop of regainIcons.
        const auto end = std::find_if(first + 1, lines.end(),
                                      [&](const Line& line) { return !areSideBySide(first->place, line.place); });
        if (end - first > 1)
            now.presentation().transactionTool().change([&] { return putInRow({first, end}, now); });
        first = end;
    }
}

// Drawn point by point, above the middle of the headline. Discs and bars there are ornaments.
Shape* signAbove(const Line& headline, _Slide& slide)
{
    // Above a headline of 40 points, the longer side is between 16 and 100, the gap below 80, and
    // the middles are less than 20 apart.
    constexpr double smallest = 0.4, largest = 2.5, widestGap = 2; // in sizes of the letters
    const auto isOne = [&](Shape* shape) {
        const QRectF frame = shape->frame();
        const double gap = headline.place.top() - frame.bottom(), side = std::max(frame.width(), frame.height());
        return shape->type() == ShapeType::Freeform && isDrawing(*shape) && side > smallest * headline.size &&
               side < largest * headline.size && gap > 0 && gap < widestGap * headline.size &&
               std::abs(frame.center().x() - headline.place.center().x()) < headline.size / 2;
    };
    const ShapeRange shapes = slide.shapes().range();
    const auto found = std::ranges::find_if(shapes, isOne);
    // Two shapes that qualify can't be told apart, so the sign is taken only if it is the only
    // one.
    return found != shapes.end() && std::ranges::count_if(shapes, isOne) == 1 ? *found : nullptr;
}

void regainSignAbove(_Slide& former, _Slide& now)
{
    constexpr double fromEdge = 24; // points
    const std::vector<Line> before = linesOf(former), present = linesOf(now);
    // The headline is the paragraph with the largest letters, the first of them if several are
    // equally large. It is looked up by its words, so a changed headline gets no sign.
    const auto headline = std::ranges::max_element(before, {}, &Line::size);
    const auto line =
        headline == before.end() ? present.end() : std::ranges::find(present, headline->words, &Line::words);
    Shape* sign = line == present.end() ? nullptr : signAbove(*headline, former);
    if (!sign || areOn(now, ShapeRange({sign})))
        return;
    // Smaller letters shrink the sign and its gap, larger ones don't enlarge it.
    const double scale = std::min(1.0, line->size / headline->size);
    const double gap = scale * (headline->place.top() - sign->frame().bottom());
    QRectF place({}, scale * sign->frame().size());
    // Sets both directions, but the height is replaced by moveBottom below. What stays is the
    // horizontal middle, unless the line is aligned left.
    place.moveCenter(line->place.center());
    if (line->alignment == AlignLeft)
        place.moveLeft(line->place.left());
    place.moveBottom(line->place.top() - gap);
    // A sign near the upper edge moves down by at most half its gap. With its top at 10 and a gap
    // of 20 it goes to 20, not 24; with its top at 30 it stays.
    place.moveTop(std::max(place.top(), std::min(fromEdge, place.top() + gap / 2)));
    const std::optional<QColor> ground = SlideGrounds(now).behind(place);
    ShapeRange copies;
    if (!ground || !isFree(place, takenPlaces(now)) || !QRectF({}, now.size()).contains(place) ||
        failed(ShapeRange({sign}).copyTo(now, ShapeRange::KeepLook, &copies)))
        return;
    copies.item(1)->setFrame(place);
    paint(copies, line->ink, *ground);
}

} // namespace

void regainIcons(_Slide& former, _Slide& now)
{
    regainSignAbove(former, now);
    regainRows(former, now);
    // Read after regainRows, so that names which now stand in boxes of their own are found at
    // their new places.
    const std::vector<Line> lines = linesOf(now);
    QHash<QString, int> met; // of equal lines
    for (const Line& before : linesOf(former)) {
        // Pairs equal lines by their order: the second "Ann" of the former slide belongs to the
        // second one now.
        const int number = met[before.words]++;
        const auto line = std::ranges::find_if(
            lines, [&, left = number](const Line& one) mutable { return one.words == before.words && left-- == 0; });
        if (line == lines.end() || line->alignment == AlignLeft) // it would hang out of the column
            continue;
        const ShapeRange icons = iconsBefore(before, former);
        if (icons.count() > 0 && !areOn(now, icons))
            putBefore(*line, before, icons, now, lines);
    }
}
