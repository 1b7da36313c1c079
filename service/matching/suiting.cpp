/*
 * Answers whether the content read from a slide fits a design, without changing either. `suits`
 * first turns away whole classes of slides, then lets a rearrangement decide alone or `tidies`
 * accept at once. What remains must pass three checks: number and kind of objects, the order of
 * words and pictures, and the number, form and length of the points. Covers skip the last. The
 * helpers keep no state, but the later ones rely on non-empty lists that earlier conditions have
 * ensured.
 */
#include "service/matching/suiting.h"

#include "collage/layouts.h"
#include "service/matching/plan.h"
#include "service/matching/rearrangements.h"
#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr int fewestInTurns = 3; // pictures of a carousel
constexpr int mostInTurns = 10;
constexpr int longestHeading = 80; // in Latin letters
constexpr int longestEntry = 70;
constexpr int longestStatement = 220;

// A formula or a panorama: beside words it would be a thin strip.
bool isLowPicture(const SlideContent& content, const SlideObject& object)
{
    return kindOf(content, object) == Kind::Picture && isLowStrip(object.box, content.size);
}

bool suitsObjects(const Design& design, const SlideContent& content, const Reading& reading)
{
    const QVector<SlideObject>& objects = reading.objects;
    const bool arePictures = std::all_of(objects.begin(), objects.end(), [&](const SlideObject& object) {
        const Kind kind = kindOf(content, object);
        return kind == Kind::Picture || kind == Kind::Media;
    });
    // Either both sides have objects or neither has. Past this line there is at least one object,
    // which the calls of `first()` below need.
    if (objects.isEmpty() || design.objectCount == 0)
        return objects.isEmpty() && design.objectCount == 0;
    // A collage takes from 2 pictures up to its maximum, a carousel 3 to 10. One table or film
    // among them, or one caption, is enough to refuse.
    if (isCollage(design) || isCarousel(design))
        return objects.size() >= (isCarousel(design) ? fewestInTurns : 2) &&
               objects.size() <= (isCarousel(design) ? mostInTurns : collageMaxPictures) && !areCaptioned(reading) &&
               std::all_of(objects.begin(), objects.end(),
                           [&](const SlideObject& object) { return kindOf(content, object) == Kind::Picture; });
    if (design.takes == "video")
        return objects.size() == 1 && content.shapes[objects.first().shapes.first()].isFilm &&
               kindOf(content, objects.first()) == Kind::Media;
    const auto isLow = [&](const SlideObject& object) { return isLowPicture(content, object); };
    // On a page of 1280 by 720, a picture of 400 by 130 is low: 130 is under 144, a fifth of the
    // height, and 400 is over 325, 2.5 times its own. Without points it may still pass.
    if (!reading.items.isEmpty() && std::any_of(objects.begin(), objects.end(), isLow))
        return false;
    // The first point speaks for all: an index of 0 or more means that points and objects come in
    // pairs.
    const bool arePaired = !reading.items.isEmpty() && reading.items.first().object >= 0;
    // Pairs need a place for each object, so three pairs fit only an `objectCount` of 3. Several
    // objects without pairs fail here, even if the count agrees.
    if (design.objectCount > 1 || arePaired)
        return arePaired && design.objectCount == objects.size();
    if (design.takes == "cutout")
        return arePictures && objects.size() == 1;
    // A cover, or a design for "any", gets here with unpaired objects and is not asked for their
    // kind or number.
    return reading.isCover() || design.takes == "any" || (arePictures && objects.size() == 1);
}

// What stands above pictures and tables leads to them, and what then stands below says what follows: neither may come
// after the other, nor both to one place. Nor does a picture come between points and the words that lead to them.
bool turnsOrder(const Design& design, const SlideContent& content, const Reading& reading)
{
    const Place* object = design.place("object");
    if (!object || reading.isCover() || reading.items.isEmpty() || reading.objects.isEmpty())
        return false;
    // The objects count as one block. Words are compared with it on the slide, and places with the
    // object's place in the design, so the two coordinate systems never mix.
    QRectF objects;
    for (const SlideObject& one : reading.objects)
        objects |= one.box;
    bool leads = false, follows = false;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages()) {
            // The first part of a passage stands for its position, so each passage needs at least
            // one. With objects from 200 to 500, words that end at 180 lead and words that start
            // at 520 follow; words beside them do neither.
            const QRectF words = content.shapes[passage.parts.first().shape].seen();
            leads |= words.bottom() <= objects.top();
            follows |= words.top() >= objects.bottom();
        }
    const bool hasTextBelow = std::any_of(design.places.begin(), design.places.end(), [&](const Place& place) {
        return place.role != "object" && place.box.top() >= object->box.bottom();
    });
    // Here the lead would stay above the picture and its points go below. One text for both avoids
    // that, and points that already follow the picture on the slide are no reason to refuse.
    const bool partsFromLead = !reading.lead.isEmpty() && !holdsPassage(design) && !follows && hasTextBelow;
    return partsFromLead || (leads && (follows || hasTextBelow));
}

bool suitsItems(const Design& design, const SlideContent& content, const Reading& reading)
{
    const int count = reading.items.size();
    const auto width = [&](const Passages& passages) { return widthOf(textOf(content, passages)); };
    // It must agree both ways: a centre needs a design with one, and such a design needs a centre.
    if (reading.hasCentre != (design.structure == "centre"))
        return false;
    if (design.holds == "none")
        return count == 0;
    if (design.holds == "statement")
        return reading.isProse && count == 1 && width(reading.items.first().detail) <= longestStatement;
    if (design.holds == "prose")
        return reading.isProse;
    // A cutout design passes whatever the points are, even with none. Otherwise there must be
    // points, and prose needs a design with `objects`.
    if (design.holds == "list")
        return design.takes == "cutout" || (count > 0 && (!reading.isProse || design.objects));

    // From here on each point has its own place, so the count must match exactly. A diagram is
    // excused from the test of order, but not from the count.
    if (design.items != count || (design.ordered && !hasOrderFor(design, reading) && !design.isDiagram()))
        return false;
    // One point with a number is enough to make the slide counted; then both the reading and the
    // design must be numbered. Each point needs at least one passage here.
    const bool isCounted = !allItems(reading, [](const SlideItem& item) {
        return item.number.isEmpty() && item.passages().first().mark != Mark::Number;
    });
    if (isCounted && !(reading.isNumbered && design.numbered))
        return false;
    // A look's own agenda follows the slant or curve of its ground, which leaves no strip for further texts.
    const bool isSignature = design.arrangement == design.look.toLower();
    if (design.holds == "entries" && isSignature && !(reading.lead + reading.note).isEmpty())
        return false;
    if (design.holds == "entries")
        return allItems(reading, [&](const SlideItem& item) {
            // An entry is one line: a heading is accepted only with a separator and a single
            // detail after it. The limit is 70 for six numbered entries, but 140 for seven.
            return (item.heading.isEmpty() || (!item.separator.isEmpty() && item.detail.size() == 1)) &&
                   width(item.passages()) <= longestEntry * (reading.isNumbered && count > 6 ? 2 : 1);
        });
    if (design.holds == "headed")
        return design.isDiagram() || allItems(reading, [&](const SlideItem& item) {
                   return !item.heading.isEmpty() && width(item.heading) <= longestHeading;
               });
    // A value of `holds` that no branch above knows ends here as a refusal.
    return design.holds == "points";
}

} // namespace

bool isCollage(const Design& design)
{
    return design.kind == "collage";
}

bool isCarousel(const Design& design)
{
    return design.kind == "carousel";
}

bool areCaptioned(const Reading& reading)
{
    return (!reading.items.isEmpty() && reading.items.first().object >= 0) ||
           std::any_of(reading.objects.begin(), reading.objects.end(),
                       [](const SlideObject& object) { return !object.caption.isEmpty(); });
}

bool hasOrderFor(const Design& design, const Reading& reading)
{
    return reading.isOrdered || (reading.isNumbered && design.arrangement == "steps");
}

bool holdsPassage(const Design& design)
{
    return design.holds == "list" || design.holds == "prose";
}

bool suits(const Design& design, const SlideContent& content, const Reading& reading)
{
    if (content.hasControls) // they can't be moved
        return false;
    // A cover needs a design of its very type; other slides refuse both cover designs and tables.
    if (reading.isCover() ? design.kind != reading.type : design.holds == "cover" || design.kind == "table")
        return false;
    if (!reading.isCover() && reading.items.isEmpty() && reading.objects.isEmpty())
        return false; // an empty slide
    // A rearrangement has the last word: its refusal also ends the search, and none of the checks
    // below are made.
    if (const Rearrangement* way = rearrangementOf(design))
        return way->suits(content, reading);
    // This comes before the test for upright pages, so a design that tidies may have several
    // columns even there.
    if (tidies(design, content, reading))
        return true;
    if (content.isUpright() && (design.columns > 1 || design.arrangement == "aside") && !reading.isCover())
        return false;
    return suitsObjects(design, content, reading) && !turnsOrder(design, content, reading) &&
           (reading.isCover() || suitsItems(design, content, reading));
}
