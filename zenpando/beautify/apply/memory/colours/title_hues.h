// Headlines that somebody has told apart by their colours throughout the deck: what is hot in red, what is cold in
// blue. In any look the same ones go on meaning the same, and a single red one that stood out still does.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QString>

#include <optional>
#include <vector>

class _Slide;
namespace BEAUTIFYDOCUMENT
{
struct TextRun;
}
namespace drawing
{
class AbstractShape;
}

// Not so a large pale word behind a headline.
bool isRead(const BEAUTIFYDOCUMENT::TextRun& run);
// The title, or what stands in its place in the largest letters.
const drawing::AbstractShape* headlineShapeOf(_Slide& slide);

class TitleHues
{
public:
    explicit TitleHues(_Slide& slide); // as it is seen before a change
    void keep(_Slide& slide) const;    // before it is looked whether all can be read, which may need another shade

private:
    QString m_words;
    std::optional<QRgb> m_color; // none where the deck's headlines say nothing by theirs
    bool m_hasMeaning = false;   // in any shade
};

// One colour that somebody has picked for nearly all headlines, in a hue of the theme, or for some among plain ones, in
// its main hue. It belongs to what changes with the look, as long as nothing else is painted in it.
class HeadlineColor
{
public:
    explicit HeadlineColor(const std::vector<_Slide*>& slides); // before the look changes, in the user's own colours

    // The same slides once the new scheme is there: in its first accent that can be read in all places. A scheme that
    // has the hue leaves them as they are. Inside the caller's step.
    HRESULT follow(const std::vector<_Slide*>& slides) const;

private:
    std::vector<size_t> m_places; // of slides with such a headline
    QRgb m_color = 0;
};
