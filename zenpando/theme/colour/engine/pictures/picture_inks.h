// What can be seen of a picture that was painted alone, by its pixels.
#pragma once

#include "zenpando/theme/colour/engine/color_selectors.h"

#include "host/drawing/blip.h"

#include <QImage>

namespace theme_color
{

// What is painted on a see-through ground, in pixels.
struct Ink {
    int all = 0;
    int open = 0; // clear pixels
    int seen = 0;
    int lost = 0;   // nearly as dark or light as the ground
    int dim = 0;    // stand out on a dark ground, but far less than on the former one
    int edges = 0;  // of the lost ones, beside something bright, which ends there as clearly without them
    int lines = 0;  // of the lost ones, with clear pixels on both sides
    int alone = 0;  // of the lost ones, in parts that have next to nothing else: letters beside a seal
    int crumbs = 0; // pale pixels beside clear ones, which a white ground hid
    int bright = 0; // the others that stand out clearly
};

bool isDarkGround(const ColorClusters& ground);
// What a form cuts off a photo is no clear ground.
bool isSeeThrough(const drawing::Blip& picture, const drawing::Color::InterpretingDelegation& theme);

// Counts only the clear pixels of photos, which have next to none. No former ground is white.
Ink inkOf(const QImage& image, const ColorClusters& ground, const ColorClusters& formerGround);
// A drawing in black, or one with black lines and letters between its boxes. The black edge of a figure is neither.
bool sinks(const Ink& ink);
bool isDimAllOver(const Ink& ink);
// Letters have edges in other colours. Where much of the page is painted, white would glare.
bool isInOneInk(const Ink& ink, double shareOfPage);
// A coat of arms in a rim that the ground swallows is still seen by its field, which reaches nearly as far.
bool hasBrightField(const QImage& image, const ColorClusters& ground);
// As logos are, wherever they stand. Black lines belong to drawings, and a white rim needs its white ground.
bool isInFewColors(const QImage& image, const Ink& ink);
// A large area in a strong colour is seen on any light ground.
bool isColoredArea(const QImage& image, const QRectF& frame, const QSizeF& page, double large = 0.05);
// A thing cut out of a photo is seen on white however small it is, by its own shadows.
bool isColoredThing(const QImage& image);
bool hasColors(const QImage& image);
bool isInSeveralColors(const QImage& image); // a silhouette would run them into one
bool hasSeveralHues(const QImage& image);    // such as the small stars on a flag
// White through and through, such as what is left of an object whose program is gone: on white nobody saw it.
bool isBlank(const QImage& image);

} // namespace theme_color
