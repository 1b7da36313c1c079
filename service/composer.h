// Puts what a slide says into a design.
#pragma once

#include "service/slidefile.h"

// The user's slide in its new look: the file keeps notes, links and every object that is no plain text; master, layout
// and arrangement are those of the design. Nothing when one of the files can't be read.
std::optional<QByteArray> applyDesign(const QByteArray& slide, const QByteArray& design, bool denyCrop);
