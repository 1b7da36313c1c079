#include "zenpando/beautify/apply/memory/covers/regained_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <optional>
#include <set>

static Shape* titleOf(const std::vector<Shape*>& texts)
{
    const auto title = std::ranges::find_if(texts, &Shape::isTitle);
    return title == texts.end() ? nullptr : *title;
}

static int lineCount(const Shape& shape) // as it is seen: the former slide may be the user's own
{
    return shape.textFrame().textRange().lineCount();
}

// Its words stay where they begin, or about their middle.
static QRectF widestFrame(const Shape& title)
{
    constexpr double rim = 0.06; // of the page
    const double width = title.page().size().width(), left = rim * width, right = width - left;
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    QRectF frame = title.frame();
    if (alignment == AlignCenter) {
        const double half = std::min(frame.center().x() - left, right - frame.center().x());
        return frame.adjusted(-std::max(0.0, half - frame.width() / 2), 0, std::max(0.0, half - frame.width() / 2), 0);
    }
    if (alignment == AlignRight)
        frame.setLeft(std::min(frame.left(), left));
    else
        frame.setRight(std::max(frame.right(), right));
    return frame;
}

void regainTitleLine(_Slide& former, _Slide& now)
{
    const Shape* before = titleOf(textsOfCover(former));
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    if (title)
        title->drawing().textBody()->layoutNow();
    if (!before || !title || lineCount(*before) > 1 || lineCount(*title) < 2 ||
        before->textFrame().textRange().text().simplified() != title->textFrame().textRange().text().simplified())
        return;
    now.presentation().transactionTool().change([&] {
        const std::vector<QRectF> places = cover.places();
        const HRESULT code = title->setFrame(widestFrame(*title));
        return !failed(code) && lineCount(*title) == 1 && cover.isClear(places) ? S_OK : E_FAIL;
    });
}

static double leftOf(const Shape& shape)
{
    return shape.left() + (shape.drawing().hasText() ? shape.textFrame().marginLeft() : 0);
}

namespace
{

struct MovedTitle {
    Shape* title;
    const Shape* before;
    double former, by; // where its words began, and how far they have moved in
};

// Covers and the like have it from their design, with a rule between them.
bool isInLineWithWordsBelow(const Shape& title)
{
    constexpr double nearly = 2; // points
    return std::ranges::any_of(title.page().shapes().range(), [&](const Shape* shape) {
        return shape->isPlaceholder() && !placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) &&
               shape->drawing().hasText() && shape->top() > title.top() &&
               std::abs(leftOf(*shape) - leftOf(title)) < nearly;
    });
}

std::optional<MovedTitle> movedTitle(const SlideBeforeAndNow& slide)
{
    constexpr double least = 6, most = 30; // points; less is hardly seen
    const auto beginsAtLeft = [](const Shape& shape) {
        return shape.textFrame().textRange().paragraphFormat().alignment() == AlignLeft;
    };
    Shape* title = titleOf(slide.now->shapes().range().shapes());
    const Shape* before = title ? titleOf(slide.former->shapes().range().shapes()) : nullptr;
    if (!before || title->rotation() != 0 || !beginsAtLeft(*before) || !beginsAtLeft(*title) ||
        isInLineWithWordsBelow(*title))
        return {};
    const double by = leftOf(*title) - leftOf(*before);
    return by > least && by < most ? std::optional(MovedTitle{title, before, leftOf(*before), by}) : std::nullopt;
}

bool isInLineBelow(const MovedTitle& moved, const SlideBeforeAndNow& slide)
{
    constexpr double nearly = 2; // points
    return std::ranges::any_of(slide.now->shapes().range(), [&](const Shape* shape) {
        const Shape* own = shape == moved.title ? nullptr : slide.former->shapes().findById(shape->id());
        return own && shape->visible() != TriFalse && shape->top() > moved.title->top() &&
               std::abs(leftOf(*own) - moved.former) < nearly && std::abs(leftOf(*shape) - leftOf(*own)) < nearly;
    });
}

// More room may put a broken title on one line, which would run into a logo.
void moveBack(const MovedTitle& moved)
{
    const QRectF frame = moved.title->frame();
    moved.title->setFrame(frame.translated(-moved.by, 0));
    if (lineCount(*moved.title) > lineCount(*moved.before))
        moved.title->setFrame(frame.adjusted(-moved.by, 0, 0, 0));
}

} // namespace

void alignTitlesAgain(const std::vector<SlideBeforeAndNow>& slides)
{
    std::vector<MovedTitle> titles;
    std::set<int> lines; // that something else still begins at
    for (const SlideBeforeAndNow& slide : slides)
        if (const std::optional<MovedTitle> moved = movedTitle(slide)) {
            titles.push_back(*moved);
            if (isInLineBelow(*moved, slide))
                lines.insert(qRound(moved->former));
        }
    for (const MovedTitle& one : titles)
        if (lines.contains(qRound(one.former)))
            moveBack(one);
}
