#include "zenpando/document/shapes/like_shapes.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <QRegularExpression>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int reach = 6;     // slides to either side; more would cost more in long decks
constexpr double nearby = 8; // points, on a slide of the usual size
constexpr double likeWidth = 0.1;
constexpr double likeHeight = 0.25; // boxes grow with their words
constexpr double likeLetters = 0.1;

constexpr int fewestSlides = 2; // that show a habit
constexpr int longestTitle = 130;
constexpr double smallShare = 0.04; // of the slide
constexpr double edgeZone = 0.16;   // of each side

bool isCount(const QString& text)
{
    static const QRegularExpression counts(QStringLiteral("^(part|chapter|section|no)?[\\s.]*[\\dIVX]{1,3}[.、]?$"),
                                           QRegularExpression::CaseInsensitiveOption);
    return counts.match(text).hasMatch();
}

bool isAbout(double one, double other, double share)
{
    return std::abs(one - other) <= share * std::max(one, other);
}

int largestLetters(Shape& shape)
{
    int largest = 0;
    for (drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&shape}), Collect::Leaves))
        if (const text::TextBody* body = leaf->textBody(); body && body->hasText())
            for (int run = 0; run < body->runCount(); ++run)
                largest = std::max(largest, int(body->runProperties(body->run(run).start).size()));
    return largest;
}

} // namespace

LikeShapes::Seen LikeShapes::look(Shape& shape)
{
    const ShapeType type = shape.type();
    const bool isPlain = type == ShapeType::TextBox || type == ShapeType::Freeform;
    Seen seen{&shape, int(isPlain ? ShapeType::AutoShape : type), shape.placeholderKind(), shape.frame(), {}, 0, {}};
    if (type == ShapeType::Picture)
        seen.picture = shape.drawing().picture().blip().blipAtom();
    getShapeText(&shape, &seen.text);
    seen.text = seen.text.simplified();
    if (!seen.text.isEmpty())
        seen.letters = largestLetters(shape);
    return seen;
}

bool LikeShapes::areAlike(const Seen& one, const Seen& other, double scale)
{
    const bool hasWords = !one.text.isEmpty();
    if (one.kind != other.kind || one.placeholder != other.placeholder || hasWords == other.text.isEmpty())
        return false;
    if (one.picture) // equal data is shared; a photo that is small here and large there is content
        return one.picture == other.picture && isAbout(one.box.width(), other.box.width(), likeWidth) &&
               isAbout(one.box.height(), other.box.height(), likeWidth);
    const auto isNear = [&](double a, double b) { return std::abs(a - b) <= nearby * scale; };
    if (!isNear(one.box.top(), other.box.top()) || !isAbout(one.box.height(), other.box.height(), likeHeight))
        return false;
    const bool isLeft = isNear(one.box.left(), other.box.left());
    if (!hasWords)
        return isLeft && isAbout(one.box.width(), other.box.width(), likeWidth);
    return isAbout(one.letters, other.letters, likeLetters) &&
           (isLeft || isNear(one.box.center().x(), other.box.center().x()) ||
            isNear(one.box.right(), other.box.right()));
}

// Slides that grow step by step repeat each other's content, with the headline, which doesn't make ornaments of it.
// Where each has words of its own, a common headline and the line below it are no content yet.
bool LikeShapes::isStageOf(const Page& one, const Page& other)
{
    constexpr int mostAround = 3;
    const auto isOn = [](const Page& page, const Seen& shape) {
        return std::any_of(page.begin(), page.end(), [&](const Seen& seen) { return seen.text == shape.text; });
    };
    int all = 0, same = 0, repeated = 0;
    const Seen* headline = nullptr;
    for (const Seen& shape : one) {
        if (shape.text.isEmpty())
            continue;
        const bool isRepeated = isOn(other, shape);
        all += shape.text.size();
        same += isRepeated ? shape.text.size() : 0;
        repeated += isRepeated;
        if (!headline || shape.letters > headline->letters)
            headline = &shape;
    }
    const auto hasOwnWords = [&](const Page& page, const Page& beside) {
        return std::any_of(page.begin(), page.end(),
                           [&](const Seen& shape) { return !shape.text.isEmpty() && !isOn(beside, shape); });
    };
    return 2 * same > all && isOn(other, *headline) &&
           (repeated > mostAround || !hasOwnWords(one, other) || !hasOwnWords(other, one));
}

const LikeShapes::Page& LikeShapes::pageOf(_Slide& slide)
{
    const auto [page, isNew] = m_pages.try_emplace(&slide);
    if (isNew)
        for (Shape* shape : slide.shapes().range())
            page->second.push_back(look(*shape));
    return page->second;
}

void LikeShapes::countOn(_Slide& slide)
{
    Slides& slides = slide.presentation().slides();
    const double scale = std::min(slide.size().width() / 720, slide.size().height() / 540);
    const Page& page = pageOf(slide);
    for (int i = std::max(1, slide.index() - reach); i <= std::min(slides.count(), slide.index() + reach); ++i) {
        const Page& other = pageOf(*slides.item(i));
        if (i == slide.index() || isStageOf(page, other))
            continue;
        for (const Seen& shape : page) {
            const auto isLike = [&](const Seen& seen) { return areAlike(shape, seen, scale); };
            const auto isSame = [&](const Seen& seen) { return seen.text == shape.text && isLike(seen); };
            const bool hasSame = std::any_of(other.begin(), other.end(), isSame);
            Count& count = m_counts[shape.shape];
            count.sameText += hasSame;
            count.slides += hasSame || std::any_of(other.begin(), other.end(), isLike);
        }
    }
}

LikeShapes::Count LikeShapes::countFor(Shape& shape)
{
    if (shape.isFree() || shape.page().kind() != PageKind::Slide)
        return {};
    const Shape* top = &getTopLevelShape(&shape.drawing())->api();
    if (!m_counts.contains(top))
        countOn(static_cast<_Slide&>(shape.page()));
    return m_counts[top];
}

std::vector<Shape*> LikeShapes::titleOf(_Slide& slide)
{
    const Page& page = pageOf(slide);
    const Seen* title = nullptr;
    const auto isHigher = [&](const Seen& one) { return !title || one.box.top() < title->box.top(); };
    for (const Seen& one : page)
        if (!one.text.isEmpty() && placeholder::isTitle(PlaceholderKind(one.placeholder)) && isHigher(one))
            title = &one;
    if (title)
        return {title->shape};

    // Large letters near the top, at one place on many slides.
    const double height = slide.size().height();
    const auto rank = [&](const Seen& one) { return one.letters / 20.0 - 0.08 * one.box.top(); };
    for (const Seen& one : page)
        if (!one.text.isEmpty() && one.text.size() <= longestTitle && !isCount(one.text) &&
            one.box.top() <= 0.8 * height && countFor(*one.shape).slides >= fewestSlides &&
            (!title || rank(one) > rank(*title)))
            title = &one;
    const auto outranks = [&](const Seen& one) {
        return one.box.top() < title->box.top() && one.letters > 1.2 * title->letters && !isCount(one.text);
    };
    if (!title || std::any_of(page.begin(), page.end(), outranks))
        return {};
    std::vector<Shape*> all{title->shape};
    for (const Seen& one : page) {
        const double gap = std::max(one.box.left() - title->box.right(), title->box.left() - one.box.right());
        const bool isOnItsRow = std::abs(one.box.center().y() - title->box.center().y()) < title->box.height() / 2;
        if (&one != title && !one.text.isEmpty() && isOnItsRow && gap < 0.1 * slide.size().width() &&
            (isCount(one.text) || (one.box.left() > title->box.left() && one.letters <= title->letters)))
            all.push_back(one.shape);
    }
    return all;
}

std::vector<Shape*> LikeShapes::ornamentsOf(_Slide& slide)
{
    const QRectF whole(QPointF(), slide.size());
    const double x = edgeZone * whole.width(), y = edgeZone * whole.height();
    std::vector<Shape*> ornaments;
    for (const Seen& one : pageOf(slide)) {
        const QRectF shown = one.box & whole;
        const bool isSmall = shown.width() * shown.height() < smallShare * whole.width() * whole.height();
        const bool isAtEdge =
            !whole.adjusted(1, 1, -1, -1).contains(one.box) || !whole.adjusted(x, y, -x, -y).contains(one.box.center());
        const auto type = ShapeType(one.kind);
        const bool canDecorate = type == ShapeType::AutoShape || type == ShapeType::Line ||
                                 type == ShapeType::Picture || type == ShapeType::Group;
        if (canDecorate && one.text.isEmpty() && (isSmall || isAtEdge) && countFor(*one.shape).slides >= fewestSlides)
            ornaments.push_back(one.shape);
    }
    return ornaments;
}

} // namespace BEAUTIFYDOCUMENT
