// Notes below a table say less than that does: their letters are no larger, unless they were. The room that they leave
// is the table's.
#pragma once

#include "service/matching/fitting/textfit.h"

void keepNotesSmall(Plan& plan, const SlideContent& content, const Reading& reading, const Stage& stage,
                    TextFitter& fitter, Measure& measure);
