// Pale honeycombs or waves of a page, with words on them. In other colours they may be too loud for that.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QSet>

#include <vector>

class _Slide;

class QuietArt
{
public:
    explicit QuietArt(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: where art stands out behind the same words, all that was in its colours takes
    // a shade near to that of the rest. Slides that share it see it so, too.
    HRESULT keep(_Slide& slide) const;

private:
    struct Piece {
        QRectF frame;
        bool isQuiet; // in a colour that lies behind words
    };
    std::vector<Piece> m_art; // another look has other pieces
    QSet<int> m_texts;        // on quiet art
};
