/*
 * Counts on how many neighbouring slides something like a given shape stands. Each slide is boiled
 * down to a list with one entry for each outermost shape, and countLikeShapes compares these
 * lists. The work is put off until countFor is asked: the first question about a slide counts all
 * its outermost shapes at once, later ones read m_counts. Counts that markLikes wrote into a tag
 * go first, so a marked copy keeps the numbers of its original.
 */
#include "zenpando/document/shapes/like_shapes.h"

#include "zenpando/document/base/found_on_slides.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <cstring>

namespace BEAUTIFYDOCUMENT
{

namespace
{

int largestLetters(Shape& shape)
{
    int largest = 0;
    for (drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&shape}), Collect::Leaves))
        if (const text::TextBody* body = leaf->textBody(); body && body->hasText())
            for (int run = 0; run < body->runCount(); ++run)
                largest = std::max(largest, int(body->runProperties(body->run(run).start).size()));
    return largest;
}

SeenShape look(Shape& shape)
{
    const ShapeType type = shape.type();
    // Text boxes and freeforms are entered as AutoShape, so that these three kinds compare as one.
    const bool isPlain = type == ShapeType::TextBox || type == ShapeType::Freeform;
    const QRectF frame = shape.frame();
    QString text;
    getShapeText(&shape, &text);
    SeenShape seen{int(isPlain ? ShapeType::AutoShape : type),
                   shape.placeholderKind(),
                   frame.left(),
                   frame.top(),
                   frame.width(),
                   frame.height(),
                   text.simplified().toStdU16String(),
                   0,
                   0};
    // The first bytes of the digest stand for the picture. Without a picture atom the 0 from above
    // stays.
    if (const drawing::PictureAtomPtr picture =
            type == ShapeType::Picture ? shape.drawing().picture().blip().blipAtom() : nullptr)
        std::memcpy(&seen.picture, picture->digest().constData(), sizeof seen.picture);
    // A largest run size of 360 gives 18. Shapes without words keep 0.
    if (!seen.text.empty())
        seen.letters = largestLetters(shape) / 20.0;
    return seen;
}

// Entries keep the order of the range, as countOn matches them with the shapes by position.
SeenSlide shapesOn(_Slide& slide)
{
    SeenSlide seen;
    for (Shape* shape : slide.shapes().range())
        seen.push_back(look(*shape));
    return seen;
}

} // namespace

void markLikes(const LikeCount& likes, Shape& copy)
{
    // A count of 0 leaves no tag, so countFor would compare such a copy with the slides around it.
    if (likes.slides > 0)
        copy.tags().add(likeShapesTag, QStringLiteral("%1,%2").arg(likes.slides).arg(likes.sameText));
}

void markLikes(const ShapeRange& originals, const ShapeRange& copies)
{
    LikeShapes likes;
    // Items are numbered from 1. One LikeShapes serves all originals, so each slide is looked at
    // once.
    for (int i = 1; i <= std::min(copies.count(), originals.count()); ++i)
        markLikes(likes.countFor(*originals.item(i)), *copies.item(i));
}

LikeShapes::LikeShapes(std::vector<_Slide*> others)
    : m_others(std::move(others))
{
}

const SeenSlide& LikeShapes::seen(_Slide& slide)
{
    constexpr int mostKnown = 100;
    static FoundOnSlides<SeenSlide> known(mostKnown);
    const auto [seen, isNew] = m_slides.try_emplace(&slide);
    // The cache is shared by all instances; the pointer kept in m_slides holds the result for as
    // long as this object lives.
    if (isNew)
        seen->second = known.on(slide, shapesOn, slide.index()); // which may be written on it
    return *seen->second;
}

std::vector<_Slide*> slidesAround(_Slide& slide)
{
    Slides& slides = slide.presentation().slides();
    const int last = std::min(slides.count(), slide.index() + likenessReach);
    std::vector<_Slide*> around;
    for (int index = std::max(1, slide.index() - likenessReach); index <= last; ++index)
        around.push_back(slides.item(index));
    return around;
}

void LikeShapes::countOn(_Slide& slide)
{
    std::vector<const SeenSlide*> around;
    for (_Slide* other : slidesAround(slide))
        if (other != &slide)
            around.push_back(&seen(*other));
    // Nearer ones came with slidesAround already and would count twice.
    for (_Slide* other : m_others)
        if (std::abs(other->index() - slide.index()) > likenessReach)
            around.push_back(&seen(*other));
    // 1 for a slide of 720 x 540, and also for 960 x 540, as the smaller ratio wins.
    const double scale = std::min(slide.size().width() / 720, slide.size().height() / 540);
    const std::vector<LikeCount> counts = countLikeShapes(seen(slide), around, scale);
    size_t next = 0;
    for (const Shape* shape : slide.shapes().range())
        m_counts[shape] = counts[next++];
}

LikeCount LikeShapes::countFor(Shape& shape)
{
    if (shape.isFree() || shape.page().kind() != PageKind::Slide)
        return {};
    Shape* top = &getTopLevelShape(&shape.drawing())->api();
    // "3,1" gives 3 slides, 1 of them with the same text.
    if (const QStringList told = top->tags().value(likeShapesTag).split(','); told.size() == 2)
        return {told[0].toInt(), told[1].toInt()};
    if (!m_counts.contains(top))
        countOn(static_cast<_Slide&>(shape.page()));
    return m_counts[top];
}

} // namespace BEAUTIFYDOCUMENT
