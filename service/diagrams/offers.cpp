/*
 * Ranks the designs that could hold a diagram and keeps the best of each arrangement. With words,
 * every accepted diagram design gets a trial plan, and those that can be planned compete by
 * nearness of structure, then by letter size and merit. Without words there is nothing to plan, so
 * designs must match the number of items and whether these are pictures, and they compete by
 * nearness of structure and the share of the area they fill. Both ways end in onePerStyle.
 */
#include "service/diagrams/offers.h"

#include "service/matching/choice.h"
#include "service/package/geometry.h"

#include <utility>

namespace
{

struct Candidate {
    const Design* design;
    int detour; // from the structure that was found
    double size;
    double merit;
};

// A parallel design is the nearest substitute for any other structure. Where parallel points or a
// contrast were found, a design for steps or a cycle comes last with 3; where steps were found, a
// cycle gets 2, just as a contrast does.
int detourBetween(const QString& found, const QString& structure)
{
    if (structure == found)
        return 0;
    const bool areFree = found == Structure::parallel || found == Structure::contrast;
    if (structure == Structure::parallel)
        return 1;
    if (structure == Structure::contrast)
        return 2;
    return areFree ? 3 : 2;
}

// The best of each style, in both of its forms and on both screens.
QVector<const Design*> onePerStyle(std::vector<Candidate> candidates)
{
    constexpr double pointsForMerit = 8; // so much smaller may the letters of a design be that is better by one
    const auto worth = [&](const Candidate& one) { return one.size + pointsForMerit * one.merit; };
    const auto leads = [&](const Candidate& a, const Candidate& b) {
        return std::pair(a.detour, -worth(a)) < std::pair(b.detour, -worth(b));
    };
    // Detour comes before worth, so large letters never make up for a more distant structure.
    // Within one detour, size 14 with merit 1 is worth 22 and beats size 20 with merit 0; equals
    // keep the order they came in.
    std::stable_sort(candidates.begin(), candidates.end(), leads);
    QVector<const Design*> chosen;
    QSet<QString> styles;
    for (const Candidate& candidate : candidates)
        if (const QString& style = candidate.design->arrangement; !styles.contains(style)) {
            styles.insert(style);
            chosen.append(candidate.design);
        }
    return chosen;
}

std::vector<Candidate> candidatesFor(const Designs& designs, const Draft& draft, const Reading& reading,
                                     const Stage& stage, Measure& measure, const Accepts& accepts)
{
    std::vector<Candidate> candidates;
    for (const Design& design : designs.all()) {
        if (!design.isDiagram() || !accepts(design))
            continue;
        const std::optional<Plan> plan = planSlide(draft.content, reading, design, stage, measure);
        if (!plan || plan->texts.isEmpty())
            continue;
        // The smallest letters speak for the whole design, so one cramped place lowers it.
        double smallest = 1000;
        for (const PlannedText& text : plan->texts)
            for (const PlannedParagraph& paragraph : text.paragraphs)
                smallest = std::min(smallest, paragraph.size);
        candidates.push_back({&design, detourBetween(draft.structure, design.structure), smallest, plan->merit});
    }
    return candidates;
}

} // namespace

Stage stageIn(const Draft& draft, const Room& room)
{
    Stage stage = stageOf(Theme(draft.file));
    stage.room = room.area;
    return stage;
}

QVector<const Design*> diagramsFor(const Designs& designs, const Draft& draft, const Room& room, const Accepts& accepts)
{
    const Stage stage = stageIn(draft, room);
    Measure measure;
    Reading reading = draft.reading;
    std::vector<Candidate> candidates = candidatesFor(designs, draft, reading, stage, measure, accepts);
    // The second search runs only if nothing fitted and there was a centre. The draft itself isn't
    // changed, and detours are still measured from its structure.
    if (candidates.empty() && std::exchange(reading.hasCentre, false)) // too many parts for one: it leads them
        candidates = candidatesFor(designs, draft, reading, stage, measure, accepts);
    return onePerStyle(std::move(candidates));
}

QVector<const Design*> emptyDiagramsFor(const Designs& designs, const DiagramWords& words, const Room& room)
{
    std::vector<Candidate> candidates;
    const bool wantsPictures = words.arePictures();
    for (const Design& design : designs.all()) {
        if (!design.isDiagram() || design.items != words.items.size() || (design.objectCount > 0) != wantsPictures)
            continue;
        if (!words.structure.isEmpty() && design.structure != words.structure)
            continue;
        const QRectF place = roomKeepingForm(design, design.body.size(), room.area);
        // Room::read keeps both sides of the area at 40 or more, so a room from there never
        // divides by zero.
        const double filled = areaOf(place) / areaOf(room.area);
        const int detour = wantsPictures ? 0 : detourBetween(Structure::parallel, design.structure);
        // Size is 0 for all, so within one detour the filled share decides; the extra 0.01 puts a
        // headed design that fills 0.80 ahead of another that fills 0.805.
        candidates.push_back({&design, detour, 0, filled + (design.holds == "headed" ? 0.01 : 0)});
    }
    return onePerStyle(std::move(candidates));
}
