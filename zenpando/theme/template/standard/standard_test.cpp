/*
 * Checks what a deck looks like after its slides were put on the standard layouts. Most tests
 * build slides with the tags of a recognition, run standardise once and then look at what is left,
 * what became a placeholder and what was lost. Ornaments and logos have exact coordinates, since a
 * few points can decide whether they go or stay. The last tests call the functions for names,
 * stacking, moved text and prompts directly. Slides and shapes are numbered from 1 here, while the
 * indexes given to standardise count from 0.
 */
#include "zenpando/theme/template/standard/standard_layouts_test.h"

#include "host/animation/timeline.h"
#include "host/document/layoutedits.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/testing/belongings.h"
#include "host/text/textbody.h"
#include "zenpando/theme/template/shapes/placeholder_objects.h"
#include "zenpando/theme/template/shapes/z_order.h"
#include "zenpando/theme/template/standard/themelayoutplaceholdertext.h"

#include <QPainter>

#include <array>

namespace
{

// With the kinds and units that a recognition would give it.
Deck taggedTalk()
{
    Deck talk = deckFrom(readFile(sampleTalk()));
    const QMap<int, QString> kinds{{1, "title"}, {2, "contents"}, {3, "sectionTitle"}, {14, "endPage"}};
    for (_Slide* slide : talk.slides().range()) {
        slide->tags().add(TagKey::slideType, kinds.value(slide->index(), "text"));
        for (Shape* shape : slide->shapes().range()) {
            // Only placeholders with words get a unit tag: titles a, subtitles b and the rest f.
            // Headers, footers and empty ones go without.
            const auto kind = PlaceholderKind(shape->placeholderKind());
            if (kind != PlaceholderKind::None && !placeholder::isHeaderOrFooter(kind) && shape->drawing().hasText())
                shape->tags().add(TagKey::unitType, placeholder::isTitle(kind)          ? "a"
                                                    : kind == PlaceholderKind::Subtitle ? "b"
                                                                                        : "f");
        }
    }
    return talk;
}

// In stacking order from the back, so comparing two lists also shows a changed order.
QStringList namesOn(SlideBase& page)
{
    QStringList names;
    for (const Shape* shape : page.shapes().range())
        names << shape->name();
    return names;
}

int picturesOn(SlideBase& page)
{
    return int(std::ranges::count(page.shapes().range(), ShapeType::Picture, &Shape::type));
}

} // namespace

TEST_F(StandardLayouts, aTalkKeepsAllItHasAndOneUndoBringsItBack)
{
    const Deck talk = taggedTalk();
    const QByteArray before = talk.saved();
    // The id is kept because the shape's number on the slide may change.
    const int titleId = talk.shape(6, 1).id();

    ASSERT_TRUE(succeeded(standardise(talk)));

    EXPECT_EQ(lostBetween(before, talk.saved()), QStringList());
    EXPECT_TRUE(hasStandardLayouts(*talk.designs().item(1)));
    const std::pair<int, LayoutKind> expected[] = {{1, LayoutKind::Title},         {2, LayoutKind::Contents},
                                                   {3, LayoutKind::SectionHeader}, {6, LayoutKind::TitleAndContent},
                                                   {10, LayoutKind::TitleOnly},    {14, LayoutKind::End}};
    for (const auto& [number, kind] : expected)
        EXPECT_EQ(layoutTypeFromName(slideLayoutName(talk.on(number))), int(kind)) << number;
    EXPECT_TRUE(isPlainTitleContentSlide(talk.on(6), slideLayoutName(talk.on(6))));
    EXPECT_EQ(talk.on(6).shapes().findById(titleId)->placeholderType(), int(PlaceholderType::Title));
    // The tags that applyZOrder sorts by are needed only on the way and mustn't reach the saved
    // file.
    for (const QByteArray& part : partsOf(talk.saved()))
        EXPECT_FALSE(part.contains("ZOrder"));

    talk.tool().undo();
    EXPECT_EQ(partsOf(talk.saved()), partsOf(before));
}

// The slide starts with an empty title and an empty body, and both have to survive, hence the
// count of 2.
TEST_F(StandardLayouts, aSlideWithoutWordsKeepsThePlacesForThem)
{
    Deck made = deck().slide(LayoutObject).tagged(TagKey::slideType, "text");
    ASSERT_TRUE(succeeded(standardise(made)));
    EXPECT_EQ(layoutTypeFromName(slideLayoutName(made.on(1))), int(LayoutKind::TitleAndContent));
    EXPECT_EQ(made.on(1).shapes().count(), 2);
}

// The same section is tried with an object of 470 and one of 50. Only the large one turns it into
// a text slide, and the object stays in both cases.
TEST_F(StandardLayouts, aSlideOfAnEmbeddedObjectIsNoSection)
{
    for (const auto& [side, kind] : {std::pair(470, "text"), std::pair(50, "sectionTitle")}) {
        Deck made = deck();
        _Slide& slide = page(made, "sectionTitle").on(1);
        addObject(slide, "Map", side);

        ASSERT_TRUE(succeeded(standardise(made)));

        EXPECT_EQ(slide.tags().value(TagKey::slideType), kind);
        EXPECT_TRUE(namesOn(slide).contains("Map"));
    }
}

// The title begins at 350, below the ring that ends at 280, so it stays an ordinary text box in
// its place. The ring is animated, and both it and its effect have to survive.
TEST_F(StandardLayouts, aSectionWhoseDrawingMovesKeepsItsArrangement)
{
    Deck made = deck();
    _Slide& slide = page(made, "sectionTitle").on(1);
    Shape& title = *slide.shapes().item(1);
    title.setFrame({200, 350, 500, 80});
    Shape& ring = made.shape("Ring").at(380, 80, 200, 200).tagged(TagKey::unitType, "i").lastShape();
    ASSERT_TRUE(
        slide.timeline().mainSequence().addEffect(ring, animation::EffectType::Fade, animation::EffectClass::Entrance));

    ASSERT_TRUE(succeeded(standardise(made)));

    EXPECT_EQ(slide.timeline().mainSequenceCount(), 1);
    EXPECT_TRUE(slide.shapes().item("Ring"));
    EXPECT_FALSE(title.isPlaceholder()) << "what stands below it is no headline";
    EXPECT_EQ(title.frame().topLeft(), QPointF(200, 350));
}

TEST_F(StandardLayouts, slidesThatWereNotChosenStayAsTheyAre)
{
    Deck made = deck();
    for (const char* kind : {"title", "title", "text", "text", "text"}) {
        page(made, kind).picture(plainImage(Qt::red)).at(900, 10, 40, 30);
        made.shape("Ornament").at(0, 0, 30, 300).tagged(TagKey::unitType, "i");
    }
    const QStringList names = namesOn(made.on(1));
    const QImage cover = made.painted(1);
    const QImage text = made.painted(3);

    // These are slides 5 and 2, given out of order on purpose of the call; slides 1, 3 and 4
    // aren't to change.
    ASSERT_TRUE(succeeded(standardise(made, {4, 1})));

    EXPECT_EQ(namesOn(made.on(1)), names);
    EXPECT_EQ(made.painted(1), cover);
    EXPECT_EQ(made.painted(3), text);
    // The ornament of slide 1 still has its unit tag alone: slides that weren't chosen get no new
    // tags either.
    EXPECT_EQ(made.shape(1, 3).tags().count(), 1);
    EXPECT_EQ(made.on(2).shapes().count(), 2) << "title and the user's picture";
    EXPECT_EQ(made.on(5).shapes().count(), 2) << "the ornament that all slides had is gone, their logo isn't";
}

TEST_F(StandardLayouts, aCoverLosesOnlyItsDecoration)
{
    Deck made = deck();
    page(made, "title").shape("Bar").at(0, 0, 960, 20);
    made.textBox("Ann Lee").at(200, 300, 200, 30).tagged(TagKey::unitType, "f").tagged(TagKey::unitSubType, "b");
    made.textBox("May 2026").at(200, 340, 200, 30).tagged(TagKey::unitType, "f").tagged(TagKey::unitSubType, "c");
    Shape* one = &made.picture(plainImage(Qt::red)).at(700, 300, 80, 60).lastShape();
    // Each picture is fetched right after it is made, because lastShape moves on with the next
    // one.
    ShapeRange({one, &made.picture(plainImage(Qt::blue)).at(800, 300, 80, 60).lastShape()}).group();
    made.on(1).shapes().addTable(2, 2, 50, 400, 200, 60);
    const QByteArray before = made.saved();
    // The author is the third shape now but the second afterwards, when the bar has moved to the
    // layout. Title, author, date, group and table are the 5 that remain.
    const float size = made.shape(1, 3).textFrame().textRange().font().size();

    ASSERT_TRUE(succeeded(standardise(made)));

    EXPECT_EQ(lostBetween(before, made.saved()), QStringList());
    EXPECT_EQ(made.on(1).shapes().count(), 5);
    EXPECT_TRUE(made.on(1).layout()->shapes().item("Bar"));
    EXPECT_EQ(made.shape(1, 2).placeholderSource()->textFrame().textRange().text(), "署名");
    EXPECT_EQ(made.shape(1, 3).placeholderSource()->textFrame().textRange().text(), "时间日期");
    const TextRange author = made.shape(1, 2).textFrame().textRange();
    // The words now sit in a placeholder, but neither its size nor its bullets may show on them.
    EXPECT_EQ(author.font().size(), size);
    EXPECT_EQ(author.paragraphFormat().bulletKind(), BulletNone);
}

// The album has reds of 0, 80 and 160, so no picture repeats. Otherwise the factor 0 makes all
// three the same black ground, and it goes from each slide.
TEST_F(StandardLayouts, anAlbumKeepsItsPhotosButARepeatedGroundGoes)
{
    for (const bool isAlbum : {true, false}) {
        Deck made = deck();
        for (int number = 0; number < 3; ++number)
            made.slide()
                .tagged(TagKey::slideType, "text")
                .picture(plainImage(QColor(isAlbum * 80 * number, 0, 0)))
                .at(0, 0, 960, 540);
        ASSERT_TRUE(succeeded(standardise(made)));
        for (_Slide* slide : made.slides().range())
            EXPECT_EQ(picturesOn(*slide), int(isAlbum));
    }
}

// White bars, 8 pixels wide with one every 18, are taken for letters. Place and size are the same
// in both rounds, so the bars alone decide.
TEST_F(StandardLayouts, aBannerWithLettersStaysOnEachSlideWhilePlainOnesGo)
{
    for (const bool hasLetters : {true, false}) {
        QImage banner = plainImage(Qt::darkCyan).scaled(960, 120);
        for (int x = 40; hasLetters && x < banner.width(); x += 18)
            QPainter(&banner).fillRect(x, 20, 8, 80, Qt::white);
        Deck made = deck();
        for (int number = 0; number < 4; ++number)
            page(made, "text").picture(banner).at(0, 0, 960, 120);
        ASSERT_TRUE(succeeded(standardise(made)));
        for (_Slide* slide : made.slides().range())
            EXPECT_EQ(picturesOn(*slide), int(hasLetters));
    }
}

// Left is the same on each slide, but Right starts at 200, 230, 260 and 290, so only Left repeats
// in place. It must not go alone, as the two make one bar. A line is the same case with height 0
// and no fill.
TEST_F(StandardLayouts, bothPartsOfABarOrLineStayWhereOneDoes)
{
    for (const bool isLine : {false, true}) {
        const float height = isLine ? 0 : 16;
        Deck made = deck();
        for (int number = 0; number < 4; ++number) {
            page(made, "text").shape("Left").at(0, 50, 80, height);
            made.shape("Right").at(200 + 30 * number, 50, 760 - 30 * number, height);
            for (const char* part : {"Left", "Right"})
                if (isLine)
                    made.on(number + 1).shapes().item(part)->setFill({});
        }
        ASSERT_TRUE(succeeded(standardise(made)));
        for (const char* part : {"Left", "Right"})
            EXPECT_TRUE(made.on(2).shapes().item(part)) << part << isLine;
    }
}

TEST_F(StandardLayouts, aBandStaysBehindItsWordsAndBehindALogo)
{
    // The third part reaches from -10 to 60 and so beyond the band, which ends at 50. The band has
    // to stay behind it all the same.
    const struct {
        QRectF frame;
        const char* words; // none in a logo
    } cases[] = {{{880, 10, 40, 30}, ""}, {{600, 0, 360, 50}, "Garden"}, {{90, -10, 150, 70}, "Garden"}};
    for (const auto& [frame, words] : cases) {
        Deck made = deck();
        for (int number = 0; number < 4; ++number) {
            page(made, "text").shape("Band").at(0, 0, 960, 50);
            if (*words)
                made.shape("Part").fill(accent(2)).text(words);
            else
                made.picture(plainImage(Qt::red));
            made.at(frame.x(), frame.y(), frame.width(), frame.height());
        }
        ASSERT_TRUE(succeeded(standardise(made)));
        EXPECT_TRUE(made.on(2).shapes().item("Band")) << frame.x();
    }
}

TEST_F(StandardLayouts, theThreadOfAPictureThatStaysIsKeptWithIt)
{
    QImage bell(160, 120, QImage::Format_ARGB32_Premultiplied);
    bell.fill(Qt::transparent);
    for (int x = 20; x < 140; x += 18) // a sign
        QPainter(&bell).fillRect(x, 10, 8, 100, Qt::red);
    const struct {
        float left;
        bool hasCap; // between them
        bool stays;
    } cases[] = {{900, false, true}, {700, false, false}, {900, true, true}};
    // The bell spans 880 to 920 and begins at height 10. A thread at 900 that ends at 14 touches
    // it, one at 700 doesn't. In the last case the thread ends at 6, but the cap from 4 to 12
    // overlaps both, so the thread is held through the cap.
    for (const auto& [left, hasCap, stays] : cases) {
        Deck made = deck();
        for (int number = 0; number < 4; ++number) {
            page(made, "text").picture(bell).at(880, 10, 40, 30).shape("Thread").at(left, 0, 0, hasCap ? 6 : 14);
            if (hasCap)
                made.shape("Cap").at(890, 4, 20, 8);
        }
        ASSERT_TRUE(succeeded(standardise(made)));
        EXPECT_EQ(picturesOn(made.on(2)), 1);
        EXPECT_EQ(made.on(2).shapes().item("Thread") != nullptr, stays) << left;
        EXPECT_EQ(made.on(2).shapes().item("Cap") != nullptr, hasCap);
    }
}

TEST_F(StandardLayouts, manyRepeatedPicturesGoTogether)
{
    // Each is missing on one slide, so no two of them are on the same slides.
    constexpr int count = 17;
    // Slide 1 has all 17 pictures. Any k of them are together on 18 - k slides, and k * (18 - k)
    // is highest at 9 with 81, while 8 or 10 give 80. So 17 - 9 = 8 are left on slide 1.
    Deck made = deck();
    for (int number = 0; number <= count; ++number) {
        page(made, "text");
        for (int logo = 0; logo < count; ++logo)
            if (logo + 1 != number)
                made.picture(plainImage(QColor(logo * 15, 0, 99))).at(10 + logo * 50, 10, 40, 30);
    }
    ASSERT_TRUE(succeeded(standardise(made)));
    EXPECT_EQ(picturesOn(made.on(1)), count - 9) << "nine pictures on nine slides are the most";
}

TEST_F(StandardLayouts, anOrnamentOfSeveralPicturesGoesAsAWhole)
{
    constexpr int last = 12; // too far from the first slide to be looked at for other things
    Deck made = deck();
    for (int number = 1; number <= last; ++number) {
        page(made, "text", "Bed " + QString::number(number));
        if (number != 1 && number != last)
            continue;
        // At four pixels a point the images have 528000, 140160, 259200 and 444000 pixels. The
        // limit of isSmall is 460800 on a slide of 960 by 540, so the first is too large for the
        // search. It goes because the other three are a set of more than two, and it is
        // see-through and at the edge.
        const std::array<QRectF, 4> corners{
            {{0, 0, 300, 110}, {900, 0, 60, 146}, {870, 300, 90, 180}, {0, 390, 185, 150}}};
        for (const QRectF& corner : corners) {
            QImage blob((4 * corner.size()).toSize(), QImage::Format_ARGB32);
            blob.fill(Qt::transparent);
            QPainter painter(&blob);
            painter.setPen(Qt::NoPen);
            // The colour comes from the width, which gives each corner an image of its own.
            painter.setBrush(QColor(int(corner.width()) / 2, 90, 60));
            painter.drawEllipse(blob.rect());
            painter.end();
            made.picture(blob).at(float(corner.x()), float(corner.y()), float(corner.width()), float(corner.height()));
        }
    }
    ASSERT_TRUE(succeeded(standardise(made)));
    for (const int number : {1, last})
        EXPECT_EQ(picturesOn(made.on(number)), 0);
}

TEST_F(StandardLayouts, drawnMarksAtTheEdgeGoButLogosAndWhatStandsByTitlesStay)
{
    Deck made = deck();
    page(made, "text");
    for (int number = 2; number <= 4; ++number) {
        // The title now begins at 60 and spans 20 to 60 in height. The dot from 40 to 56 stands
        // just before it and stays with it, while the bar from 0 to 92 has to go.
        page(made, "text", "Bed " + QString::number(number)).at(60, 20, 500, 40).shape("Bar").at(26, 0, 4, 92);
        made.shape("Dot").at(40, 32, 16, 16);
        for (const int part : {0, 1, 2}) // in three colours, under the first letters and beyond the last one
            made.shape("Line").at(float(64 + 40 * part), 60, 40, 3);
        made.shape("Arrow").at(26, 400, 40, 20);
        // Ends at 450, where the wall starts. The wall reaches down to 210, past the top fifth at
        // 108, so the two are a figure and not marks.
        made.shape("Edge").at(300, 60, 150, 2);
        made.shape("Wall").at(450, 60, 2, 150);
        made.shape("Board").at(876, 6, 48, 38).fill(drawing::Color::fromRgb(0xFFFFFFFF));
        made.picture(plainImage(Qt::red)).at(880, 10, 40, 30);
        // Each is small enough for a mark: even the disc has 56 * 56 = 3136 square points, below
        // the 5184 allowed on 960 by 540. They stay because together they are a drawn sign.
        made.shape("Disc").at(800, 12, 56, 56).shape("Moon").at(817, 23, 16, 34);
    }
    ASSERT_TRUE(succeeded(standardise(made)));
    EXPECT_FALSE(made.on(3).shapes().item("Bar"));
    EXPECT_TRUE(made.on(3).shapes().item("Board")) << "of a logo";
    EXPECT_TRUE(made.on(3).shapes().item("Disc"));
    EXPECT_TRUE(made.on(3).shapes().item("Moon"));
    EXPECT_TRUE(made.on(3).shapes().item("Dot"));
    EXPECT_EQ(std::ranges::count(made.on(3).shapes().range(), "Line", &Shape::name), 3);
    EXPECT_TRUE(made.on(3).shapes().item("Arrow"));
    EXPECT_TRUE(made.on(3).shapes().item("Edge")) << "a part of a figure";
    EXPECT_EQ(picturesOn(made.on(3)), 1);
}

TEST_F(StandardLayouts, whatStandsByTitlesStaysWhereAllPagesHaveIt)
{
    Deck made = deck();
    // Standing by the title spares the dot, but standing behind the first letters of plain text
    // doesn't spare the band.
    for (int number = 0; number < 3; ++number)
        page(made, "text")
            .at(60, 20, 500, 40)
            .shape("Dot")
            .at(40, 32, 16, 16)
            .shape("Bar")
            .at(26, 0, 4, 92)
            .shape("Band") // behind the first letters of other words
            .at(50, 66, 50, 16)
            .textBox("How we worked")
            .at(60, 60, 300, 30);
    // As a group the paw is passed over by isMarkAtHead, unlike the loose disc and moon above.
    for (int number = 1; number <= 3; ++number) {
        std::vector<Shape*> paw;
        for (const QRectF& part : {QRectF(880, 30, 24, 20), {872, 24, 9, 12}, {890, 19, 9, 12}, {903, 24, 9, 12}}) {
            paw.push_back(
                made.on(number).shapes().addShape("ellipse", part.x(), part.y(), part.width(), part.height()));
            paw.back()->setFill(drawing::Fill::solid(drawing::Color::fromRgb(0xFFC55A11)));
        }
        ShapeRange(paw).group()->setName("Paw");
    }
    ASSERT_TRUE(succeeded(standardise(made)));
    EXPECT_TRUE(made.on(2).shapes().item("Paw"));
    EXPECT_TRUE(made.on(2).shapes().item("Dot"));
    EXPECT_FALSE(made.on(2).shapes().item("Band"));
    EXPECT_FALSE(made.on(2).shapes().item("Bar"));
}

TEST_F(StandardLayouts, anEmptyTitleOrOneInAGroupStopsNothing)
{
    Deck made = deck().slide(LayoutObject).tagged(TagKey::slideType, "text");
    made.shape(1, 1).tags().add(TagKey::unitType, "a");
    // Taken before the next box is made, after which lastShape would be that one.
    Shape* title = &page(made, "sectionTitle", "Roots").lastShape();
    ShapeRange({title, &made.textBox("and branches").at(200, 300, 300, 40).lastShape()}).group();
    const QByteArray before = made.saved();

    ASSERT_TRUE(succeeded(standardise(made)));

    // The word may move to another box, but must neither vanish nor double.
    EXPECT_EQ(belongingsOf(made.saved()).value("word Roots"), belongingsOf(before).value("word Roots"));
    EXPECT_EQ(made.shape(2, 2).placeholderType(), int(PlaceholderType::Title));
    EXPECT_EQ(made.shape(2, 2).textFrame().textRange().text(), "Roots");
}

TEST_F(StandardLayouts, theNewestStandardDesignHasTheName)
{
    const Deck made = deck().slide();
    made.presentation().pageSetup().setSize(720, 540);
    Design* design = nullptr;
    for (int round = 0; round < 3; ++round)
        ASSERT_EQ(addStandardThemeDesign(made.presentation(), &design), S_OK);
    preserveCustomDesigns(made.presentation());

    const Deck again = made.reopened();
    QStringList names;
    for (const _Master* master : again.designs().masters())
        names << master->design()->name() + (master->design()->preserved() ? " kept" : "");
    // The design added last has the bare name, and the two before it have numbers in front.
    EXPECT_EQ(names.mid(0, 3).join(", "), "Zavuri 主题, 2_Zavuri 主题, 1_Zavuri 主题");
    EXPECT_TRUE(names.last().endsWith("kept"));
    for (const LayoutKind kind : {LayoutKind::VerticalText, LayoutKind::PictureCaption, LayoutKind::TitleAndSubtitle}) {
        CustomLayout* layout = nullptr;
        ASSERT_EQ(getOrCreateLayout(*design, int(kind), &layout), S_OK);
        // Headers and footers are taken off the count, which leaves the places for content.
        EXPECT_EQ(layout->shapes().count() - layout->GetHeadersFooters().count(),
                  kind == LayoutKind::PictureCaption ? 3 : 2);
        for (const Shape* shape : layout->shapes().range())
            EXPECT_TRUE(presentationSlideRect(made.presentation()).contains(shape->frame()));
    }
    // A number in front of the name is ignored, while a single letter after it makes the layout
    // unknown.
    EXPECT_EQ(layoutTypeFromName("3_末尾幻灯片"), int(LayoutKind::End));
    EXPECT_EQ(layoutTypeFromName("末尾幻灯片x"), int(LayoutKind::Unknown));
}

TEST_F(StandardLayouts, shapesAreStackedByWhereTheyCameFrom)
{
    Deck made =
        deck().slide().shape("slide").tagged(ZOrderTag::slide, "0").shape("layout").tagged(ZOrderTag::layout, "2");
    made.shape("master 10").tagged(ZOrderTag::master, "10").shape("one").shape("two");
    made.shape("master 9").tagged(ZOrderTag::master, "9");
    // From the back come master, untagged, layout and slide. The master's tags are compared as
    // numbers, or 10 would come before 9.
    applyZOrder(made.on(1).shapes().range());
    EXPECT_EQ(namesOn(made.on(1)).join(", "), "master 9, master 10, one, two, layout, slide");
}

TEST_F(StandardLayouts, aBodyTakesAllTextsAndATitleOne)
{
    Deck made = deck().slide(LayoutObject);
    QMap<QString, Shape*> places{{"a", &made.shape(1, 1)}, {"f", &made.shape(1, 2)}};
    // Sow and Reap both go to the body, in this order and as two paragraphs. The title takes Year
    // and is then full, so Left stays in a box of its own.
    for (const auto& [type, words] : {std::pair("l_h_a", "Sow"), {"a", "Year"}, {"l_h_f", "Reap"}, {"a", "Left"}})
        moveTextToMappedShape(places, made.textBox(words).lastShape(), type);

    QStringList texts;
    for (const Shape* shape : made.on(1).shapes().range())
        texts << shape->textFrame().textRange().text();
    EXPECT_EQ(texts, QStringList({"Year", "Sow\rReap", "Left"}));
}

TEST(LayoutPrompts, takeAsMuchRoomAsTheUsersWords)
{
    // 14 letters still get the short prompt, 15 the long one. The type e has a prompt on a section
    // and an empty one on a cover.
    const struct {
        const char* slide;
        const char* type;
        QString text;
        QString prompt;
    } cases[] = {{"title", "a", QString(14, 'x'), "编辑母版标题"},
                 {"title", "a", QString(15, 'x'), "单击编辑母版标题"},
                 {"title", "b", "一二三四五", "编辑副标题"},
                 {"sectionTitle", "e", "1", "编号"},
                 {"title", "e", "1", ""},
                 {"text", "l_h_f", "正文", "正文"}};
    for (const auto& one : cases)
        EXPECT_EQ(theme_template::ThemeLayoutPlaceholderText().promptFor(one.slide, one.type, {}, one.text),
                  one.prompt);
}
