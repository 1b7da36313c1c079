// Small pictures right before or behind the words of a title, as a question mark may be. Looks know nothing of them,
// and put the title elsewhere.
#pragma once

#include <vector>

class _Slide;

class SignsByTitle
{
public:
    // Inside the caller's step: until they are brought back they can't be seen, and no word makes room for them.
    SignsByTitle(_Slide& former, _Slide& now);

    void bringBack() const; // beside the same words, where there is room

private:
    _Slide& m_former;
    _Slide& m_slide;
    std::vector<int> m_signs; // ids
};
