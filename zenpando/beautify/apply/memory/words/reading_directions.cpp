/*
 * Remembers which paragraphs of a slide read from the right and gives them that direction back
 * once the slide has changed. The constructor fills a map from words to alignment, and a tally of
 * letters for areFromTheRight. Later keep walks the slide in the same way and looks each paragraph
 * up by its words, so it is found in whatever shape it stands by then.
 */
#include "zenpando/beautify/apply/memory/words/reading_directions.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

template<class Visit>
static void forEachParagraph(_Slide& slide, Visit visit)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        for (int number = 0; leaf->hasText() && number < leaf->textBody()->paragraphCount(); ++number) {
            const text::TextSpan span = leaf->textBody()->paragraph(number);
            // Trimmed here for both passes, so that blanks at the ends can't keep a paragraph from
            // being found again.
            if (const QString words = leaf->textBody()->text(span.start, span.length).trimmed(); !words.isEmpty())
                visit(words, *leaf->textBody(), span);
        }
}

// A logo may stand at the side where the words begin now.
static void keepOffPictures(Shape& text, _Slide& slide)
{
    constexpr double gap = 6;          // points
    constexpr double leastWidth = 0.4; // of the frame
    const QRectF place = shapeTextBounds(&text);
    QRectF frame = text.frame();
    // A picture that holds the whole frame, such as a background, is passed over, as no narrower
    // frame would get clear of it.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QRectF picture = leaf->api().frame();
            leaf->isPicture() && isShown(leaf->api()) && picture.intersects(place) && !picture.contains(frame))
            frame.setRight(std::min(frame.right(), picture.left() - gap));
    // With a frame from 100 to 500, a picture at 420 moves the right edge to 414. One at 250 would
    // leave 144 of 400, less than the least share, so the frame stays as it was.
    if (frame.width() < text.width() && frame.width() > leastWidth * text.width())
        text.setFrame(frame);
}

ReadingDirections::ReadingDirections(_Slide& slide)
{
    forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
        const text::PropertySet look = body.paragraphProperties(span.start);
        const bool isFromTheRight = look.get(text::RightToLeft) > 0;
        if (isFromTheRight)
            m_fromTheRight.insert(words, look.get(text::ParagraphAlignment));
        // Paragraphs that read from the right but are aligned left count against it, as their
        // words begin at the left. 30 letters for and 20 against leave 10; a tie or an empty slide
        // gives false.
        m_letters += (isFromTheRight && look.get(text::ParagraphAlignment) != AlignLeft ? 1 : -1) * int(words.size());
    });
}

bool ReadingDirections::areFromTheRight() const
{
    return m_letters > 0;
}

// A design can part a heading from what it says.
QHash<QString, int>::const_iterator ReadingDirections::formerOf(const QString& words) const
{
    const auto whole = m_fromTheRight.find(words);
    // Only words in a script from the right may match a part, at the start or end of a former
    // paragraph. A bare number has to match as a whole, or it could hit an unrelated text.
    return whole != m_fromTheRight.end() || !words.isRightToLeft()
               ? whole
               : std::find_if(m_fromTheRight.keyBegin(), m_fromTheRight.keyEnd(), [&](const QString& former) {
                     return former.startsWith(words) || former.endsWith(words);
                 }).base();
}

void ReadingDirections::keep(_Slide& slide, Side side) const
{
    if (m_fromTheRight.isEmpty())
        return;
    forEachParagraph(slide, [&](const QString& words, text::TextBody& body, const text::TextSpan& span) {
        const auto former = formerOf(words);
        const text::PropertySet look = body.paragraphProperties(span.start);
        if (former == m_fromTheRight.end())
            return;
        // Only what is aligned left now moves over; centred paragraphs stay centred. One that was
        // centred before and is left now goes to the right.
        const bool changesSides =
            look.get(text::ParagraphAlignment) == AlignLeft && (side == Side::Right || *former != AlignLeft);
        if (look.get(text::RightToLeft) > 0 && !changesSides)
            return;
        text::PropertySet direction(text::PropertySet::Kind::Paragraph);
        direction.set(text::RightToLeft, 1);
        if (changesSides)
            direction.set(text::ParagraphAlignment, AlignRight);
        body.apply(direction, span.start, span.length);
        // Comes after the new alignment, since it goes by where the words stand then.
        if (changesSides)
            keepOffPictures(body.owner().api(), slide);
    });
}
