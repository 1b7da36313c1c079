// The marks of lists in one colour that was picked by hand: it belongs to the look, and another look brings its own.
// Green ticks and red crosses speak for themselves, and so do marks of several colours: also those that have them from
// their words, as the lamps that a list explains.
#pragma once

#include "host/base/result.h"

#include <QRgb>
#include <QSet>
#include <QString>

#include <optional>

class _Slide;

class ListMarks
{
public:
    explicit ListMarks(_Slide& slide); // before a change
    HRESULT follow(_Slide& slide) const;

private:
    std::optional<QRgb> m_color;
    QSet<QString> m_likeWords; // paragraphs
};
