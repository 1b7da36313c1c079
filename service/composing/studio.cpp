/*
 * Turns an order into a finished slide with its picture, or into a reason why not. A job opens the
 * slide, has the user's and the bare slide painted where they are needed, composes, and paints the
 * result to judge it. Painting answers through callbacks, so each step hands over to the next.
 * Composing and removing the body change the open file, so it is opened again before a new
 * attempt, while the piece carries what was learnt from one to the next.
 */
#include "service/composing/studio.h"

#include "service/package/markup.h"

#include <QCryptographicHash>
#include <QTimer>

namespace
{

constexpr int bareWidth = 320; // pixels

// Texts that become smaller by themselves would hide that they don't fit.
class UnfittedTexts
{
public:
    // Switches off the shrinking for the shapes in the heights, as long as this object lives. It
    // keeps handles into the file, which must outlive it.
    UnfittedTexts(const SlideFile& file, const Heights& heights)
    {
        for (auto height = heights.begin(); height != heights.end(); ++height)
            if (pugi::xml_node fit =
                    textBodyOf(findShape(file.shapeTree(), height.key())).child("a:bodyPr").child("a:normAutofit")) {
                fit.set_name("a:noAutofit");
                m_fits.push_back(fit);
            }
    }
    ~UnfittedTexts()
    {
        for (pugi::xml_node fit : m_fits)
            fit.set_name("a:normAutofit");
    }

private:
    std::vector<pugi::xml_node> m_fits;
};

} // namespace

// Lives through the callbacks that wait for its pictures, as each holds a shared pointer to it. It
// must therefore be made as a shared one.
class Studio::Job : public std::enable_shared_from_this<Job>
{
public:
    Job(Studio& studio, const Order& order, std::function<void(const Work&)> done)
        : m_studio(studio)
        , m_order(order)
        , m_done(std::move(done))
        , m_piece(studio.m_designs, studio.m_findings, order)
    {
    }

    void start()
    {
        if (!open())
            return end({Outcome::Failed, "no readable slide"});
        if (!m_piece.findDesign())
            return end({Outcome::Refused, "the slide is not as it was described"});
        // The user's own picture is skipped where nothing will be compared with it, or where it is
        // painted later on the way to the bare slide.
        if (!m_piece.showsCode() && (m_piece.needsBareSlide() || !m_piece.mustKeepAll()))
            return paintGrounds();
        paintOnce(m_order.slide, {QString()}, [this](const PaintedSlide& users) {
            m_piece.setUsers(users);
            paintGrounds();
        });
    }

private:
    void paintGrounds()
    {
        // Three ways to a ground: the layout by itself, none at all, or the slide without its
        // body, for which the user's slide may have to be painted first.
        if (const QByteArray layout = m_piece.layoutAlone(); !layout.isEmpty())
            return paintGround(layout, {QString()});
        if (!m_piece.needsBareSlide())
            return attempt();
        if (m_piece.needsUsersSlide())
            return paintOnce(m_piece.hasChangedTitle() ? m_file->save() : m_order.slide, {QString()},
                             [this](const PaintedSlide& users) {
                                 m_piece.setUsers(users);
                                 removeBody();
                             });
        removeBody();
    }

    void removeBody()
    {
        // Asked for before the body is taken out of the piece.
        const QStringList faces = m_piece.faces();
        m_piece.removeBody();
        paintGround(m_file->save(), faces);
    }

    void paintGround(const QByteArray& bare, const QStringList& faces)
    {
        paintOnce(bare, faces, [this](const PaintedSlide& painted) { goOnWith(painted); });
    }

    // All offers for a slide need the same pictures.
    void paintOnce(const QByteArray& slide, const QStringList& faces, std::function<void(const PaintedSlide&)> then)
    {
        // The faces belong to the key, since the same slide may look different with others.
        const QByteArray key = QCryptographicHash::hash(slide, QCryptographicHash::Md5) + faces.join('\n').toUtf8();
        // A copy, as the next steps may put more pictures into the store. A known picture goes on
        // at once, a new one only when the painter answers.
        if (const PaintedSlide* known = m_studio.m_paintedSlides[key])
            return then(PaintedSlide(*known));
        paint(
            slide, bareWidth,
            [this, key, then](const PaintedSlide& painted) {
                m_studio.m_paintedSlides.insert(key, new PaintedSlide(painted));
                then(painted);
            },
            faces);
    }

    void end(const Outcome& outcome) { m_done({outcome, {}, {}}); }

    void paint(const QByteArray& deck, int width, std::function<void(const PaintedSlide&)> then,
               const QStringList& faces = {})
    {
        // The job captured here also keeps alive the bare this in the callbacks that are handed
        // in.
        m_studio.m_painters.paint(
            deck, width,
            [job = shared_from_this(), then](const QVector<PaintedSlide>& painted) {
                painted.isEmpty() ? job->end({Outcome::Failed, "the slide can't be painted"}) : then(painted.first());
            },
            faces);
    }

    bool open()
    {
        // Replaces the file by a fresh one from the order, which drops all changes made so far.
        m_file = SlideFile::open(m_order.slide);
        return m_file && m_piece.read(*m_file);
    }

    void goOnWith(const PaintedSlide& bare)
    {
        m_piece.setBareSlide(bare);
        // The body was taken out for the bare picture, and composing needs it back.
        open();
        attempt();
    }

    void attempt()
    {
        Heights heights;
        if (const Outcome outcome = m_piece.compose(heights); outcome.outcome != Outcome::Done)
            return refuse(outcome);
        m_file->removeUnusedMasters();
        // Saved before the shrinking is switched off, so the slide that is handed out still has
        // it. Only the picture to be judged comes from the other form.
        const QByteArray file = m_file->save();
        const bool areSeveral = !m_piece.tidies() && heights.size() > 1; // which would differ
        // Works until the end of this method, so it covers the saving below. With a single text,
        // or when only tidying, nothing is switched and the very file is painted.
        const UnfittedTexts unfitted(*m_file, areSeveral ? heights : Heights());
        const QByteArray shown = areSeveral ? m_file->save() : file;
        paint(shown, m_order.pictureWidth, [this, file, heights](const PaintedSlide& painted) {
            switch (m_piece.judge(painted, heights)) {
            case Workpiece::Fits:
                if (m_order.changesVisibly && m_piece.seemsUnchanged(painted.picture))
                    return refuse({Outcome::Refused, "nobody would see a difference"});
                return m_done({{Outcome::Done, {}}, file, painted.picture});
            case Workpiece::Overflows:
                return end({Outcome::Refused, "a text overflows its place"});
            case Workpiece::Breaks:
                return end({Outcome::Refused, "lines would break or change their order"});
            case Workpiece::FitsWithCaution:
                // The verdict makes the piece try once more, from the user's slide and not from
                // what was just composed.
                open();
                attempt();
            }
        });
    }

    void refuse(const Outcome& outcome)
    {
        // A refusal may still lead to another attempt if the piece can give up the look of a
        // table. Failures, and texts that overflow or break, end the job without one.
        if (outcome.outcome != Outcome::Refused || !m_piece.leavesLookOfTable())
            return end(outcome);
        open();
        attempt();
    }

    Studio& m_studio;
    const Order m_order;
    const std::function<void(const Work&)> m_done;
    Workpiece m_piece;
    std::optional<SlideFile> m_file;
};

Studio::Studio(const Designs& designs, Painters& painters)
    : m_designs(designs)
    , m_painters(painters)
{
}

void Studio::compose(const Order& order, std::function<void(const Work&)> done)
{
    // The job starts from the event loop, so compose returns before done can be called. If the
    // painters are gone by then, it doesn't start. The studio is held by reference and must live
    // until the job ends.
    QTimer::singleShot(0, &m_painters, [job = std::make_shared<Job>(*this, order, std::move(done))] { job->start(); });
}
