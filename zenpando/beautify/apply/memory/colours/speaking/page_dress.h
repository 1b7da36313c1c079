// Things in a theme's accents that go with their page: teal boxes beside green ones on a dark teal. However they are
// told apart, they go with it into another colour.
#pragma once

#include <QRgb>

#include <optional>
#include <vector>

class SlideGrounds;
class _Slide;

class PageDress
{
public:
    PageDress() = default; // of things in their own colours
    PageDress(const std::vector<QRgb>& colors, const SlideGrounds& page, _Slide& seen); // before a change

    bool isOutgrownOn(_Slide& slide) const;

private:
    std::optional<QRgb> m_page;
};
