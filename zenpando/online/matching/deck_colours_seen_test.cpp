/*
 * Checks that a fill repeated over several slides is told to the service, in lower-case hex
 * without its alpha.
 */
#include "zenpando/online/matching/encrypted_parameters.h"

#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <QJsonArray>

TEST(DeckColours, servicesHearWhatManySlidesShow)
{
    const auto plain = [](QRgb colour) { return drawing::Color::fromRgb(colour); };
    Deck talk = deck();
    for (int i = 0; i < 3; ++i) {
        talk.slide().shape("Rule").at(40, 80, 200, 3).fill(plain(0xFF8C2F1B));
        talk.shape("Paper").at(0, 0, 960, 60).fill(plain(0xFFE9E9E9));
    }
    talk.shape("Only here").at(40, 100, 800, 400).fill(plain(0xFF1F5FA8));
    talk.slide().textBox("Points");

    QJsonObject told;
    ASSERT_EQ(fillRecognizeIdJson(&talk.presentation(), &talk.on(4), {}, &told), S_OK);
    // Paper's grey recurs just as often but is not told, nor is the blue that stands on one slide.
    EXPECT_EQ(told["deckColors"], QJsonArray{"#8c2f1b"});
}
