// Things in a theme's accents that go with their page, or with the band behind its title: teal boxes beside green ones
// on a dark teal. However they are told apart, they go with it into another colour: shades of one hue into those of
// another, and none into the hue of what warns beside them.
#pragma once

#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/tellings.h"

#include <optional>
#include <utility>
#include <vector>

class SlideGrounds;
class _Slide;

class PageDress
{
public:
    PageDress() = default; // of things in their own colours
    // Before a change. `speaking`: what says something by its colour, and keeps it.
    PageDress(const std::vector<colored::Telling>& tellings, const colored::KeptLooks& speaking,
              const SlideGrounds& page, _Slide& seen);

    bool isOutgrownOn(_Slide& slide) const;
    void follow(_Slide& slide) const; // where it is, when all has its colours but the words

private:
    using Family = std::vector<std::pair<QRgb, std::vector<int>>>; // shades of one hue, with the ids of shapes
    void add(int shape, QRgb color);
    struct Page {
        QRgb color;
        std::vector<QRgb> hues;
    };
    static std::optional<drawing::Color> colorFor(const Family& family, const std::vector<QRgb>& taken,
                                                  const Page& page, _Slide& slide);

    std::vector<QRgb> m_ofPage; // in its hues
    std::vector<Family> m_families;
    colored::KeptLooks m_warnings;
};
