/*
 * Counts on how many slides each rounded frame occurs, whatever its colour and in each colour, so
 * that later questions about a former place are answered from the totals.
 */
#include "zenpando/beautify/apply/memory/colours/repeated_places.h"

#include "host/document/shape.h"

#include <algorithm>
#include <set>

RepeatedPlaces::Frame RepeatedPlaces::placeOf(const QRectF& frame)
{
    const QRect place = frame.toRect();
    return {place.x(), place.y(), place.width(), place.height()};
}

void RepeatedPlaces::add(const std::vector<colored::Thing>& things)
{
    // Sets, so that several shapes in one place count once for the slide.
    std::set<Frame> frames;
    std::set<std::pair<Frame, QRgb>> inColors;
    for (const colored::Thing& thing : things) {
        if (thing.isOfTable())
            continue;
        const Frame frame = placeOf(thing.frame);
        frames.insert(frame);
        for (const std::optional<colored::Paint>& paint : {thing.ground, thing.stroke})
            if (paint)
                inColors.emplace(frame, paint->color);
        for (const BEAUTIFYDOCUMENT::TextRun& run : thing.words)
            inColors.emplace(frame, run.fill.color().toRgb() | 0xFF000000);
    }
    ++m_slides;
    for (const Frame& frame : frames)
        ++m_frames[frame];
    for (const auto& one : inColors)
        ++m_colored[one];
}

bool RepeatedPlaces::comesBack(const Shape& shape) const
{
    const auto known = m_frames.find(placeOf(shape.frame()));
    return known != m_frames.end() && known->second > 1;
}

bool RepeatedPlaces::isDress(const QRectF& formerFrame, QRgb former) const
{
    constexpr int fewest = 3;
    // Three slides are the least, and the share takes over from nine on: 0.35 * 8 = 2.8 still asks
    // for three, 0.35 * 9 = 3.15 for four, and 20 slides need seven.
    constexpr double many = 0.35; // of the slides
    const auto known = m_colored.find({placeOf(formerFrame), former});
    return known != m_colored.end() && known->second >= std::max(double(fewest), many * m_slides);
}
