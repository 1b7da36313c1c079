/*
 * Checks that slides can be copied out of a user's deck into a working copy, changed there and
 * written back without loss. The tests build a deck in memory, hand its presentation to a
 * KxDirtyDocument and fetch slides through dirtySlide; those that write back call applyAllSlides
 * and then look at the user's deck, its saved parts or its undo stack. The working copy counts
 * slides from 0 and Deck counts from 1, so index 2 of the copy belongs to user.on(3).
 */
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/testing/deck.h"

namespace
{

// A deck that nobody has tagged: two masters, sections, a custom show, a jump, notes, a transition, a background
// picture.
Deck talk()
{
    Deck made =
        deck().slide(LayoutTitle).shape("cover").text("Bees").slide().shape("to 4").picture(plainImage(Qt::red));
    const Deck dark = deck().theme("dark").slide().shape("third").slide().shape("fourth").text("End");
    // The dark slides land behind the first two, so they are slides 3 and 4 of the result and
    // bring a second master with them. The tests about masters rest on this split into 1, 2 and 3,
    // 4.
    dark.slides().range().copyTo(made.presentation(), -1, nullptr);
    made.presentation().pageSetup().setSize(720, 540);
    made.on(3).setNotesText("Breathe");
    made.on(4).setTransition({.entryEffect = 1, .hidden = TriTrue});
    made.on(2).setFollowMasterBackground(false);
    made.on(2).background().item(1)->setFill(drawing::Fill::solid(accent(2)));
    made.presentation().transactionTool().change([&] {
        package::Journal& journal = made.presentation().journal();
        package::Part& main = *made.presentation().package().mainPart();
        const QString link = main.relationships()[0].id;
        std::string sections = R"(<p:ext uri="{521415D9-36F7-43E2-AB2F-B90AF26B5E84}"><p14:sectionLst
            xmlns:p14="http://schemas.microsoft.com/office/powerpoint/2010/main">)";
        // Section 0 lists slides 1 and 2, section 1 slides 3 and 4 (1 * 2 + 1 and 1 * 2 + 2). The
        // entries hold slide ids, not positions, so write-back has to keep the two in step.
        for (int section = 0; section < 2; ++section) {
            sections += "<p14:section name=\"S\" id=\"{00000000-0000-0000-0000-00000000000" + std::to_string(section) +
                        "}\"><p14:sldIdLst>";
            for (int number = 1; number <= 2; ++number)
                sections += "<p14:sldId id=\"" + std::to_string(made.on(section * 2 + number).id()) + "\"/>";
            sections += "</p14:sldIdLst></p14:section>";
        }
        journal.insertXml(journal.ensure(main.root(), "p:extLst"), sections + "</p14:sectionLst></p:ext>");
        // The last entry of the slide list is slide 4. The custom show refers to it by
        // relationship id, a second kind of reference beside the slide ids in the sections.
        const pugi::xml_node entry = main.root().child("p:sldIdLst").last_child();
        journal.insertXml(journal.ensure(main.root(), "p:custShowLst"),
                          R"(<p:custShow name="Short" id="0"><p:sldLst><p:sld r:id=")" +
                              std::string(entry.attribute("r:id").value()) + R"("/></p:sldLst></p:custShow>)");
        return S_OK;
    });
    return made;
}

// One image for each slide in deck order, so comparing two results also compares the number and
// the order of the slides.
QVector<QImage> paintings(const Deck& deck)
{
    QVector<QImage> all;
    for (int number = 1; number <= deck.slides().count(); ++number)
        all.append(deck.painted(number));
    return all;
}

TEST(WorkingCopy, goesOutAndBackWithoutATrace)
{
    const Deck user = talk();
    const QVector<QImage> before = paintings(user);
    // Saved before the working copy exists: this is the state that both fetching slides and
    // undoing the write-back are measured against.
    const QByteArray file = user.saved();
    KxDirtyDocument copy(&user.presentation());
    // Fetched out of order on purpose: a slide must land under its own index whatever was fetched
    // before it, and the applied indexes below still come out ascending.
    for (const int index : {2, 0, 3, 1}) {
        const _Slide* slide = copy.dirtySlide(index);
        ASSERT_TRUE(slide);
        EXPECT_EQ(slide->id(), user.on(index + 1).id());
        // A second request gives the same slide object, not a fresh copy that would lose changes
        // made to the first.
        EXPECT_EQ(copy.dirtySlide(index), slide);
    }
    ASSERT_EQ(copy.workingPresentation()->designs().count(), user.designs().count());
    // Fetching alone must leave the user's presentation untouched, part for part.
    EXPECT_EQ(partsOf(user.saved()), partsOf(file));

    ASSERT_EQ(copy.applyAllSlides(), S_OK);

    EXPECT_EQ(copy.appliedSlideIndexes(), (std::vector<int>{0, 1, 2, 3}));
    // Looks at the deck after saving and loading, so a reference that holds only in memory does
    // not pass.
    const Deck saved = user.reopened();
    EXPECT_EQ(paintings(saved), before);
    EXPECT_EQ(saved.designs().count(), user.designs().count());
    // Sections count from 1 here: slide 3 is the first slide of the second one.
    EXPECT_EQ(saved.presentation().sections().sectionOf(saved.on(3)), 2);
    EXPECT_EQ(saved.on(3).notesText(), "Breathe");
    EXPECT_EQ(saved.on(4).transition().hidden, TriTrue);
    const package::Part& main = *saved.presentation().package().mainPart();
    // Follows the show's relationship id to its part, which must still be that of slide 4 once the
    // slides have been written back.
    const pugi::xml_node shown = package::descend(main.root(), {"p:custShowLst", "p:custShow", "p:sldLst", "p:sld"});
    EXPECT_EQ(main.target(shown.attribute("r:id").value()), saved.on(4).part());
    const QMap<QString, QByteArray> parts = partsOf(user.saved());
    for (auto part = parts.begin(); part != parts.end(); ++part)
        EXPECT_FALSE(part.key().contains("slides/slide") && part.value().contains(" sz=")) << qPrintable(part.key());
    // All four slides go back as a single undo step, and undoing it restores the very parts saved
    // at the start.
    EXPECT_EQ(user.tool().undoCount(), 1);
    user.tool().undo();
    EXPECT_EQ(partsOf(user.saved()), partsOf(file));
}

TEST(WorkingCopy, findsSlidesByWhatTheyAreAndLeavesTheUsersChanges)
{
    const Deck user = deck().slide().shape("a").slide().shape("b").slide().shape("c").slide().shape("d");
    KxDirtyDocument copy(&user.presentation());
    for (int index = 0; index < 4; ++index)
        copy.dirtySlide(index)->shapes().item(1)->setName("new");
    // The slides were copied as a, b, c, d with indexes 0 to 3. Moving d and removing a shifts the
    // positions, so write-back has to find the slides by identity.
    user.on(4).moveTo(1); // d a b c
    user.on(2).remove();  // d b c
    // Slide b is edited after it was copied. The user's change wins, and the copy of b is left
    // out.
    user.shape(2, 1).setName("typed");
    // Slide c is changed and the change undone, so it is again what was copied and may still be
    // replaced.
    user.tool().begin();
    user.shape(3, 1).setLeft(77);
    user.tool().commit("Move");
    user.tool().undo();

    EXPECT_EQ(copy.applyAllSlides(), S_OK);

    // These are the indexes at the time of copying, c and d, not the present positions 2 and 0.
    // Leaving out a and b does not make the call fail.
    EXPECT_EQ(copy.appliedSlideIndexes(), (std::vector<int>{2, 3}));
    EXPECT_EQ(user.shape(1, 1).name(), "new");
    EXPECT_EQ(user.shape(2, 1).name(), "typed");
    EXPECT_EQ(user.shape(3, 1).name(), "new");

    // Of the slides kept, one is gone and the other was edited, so nothing can be applied and the
    // call fails. An emptied copy has nothing to apply, which counts as success.
    copy.keepDirtySlides({0, 1});
    EXPECT_EQ(copy.applyAllSlides(), E_FAIL);
    copy.clearDirtySlides();
    EXPECT_EQ(copy.applyAllSlides(), S_OK);
}

TEST(WorkingCopy, takesInsertionsBackExactly)
{
    const Deck user = deck().slide().shape("0").slide().shape("1").slide().shape("2").slide().shape("3");
    const Deck file = deck().slide().shape("down");
    KxDirtyDocument copy(&user.presentation());
    // Joins index and first shape name: "33" is index 3 holding the user's slide "3", "3down" is
    // index 3 holding the inserted one.
    const auto names = [&] {
        QStringList all;
        for (const int index : copy.dirtySlideIndexes())
            all.append(QString::number(index) + copy.existingDirtySlide(index)->shapes().item(1)->name());
        return all.join(' ');
    };
    copy.dirtySlide(0);
    copy.dirtySlide(3);
    // Index 1 is empty and index 3 already holds a slide. Undoing must therefore empty the first
    // again and bring the earlier slide back at the second.
    ASSERT_EQ(copy.insertSlideToDirty(1, &file.presentation(), 0), S_OK);
    ASSERT_EQ(copy.insertSlideToDirty(3, &file.presentation(), 0), S_OK);
    // Changed after the insertions, so undoing them must not put the whole copy back to an earlier
    // state.
    copy.existingDirtySlide(0)->shapes().item(1)->setName("later");
    EXPECT_EQ(names(), "0later 1down 3down");
    EXPECT_EQ(copy.undoInsertedSlides(1), S_OK);
    EXPECT_EQ(names(), "0later 3down");
    EXPECT_EQ(copy.undoInsertedSlides(3), S_OK);
    EXPECT_EQ(names(), "0later 33");
    // The insertion at 3 has already been taken back, so there is nothing left to undo. Below,
    // index 7 fails because the file has one slide.
    EXPECT_EQ(copy.undoInsertedSlides(3), S_FALSE);
    EXPECT_EQ(copy.insertSlideToDirty(2, &file.presentation(), 7), E_FAIL);

    KxDirtyDocument prior(&user.presentation());
    prior.dirtySlide(2)->shapes().item(1)->setName("tidy");
    copy.setPriorDocument(&prior);
    // The prior document holds only index 2, so there is nothing to copy for index 1.
    EXPECT_EQ(copy.copyPriorSlide(1), S_FALSE);
    EXPECT_EQ(copy.copyPriorSlide(2), S_OK);
    EXPECT_EQ(names(), "0later 2tidy 33");
    EXPECT_EQ(copy.removeDirtySlides({0, 3}), S_OK);
    EXPECT_EQ(names(), "2tidy");
}

TEST(WorkingCopy, keepsDesignsThatSlidesShare)
{
    const Deck user = talk();
    KxDirtyDocument copy(&user.presentation());
    for (int index = 0; index < 4; ++index)
        copy.dirtySlide(index);
    for (_Master* master : copy.workingPresentation()->designs().masters())
        master->shapes().addLine(0, 0, 9, 9); // another look for all slides
    const int designs = user.designs().count();
    // The second pass applies the same copy to a deck that already has the changed masters. It
    // must neither add designs nor part slides 3 and 4.
    for (int pass = 0; pass < 2; ++pass) {
        ASSERT_EQ(copy.applyAllSlides(), S_OK);
        EXPECT_EQ(user.designs().count(), designs);
        EXPECT_EQ(user.on(3).design(), user.on(4).design());
    }
}

TEST(WorkingCopy, slidesThatComeLaterShareTheChangedMaster)
{
    const Deck user = talk();
    KxDirtyDocument copy(&user.presentation());
    // The master is changed before slide 4 is fetched. The later slide must join this changed
    // master, not bring a fresh copy of the user's.
    copy.dirtySlide(2)->master()->shapes().addLine(0, 0, 9, 9);
    EXPECT_EQ(copy.dirtySlide(3)->master(), copy.dirtySlide(2)->master());
    EXPECT_NE(copy.dirtySlide(1)->master(), copy.dirtySlide(2)->master());
    EXPECT_EQ(copy.sourceMasterOf(copy.dirtySlide(3)->master()->id()), user.on(4).master()->id());
    user.presentation().close();
    // Index 0 was never fetched, and with the user's presentation closed there is no source left
    // to copy it from.
    EXPECT_EQ(copy.dirtySlide(0), nullptr);
}

TEST(WorkingCopy, slidesKeepTheirOwnMasterAfterOthersHaveGone)
{
    const Deck user = talk();
    user.on(1).master()->shapes().addLine(0, 0, 9, 9); // unlike that of new presentations
    KxDirtyDocument copy(&user.presentation());
    copy.dirtySlide(0);
    // Takes away the only slide on the first master. When slide 1 is fetched again it must find
    // its own master, not the dark one that came in between.
    copy.removeDirtySlide(0);
    const _Master* dark = copy.dirtySlide(2)->master();
    EXPECT_NE(copy.dirtySlide(0)->master(), dark);
    EXPECT_EQ(copy.sourceMasterOf(copy.dirtySlide(0)->master()->id()), user.on(1).master()->id());
    EXPECT_EQ(copy.sourceMasterOf(dark->id()), user.on(3).master()->id());
}

} // namespace
