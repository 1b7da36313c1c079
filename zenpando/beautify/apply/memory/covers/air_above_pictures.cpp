/*
 * Moves the words of a cover up when they have come closer to a picture below than they stood
 * before. The gap under the lowest line is measured on the former and the present slide; what is
 * missing, up to one line's height, lifts the words and the rules below the title by the same
 * amount.
 */
#include "zenpando/beautify/apply/memory/covers/air_above_pictures.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

static QRectF lowestLine(const CoverWords& cover)
{
    QRectF lowest;
    for (const PlacedWords& words : cover.places())
        for (const QRectF& line : words.lines)
            if (line.bottom() > lowest.bottom())
                lowest = line;
    return lowest;
}

// Negative where they lie on it.
static double airBelow(const QRectF& line, _Slide& slide)
{
    // Without a picture under the line the whole height stands for its air, so one line is wanted
    // at most and nothing is missing on such a slide.
    double air = slide.size().height();
    for (Shape* shape : slide.shapes().range())
        if (const QRectF picture = seenFrame(*shape); shape->drawing().isPicture() && isShown(*shape) &&
                                                      picture.top() > line.center().y() &&
                                                      picture.left() < line.right() && picture.right() > line.left())
            air = std::min(air, picture.top() - line.bottom());
    return air;
}

void keepAirAbovePictures(_Slide& former, _Slide& now)
{
    constexpr double seen = 1; // points
    const CoverWords cover(now);
    const QRectF line = lowestLine(cover);
    const double wanted = std::min(line.height(), airBelow(lowestLine(CoverWords(former)), former));
    const double missing = wanted - airBelow(line, now);
    const auto title = std::ranges::find_if(cover.texts(), &Shape::isTitle);
    if (missing < seen || title == cover.texts().end())
        return;
    now.presentation().transactionTool().change([&] {
        for (Shape* rule : rulesBelow(**title, former, now))
            rule->setTop(rule->top() - float(missing));
        return CoverWords(now).move(-missing);
    });
}
