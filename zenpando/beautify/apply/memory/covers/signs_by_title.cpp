#include "zenpando/beautify/apply/memory/covers/signs_by_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

// The ends of a title that something can stand beside.
struct TitleEnds {
    QRectF first, last; // lines

    static std::optional<TitleEnds> of(_Slide& slide)
    {
        const std::vector<Shape*> texts = textsOfCover(slide);
        const auto title = std::ranges::find_if(texts, &Shape::isTitle);
        const std::vector<QRectF> lines = title == texts.end() ? std::vector<QRectF>() : seenLines((*title)->drawing());
        return lines.empty() ? std::nullopt : std::optional(TitleEnds{lines.front(), lines.back()});
    }

    bool isBefore(const QRectF& sign) const { return standsAt(sign, first, first.left() - sign.right()); }
    bool isBehind(const QRectF& sign) const { return standsAt(sign, last, sign.left() - last.right()); }

private:
    static bool standsAt(const QRectF& sign, const QRectF& line, double gap)
    {
        constexpr double largest = 2.5, widestGap = 0.6; // in heights of the line
        return std::max(sign.width(), sign.height()) < largest * line.height() &&
               std::abs(gap) < widestGap * line.height() && sign.top() < line.center().y() &&
               sign.bottom() > line.center().y();
    }
};

SignsByTitle::SignsByTitle(_Slide& former, _Slide& now)
    : m_former(former)
    , m_slide(now)
{
    const std::optional<TitleEnds> title = TitleEnds::of(former);
    if (!title || !TitleEnds::of(now))
        return;
    for (const Shape* before : former.shapes().range()) {
        Shape* same = now.shapes().findById(before->id());
        if (same && same->name() == before->name() && before->drawing().isPicture() && same->drawing().isPicture() &&
            isShown(*same) && (title->isBefore(before->frame()) || title->isBehind(before->frame())))
            m_signs.push_back({same, before});
    }
    for (const Sign& sign : m_signs)
        sign.shape->setVisible(false);
}

static bool isFree(const QRectF& place, _Slide& slide)
{
    std::vector<QRectF> taken = artBeside(slide, place);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) && !leaf->api().isTitle())
            taken.push_back(leaf->hasText() ? shapeWordBounds(leaf->api()) : seenFrame(leaf->api()));
    return QRectF({}, slide.size()).contains(place) && std::ranges::none_of(taken, [&](const QRectF& one) {
               return one.intersects(place) && !one.contains(place);
           });
}

void SignsByTitle::bringBack() const
{
    const std::optional<TitleEnds> before = m_signs.empty() ? std::nullopt : TitleEnds::of(m_former);
    const std::optional<TitleEnds> title = before ? TitleEnds::of(m_slide) : std::nullopt;
    for (const Sign& sign : m_signs) {
        const QRectF old = sign.before->frame();
        const bool isBehind = before->isBehind(old);
        const QRectF &line = isBehind ? title->last : title->first, &was = isBehind ? before->last : before->first;
        const double scale = std::min(1.0, line.height() / was.height());
        const auto endOf = [&](const QRectF& one) {
            return QPointF(isBehind ? one.right() : one.left(), one.center().y());
        };
        const QRectF place(endOf(line) + scale * (old.topLeft() - endOf(was)), scale * old.size());
        if (isFree(place, m_slide))
            sign.shape->setFrame(place);
        sign.shape->setVisible(true);
    }
}
