// Titles and subtitles that are as slanted as the bands of their look, and would hang askew on a plain page.
#pragma once

#include <QSet>

class Shape;
class _Slide;

class SlantedTexts
{
public:
    explicit SlantedTexts(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: without the bands they stand as the new layout says.
    void straighten(_Slide& slide) const;

private:
    QSet<int> m_ids; // none on a plain page
};
