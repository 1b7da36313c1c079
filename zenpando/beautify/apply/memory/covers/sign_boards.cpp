/*
 * Copies the filled shapes behind a sign from the former slide or its layout to the new slide,
 * scaled to the sign's letters there and placed right behind it. Signs of both slides are matched
 * by their text, and one that already has a board is passed over. Before copying, the words may be
 * lowered and the sign enlarged, and the board is then tried at shrinking sizes until it keeps
 * clear of other text. If none fits, these changes are undone together and the sign stays without
 * a board. Copies carry a tag, by which the next run finds them on the slide.
 */
#include "zenpando/beautify/apply/memory/covers/sign_boards.h"

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/covers/regained_gaps.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable_texts.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <optional>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QString boardTag = QStringLiteral("BOARD_OF_SIGN"); // on those that have come along before

std::vector<Shape*> boardsFrom(_Slide& slide)
{
    std::vector<Shape*> boards = slide.shapes().range().shapes();
    std::erase_if(boards, [](Shape* shape) { return !shape->tags().contains(boardTag); });
    return boards;
}

std::vector<Shape*> signsOf(_Slide& slide)
{
    std::vector<Shape*> signs = slide.shapes().range().shapes();
    std::erase_if(signs, [](const Shape* shape) {
        return !isShown(*shape) || !shape->drawing().hasText() ||
               !colored::isMarkOfSign(shape->drawing().textBody()->text());
    });
    return signs;
}

// Letters 30 high take a shape below 150 in height, which keeps the large grounds of a page from
// passing for a board.
bool isBoardOf(const QRectF& sign, Shape& shape)
{
    constexpr double largest = 5; // times as high as the letters
    return isShown(shape) && !shape.isPlaceholder() && !shape.drawing().hasText() && shape.fill() &&
           seenFrame(shape).contains(sign.center()) && shape.height() < largest * sign.height();
}

// With what is drawn around it, from the back.
std::vector<Shape*> boardBehind(const QRectF& sign, std::vector<Shape*> parts)
{
    // First the filled shapes that hold the middle of the sign give the board's extent. Then
    // whatever textless shape touches it and is no wider or higher stays too, such as an outline:
    // with a disc 80 wide, a ring of 80 comes along and one of 90 does not.
    QRectF board;
    for (Shape* shape : parts)
        if (isBoardOf(sign, *shape))
            board |= seenFrame(*shape);
    std::erase_if(parts, [&](Shape* shape) {
        const QRectF frame = seenFrame(*shape);
        return !isShown(*shape) || shape->isPlaceholder() || shape->drawing().hasText() || !frame.intersects(board) ||
               frame.width() > board.width() || frame.height() > board.height();
    });
    return board.isEmpty() ? std::vector<Shape*>() : parts;
}

// Its letters stay as large as they are; the board may be a little smaller than it was around them.
std::optional<QRectF> roomFor(const QRectF& board, const QRectF& former, const Shape& sign)
{
    // With former letters 32 high, present ones 14 and a board of 80, the first try is 80 * 14 /
    // 32 = 35 wide. The last tries go down to about two thirds of that.
    constexpr double smallest = 0.65, step = 0.05;
    constexpr double air = 0.1; // of a line, above and below its letters
    const QRectF letters = shapeWordBounds(sign), page({}, sign.page().size());
    std::vector<QRectF> taken;
    for (const Shape* shape : sign.page().shapes().range())
        if (shape != &sign && isShown(*shape) && shape->drawing().hasText()) {
            const QRectF words = shapeWordBounds(*shape);
            const double line = words.height() / std::max(1, shape->textFrame().textRange().lineCount());
            taken.push_back(words.adjusted(0, air * line, 0, -air * line));
        }
    for (double part = 1; part >= smallest; part -= step) {
        const double scale = part * letters.height() / former.height();
        // The board keeps its offset from the middle of the letters, scaled like its size, so a
        // sign that stood off centre on it does so again.
        const QRectF room(letters.center() + scale * (board.topLeft() - former.center()), scale * board.size());
        if (page.contains(room) &&
            std::ranges::none_of(taken, [&](const QRectF& words) { return words.intersects(room); }))
            return room;
    }
    return {};
}

// A design has the words of an end high on the page, and knows of no board above them.
void keepOffHead(_Slide& slide, const Shape& sign, const QRectF& board, const QRectF& letters, _Slide& former)
{
    constexpr double rim = 0.1; // of the page's height
    const QRectF now = shapeWordBounds(sign);
    // Where the top of a full-size board would come. With equal letters in both looks, their
    // middle at 35 and a board that began 40 above it, that is -5, which lacks 59 to the rim of 54
    // on a page 540 high. A board that began above the rim before only has to get back to its
    // former top.
    const double top = now.center().y() + now.height() / letters.height() * (board.top() - letters.center().y());
    if (const double lack = std::min(board.top(), rim * slide.size().height()) - top; lack > 0)
        lowerToWordsBelow(former, slide, lack);
}

// None where other words come first.
QRectF titleBelow(const Shape& sign)
{
    // The nearest text that begins under the letters decides. An empty result also keeps
    // regainSizeAboveTitle from trying any size.
    const QRectF letters = shapeWordBounds(sign);
    const Shape* next = nullptr;
    QRectF place;
    for (const Shape* shape : sign.page().shapes().range())
        if (const QRectF words = shapeWordBounds(*shape);
            shape != &sign && isShown(*shape) && shape->drawing().hasText() && words.top() > letters.bottom() &&
            (!next || words.top() < place.top())) {
            next = shape;
            place = words;
        }
    return next && next == titlePlaceholderOf(sign.page().shapes()) ? place : QRectF();
}

// Designs take the sign for a small line above the title. There it is as large as it was, as far as its board has room,
// and this begins where the title does.
void regainSizeAboveTitle(Shape& sign, const QRectF& board, const QRectF& former)
{
    constexpr double gap = 8, rim = 0.1, step = 0.1, hardly = 1.05; // points, of the page's height
    const QRectF below = titleBelow(sign);
    // Letters that went from 32 to 14 have lost a factor of 2.29. The board is tried at its full
    // former size first, then at 2.19 / 2.29 of it and so on; where the loss is 5 percent or less,
    // nothing is tried.
    const double lost = former.height() / shapeWordBounds(sign).height();
    const bool isAtLeft = sign.textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    const float size = sign.textFrame().textRange().font().size();
    const auto takeSize = [&](double growth) {
        QRectF place({}, board.size() * growth / lost);
        place.moveCenter(shapeWordBounds(sign).center());
        place.moveBottom(below.top() - gap);
        if (isAtLeft)
            place.moveLeft(below.left());
        if (place.top() < rim * sign.page().size().height())
            return E_FAIL;
        if (const HRESULT code = sign.textFrame().textRange().font().setSize(float(size * growth)); failed(code))
            return code;
        // Where the letters belong on the enlarged board. Their bounds are read again after the
        // size is set, as the old ones would put them off the middle.
        const QPointF middle = place.center() + (former.center() - board.center()) * growth / lost;
        const HRESULT code = sign.setFrame(sign.frame().translated(middle - shapeWordBounds(sign).center()));
        return failed(code) || roomFor(board, former, sign) ? code : E_FAIL;
    };
    auto& steps = static_cast<_Slide&>(sign.page()).presentation().transactionTool();
    // From large to small, so the first that succeeds is the largest that fits. A failed try is
    // undone with its step, and the next one starts from the size read at the beginning.
    for (double growth = lost; growth > hardly && !below.isEmpty(); growth -= step)
        if (succeeded(steps.change([&] { return takeSize(growth); })))
            return;
}

HRESULT putBehind(Shape& sign, const QRectF& former, const std::vector<Shape*>& board, _Slide& formerSlide)
{
    _Slide& slide = static_cast<_Slide&>(sign.page());
    QRectF all;
    for (Shape* part : board)
        all |= seenFrame(*part);
    std::optional<QRectF> room;
    // The order counts: the words are lowered first, then the sign grows in the room gained, and
    // the board is fitted to where the sign ends up.
    slide.presentation().transactionTool().change([&] {
        keepOffHead(slide, sign, all, former, formerSlide);
        regainSizeAboveTitle(sign, all, former);
        room = roomFor(all, former, sign);
        return room ? S_OK : E_FAIL;
    });
    if (!room)
        return S_FALSE;
    ShapeRange copies;
    HRESULT code = ShapeRange(board).copyTo(slide, ShapeRange::TargetLook, &copies);
    for (Shape* copy : copies) {
        if (!failed(code))
            code = copy->setFrame(mapRectBetweenFrames(copy->frame(), *room, all));
        // A copy takes the sign's position and pushes the sign one up. The position is read anew
        // for the next copy, so that one lands above the first and the parts keep their order from
        // the back, all below the sign.
        if (!failed(code))
            code = copy->setZOrderPosition(sign.zOrderPosition());
        if (!failed(code))
            code = copy->tags().add(boardTag, QStringLiteral("1"));
    }
    return failed(code) ? code : keepNewTextsReadable(slide, ShapeRange({&sign}));
}

} // namespace

HRESULT bringSignBoards(_Slide& former, _Slide& now)
{
    // Boards that came along in an earlier look lie on the slide itself and go before those of its
    // layout, which may belong to another design.
    std::vector<Shape*> drawn = boardsFrom(former);
    if (drawn.empty() && former.layout() && former.displayMasterShapes() != TriFalse)
        drawn = former.layout()->shapes().range().shapes();
    // Removed before the signs are looked at, since a board left here would count as the sign's
    // own and keep the right one away.
    if (const std::vector<Shape*> left = boardsFrom(now); !left.empty())
        if (const HRESULT code = ShapeRange(left).remove(); failed(code))
            return code;
    const std::vector<Shape*> signs = signsOf(now);
    for (const Shape* before : signsOf(former)) {
        const QRectF letters = shapeWordBounds(*before);
        const std::vector<Shape*> board = boardBehind(letters, drawn);
        const auto sign = std::ranges::find_if(signs, [&](const Shape* one) {
            return one->drawing().textBody()->text() == before->drawing().textBody()->text();
        });
        if (board.empty() || sign == signs.end() ||
            !boardBehind(shapeWordBounds(**sign), now.shapes().range().shapes()).empty())
            continue;
        if (const HRESULT code = putBehind(**sign, letters, board, former); failed(code))
            return code;
    }
    return S_OK;
}
