/*
 * Asks for the return of one slide out of five equal ones and counts how many come back. Depending
 * on the type, on art in the layout and on what the slide misses, that is none, the one or all
 * five.
 */
#include "zenpando/beautify/apply/memory/slides_of_kinds.h"

#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(SlidesOfKinds, keepOneLook)
{
    struct Case {
        const char *type, *why;
        bool hasArt, missesArtAlone;
        size_t returning;
    };
    for (const Case& one : {Case{"text", "most others miss that art, too", true, true, 0},
                            Case{"text", "it is the slide's own", false, true, 1},
                            Case{"text", "it has lost something else", true, false, 1},
                            Case{"sectionTitle", "one section would stand out", true, false, 5}}) {
        Deck made = deck().slide().slide().slide().slide().slide();
        // The art is put on the layout, not on a slide, so it belongs to the page that is
        // compared.
        if (one.hasArt)
            made.on(1).layout()->shapes().addShape("rect", 0, 0, 240, 540);
        std::vector<SlideBeforeAndNow> slides;
        for (_Slide* slide : made.slides().all()) {
            slide->tags().add(TagKey::slideType, one.type);
            // Former and present slide are the same here, because the answer to missesArtAlone is
            // given by the case.
            slides.push_back({slide, slide});
        }
        const auto missesArtAlone = [&](const SlideBeforeAndNow&) { return one.missesArtAlone; };
        EXPECT_EQ(SlidesOfKinds(slides).together({&made.on(2)}, missesArtAlone).size(), one.returning) << one.why;
    }
}
