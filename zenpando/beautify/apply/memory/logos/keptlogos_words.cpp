/*
 * Remembers the texts that stand on the pages behind a slide and puts those the slide no longer
 * shows back as text boxes of its own. findWords fills m_words, linking words to the entries of
 * m_logos that they stand on, so the logos have to be there first. The restoring methods compare
 * that record with the slide, pick a free place and pass through write, which tags each box.
 * keepMarksAtQuotes and keepWordsReadable later find the boxes by that tag, one to move quotation
 * marks to their quote, the other to keep the colours legible.
 */
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/pagebehind.h"
#include "zenpando/beautify/apply/memory/logos/quotation_marks.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"

#include <QLineF>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using namespace seen_pages;

namespace
{

// The value under keptLogoTag that marks a box made by write; keepMarksAtQuotes picks its
// candidates by it.
const QString wordsTag = QStringLiteral("words");

constexpr double near = 15; // points

// Words of a shape that has been turned by a right angle.
QRectF turnedWith(const Shape& shape, const QRectF& words)
{
    // Qt applies the last step first: the centre goes to the origin, the words turn there and go
    // back. Words of 100 by 20 turned by 90 degrees become 20 by 100 about the centre of the
    // frame, which need not be their own.
    const QPointF center = shape.frame().center();
    return QTransform::fromTranslate(center.x(), center.y())
        .rotate(shape.rotation())
        .translate(-center.x(), -center.y())
        .mapRect(words);
}

// A number takes less room on the slide than the sign for it on the master.
QRectF wordsSeenOn(_Slide& slide, const drawing::AbstractShape& shape)
{
    const text::TextBody& body = *shape.textBody();
    const text::TextLayout& layout = body.layoutOn(&slide);
    // Compared by address: only a layout that differs from the body's own has to be measured line
    // by line.
    if (&layout == &body.layout())
        return shapeWordBounds(shape.api());
    QRectF words;
    for (int number = 0; number < layout.lineCount(); ++number) {
        const text::TextSpan line = layout.line(number);
        words |= layout.rectangle(line.start, line.length);
    }
    // The lines are measured in the shape's coordinates, the rest of the code compares places on
    // the page.
    return shapeToPage(shape).mapRect(words);
}

// How far words move in from the page's edge when the band that they stood on stays behind.
QPointF wayFromEdge(const QRectF& words, const QSizeF& page)
{
    constexpr double least = 12; // points
    // On a page 960 wide, words starting at 4 move right by 8, and words ending at 955 move left
    // by 7. Words that pass both margins get the sum of the two, and words within them do not
    // move.
    return {std::max(0.0, least - words.left()) - std::max(0.0, words.right() - (page.width() - least)),
            std::max(0.0, least - words.top()) - std::max(0.0, words.bottom() - (page.height() - least))};
}

// Large quotation marks stand close above the words that they open, which reach into the empty lower half of their
// line.
QRectF withoutRoomBelow(const QString& words, const QRectF& place)
{
    constexpr double marks = 0.5; // of the line
    // Only the height shrinks: marks 80 high count as 40 with the same top left corner, on which
    // write bases its offset.
    return areQuotationMarks(words) ? QRectF(place.topLeft(), QSizeF(place.width(), marks * place.height())) : place;
}

bool isUpright(float rotation)
{
    // An exact comparison, so a slight tilt does not count, nor does upside down.
    return rotation == 90 || rotation == 270;
}

// The page number, say, beside a name that makes room for a stripe.
void moveTextsInLine(const std::vector<QRectF>& lines, double way, _Slide& slide)
{
    constexpr double same = 2; // points
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF words = leaf->hasText() ? shapeWordBounds(leaf->api()) : QRectF();
        const auto isInLine = [&](const QRectF& line) {
            return std::abs(words.center().y() - line.center().y()) < same;
        };
        // The shape's own words and id are left out of the taken places, or it would block its own
        // short move. The places are read anew for each shape, so one that has just moved counts
        // for the next.
        if (!words.isEmpty() && !leaf->api().parentGroup() && isShown(leaf->api()) &&
            std::ranges::any_of(lines, isInLine) &&
            isFree(words.translated(0, way), takenPlaces(slide, {wordsOf(*leaf)}, {leaf->id()}), 0))
            leaf->api().setTop(leaf->api().top() + float(way));
    }
}

} // namespace

// A note on confidentiality, an address, "Page 7". Prompts and footers are places, not words.
void KeptLogos::findWords(_Slide& slide)
{
    constexpr double mostly = 0.6;
    PageBehind seen(slide, PageBehind::WithWords);
    const QRectF whole({}, slide.size());
    forEachPage(slide, [&](SlideBase& page) {
        // The slide's own shapes stay where they are, so it contributes an empty list.
        for (drawing::AbstractShape* leaf :
             &page == &slide ? DrawingShapes() : collectSlideShapes(page.shapes(), Collect::Leaves)) {
            Shape& shape = leaf->api();
            // Texts without words drop out here, before wordsSeenOn dereferences the body. Other
            // angles are left out because turnedWith would give a box larger than the words.
            if (leaf->isPlaceholder() || !isShown(shape) || wordsOf(*leaf).isEmpty() || isOnSpine(shape) ||
                (shape.rotation() != 0 && !isUpright(shape.rotation())))
                continue;
            const QRectF place = turnedWith(shape, wordsSeenOn(slide, *leaf)), inside = place & whole;
            // Words of 200 by 20 with only 100 of their width on the page show 2000 of 4000, less
            // than the 2400 needed, and are skipped.
            if (inside.width() * inside.height() < mostly * place.width() * place.height() || seen.isCovered(inside))
                continue;
            const text::TextBody& body = *leaf->textBody();
            // The same shift goes into frame and place, so the distance between them, which write
            // relies on, stays as it was.
            const QPointF way = shape.fill() ? wayFromEdge(place, slide.size()) : QPointF();
            // The colour is resolved against the slide's theme now, so restoreWordsOn can give
            // back what was seen here even after the theme has changed.
            Words words{wordsOf(*leaf),
                        CopiedText(body),
                        body.frameStyle(),
                        {},
                        shape.frame().translated(way),
                        withoutRoomBelow(wordsOf(*leaf), place.translated(way)),
                        shape.rotation(),
                        int(linesWithWords(body).size()),
                        shape.textFrame().textRange().font().color().toRgb(slide.themeAgent().interpreter()),
                        {}};
            for (int number = 0; number < body.paragraphCount(); ++number)
                words.alignments.push_back(
                    body.paragraphProperties(body.paragraph(number).start).get(text::ParagraphAlignment));
            // The centre before the shift from the edge decides. If several logos contain it, the
            // last one wins.
            for (const Logo& logo : m_logos)
                if (logo.frame.contains(place.center()))
                    words.logo = logo.showsItsName ? logo.picture.blip().blipAtom()->digest() : logo.source;
            if (areQuotationMarks(words.text))
                words.quote = quoteAt(words.place, slide);
            m_words.push_back(std::move(words));
        }
    });
}

// Other letters may be wider: no more lines than before, and none off the page.
Shape* KeptLogos::write(const Words& words, const QRectF& place, _Slide& slide)
{
    // The size falls by steps of 0.95 while the scale is above 0.75: at most six times, to about
    // 0.74 of the first size.
    constexpr double step = 0.95, smallest = 0.75;
    // The frame keeps its distance to the words: with the frame at (100, 50), words at (110, 60)
    // and a place at (310, 60), the box goes to (300, 50).
    const QRectF frame = words.frame.translated(place.topLeft() - words.place.topLeft());
    Shape* copy =
        slide.shapes().addTextBox(float(frame.left()), float(frame.top()), float(frame.width()), float(frame.height()));
    if (!copy)
        return nullptr;
    copy->tags().add(theme_color::keptLogoTag, wordsTag);
    text::TextBody& body = *copy->drawing().textBody();
    text::FrameStyle style = words.style;
    style.fit = 0;
    body.setFrameStyle(style);
    // A box whose text could not be written is removed again, so that no tagged but unfinished
    // shape stays on the slide.
    if (failed(words.copy.writeTo(*copy))) {
        copy->remove();
        return nullptr;
    }
    // Paragraphs exist only once the text has been written, and their number may differ from the
    // recorded one, hence the smaller of the two.
    for (int number = 0; number < std::min(body.paragraphCount(), int(words.alignments.size())); ++number) {
        text::PropertySet look(text::PropertySet::Kind::Paragraph);
        look.set(text::ParagraphAlignment, words.alignments[size_t(number)]);
        const text::TextSpan span = body.paragraph(number);
        body.apply(look, span.start, span.length);
    }
    // Set again now that the text is in, so the box has the computed frame whatever the writing
    // did to it; the lines are counted and the words measured after this.
    copy->setFrame(frame);
    copy->setRotation(words.rotation);
    // Each run shrinks from its present size, which keeps large and small runs in proportion. The
    // fraction is cut off every time: 1000 becomes 950, then 902.
    for (double scale = 1; int(linesWithWords(body).size()) > words.lines && scale > smallest; scale *= step)
        for (int number = 0; number < body.runCount(); ++number) {
            text::PropertySet look;
            const text::TextSpan run = body.run(number);
            look.setSize(int(step * body.runProperties(run.start).size()));
            body.apply(look, run.start, run.length);
        }
    // Measured after shrinking and turning. Words that end at 972 on a page 960 wide give -12, and
    // the whole frame moves by that.
    const QRectF now = turnedWith(*copy, shapeWordBounds(*copy));
    const QSizeF page = slide.size();
    const double across = std::max(0.0, -now.left()) - std::max(0.0, now.right() - page.width());
    const double down = std::max(0.0, -now.top()) - std::max(0.0, now.bottom() - page.height());
    if (across != 0 || down != 0)
        copy->setFrame(frame.translated(across, down));
    keepNewTextsReadable(slide, ShapeRange({copy}));
    return copy;
}

// A name and the logo beside it are one sign.
std::vector<const KeptLogos::Logo*> KeptLogos::logosInLineWith(const std::vector<const Words*>& block,
                                                               _Slide& slide) const
{
    std::vector<const Logo*> logos;
    for (const Logo& logo : m_logos) {
        // Only the sides are widened. For a logo from 40 to 100 the line runs from 25 to 115, so a
        // name starting at 110 can belong to it and one at 120 cannot.
        const QRectF line = logo.frame.adjusted(-near, 0, near, 0);
        const auto isInLine = [&](const Words* words) {
            return words->logo.isEmpty() && words->rotation == 0 && words->place.intersects(line) &&
                   line.top() < words->place.center().y() && words->place.center().y() < line.bottom();
        };
        // A logo that the slide still shows needs no place, so the words then look for one alone.
        // The pointers returned lead into m_logos and hold only while it is unchanged.
        if (!logo.isCut && !isAcross(logo.frame, slide.size()) && std::ranges::any_of(block, isInLine) &&
            !isShownOn(slide, logo.source))
            logos.push_back(&logo);
    }
    return logos;
}

// Lines that stand together move together.
QHash<QByteArray, KeptLogos::Names> KeptLogos::restoreWords(_Slide& slide, bool ofLostLogos) const
{
    constexpr double furthest = 36; // points; a name alone may find a place nearer to where it was
    QHash<QByteArray, Names> names;
    std::vector<const Words*> missing, lost;
    // ofLostLogos chooses between words whose logo is no longer shown and all others, so a call
    // with each value covers both. Texts that the slide already says are left out.
    for (const Words& words : m_words)
        if (const bool hasLostLogo = !words.logo.isEmpty() && !isShownOn(slide, words.logo);
            hasLostLogo == ofLostLogos && !saysOn(slide, words.text))
            missing.push_back(&words);
    // An unchanged place sends the words on to the blocks below, an empty one drops them, and any
    // other is written at once, before the taken places are read.
    for (const Words* words : missing) // both marks of a quote may be the same sign
        if (const QRectF place = placeAtQuote(words->place, words->quote, slide); place == words->place)
            lost.push_back(words);
        else if (!place.isEmpty())
            write(*words, place, slide);
    while (!lost.empty()) {
        std::vector<const Words*> block{lost.back()};
        lost.pop_back();
        QRectF around = block.front()->place;
        const auto isNear = [&](const Words* words) {
            return words->place.intersects(around.adjusted(-near, -near, near, near));
        };
        // The search starts over after each find, because the block has grown. From a line at 540
        // to 550 it reaches up to 525 and takes one at 520 to 530, then reaches 505 and takes one
        // at 500 to 510.
        for (auto next = lost.begin(); (next = std::ranges::find_if(lost, isNear)) != lost.end(); lost.erase(next)) {
            block.push_back(*next);
            around |= (*next)->place;
        }
        // Read anew for each block, since the boxes of the block before are on the slide by now.
        std::vector<QRectF> taken = takenPlaces(slide);
        const auto isUpper = [&](const QRectF& one) { return one.center().y() < slide.size().height() / 2; };
        for (const Logo& logo : m_logos) // which come next, at the other end of the page
            if (!isAcross(logo.frame, slide.size()) && isUpper(logo.frame) != isUpper(around))
                taken.push_back(logo.frame);
        const auto placeFor = [&](const QRectF& one) {
            const bool isCrossed =
                std::ranges::any_of(largeDiscs(slide), [&](const Disc& disc) { return isAcrossEdge(one, disc); });
            return isCrossed ? freePlaceOffDiscs(one, slide, taken, 1) : freePlace(one, slide.size(), taken, 1);
        };
        // The new place of the rectangle around, which may be the block alone or the block with
        // its logos; empty if neither fits.
        std::optional<QRectF> whole;
        if (const std::vector<const Logo*> logos =
                ofLostLogos ? std::vector<const Logo*>() : logosInLineWith(block, slide);
            !logos.empty()) {
            QRectF sign = around;
            for (const Logo* logo : logos)
                sign |= logo->frame;
            const std::optional<QRectF> place = placeFor(sign);
            const QPointF way = place ? place->topLeft() - sign.topLeft() : QPointF();
            // The longer of the two ways counts: 30 across and 36 down is accepted, 40 down alone
            // is not, and the block then looks for a place without its logos and without this
            // limit.
            if (place && std::max(std::abs(way.x()), std::abs(way.y())) <= furthest) {
                whole = place;
                around = sign;
                Names moved{{}, way};
                for (const Words* words : block)
                    moved.words.insert(words->text);
                // The logos are not moved here. The caller gets, for each source, the names that
                // went with it and the way they took.
                for (const Logo* logo : logos)
                    names.insert(logo->source, moved);
            }
        }
        if (!whole)
            whole = placeFor(around);
        // Texts beside the block follow only a purely vertical move. This comes before the block
        // is written, so its own new boxes are not moved a second time.
        if (whole && whole->left() == around.left() && whole->top() != around.top()) {
            std::vector<QRectF> lines;
            std::ranges::transform(block, std::back_inserter(lines), &Words::place);
            moveTextsInLine(lines, whole->top() - around.top(), slide);
        }
        // With a common place the lines keep their arrangement; without one each looks for its
        // own, and a line that finds none is not written.
        for (const Words* words : block)
            if (const std::optional<QRectF> place = whole ? words->place.translated(whole->topLeft() - around.topLeft())
                                                          : freePlace(words->place, slide.size(), taken, 1))
                write(*words, *place, slide);
    }
    return names;
}

void KeptLogos::restoreWordsOn(const Logo& logo, const QRectF& place, _Slide& slide) const
{
    // The words follow their logo: if it goes from (40, 500) to (60, 480), they move 20 right and
    // 20 up. The recorded colour is set last and replaces what write chose for legibility.
    for (const Words& words : m_words)
        if (words.logo == logo.source && !saysOn(slide, words.text))
            if (Shape* copy = write(words, words.place.translated(place.topLeft() - logo.frame.topLeft()), slide))
                copy->textFrame().textRange().font().setColor(drawing::Color::fromQColor(QColor(words.color)));
}

void KeptLogos::keepMarksAtQuotes(_Slide& slide) const
{
    std::vector<Shape*> marks = slide.shapes().range().shapes();
    std::erase_if(marks, [](Shape* mark) { return mark->tags().value(theme_color::keptLogoTag) != wordsTag; });
    // The first pass moves nothing; it lets marks already due at their recorded place claim a box,
    // so that the second cannot pull that box away to the other end.
    for (const bool moves : {false, true}) // those at both ends may be the same sign, and each takes one
        for (const Words& words : m_words) {
            const QRectF place = words.quote.words.isEmpty() ? QRectF() : placeAtQuote(words.place, words.quote, slide);
            if (place.isEmpty() || (place != words.place) != moves)
                continue;
            const QRectF frame = words.frame.translated(place.topLeft() - words.place.topLeft());
            // Boxes with the same text come to the front, and others begins where they end. If the
            // nearest search returns that position, there is no such box left.
            const auto others = std::ranges::partition(
                marks, [&](const Shape* mark) { return wordsOf(mark->drawing()) == words.text; });
            const auto nearest = std::ranges::min_element(marks.begin(), others.begin(), {}, [&](const Shape* mark) {
                return QLineF(mark->frame().center(), frame.center()).length();
            });
            if (nearest == others.begin())
                continue;
            if (moves)
                (*nearest)->setFrame(frame);
            // A claimed box leaves the list, so two equal marks cannot both take it.
            marks.erase(nearest);
        }
}

HRESULT KeptLogos::keepWordsReadable(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        // Any value of the tag will do here, not just the one for words, as long as the shape has
        // text.
        if (!shape->drawing().hasText() || !shape->tags().contains(theme_color::keptLogoTag))
            continue;
        // Taken before keepNewTextsReadable can change the colours, and noted only if that
        // succeeded. The first failure ends the loop and leaves the remaining shapes as they are.
        const OwnColors own(*shape); // the next look begins with them
        HRESULT code = keepNewTextsReadable(slide, ShapeRange({shape}));
        if (succeeded(code))
            code = own.note();
        if (failed(code))
            return code;
    }
    return S_OK;
}
