/*
 * Sets the slide's content in one design, or refuses with a reason that can be told. setInDesign()
 * finds the room on the page, setInRoom() gathers the theme, faces, table look and pictures, and
 * setAsPlanned() plans, improves the plan and writes it with compose(). Reasons are strings, and
 * an empty one means no objection. Some objections need only the reading, some a plan, and the
 * last ones read the written slide back from the file, so the order of these steps matters. m_rows
 * and m_wordsInRows carry what was learnt from one try to the next.
 */
#include "service/composing/workpiece/workpiece.h"

#include "service/composing/changes/gain.h"
#include "service/composing/changes/losses.h"
#include "service/composing/changes/meant_places.h"
#include "service/composing/changes/painted_rows.h"
#include "service/composing/page/ownlook.h"
#include "service/composing/setting/collagerecord.h"
#include "service/composing/setting/logos.h"
#include "service/composing/setting/looks.h"
#include "service/composing/setting/objects.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/workpiece/body_facts.h"
#include "service/matching/choice.h"
#include "service/matching/ranks.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr double mostLoss = 0.25;
constexpr double mostSmaller = 0.06; // letters
constexpr double leastScale = 0.85;  // of a large picture or drawing
constexpr double hardlySmaller = 0.94;
constexpr double leastOfPhoto = 0.8; // that is still shown
constexpr double nearlyAsLarge = 0.98;
constexpr double slightlyWorse = 0.05;
constexpr double gainOfPanel = 0.03; // behind texts, against larger letters and pictures
constexpr double visibleGain = 0.1;
constexpr double leastOnPanels = 0.07; // growth of letters
constexpr double footOfPanels = 0.935; // of the page's height: they leave some of it below them

// By which its last text is larger than the user's.
double growthIn(const Plan& plan, const SlideContent& content)
{
    // A plan without texts counts as neither larger nor smaller.
    double growth = 1;
    // Each text with paragraphs replaces the result, so the last one decides. Letters of 22 where
    // the user's line has 20 give 1.1; a size below 1 is taken as 1, which also avoids a division
    // by zero.
    for (const PlannedText& text : plan.texts)
        if (!text.paragraphs.isEmpty())
            growth = text.size / std::max(1.0, lineOf(content, text.paragraphs.first().parts.first()).size);
    return growth;
}

} // namespace

// Empty when there is nothing to say against it.
QString Workpiece::problemIn(const Reading& reading) const
{
    // The tests run in turn and the first that applies gives the reason. They need the reading and
    // the design but no plan, so they can come before the costly steps.
    if (featureOf(*m_design) == Feature::wholeSlide && isTypedInPlace(m_content, reading))
        return "its lines stay where they were typed";
    // Without points, cards have only the drawing to stand behind. Its shapes are gathered from
    // all objects and compared with the theme's first background colour.
    if (m_design->arrangement == "carded" && reading.items.isEmpty()) {
        const Theme users(*m_file);
        QVector<int> drawn;
        for (const SlideObject& object : reading.objects)
            drawn += object.shapes;
        if (hasPatches(m_content, drawn, users, users.color("bg1")))
            return "parts of the drawing would show as patches";
    }
    if (isForOwnLook(*m_design) && isOneMessage(*m_file, m_content, reading))
        return "its lines are one message";
    if (isForOwnLook(*m_design) && hasLineOfHeadline(m_content, reading))
        return "a line would leave its headline";
    if (isForOwnLook(*m_design) && hasItemWithoutWords(m_content, reading))
        return "a few signs would get a panel";
    if (isForOwnLook(*m_design) && hasColouredParts(m_content, reading, Theme(*m_file)))
        return "its parts would lose their colours";
    if (featureOf(*m_design) == Feature::wholeSlide && announcesObjects(m_content, reading))
        return "what its lines announce would stand elsewhere";
    if (featureOf(*m_design) == Feature::wholeSlide && isPointedAt(m_content, reading))
        return "an arrow would lead nowhere";
    if (featureOf(*m_design) == Feature::wholeSlide && hasRemark(m_content, reading))
        return "a remark would become a point";
    // Without points there are no notes that a caption could be taken for.
    if (isForOwnLook(*m_design) && !reading.items.isEmpty() && !captionsAmongNotes(m_content, reading).isEmpty())
        return "a caption would leave its picture";
    if (losesLink(m_content, reading, isForOwnLook(*m_design)))
        return "a link would be lost";
    // What problemInLook() objects to matters only where the slide takes on another look and
    // everything on it has to be kept.
    return isForOwnLook(*m_design) || !mustKeepAll() ? QString() : problemInLook(reading);
}

QString Workpiece::problemInLook(const Reading& reading) const
{
    // Looks at the slide's own background element; one that comes from its layout or master isn't
    // seen here.
    if (!descendants(m_file->root(m_file->slide()).child("p:cSld").child("p:bg"), "a:blip").empty())
        return "the picture behind it would be lost";
    if (reading.isCover() && isMoreThanTitle(m_content, reading))
        return "its title is more than that";
    if (hasFigureAtEdge(*m_file))
        return "a picture of the deck's pages would be lost";
    if (reading.isCover() && hasWordsThatLeadToTitle(m_content, reading))
        return "what leads to the title would follow it";
    // On a page of 960 x 540 points this is 41472 square points: a first picture of 200 x 200 is
    // refused, one of 210 x 200 is not.
    constexpr double leastOnCover = 0.08; // of the page
    if (reading.isCover() && !reading.objects.isEmpty() &&
        areaOf(reading.objects.first().box) < leastOnCover * m_content.size.width() * m_content.size.height())
        return "a logo would become the cover's picture";
    if (!reading.isCover() && isLabelAmongOthers(m_content, reading))
        return "a label would become the headline";
    return {};
}

// What shows no photos mustn't be cut, which only the file tells. As long as no layout was chosen, it stays whole; the
// further offers would all be the same then.
std::optional<Plan> Workpiece::planCollage(const Reading& reading, Stage stage, Measure& measure) const
{
    // The stage is taken by value, so that the second try below doesn't change the caller's.
    const std::optional<Plan> plan = planSlide(m_content, reading, *m_design, stage, measure);
    // The second try is made only if cropping was on, no schema was asked for and this is the
    // offer of rank 0. Otherwise the missing plan is handed on.
    if (plan || !stage.collage.crops || !stage.collage.schema.isEmpty() || stage.collage.rank != 0)
        return plan;
    stage.collage.crops = false;
    return planSlide(m_content, reading, *m_design, stage, measure);
}

bool Workpiece::keepsSizes(const Reading& reading, const Plan& plan) const
{
    // A single object that lies within a shape the reading has spent.
    const bool isFramed = std::any_of(m_reading.spent.begin(), m_reading.spent.end(), [&](int shape) {
        const SlideShape& one = m_content.shapes[shape];
        return one.unitType == "i" && reading.objects.size() == 1 && one.box.contains(reading.objects.first().box);
    });
    constexpr double foot = 0.95; // of the page's height
    // Stays 0 without a table. The painted bounds go before the box in the file, as rows grow with
    // their words. A table that ends at 594 points on a page 540 high gives 1.1.
    double lowest = 0;            // where the rows of a table end, against that height
    for (const SlideObject& object : reading.objects)
        if (const SlideShape& one = m_content.shapes[object.shapes.first()]; one.kind == Kind::Table)
            lowest = std::max(lowest, m_users.bounds.value(idOf(one.node), one.box).bottom() / m_content.size.height());
    // The order of the cases counts. Where words are hidden or a table runs off the page,
    // shrinking is no loss and any scale will do. Next come framed objects with 0.98, then the
    // design's own tidying with 0.94, provided that a table ends above the foot. The rest may go
    // down to 0.85.
    const double least = hidesWords(m_content, reading) || lowest > 1 ? 0
                         : isFramed                                   ? nearlyAsLarge // else it would shrink each time
                         : m_design->own && lowest < foot             ? hardlySmaller // tidied, they stay as large
                                                                      : leastScale;
    // People and drawings at a photo's sides count as much as what it shows in the middle.
    const bool cutsPhotos = mustKeepAll() && std::any_of(plan.objects.begin(), plan.objects.end(), [&](auto& object) {
                                // The plan names its objects by their index in the reading, so it
                                // must have been made from this very reading.
                                const QSizeF users = reading.objects[object.object].box.size();
                                // The new form against the user's: a photo of 400 x 300 in a box
                                // of 300 x 300 gives 0.75, which is below 0.8 and counts as cut.
                                // Taking the smaller of this and its inverse treats wider and
                                // narrower boxes alike.
                                const double form = object.box.width() * users.height() /
                                                    std::max(1.0, object.box.height() * users.width());
                                return object.isCropped && std::min(form, 1 / form) < leastOfPhoto;
                            });
    // A plan has to pass all of these limits; a gain in one doesn't make up for another.
    return !cutsPhotos && plan.loss <= mostLoss && plan.smaller <= mostSmaller && plan.leastScale >= least;
}

// Where a cover says much no look has room for letters as large. The least loss is better than no offer.
bool Workpiece::isBestForCover(const Plan& plan) const
{
    constexpr double smallest = 12; // letters, on a slide of the usual size
    constexpr double same = 0.001;
    // The limit grows with the slide: at a scale of 1.5 letters below 18 are tiny.
    const auto isTiny = [&](const PlannedText& text) {
        return std::any_of(text.paragraphs.begin(), text.paragraphs.end(),
                           [&](auto& one) { return one.size < smallest * m_content.scale(); });
    };
    if (!m_reading.isCover() || plan.leastScale < leastScale ||
        std::any_of(plan.texts.begin(), plan.texts.end(), isTiny))
        return false;
    const QVector<const Design*> covers = chooseDesigns(m_designs, m_content, m_reading, {featureOf(*m_design), {}});
    Measure measure;
    // Another design beats this plan if it keeps the sizes, or if it loses less by at least the
    // tolerance. Against a loss of 0.40 one of 0.38 wins, while an equal one doesn't. Designs
    // marked as own, and those that can't be planned, don't compete.
    return std::all_of(covers.begin(), covers.end(), [&](const Design* other) {
        if (other->own)
            return true;
        // The rival is planned on the plain stage of its own theme, without the caution or the
        // order's wishes.
        const auto found = planSlide(m_content, m_reading, *other, stageOf(m_designs.themeOf(*other)), measure);
        return !found || (!keepsSizes(m_reading, *found) && found->loss > plan.loss - same);
    });
}

// Of the points, in the deck's own look. Empty where it is the theme's.
QString Workpiece::foreignFace(const Theme& theme, const Reading& reading) const
{
    const QString face = isForOwnLook(*m_design) ? bodyFace(m_content, reading) : QString();
    // An empty result tells the callers to leave the theme's face alone.
    return face == stageOf(theme).body.latin ? QString() : face;
}

Stage Workpiece::stageIn(const Theme& theme, const Reading& reading, const QRectF& room) const
{
    Stage stage = stageOf(theme);
    stage.room = room;
    stage.caution = m_caution;
    stage.collage = m_order.collage;
    // A ban on cropping wins over a collage that asks for it.
    stage.collage.crops = stage.collage.crops && !m_order.denyCrop;
    stage.collage.keepsOrder = isOneCollage(*m_file, m_content, reading);
    // Has to come before the faces are passed through installed() below, so that the deck's own
    // face is looked up too.
    if (const QString face = foreignFace(theme, reading); !face.isEmpty())
        stage.body.latin = face;
    for (Face* face : {&stage.heading, &stage.body})
        face->latin = installed(face->latin);
    // Left unset where the tables have no face to keep or the slide takes on another look.
    if (const QString face = isForOwnLook(*m_design) ? faceOfTables(m_content, reading) : QString(); !face.isEmpty())
        stage.cellFace = installed(face);
    return stage;
}

// Empty when there is nothing to say against it, or it is none.
QString Workpiece::problemOfCollage(const Reading& reading, const Stage& stage, Measure& measure) const
{
    if (m_design->kind != "collage")
        return {};
    // More than half must be photos that can be cropped: of four objects two are too few, three
    // will do. So stage.croppable must be filled by now.
    if (m_order.collagesPhotosOnly && 2 * stage.croppable.size() <= reading.objects.size())
        return "they aren't photos";
    if (!m_order.collage.isSecond || m_order.denyCrop)
        return {};
    // Plans the first collage with cropping on. If that can't be done, planCollage() falls back to
    // whole pictures for it, and the second would show the same.
    Stage first = stage;
    first.collage.crops = true;
    if (!planSlide(m_content, reading, *m_design, first, measure)) // then that one shows them whole
        return "it would be the same as the first collage";
    return {};
}

// Rather than shrink, letters take the free strip below the layout's text.
void Workpiece::reachDown(std::optional<Plan>& plan, Stage& stage, const Reading& reading, Measure& measure) const
{
    constexpr double lowest = 0.93; // of the page's height
    constexpr double visibly = 1.04;
    const auto growth = [&](const Plan& one) { return growthIn(one, m_content); };
    // With objects on the slide the strip below isn't free for letters alone, and a plan whose
    // letters are at least as large as the user's needs no more room.
    if (!isForOwnLook(*m_design) || stage.room.isEmpty() || reading.isCover() || !reading.objects.isEmpty() ||
        (plan && growth(*plan) >= 1))
        return;
    // The caller's stage stays as it is until the lower room has proved better.
    Stage lower = stage;
    lower.room = inLineWithPanels(roomForBody(*m_file, m_content, reading, m_bare, lowest), m_content, reading, m_bare);
    // Panels end at their foot line, but never higher than the room they already had.
    if (reachesFoot(lower.room, reading))
        lower.room.setBottom(std::max(stage.room.bottom(), footOfPanels * m_content.size.height()));
    const auto other = lower.room.isEmpty() ? std::nullopt : planSlide(m_content, reading, *m_design, lower, measure);
    // Without a plan any that fits is taken. Otherwise it must gain 4 %: from a growth of 0.90 it
    // has to reach 0.936. The stage changes along with the plan, since settle() goes on from the
    // room that the plan was made for.
    if (other && (!plan || growth(*other) >= visibly * growth(*plan))) {
        plan = other;
        stage = lower;
    }
}

bool Workpiece::reachesFoot(const QRectF& room, const Reading& reading) const
{
    constexpr double hardly = 1; // point
    // On a page 540 points high the foot lies at 504.9, so a room must end below 505.9 to count.
    // The spare point keeps a room that was already cut there from counting again.
    return isForOwnLook(*m_design) && standsOnPanels(*m_design) && reading.objects.isEmpty() && !reading.isCover() &&
           room.bottom() > footOfPanels * m_content.size.height() + hardly;
}

// In line with the title where that costs little. Whole decks change together, whatever it costs one of their slides.
QString Workpiece::settle(Plan& plan, const Reading& reading, const Stage& stage, bool isInDeck, Measure& measure) const
{
    const bool isOwn = isForOwnLook(*m_design);
    // A slide that falls short of the sizes may still pass as the best a cover can get. Within a
    // whole deck neither is asked.
    if (!isInDeck && !keepsSizes(reading, plan) && !isBestForCover(plan))
        return "the user's own slide shows it larger";
    Stage aligned = stage;
    // The rooms are tried in the order given and the first that is good enough is taken, not the
    // best of them. Other looks get an empty list and keep their plan.
    for (const QRectF& room :
         isOwn ? roomsBelowTitle(stage.room, *m_file, m_content, reading, m_bare) : QVector<QRectF>()) {
        aligned.room = room;
        const auto other = planSlide(m_content, reading, *m_design, aligned, measure);
        const bool isLarger = other && !plan.texts.isEmpty() && other->texts.last().size > plan.texts.last().size;
        // With a merit of 0.80 an aligned plan of 0.76 is taken, one of 0.74 only if its last text
        // is larger. The sizes must hold in both cases, even within a deck.
        if (other && (isLarger || other->merit > plan.merit - slightlyWorse) && keepsSizes(reading, *other)) {
            plan = *other;
            break;
        }
    }
    // Tested after aligning, as the plan taken above may have letters of another size.
    if (!isInDeck && reachesFoot(stage.room, reading) && growthIn(plan, m_content) < nearlyAsLarge)
        return "panels would be large and letters small";
    return isOwn && !isInDeck ? lostRank(m_content, reading, plan) : QString();
}

Outcome Workpiece::setInDesign(const Reading& reading, Heights& heights, QMap<QString, QString>* masters)
{
    // An empty room means two things: in another look the design brings its own places, while in
    // the deck's own look there is none, and setAsPlanned() makes no plan.
    const QRectF room = isForOwnLook(*m_design) ? inLineWithPanels(roomForBody(*m_file, m_content, reading, m_bare),
                                                                   m_content, reading, m_bare)
                                                : QRectF();
    // Panels are first tried with some of the page left free below them. Only a refusal leads on
    // to the full room; a failure to read the design is handed back at once.
    if (reachesFoot(room, reading)) {
        const QRectF higher(room.topLeft(), QPointF(room.right(), footOfPanels * m_content.size.height()));
        if (const Outcome outcome = setInRoom(higher, reading, heights, masters); outcome.outcome != Outcome::Refused)
            return outcome;
    }
    return setInRoom(room, reading, heights, masters);
}

Outcome Workpiece::setInRoom(const QRectF& room, const Reading& reading, Heights& heights,
                             QMap<QString, QString>* masters)
{
    const bool isOwn = isForOwnLook(*m_design);
    // A room of 900 x 450 has a ratio of 2.0 and takes the wide variant, one of 900 x 500 has 1.8
    // and takes the other. Where there is no such variant the design stays. m_design itself
    // changes, so the steps that follow and later tries see the variant.
    if (isOwn && !room.isEmpty()) // the form of the room counts, not that of the slide
        if (const Design* other =
                m_designs.bySlideId(m_design->slideId(), room.width() > 1.9 * room.height() ? "16:9" : "4:3"))
            m_design = other;
    std::optional<SlideFile> designFile = SlideFile::open(m_designs.contentOf(*m_design));
    if (!designFile)
        return {Outcome::Failed, "the design can't be read"};
    // Must come before the theme is made from this file, which would otherwise be that of the
    // design's former colours.
    recolour(*designFile, m_order.colors);

    const Theme theme(isOwn ? *m_file : *designFile);
    const TableColour colour = tableColour(reading);
    const auto isColoured = [&](const SlideObject& object) {
        return hasColoursOfItsOwn(m_content.shapes[object.shapes.first()].node, theme);
    };
    // The user's tables keep their look if the order or the paper asks for it. In the deck's own
    // look it is also enough that one is to be filled in or that an object's first shape has
    // colours of its own.
    const bool keepsTableLook = m_order.keepsTableLook || m_keepsPaper ||
                                (isOwn && (isToBeFilledIn(m_content, reading) ||
                                           std::any_of(reading.objects.begin(), reading.objects.end(), isColoured)));
    // Has to live as long as the look below, which holds a node of this file's document.
    const std::optional<SlideFile> dress = keepsTableLook ? std::nullopt : tableModelFile(reading, colour);
    const TableLook look{dress ? dress->shapeTree().child("p:graphicFrame") : pugi::xml_node(), colour.accent, isOwn};
    Composition composition{m_content,      reading, *m_design, *designFile, look, foreignFace(theme, reading),
                            m_bare.picture, {},      masters};
    Stage stage = stageIn(theme, reading, room);
    // Comes before planning, as it is handed the stage and the subjects that the plan and
    // compose() work with. The flag tells whether the ground turns from light to dark or back,
    // which can't happen in the deck's own look.
    if (!lookAtPictures(reading, !isOwn && theme.isDark() != m_content.isDark(), stage, composition.subjects))
        return {Outcome::Refused, "a picture can't be made out on this ground"};
    // Tables are dressed where they stand, so there is no plan, and the checks in setAsPlanned()
    // are passed by.
    if (m_design->kind == "table") {
        if (reading.objects.isEmpty())
            return {Outcome::Refused, "the slide has no table"};
        heights = dressTables(*m_file, composition, stage);
        return {Outcome::Done, {}};
    }
    return setAsPlanned(composition, stage, heights);
}

Outcome Workpiece::setAsPlanned(const Composition& composition, Stage stage, Heights& heights)
{
    const Reading& reading = composition.reading;
    // One measure serves all the plans of this try.
    Measure measure;
    if (const QString problem = problemOfCollage(reading, stage, measure); !problem.isEmpty())
        return {Outcome::Refused, problem};
    // Stays empty in the deck's own look when there is no room. reachDown() then returns at once
    // too, and the slide is refused below.
    std::optional<Plan> plan;
    if (!isForOwnLook(*m_design) || !stage.room.isEmpty())
        plan = m_design->kind == "collage" ? planCollage(reading, stage, measure)
                                           : planSlide(m_content, reading, *m_design, stage, measure);
    // May replace both plan and stage, or find a plan where there was none, so the test for a
    // missing one comes after it.
    reachDown(plan, stage, reading, measure);
    if (!plan)
        return {Outcome::Refused, "the slide doesn't fit this design"};
    // The masters are given when a whole deck is set; the pointer serves settle() as that yes or
    // no.
    if (featureOf(*m_design) == Feature::wholeSlide)
        if (const QString problem = settle(*plan, reading, stage, composition.masters, measure); !problem.isEmpty())
            return {Outcome::Refused, problem};
    // evensRows() has filled these after an earlier try whose rows came out uneven. If the plan
    // now has another number of rows they no longer match it and are left aside.
    if (m_wordsInRows.size() == plan->rows.size() && !plan->rows.isEmpty())
        fitRows(*plan, m_wordsInRows);
    // Kept after fitting, for evensRows() to compare with the painted slide.
    m_rows = plan->rows;
    // Where somebody has put pictures, the tidied slide may show them and the words larger.
    const bool hasRival = isForOwnLook(*m_design) && !composition.masters &&
                          featureOf(*m_design) == Feature::wholeSlide && hasPictures(m_content, reading);
    // Asked for before compose() writes to the file; the result is weighed only afterwards.
    const std::optional<double> rival = hasRival ? gainOfTidying() : std::nullopt;
    // From here on the file holds the new slide, which both checks below read back. The heights go
    // to the caller, who compares them with the painted texts.
    heights = ::compose(*m_file, composition, *plan);
    const QString problem = hasRival                                    ? problemBeside(rival)
                            : mustKeepAll() && !isForOwnLook(*m_design) ? lostInLook()
                                                                        : QString();
    return {problem.isEmpty() ? Outcome::Done : Outcome::Refused, problem};
}

// Those that come before this design have failed, or there is no need for it.
QString Workpiece::problemBeside(const std::optional<double>& tidied) const
{
    const SlideContent now = readSlide(*m_file);
    if (changesSides(m_content, now))
        return "text and picture would change places";
    if (standsOnPanels(*m_design) && growthOfLetters(m_content, now) < leastOnPanels)
        return "panels beside a picture need larger letters";
    const double gain = gainOf(m_content, now);
    // Where tidying has a gain to offer, this design must reach 0.1 by itself and not fall behind
    // it. Panels get 0.03 on top for the second test alone: 0.12 counts as 0.15 and holds against
    // 0.14, but 0.09 is refused whatever the rival has.
    if (tidied && (gain < visibleGain || gain + (standsOnPanels(*m_design) ? gainOfPanel : 0) < *tidied))
        return "texts and pictures gain more where they stand";
    return {};
}

QString Workpiece::lostInLook() const
{
    const SlideContent now = readSlide(*m_file);
    // The first loss found is the one told. Text and picture can part only where there is a single
    // object, which is asked before the more general change of places.
    return losesPictures(m_content, now)                                 ? "a picture would be lost"
           : losesDrawing(m_content, now)                                ? "a drawing would be lost"
           : leavesEdge(m_content, now)                                  ? "a picture would come off the page's edge"
           : crossesPanels(m_content, now)                               ? "what stays would lie across a panel"
           : m_reading.objects.size() == 1 && leavesSide(m_content, now) ? "text and picture would part"
           : changesSides(m_content, now)                                ? "text and picture would change places"
                                                                         : QString();
}
