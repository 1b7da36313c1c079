/*
 * Checks that a note right below a picture counts as its caption, and that one as low but off to
 * the side does not.
 */
#include "service/composing/meant_places.h"

#include <gtest/gtest.h>

TEST(MeantPlaces, tellACaptionFromANoteAtTheFoot)
{
    SlideContent content;
    content.size = {960, 540};
    content.shapes.resize(2);
    content.shapes[0].kind = SlideShape::Kind::Picture;
    content.shapes[0].box = {520, 120, 360, 360};
    Passage passage;
    passage.parts.resize(1);
    passage.parts[0].shape = 1;
    Reading reading;
    reading.objects = {{{0}, content.shapes[0].box, {}}};
    reading.note = {passage};
    for (const double left : {520, 50}) {
        // The picture ends at 480, 2 above the note; from 50 the note ends at 410, short of the
        // picture's 520.
        content.shapes[1].box = {left, 482, 360, 20};
        EXPECT_EQ(hasNoteAsCaption(content, reading), left == 520) << left;
    }
}
