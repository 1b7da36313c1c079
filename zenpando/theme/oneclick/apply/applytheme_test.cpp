/*
 * Runs whole theme changes on talks and checks what comes of them. A test builds or trims a deck,
 * saves and opens it, then calls change, which gives back how the run ended, and afterwards
 * compares tags, frames, texts, painted slides or the saved parts, often once more after an undo.
 * Theme files come from a local service, whose answers bend can spoil. Slides are counted from 1
 * in on() and in the painted pictures, but from 0 in the list of chosen slides that change takes.
 */
#include "zenpando/theme/oneclick/apply/themed_talks_test.h"

namespace
{

// Takes the shape with the most paragraphs, the first of them if several have as many. The slide
// must have at least one shape, as the result is dereferenced without a check.
Shape& listOf(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    return **std::ranges::max_element(shapes, {},
                                      [](Shape* one) { return one->textFrame().textRange().paragraphCount(); });
}

// The sample talk with five entries on its agenda, and a second section.
QByteArray talk(const QString& name = "en-16x9")
{
    const Deck made = talkOfWords(name);
    text::TextBody& agenda = *listOf(made.on(Agenda)).drawing().textBody();
    // Paragraphs count from 0 here, so number 5 is the sixth, and the cut begins at the break
    // before it. If that starts at 40 in a body of 61 characters, the 21 from 39 to 59 go and the
    // last one stays.
    const int end = agenda.paragraph(5).start - 1;
    agenda.remove(end, agenda.length() - 1 - end);
    // The second section becomes slide 9, which the tests choose as index 8.
    made.on(Section).duplicate()->moveTo(9);
    return made.saved();
}

// Gives the texts in the order of the shapes on the slide. In these tests "e" marks the number of
// a section, "l_h_a" an entry of the agenda, "l_h_i" what carries its number, and "f" a list that
// stays in one box.
QStringList textsOf(_Slide& slide, const QString& unitType)
{
    QStringList texts;
    for (Shape* shape : slide.shapes().range())
        if (shape->tags().value(TagKey::unitType) == unitType)
            texts << shape->textFrame().textRange().text();
    return texts;
}

// Null if the slide has no placeholder of type 1 or 3. Some tests dereference the result at once,
// so their slides need such a title.
Shape* titleOf(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (shape->placeholderType() == 1 || shape->placeholderType() == 3)
            return shape;
    return nullptr;
}

// The tag is read from the master, so it tells whose design the slide stands on, also for a slide
// that carries no tag itself.
QString themeOf(_Slide& slide)
{
    return slide.master()->tags().value(TagKey::templateIndex);
}

QList<QImage> picturesOf(const Deck& deck)
{
    QList<QImage> pictures;
    for (int number = 1; number <= deck.slides().count(); ++number)
        pictures << deck.painted(number);
    return pictures;
}

// But for the numbers that a theme writes in its own way.
QStringList lostWords(const QByteArray& before, const Deck& after)
{
    // The lookahead drops lines that begin with a whole number: "word 01" goes, while "word 2nd"
    // stays because no word ends after its 2.
    return lostBetween(before, after.saved()).filter(QRegularExpression("^(?!word \\d+\\b)"));
}

// Of the theme, or of its agenda with so many entries.
QString pathOfFile(int themeId, int entries = 0)
{
    // The first match in the order of names is taken. Without a match value(0) is empty, and the
    // path is just "/files/".
    const QString pattern = entries == 0 ? QStringLiteral("theme-%1-????????????.pptx").arg(themeId)
                                         : QStringLiteral("theme-%1-contents%2-*").arg(themeId).arg(entries);
    return "/files/" + QDir(QCoreApplication::applicationDirPath() + "/service-data").entryList({pattern}).value(0);
}

// Gives each shape an entrance on a click of its own, in the order of the list and not of the
// slide. Ids 1 and 2 belong to the root and the main sequence, and each effect takes four: the
// first shape has 3 to 6, the second 7 to 10.
void animate(_Slide& slide, const std::vector<const Shape*>& shapes)
{
    std::string effects;
    int next = 3;
    for (const Shape* shape : shapes) {
        effects +=
            QStringLiteral("<p:par><p:cTn id='%1' fill='hold'><p:childTnLst><p:par><p:cTn id='%2' fill='hold'>"
                           "<p:childTnLst><p:par><p:cTn id='%3' presetClass='entr' nodeType='clickEffect'>"
                           "<p:childTnLst><p:set><p:cBhvr><p:cTn id='%4'/><p:tgtEl><p:spTgt spid='%5'/></p:tgtEl>"
                           "</p:cBhvr></p:set></p:childTnLst></p:cTn></p:par></p:childTnLst></p:cTn></p:par>"
                           "</p:childTnLst></p:cTn></p:par>")
                .arg(next)
                .arg(next + 1)
                .arg(next + 2)
                .arg(next + 3)
                .arg(shape->id())
                .toStdString();
        next += 4;
    }
    slide.presentation().transactionTool().change([&] {
        slide.presentation().journal().insertXml(
            slide.presentation().journal().ensure(slide.node(), "p:timing"),
            "<p:tnLst><p:par><p:cTn id='1' nodeType='tmRoot'><p:childTnLst><p:seq><p:cTn id='2' nodeType='mainSeq'>"
            "<p:childTnLst>" +
                effects + "</p:childTnLst></p:cTn></p:seq></p:childTnLst></p:cTn></p:par></p:tnLst>");
        return S_OK;
    });
}

} // namespace

// Two talks in different languages and formats get different themes. The tags, layouts, title
// frames and fonts have to be those of a deck made in the theme, and none of its sample texts that
// begin with "Add " may be left.
TEST_F(ApplyTheme, anUntaggedTalkLooksAsIfMadeInTheTheme)
{
    for (const auto& [name, id] : {std::pair("en-16x9", FirstTheme), std::pair("zh-4x3-branded", FirstTheme + 5)}) {
        SCOPED_TRACE(name);
        const Deck deck = open(talk(name));
        const QByteArray before = deck.saved();
        const QStringList entries = listOf(deck.on(Agenda)).textFrame().textRange().text().split('\r');
        deck.on(Points).select();

        ASSERT_EQ(change(deck, id), "success");

        EXPECT_EQ(textsOf(deck.on(Agenda), "l_h_a"), entries);
        EXPECT_EQ(textsOf(deck.on(Section), "e") + textsOf(deck.on(9), "e"), QStringList({"01", "02"}));
        EXPECT_EQ(deck.on(Cover).tags().value(TagKey::slideThemeId), QString::number(id));
        for (_Slide* slide : deck.slides().all()) {
            SCOPED_TRACE(slide->index());
            EXPECT_EQ(slide->design(), deck.on(Cover).design());
            const Shape* title = titleOf(*slide);
            ASSERT_TRUE(title && title->placeholderSource());
            // A title has to sit exactly where its layout puts it, so that a later change of the
            // layout moves it too.
            EXPECT_EQ(title->frame(), title->placeholderSource()->frame());
            EXPECT_EQ(title->textFrame().textRange().font().themeReference(Font::Latin), Font::MajorFont);
            for (Shape* shape : slide->shapes().range())
                EXPECT_FALSE(shape->textFrame().textRange().text().startsWith("Add "));
        }
        // A picture on the cover must not meet the part of the title that is seen.
        for (Shape* shape : deck.on(Cover).shapes().range())
            EXPECT_FALSE(shape->drawing().isPicture() &&
                         shape->frame().intersects(theme_template::seenRect(*titleOf(deck.on(Cover)))));
        EXPECT_EQ(deck.presentation().currentSlideNumber(), Points);
        EXPECT_EQ(lostWords(before, deck).filter("word"), QStringList());
        // The whole change is one step, and undoing it once has to bring back each part of the
        // file as it was.
        ASSERT_EQ(deck.tool().undoCount(), 1);
        deck.tool().undo();
        EXPECT_EQ(partsOf(deck.saved()), partsOf(before));
    }
}

// Goes from one theme to a second and back. The slides have to look the same to the pixel as after
// the first change, with as many shapes and designs, so nothing of the theme between may pile up.
TEST_F(ApplyTheme, anotherThemeBetweenLeavesNoTrace)
{
    const Deck deck = open(talk());
    const auto sizes = [&] {
        QList<int> counts{deck.designs().count()};
        for (_Slide* slide : deck.slides().all())
            counts << slide->shapes().count();
        return counts;
    };
    const auto files = [] { return seen("/files").size(); };
    ASSERT_EQ(change(deck, FirstTheme), "success");
    const QList<QImage> pictures = picturesOf(deck);
    const QList<int> counts = sizes();
    ASSERT_EQ(change(deck, FirstTheme + 2), "success");
    const int fetched = files();

    ASSERT_EQ(change(deck, FirstTheme), "success");

    for (int number = 1; number <= pictures.size(); ++number)
        EXPECT_TRUE(deck.painted(number) == pictures[number - 1]) << number;
    EXPECT_EQ(sizes(), counts);
    // The number of files asked for must not grow, which means that the first theme's file is not
    // fetched a second time.
    EXPECT_EQ(files(), fetched);
    ASSERT_EQ(change(deck, FirstTheme + 2, {8}), "success");
    EXPECT_EQ(textsOf(deck.on(9), "e"), QStringList("02"));
    // With its number gone, the slide has nothing but its title to tell which part it is, and
    // "Part 4" has to give "04" instead of the "02" it had by counting.
    for (Shape* number : deck.on(9).shapes().range())
        if (number->tags().value(TagKey::unitType) == "e")
            number->remove();
    titleOf(deck.on(9))->textFrame().textRange().setText("Part 4: Harvest");
    ASSERT_EQ(change(deck, FirstTheme, {8}), "success");
    EXPECT_EQ(textsOf(deck.on(9), "e"), QStringList("04"));
    EXPECT_EQ(themeOf(*deck.slides().add(Points, LayoutObject).item(1)), QString::number(FirstTheme));
}

// The two slides added at the end have their words on the layout and not on the slide itself, and
// have to stay as they are although they are chosen.
TEST_F(ApplyTheme, slidesThatWereNotChosenStayAsTheyAre)
{
    const Deck made = deckFrom(talk("zh-4x3-branded"));
    // The last one lies on a ground of its own, where a footnote is enough.
    for (const QSizeF& size : {QSizeF(700, 400), QSizeF(200, 30)}) {
        _Slide* poster = made.slides().add(made.slides().count() + 1, LayoutBlank).item(1);
        CustomLayout* layout = poster->layout()->copyTo(*poster->master(), -1);
        Shape* words = layout->shapes().addShape("rect", 0, 0, size.width(), size.height());
        words->textFrame().textRange().setText("Thank you");
        layout->setFollowMasterBackground(size.width() > 200);
        poster->setLayoutOnly(*layout);
    }
    const Deck deck = open(made.saved());
    const QList<QImage> before = picturesOf(deck);

    const int last = before.size() - 1;
    // Indices 4 and 1 are slides 5 and 2, the two that may look different afterwards. The doubled
    // 1 has to count once, and -1 and 99 name no slide and must be passed over.
    ASSERT_EQ(change(deck, FirstTheme + 1, {4, 1, 1, last - 1, last, -1, 99}), "success");

    for (int number = 1; number <= before.size(); ++number)
        EXPECT_EQ(deck.painted(number) != before[number - 1], number == 2 || number == 5) << number;
}

// After the first change the cover stands on another design than the second slide. The next theme
// has to take both, with each title in the place its layout gives.
TEST_F(ApplyTheme, aThemeOnTheCoverAloneDoesNotHalveTheNext)
{
    const Deck deck = open(slidesOfTalk({Cover, Points}));
    ASSERT_EQ(change(deck, FirstTheme, {0}), "success");

    ASSERT_EQ(change(deck, FirstTheme + 2), "success");

    for (_Slide* slide : deck.slides().all()) {
        const Shape* title = titleOf(*slide);
        ASSERT_TRUE(title && title->placeholderSource());
        EXPECT_EQ(title->frame(), title->placeholderSource()->frame()) << slide->index();
    }
}

// Here the user moved and formatted the title before the change, so its frame, size and underline
// win over those of the layout.
TEST_F(ApplyTheme, titlesStayWhereTheirUserHasPutThemInLettersAsLarge)
{
    const Deck made = deckFrom(slidesOfTalk({Cover, Points}));
    Shape& title = *titleOf(made.on(2));
    const QRectF place(300, 40, 500, 90);
    title.setFrame(place);
    title.textFrame().textRange().font().setSize(44);
    title.textFrame().textRange().font().setUnderline(true);
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    const Shape& now = *titleOf(deck.on(2));
    EXPECT_EQ(now.frame(), place);
    EXPECT_EQ(now.textFrame().textRange().font().size(), 44);
    EXPECT_EQ(now.textFrame().textRange().font().underline(), TriTrue);
}

// Without fitting and with the text held at the top, the three line breaks push the word down by
// three lines. After the change both titles have to be seen in the same rectangle, so the breaks
// may no longer count, and the undo has to bring them back.
TEST_F(ApplyTheme, aTitleThatEmptyLinesPushedOntoItsTextHasItsPlaceAndSize)
{
    QList<QRectF> places;
    for (const char* title : {"Notes", "\v\v\vNotes"}) {
        const Deck made = deckFrom(slidesOfTalk({Cover, Points}));
        titleOf(made.on(2))->textFrame().setAutoSize(FitNone);
        titleOf(made.on(2))->textFrame().setAnchor(AnchorTop);
        titleOf(made.on(2))->textFrame().textRange().setText(title);
        const Deck deck = open(made.saved());
        const QByteArray before = deck.saved();
        ASSERT_EQ(change(deck, FirstTheme), "success");
        places << theme_template::seenRect(*titleOf(deck.on(2)));
        deck.tool().undo();
        EXPECT_EQ(partsOf(deck.saved()), partsOf(before));
    }
    EXPECT_EQ(places[0], places[1]);
}

// The title and the list stand at 300 to make way for a panel 250 points wide on the master. Once
// the panel goes with the old design, they have to move into its room; without a panel the same
// place is the user's wish and the title keeps it.
TEST_F(ApplyTheme, textsTakeTheRoomOfAPanelThatGoes)
{
    for (const bool hasPanel : {true, false}) {
        const Deck made = deckFrom(slidesOfTalk({Cover, Points}));
        _Slide& slide = made.on(2);
        const QRectF place(300, 40, 500, 90);
        titleOf(slide)->setFrame(place);
        listOf(slide).setFrame({300, 150, 600, 300});
        if (hasPanel)
            slide.master()->shapes().addShape("rect", 0, 0, 250, 540);
        const Deck deck = open(made.saved());

        ASSERT_EQ(change(deck, FirstTheme), "success");

        EXPECT_EQ(titleOf(deck.on(2))->frame() == place, !hasPanel);
        EXPECT_EQ(listOf(deck.on(2)).left() < 150, hasPanel);
    }
}

// A photo on the cover's own layout, one that fills the last slide behind its words, and one word in a disc.
TEST_F(ApplyTheme, slidesThatAThemeWouldRobKeepTheirArrangement)
{
    Deck made = ::deck().slide(LayoutTitle);
    made.shape(1, 1).textFrame().textRange().setText("Harvest and storage");
    made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(photo()), {420, 0, 540, 540});
    made.slide(LayoutObject);
    made.shape(2, 1).textFrame().textRange().setText("Soil");
    made.shape(2, 2).textFrame().textRange().setText("Clay holds water for longer than sand does");
    made.slide(LayoutBlank).picture(photo()).at(0, 0, 960, 540);
    made.textBox("Thank you").at(60, 400, 300, 60);
    const Deck deck = open(made.saved());
    const QByteArray before = deck.saved();

    ASSERT_EQ(change(deck, FirstTheme), "success");

    // Looks at every fifth pixel in both directions: a place of 300 by 270 has 60 * 54 = 3240
    // samples. The result is the share of those that are equal before and after.
    const auto share = [&](int number, const QRect& place) { // of the photo's pixels that are seen as they were
        const QImage now = deck.painted(number), then = deckFrom(before).painted(number);
        int same = 0;
        for (int y = place.top(); y < place.bottom(); y += 5)
            for (int x = place.left(); x < place.right(); x += 5)
                same += now.pixel(x, y) == then.pixel(x, y);
        return same / (place.width() / 5.0 * place.height() / 5.0);
    };
    const QSize seen = deck.painted(1).size();
    // Starts at the middle of the slide, well inside the cover's photo, which begins at 420 of 960
    // points, and also inside the one that fills slide 3.
    const QRect right(seen.width() / 2, 20, seen.width() / 3, seen.height() / 2);
    EXPECT_GT(share(1, right), 0.9);
    EXPECT_GT(share(3, right), 0.9);
    EXPECT_EQ(themeOf(deck.on(2)), QString::number(FirstTheme));
    // Leaves out the names before the first accent, which are those of texts and grounds, so that
    // just the accents are compared. The slides that keep their arrangement have to share them
    // with slide 2, which takes the theme in full.
    const auto accents = [&](int number) {
        return BEAUTIFYDOCUMENT::themeColorNames(&deck.on(number)).mid(drawing::Color::Accent1);
    };
    for (const int number : {1, 3})
        EXPECT_EQ(accents(number), accents(2));
    EXPECT_EQ(deck.painted(1).pixel(5, 5), deckFrom(before).painted(1).pixel(5, 5)) << "white things would stand out";
    deck.tool().undo();
    EXPECT_EQ(partsOf(deck.saved()), partsOf(before));
}

// No slide is left that would hold the theme's design.
TEST_F(ApplyTheme, aDeckOfSlidesThatKeepTheirArrangementTakesTheColours)
{
    const Deck deck = open(::deck()
                               .slide(LayoutBlank)
                               .picture(photo())
                               .at(0, 0, 960, 540)
                               .textBox("Thank you")
                               .at(60, 400, 300, 60)
                               .saved());
    const QStringList before = BEAUTIFYDOCUMENT::themeColorNames(&deck.on(1));
    ASSERT_EQ(change(deck, FirstTheme), "success");
    // The photo fills the slide and holds its arrangement, so the colour names are what shows that
    // the theme was taken.
    EXPECT_NE(BEAUTIFYDOCUMENT::themeColorNames(&deck.on(1)), before);
}

// The layout has a large photo, as the cover has in slidesThatAThemeWouldRobKeepTheirArrangement,
// but three slides share it here. Its picture must not keep the one chosen slide from taking the
// theme.
TEST_F(ApplyTheme, aSlideChosenAloneLeavesThePictureOfALayoutForMany)
{
    Deck made = ::deck().slide(LayoutObject).slide(LayoutObject).slide(LayoutObject);
    made.on(1).layout()->shapes().addPicture(drawing::PictureAtom::fromImage(photo()), {420, 0, 540, 540});
    for (int number = 1; number <= 3; ++number)
        made.shape(number, 1).textFrame().textRange().setText(QString("Soil %1").arg(number));
    const Deck deck = open(made.saved());
    ASSERT_EQ(change(deck, FirstTheme, {1}), "success");
    EXPECT_EQ(themeOf(deck.on(2)), QString::number(FirstTheme));
}

// An album without any text, a hidden slide, a cover alone and an agenda of nine entries each go
// through the change, and no word may be missing afterwards.
TEST_F(ApplyTheme, nothingIsLostFromUnusualDecks)
{
    Deck album = deck();
    for (const QColor& color : {QColor("teal"), QColor("olive"), QColor("maroon")})
        album.slide().picture(plainImage(color)).at(0, 0, 960, 540);

    const Deck withHidden = deckFrom(slidesOfTalk({Cover, Points, 5}));
    withHidden.on(2).setTransition({.hidden = -1});

    const Deck longAgenda = deckFrom(slidesOfTalk({Cover, Agenda, Points}));
    const QString nine = "Soil\rSeeds\rWater\rLight\rWeeds\rPests\rHarvest\rStorage\rRest";
    listOf(longAgenda.on(Agenda)).textFrame().textRange().setText(nine);

    for (const QByteArray& file : {album.saved(), withHidden.saved(), slidesOfTalk({Cover}), longAgenda.saved()}) {
        const Deck deck = open(file);
        ASSERT_EQ(change(deck, FirstTheme + 3), "success");
        EXPECT_EQ(lostWords(file, deck), QStringList());
        for (_Slide* slide : deck.slides().all()) {
            EXPECT_EQ(themeOf(*slide), QString::number(FirstTheme + 3));
            // The first layout is for the cover; no other slide may fall back to it, also where
            // the deck has nothing but pictures.
            EXPECT_TRUE(slide->layout()->index() != 1 || slide->index() == Cover);
        }
        EXPECT_LE(deck.designs().count(), 2);
    }
    // The deck opened last is the one with the long agenda. Its nine entries have to stay together
    // in one box.
    EXPECT_EQ(textsOf(*presentation().slides().item(Agenda), "f"), QStringList(nine));
}

// The bar lies within the band, from 14 to 46 of its 10 to 50 points, and is animated on each
// slide. Exactly one has to be left with its one effect: none would be a loss, two a copy.
TEST_F(ApplyTheme, theBandOfAHeaderKeepsItsMarksAndTheirEntrances)
{
    Deck made = ::deck();
    for (int number = 1; number <= 4; ++number) {
        made.slide(LayoutObject).shape("Band").at(0, 10, 960, 40).fill(accent(1)).text(QString("Year %1").arg(number));
        made.shape("Bar").at(300, 14, 4, 32).fill(accent(2));
        animate(made.on(number), {&made.lastShape()});
        made.shape(number, 1).textFrame().textRange().setText(QString("Part %1 of the harvest").arg(number));
        made.shape(number, 2).textFrame().textRange().setText(
            QString("Clay holds water for longer\rSand warms up earlier\rPeat needs lime in year %1").arg(number));
    }
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    for (_Slide* slide : deck.slides().all()) {
        EXPECT_EQ(std::ranges::count(slide->shapes().range(), QString("Bar"), &Shape::name), 1) << slide->index();
        EXPECT_EQ(slide->timeline().mainSequenceCount(), 1) << slide->index();
    }
}

TEST_F(ApplyTheme, animationsFollowTheWords)
{
    const Deck made = deckFrom(slidesOfTalk({Cover, Points}));
    const ShapeRange cover = made.on(Cover).shapes().range();
    // The second shape enters before the first, so that a change which rebuilt the effects in the
    // order of the shapes would be found out.
    animate(made.on(Cover), {cover.begin()[1], cover.begin()[0]});
    animate(made.on(2), {&listOf(made.on(2)), titleOf(made.on(2))});
    const Deck deck = open(made.saved());
    const auto animatedTexts = [&] {
        QStringList texts;
        for (_Slide* slide : deck.slides().all())
            for (const pugi::xpath_node target : slide->node().select_nodes(".//p:spTgt"))
                if (const Shape* shape = slide->shapes().findById(target.node().attribute("spid").as_int()))
                    texts << shape->textFrame().textRange().text();
        return texts;
    };
    const QStringList before = animatedTexts();
    ASSERT_EQ(before.size(), 4);

    ASSERT_EQ(change(deck, FirstTheme), "success");

    EXPECT_EQ(animatedTexts(), before);
}

// First the list of agendas answers with an error, then the file for three entries cannot be had.
// In both cases the run has to succeed, with the entries in one box on the layout for contents.
TEST_F(ApplyTheme, anAgendaWithoutItsFileBecomesOneList)
{
    const auto failList = [](Change&) { bend("/proxy/newpando/api/theme_mb/v1/cententsmb", {{"status", 500}}); };
    const auto failFile = [](Change&) { bend(pathOfFile(FirstTheme + 8, 3), {{"status", 404}}); };
    // Raised before each run, so the two rounds use FirstTheme + 7 and then FirstTheme + 8, whose
    // file failFile spoils.
    int id = FirstTheme + 6;
    for (const std::function<void(Change&)>& fault : {std::function<void(Change&)>(failList), {failFile}}) {
        const Deck deck = open(slidesOfTalk({Cover, Agenda}));
        const QString entries = "Soil\rSeeds\rWater";
        listOf(deck.on(Agenda)).textFrame().textRange().setText(entries);

        ASSERT_EQ(change(deck, ++id, {}, fault), "success");

        EXPECT_EQ(deck.on(Agenda).layout()->name(), "目录");
        EXPECT_EQ(textsOf(deck.on(Agenda), "f"), QStringList(entries));
    }
}

// Seven entries at 30 points have to stay in one list and lose no more than 5 points of their
// size.
TEST_F(ApplyTheme, anAgendaOfManyEntriesKeepsItsLargeLettersWhereThereIsRoom)
{
    Deck made = ::deck().slide(LayoutTitle).slide(LayoutObject).tagged(TagKey::slideType, "contents");
    made.shape(1, 1).textFrame().textRange().setText("The allotment year");
    made.shape(2, 1).textFrame().textRange().setText("Agenda");
    made.shape(2, 2).textFrame().textRange().setText("Soil\rSeeds\rWater\rTools\rShed\rMoney\rHarvest");
    for (int number : {1, 2})
        made.shape(2, number).textFrame().textRange().font().setSize(30);
    const Deck deck = open(made.saved());
    ASSERT_EQ(change(deck, FirstTheme + 2), "success");
    const ShapeRange shapes = deck.on(2).shapes().range();
    const auto list = std::ranges::find_if(
        shapes, [](const Shape* one) { return one->textFrame().textRange().paragraphCount() == 7; });
    ASSERT_NE(list, shapes.end());
    EXPECT_GE((*list)->textFrame().textRange().font().size(), 25);
}

// Slide 3 has other entries than slide 2 and goes on with 04 to 06. Slide 4 repeats slide 2 and
// starts again at 01, and so does slide 5, which has other words but was numbered from 1 by its
// writer.
TEST_F(ApplyTheme, theItemsOfAnotherAgendaCountOnButNotOfTheSame)
{
    const Deck made = deckFrom(slidesOfTalk({Cover, Agenda}));
    const auto fill = [&](int number, const char* entries) {
        listOf(made.on(number)).textFrame().textRange().setText(entries);
    };
    fill(Agenda, "1. Soil\r2. Seeds\r3. Water");
    // Each copy is made before slides 3 and 5 get their own words, so slide 4 is left as an exact
    // repetition of slide 2.
    made.on(Agenda).duplicate();
    made.on(Agenda).duplicate();
    made.on(Agenda).duplicate();
    fill(3, "Harvest\rStorage\rRest");
    fill(5, "1. Seeds\r2. Trees\r3. Nuts");
    // Paragraphs of a text range count from 1, so this is "Seeds", which has to be the one bold
    // entry after the change.
    Font now = listOf(made.on(4)).textFrame().textRange().paragraph(2).font();
    now.setBold(true);
    now.setColor(accent(2));
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    const auto numbersOf = [&](int number) {
        return textsOf(deck.on(number), "l_h_i").filter(QRegularExpression("\\d")).join(' ');
    };
    EXPECT_EQ(numbersOf(Agenda), "01 02 03");
    EXPECT_EQ(numbersOf(3), "04 05 06");
    for (const int number : {4, 5})
        EXPECT_EQ(numbersOf(number), "01 02 03");
    // The typed "1. " and its like have to be gone from the entries, since the theme shows the
    // numbers in shapes of their own.
    EXPECT_EQ(textsOf(deck.on(4), "l_h_a").join(' '), "Soil Seeds Water");
    QStringList stressed;
    for (Shape* shape : deck.on(4).shapes().range())
        if (shape->tags().value(TagKey::unitType) == "l_h_a" && shape->textFrame().textRange().font().bold() == TriTrue)
            stressed << shape->textFrame().textRange().text();
    EXPECT_EQ(stressed, QStringList("Seeds"));
}

// One entry differs by a few letters, "Water" and "Watering". That has to pass for the same
// agenda, or slide 3 would go on with 04 to 06.
TEST_F(ApplyTheme, anAgendaThatComesAgainInOtherWordsKeepsItsNumbers)
{
    const Deck made = deckFrom(slidesOfTalk({Cover, Agenda}));
    listOf(made.on(Agenda)).textFrame().textRange().setText("Soil\rSeeds\rWater");
    made.on(Agenda).duplicate();
    listOf(made.on(3)).textFrame().textRange().setText("Soil\rSeeds\rWatering");
    const Deck deck = open(made.saved());

    ASSERT_EQ(change(deck, FirstTheme), "success");

    for (const int number : {Agenda, 3})
        EXPECT_EQ(textsOf(deck.on(number), "l_h_i").filter(QRegularExpression("\\d")).join(' '), "01 02 03");
}

// All four entries have the same letters, and a fill behind the second is the one thing that sets
// it apart.
TEST_F(ApplyTheme, theCurrentEntryOfAnAgendaMayShowByItsBox)
{
    Deck made = deck().slide();
    for (int item = 1; item <= 4; ++item) {
        made.textBox(QString("Part %1").arg(item))
            .at(100, 100 * item, 400, 30)
            .tagged(TagKey::unitType, "l_h_a")
            .tagged(TagKey::unitIndex, QString("1_%1_1").arg(item));
        if (item == 2)
            made.fill(accent(3));
    }
    EXPECT_EQ(theme_template::currentEntryOf(made.on(1)), "Part 2");
}

// Takes the theme from a file at hand and its colours from the caller. The headings and details
// are tagged as pairs through the middle number of their index, and each detail has to end up
// right below its own heading.
TEST_F(ApplyTheme, aGivenThemeTakesTheCallersColoursAndDetailsFollowTheirEntries)
{
    Deck made = deck().slide().tagged(TagKey::slideType, "contents");
    for (int item = 1; item <= 4; ++item) {
        for (const bool isDetail : {false, true}) {
            made.textBox(QString(isDetail ? "What part %1 is about" : "Heading of part %1").arg(item))
                .at(100, 100 * item + 30 * isDetail, 400, 30)
                .tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
                .tagged(TagKey::unitType, isDetail ? "l_h_f" : "l_h_a")
                .tagged(TagKey::unitIndex, QString("1_%1_1").arg(item));
        }
    }
    const Deck deck = open(made.saved());
    slide_theme::TemplataData file;
    // The path is the one the service is asked for; its last section is the name under which the
    // same file lies in the folder.
    file.setFilePath(QCoreApplication::applicationDirPath() + "/service-data/" +
                     pathOfFile(FirstTheme).section('/', -1));
    QVariantList colors{"#101010", "#fafafa", "#202020", "#eeeeee"};
    // Four colours for texts and grounds come first and eight equal ones fill up the scheme, so
    // the name at index 4 is the first accent.
    while (colors.size() < 12)
        colors << "#aa2200";
    const QVariantMap scheme{{"style", 1}, {"colors", QVariantMap{{"color_scheme", colors}}}};

    Change apply(&deck.presentation(), {0}, {.isTitleUnit = false, .recognizeModel = 1});
    bool hasSucceeded = false;
    QObject::connect(&apply, &Change::success, [&] { hasSucceeded = true; });
    ASSERT_EQ(apply.apply({{"datas", QVariantMap{{"id", FirstTheme}}}}, {{"color", scheme}}, 0, &file, true), S_OK);
    // apply just starts the work and returns; success comes later from the event loop, which
    // waitUntil keeps running for up to a minute.
    EXPECT_FALSE(hasSucceeded);
    waitUntil([&] { return hasSucceeded; }, 60000);

    EXPECT_EQ(BEAUTIFYDOCUMENT::themeColorNames(&deck.on(1)).value(4), "#aa2200");
    // Places are found by their text, so each heading and detail needs words that occur once on
    // the slide.
    QMap<QString, QRectF> places;
    for (Shape* shape : deck.on(1).shapes().range())
        places.insert(shape->textFrame().textRange().text(), theme_template::seenRect(*shape));
    for (int item = 1; item <= 4; ++item) {
        const QRectF heading = places.value(QString("Heading of part %1").arg(item));
        const QRectF detail = places.value(QString("What part %1 is about").arg(item));
        EXPECT_GT(heading.left(), 200);
        EXPECT_NEAR(detail.left(), heading.left(), 2);
        EXPECT_NEAR(detail.top(), heading.bottom(), 15);
    }
}

// One deck goes through all the cases in turn: a theme that gives no result, a spoiled or absent
// file, a stop at four stages and a slide show that starts during the run. Whatever one case left
// behind would show in its own checks or in those after it.
TEST_F(ApplyTheme, whatFailsOrIsStoppedChangesNothing)
{
    // Connects the stop directly to the signal, so it arrives while the run is still inside the
    // stage that reports its end.
    const auto cancelAt = [](auto signal) {
        return [=](Change& apply) { QObject::connect(&apply, signal, &apply, &Change::onCancelApply); };
    };
    const auto bendFile = [](const QJsonObject& how) {
        return [=](Change&) { bend(pathOfFile(FirstTheme + 10), how); };
    };
    const auto startShow = [this](Change& apply) {
        QObject::connect(&apply, &Change::downloadSuccess, [this] { presentation().setSlideShowState(1); });
    };
    const struct {
        int id;
        std::function<void(Change&)> prepare;
        const char* end;
    } cases[] = {{1, {}, "failure"},
                 {FirstTheme + 10, bendFile({{"body", "no presentation"}}), "no file"},
                 {FirstTheme + 10, bendFile({{"status", 404}}), "no file"},
                 {FirstTheme, cancelAt(&Change::downloadSuccess), "failure"},
                 {FirstTheme, cancelAt(&Change::recognizeFinished), "failure"},
                 {FirstTheme, cancelAt(&Change::standardLayoutFinished), "failure"},
                 {FirstTheme, cancelAt(&Change::slideFinished), "failure"},
                 {FirstTheme, startShow, "failure"}};

    const Deck deck = open(slidesOfTalk({Cover, Agenda, Points}));
    const auto before = partsOf(deck.saved());
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        EXPECT_EQ(change(deck, one.id, {}, one.prepare), one.end);
        // The last case leaves the show running, which has to end before the deck is looked at.
        presentation().setSlideShowState(0);
        // No step may be left open and none may be offered for undoing, so the sum of both has to
        // be 0.
        EXPECT_EQ(deck.tool().depth() + deck.tool().undoCount(), 0);
        EXPECT_TRUE(partsOf(deck.saved()) == before);
    }
}

// The stop is queued here and not called at once, so it gets through only if the run goes back to
// the event loop after recognizing. That has to happen before the layouts are done, or hasMoved
// would be set.
TEST_F(ApplyTheme, aStopIsHeardWhileTheSlidesAreLookedAt)
{
    const Deck deck = open(slidesOfTalk({Cover, Agenda, Points}));
    bool hasMoved = false;
    const auto stop = [&](Change& apply) {
        QObject::connect(&apply, &Change::recognizeFinished, &apply, &Change::onCancelApply, Qt::QueuedConnection);
        QObject::connect(&apply, &Change::standardLayoutFinished, [&] { hasMoved = true; });
    };
    EXPECT_EQ(change(deck, FirstTheme, {}, stop), "failure");
    EXPECT_FALSE(hasMoved);
}

// The document goes away from within the signal for the first slide, with two slides still to do.
// The run has to notice this and end as a failure, not go on with slides that are gone.
TEST_F(ApplyTheme, closingTheDocumentEndsIt)
{
    const Deck deck = open(slidesOfTalk({Cover, Agenda, Points}));
    const auto closeAfterFirstSlide = [&](Change& apply) {
        QObject::connect(&apply, &Change::slideFinished, [&] { deck.presentation().close(); });
    };
    EXPECT_EQ(change(deck, FirstTheme, {}, closeAfterFirstSlide), "failure");
}

TEST_F(ApplyTheme, slidesOnAMarkedLayoutKeepIt)
{
    for (const QVector<int>& numbers : {QVector{Cover, Points}, QVector{Points}}) {
        const Deck made = deckFrom(slidesOfTalk(numbers));
        // The slide with the points is the last one in both rounds, number 2 after a cover and
        // number 1 alone, where no other slide brings in the theme's design.
        CustomLayout& own = *made.on(numbers.size()).layout();
        own.setName("House rules");
        own.shapes().addShape("rect", 0, 0, 40, 40)->tags().add(TagKey::beautifyFlag, "#fgm#");
        const Deck deck = open(made.saved());
        const auto before = partsOf(deck.saved());

        ASSERT_EQ(change(deck, FirstTheme), "success");

        _Slide& slide = deck.on(numbers.size());
        // The layout keeps its name although the master is now the theme's, so it must have been
        // carried over to the new design.
        EXPECT_EQ(slide.layout()->name(), "House rules");
        EXPECT_EQ(themeOf(slide), QString::number(FirstTheme));
        deck.tool().undo();
        EXPECT_TRUE(partsOf(deck.saved()) == before);
    }
}
