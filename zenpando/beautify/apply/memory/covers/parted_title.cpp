/*
 * Splits a title that holds a whole cover: the former slide tells by its letter sizes where the
 * real title ends, and the text after that point moves on the present slide into a place below the
 * title. The cut is carried over as a count of letters without spaces, because breaks and sizes
 * may differ between the two slides. Words are inserted below before they are removed above.
 */
#include "zenpando/beautify/apply/memory/covers/parted_title.h"

#include "zenpando/beautify/apply/memory/covers/room_below_title.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Looks through the leaves, so a title inside a group is found too; null where no title has text.
Shape* filledTitleOf(_Slide& slide)
{
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->api().isTitle() && leaf->hasText())
            return &leaf->api();
    return nullptr;
}

int letterCount(const QString& text)
{
    return int(std::ranges::count_if(text, [](QChar letter) { return !letter.isSpace(); }));
}

// How many letters the title itself has, 0 where all of it is one.
int lengthOfTitle(const Shape& title)
{
    constexpr double clearly = 0.8;
    // Needs two breaks in a row with a letter on both sides, so one break or empty lines at the
    // end do not part a title.
    static const QRegularExpression emptyLine(QStringLiteral("(?<=\\S)\\s*[\\r\\v]\\s*[\\r\\v]\\s*(?=\\S)"));
    const TextRange words = title.textFrame().textRange();
    const QRegularExpressionMatch gap = emptyLine.match(words.text());
    const auto sizeAt = [&](int place) { return words.characters(place, 1).font().size(); };
    static const QRegularExpression lastLetter(QStringLiteral("\\S\\s*$")); // below a name as large as the title
    // Compares the last letter with the one before the gap: 20 below 40 is less than 32 and parts
    // the title, 40 below 40 does not.
    return gap.hasMatch() && sizeAt(words.text().indexOf(lastLetter)) < clearly * sizeAt(gap.capturedStart() - 1)
               ? letterCount(words.text().left(gap.capturedStart()))
               : 0;
}

// A look takes away the place that nothing was written for.
Shape* placeBelowTitle(_Slide& slide)
{
    if (const std::vector<Shape*> places = placesBelowTitle(slide); !places.empty())
        return places.front();
    for (Shape* place : slide.layout() ? slide.layout()->shapes().range() : ShapeRange())
        if (PlaceholderKind(place->placeholderKind()) == PlaceholderKind::Subtitle) {
            ShapeRange copies;
            const HRESULT code = ShapeRange({place}).copyTo(slide, ShapeRange::TargetLook, &copies);
            // The copy brings the layout's prompt along, so it is emptied before use.
            return failed(code) || failed(copies.item(1)->drawing().textBody()->setText({})) ? nullptr : copies.item(1);
        }
    return nullptr;
}

} // namespace

HRESULT partTitle(_Slide& former, _Slide& now)
{
    const Shape* before = filledTitleOf(former);
    Shape* title = filledTitleOf(now);
    const int length = before && title ? lengthOfTitle(*before) : 0;
    if (length == 0)
        return S_FALSE;
    text::TextBody& body = *title->drawing().textBody();
    const QString text = body.text();
    // The length was measured in the former title; with another number of letters it could cut in
    // the wrong place.
    if (letterCount(text) != letterCount(before->drawing().textBody()->text()))
        return S_FALSE;
    int end = 0;
    // Stops right behind the last letter of the title: 7 letters of Harvest give end 7, at the
    // first break. The equal counts above keep it within the text.
    for (int letters = 0; letters < length; ++end)
        letters += !text[end].isSpace();
    static const QRegularExpression breaks(QStringLiteral("\\s*[\\r\\v]\\s*"));
    const QString notes = text.mid(end).trimmed().replace(breaks, QStringLiteral("\r"));
    Shape* place = placeBelowTitle(now);
    if (!place)
        return S_FALSE;
    text::TextBody& below = *place->drawing().textBody();
    const bool isFilled = !below.text().trimmed().isEmpty();
    HRESULT code = below.insert(0, isFilled ? notes + '\r' : notes);
    if (succeeded(code) && isFilled) { // they stood apart
        const TextRange words = place->textFrame().textRange();
        // Paragraphs count from 1: notes with one break fill 1 and 2, so the old text begins at 1
        // + 2 = 3.
        ParagraphFormat next = words.paragraph(notes.count('\r') + 2).paragraphFormat();
        code = next.setRuleBefore(true);
        if (succeeded(code))
            code = next.setSpaceBefore(1);
    }
    // Comes last, so a failed insertion leaves the title whole.
    return failed(code) ? code : body.remove(end, -1);
}
