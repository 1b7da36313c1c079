/*
 * Finds one-line texts that stood in line above the title of the former slide and sets them above
 * the title of the present one. Texts are matched by their words alone, since a line may have been
 * part of a layout before and be a shape of the slide now. For each that has lost its line,
 * regainLineAboveTitle tries the former gap within limits, then the closest one: makeRoomAbove
 * first lowers the cover's words if needed, standAbove then places the line by the title's new
 * position, and isFree has the last word.
 */
#include "zenpando/beautify/apply/memory/covers/line_above_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QString wordsOf(const Shape& text)
{
    // White space is evened out, so a title broken into lines differently still matches.
    return text.textFrame().textRange().text().simplified();
}

Shape* findText(const std::vector<Shape*>& texts, const QString& words)
{
    const auto found = std::ranges::find(texts, words, [](const Shape* text) { return wordsOf(*text); });
    return found == texts.end() ? nullptr : *found;
}

// Such a line is often a part of the page, and a text of the slide only since the look has changed.
std::vector<Shape*> textsSeenOn(_Slide& slide)
{
    std::vector<Shape*> texts;
    // Goes up from the slide through its parent pages as long as each shows what is on its parent;
    // placeholders count on the slide itself only.
    for (SlideBase* page = &slide; page; page = page->displayMasterShapes() != TriFalse ? page->parentPage() : nullptr)
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves))
            if (leaf->hasText() && isShown(leaf->api()) && (page == &slide || !leaf->isPlaceholder()))
                texts.push_back(&leaf->api());
    return texts;
}

// Such as a firm's name on a button.
bool isOnOwnBox(const Shape& line)
{
    return line.fill() || line.line().isVisible();
}

QRectF placeOf(const Shape& line)
{
    return isOnOwnBox(line) ? line.frame() : shapeWordBounds(line);
}

bool isInLineAbove(const Shape& text, const Shape& title)
{
    constexpr double same = 0.01; // of the page's width
    const QRectF line = shapeWordBounds(text), heading = shapeWordBounds(title);
    const double nearly = same * title.page().size().width();
    // The line may reach down to the middle of the heading, but has to begin above it. On a page
    // 960 wide, centres or left edges less than 9.6 points apart count as in line.
    return line.bottom() <= heading.center().y() && line.top() < heading.top() &&
           (std::abs(line.center().x() - heading.center().x()) < nearly ||
            std::abs(line.left() - heading.left()) < nearly);
}

HRESULT standAboveWithBox(const Shape& title, Shape& box, double gap)
{
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    const QRectF heading = shapeWordBounds(title);
    QRectF frame = box.frame();
    frame.moveBottom(heading.top() - gap);
    if (alignment == AlignCenter)
        frame.moveLeft(heading.center().x() - frame.width() / 2);
    else if (alignment == AlignRight)
        frame.moveRight(heading.right());
    else
        frame.moveLeft(heading.left());
    return box.setFrame(frame);
}

HRESULT standAbove(const Shape& title, Shape& line, double gap)
{
    if (isOnOwnBox(line))
        return standAboveWithBox(title, line, gap);
    const TextFrame ofTitle = title.textFrame();
    TextFrame own = line.textFrame();
    // With the title's side margins, alignment and width, both texts begin at the same edge.
    own.setMargins(ofTitle.marginLeft(), own.marginTop(), ofTitle.marginRight(), own.marginBottom());
    own.textRange().paragraphFormat().setAlignment(ofTitle.textRange().paragraphFormat().alignment());
    own.textRange().font().setColor(ofTitle.textRange().characters(0, 1).font().color());
    const HRESULT code = line.setFrame({title.left(), line.top(), title.width(), line.height()});
    // The new width may wrap the words differently, so they are laid out before they are measured.
    // With the heading's words at 200, a gap of 15 and the line's words ending at 500, the line
    // moves up by 315.
    line.drawing().textBody()->layoutNow();
    line.setTop(line.top() + float(shapeWordBounds(title).top() - gap - shapeWordBounds(line).bottom()));
    return code;
}

bool isFree(const Shape& line)
{
    constexpr double rim = 0.04, gap = 3; // of the page's height, points
    const QRectF place = placeOf(line), area = place.adjusted(-gap, -gap, gap, gap);
    std::vector<QRectF> others = artBeside(line.page(), place);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(line.page().shapes(), Collect::Leaves))
        if (&leaf->api() != &line && isShown(leaf->api()))
            others.push_back(leaf->hasText() ? shapeWordBounds(leaf->api()) : seenFrame(leaf->api()));
    // Whatever contains the whole area, with its 3 points around, is ground to stand on; only what
    // cuts into it is in the way.
    return place.top() >= rim * line.page().size().height() && std::ranges::none_of(others, [&](const QRectF& other) {
               return other.intersects(area) && !other.contains(area);
           });
}

// All words of the cover may go down for it.
HRESULT makeRoomAbove(const CoverWords& cover, double needed)
{
    constexpr double rim = 0.05; // of the page's height
    const std::vector<PlacedWords> places = cover.places();
    // On a page 540 high, a line of 30 with a gap of 15 needs 27 + 45 = 72 points, so words that
    // begin at 40 go down by 32. Enough room gives S_FALSE, which the caller doesn't take for a
    // failure.
    const double lack = rim * cover.texts().front()->page().size().height() + needed - cover.place().top();
    if (lack <= 0)
        return S_FALSE;
    for (Shape* text : cover.texts())
        text->setTop(text->top() + float(lack));
    return cover.isClear(places) ? S_OK : E_FAIL;
}

} // namespace

void regainLineAboveTitle(_Slide& former, _Slide& now)
{
    constexpr double widest = 2, closest = 0.5; // in heights of the line
    const CoverWords cover(now);
    const Shape* title = nullptr;
    for (const Shape* text : cover.texts())
        if (text->isTitle())
            title = text;
    const std::vector<Shape*> formerTexts = textsSeenOn(former);
    const Shape* before = title ? findText(formerTexts, wordsOf(*title)) : nullptr;
    if (!before)
        return;
    for (Shape* line : textsSeenOn(now)) {
        const Shape* own = line == title || &line->page() != &now ? nullptr : findText(formerTexts, wordsOf(*line));
        if (!own || own == before || line->isPlaceholder() || own->textFrame().textRange().lineCount() != 1 ||
            !isInLineAbove(*own, *before) || isInLineAbove(*line, *title))
            continue;
        const double height = placeOf(*line).height();
        const double gap = shapeWordBounds(*before).top() - placeOf(*own).bottom();
        for (const double wanted : {std::clamp(gap, closest * height, widest * height), closest * height})
            if (succeeded(now.presentation().transactionTool().change([&] {
                    HRESULT code = makeRoomAbove(cover, height + wanted);
                    if (!failed(code))
                        code = standAbove(*title, *line, wanted);
                    return !failed(code) && !isFree(*line) ? E_FAIL : code;
                })))
                break;
    }
}
