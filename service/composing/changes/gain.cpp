/*
 * Measures what an arrangement brings: how much letters and pictures have grown, and whether words
 * and picture still stand on the same sides. Growth is kept in logarithms, so that gains and
 * losses of the same ratio cancel out and both kinds can be added. Titles and hidden shapes count
 * neither for the letters nor for the sides.
 */
#include "service/composing/changes/gain.h"

#include "service/package/geometry.h"

using Kind = SlideShape::Kind;

static double usualLetters(const SlideContent& content)
{
    double count = 0, sum = 0;
    for (const SlideShape& shape : content.shapes)
        for (const SlideLine& line : shape.lines)
            if (const double width = widthOf(line.text);
                !shape.isHidden && shape.kind == Kind::Text && shape.placeholder != "title" && line.size > 0) {
                // Weighted by the width of the text, so a long paragraph counts for more than a
                // short note.
                count += width;
                sum += width * std::log(line.size);
            }
    return count > 0 ? sum / count : 0;
}

// Letters twice as large throughout give ln 2, about 0.69; halved ones give the same below 0.
double growthOfLetters(const SlideContent& before, const SlideContent& after)
{
    return usualLetters(after) - usualLetters(before);
}

double gainOf(const SlideContent& before, const SlideContent& after)
{
    QHash<int, QRectF> pictures; // by numbers
    for (const SlideShape& shape : after.shapes)
        pictures.insert(shape.id, shape.box);
    double area = 0, larger = 0;
    for (const SlideShape& shape : before.shapes) {
        // A picture that is gone afterwards gets an empty box, so its area is 0 and it is left out
        // below.
        const double own = areaOf(shape.box), now = areaOf(pictures.value(shape.id));
        if ((shape.kind != Kind::Picture && shape.kind != Kind::Media) || shape.isHidden || own <= 0 || now <= 0)
            continue;
        area += own;
        // Halved because area grows with the square of the scale: twice as wide and high is ln 4 /
        // 2, again 0.69, as for letters of twice the size.
        larger += own * std::log(now / own) / 2;
    }
    return growthOfLetters(before, after) + (area > 0 ? larger / area : 0);
}

// From the middle of the largest picture to that of the longest text; 0 where they don't stand beside each other.
static double sideOfWords(const SlideContent& content)
{
    constexpr double least = 0.2; // of the page's width
    QRectF picture, words;
    int longest = 0;
    for (const SlideShape& shape : content.shapes) {
        if (shape.isHidden || shape.placeholder == "title")
            continue;
        if (shape.kind == Kind::Picture && areaOf(shape.box) > areaOf(picture))
            picture = shape.box;
        if (const int width = widthOf(shape.text()); shape.kind == Kind::Text && width > longest) {
            longest = width;
            words = shape.box;
        }
    }
    // Positive where the words are to the right of the picture, negative to the left.
    const double away = words.center().x() - picture.center().x();
    return picture.isEmpty() || std::abs(away) < least * content.size.width() ? 0 : away;
}

bool leavesSide(const SlideContent& before, const SlideContent& after)
{
    return sideOfWords(before) != 0 && sideOfWords(after) == 0;
}

bool changesSides(const SlideContent& before, const SlideContent& after)
{
    // Only opposite signs give less than 0. Where one of the two is 0 this is false, and
    // leavesSide() tells whether a side was given up.
    return sideOfWords(before) * sideOfWords(after) < 0;
}
