#include "service/matching/choice.h"

#include "service/package/geometry.h"
#include "service/reading/parts/covers.h"

#include <tuple>

namespace
{

using Kind = SlideShape::Kind;

constexpr int enough = 12;        // offers, without those that suit less
constexpr double nearBest = 0.42; // in merit
constexpr double lastResort = 0.6;
constexpr double ofTidying = 0.75;       // what designs have to beat
constexpr double beforeOtherLooks = 0.6; // it comes last in the deck's own
constexpr int mostOffers = 84;

struct Candidate {
    const Design* design;
    double merit;
};

class Chooser
{
public:
    Chooser(const Designs& designs, const SlideContent& content, const Reading& reading, const Wish& wish)
        : m_designs(designs)
        , m_content(content)
        , m_reading(reading)
        , m_wish(wish)
    {
    }

    QVector<const Design*> run()
    {
        const QString screen = screenOf(m_content.size);
        QVector<Candidate> candidates;
        for (const Design& design : m_designs.all())
            if (design.screen == screen && featureOf(design) == m_wish.feature &&
                (m_wish.look.isEmpty() ? hasFittingLook(design) : lookOf(design) == m_wish.look) &&
                (!m_wish.keepsArrangement || keepsArrangement(design)))
                if (const std::optional<double> merit = meritOf(design))
                    candidates.append({&design, *merit});
        std::stable_sort(candidates.begin(), candidates.end(), [](auto& a, auto& b) { return a.merit > b.merit; });
        dropPoorOnes(candidates);
        return inTurns(candidates);
    }

private:
    bool hasObjectOf(std::initializer_list<Kind> kinds) const
    {
        return std::any_of(m_reading.objects.begin(), m_reading.objects.end(), [&](const SlideObject& object) {
            return std::find(kinds.begin(), kinds.end(), kindOf(m_content, object)) != kinds.end();
        });
    }

    // The ground and head of a look that the slide has already lie on the slide, not on its layout.
    bool hasLookOfOurs() const
    {
        return !m_content.templateId.isEmpty() &&
               std::any_of(m_designs.all().begin(), m_designs.all().end(), [&](const Design& design) {
                   return design.holds == "cover" && design.templateId() == m_content.templateId;
               });
    }

    bool hasFittingLook(const Design& design)
    {
        if (m_wish.feature == Feature::table)
            return design.own;
        if (m_wish.feature != Feature::wholeSlide && m_wish.feature != Feature::cutout)
            return true;
        if (design.own)
            return (m_wish.wantsOwnLook || !m_reading.grounds.isEmpty()) && !m_hasLookOfOurs;
        // Drawings and charts have colours of their own, which were chosen for their ground.
        const bool hasColors = hasObjectOf({Kind::Group, Kind::Chart, Kind::Diagram, Kind::Other}) ||
                               (design.holds == "none" && !m_reading.items.isEmpty());
        return m_reading.grounds.isEmpty() &&
               (m_reading.isCover() || !hasColors || m_designs.themeOf(design).isDark() == m_content.isDark());
    }

    bool keepsArrangement(const Design& design) const
    {
        return design.kind == m_reading.type &&
               (design.kind != "text" || design.arrangement == "open" || design.arrangement == "whole");
    }

    // Only the composer sees the layout. This is the room that the slide itself tells of.
    Stage ownStage() const
    {
        QRectF room;
        QString face;
        for (const int shape : m_reading.body) {
            const SlideShape& one = m_content.shapes[shape];
            room |= one.box;
            face = face.isEmpty() && one.hasText() ? one.lines.first().face : face;
        }
        const QRectF page({}, m_content.size);
        if (m_reading.isCover())
            return {{}, {}, grown(page, -page.height() * 0.08), {}, 1};
        const QRectF title =
            m_reading.title.isEmpty() ? QRectF() : m_content.shapes[m_reading.title[0].parts[0].shape].box;
        if (title.width() > page.width() * 0.5 && title.center().y() < page.height() * 0.3)
            room |= QRectF(QPointF(title.left(), title.bottom()), QPointF(title.right(), page.height() * 0.9));
        room = room.isEmpty() ? page : room & grown(page, -page.height() * 0.05);
        return {{face, {}}, {face, {}}, room, {}, 1};
    }

    Stage stageFor(const Design& design)
    {
        const bool isOwn = isForOwnLook(design);
        const QString key = isOwn ? QString() : design.look;
        if (!m_stages.contains(key)) {
            Stage& stage = m_stages[key] = isOwn ? ownStage() : stageOf(m_designs.themeOf(design));
            stage.collage.crops = !m_wish.denyCrop;
            for (int i = 0; i < m_content.shapes.size() && !m_wish.denyCrop; ++i)
                if (m_content.shapes[i].kind == Kind::Picture)
                    stage.croppable.insert(i);
        }
        return m_stages[key];
    }

    bool areTables() const
    {
        return !m_reading.objects.isEmpty() &&
               std::all_of(m_reading.objects.begin(), m_reading.objects.end(),
                           [&](auto& object) { return kindOf(m_content, object) == Kind::Table; });
    }

    // One text at most, above or below them, which needs no panel. A full page gains nothing where all stands.
    bool areTablesWithNote() const
    {
        constexpr double full = 0.92; // of its height
        QRectF tables;
        for (const SlideObject& object : m_reading.objects)
            tables |= object.box;
        return areTables() && (m_reading.items.isEmpty() || (m_reading.items.size() == 1 && m_reading.isProse)) &&
               std::all_of(m_reading.body.begin(), m_reading.body.end(), [&](int shape) {
                   const double middle = m_content.shapes[shape].seen().center().y();
                   return m_content.shapes[shape].kind == Kind::Table || middle < tables.top() ||
                          (middle > tables.bottom() &&
                           m_content.shapes[shape].seen().bottom() < full * m_content.size.height());
               });
    }

    std::optional<double> meritOf(const Design& design)
    {
        if (design.kind == "table") {
            const bool hasTable = std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                                              [](auto& shape) { return shape.kind == Kind::Table; });
            return hasTable ? std::optional(1.0) : std::nullopt;
        }
        if (design.rearranges) // whole decks change without a look at where their letters stand
            return m_wish.look.isEmpty() && suits(design, m_content, m_reading) ? std::optional(1.0) : std::nullopt;
        if (design.tidies() && !(areTables() && m_reading.items.isEmpty()))
            return !suits(design, m_content, m_reading) ? std::nullopt
                   : areTables()                        ? std::optional(beforeOtherLooks)
                                                        : std::optional(isArrangedByHand() ? 1 : ofTidying);
        const bool isWhole = m_wish.feature == Feature::wholeSlide && design.holds == "none";
        // In the deck's own look what stays whole is tidied. A frame around it, or a cover set anew, only costs it
        // room.
        if (design.own && m_wish.feature == Feature::wholeSlide &&
            (m_reading.isCover() || (isWhole && (!areTables() || !m_reading.items.isEmpty()))))
            return {};
        if (design.own && m_wish.feature == Feature::wholeSlide && opensDeck(m_content))
            return {}; // names and dates are no points
        const Reading reading = readingFor(design, m_content, m_reading);
        std::optional<Plan> plan = planSlide(m_content, reading, design, stageFor(design), m_measure);
        if (!plan && featureOf(design) == Feature::collage) {
            Stage whole = stageFor(design);
            whole.collage.crops = false;
            plan = planSlide(m_content, reading, design, whole, m_measure);
        }
        if (!plan)
            return {};
        return plan->merit - (isWhole && !m_reading.items.isEmpty() ? lastResort : 0);
    }

    // What somebody has arranged by hand is best left so. Points and pictures in placeholders gain more by a design.
    bool isArrangedByHand() const
    {
        if (m_reading.isProse && m_reading.objects.isEmpty()) // paragraphs don't tell by their places
            return false;
        int free = 0, held = 0; // letters
        bool hasBoxes = false;
        for (int shape = 0; shape < m_content.shapes.size(); ++shape) {
            const SlideShape& one = m_content.shapes[shape];
            if (!m_reading.body.contains(one.group < 0 ? shape : one.group))
                continue;
            (one.placeholder.isEmpty() ? free : held) += one.text().size();
            hasBoxes |= one.isPainted && one.kind == Kind::Text;
        }
        return m_reading.isCover() || (m_reading.title.isEmpty() && free >= held && m_reading.body.size() > 1) ||
               (m_reading.items.isEmpty() && !areTables()) ||
               (free > held && (hasBoxes || !m_reading.objects.isEmpty()));
    }

    // Those show best on cards with their headings. Panels behind them as they stand are the second choice.
    bool areHeadedLists() const
    {
        return m_reading.items.size() > 1 && m_reading.objects.isEmpty() &&
               std::none_of(m_reading.items.begin(), m_reading.items.end(),
                            [](const SlideItem& item) { return item.heading.isEmpty(); });
    }

    // Larger pictures only make the lines beside them short. Tables and charts can be read better.
    bool isSecondToTidying(const Design& design) const
    {
        static const QSet<QString> besideObjects{"object-right", "object-left", "object-aside", "picture-belt",
                                                 "picture-band"};
        return design.own && besideObjects.contains(design.arrangement) && !hasObjectOf({Kind::Table, Kind::Chart});
    }

    static void dropPoorOnes(QVector<Candidate>& candidates)
    {
        constexpr double ofLargerLetters = 0.25; // that the best in the deck's own look have before others there
        QSet<QString> arrangements;
        QVector<Candidate> kept;
        for (const Candidate& one : qAsConst(candidates)) {
            const double most = arrangements.size() < 3 ? lastResort - 0.05 : nearBest;
            if (kept.size() < enough || one.design->tidies() ||
                candidates.first().merit - one.merit <= most + (one.design->own ? ofLargerLetters : 0)) {
                kept += one;
                arrangements.insert(one.design->arrangement);
            }
        }
        candidates = kept;
    }

    // Designs may yet be refused, where they would show the user's letters or pictures smaller. So the deck's look
    // comes four times before others take turns with it. The tidied slide hardly ever fails: it leads where somebody
    // has arranged things by hand, else it is the third.
    QVector<const Design*> inTurns(QVector<Candidate> candidates) const
    {
        const int rearranged = int(std::count_if(candidates.begin(), candidates.end(), [](auto& candidate) {
            return candidate.design->rearranges || candidate.design->arrangement == "heads";
        }));
        const int ownAtFirst = 4 + rearranged;
        constexpr int ofNeighbours = 2;
        constexpr double ofFreshOnes = 0.25;        // in merit, for each time that the arrangement was there
        constexpr double ofPanels = 0.15;           // on which things look designed; lines between them hardly show
        constexpr double visibly = 0.05;            // better
        const bool isDressed = areTablesWithNote(); // a frame around it would say nothing
        const bool areHeaded = areHeadedLists();
        // Whole decks change slide by slide without a look at each.
        const int tidyingsTurn = isDressed               ? 0
                                 : areTables()           ? ownAtFirst - 1
                                 : isArrangedByHand()    ? 0
                                 : m_wish.look.isEmpty() ? ownAtFirst - (m_reading.objects.isEmpty() ? 1 : 2)
                                                         : mostOffers;
        // Each slide begins with another look.
        const uint seed = qHash(textOf(m_content, m_reading.title), uint(m_content.index));
        QVector<const Design*> chosen;
        QHash<QString, int> looks, arrangements;
        const auto rankOf = [&](const Candidate& candidate) { // the greatest is the best
            const Design& design = *candidate.design;
            const bool isBare = design.own && !design.tidies() && !design.objects && !standsOnPanels(design) &&
                                design.arrangement != "open"; // which comes only with larger letters or headings
            const int shown = looks.value(design.look);
            const bool isOwnsTurn = chosen.size() < ownAtFirst || !chosen.last()->own;
            const bool repeats = !chosen.isEmpty() && chosen.last()->arrangement == design.arrangement;
            const double merit = candidate.merit + (design.own && standsOnPanels(design) && !isDressed ? ofPanels : 0) -
                                 ofFreshOnes * (arrangements.value(design.arrangement) + repeats);
            return std::tuple(m_wish.neighbours.contains(design.templateId()) && shown < ofNeighbours,
                              design.own == isOwnsTurn, !isSecondToTidying(design), design.rearranges && !areHeaded,
                              design.tidies() && chosen.size() >= tidyingsTurn,
                              design.own && standsOnPanels(design) && m_reading.objects.isEmpty(), !isBare,
                              design.own ? 0 : -shown, std::lround(merit / visibly), qHash(design.look, seed));
        };
        while (!candidates.isEmpty() && chosen.size() < mostOffers) {
            int best = 0;
            auto highest = rankOf(candidates.first());
            for (int i = 1; i < candidates.size(); ++i)
                if (const auto rank = rankOf(candidates[i]); rank > highest)
                    std::tie(best, highest) = std::pair(i, rank);
            chosen += candidates.takeAt(best).design;
            ++looks[chosen.last()->look];
            ++arrangements[chosen.last()->arrangement];
        }
        return chosen;
    }

    const Designs& m_designs;
    const SlideContent& m_content;
    const Reading& m_reading;
    const Wish& m_wish;
    const bool m_hasLookOfOurs = hasLookOfOurs();
    QHash<QString, Stage> m_stages; // by look
    Measure m_measure;
};

} // namespace

QString featureOf(const Design& design)
{
    static const QHash<QString, QString> features{{"table", Feature::table},          {"diagram", Feature::diagram},
                                                  {"smartdiagram", Feature::diagram}, {"cutout", Feature::cutout},
                                                  {"collage", Feature::collage},      {"carousel", Feature::carousel},
                                                  {"creativecrop", Feature::crop},    {"video", Feature::film}};
    return features.value(design.kind, Feature::wholeSlide);
}

bool standsOnPanels(const Design& design)
{
    return std::any_of(design.places.begin(), design.places.end(), [&](const Place& place) {
        return place.shape >= design.firstOfBody && !place.ground.isEmpty();
    });
}

bool isForOwnLook(const Design& design)
{
    return design.own;
}

QString lookOf(const Design& design)
{
    return isForOwnLook(design) ? "own" : design.look;
}

Stage stageOf(const Theme& theme)
{
    return {{theme.face("+mj-lt"), theme.face("+mj-ea")}, {theme.face("+mn-lt"), theme.face("+mn-ea")}, {}, {}, 1};
}

QVector<const Design*> chooseDesigns(const Designs& designs, const SlideContent& content, const Reading& reading,
                                     const Wish& wish)
{
    return Chooser(designs, content, reading, wish).run();
}
