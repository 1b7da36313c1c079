// Logos in black ink on white, or on nothing. On a dark slide they look better in the page's colours than on white
// paper: light where they were dark, and dark where they were white.
#pragma once

#include "host/drawing/blip.h"

#include <QImage>
#include <QString>

class Shape;

namespace theme_color
{

// On logos and words of a former layout that have come onto the slide. Outlasts recognition.
inline const QString keptLogoTag = QStringLiteral("keptLogo");

bool isOutOfGround(Shape& picture); // cut out of a former page, or painted of what was drawn there
bool isPartOfLogo(Shape& picture);  // that came onto the slide in several; alone it would leave the others

const drawing::BlipEffect& reversedInk();
bool isSmallAtEdge(Shape& picture); // where logos stand
bool isLogoOfDeck(Shape& picture);  // it stands at an edge of other slides, too
// All of it lies between white and a black or grey ink, and most is ink: photos, glows and shadows have much in the
// middle. Other inks keep their hue.
bool isInBlackInk(const QImage& alone);
// Letters of formulas in pictures, whose soft edges were coloured for the points of a screen: on the whole they are
// grey.
bool isInGreyOnTheWhole(const QImage& alone);
// Painted alone. Photos, and what stands on this slide only, keep their colours.
bool isLogoInBlackInk(Shape& picture, const QImage& alone);
bool turnsLight(const QImage& alone); // in reversed ink; what isn't dark would be grey
QImage withoutNearlyWhite(QImage picture);
bool endsInWhite(const QImage& alone, double leastShare = 0.35); // of its rim; some are cut at one or two edges
QImage inkOnWhite(const QImage& alone);                          // null for what has another ground
// Of one whose white melted into the page; null for all others.
QImage logoWithoutWhite(Shape& picture, const QImage& alone);

} // namespace theme_color
