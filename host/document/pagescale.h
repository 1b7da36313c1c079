// Fits the content of all slides, layouts and masters to a new page size. Backgrounds fill the page by themselves.
#pragma once

#include "host/document/pagesetup.h"

#include <pugixml.hpp>

#include <QSizeF>

#include <set>

class Design;
class SlideBase;
class _Master;

namespace package
{
class Part;
}

class PageScale
{
public:
    PageScale(_Presentation& presentation, const QSizeF& from, const QSizeF& to, ScaleMode mode); // points
    // Both stand inside the caller's edit.
    void run();
    // A master and its layouts, for slides of another form: texts, frames and lines take the whole new page, whatever
    // would be distorted keeps its proportions, and stays at the edge that it touches.
    void spread(_Master& master);
    void spread(); // the same for all designs and slides

private:
    void beginSpreading();
    void scaleDesign(_Master& master);
    void scalePage(SlideBase& page);
    void placeShapes(pugi::xml_node parent);
    void placeShape(pugi::xml_node shape);
    void scaleMeasures(pugi::xml_node node); // font sizes, weights, effects: whatever counts in points
    void scaleOnce(const package::Part* part); // its measures; several pages may share it

    _Presentation& m_presentation;
    ScaleMode m_mode;
    QSizeF m_from; // EMU
    QSizeF m_to;
    double m_ratio;        // of sizes that keep their proportions
    double m_measureRatio; // of measures
    bool m_spreads = false;
    std::set<const package::Part*> m_scaledParts;
};

// A copy of any presentation's design that fills the pages of this one. Null on failure.
Design* insertSpreadCopy(_Presentation& target, _Master& source, int position = -1);
// Gives a template the size, in points, that its slides are to fill. Its designs come out as those copies do.
HRESULT spreadPresentation(_Presentation& presentation, const QSizeF& size);
