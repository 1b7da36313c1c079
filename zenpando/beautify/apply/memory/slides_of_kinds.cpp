/*
 * Sorts slides into kinds and then decides by kind which of them get their own look back. Two
 * slides are of one kind if their type tags are equal and their former pages match when painted
 * without texts and own shapes. The constructor builds these groups, and together narrows or
 * widens the wanted slides group by group.
 */
#include "zenpando/beautify/apply/memory/slides_of_kinds.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/pictures.h"

#include "host/document/slide.h"
#include "host/drawing/slidepainter.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int visible = 12; // of 255

bool isBare(const QImage& page)
{
    QImage plain(page.size(), page.format());
    // A page counts as bare if it matches a plain one in the colour of its top left pixel.
    plain.fill(page.pixelColor(0, 0));
    return picturesMatch(page, plain, visible);
}

} // namespace

SlidesOfKinds::SlidesOfKinds(const std::vector<SlideBeforeAndNow>& slides)
{
    for (const SlideBeforeAndNow& slide : slides) {
        const QString type = slide.now->tags().value(TagKey::slideType);
        const QImage page =
            drawing::paintSlide(*slide.former, page_shares::smallPage, {.paintsText = false, .paintsOwnShapes = false});
        auto kind = std::ranges::find_if(
            m_kinds, [&](const Kind& one) { return one.type == type && picturesMatch(one.page, page, visible); });
        // The iterator is taken from insert because the vector may have moved its elements.
        if (kind == m_kinds.end())
            kind = m_kinds.insert(kind, {type, page, {}});
        kind->slides.push_back(slide);
    }
}

std::vector<_Slide*> SlidesOfKinds::together(const std::vector<_Slide*>& returning,
                                             const Question& missesArtAlone) const
{
    std::vector<_Slide*> all;
    for (const Kind& kind : m_kinds) {
        std::vector<SlideBeforeAndNow> own;
        std::ranges::copy_if(kind.slides, std::back_inserter(own), [&](const SlideBeforeAndNow& slide) {
            return std::ranges::find(returning, slide.now) != returning.end();
        });
        // Of five slides, two are fewer than half (4 < 5) and go without the art; three are not (6
        // > 5). A bare page has no art to miss.
        if (2 * own.size() < kind.slides.size() && !isBare(kind.page))
            std::erase_if(own, missesArtAlone);
        const bool areSections = kind.type == QLatin1String("sectionTitle");
        for (const SlideBeforeAndNow& slide : areSections && !own.empty() ? kind.slides : own)
            all.push_back(slide.now);
    }
    return all;
}
