#include "service/store/themes.h"

#include <gtest/gtest.h>

TEST(Themes, writeSubtitlesAsClearlyAsOtherTexts)
{
    const Themes themes("bin/service-data");
    int subtitles = 0;
    for (const DeckTheme& theme : themes.all())
        for (const Design& design : theme.designs)
            for (const Place& place : design.places)
                if (place.role == "subtitle") {
                    ++subtitles;
                    EXPECT_TRUE(place.ink == "tx1" || place.ink == "bg1") << theme.name.toStdString();
                }
    EXPECT_GT(subtitles, 0);
}
