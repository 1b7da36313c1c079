// Slides to arrange anew, for the tests of that.
#pragma once

#include "zenpando/beautify/apply/layout/layouts_test.h"
#include "zenpando/beautify/apply/rearranging/rearranging.h"

using Rearranging = HostFixture;

inline const QString words =
    "The gardens along the river were planted in spring. They need no water until the end of June, "
    "and the first beans are ripe in July.";

// The text spans 60 to 460 and the picture 520 to 820, both from 160 to 360, so a gap of 60 parts
// two sides of equal height, with the title set apart above them.
inline Deck textBesidePicture()
{
    Deck made = deck().slide(LayoutTitleOnly);
    made.shape(1, 1).textFrame().textRange().setText("Gardens");
    made.textBox(words).lastShape().setFrame({60, 160, 400, 200});
    made.picture(plainImage(Qt::darkGreen)).lastShape().setFrame({520, 160, 300, 200});
    return made;
}
