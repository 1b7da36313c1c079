/*
 * Shifts centred cover words to the middle of the space that drawings at their left or right leave
 * free. The page's width, less a rim, is narrowed by the drawings at the height of the words, and
 * the air that remains decides whether a move is due. Texts and the rules between them then move
 * in one step, which fails if the words are no longer clear compared with their places before.
 */
#include "zenpando/beautify/apply/memory/covers/room_beside_drawings.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// Such as the look has in the middle of them.
static std::vector<Shape*> rulesBetween(const QRectF& words, _Slide& slide)
{
    constexpr double thickest = 6, near = 2; // points
    std::vector<Shape*> rules = slide.shapes().range().shapes();
    std::erase_if(rules, [&](Shape* shape) {
        const QRectF frame = seenFrame(*shape);
        return shape->drawing().hasText() || frame.height() > thickest || !words.contains(frame) ||
               std::abs(frame.center().x() - words.center().x()) > near;
    });
    return rules;
}

void takeRoomBesideDrawings(_Slide& former, _Slide& now)
{
    constexpr double rim = 0.05, close = 0.08; // of the page's width
    const double width = now.size().width();
    const CoverWords cover(now);
    const QRectF words = cover.place();
    const auto isCentred = [](const Shape* text) {
        return text->textFrame().textRange().paragraphFormat().alignment() == AlignCenter;
    };
    // No words at all need a test of their own, as the check for centring holds for an empty list.
    if (words.isEmpty() || !std::ranges::all_of(cover.texts(), isCentred))
        return;
    // A drawing of the old look comes along as a picture.
    double left = rim * width, right = width - left;
    for (Shape* shape : now.shapes().range()) {
        const QRectF drawn = seenFrame(*shape);
        // A drawing that crosses the middle of the words is on neither side and sets no limit.
        const bool isBeside = drawn.left() > words.center().x() || drawn.right() < words.center().x();
        if (!isBeside || shape->drawing().hasText() || !isShown(*shape) || isLogo(*shape) ||
            !(shape->drawing().isPicture() || former.shapes().findById(shape->id())) || drawn.top() > words.bottom() ||
            drawn.bottom() < words.top())
            continue;
        if (drawn.left() > words.center().x())
            right = std::min(right, drawn.left());
        else
            left = std::max(left, drawn.right());
    }
    const double air = std::min(words.left() - left, right - words.right());
    // Equal margins mean that the middle of the room is still that of the page, as it is without
    // any drawing.
    if (left + right == width || air > close * width || right - left < words.width())
        return;
    // Words from 230 to 730 on a page 960 wide, with a drawing from 760, have 30 of air, less than
    // 76.8. The room is 48 to 760 with its middle at 404, so a rule goes left by 76 and the texts
    // take the full 712, where their centring does the rest.
    now.presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> before = cover.places();
        for (Shape* rule : rulesBetween(words, now))
            rule->setLeft(rule->left() + float((left + right) / 2 - words.center().x()));
        for (Shape* text : cover.texts())
            text->setFrame({left, text->top(), right - left, text->height()});
        return cover.isClear(before) ? S_OK : E_FAIL;
    });
}
