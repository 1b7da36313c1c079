// Words that nobody saw, since pictures or shapes lie on them: a change of look that brings titles to the front would
// write them across the slide.
#pragma once

#include "host/base/result.h"

#include <QSet>
#include <QString>

class Shape;
class _Slide;

// Those that say the same as words in sight, which a new arrangement would write beside these. Inside the caller's
// step.
HRESULT removeHiddenCopies(_Slide& slide);

class HiddenTexts
{
public:
    explicit HiddenTexts(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step: behind what still lies there

private:
    static void hide(Shape& shape, const QSet<QString>& words);

    QSet<QString> m_paragraphs;
};
