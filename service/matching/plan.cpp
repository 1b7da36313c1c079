#include "service/matching/plan.h"

#include "service/matching/planner.h"
#include "service/matching/suiting.h"
#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;

} // namespace

Reading readingFor(const Design& design, const SlideContent& content, const Reading& reading)
{
    if (design.rearranges)
        return reading;
    if (design.isDiagram())
        return withOnlyPoints(content, reading);
    if (isCollage(design) || isCarousel(design))
        return areCaptioned(reading) ? reading : withPicturesApart(content, reading, design.holds == "none");
    return design.holds == "none" && !reading.items.isEmpty() ? withBodyAsFigure(content, reading) : reading;
}

bool tidies(const Design& design, const SlideContent& content, const Reading& reading)
{
    return design.tidies() &&
           (!reading.items.isEmpty() ||
            std::none_of(reading.objects.begin(), reading.objects.end(),
                         [&](const SlideObject& object) { return kindOf(content, object) == Kind::Table; }));
}

QRectF roomKeepingForm(const Design& diagram, const QSizeF& drawn, const QRectF& room)
{
    const double most = diagram.rigid ? 1.15 : 1.6;
    const double wider = room.width() / room.height() / (drawn.width() / drawn.height());
    QSizeF size = room.size();
    if (wider > most)
        size.setWidth(size.width() * most / wider);
    else if (wider < 1 / most)
        size.setHeight(size.height() * wider * most);
    return centredIn(room, size);
}

std::optional<Plan> planSlide(const SlideContent& content, const Reading& reading, const Design& design,
                              const Stage& stage, Measure& measure)
{
    if (content.size.isEmpty() || !suits(design, content, reading))
        return {};
    const auto planAt = [&](Planner::Height height) {
        return Planner(content, reading, design, stage, measure).run(height);
    };
    if (design.items == 1 && design.holds == "points")
        return planAt(Planner::ByNeed);
    std::optional<Plan> best = planAt(Planner::AsDrawn);
    const double share = design.drawn.height() / design.body.height();
    if (design.objects || design.items < 2 || design.body.isNull())
        return best;
    constexpr double visibly = 1.1; // larger letters
    const auto take = [&](const std::optional<Plan>& other) {
        if (!best || !other) {
            best = best ? best : other;
            return;
        }
        const bool isLarger = other->texts.last().size > visibly * best->texts.last().size;
        if (other->merit > best->merit + (best->isTight || isLarger ? -0.04 : 0.04))
            best = other;
    };
    if (share >= 0.5 && share <= 0.92)
        take(planAt(Planner::Whole));
    if (design.own && !design.isDiagram())
        take(planAt(Planner::ByNeed));
    return best;
}
