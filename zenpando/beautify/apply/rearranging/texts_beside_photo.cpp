/*
 * Recognizes a picture with three to six texts around it, and puts the texts below each other at
 * the left of the picture, which moves to the room's top right corner. partsOf collects the parts
 * and their reading order, or returns none as soon as a shape doesn't fit the pattern.
 * framesWithTextsBesidePhoto then enlarges the photo step by step and keeps the last arrangement
 * in which everything has room. Numbers of shapes are indices into the full list, and so are those
 * of the resulting frames.
 */
#include "zenpando/beautify/apply/rearranging/texts_beside_photo.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/theme/colour/engine/pictures/dark_drawings.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Text {
    int number; // of its shape
    QRectF place;
    double letters;
};

struct PhotoWithTexts {
    // Stays -1 where the shapes don't fit the pattern.
    int photo = -1;
    QRectF place;
    std::vector<Text> texts; // as they are read
};

// A drawing has notes where they belong, and so has a photo with several at one side.
bool mayHaveNotes(const Shape& picture, const std::vector<Text>& texts)
{
    const QRectF place = picture.frame();
    const auto notes = [&](bool isLeft) {
        return std::ranges::count_if(texts, [&](const Text& one) {
            return areSideBySide(one.place, place) && (one.place.left() < place.left()) == isLeft;
        });
    };
    // Two texts at the same side are enough to refuse. The picture is painted and examined only if
    // the count hasn't settled it.
    return std::max(notes(true), notes(false)) > 1 || !theme_color::isPhoto(drawing::paintShapes({&picture.drawing()}));
}

PhotoWithTexts partsOf(const std::vector<Shape*>& shapes, const std::vector<int>& moving)
{
    constexpr size_t fewest = 3, most = 6;
    PhotoWithTexts parts;
    for (const int number : moving) {
        Shape& shape = *shapes[size_t(number)];
        const TextRange words = shape.textFrame().textRange();
        // A second picture, or one that is turned, goes on to the test for texts, and failing that
        // ends the search.
        if (isPicture(shape) && parts.photo < 0 && shape.rotation() == 0) {
            parts.photo = number;
            parts.place = shape.frame();
        } else if (isFlowingText(shape) && words.paragraphFormat().alignment() == AlignLeft) {
            // The size of the first run stands for the whole text, and later sets the air below
            // it.
            parts.texts.push_back({number, seenPlace(shape), words.run(1).font().size()});
        } else {
            return {};
        }
    }
    const auto isOnPhoto = [&](const Text& one) { return one.place.intersects(parts.place); };
    if (parts.photo < 0 || parts.texts.size() < fewest || parts.texts.size() > most ||
        std::ranges::any_of(parts.texts, isOnPhoto) || mayHaveNotes(*shapes[size_t(parts.photo)], parts.texts))
        return {};
    std::ranges::sort(parts.texts, [](const Text& one, const Text& other) {
        // Two texts are in one row if both begin above the other's middle. Those from 100 to 140
        // and from 110 to 150 have their middles at 120 and 130, so they are read from left to
        // right.
        const bool areLevel = one.place.top() < other.place.center().y() && other.place.top() < one.place.center().y();
        return areLevel ? one.place.left() < other.place.left() : one.place.top() < other.place.top();
    });
    return parts;
}

} // namespace

ShapeFrames framesWithTextsBesidePhoto(const std::vector<Shape*>& shapes, const std::vector<int>& moving,
                                       const QRectF& room,
                                       const std::function<double(int text, double width)>& heightOf)
{
    constexpr double mostGrowth = 1.8, step = 0.05, widest = 0.55; // of the room
    constexpr double gap = 0.035;                                  // of the page's width
    constexpr double air = 0.9;                                    // between texts, in letters
    constexpr double taller = 1.25;                                // times, for a larger photo
    const PhotoWithTexts parts = partsOf(shapes, moving);
    if (parts.photo < 0)
        return {};
    const double between = gap * shapes.front()->page().size().width();
    ShapeFrames found;
    double least = 0; // of the height of all texts
    for (double growth = 1; growth <= mostGrowth; growth += step) {
        QRectF photo({}, parts.place.size() * growth);
        photo.moveTopRight(room.topRight());
        const double width = photo.left() - between - room.left();
        // If this happens at the present size already, nothing has been found and the result is
        // empty.
        if (photo.width() > widest * room.width() || photo.height() > room.height())
            break;
        ShapeFrames frames(int(shapes.size()));
        frames[parts.photo] = photo;
        double line = room.top(), height = 0;
        for (const Text& text : parts.texts) {
            const QRectF words(room.left(), line, width, heightOf(text.number, width));
            // The words, not the frame, start at the room's edge; the frame reaches beyond it by
            // its margins.
            frames[text.number] = words.marginsAdded(marginsOf(*shapes[size_t(text.number)]));
            height += words.height();
            line = words.bottom() + air * text.letters;
        }
        // The height at the first size is the measure for the later ones: texts of 200 points may
        // grow to 250 as the photo takes their width.
        least = found.isEmpty() ? height : least;
        // The line already includes the air below the last text, which needs no room.
        if (line - air * parts.texts.back().letters > room.bottom() || height > taller * least)
            break;
        found = frames;
    }
    return found;
}
