/*
 * Keeps small pictures beside the first or last line of a cover's title when the title has moved.
 * The constructor picks them by where they stood on the former slide and hides their counterparts
 * on the present one; bringBack measures both titles again, moves a picture where there is room
 * and shows it. Only ids are kept in between, so both slides must outlive the object, and the
 * former one must still hold its pictures.
 */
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

namespace
{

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

    // What stands before a title is measured from its first line, what stands behind it from its
    // last, as the lines may differ in length.
    bool isBefore(const QRectF& sign) const { return standsAt(sign, first, first.left() - sign.right()); }
    bool isBehind(const QRectF& sign) const { return standsAt(sign, last, sign.left() - last.right()); }

    // Of a sign that stood by the same words elsewhere.
    QRectF placeBeside(const TitleEnds& before, const QRectF& sign) const
    {
        const bool isAfter = before.isBehind(sign);
        const QRectF &line = isAfter ? last : first, &was = isAfter ? before.last : before.first;
        // A sign shrinks with the letters but doesn't grow with them. If the line was 40 high and
        // is now 20, a sign 30 wide and 10 behind the words becomes 15 wide and stands 5 behind
        // them.
        const double scale = std::min(1.0, line.height() / was.height());
        const auto endOf = [&](const QRectF& one) {
            return QPointF(isAfter ? one.right() : one.left(), one.center().y());
        };
        return {endOf(line) + scale * (sign.topLeft() - endOf(was)), scale * sign.size()};
    }

private:
    static bool standsAt(const QRectF& sign, const QRectF& line, double gap)
    {
        constexpr double largest = 2.5, widestGap = 0.6; // in heights of the line
        return std::max(sign.width(), sign.height()) < largest * line.height() &&
               std::abs(gap) < widestGap * line.height() && sign.top() < line.center().y() &&
               sign.bottom() > line.center().y();
    }
};

bool hidesWords(const QRectF& sign, _Slide& slide, const Shape* but = nullptr)
{
    return std::ranges::any_of(textsOfCover(slide), [&](const Shape* text) {
        return text != but && std::ranges::any_of(seenLines(text->drawing()),
                                                  [&](const QRectF& line) { return line.intersects(sign); });
    });
}

} // namespace

SignsByTitle::SignsByTitle(_Slide& former, _Slide& now)
    : m_former(former)
    , m_slide(now)
{
    const std::optional<TitleEnds> title = TitleEnds::of(former);
    // If either title shows no lines, nothing gets hidden and bringBack has nothing to do.
    if (!title || !TitleEnds::of(now))
        return;
    for (const Shape* before : former.shapes().range()) {
        Shape* same = now.shapes().findById(before->id());
        if (same && same->name() == before->name() && before->drawing().isPicture() && same->drawing().isPicture() &&
            isShown(*same) && (title->isBefore(before->frame()) || title->isBehind(before->frame())))
            m_signs.push_back(same->id());
    }
    for (const int id : m_signs)
        now.shapes().findById(id)->setVisible(false);
}

void SignsByTitle::bringBack() const
{
    const std::optional<TitleEnds> before = m_signs.empty() ? std::nullopt : TitleEnds::of(m_former);
    const std::optional<TitleEnds> title = before ? TitleEnds::of(m_slide) : std::nullopt;
    for (const int id : m_signs) {
        Shape* sign = m_slide.shapes().findById(id);
        // It may have been deleted since it was hidden.
        if (!sign)
            continue;
        if (title) {
            const QRectF place = title->placeBeside(*before, m_former.shapes().findById(id)->frame());
            Shape* words = titlePlaceholderOf(m_slide.shapes());
            // Rather on art than on words.
            const bool isBetter = hidesWords(sign->frame(), m_slide) && !hidesWords(place, m_slide, words);
            // Art at the new place is accepted only if the sign now lies on words and would there
            // meet none but the title's own. Otherwise it stays where it is.
            if (QRectF({}, m_slide.size()).contains(place) && (isBetter || isFreeOnCover(place, *sign, {words})))
                sign->setFrame(place);
        }
        sign->setVisible(true);
    }
}
