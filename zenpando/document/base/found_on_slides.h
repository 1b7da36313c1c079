// What was found on slides, for as long as they stay as they are: each change of a look asks many times for what the
// others of its deck show.
#pragma once

#include "host/document/presentation.h"
#include "host/document/slide.h"

#include <QCache>

#include <array>
#include <memory>

namespace BEAUTIFYDOCUMENT
{

template<class Found>
class FoundOnSlides
{
public:
    explicit FoundOnSlides(int mostSlides)
        : m_known(mostSlides)
    {
    }

    // Looks where the slide, a page behind it or the number is another one than before.
    template<class Look>
    std::shared_ptr<const Found> on(_Slide& slide, const Look& look, int number = 0)
    {
        const std::array state{slide.presentation().models().revision(*slide.part()), slide.lookRevision(),
                               quint64(number)};
        if (const Known* known = m_known.object(&slide);
            known && !known->presentation.expired() && known->state == state)
            return known->found;
        const auto found = std::make_shared<const Found>(look(slide));
        m_known.insert(&slide, new Known{slide.presentation().transactionTool().life(), state, found});
        return found;
    }

private:
    struct Known {
        std::weak_ptr<const void> presentation; // as long as it lives, no other slide has the address
        std::array<quint64, 3> state;
        std::shared_ptr<const Found> found;
    };
    QCache<const _Slide*, Known> m_known;
};

} // namespace BEAUTIFYDOCUMENT
