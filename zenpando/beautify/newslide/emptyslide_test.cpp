// The application's "New Slide" with the module beside it.
#include "zenpando/beautify/newslide/newslide_test.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/design.h"
#include "host/shell/kcommand.h"
#include "host/text/textframe.h"

namespace
{

class EmptySlides : public NewSlides
{
protected:
    // Goes through the application's command rather than slides().add(), so that whatever hangs on
    // "New Slide" takes part. The command works from the selection, so the slide has to be
    // selected first; the new one is then expected at number + 1.
    _Slide& addBehind(const Deck& deck, int number)
    {
        deck.on(number).select();
        window().commands()->command("NewSlide")->trigger();
        return deck.on(number + 1);
    }
};

const drawing::Color dark = drawing::Color::fromRgb(0xFF101020);

} // namespace

TEST_F(EmptySlides, takeTheGroundAndTheBandThatTheirNeighboursCarryThemselves)
{
    constexpr float largest = 24; // of titles
    const QRectF band(0, 0, 160, 540);
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        made.slide(LayoutObject).shape("band").fill(drawing::Color::fromRgb(0xFFF0C000));
        made.lastShape().setFrame(band);
        made.shape("label").at(20, 466, 120, 24).text("Harwick School");
        made.shape(number, 1).textFrame().textRange().setText(QString("Part %1").arg(number));
        // Gives titles of 22, 23 and 24 points, so that `largest` is the true upper bound for the
        // check on the new title.
        made.shape(number, 1).textFrame().textRange().font().setSize(largest - 3 + number);
        // The slide must stop following its master before its own fill counts. The look then lies
        // on the slides alone and can't reach a new slide through the layout.
        made.on(number).setFollowMasterBackground(false);
        made.on(number).background().item(1)->setFill(drawing::Fill::solid(dark));
    }
    const Deck own = open(made.saved());
    // Taken after reopening and before the first new slide, as the state that undoing everything
    // has to restore.
    const QMap<QString, QByteArray> before = partsOf(own.saved());
    // Slide 3 of the made deck is pushed on to the end each time. After the last round slides 1, 2
    // and 10 are the made ones, and 3 to 9 are empty.
    for (int behind = 2; behind <= 8; ++behind) { // most stand behind empty ones, which tell nothing
        _Slide& added = addBehind(own, behind);
        // Three made slides and one more for each round: the first round, with behind = 2, ends at
        // 4.
        ASSERT_EQ(own.slides().count(), behind + 2);
        EXPECT_EQ(added.layoutCode(), LayoutObject);
        EXPECT_EQ(added.background().item(1)->fill().color(), dark);
        ASSERT_TRUE(added.shapes().item("band"));
        EXPECT_TRUE(added.shapes().item("label"));
        const drawing::SchemeColorInterpreter theme = added.themeAgent().interpreter();
        int places = 0;
        for (Shape* place : added.shapes().range()) {
            if (!place->isPlaceholder())
                continue;
            ++places;
            // The band covers the left 160 points over a height of 540, so a place has to be moved
            // or narrowed to keep clear of it.
            EXPECT_FALSE(place->frame().intersects(band)) << place->name().toStdString();
            // settleWords() writes prompt texts into the places to judge them, and has to take
            // them out again.
            EXPECT_FALSE(place->textFrame().hasText());
            const Font letters = place->textFrame().textRange().font();
            EXPECT_TRUE(!place->isTitle() || letters.size() <= largest) << letters.size();
            const QColor words = letters.color().toQColor(&theme);
            EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, dark.toQColor(&theme)));
        }
        EXPECT_EQ(places, 2);
        // Comes after the count of places, so that nothing it puts on the slide is mistaken for
        // one of the two.
        ASSERT_EQ(added.AddHeadersFooters(added.layout()->GetHeadersFooters(), false), S_OK);
    }
    // Takes back all seven new slides with everything done to them; the saved parts must then
    // match byte for byte.
    own.tool().undo(own.tool().undoCount());
    EXPECT_EQ(partsOf(own.saved()), before);
}

// One slide has its title out of line. Dots stand at the end of the band, where few titles reach.
TEST_F(EmptySlides, haveTheirTitleAndTheBandWithTheSchoolsNameWhereTheOthersHaveThem)
{
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        // Without the title placeholder the neighbours' titles are plain text boxes, which have to
        // be recognised by how they look and where they stand.
        made.slide(LayoutObject).shape(number, 1).remove();
        Shape& band = made.shape().at(0, 0, 960, 60).fill(drawing::Color::fromQColor(Qt::darkBlue)).lastShape();
        Shape& dot = made.shape().at(900, 20, 20, 20).fill(drawing::Color::fromQColor(Qt::white)).lastShape();
        Shape& name = made.textBox("Harwick School").at(700, 15, 180, 30).lastShape();
        ASSERT_TRUE(ShapeRange({&band, &dot, &name}).group());
        // Slides 1 and 3 have the title at (100, 10), slide 2 at (300, 70). The new slide goes
        // right behind the odd one, yet must follow the other two.
        made.textBox(QString("Need %1").arg(number)).at(number == 2 ? 300 : 100, number == 2 ? 70 : 10, 200, 40);
        made.lastShape().textFrame().textRange().font().setColor(drawing::Color::fromQColor(Qt::white));
    }
    const Deck own = open(made.saved());
    _Slide& added = addBehind(own, 2);
    const ShapeRange shapes = added.shapes().range();
    // Each neighbour carries the group, but the new slide must get it once, and still as a group.
    EXPECT_EQ(std::ranges::count(shapes, ShapeType::Group, &Shape::type), 1);
    const auto title = std::ranges::find_if(shapes, &Shape::isTitle);
    ASSERT_NE(title, shapes.end());
    EXPECT_EQ((*title)->frame().topLeft(), QPointF(100, 10));
}

TEST_F(EmptySlides, areNotTheOnlyWhiteOneAmongSlidesThatEachHaveTheirOwnColour)
{
    // The three grounds always differ, so none is shared. The last colour decides: with white
    // among them a plain new slide fits in, and without it the new slide would stand out.
    for (const QColor& last : {QColor(0xF0C090), QColor(Qt::white)}) {
        Deck made = deck();
        const std::array colors{QColor(0xA0C0F0), QColor(0xF0A0A0), last};
        for (int number = 1; number <= 3; ++number) {
            made.slide(LayoutObject).shape(number, 1).textFrame().textRange().setText("Step by step");
            made.on(number).setFollowMasterBackground(false);
            const drawing::Color color = drawing::Color::fromQColor(colors[size_t(number - 1)]);
            made.on(number).background().item(1)->setFill(drawing::Fill::solid(color));
        }
        const Deck own = open(made.saved());
        const bool isWhiteAmongThem = last == Qt::white;
        _Slide& added = addBehind(own, 2);
        EXPECT_EQ(bool(added.followMasterBackground()), isWhiteAmongThem);
        // The counterpart of the check above: either the slide keeps its master's ground, or it
        // takes the fill of slide 2, right before it.
        EXPECT_EQ(added.background().item(1)->fill() == own.on(2).background().item(1)->fill(), !isWhiteAmongThem);
    }
}

TEST_F(EmptySlides, haveRoomForWordsWhereNoLayoutSaysWhereTheyStand)
{
    Deck made = deck();
    made.slide(LayoutObject).shape(1, 1).textFrame().textRange().setText("Step by step");
    // Empties the frames in the layout itself, so a new slide inherits places without any size.
    for (Shape* place : made.on(1).layout()->shapes().range())
        place->setFrame({});
    const Deck own = open(made.saved());
    for (const Shape* place : addBehind(own, 1).shapes().range())
        EXPECT_GT(place->width(), 480) << place->name().toStdString();
}

TEST_F(EmptySlides, areLeftAloneWhereNeighboursOnlyHaveContentAlike)
{
    // A small drawing in the middle and one that fills most of the page: both stand alike on the
    // two slides, and neither may be taken for part of the look.
    for (const QRectF& drawing : {QRectF(300, 200, 200, 150), QRectF(100, 120, 760, 400)}) {
        Deck made = deck();
        for (int number = 1; number <= 2; ++number) {
            made.slide(LayoutObject).shape("drawing").fill(dark).lastShape().setFrame(drawing);
            made.shape(number, 1).textFrame().textRange().setText("Step by step");
        }
        const Deck own = open(made.saved());
        _Slide& added = addBehind(own, 2);
        EXPECT_TRUE(added.followMasterBackground());
        for (const Shape* shape : added.shapes().range())
            EXPECT_TRUE(shape->isPlaceholder()) << shape->name().toStdString();
    }
}

TEST_F(EmptySlides, mayHaveAPlaceBesideThePage)
{
    Deck made = deck();
    made.slide(LayoutObject).shape(1, 1).textFrame().textRange().setText("Step by step");
    // Reaches from -900 to -100, wholly left of the page. No ground colours are found there, which
    // isHardlyRead() has to take as nothing to mend; the place must survive and no other be added.
    made.on(1).layout()->shapes().item(2)->setFrame({-900, 100, 800, 300});
    const Deck own = open(made.saved());
    EXPECT_EQ(addBehind(own, 1).shapes().count(), 2);
}

TEST_F(EmptySlides, canBeWrittenOnWhereAllLayoutsAreBlank)
{
    Deck made = deck();
    for (int number = 1; number <= 3; ++number) {
        // The box of 30 points plays the title and the one of 16 the text; both are plain boxes,
        // with size and position as the only hints.
        made.slide().textBox(QString("Part %1").arg(number)).at(60, 30, 400, 40);
        made.lastShape().textFrame().textRange().font().setSize(30);
        made.textBox("Sow the beans early, and reap them in July").at(60, 200, 500, 100);
        made.lastShape().textFrame().textRange().font().setSize(16);
    }
    _Master& master = *made.on(1).master();
    // Counts down, as removing a layout shifts the numbers of those after it. The layout in use is
    // spared, so the new slide has no other to turn to.
    for (int number = master.layoutCount(); number > 0; --number)
        if (CustomLayout* layout = master.layout(number); layout != made.on(1).layout())
            layout->remove();
    const Deck own = open(made.saved());
    const QMap<QString, QByteArray> before = partsOf(own.saved());
    _Slide& added = addBehind(own, 2);
    // Has to stop the test on failure, since both items are dereferenced right after.
    ASSERT_EQ(added.shapes().count(), 2);
    const Shape &title = *added.shapes().item(1), &text = *added.shapes().item(2);
    EXPECT_TRUE(title.isTitle());
    EXPECT_TRUE(text.isPlaceholder());
    EXPECT_EQ(title.frame().topLeft(), QPointF(60, 30));
    EXPECT_EQ(title.textFrame().textRange().font().size(), 30);
    EXPECT_EQ(text.textFrame().textRange().font().size(), 16);
    EXPECT_GT(text.top(), title.frame().bottom());
    // Adding the places and taking the look are separate steps in afterAddSlide(), yet one undo
    // has to remove them together with the slide.
    own.tool().undo(1);
    EXPECT_EQ(partsOf(own.saved()), before);
}

TEST_F(EmptySlides, showTypedWordsWhereTheirLayoutHidesThem)
{
    const drawing::Color light = drawing::Color::fromRgb(0xFFF4F4F4);
    // On the dark ground the layout's words can't be read and must be recoloured; on the light one
    // they can, and nothing may change.
    for (const auto& [ground, hidesWords] : {std::pair(dark, true), {light, false}}) {
        Deck made = deck();
        made.slide(LayoutObject).shape(1, 1).textFrame().textRange().setText("Step by step");
        made.on(1).master()->background().item(1)->setFill(drawing::Fill::solid(ground));
        const QByteArray saved = made.saved();
        const Deck plain = open(saved);
        // The yardstick: the same saved deck with a slide of the same layout, added without the
        // command.
        plain.slides().add(2, *plain.on(1).layout());
        const Deck own = open(saved);
        const QMap<QString, QByteArray> before = partsOf(own.saved());
        _Slide& added = addBehind(own, 1);
        // Equal parts on the light ground show that the attempts that failed left no trace in the
        // file.
        EXPECT_EQ(partsOf(own.saved()) == partsOf(plain.saved()), !hidesWords);
        const drawing::SchemeColorInterpreter theme = added.themeAgent().interpreter();
        for (Shape* place : added.shapes().range()) {
            EXPECT_FALSE(place->textFrame().hasText());
            const QColor words = place->textFrame().textRange().font().color().toQColor(&theme);
            // Holds for both grounds: on the light one the untouched colour has to be readable
            // already.
            EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, ground.toQColor(&theme)));
        }
        own.tool().undo(1);
        EXPECT_EQ(partsOf(own.saved()), before);
    }
}
