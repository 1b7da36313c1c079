// Hundreds of random edits of every kind, in steps of every kind: taking them back gives the document as it was,
// with the same objects; so does a change in which memory runs out half way.
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <random>

namespace
{

// A lower bound: a run ends after the step in which the count is reached, so it may go somewhat
// beyond.
constexpr int editsPerRun = 900;

// All that a user can tell apart: the file's parts, and the objects with their ids in their order.
struct State {
    QMap<QString, QByteArray> parts;
    // Addresses, so that undo has to bring back the very same objects and not just equal new ones.
    std::vector<const void*> objects;
    std::vector<int> ids;
    SelectionState selection;
    bool operator==(const State&) const = default;
};

void collect(const ShapeRange& shapes, State& state)
{
    // Members follow their group at once, so the flat lists also show a changed order or a shape
    // that moved into a group.
    for (Shape* shape : shapes) {
        state.objects.push_back(shape);
        state.ids.push_back(shape->id());
        if (shape->type() == ShapeType::Group)
            collect(shape->groupItems(), state);
    }
}

void collect(SlideBase& page, State& state)
{
    state.objects.push_back(&page);
    state.ids.push_back(page.id());
    collect(page.shapes().range(), state);
}

State stateOf(const Deck& deck)
{
    State state;
    state.parts = partsOf(deck.saved());
    for (_Slide* slide : deck.slides().range())
        collect(*slide, state);
    for (_Master* master : deck.designs().masters()) {
        collect(*master, state);
        for (CustomLayout* layout : master->layouts())
            collect(*layout, state);
    }
    state.selection = deck.selection().state();
    return state;
}

QString difference(const State& a, const State& b)
{
    // Names the first kind of difference, and parts only when objects, ids and selection agree. An
    // empty answer means that nothing was found, which is what the tests expect.
    if (a.objects != b.objects)
        return QStringLiteral("objects");
    if (a.ids != b.ids)
        return QStringLiteral("ids");
    if (!(a.selection == b.selection))
        return QStringLiteral("selection");
    QStringList names;
    // Keys of both sides are joined so that a part that was added or lost shows up too; a part in
    // both would appear twice without the contains test.
    for (const QString& name : a.parts.keys() + b.parts.keys())
        if (a.parts.value(name) != b.parts.value(name) && !names.contains(name))
            names << name;
    return names.join(' ');
}

class RandomUser
{
public:
    RandomUser(Deck& deck, unsigned seed)
        : m_deck(deck)
        , m_random(seed)
    {
    }

    // Gives 0 to limit - 1. For an empty collection it gives 0, so callers that add 1 ask for item
    // 1 of nothing and have to cope with a null answer.
    int below(int limit) { return limit > 0 ? int(m_random() % unsigned(limit)) : 0; }

    _Slide* slide() { return m_deck.slides().item(1 + below(m_deck.slides().count())); }

    Shape* shape()
    {
        _Slide* page = slide();
        Shape* shape = page ? page->shapes().item(1 + below(page->shapes().count())) : nullptr;
        // Every second time that a group is hit, one of its direct members is taken instead, so
        // edits reach into groups.
        if (shape && shape->type() == ShapeType::Group && below(2))
            return shape->groupItems().item(1 + below(shape->groupItems().count()));
        return shape;
    }

    // Answers are of no interest: what can't be done now must only do no harm.
    void edit()
    {
        // Each entry is one kind of edit and all are equally likely. Numbers are drawn inside the
        // chosen entry, so the seed decides both the kind and its arguments. Some arguments miss
        // on purpose of the draw: positions from 0 to 5 may lie beyond the last slide.
        const std::vector<std::function<void()>> edits = {
            [&] {
                onShape(
                    [&](Shape& one) { one.setFrame(QRectF(below(800), below(400), 1 + below(300), 1 + below(200))); });
            },
            [&] { onShape([&](Shape& one) { one.setRotation(below(360)); }); },
            [&] { onShape([&](Shape& one) { one.setName(QString("name %1").arg(below(1000))); }); },
            [&] { onShape([&](Shape& one) { one.setFill(drawing::Fill::solid(accent(1 + below(6)))); }); },
            [&] {
                onShape([&](Shape& one) { one.tags().add(QString("tag%1").arg(below(4)), QString::number(below(9))); });
            },
            [&] { onShape([&](Shape& one) { one.tags().remove(QString("tag%1").arg(below(4))); }); },
            [&] {
                onShape([&](Shape& one) { one.textFrame().textRange().setText(QString("text\r%1").arg(below(1000))); });
            },
            [&] { onShape([&](Shape& one) { one.textFrame().textRange().font().setBold(below(2)); }); },
            [&] { onShape([&](Shape& one) { one.zOrder(Shape::ZOrder(below(4))); }); },
            [&] { onShape([&](Shape& one) { one.duplicate(); }); },
            [&] { onShape([&](Shape& one) { one.remove(); }); },
            [&] { onShape([&](Shape& one) { one.ungroup(nullptr); }); },
            [&] { onShape([&](Shape& one) { one.select(below(2)); }); },
            [&] { onSlide([&](_Slide& one) { one.shapes().addShape("ellipse", below(800), below(400), 60, 60); }); },
            [&] { onSlide([&](_Slide& one) { one.shapes().addTextBox(below(800), below(400), 200, 60); }); },
            [&] { onSlide([&](_Slide& one) { one.shapes().addTable(2, 3, below(400), below(300), 300, 100); }); },
            [&] { onSlide([&](_Slide& one) { one.shapes().addPicture(picture(), below(800), below(400)); }); },
            [&] { onSlide([&](_Slide& one) { group(one); }); },
            [&] { onSlide([&](_Slide& one) { one.moveTo(1 + below(m_deck.slides().count())); }); },
            [&] { onSlide([&](_Slide& one) { one.duplicate(); }); },
            [&] { onSlide([&](_Slide& one) { one.remove(); }); },
            [&] { onSlide([&](_Slide& one) { one.select(); }); },
            [&] { onSlide([&](_Slide& one) { one.tags().add("page", QString::number(below(9))); }); },
            [&] { onSlide([&](_Slide& one) { one.setNotesText(QString::number(below(1000))); }); },
            [&] { onSlide([&](_Slide& one) { one.setFollowMasterBackground(below(2)); }); },
            [&] { onSlide([&](_Slide& one) { one.setColorScheme(scheme()); }); },
            [&] { onSlide([&](_Slide& one) { one.dropColorScheme(); }); },
            [&] { onSlide([&](_Slide& one) { setTransition(one); }); },
            [&] {
                onSlide(
                    [&](_Slide& one) { one.setLayout(*one.master()->layout(1 + below(one.master()->layoutCount()))); });
            },
            [&] { onSlide([&](_Slide& one) { one.setDesign(*design()); }); },
            [&] { onSlide([&](_Slide& one) { copyFromElsewhere(one); }); },
            [&] { m_deck.slides().add(below(6), 1 + below(36)); },
            [&] { m_deck.slides().add(below(6), LayoutObject); },
            [&] { design()->master().setColorScheme(scheme()); },
            [&] { design()->setName(QString("design %1").arg(below(100))); },
            [&] { design()->setPreserved(below(2)); },
            [&] { design()->remove(); },
            [&] {
                // New designs are added only while there are fewer than four; copyFromElsewhere
                // applies the same test before it copies whole slides.
                if (m_deck.designs().count() < 4)
                    m_deck.designs().add({}, 1 + below(3));
            },
            [&] {
                if (below(4) == 0)
                    m_deck.presentation().pageSetup().setKind(below(2) ? 1 : 101);
            },
        };
        edits[below(int(edits.size()))]();
    }

    // Some edits in a step, with steps inside that may be given up.
    void work(int depth = 0)
    {
        // An inner step counts once here in addition to its own edits: one with 3 edits adds 4 to
        // m_edits.
        for (int left = 1 + below(6); left > 0; --left, ++m_edits) {
            // Steps nest up to three deep inside the outer one, and one turn in five opens such a
            // step.
            if (depth < 3 && below(5) == 0) {
                m_deck.tool().begin();
                work(depth + 1);
                const int end = below(4);
                // Of four equally likely ends, 0 cancels, 1 keeps, and 2 and 3 both commit, so
                // half of the inner steps are committed.
                end == 0 ? m_deck.tool().cancel() : end == 1 ? m_deck.tool().keep() : m_deck.tool().commit("inner");
            } else {
                edit();
            }
        }
    }

    int edits() const { return m_edits; }

private:
    void onSlide(const std::function<void(_Slide&)>& edit)
    {
        if (_Slide* one = slide())
            edit(*one);
    }
    void onShape(const std::function<void(Shape&)>& edit)
    {
        if (Shape* one = shape())
            edit(*one);
    }
    Design* design() { return m_deck.designs().item(1 + below(m_deck.designs().count())); }
    QByteArray picture() { return pngOf(plainImage(QColor::fromHsv(60 * below(6), 200, 200))); }
    drawing::ThemeColorScheme scheme()
    {
        drawing::ThemeColorScheme scheme = drawing::ThemeColorScheme::standard();
        // Colours 4 to 9 are drawn. The remainder binds more tightly than the bitwise or, so the
        // random part stays below 0x1000000 and the alpha byte stays at FF.
        scheme.setColor(4 + below(6), drawing::Color::fromRgb(0xFF000000 | m_random() % 0x1000000));
        return scheme;
    }
    void group(_Slide& page)
    {
        // May end up empty or with a single shape; group has to cope with that too.
        std::vector<Shape*> chosen;
        for (Shape* one : page.shapes().range())
            if (below(2))
                chosen.push_back(one);
        ShapeRange(chosen).group();
    }
    void setTransition(_Slide& page)
    {
        SlideTransition transition;
        transition.entryEffect = 1 + below(50);
        page.setTransition(transition);
    }
    void copyFromElsewhere(_Slide& page)
    {
        // Built once and shared by all runs in this process, as the source of the copies.
        static Deck other = deck().slide().shape("other").tagged("from", "elsewhere").text("other");
        // The same number is cast to both Look enums below, so their values have to stay in step.
        const auto look = SlideRange::Look(below(2));
        if (below(2) && m_deck.designs().count() < 4)
            other.slides().range().copyTo(m_deck.presentation(), page.index(), nullptr, look);
        else
            other.on(1).shapes().range().copyTo(page, ShapeRange::Look(look), nullptr);
    }

    Deck& m_deck;
    std::mt19937 m_random;
    int m_edits = 0;
};

Deck startDeck()
{
    Deck built = deck().slide(LayoutTitle).slide(LayoutObject).slide();
    return built.shape("A").tagged("kind", "a").text("some text").shape("B").picture(plainImage(Qt::green));
}

class RandomEdits : public testing::TestWithParam<unsigned>
{
};

} // namespace

TEST_P(RandomEdits, areAllUndoneAndRedone)
{
    Deck edited = startDeck().reopened();
    edited.shape(3, 1).select();
    RandomUser user(edited, GetParam());
    const State start = stateOf(edited);

    int steps = 0;
    while (user.edits() < editsPerRun) {
        edited.tool().begin();
        user.work();
        // One outer step in five is cancelled and must leave no entry; of the others, those whose
        // commit answers S_OK are counted for the comparison with undoCount.
        if (user.below(5) == 0)
            edited.tool().cancel();
        else
            steps += edited.tool().commit("step") == S_OK;
    }
    const State end = stateOf(edited);
    ASSERT_EQ(edited.tool().undoCount(), steps);
    // Without enough steps and a real change, the comparisons after undo would prove nothing.
    ASSERT_GT(steps, 20);
    ASSERT_FALSE(end == start);

    edited.tool().undo(steps);
    EXPECT_EQ(difference(stateOf(edited), start).toStdString(), "");
    // With every step taken back, the presentation has to count as saved again.
    EXPECT_EQ(edited.presentation().saved(), -1);
    edited.tool().redo(steps);
    EXPECT_EQ(difference(stateOf(edited), end).toStdString(), "");
    // What redo has rebuilt must also survive being written and read again.
    EXPECT_TRUE(edited.reopened().slides().count() == edited.slides().count());
}

TEST_P(RandomEdits, leaveNothingBehindWhenMemoryRunsOut)
{
    Deck edited = startDeck().reopened();
    RandomUser user(edited, GetParam());
    // The deck isn't reset between rounds, so later failures strike a document that earlier edits
    // have already changed.
    for (int round = 0; round < 150; ++round) {
        edited.tool().begin();
        const State before = stateOf(edited);
        const auto position = edited.presentation().journal().position();
        // The failure is set for one of the next eight chances. An edit that needs fewer finishes
        // normally.
        edited.presentation().journal().failAt(1 + user.below(8));
        user.edit();
        // An unmoved position means that the edit was taken back or did nothing; either way the
        // document has to equal the state before. An edit that got through has moved it and isn't
        // compared.
        const bool hasFailed = edited.presentation().journal().position() == position;
        // Switched off before the state is read and the step is committed, so that a failure still
        // pending can't strike there.
        edited.presentation().journal().failAt(0);
        if (hasFailed) {
            State after = stateOf(edited);
            after.selection = before.selection; // selecting is no edit
            ASSERT_EQ(difference(after, before).toStdString(), "") << "round " << round;
        }
        edited.tool().commit("step");
    }
}

// Range leaves out its end, so the seeds are 1 to 8.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomEdits, testing::Range(1u, 9u));
