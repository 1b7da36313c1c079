/*
 * Checks that slides keep their look, shape ids, jumps, notes and comments when they are copied,
 * pasted, duplicated or replaced, within one presentation or between two. The tests build small
 * decks, often send a slide away in a file of its own and bring it back with append(). They then
 * compare painted pages, count designs to see whether one was reused, and reopen the saved deck to
 * prove that the result is in the file. Where undo matters, the parts of the file are compared
 * with those saved before.
 */
#include "host/document/kpandocopypasteimpl.h"
#include "host/document/small_decks_test.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

namespace
{

// Leaves a deck without slides, so the tests can number the slides they add from 1.
Deck usersDeck()
{
    const Deck shown = shownDeck();
    shown.on(1).remove();
    return shown;
}

// The slide alone in a file, with no other layout than its own, as it goes to a service and comes back.
Deck sentAway(_Slide& slide)
{
    const Deck carrier = deck();
    EXPECT_EQ(SlideRange({&slide}).copyTo(carrier.presentation(), 0, nullptr), S_OK);
    _Master& master = *carrier.on(1).master();
    // Loops over a copy, as remove() changes the master's list. The slide's own layout is asked to
    // go as well, and must stay because it is in use.
    for (CustomLayout* layout : std::vector(master.layouts()))
        layout->remove();
    // The new name and the flag must not count when designs are compared: the first case below
    // still expects the user's design to be found again.
    master.design()->setName("on its way");
    master.design()->setPreserved(true);
    return carrier.reopened();
}

// Copies to the end, so the new slide is the one whose number equals the count.
_Slide& append(const Deck& from, int number, const Deck& to)
{
    EXPECT_EQ(from.slides().range(number).copyTo(to.presentation(), -1, nullptr), S_OK);
    return to.on(to.slides().count());
}

// The size is in hundredths of a point, so 3000 is 30 points. It belongs to the presentation and
// not to a master, so it can get lost when a slide moves to another file.
void setDefaultSize(const Deck& deck, long long size)
{
    edit(deck.presentation(), [&](package::Journal& journal) {
        const pugi::xml_node main = deck.presentation().package().mainPart()->root();
        journal.setAttribute(package::descend(main, {"p:defaultTextStyle", "a:lvl1pPr", "a:defRPr"}), "sz", size);
    });
}

// Each case changes one thing in a reopened copy of the user's deck. One design at the end means
// that the slide came home to the user's own; two mean that it brought its design along.
TEST(CopiedSlides, takeAnEqualDesignAndNoOther)
{
    struct Case {
        const char* difference;
        std::function<void(_Slide&)> make;
        int designs;
    };
    // A change to another layout does not count, because sentAway() drops that layout and the file
    // knows nothing of it. A change to the slide's own layout does.
    const Case cases[] = {
        {"none", [](_Slide&) {}, 1},
        {"another layout", [](_Slide& slide) { slide.master()->layout(1)->shapes().addLine(0, 0, 9, 9); }, 1},
        {"its layout", [](_Slide& slide) { slide.layout()->shapes().addLine(0, 0, 9, 9); }, 2},
        {"master", [](_Slide& slide) { slide.master()->shapes().item(1)->setLeft(3); }, 2},
        {"a tag", [](_Slide& slide) { slide.master()->tags().add("kind", "other"); }, 2},
        {"a picture",
         [](_Slide& slide) {
             // The last shape of the master is the picture added in the loop below. Only its image
             // changes, from red to blue, so a comparison of the XML around it would not be
             // enough.
             slide.master()
                 ->shapes()
                 .item(slide.master()->shapes().count())
                 ->drawing()
                 .setPicID(drawing::PictureAtom::fromImage(plainImage(Qt::blue)));
         },
         2},
        {"theme",
         [](_Slide& slide) {
             drawing::ThemeColorScheme scheme = slide.colorScheme();
             scheme.setColor(4, drawing::Color::fromRgb(0xFF123456));
             slide.master()->setColorScheme(scheme);
         },
         2},
    };
    for (const Case& one : cases) {
        const Deck user = deck().slide(LayoutObject);
        user.on(1).master()->shapes().addPicture(pngOf(plainImage(Qt::red)), 5, 5);
        const Deck other = user.reopened();
        one.make(other.on(1));
        const Deck file = sentAway(other.on(1));
        // The second copy must find the design that the first one brought: the count stays at 2
        // and does not become 3.
        for (int round = 0; round < 2; ++round) {
            EXPECT_EQ(user.painted(append(file, 1, user).index()), other.painted(1)) << one.difference;
            EXPECT_EQ(user.designs().count(), one.designs) << one.difference;
        }
        // The file came with a single layout, and the user's master must neither lose its others
        // nor gain a second copy of that one.
        EXPECT_EQ(user.on(1).master()->layoutCount(), 11) << one.difference;
    }
}

TEST(CopiedSlides, shareOneMasterWhateverLayoutsAndTextDefaultsTheirFilesHave)
{
    const Deck look = deck().theme("dark").slide(LayoutObject).slide(LayoutTitle);
    // The text on the master depends on this default, so the painted comparison below notices if
    // the size is not carried over.
    setDefaultSize(look, 3000);
    look.on(1).master()->shapes().addTextBox(10, 10, 400, 50)->textFrame().textRange().setText("On the master");
    const Deck user = deck().slide();
    // The third round repeats the first, to show that a layout already taken over is not added
    // again.
    for (const int number : {1, 2, 1}) {
        const Deck file = look.reopened();
        // Removes the other of the two slides: for 1 it is slide 2, for 2 it is slide 1. The
        // wanted one is then slide 1 of the file.
        file.on(3 - number).remove();
        for (CustomLayout* layout : std::vector(file.on(1).master()->layouts()))
            layout->remove();
        EXPECT_EQ(user.painted(append(file, 1, user).index()), look.painted(number));
    }
    // The user's own design and one for all three copies, although each file had only one layout.
    ASSERT_EQ(user.designs().count(), 2);
    // One layout from each of the two slides, gathered under the shared master.
    EXPECT_EQ(user.reopened().designs().item(2)->master().layoutCount(), 2);
}

// A file can have ids that no shape can keep.
TEST(CopiedSlides, haveTheirShapesUnderTheSameIds)
{
    const Deck user = deck().slide().textBox("one").textBox("two"), other = deck().slide().textBox("three");
    for (const int number : {1, 2})
        edit(user.presentation(), [&](package::Journal& journal) {
            // Both shapes get the same negative id, so each is given a replacement that stands
            // only in the registry and not in the XML.
            journal.setAttribute(user.shape(1, number).node().first_child().child("p:cNvPr"), "id", -7LL);
        });

    _Slide& copy = append(user, 1, other);

    // The copy must report the replacements of the source, not fresh ids of its own.
    for (const int number : {1, 2})
        EXPECT_EQ(copy.shapes().item(number)->id(), user.shape(1, number).id());
    // New shapes must not be given an id that came with the copy, or findById() would return the
    // older shape.
    for (int number = 1; number <= 4; ++number) {
        Shape* added = copy.shapes().addShape("rect", 0, 0, 10, 10);
        EXPECT_EQ(copy.shapes().findById(added->id()), added);
    }
}

// The default size and the text on the master are there to make the design harder to recognise.
// Pasting into the same presentation must still not add a second one.
TEST(CopiedSlides, comeOutOfTheBufferToTheirOwnMaster)
{
    const Deck user = deck().slide();
    setDefaultSize(user, 3000);
    user.on(1).master()->shapes().addTextBox(10, 10, 400, 50)->textFrame().textRange().setText("On the master");
    ASSERT_EQ(KPandoCopyPasteImpl::copy(user.slides().range(1)), S_OK);
    ASSERT_EQ(KPandoCopyPasteImpl::PasteSlide(user.presentation(), user.slides(), 0), S_OK);
    EXPECT_EQ(user.designs().count(), 1);
}

TEST(Jumps, findTheirSlideAgainAtHomeAndNowhereElse)
{
    const Deck user = usersDeck().theme("dark").slide().shape("to 3").slide().slide();
    addJump(user.shape(1, 1), user.on(3));
    // This jump starts on the layout, so it travels with the design and not with the slide's own
    // shapes.
    addJump(*user.on(1).layout()->shapes().addShape("rect", 0, 0, 9, 9), user.on(2));
    // Goes through two files in a row: what ties a jump to its home must outlast more than one
    // trip.
    const Deck file = sentAway(sentAway(user.on(1)).on(1));
    // The target of the first jump is now slide 2, and the former slide 2 is slide 3. A jump that
    // kept a mere number would lead to the wrong slide.
    user.on(3).moveTo(2);

    // The file was made before the move, yet the jump must follow the slide to its new place.
    EXPECT_EQ(jumpOf(*append(file, 1, user).shapes().item(1)), 2);
    EXPECT_EQ(user.designs().count(), 1);
    ASSERT_EQ(file.shape(1, 1).copy(), S_OK);
    EXPECT_EQ(jumpOf(*user.on(3).shapes().paste().item(1)), 2);
    CustomLayout* layout = file.on(1).layout()->copyTo(*user.on(1).master(), -1);
    // The copied layout brings its own jump, which leads to the former slide 2, now the third.
    EXPECT_EQ(jumpOf(*layout->shapes().item(layout->shapes().count())), 3);

    // Slides 2 and 3 exist here too, but they are not the ones meant. The jump must go, and no
    // trace of its action may stay in the file.
    const Deck stranger = usersDeck().slide().slide().slide();
    EXPECT_EQ(jumpOf(*append(file, 1, stranger).shapes().item(1)), 0);
    EXPECT_FALSE(holds(stranger, "ppaction"));

    const Deck workingCopy = user.reopened();
    // With the same origin, the reopened deck counts as the same home, so its jumps find the
    // user's slides.
    workingCopy.presentation().package().setOrigin(user.presentation().package().origin());
    EXPECT_EQ(jumpOf(*append(workingCopy, 1, user).shapes().item(1)), 2);

    // Once the target is gone, the jump has nowhere to lead even at home, and is dropped as a
    // whole instead of staying as an empty action.
    user.on(2).remove();
    EXPECT_EQ(jumpOf(*append(file, 1, user).shapes().item(1)), 0);
    EXPECT_FALSE(holds(user, "noaction"));
}

TEST(Jumps, ofLayoutsLeadToTheCopiesOfTheirSlides)
{
    const Deck source = deck().slide().slide();
    addJump(*source.on(1).layout()->shapes().addShape("rect", 0, 0, 9, 9), source.on(2));
    const Deck target = usersDeck().theme("dark").slide();
    // The copies go in behind slide 1 and become slides 2 and 3. The layout's jump to slide 2 of
    // the source must therefore lead to 3.
    ASSERT_EQ(source.slides().range().copyTo(target.presentation(), 1, nullptr), S_OK);
    Shapes& shapes = target.on(2).layout()->shapes();
    EXPECT_EQ(jumpOf(*shapes.item(shapes.count())), 3);
}

TEST(ReplacedSlides, takeTheContentAndKeepTheirPlaceInTheTalk)
{
    // The replacement comes either straight from another presentation or from a slide first
    // appended to the user's deck and removed afterwards.
    for (const bool isGuest : {true, false}) {
        Deck user = usersDeck().slide().shape("to 2").slide().tagged("old", "1").picture(plainImage(Qt::red)).slide();
        _Slide& slide = user.on(2);
        const int id = slide.id();
        // Leads to the slide that will be replaced, to see whether it is still reached afterwards.
        addJump(user.shape(1, 1), slide);
        addComment(slide);
        slide.setNotesText("Mine");
        slide.setTransition({.entryEffect = 1, .hidden = TriTrue});
        const Deck design = deck().theme("dark").slide().tagged("new", "2").shape("again").tagged("kind", "a");
        // A jump from the slide to itself: after the replacement it must lead to slide 2, where
        // the content now stands.
        addJump(design.shape(1, 1), design.on(1));
        design.on(1).setDisplayMasterShapes(false);
        design.on(1).background().item(1)->setFill(drawing::Fill::solid(accent(2)));
        _Slide& other = isGuest ? design.on(1) : append(design, 1, user);
        // Taken after the append, so the undo at the end has to take back only the replacement and
        // the removal.
        const QByteArray before = user.saved();

        // The bracket makes one step of both changes, so the single undo() below has to restore
        // everything.
        user.tool().begin();
        ASSERT_EQ(slide.replaceWith(other), S_OK);
        if (!isGuest)
            other.remove();
        user.tool().commit("Replace");

        const Deck saved = user.reopened();
        ASSERT_EQ(saved.slides().count(), 3);
        EXPECT_EQ(saved.on(2).id(), id);
        EXPECT_EQ(saved.painted(2), design.painted(1));
        EXPECT_EQ(user.painted(2), design.painted(1));
        EXPECT_EQ(jumpOf(saved.shape(1, 1)), 2);
        EXPECT_EQ(jumpOf(saved.shape(2, 1)), 2);
        // The design has no notes, comments or transition of its own, so those of the user's slide
        // stay.
        EXPECT_EQ(saved.on(2).notesText(), "Mine");
        EXPECT_EQ(saved.on(2).commentCount(), 1);
        EXPECT_EQ(saved.on(2).transition().entryEffect, 1);
        EXPECT_EQ(saved.on(2).transition().hidden, TriTrue);
        EXPECT_EQ(saved.on(2).displayMasterShapes(), TriFalse);
        // A lost "old" gives an empty string, so the sum is "2" only if the slide's tags were
        // exchanged and not merged.
        EXPECT_EQ(saved.on(2).tags().value("old") + saved.on(2).tags().value("new"), "2");
        EXPECT_EQ(saved.shape(2, 1).tags().value("kind"), "a");
        // The picture stood only on the replaced slide, so its data must leave the file too.
        EXPECT_FALSE(holds(saved, "PNG"));
        user.tool().undo();
        EXPECT_EQ(partsOf(user.saved()), partsOf(before));
    }
}

// The counterpart of the test above: here the other slide has notes, a comment and a transition,
// and they win over those in place.
TEST(ReplacedSlides, takeNotesCommentsAndTransitionOfTheOther)
{
    const Deck user = deck().slide();
    user.on(1).setNotesText("Mine");
    user.on(1).setTransition({.entryEffect = 1});
    const Deck other = deck().theme("dark").slide();
    other.on(1).setNotesText("Theirs");
    other.on(1).setTransition({.entryEffect = 2, .hidden = TriTrue});
    addComment(other.on(1));

    ASSERT_EQ(user.on(1).replaceWith(other.on(1)), S_OK);

    const Deck saved = user.reopened();
    EXPECT_EQ(saved.on(1).notesText(), "Theirs");
    EXPECT_EQ(saved.on(1).commentCount(), 1);
    EXPECT_EQ(saved.on(1).transition().entryEffect, 2);
    EXPECT_EQ(saved.on(1).transition().hidden, TriTrue);
    EXPECT_EQ(saved.designs().count(), 1); // the old one lost its last slide
    EXPECT_FALSE(holds(saved, "Mine"));
}

TEST(ReplacedSlides, takeThreadsOfCommentsOnce)
{
    const Deck other = deck().slide();
    // Builds a comment thread by hand: a part of its own, a relationship from the slide, and an
    // extension entry that refers to it by the relationship's id.
    edit(other.presentation(), [&](package::Journal& journal) {
        const std::string space = R"( xmlns:p188="urn:threads")";
        const std::string threads = "<p188:cmLst" + space + R"(><p188:cm id="{1}" authorId="{2}"/></p188:cmLst>)";
        const QString id = journal.addRelationship(
            *other.on(1).part(), relation::base + "comments",
            journal.addPart("/ppt/comments/threads1.xml", "application/threads+xml", std::string_view(threads)));
        journal.insertXml(journal.ensure(other.on(1).node(), "p:extLst"),
                          R"(<p:ext uri="threads"><p188:commentRel r:id=")" + id.toStdString() + '"' + space +
                              "/></p:ext>");
    });
    const Deck user = deck().slide();
    // The same slide twice must not double the thread, and the last one, without comments, must
    // leave the thread that is there.
    for (const Deck& next : {other, other, deck().slide()}) {
        ASSERT_EQ(user.on(1).replaceWith(next.on(1)), S_OK);
        EXPECT_EQ(user.reopened().on(1).commentCount(), 1);
    }
}

TEST(ReplacedSlides, areStillReachedFromTheDesignThatCameBackWithThem)
{
    const Deck user = usersDeck().slide().slide();
    addJump(*user.on(1).master()->shapes().addShape("rect", 0, 0, 9, 9), user.on(2));
    const Deck file = sentAway(user.on(2));
    // Makes the master differ from the user's, so the slide comes back with its own design and
    // brings the jump on that master along.
    file.on(1).master()->shapes().item(1)->setLeft(3);

    ASSERT_EQ(user.on(2).replaceWith(file.on(1)), S_OK);

    Shapes& shapes = user.on(2).master()->shapes();
    // The jump on the new master must lead to the slide that was replaced, which kept its place as
    // the second.
    EXPECT_EQ(jumpOf(*shapes.item(shapes.count())), 2);
}

TEST(ReplacedSlides, severalAtOnceJumpToEachOther)
{
    Deck user = usersDeck().slide().shape("old").slide().slide().shape("to 1");
    addJump(user.shape(3, 1), user.on(1));
    const Deck design = deck().theme("dark").slide().shape("a").slide().shape("b");
    // The two slides point at each other, so neither jump can be settled until both replacements
    // are known.
    addJump(design.shape(1, 1), design.on(2));
    addJump(design.shape(2, 1), design.on(1));

    ASSERT_EQ(SlideRange({&user.on(1), &user.on(2)}).replaceWith(design.slides().range()), S_OK);

    const Deck saved = user.reopened();
    ASSERT_EQ(saved.slides().count(), 3);
    // The user's design stays for slide 3; the two new slides share the other one instead of
    // bringing it twice.
    EXPECT_EQ(saved.designs().count(), 2);
    EXPECT_EQ(saved.on(1).design(), saved.on(2).design());
    EXPECT_EQ(jumpOf(saved.shape(1, 1)), 2);
    EXPECT_EQ(jumpOf(saved.shape(2, 1)), 1);
    EXPECT_EQ(jumpOf(saved.shape(3, 1)), 1);
    // Three slides cannot be replaced by two, so the call fails.
    EXPECT_EQ(user.slides().range().replaceWith(design.slides().range()), E_FAIL);
}

TEST(Slides, takeAnotherId)
{
    const Deck user = deck().slide().slide().slide();
    const int first = user.on(1).id();
    const int second = user.on(2).id();
    const QByteArray before = user.saved();
    user.tool().begin();
    EXPECT_EQ(user.on(2).setId(5000), S_OK);
    EXPECT_EQ(user.on(3).setId(second), S_OK); // free by now
    // Slide 3 takes the id from slide 1, which has to get another.
    EXPECT_EQ(user.on(3).setId(first), S_OK);  // not free
    // Slide ids start at 256 in the format, so 3 is refused.
    EXPECT_EQ(user.on(3).setId(3), E_INVALIDARG);
    user.tool().commit("Ids");

    const Deck saved = user.reopened();
    EXPECT_EQ(saved.on(2).id(), 5000);
    EXPECT_EQ(saved.on(3).id(), first);
    // Slide 1 must not end with its old id, nor with the one that slides 2 and 3 held in turn,
    // although that one is free again.
    EXPECT_FALSE((QList<int>{first, second, 5000}.contains(saved.on(1).id())));
    user.tool().undo();
    EXPECT_EQ(partsOf(user.saved()), partsOf(before));
}

TEST(Comments, ofADuplicatedSlideGetNumbersOfTheirOwn)
{
    const Deck user = deck().slide();
    addComment(user.on(1));
    // The format tells the comments of an author apart by idx, so the duplicate needs the next
    // number, 2, and the author's lastIdx has to rise with it.
    const package::Part* copied = user.on(1).duplicate()->part()->firstTarget("/comments");
    EXPECT_EQ(copied->root().first_child().attribute("idx").as_int(), 2);
    EXPECT_TRUE(holds(user, "lastIdx=\"2\""));
}

} // namespace
