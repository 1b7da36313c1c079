/*
 * Changes a deck in rounds. A job chooses designs for each slide, paints slides without their
 * bodies where a design needs to see the ground, then sets each slide in its first design that
 * works, applies colours and fonts and paints the result. A slide that overflows loses that
 * design, and the whole deck is built again from the uploaded bytes until the pictures fit or the
 * rounds run out. The steps are separate turns of the event loop.
 */
#include "service/decks/deckstudio.h"

#include "service/decks/deckcolors.h"
#include "service/matching/choice.h"
#include "service/reading/recognition.h"

#include <QTimer>

#include <algorithm>

namespace
{

constexpr int bareWidth = 320; // pixels
constexpr int mostTries = 5;   // designs for one slide
constexpr int mostRounds = 6;
constexpr int nearBest = 6; // so many of the best designs take turns
constexpr int worthTwoPainters = 6;

// The deck's own, unless its slides have one of ours: then ground and head lie on the slides themselves.
QString lookOfDeck(const Designs& designs, const SlideContent& content)
{
    for (const Design& design : designs.all())
        if (design.holds == "cover" && !content.templateId.isEmpty() && design.templateId() == content.templateId)
            return design.look;
    return "own";
}

// As figures these could only shrink.
bool isOneText(const SlideContent& content, const Reading& reading)
{
    // Shapes without words don't count: one text beside two blank rectangles still passes.
    return reading.objects.isEmpty() && !reading.items.isEmpty() &&
           std::count_if(reading.body.begin(), reading.body.end(),
                         [&](int shape) { return content.shapes[shape].hasText(); }) == 1;
}

// Drawings with panels that reach the slide's edges.
bool takesWholeSlide(const SlideContent& content, const Reading& reading)
{
    constexpr double most = 0.8;
    const QRectF page({}, content.size);
    QRectF taken;
    // The union is one rectangle around all bodies, so panels at opposite edges count with the gap
    // between them. Nine tenths of the width by nine tenths of the height make 0.81 and pass; with
    // 0.85 of the height it is 0.765 and they don't.
    for (const int shape : reading.body)
        taken |= content.shapes[shape].bounds() & page;
    return taken.width() * taken.height() > most * page.width() * page.height();
}

// Before other designs where pictures lie over each other, which would stay so. Elsewhere the last to be tried.
void addCollages(QVector<const Design*>& chosen, const Designs& designs, const SlideContent& content)
{
    const Reading reading = recognise(content);
    const QVector<const Design*> collages = chooseDesigns(designs, content, reading, {Feature::collage, {}}).mid(0, 2);
    const bool areStrewn = withStrewnPicturesApart(content, reading).objects.size() > reading.objects.size();
    // With eight designs chosen the collages go in at 4 and 5, with two at 2 and 3. The job may
    // still reorder the list before it cuts it to mostTries.
    int place = areStrewn ? 0 : std::min(mostTries - 1, chosen.size());
    for (const Design* collage : collages)
        chosen.insert(place++, collage);
}

} // namespace

QVector<const Design*> DeckOrder::designsFor(const Designs& designs, const SlideFile& slide,
                                             const Neighbours& neighbours) const
{
    SlideContent content = readSlide(slide);
    neighbours.tell(content);
    Wish wish;
    wish.look = look.isEmpty() ? lookOfDeck(designs, content) : look;
    wish.keepsArrangement = !changesLayout;
    const auto choose = [&] {
        const Reading reading = recognise(content);
        QVector<const Design*> chosen = chooseDesigns(designs, content, reading, wish);
        if (isOneText(content, reading) || (look.isEmpty() && takesWholeSlide(content, reading)))
            chosen.erase(
                std::remove_if(chosen.begin(), chosen.end(), [](auto* design) { return design->holds == "none"; }),
                chosen.end());
        return chosen;
    };
    QVector<const Design*> chosen = choose();
    if (look.isEmpty()) {
        if (changesLayout)
            addCollages(chosen, designs, content);
        return chosen;
    }
    // No slide should stay behind in the former look: one of nothing but a title can be a section, and a cover that is
    // too full keeps its arrangement.
    for (const char* type : {"sectionTitle", "text"})
        if (chosen.isEmpty()) {
            // The lambda holds the content by reference, so the new type leads to a new reading
            // and new designs. The second type is tried only if the first finds nothing.
            content.type = type;
            chosen = choose();
        }
    return chosen;
}

// One run of an order: start, choose, lookAtGrounds, then build, compose and finish until all
// fits, and end. Nobody else keeps the job, so each callback that is still to come must hold a
// shared pointer to it.
class DeckStudio::Job : public std::enable_shared_from_this<Job>
{
public:
    Job(DeckStudio& studio, const DeckOrder& order, std::function<void(const DeckWork&)> done)
        : m_studio(studio)
        , m_order(order)
        , m_done(std::move(done))
    {
    }

    void start()
    {
        m_deck = SlideFile::open(m_order.deck);
        if (!m_deck || m_deck->size().isEmpty())
            return m_done({"no readable presentation", {}, {}});
        m_pages.resize(m_deck->slides().size());
        if (m_order.changesLayout || !m_order.look.isEmpty() || !m_order.picks.isEmpty())
            m_neighbours = Neighbours(*m_deck);
        choose(0);
    }

private:
    struct Page {
        QVector<const Design*> designs; // still to be tried, the best first
        std::shared_ptr<Workpiece> piece;
        PaintedSlide bare;
        Heights heights;
        bool isSet = false;     // in the first of the designs
        bool isSettled = false; // and its picture is as it should be
        QImage picture;
    };

    // Others are answered between the slides.
    void choose(int index)
    {
        if (index == m_pages.size())
            return lookAtGrounds();
        m_deck->select(index);
        m_pages[index].designs = designsFor(index);
        // The painters are the timer's context: once they are gone, Qt drops the call.
        QTimer::singleShot(0, &m_studio.m_painters, [job = shared_from_this(), index] { job->choose(index + 1); });
    }

    // A picked design comes without alternatives, so if it fails the slide is set in none.
    // Otherwise the first design's kind decides how the list is reordered, which must happen
    // before the cut, or a preferred arrangement further down would be lost.
    QVector<const Design*> designsFor(int index)
    {
        if (m_order.picks.contains(index))
            return {m_order.picks[index]};
        if (!m_order.changesLayout && m_order.look.isEmpty())
            return {};
        QVector<const Design*> designs = m_order.designsFor(m_studio.m_designs, *m_deck, m_neighbours);
        if (designs.isEmpty())
            return {};
        if (designs.first()->kind != "text")
            preferKnown(designs);
        else if (m_order.changesLayout)
            preferOthers(designs);
        return designs.mid(0, mostTries);
    }

    // Neighbours differ, and no arrangement wears out.
    void preferOthers(QVector<const Design*>& designs)
    {
        const auto isWished = [&](const Design* design) { return m_order.arrangements.contains(design->arrangement); };
        const auto others = std::stable_partition(designs.begin(), designs.end(), isWished);
        const int wished = int(others - designs.begin());
        if (wished == 0 && designs.first()->tidies())
            return; // what somebody has drawn keeps its own
        // An arrangement used three times counts 3, or 103 if the last text took it too, which
        // puts it behind those with fewer uses.
        const auto uses = [&](const Design* design) {
            return m_lastArrangements.count(design->arrangement) +
                   (!m_lastArrangements.isEmpty() && m_lastArrangements.last() == design->arrangement ? 100 : 0);
        };
        // Only the wished ones take turns if there are some, so a single wished arrangement stays
        // first on every slide that offers it. Without a wish the turns end after the best six,
        // which keeps poorer designs from rising just because they are unused.
        std::stable_sort(designs.begin(), designs.begin() + std::min(wished > 0 ? wished : nearBest, designs.size()),
                         [&](auto a, auto b) { return uses(a) < uses(b); });
        m_lastArrangements += designs.first()->arrangement;
    }

    // Slides of one kind, such as all sections, look alike.
    void preferKnown(QVector<const Design*>& designs)
    {
        // The first slide of a kind finds an empty name here and leaves its own first arrangement
        // behind. Later ones move that to the front; a slide that doesn't offer it replaces it
        // with its own first.
        QString& arrangement = m_arrangements[designs.first()->kind];
        std::stable_partition(designs.begin(), designs.end(),
                              [&](const Design* design) { return design->arrangement == arrangement; });
        arrangement = designs.first()->arrangement;
    }

    // Needs at least one design left. The piece is made for the first of them and kept through the
    // rounds; one made later for the next design still gets the bare picture that was painted
    // before.
    Workpiece& pieceOf(Page& page)
    {
        if (!page.piece) {
            SlideOrder order;
            order.neighbours = &m_neighbours;
            order.design = page.designs.first();
            order.kind = featureOf(*order.design) == Feature::wholeSlide ? order.design->kind : QString();
            order.colors = m_order.colors;
            order.collagesPhotosOnly = !m_order.picks.values().contains(order.design);
            page.piece = std::make_shared<Workpiece>(m_studio.m_designs, m_studio.m_findings, order);
            page.piece->setBareSlide(page.bare);
        }
        return *page.piece;
    }

    // Both go together, because the piece was made for the design that is dropped.
    static void giveUpDesign(Page& page)
    {
        page.designs.removeFirst();
        page.piece.reset();
    }

    // In the deck's own look the bodies go where its grounds leave room.
    void lookAtGrounds()
    {
        QVector<int> bare;
        QStringList faces;
        for (int i = 0; i < m_pages.size(); ++i) {
            Page& page = m_pages[i];
            m_deck->select(i);
            if (page.designs.isEmpty() || !pieceOf(page).read(*m_deck) || !pieceOf(page).needsBareSlide())
                continue;
            faces += pieceOf(page).faces();
            pieceOf(page).removeBody();
            bare += i;
        }
        faces.removeDuplicates();
        if (bare.isEmpty())
            return build();
        // A plain `this` is enough, since the callback that paint wraps around this one holds the
        // job.
        paint(bare, bareWidth, faces, [this, bare](const QVector<PaintedSlide>& painted) {
            for (int i = 0; i < bare.size(); ++i) {
                m_pages[bare[i]].bare = painted[i];
                pieceOf(m_pages[bare[i]]).setBareSlide(painted[i]);
            }
            build();
        });
    }

    void build()
    {
        // The former copy has lost bodies in lookAtGrounds or already carries designs, colours and
        // fonts from the last round. Each round therefore starts from the upload, and the masters
        // noted for the former copy are forgotten.
        m_deck = SlideFile::open(m_order.deck);
        m_masters.clear();
        compose(0);
    }

    void compose(int index)
    {
        if (index == m_pages.size())
            return finish();
        m_pages[index].isSet = set(index);
        QTimer::singleShot(0, &m_studio.m_painters, [job = shared_from_this(), index] { job->compose(index + 1); });
    }

    // Tries the designs in order until one can be read, suits and is composed. Those that fail are
    // given up for good, so later rounds don't try them again. With none left the slide is not
    // set.
    bool set(int index)
    {
        Page& page = m_pages[index];
        m_deck->select(index);
        for (; !page.designs.isEmpty(); giveUpDesign(page)) {
            Workpiece& piece = pieceOf(page);
            if (piece.read(*m_deck) && piece.suitsDesign() &&
                piece.compose(page.heights, &m_masters[piece.design().look]).outcome == Outcome::Done)
                return true;
        }
        return false;
    }

    // Colours and fonts come after all slides are composed, so that they also reach what the
    // designs brought along. Slides that settled in an earlier round are composed again but keep
    // their picture, so only the others are painted.
    void finish()
    {
        if (!m_order.colors.isEmpty())
            recolourDeck(*m_deck, m_order.colors);
        if (!m_order.fonts.isEmpty())
            changeFonts(*m_deck, m_order.fonts);
        m_deck->removeUnusedMasters();

        QVector<int> fresh;
        for (int i = 0; i < m_pages.size(); ++i)
            if (!m_pages[i].isSettled && isChanged(m_pages[i]))
                fresh += i;
        if (fresh.isEmpty())
            return end();
        paint(fresh, m_order.pictureWidth, {}, [this, fresh](const QVector<PaintedSlide>& painted) {
            bool areAllSettled = true;
            // No && here: it would stop at the first slide that doesn't fit and leave the rest
            // without a verdict.
            for (int i = 0; i < fresh.size(); ++i)
                areAllSettled &= settle(m_pages[fresh[i]], painted[i]);
            areAllSettled ? end() : build();
        });
    }

    bool isChanged(const Page& page) const { return page.isSet || m_order.changesAll(); }

    // An overflow moves the slide on to its next design; another verdict than Fits keeps the
    // design for one more round.
    bool settle(Page& page, const PaintedSlide& painted)
    {
        const Workpiece::Fit fit = page.isSet ? page.piece->judge(painted, page.heights) : Workpiece::Fits;
        page.picture = painted.picture;
        page.isSettled = fit == Workpiece::Fits;
        if (fit == Workpiece::Overflows)
            giveUpDesign(page);
        // This ends the loop: without designs the slide is not set in the next build, and then it
        // either needs no picture or counts as fitting.
        if (!page.isSettled && m_rounds >= mostRounds)
            page.designs.clear();
        return page.isSettled;
    }

    // Slides of the deck as it is now. Two painters share many slides.
    void paint(const QVector<int>& slides, int width, const QStringList& faces,
               std::function<void(const QVector<PaintedSlide>&)> then)
    {
        struct Halves {
            QVector<PaintedSlide> first, second;
            int missing = 0;
            bool hasFailed = false;
        };
        const auto halves = std::make_shared<Halves>();
        // Five slides go to one painter and leave the second part empty; seven are split into four
        // and three.
        const int half = slides.size() < worthTwoPainters ? slides.size() : (slides.size() + 1) / 2;
        const QByteArray deck = m_deck->save();
        const auto paintHalf = [&](const QVector<int>& part, QVector<PaintedSlide>& pictures) {
            if (part.isEmpty())
                return;
            // Counts the parts under way. The answers must come after both have been asked for, or
            // the first would find nothing missing and go on alone.
            ++halves->missing;
            const int size = part.size();
            m_studio.m_painters.paint(
                deck, width,
                [job = shared_from_this(), halves, &pictures, size, then](const QVector<PaintedSlide>& painted) {
                    // The reference points into `halves`, which this callback keeps alive.
                    pictures = painted;
                    halves->hasFailed |= painted.size() != size;
                    if (--halves->missing > 0)
                        return;
                    // Reached once, by whichever part comes last, so a failure is reported a
                    // single time. First plus second restores the order of `slides`.
                    halves->hasFailed ? job->m_done({"the slides can't be painted", {}, {}})
                                      : then(halves->first + halves->second);
                },
                faces, part);
        };
        ++m_rounds;
        paintHalf(slides.mid(0, half), halves->first);
        paintHalf(slides.mid(half), halves->second);
    }

    void end()
    {
        DeckWork work{{}, m_deck->save(), {}};
        for (const Page& page : qAsConst(m_pages))
            work.slides.append({isChanged(page), isChanged(page) ? page.picture : QImage(),
                                page.isSet ? page.piece->design().slideId() : QString()});
        m_done(work);
    }

    DeckStudio& m_studio;
    const DeckOrder m_order;
    const std::function<void(const DeckWork&)> m_done;
    std::optional<SlideFile> m_deck;
    // Before the pages, as their pieces are made with a pointer to it and members are destroyed in
    // reverse order.
    Neighbours m_neighbours;
    QVector<Page> m_pages;
    QHash<QString, QMap<QString, QString>> m_masters; // by look
    QStringList m_lastArrangements;                   // of texts
    QHash<QString, QString> m_arrangements;           // of other kinds
    // Calls of paint, the one for the bare slides included.
    int m_rounds = 0;
};

DeckStudio::DeckStudio(const Designs& designs, Painters& painters)
    : m_designs(designs)
    , m_painters(painters)
{
}

void DeckStudio::change(const DeckOrder& order, std::function<void(const DeckWork&)> done)
{
    // An unreadable deck is answered right in start, which without the timer would be before this
    // method returns.
    QTimer::singleShot(0, &m_painters, [job = std::make_shared<Job>(*this, order, std::move(done))] { job->start(); });
}
