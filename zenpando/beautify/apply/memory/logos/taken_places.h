// What is on a page already where a logo or words of the former look want to stand.
#pragma once

#include "zenpando/beautify/apply/memory/logos/free_places.h"

#include <QRectF>
#include <QSet>
#include <QString>

#include <optional>
#include <vector>

class _Slide;

// What a logo may not lie on. One across the page or in its corner may hide the look's art.
std::vector<QRectF> takenPlaces(_Slide& slide, const QSet<QString>& wordsOnLogo = {}, const QSet<int>& onLogo = {},
                                bool hidesArt = false);

using Disc = std::vector<QRectF>; // in strips
// A sun that rises at the page's edge is art, however large it is.
std::vector<Disc> largeDiscs(_Slide& slide);

std::optional<QRectF> freePlaceOffDiscs(const QRectF& former, _Slide& slide, const std::vector<QRectF>& taken,
                                        double smallest = 0, const Parts& parts = oneWhole);

// Words that stand on one or beside it can be read.
bool isAcrossEdge(const QRectF& words, const Disc& disc);
