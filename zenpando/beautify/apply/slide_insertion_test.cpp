/*
 * Small decks are built, slides of one go into another through insertSlideRange, and the result is
 * read from the user's deck. Pasting is compared with rebuilding first; a missing title, a choice
 * that names no slide and the shown section follow. Slides of a deck count from 1, the indices in
 * a choice from 0.
 */
#include "zenpando/beautify/apply/slide_insertion.h"

#include "host/document/design.h"
#include "host/document/small_decks_test.h"
#include "host/document/tags.h"
#include "host/package/journal.h"
#include "host/testing/hostfixture.h"
#include "zenpando/document/base/tag_keys.h"

using InsertedSlides = HostFixture;

TEST_F(InsertedSlides, arePastedOrRebuilt)
{
    // Pasting brings the file's design along and leaves a diagram with the 7 of the user's slide;
    // rebuilding adds no design and keeps the file's 9. A background brings its design even when a
    // rebuild is asked for.
    const struct {
        bool rebuilds;
        const char* category;
        int designs;
        const char* templateIndex;
    } cases[] = {{false, "diagram", 2, "7"}, {true, "diagram", 1, "9"}, {true, "background", 2, "9"}};
    for (const auto& one : cases) {
        SCOPED_TRACE(testing::Message() << one.rebuilds << one.category);
        Deck user = deck().slide().tagged(TagKey::beautifyFlag, "#vq#").tagged(TagKey::templateCategory, "diagram");
        user.tagged(TagKey::templateIndex, "7").slide().textBox("Last");
        Deck file = deck().theme("dark");
        for (const char* name : {"a", "b", "c"})
            file.slide().tagged(TagKey::templateIndex, "9").shape(name);
        // Slide 3 of the file ends as slide 3 of the user's deck too, since "b" is left out and
        // one slide stands before, so these settings are looked for there.
        file.on(3).setTransition({.entryEffect = 1});
        file.on(3).setDisplayMasterShapes(false);
        const NewSlidesChoice choice{.category = one.category, .slides = {0, 2}, .rebuilds = one.rebuilds};

        SlideRange inserted;
        ASSERT_EQ(insertSlideRange(user.presentation(), 1, file.presentation(), choice, &inserted), S_OK);

        EXPECT_EQ(inserted.slides(), (std::vector{&user.on(2), &user.on(3)}));
        const Deck saved = user.reopened();
        EXPECT_EQ(saved.shape(2, 1).name() + saved.shape(3, 1).name(), "ac");
        EXPECT_EQ(saved.designs().count(), one.designs);
        EXPECT_EQ(saved.on(3).tags().value(TagKey::templateIndex), one.templateIndex);
        EXPECT_EQ(saved.on(3).transition().entryEffect, 1);
        EXPECT_EQ(saved.on(3).displayMasterShapes(), TriFalse);
    }
}

TEST_F(InsertedSlides, haveAPlaceForTheirTitleAmongSlidesWithout)
{
    // The user's one slide is blank, so going by the layouts in use alone would leave the title
    // without a place.
    const Deck user = deck().slide(LayoutBlank), file = deck().slide(LayoutTitleOnly);
    const NewSlidesChoice choice{.category = "diagram", .slides = {0}, .rebuilds = true, .matchesDestination = true};
    ASSERT_EQ(insertSlideRange(user.presentation(), 1, file.presentation(), choice), S_OK);
    ASSERT_EQ(user.on(2).shapes().count(), 1);
    EXPECT_TRUE(user.shape(2, 1).isTitle());
}

TEST_F(InsertedSlides, needAChoice)
{
    for (const QVector<int>& slides : {QVector<int>(), QVector<int>{5}})
        EXPECT_EQ(insertSlideRange(presentation(), 1, deck().slide().presentation(), {.slides = slides}), E_FAIL);
    EXPECT_EQ(presentation().slides().count(), 3);
}

TEST_F(InsertedSlides, joinTheSectionThatIsShown)
{
    // Nine zeros and the slide's id make the twelve digits that end a GUID, which works out for
    // ids of three digits, such as 256.
    const QString section = R"(<p14:section name="%1" id="{00000000-0000-0000-0000-000000000%1}"><p14:sldIdLst>)"
                            R"(<p14:sldId id="%1"/></p14:sldIdLst></p14:section>)";
    QString list = R"(<p:ext uri="{521415D9-36F7-43E2-AB2F-B90AF26B5E84}"><p14:sectionLst>)";
    for (const _Slide* slide : presentation().slides().range())
        list += section.arg(slide->id());
    edit(presentation(), [&](package::Journal& journal) {
        journal.insertXml(journal.ensure(presentation().package().mainPart()->root(), "p:extLst"),
                          (list + "</p14:sectionLst></p:ext>").toStdString());
    });
    // Slide 1 lies in section 1, yet the new slide behind it has to join section 2, because that
    // one is shown.
    presentation().sections().setCurrent(2);

    SlideRange inserted;
    ASSERT_EQ(insertSlideRange(presentation(), 1, deck().slide().presentation(), {}, &inserted), S_OK);

    EXPECT_EQ(inserted.item(1)->index(), 2);
    EXPECT_EQ(presentation().sections().sectionOf(*inserted.item(1)), 2);
}
