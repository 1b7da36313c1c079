// Headlines that somebody has told apart by their colours throughout the deck: what is hot in red, what is cold in
// blue. In any look the same ones go on meaning the same.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QString>

#include <optional>

class _Slide;

class TitleHues
{
public:
    explicit TitleHues(_Slide& slide); // as it is seen before a change
    void keep(_Slide& slide) const;    // before it is looked whether all can be read, which may need another shade

private:
    QString m_words;
    std::optional<QRgb> m_color; // none where the deck's headlines say nothing by theirs
};
