// Puts what a slide says into a design.
#pragma once

#include "service/package/slidefile.h"

// Gives the user's slide its new look: the file keeps notes, links and every object that is no plain text; master,
// layout and arrangement are those of the design. Nothing when the design can't be read or the result can't be written.
std::optional<QByteArray> applyDesign(SlideFile& slide, const QByteArray& design, bool denyCrop);
