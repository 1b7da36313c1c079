// A title that is as slanted as the band of its look, and would hang askew on a plain page.
#pragma once

class _Slide;

class SlantedTitle
{
public:
    explicit SlantedTitle(_Slide& slide); // as it is before the change

    // After it, inside the caller's step: without the band it stands as the new layout says.
    void straighten(_Slide& slide) const;

private:
    int m_title = 0; // its id, 0 for none on a band
};
