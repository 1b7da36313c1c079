// Lines that a layout has drawn for the words of its slides. In the middle of a page, below empty room, these begin at
// them, and would hang there for no reason in another look; side by side they are parted by an upright one.
#pragma once

#include "host/base/result.h"
#include "host/drawing/outline.h"

#include <QHash>
#include <QPointF>
#include <QRectF>

#include <vector>

class _Slide;

class LayoutRules
{
public:
    explicit LayoutRules(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: onto the slide, where all of these words stand as they did.
    HRESULT bring(_Slide& slide) const;

private:
    struct Rule {
        QRectF frame;
        drawing::Outline line;
    };
    std::vector<Rule> m_rules;
    QHash<int, QPointF> m_words; // where those below or beside them begin, by shape
};
