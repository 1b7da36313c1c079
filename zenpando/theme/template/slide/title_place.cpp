#include "zenpando/theme/template/slide/title_place.h"

#include "host/document/design.h"
#include "host/document/inheritedlook.h"
#include "host/document/layoutedits.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

// The title's frame for a larger font.
QRectF widened(const TitleNote& note, float newSize, const QSizeF& page)
{
    constexpr float smallestWidened = 9;
    QRectF frame = note.frame;
    if (newSize > note.fontSize && note.fontSize > smallestWidened)
        frame.setWidth(std::min(frame.width() * (newSize + 1) / (note.fontSize - 1),
                                std::max(frame.width(), page.width() - frame.left())));
    return frame;
}

// What the theme has drawn on its layout, but for grounds.
QVector<QRectF> ornamentsOf(_Slide& slide)
{
    constexpr double groundShare = 0.5;
    QVector<QRectF> ornaments;
    const auto add = [&](SlideBase* page) {
        for (Shape* shape : page ? page->shapes().range() : ShapeRange())
            if (!shape->isPlaceholder() && !shapeCoversSlide(&shape->drawing(), groundShare))
                if (const QRectF rect = seenRect(*shape); !rect.isEmpty())
                    ornaments.append(rect);
    };
    add(slide.layout());
    if (slide.layout() && slide.layout()->displayMasterShapes() == TriTrue)
        add(slide.master());
    return ornaments;
}

// The former room, from the place that the layout has for titles to what stands around it now.
QRectF roomLeft(const TitleNote& note, const QRectF& place, const QVector<QRectF>& others,
                const QVector<QRectF>& ornaments)
{
    const QPointF middle = note.words.center();
    QRectF room = note.frame;
    if (middle.y() < place.bottom() && middle.x() > place.left()) { // in a row with the titles of other slides
        room.setLeft(std::max(room.left(), place.left()));
        room.setRight(note.alignment == AlignLeft ? place.right() : std::min(room.right(), place.right()));
    }
    // What it covered before it may go on covering.
    const auto keepOff = [&](const QRectF& one, const QRectF& former) {
        if (one.right() <= room.left() || one.left() >= room.right())
            return;
        if (one.top() >= middle.y())
            room.setBottom(std::min(room.bottom(), std::max(one.top(), former.bottom())));
        else if (one.bottom() <= middle.y())
            room.setTop(std::max(room.top(), std::min(one.bottom(), former.top())));
        else if (one.left() >= middle.x())
            room.setRight(std::min(room.right(), std::max(one.left(), former.right())));
        else if (one.right() <= middle.x())
            room.setLeft(std::max(room.left(), std::min(one.right(), former.left())));
    };
    for (const QRectF& one : ornaments)
        keepOff(one, {middle, QSizeF()});
    for (const QRectF& one : others)
        keepOff(one, note.words);
    const bool isEnough = room.width() > note.words.width() / 2 && room.height() > note.fontSize;
    return isEnough ? room : note.frame;
}

// In heights of the title's letters.
constexpr double wideGap = 2.5;
constexpr double largestBelonging = 3;

// A line below the title or between it and its list, a number or sign beside it, a band behind it.
bool belongsToTitle(const drawing::AbstractShape& other, const QRectF& frame, const TitleNote& note)
{
    constexpr int longestMark = 6; // letters
    constexpr double thin = 2;     // points
    const bool isDivider = frame.width() < thin && !other.hasText() && frame.top() < note.words.top() &&
                           frame.bottom() > note.words.bottom();
    if (frame.isNull() || (frame.height() > largestBelonging * note.fontSize && !isDivider) || !isShown(other.api()) ||
        isLogo(other.api()) || (other.hasText() && other.textBody()->text().simplified().size() > longestMark))
        return false;
    const QRectF& words = note.words;
    const double beside = std::max(frame.left() - words.right(), words.left() - frame.right());
    const double above = std::max(frame.top() - words.bottom(), words.top() - frame.bottom());
    const bool isLevel = frame.top() < words.center().y() && frame.bottom() > words.center().y();
    const bool isInColumn = frame.left() < words.right() && frame.right() > words.left();
    return (isLevel && beside < wideGap * note.fontSize) || (isInColumn && above < note.fontSize);
}

// The roof of a house below the title, say, which stays with the walls.
bool isTopOfDrawing(const drawing::AbstractShape& part, const TitleNote& note)
{
    SeenRects rects;
    std::vector<Shape*> drawn;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(part.api().page().shapes(), Collect::Leaves))
        if (!isPlainTextShape(&leaf->api()) && rects.of(leaf->api()).top() >= note.words.bottom() - 1)
            drawn.push_back(&leaf->api());
    const auto top = std::ranges::find(drawn, &part.api());
    if (top == drawn.end())
        return false;
    const double end = rects.of(**top).top() + largestBelonging * note.fontSize;
    return std::ranges::any_of(takeCluster(drawn, top, rects),
                               [&](Shape* other) { return rects.of(*other).bottom() > end; });
}

// A pin on a map or the first number of a row: those like it stand elsewhere on the slide.
bool isOneOfMarksBelow(const drawing::AbstractShape& part, const TitleNote& note)
{
    constexpr double same = 1, flat = 4; // points: a line may well be the title's
    const QRectF own = seenRect(part.api());
    return own.top() >= note.words.bottom() && own.height() > flat &&
           std::ranges::any_of(collectSlideShapes(part.api().page().shapes(), Collect::Leaves), [&](const auto* other) {
               const QRectF frame = seenRect(other->api());
               return other != &part && std::abs(frame.width() - own.width()) < same &&
                      std::abs(frame.height() - own.height()) < same && !belongsToTitle(*other, frame, note);
           });
}

bool hasBelongings(Shape& title, const TitleNote& note)
{
    return std::ranges::any_of(collectSlideShapes(title.page().shapes(), Collect::Leaves),
                               [&](const drawing::AbstractShape* other) {
                                   return &other->api() != &title && !isHeaderOrFooter(other->api()) &&
                                          belongsToTitle(*other, seenRect(other->api()), note) &&
                                          !isTopOfDrawing(*other, note) && !isOneOfMarksBelow(*other, note);
                               });
}

bool hasMoved(const QRectF& words, const TitleNote& note)
{
    const QPointF way = words.center() - note.words.center();
    const double aside = std::min(std::abs(way.x()), std::abs(words.left() - note.words.left()));
    return std::max(aside, std::abs(way.y())) > note.fontSize / 2;
}

// Of a single line, whose air is above the letters; else 0.
double middleOfLetters(const Shape& title)
{
    constexpr double middle = 0.6; // from the foot of the line, in sizes
    const TextRange text = title.textFrame().textRange();
    return text.lineCount() == 1 ? text.boundTop() + text.boundHeight() - middle * text.characters(0, 1).font().size()
                                 : 0;
}

// As it is written: a text that shrinks is shown smaller.
float statedSize(const Shape& title)
{
    return title.textFrame().textRange().font().size() / float(title.drawing().textBody()->shownFontScale());
}

void keepProportions(Shape& title, const TitleNote& note)
{
    const TextRange text = title.textFrame().textRange();
    const float size = statedSize(title);
    for (const TitleNote::Part& part : note.smallerParts)
        if (size > 0)
            text.characters(part.start, part.length).font().setSize(size * part.share);
}

// Where it was larger than the texts below it, it stays so, if there is room on its lines.
float keepAboveTexts(_Slide& slide, Shape& title, float size, const TitleNote& note)
{
    constexpr int fewestLetters = 20;
    constexpr float larger = 1.15f;
    float texts = 0;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (Shape& shape = leaf->api(); &shape != &title && isPlainTextShape(&shape) && !isHeaderOrFooter(shape) &&
                                        leaf->hasText() && leaf->textBody()->length() > fewestLetters)
            texts = std::max(texts, shape.textFrame().textRange().characters(0, 1).font().size());
    if (size <= 0 || size > texts || note.fontSize <= texts)
        return size;
    const TextRange text = title.textFrame().textRange();
    const int lines = text.lineCount();
    const float wanted = std::min(note.fontSize, larger * texts);
    text.font().setSize(wanted);
    if (text.lineCount() <= lines && title.textFrame().overflows() != TriTrue)
        return wanted;
    text.font().setSize(size);
    return size;
}

// The theme may have its titles lower than they were, close on what has stayed below them and off the line of a logo
// beside them. Only the theme's own art keeps them from their former height.
HRESULT raiseToFormerHeight(_Slide& slide, Shape& title, const TitleNote& note)
{
    constexpr double clearlyLower = 0.25; // of the title's letters
    const QRectF words = shapeWordBounds(title);
    const double middle = middleOfLetters(title);
    double way = note.middle > 0 && middle > 0 ? middle - note.middle : words.bottom() - note.words.bottom();
    double edge = 0;
    for (const QRectF& ornament : ornamentsOf(slide))
        if (ornament.left() < words.right() && ornament.right() > words.left() && ornament.bottom() <= words.top())
            edge = std::max(edge, ornament.bottom());
    way = std::min(way, words.top() - edge);
    return way > clearlyLower * note.fontSize ? title.setFrame(title.frame().translated(0, -way)) : S_OK;
}

} // namespace

Shape* titleOf(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    const auto found = std::ranges::find_if(shapes, [](const Shape* shape) {
        const Shape* source = shape->placeholderSource();
        return source && PlaceholderType(source->placeholderType()) == PlaceholderType::Title;
    });
    return found == shapes.end() ? nullptr : *found;
}

QVector<QRectF> rectsBeside(Shape& shape)
{
    QVector<QRectF> rects;
    for (drawing::AbstractShape* other : collectSlideShapes(shape.page().shapes(), Collect::Leaves))
        if (&other->api() != &shape && !isHeaderOrFooter(other->api()))
            rects.append(seenRect(other->api()));
    return rects;
}

static std::optional<TitleNote> noteOf(Shape* title)
{
    constexpr float alike = 0.95f;
    if (!title || title->textFrame().isNull())
        return {};
    const TextRange text = title->textFrame().textRange();
    TitleNote note{title->frame(), seenRect(*title), title->textFrame().anchor(), text.paragraphFormat().alignment()};
    note.ink = text.characters(0, 1).font().fill();
    note.middle = middleOfLetters(*title);
    for (int number = 1; number <= text.runCount(); ++number)
        note.fontSize = std::max(note.fontSize, text.run(number).font().size());
    for (int number = 1; number <= text.runCount(); ++number) {
        const TextRange run = text.run(number); // counts from 1
        if (const float size = run.font().size(); size > 0 && size < alike * note.fontSize)
            note.smallerParts.push_back({run.start() - 1, run.length(), size / note.fontSize});
    }
    return note;
}

std::optional<TitleNote> noteTitle(_Slide& slide)
{
    return noteOf(titleOf(slide));
}

// A plain box may have been recognised as one.
static Shape* titleOrBoxOf(_Slide& slide)
{
    if (Shape* title = titleOf(slide))
        return title;
    const ShapeRange shapes = slide.shapes().range();
    const auto box = std::ranges::find_if(shapes, [](Shape* shape) {
        return shape->drawing().hasText() && isTitleUnitType(shape->tags().value(TagKey::unitType));
    });
    return box == shapes.end() ? nullptr : *box;
}

// A line may be of several colours.
static QRectF figureWith(Shape& shape, _Slide& slide)
{
    std::vector<Shape*> drawn = slide.shapes().range().shapes();
    std::erase_if(drawn, [](const Shape* one) { return one->drawing().hasText() || one->isPlaceholder(); });
    SeenRects rects;
    QRectF figure = seenRect(shape);
    if (const auto own = std::ranges::find(drawn, &shape); own != drawn.end())
        for (Shape* part : takeCluster(drawn, own, rects))
            figure |= rects.of(*part);
    return figure;
}

bool standsByTitle(Shape& shape, _Slide& slide)
{
    constexpr double halfway = 0.5;
    const QRectF frame = figureWith(shape, slide);
    std::optional<TitleNote> title = noteOf(titleOrBoxOf(slide));
    if (!title || !QRectF({}, slide.size()).adjusted(1, 1, -1, -1).contains(frame))
        return false;
    const QRectF own = title->words;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF words = leaf->hasText() ? seenRect(leaf->api()) : QRectF();
        if ((frame & words).height() > halfway * words.height() && !frame.contains(words.center()))
            return false; // it lies behind the beginning of other words, which couldn't be read on it any more
        if (std::abs(words.center().y() - own.center().y()) < title->fontSize / 2 && words.right() < own.center().x() &&
            own.left() - words.right() < wideGap * title->fontSize)
            title->words |= words; // it may be set in several boxes
    }
    return !frame.intersects(title->words) && belongsToTitle(shape.drawing(), frame, *title);
}

HRESULT placeTitle(_Slide& slide, const TitleNote& note, bool followsLayout)
{
    constexpr double touching = 3; // points; lines of text have this much air
    Shape* title = titleOf(slide);
    if (!title)
        return S_OK;
    const QVector<QRectF> others = rectsBeside(*title);
    const bool liesOnSomething = std::ranges::any_of(others, [&](const QRectF& other) {
        return other.contains(note.words.center()) && other.width() > note.words.width() / 2;
    });

    HRESULT code = title->zOrder(Shape::ToFront);
    if (succeeded(code))
        code = dropOwnLook(*title);
    if (succeeded(code))
        code = dropOwnFrame(*title);
    if (failed(code))
        return code;
    const float size = keepAboveTexts(slide, *title, statedSize(*title), note);
    keepProportions(*title, note);
    const QRectF words = seenRect(*title).adjusted(0, touching, 0, -touching);
    const bool belongsHere = hasBelongings(*title, note);
    if (followsLayout &&
        (words.isEmpty() || (!rectIntersectsAny(words, others) && !(belongsHere && hasMoved(words, note)))))
        return words.isEmpty() ? S_OK : raiseToFormerHeight(slide, *title, note);

    Font font = title->textFrame().textRange().font();
    if (liesOnSomething) // the theme's ink is made for the theme's ground
        font.setFill(note.ink);
    title->textFrame().setAnchor(note.anchor);
    if (note.alignment != AlignMixed)
        title->textFrame().textRange().paragraphFormat().setAlignment(note.alignment);
    if (!followsLayout)
        return title->setFrame(widened(note, size, slide.size()));

    if (note.fontSize > 0 && size > note.fontSize) { // it has no more room than before
        font.setSize(note.fontSize);
        keepProportions(*title, note);
    }
    const QRectF room = roomLeft(note, title->frame(), others, ornamentsOf(slide));
    setTextFrameModes(title);
    code = title->setFrame(room);
    const double middle = middleOfLetters(*title);
    const bool isBack = room.top() == note.frame.top(); // where its line may begin higher now
    if (failed(code) || !(belongsHere || isBack) || note.middle <= 0 || middle <= 0)
        return code;
    if (!belongsHere)
        return title->setFrame(title->frame().translated(
            0, std::min(note.middle - middle, std::max(0.0, room.bottom() - shapeWordBounds(*title).bottom()))));
    // Level with what is beside it, and no closer to that.
    const double way = note.alignment == AlignLeft ? std::max(0.0, note.words.left() - seenRect(*title).left()) : 0;
    return title->setFrame(title->frame().translated(way, note.middle - middle));
}

} // namespace theme_template
