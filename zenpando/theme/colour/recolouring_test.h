// Slides that take the colours of a theme on a light and on a dark page.
#pragma once

#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/theme/colour/colours_test.h"

#include "host/document/cellborders.h"
#include "host/document/smartart.h"
#include "host/document/table.h"
#include "host/package/journal.h"
#include "host/testing/belongings.h"
#include "host/testing/testruntime.h"
#include "host/text/textbody.h"

#include <QPainter>

using namespace theme_color;
using drawing::Fill;

class Recolouring : public testing::TestWithParam<int>
{
protected:
    Deck deck = ::deck().slide();
    _Slide& slide = deck.on(1);
};
