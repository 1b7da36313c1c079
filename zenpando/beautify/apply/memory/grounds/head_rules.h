// Lines that a layout has drawn above words in the middle of its page: these begin at them, below empty room. In
// another look they would hang there for no reason.
#pragma once

#include "host/base/result.h"
#include "host/drawing/outline.h"

#include <QHash>
#include <QRectF>

#include <vector>

class _Slide;

class HeadRules
{
public:
    explicit HeadRules(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: onto the slide, where all of these words stand as they did.
    HRESULT bring(_Slide& slide) const;

private:
    struct Rule {
        QRectF frame;
        drawing::Outline line;
    };
    std::vector<Rule> m_rules;
    QHash<int, QRectF> m_words; // below them, by shape
};
