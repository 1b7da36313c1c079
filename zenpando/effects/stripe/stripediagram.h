// A diagram of items side by side, read from its slide: one of a template, or one that was found among plain shapes.
// Made for one call; it doesn't see later changes.
#pragma once

#include "zenpando/document/units/kbeautifyslide.h"

#include "zenpando/document/shapes/drawing_shapes.h"

class StripeDiagram
{
public:
    // The key is that of the diagram's unit; see unit_key.h.
    StripeDiagram(_Slide* slide, const QString& key);

    explicit operator bool() const { return m_diagram; }
    const KBeautifySlide& slideUnits() const { return m_units; }
    const KPandoBeautifyUnit& unit() const { return *m_diagram; }

    BEAUTIFYDOCUMENT::DrawingShapes shapes() const; // groups stand for their members
    // The shapes of each item, in the order of the items' numbers. What belongs to no item is left out.
    std::vector<BEAUTIFYDOCUMENT::DrawingShapes> collectStripeItems() const;

private:
    BEAUTIFYDOCUMENT::DrawingShapes withMarks(const KPandoBeautifyUnit& item) const;

    KBeautifySlide m_units;
    const KPandoBeautifyUnit* m_diagram = nullptr;
};

// What was found among plain shapes is written onto them, so that it stays what it is when they change. First of all in
// every edit, inside its step.
void keepFoundDiagrams(_Slide& slide);
