/*
 * Checks with a theme of one cover and one end which of them a slide with a picture gets.
 */
#include "zenpando/theme/template/slide/picture_room.h"

#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"

#include <gtest/gtest.h>

TEST(PictureRoom, anEndIsLaidOutAsACoverWhereThatHasItsWordsBesideThePicture)
{
    Deck theme = deck().slide().tagged(TagKey::slideType, "title").shape().text("Title").at(50, 150, 400, 150);
    theme.slide().tagged(TagKey::slideType, "endPage").shape().text("Thanks").at(210, 150, 540, 150);
    // On a page 960 wide, the cover's words count from 82 to 418 and the end's from about 253 to
    // 707. A picture at 430 misses the cover's only because their box is narrowed, one at 200
    // meets both, and one at 1000 meets neither.
    const struct {
        const char* kind;
        double left;
        const char* laidOutAs;
    } cases[] = {{"endPage", 550, "title"},
                 {"endPage", 430, "title"},
                 {"endPage", 200, "endPage"},
                 {"endPage", 1000, "endPage"},
                 {"text", 550, "text"}};
    for (const auto& one : cases) {
        Deck made = deck().slide().picture(plainImage(Qt::green)).at(one.left, 180, 360, 190);
        EXPECT_EQ(theme_template::kindBesidePictures(made.on(1), theme.presentation(), one.kind),
                  QString(one.laidOutAs))
            << one.left;
    }
}
