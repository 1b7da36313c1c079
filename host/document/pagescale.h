// Fits the content of all slides, layouts and masters to a new page size. Backgrounds fill the page by themselves.
#pragma once

#include "host/document/pagesetup.h"

#include <pugixml.hpp>

#include <QSizeF>

class SlideBase;

class PageScale
{
public:
    PageScale(_Presentation& presentation, const QSizeF& from, const QSizeF& to, ScaleMode mode); // points
    // Both stand inside the caller's edit.
    void run();
    // Only layouts and masters, for slides of another form: texts, frames and lines take the whole new page, whatever
    // would be distorted keeps its proportions.
    void spreadDesigns();

private:
    void scaleDesigns();
    void scalePage(SlideBase& page);
    void placeShapes(pugi::xml_node parent);
    void placeShape(pugi::xml_node shape);
    void scaleMeasures(pugi::xml_node node); // font sizes, weights, effects: whatever counts in points

    _Presentation& m_presentation;
    ScaleMode m_mode;
    QSizeF m_from; // EMU
    QSizeF m_to;
    double m_ratio;        // of sizes that keep their proportions
    double m_measureRatio; // of measures
    bool m_spreads = false;
};
