// Words and pictures that nobody saw, since others lie on them. A change of look that brings titles to the front would
// write them across the slide, and one that takes a ground away bring pictures to light.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QRectF>
#include <QSet>
#include <QString>

class Shape;
class _Slide;

// Those that say the same as words in sight, which a new arrangement would write beside these. Inside the caller's
// step.
HRESULT removeHiddenCopies(_Slide& slide);

bool isHiddenByPicture(const Shape& picture); // by one as large

class HiddenTexts
{
public:
    explicit HiddenTexts(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step: behind what still lies there

private:
    static void hide(Shape& shape, const QSet<QString>& words);
    void keepPictures(_Slide& slide) const;

    QSet<QString> m_paragraphs;
    QHash<QByteArray, QRectF> m_pictures; // where they lie, by their files
};
