#include "service/matching/choice.h"

#include "service/package/geometry.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr int enough = 12;        // offers, without those that suit less
constexpr double nearBest = 0.42; // in merit
constexpr double lastResort = 0.6;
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

    std::optional<double> meritOf(const Design& design)
    {
        if (design.kind == "table") {
            const bool hasTable = std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                                              [](auto& shape) { return shape.kind == Kind::Table; });
            return hasTable ? std::optional(1.0) : std::nullopt;
        }
        const bool areTables = std::all_of(m_reading.objects.begin(), m_reading.objects.end(),
                                           [&](auto& object) { return kindOf(m_content, object) == Kind::Table; });
        if (design.tidies() && (m_reading.objects.isEmpty() || !areTables))
            return meritOfTidying(design);
        const bool isKeptWhole =
            m_wish.feature == Feature::wholeSlide && design.holds == "none" && !m_reading.items.isEmpty();
        if (design.own && isKeptWhole)
            return {}; // it would be what the user has
        const Reading reading = readingFor(design, m_content, m_reading);
        std::optional<Plan> plan = planSlide(m_content, reading, design, stageFor(design), m_measure);
        if (!plan && featureOf(design) == Feature::collage) {
            Stage whole = stageFor(design);
            whole.collage.crops = false;
            plan = planSlide(m_content, reading, design, whole, m_measure);
        }
        if (!plan)
            return {};
        return plan->merit - (isKeptWhole ? lastResort : 0);
    }

    // Designs would make so many words smaller.
    bool isDense() const
    {
        constexpr int many = 450; // in Latin letters
        int letters = 0;
        for (const int shape : m_reading.body)
            letters += widthOf(m_content.shapes[shape].text());
        return m_reading.objects.isEmpty() && letters > many;
    }

    // A card would only make it smaller.
    bool isOneLargeObject() const
    {
        constexpr double large = 0.35; // of the page
        return m_reading.items.isEmpty() && m_reading.objects.size() == 1 &&
               areaOf(m_reading.objects.first().box) > large * m_content.size.width() * m_content.size.height();
    }

    // Some lead to the rest in larger letters. Designs would set them all alike.
    bool hasLargerPoints() const
    {
        constexpr double larger = 1.25;
        constexpr int fewest = 4;
        QVector<double> sizes;
        for (const SlideItem& item : m_reading.items)
            sizes += lineOf(m_content, item.passages().first().parts.first()).size;
        std::sort(sizes.begin(), sizes.end());
        return m_reading.type == "text" && sizes.size() >= fewest && sizes.first() > 0 &&
               sizes.last() > larger * sizes[sizes.size() / 2];
    }

    // Two or three blocks under headings that are a good deal larger. Designs would give these less room.
    bool hasLargeHeadings() const
    {
        constexpr double larger = 1.6;
        const auto sizeOf = [&](const Passage& passage) { return lineOf(m_content, passage.parts.first()).size; };
        return m_reading.type == "text" && m_reading.items.size() > 1 && m_reading.items.size() < 4 &&
               std::all_of(m_reading.items.begin(), m_reading.items.end(), [&](const SlideItem& item) {
                   const Passages passages = item.passages();
                   return passages.size() > 1 && sizeOf(passages.first()) > larger * sizeOf(passages.last());
               });
    }

    // What somebody has arranged by hand is best left so. Points and pictures in placeholders gain more by a design.
    std::optional<double> meritOfTidying(const Design& design) const
    {
        int free = 0, held = 0; // letters
        for (const int shape : m_reading.body)
            for (const SlideLine& line : m_content.shapes[shape].lines)
                (m_content.shapes[shape].placeholder.isEmpty() ? free : held) += line.text.size();
        const bool isByHand = free >= held;
        if (hasLargeHeadings() && suits(design, m_content, m_reading))
            return 1.15;
        if (!isByHand && isDense() && suits(design, m_content, m_reading))
            return 0.95;
        const bool isDrawn = hasObjectOf({Kind::Group}) || (!m_reading.objects.isEmpty() && !m_reading.items.isEmpty());
        if ((!m_reading.isCover() && !isByHand && !isDrawn) || !suits(design, m_content, m_reading))
            return {};
        const bool isBestLeft = isByHand && (isDrawn || isOneLargeObject() || hasLargerPoints());
        return m_reading.isCover() || isBestLeft ? 1.15 : 0.75;
    }

    static void dropPoorOnes(QVector<Candidate>& candidates)
    {
        QSet<QString> arrangements;
        for (int i = 0; i < candidates.size(); ++i) {
            const double behind = candidates.first().merit - candidates[i].merit;
            if (i >= enough && behind > (arrangements.size() < 3 ? lastResort - 0.05 : nearBest))
                return candidates.resize(i);
            arrangements.insert(candidates[i].design->arrangement);
        }
    }

    QVector<const Design*> inTurns(QVector<Candidate> candidates) const
    {
        // Each slide begins with another look.
        const uint seed = qHash(textOf(m_content, m_reading.title), uint(m_content.index));
        QVector<const Design*> chosen;
        QHash<QString, int> looks, arrangements;
        // What is made of drawings is often refused: it would be what the user has, or smaller. So is what puts points
        // beside each other that arrows join, which only the file tells.
        const bool hasLines = std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                                          [](auto& shape) { return shape.kind == Kind::Line; });
        const auto isOwnsTurn = [&] {
            const bool isDoubtful = !chosen.isEmpty() && (chosen.first()->tidies() || hasLines || isDense() ||
                                                          hasObjectOf({Kind::Group, Kind::Other}));
            return chosen.isEmpty() || !chosen.last()->own || (isDoubtful && chosen.size() < 3);
        };
        const auto worth = [&](const Candidate& candidate) {
            const Design& design = *candidate.design;
            const int shown = looks.value(design.look);
            const bool isNeighbours = m_wish.neighbours.contains(design.templateId());

            const bool hasEmptyBars = design.own && design.arrangement == "bands" && !m_reading.isNumbered;
            const bool repeats = !chosen.isEmpty() && chosen.last()->arrangement == design.arrangement;
            return candidate.merit + (design.own && shown == 0 ? 0.5 : 0) + (isNeighbours && shown < 2 ? 2 : 0) +
                   (design.own ? (isOwnsTurn() ? 0.36 : -1) : -0.3 * shown) -
                   0.25 * arrangements.value(design.arrangement) - (repeats ? 0.2 : 0) - (hasEmptyBars ? 0.3 : 0) +
                   qHash(design.look, seed) % 100 / 5000.0;
        };
        while (!candidates.isEmpty() && chosen.size() < mostOffers) {
            QVector<double> worths;
            std::transform(candidates.begin(), candidates.end(), std::back_inserter(worths), worth);
            chosen += candidates.takeAt(int(std::max_element(worths.begin(), worths.end()) - worths.begin())).design;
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
