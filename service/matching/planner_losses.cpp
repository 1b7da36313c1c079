#include "service/matching/planner.h"

#include "service/package/geometry.h"

double Planner::lossOfTitle() const
{
    constexpr double largeAnyway = 44;
    const auto title = std::find_if(m_plan.texts.begin(), m_plan.texts.end(),
                                    [](const PlannedText& text) { return text.place.role == "title"; });
    if (title == m_plan.texts.end())
        return 0;
    const double users =
        std::min(lineOf(m_content, title->paragraphs.first().parts.first()).size, largeAnyway * m_scale);
    return users > 0 ? std::max(0.0, 1 - title->size / users) : 0;
}

double Planner::lossOfLetters()
{
    const bool areNames = m_reading.isCover() && m_reading.type != "sectionTitle";
    const double largeAnyway = areNames ? 18 : 30;
    // That shows, however large they still are.
    const double muchSmaller = m_stage.isOwn() ? 0.9 : 0.7;
    // Less so in lines that are as long as the user's.
    constexpr double longLines = 0.8, largeInLongLines = 22;
    constexpr int leastOfLine = 30; // few letters can be what counts: a figure, a word of thanks
    double letters = 0, lost = 0, smaller = 0;
    for (const PlannedText& text : m_plan.texts)
        for (const PlannedParagraph& paragraph : text.paragraphs) {
            const double users = lineOf(m_content, paragraph.parts.first()).size;
            if (users <= 0 || text.place.role == "title" || text.place.role == "note")
                continue;
            const double share = paragraph.size / users;
            const double kept = share < muchSmaller && !areNames
                                    ? share
                                    : std::max(share, std::min(1.0, paragraph.size / m_scale / largeAnyway));
            const int length = std::max(leastOfLine, textOf(m_content, paragraph.parts).size());
            letters += length;
            lost += length * std::max(0.0, 0.95 - kept);
            const double width = m_content.shapes[paragraph.parts.first().shape].box.width();
            const bool isLong = text.place.box.width() >= longLines * width;
            smaller += length * (isLong && share >= longLines && paragraph.size >= largeInLongLines * m_scale
                                     ? 0
                                     : 1 - std::min(1.0, kept));
        }
    const double mean = letters > 0 ? lost / letters : 0;
    m_plan.smaller = m_reading.isCover() || letters == 0 ? 0 : m_stage.isOwn() ? smaller / letters : mean;
    // Small letters beside free room.
    const bool leavesRoom = mean > 0.05 && !m_design.objects && !m_room.isEmpty() && !m_design.drawn.isNull();
    const double used = leavesRoom ? m_plan.body.mapRect(m_design.drawn).height() / m_room.height() : 1;
    return 1.5 * mean + 0.5 * std::max(0.0, 0.75 - used);
}

// A figure or a word that stands out among the texts, and wouldn't afterwards.
bool Planner::losesEmphasis() const
{
    constexpr double much = 1.4;
    constexpr double little = 1.2;
    QVector<std::pair<double, const PlannedParagraph*>> all; // by the user's size
    QVector<double> sizes;
    for (const PlannedText& text : m_plan.texts)
        for (const PlannedParagraph& paragraph : text.paragraphs)
            if (const double users = lineOf(m_content, paragraph.parts.first()).size;
                users > 0 && text.place.role != "title" && text.place.role != "heading" && text.place.role != "lead") {
                all += {users, &paragraph};
                sizes += paragraph.size;
            }
    if (all.size() < 2)
        return false;
    std::sort(sizes.begin(), sizes.end());
    std::sort(all.begin(), all.end());
    const double usual = all[(all.size() - 1) / 2].first, now = sizes[sizes.size() / 2];
    return std::any_of(all.begin(), all.end(), [&](const auto& one) {
        return one.first > much * usual && one.second->size < little * now && one.second->boldParts == 0;
    });
}

double Planner::lossOfObjects()
{
    constexpr double large = 0.15; // of the page; small pictures are ornaments of their points
    double all = 0, loss = 0;
    for (const SlideObject& object : m_reading.objects)
        all += areaOf(object.box);
    for (const PlannedObject& object : qAsConst(m_plan.objects)) {
        const double own = std::max(1.0, areaOf(m_reading.objects[object.object].box));
        const double weight = std::min(1.0, all / (large * m_content.size.width() * m_content.size.height()));
        const double scale = std::sqrt(areaOf(object.box) / own);
        if (object.table) {
            const double users = m_content.shapes[m_reading.objects[object.object].shapes.first()].cellSize;
            if (users > 0)
                m_plan.leastScale = std::min(m_plan.leastScale, object.table->size / users);
            continue;
        }
        loss += weight * own / std::max(1.0, all) * 1.5 * std::max(0.0, 0.97 - scale);
        if (weight >= 1)
            m_plan.leastScale = std::min(m_plan.leastScale, scale);
    }
    return loss;
}

// The points stood above the objects, or at their left, and would follow them, or the other way round.
bool Planner::turnsOrder() const
{
    if (m_reading.items.isEmpty() || m_reading.objects.isEmpty() || m_reading.items.first().object >= 0)
        return false;
    QRectF texts, objects, textsNow, objectsNow;
    for (const PlannedText& text : m_plan.texts)
        if (text.place.role != "title")
            for (const PlannedParagraph& paragraph : text.paragraphs) {
                texts |= m_content.shapes[paragraph.parts.first().shape].seen();
                textsNow |= text.place.box;
            }
    for (const PlannedObject& object : m_plan.objects) {
        objects |= m_reading.objects[object.object].box;
        objectsNow |= object.box;
    }
    const auto isAbove = [](const QRectF& one, const QRectF& other) {
        return one.bottom() < other.center().y() && one.center().y() < other.top();
    };
    const auto isLeft = [](const QRectF& one, const QRectF& other) {
        return one.right() < other.center().x() && one.center().x() < other.left();
    };
    return (isAbove(texts, objects) && isAbove(objectsNow, textsNow)) ||
           (isAbove(objects, texts) && isAbove(textsNow, objectsNow)) ||
           (isLeft(texts, objects) && isLeft(objectsNow, textsNow)) ||
           (isLeft(objects, texts) && isLeft(textsNow, objectsNow));
}
