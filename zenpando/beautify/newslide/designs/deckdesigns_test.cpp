// A design for the whole deck.
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/beautify/newslide/newslide_test.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/theme/template/slide/ornaments.h"

#include "host/document/design.h"
#include "host/document/layoutedits.h"
#include "host/text/textframe.h"

// Puts catalogue designs and one plain local file on small decks through the design service and
// checks the slides afterwards. The first test asks through the page, so its answer comes by a
// signal and has to be waited for; the others call the service directly and can check the result
// on the next line. Decks made by a test are saved and opened again before the design comes, so
// that it meets them as a file of the user's would be read. The cover tests tell by the name of
// the layout whether a slide took the one with art, and by the shapes left on it whether anything
// was lost.
class DeckDesigns : public NewSlides
{
protected:
    KDesignTemplateDataService& designs = *ZenPandoManager::instance()->getDesignTemplateDataService();

    // The set is a copy because the path of the fetched file is added to it. The service takes
    // "file_name" as the design's file and downloads nothing more.
    bool apply(QVariantMap set)
    {
        set["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
        return designs.applyDesignTemplateFromMap(set);
    }
};

TEST_F(DeckDesigns, comeForTheWholeDeckOrNotAtAll)
{
    // Compared as a whole after a single undo, which shows that the design came in one step and
    // left nothing behind.
    const std::string before = contentOf(presentation());
    QVector<bool> applied;
    QObject::connect(&designs, &KDesignTemplateDataService::applyTemplteFinish, &window(),
                     [&](bool ok) { applied.append(ok); });
    const QVariantMap set = catalogueSet(2, 2);
    // "0" is the number for a slide that has no match. Each of the three slides gets an entry all
    // the same, as entries belong to slides by their places; only the design's own file is
    // fetched.
    QVariantList slidesWithout;
    for (int i = 0; i < 3; ++i)
        slidesWithout.append(QVariantMap{{"sid", "0"}});
    page->ask("beautifyDocumentWithMatchTemplate",
              {{"templateInfo", QVariantMap{{"design", set}, {"slides", slidesWithout}}}});
    ASSERT_TRUE(waitUntil([&] { return !applied.isEmpty(); }, PatientMs));
    ASSERT_TRUE(applied.last());
    // The index is read from the master, so a slide that was passed over shows by its former
    // master's tag.
    for (const _Slide* slide : slides().all())
        EXPECT_EQ(slide->master()->tags().value("OVO_VQ_TEMPLATE_INDEX"), set["tdx"].toString());
    presentation().transactionTool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(DeckDesigns, leaveWordsReadableOnAGroundOfTheUsersOwn)
{
    // The white picture covers the whole slide and stays white whatever theme comes. Light letters
    // that a dark design brings along would vanish on it.
    const Deck own =
        open(deck().slide().picture(plainImage(Qt::white)).at(0, 0, 960, 540).textBox("Words on it").saved());
    QVariantMap dark;
    // Looks through up to eleven sets, 1 to 11, and stops at the first of that name. If it is in
    // none of them, the check below ends the test before anything is applied.
    for (int i = 1; dark["name"] != "Midnight" && i < 12; ++i)
        dark = catalogueSet(2, i);
    ASSERT_EQ(dark["name"], "Midnight");
    ASSERT_TRUE(apply(dark));
    // The colour of the words may be a reference to the theme, so it is resolved with the theme
    // the slide has after the change.
    const drawing::SchemeColorInterpreter theme = own.on(1).themeAgent().interpreter();
    const QColor words = own.shape(1, 2).textFrame().textRange().font().color().toQColor(&theme);
    const QColor ground = own.painted(1).pixelColor(5, 5); // a plain paper may turn dark with the deck
    EXPECT_FALSE(BEAUTIFYDOCUMENT::isTextColorTooClose(words, ground)) << words.name().toStdString();
}

TEST_F(DeckDesigns, giveTheirFontsToTextsInAnotherFace)
{
    Deck made = deck().slide().textBox("Words in another face");
    // The face is set on the text itself, so a new theme alone would not reach it. It has to be
    // turned into a reference to the theme's fonts, which applyAndFit does for catalogue designs
    // but not for a user's own file.
    made.lastShape().textFrame().textRange().font().setName("Liberation Serif");
    const Deck own = open(made.saved());
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    EXPECT_NE(own.shape(1, 1).textFrame().textRange().font().themeReference(Font::Latin), Font::OwnFace);
}

TEST_F(DeckDesigns, showTheirOrnamentsThoughFormerOnesWereHidden)
{
    Deck made = deck().slide();
    // The band reaches from 0 to 14 and the picture starts at 5, so they overlap and the ornaments
    // are hidden. The saved deck then carries that switch into the new design, where its reason is
    // gone.
    made.on(1).layout()->shapes().addShape("rect", 0, 0, 14, 540);
    made.picture(plainImage(Qt::darkGreen)).at(5, 100, 300, 200);
    ASSERT_EQ(theme_template::hideOrnamentsInTheWay(made.on(1)), S_OK);
    const Deck own = open(made.saved());
    ASSERT_EQ(own.on(1).displayMasterShapes(), TriFalse);
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    // Ornaments are shown again once the new design is there and hidden only on slides where they
    // are still in the way; here they are not.
    EXPECT_EQ(own.on(1).displayMasterShapes(), TriTrue);
}

TEST_F(DeckDesigns, mayBePlainOnesOfTheUsersOwn)
{
    Deck made = deck().slide(LayoutTitleOnly).slide(LayoutObject).slide(LayoutTitleOnly);
    // The band belongs to the layout and not to the slide, so it has to go with the old design. At
    // 90 high from the top edge it covers the point (5, 5) that is looked at before and after.
    Shape& band = *made.on(2).layout()->shapes().addShape("rect", 0, 0, made.on(2).size().width(), 90);
    band.setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
    const Deck own = open(made.saved());
    ASSERT_EQ(own.painted(2).pixelColor(5, 5), QColor(Qt::darkBlue));
    QFile plain(files.filePath("plain.pptx"));
    ASSERT_TRUE(plain.open(QIODevice::WriteOnly));
    // A deck with one bare slide serves as the design. The file is closed before it is applied, so
    // that its bytes are on the disk.
    plain.write(deck().slide().saved());
    plain.close();
    // Any success code will do, S_FALSE too.
    ASSERT_GE(designs.applyLocalDesignFile(plain.fileName()), S_OK);
    EXPECT_EQ(own.painted(2).pixelColor(5, 5), QColor(Qt::white));
}

TEST_F(DeckDesigns, keepTheLettersOfACoverLarge)
{
    constexpr float large = 60;
    Deck made = deck().slide(LayoutTitle).slide(LayoutObject);
    // The size is set on the layout's place and not on the title, so the title merely inherits it.
    // With the new layout it would be lost if it weren't given back to covers of words.
    for (Shape* place : made.on(1).layout()->shapes().range())
        if (place->isTitle())
            place->textFrame().textRange().font().setSize(large);
    made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
    const Deck own = open(made.saved());
    ASSERT_EQ(own.shape(1, 1).textFrame().textRange().font().size(), large);
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    EXPECT_NEAR(own.shape(1, 1).textFrame().textRange().font().size(), large, 1);
}

TEST_F(DeckDesigns, giveTheirArtToACoverOfNothingButWords)
{
    // Words alone, words beside a photo, and words over a coloured band of the layout. Only the
    // photo is something that the cover would lose, so only that one keeps the bare layout.
    for (const auto& [hasPhoto, hadBand] : {std::pair(false, false), {true, false}, {false, true}}) {
        Deck made = deck().slide(LayoutTitle);
        if (hadBand)
            made.on(1)
                .layout()
                ->shapes()
                .addShape("rect", 0, 150, 960, 240)
                ->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkBlue)));
        made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
        made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
        if (hasPhoto)
            made.picture(plainImage(Qt::darkGreen)).at(600, 60, 320, 420);
        made.slide(LayoutObject);
        // The same small label stands on the layouts of both slides. It is no content of the cover
        // and must not keep the art away, nor get into the subtitle.
        for (const int number : {1, 2}) {
            Shape& label = *made.on(number).layout()->shapes().addShape("rect", 30, 505, 300, 24);
            label.setFill(drawing::Fill());
            label.textFrame().textRange().setText("Harwick School");
        }
        const Deck own = open(made.saved());
        ASSERT_TRUE(apply(catalogueSet(2, 2)));
        // Compares two truths: with a photo the layout must be another one, without it this one.
        EXPECT_EQ(own.on(1).layout()->name() == "cover with art", !hasPhoto);
        EXPECT_TRUE(own.shape(1, 2).placeholderSource());
        EXPECT_EQ(own.shape(1, 2).textFrame().textRange().text(), "Ann Lee, 9B");
    }
}

TEST_F(DeckDesigns, giveTheirArtAlsoToACoverWhoseTitleIsAnOrdinaryText)
{
    // Unframed, the words start at 220; framed, at 70, just inside a frame that reaches from 60 to
    // 460.
    for (const bool isFramed : {false, true}) { // the words stand at the top of it
        const double top = isFramed ? 70 : 220;
        Deck made = deck().slide(LayoutTitleOnly);
        // Without its title place the slide has two ordinary texts. The one of size 40 has to be
        // recognised as the title.
        made.shape(1, 1).remove();
        made.textBox("Volcanoes").at(300, top, 340, 80).lastShape().textFrame().textRange().font().setSize(40);
        made.textBox("Ann Lee, 9B").at(300, top + 100, 340, 30);
        if (isFramed)
            made.on(1).shapes().addShape("rect", 290, 60, 360, 400)->setFill(drawing::Fill());
        made.slide(LayoutObject);
        const Deck own = open(made.saved());
        ASSERT_TRUE(apply(catalogueSet(2, 2)));
        EXPECT_EQ(own.on(1).layout()->name(), "cover with art");
        // Two shapes in both cases: the texts went into the places of the layout, and the empty
        // frame is gone.
        EXPECT_EQ(own.on(1).shapes().count(), 2);
        EXPECT_TRUE(own.shape(1, 1).isTitle());
        EXPECT_EQ(own.shape(1, 2).textFrame().textRange().text(), "Ann Lee, 9B");
    }
}

TEST_F(DeckDesigns, leaveATableBehindTheWordsOfACoverThere)
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).remove();
    // The table has the very place and size of the frame in the test before, but it is content and
    // has to stay, so the table and the text make two shapes.
    made.on(1).shapes().addTable(3, 3, 290, 60, 360, 400);
    made.textBox("Volcanoes").at(300, 70, 340, 80).lastShape().textFrame().textRange().font().setSize(40);
    made.slide(LayoutObject);
    const Deck own = open(made.saved());
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    EXPECT_EQ(own.on(1).shapes().count(), 2);
}

TEST_F(DeckDesigns, giveTheirArtAlsoToACoverWithWordsThatHaveNoPlaceOnIt)
{
    // Once the third text shares the subtitle's place on the layout, once it is a loose box on a
    // slide without a subtitle.
    for (const bool isSecondSubtitle : {true, false}) {
        Deck made = deck().slide(isSecondSubtitle ? LayoutTitle : LayoutTitleOnly);
        made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
        made.shape(1, 1).setFrame({250, 190, 460, 100});
        if (isSecondSubtitle)
            made.shape(1, 2).textFrame().textRange().setText("A talk in the library");
        made.textBox("Ann Lee, 9B").at(700, 430, 200, 60);
        // Two shapes now refer to one place of the layout, so a new layout can't simply give each
        // its own. The link is made inside a change, as it edits the document.
        if (isSecondSubtitle)
            ASSERT_EQ(made.tool().change(
                          [&] { return linkToPlaceholder(made.lastShape(), *made.shape(1, 2).placeholderSource()); }),
                      S_OK);
        made.slide(LayoutObject);
        const Deck own = open(made.saved());
        ASSERT_TRUE(apply(catalogueSet(2, 2)));
        EXPECT_EQ(own.on(1).layout()->name(), "cover with art");
        // Title and subtitle are left. In the first case the loose line was joined to the
        // subtitle's own words, so the text is only checked at its end.
        EXPECT_EQ(own.on(1).shapes().count(), 2);
        EXPECT_TRUE(own.shape(1, 2).placeholderSource());
        EXPECT_TRUE(own.shape(1, 2).textFrame().textRange().text().endsWith("Ann Lee, 9B"));
    }
}

TEST_F(DeckDesigns, giveTheirArtAlsoToACoverWithAnEmptySubtitle)
{
    // The subtitle's place stays without text, which is nothing to lose, so the slide still counts
    // as a cover of words.
    Deck made = deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
    made.slide(LayoutObject);
    const Deck own = open(made.saved());
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    EXPECT_EQ(own.on(1).layout()->name(), "cover with art");
}

TEST_F(DeckDesigns, giveTheirArtToASectionThatWasAllInColour)
{
    // Slide 2 is neither first nor last, so words alone don't earn it the art; a layout that was
    // filled with colour from edge to edge does.
    for (const bool isInColor : {false, true}) {
        Deck made = deck().slide(LayoutTitle).slide(LayoutSectionHeader);
        if (isInColor)
            made.on(2)
                .layout()
                ->shapes()
                .addShape("rect", 0, 0, 960, 540)
                ->setFill(drawing::Fill::solid(drawing::Color::fromQColor(Qt::darkYellow)));
        made.shape(2, 1).textFrame().textRange().setText("Volcanoes");
        made.slide(LayoutObject);
        const Deck own = open(made.saved());
        ASSERT_TRUE(apply(catalogueSet(2, 2)));
        EXPECT_EQ(own.on(2).layout()->name() == "cover with art", isInColor);
    }
}

TEST_F(DeckDesigns, leaveALineAboveTheTitleOfACoverThere)
{
    Deck made = deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Volcanoes");
    made.shape(1, 2).textFrame().textRange().setText("Ann Lee, 9B");
    // Ends at 90, above the title. It has no place on the new layout and should stay a shape of
    // its own there, the third one, and not be joined to the subtitle.
    made.textBox("Harwick School").at(60, 60, 300, 30);
    made.slide(LayoutObject);
    const Deck own = open(made.saved());
    ASSERT_TRUE(apply(catalogueSet(2, 2)));
    ASSERT_EQ(own.on(1).layout()->name(), "cover with art");
    EXPECT_EQ(own.shape(1, 2).textFrame().textRange().text(), "Ann Lee, 9B");
    ASSERT_EQ(own.on(1).shapes().count(), 3);
    EXPECT_LT(own.shape(1, 3).frame().bottom(), own.shape(1, 2).top());
}

TEST_F(DeckDesigns, goAgainWhenTheLastOfTheirSlidesCantBeInserted)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    const QVariantMap set = catalogueSet();
    const QVariantMap slide = fetch(slideOf(set, "text", 3)["sid"].toInt(), "slide.pptx");
    QVariantMap design = set;
    design["file_name"] = fetch(set["mid"].toInt(), "design.pptx")["file_name"];
    // The first slide can be inserted and the second has no file, so the failure comes when the
    // design and one slide are already in. Content and count of undo steps must then be as before.
    design["slides"] = QVariantList{slide, QVariantMap{{"file_name", files.filePath("none.pptx")}}};
    EXPECT_FALSE(designs.applyDesignTemplateFromMap(design));
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    // The same file twice makes two slides: 3 and 2 are 5, in one step with the design.
    design["slides"] = QVariantList{slide, slide};
    EXPECT_TRUE(designs.applyDesignTemplateFromMap(design));
    EXPECT_EQ(slides().count(), 5);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
}
