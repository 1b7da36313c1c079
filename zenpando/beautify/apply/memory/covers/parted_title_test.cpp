/*
 * Runs partTitle on two equal covers built from one table row, one as the former slide and one as
 * the slide to change, and compares title and subtitle afterwards. The rows cover a subtitle that
 * is filled or removed, a single break, and letters that do not shrink after the empty line.
 */
#include "zenpando/beautify/apply/memory/covers/parted_title.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

TEST(PartedTitle, givesItsNamesToThePlaceBelow)
{
    const struct {
        const char *title, *subtitle;
        float size; // of what follows the title
        const char *titleNow, *subtitleNow;
        int smaller = 0; // from there on the letters are small in any case
    } cases[] = {{"Harvest\v\vAnn Lee\vApril", "Leeds", 20, "Harvest", "Ann Lee\rApril\rLeeds"},
                 {"Harvest\v\vAnn Lee\vApril", "", 20, "Harvest", "Ann Lee\rApril"},
                 {"Harvest\vin April", "Leeds", 20, "Harvest\vin April", "Leeds"},
                 {"Harvest\v\vin April", "Leeds", 40, "Harvest\v\vin April", "Leeds"},
                 {"Harvest\v\vAnn Lee\vApril", "", 40, "Harvest", "Ann Lee\rApril", 17}};
    for (const auto& one : cases) {
        const auto cover = [&] {
            Deck made = deck().slide(LayoutTitle);
            TextRange title = made.shape(1, 1).textFrame().textRange();
            title.setText(one.title);
            title.font().setSize(40);
            // Places count from 0: 8 is the second break after Harvest, or the first letter after
            // a single one.
            title.characters(8, 30).font().setSize(one.size);
            // 17 is the A of April, so the name stays at 40 and the last line alone is small; that
            // must be enough.
            if (one.smaller > 0)
                title.characters(one.smaller, 30).font().setSize(20);
            if (*one.subtitle)
                made.shape(1, 2).textFrame().textRange().setText(one.subtitle);
            else
                made.shape(1, 2).remove();
            return made;
        };
        const Deck former = cover(), now = cover();
        EXPECT_FALSE(failed(now.tool().change([&] { return partTitle(former.on(1), now.on(1)); })));
        EXPECT_EQ(now.shape(1, 1).textFrame().textRange().text().trimmed(), one.titleNow);
        // Where the subtitle was removed, the second shape can only be the one made from the
        // layout.
        ASSERT_EQ(now.on(1).shapes().count(), 2);
        EXPECT_EQ(now.shape(1, 2).textFrame().textRange().text().trimmed(), one.subtitleNow);
    }
}
