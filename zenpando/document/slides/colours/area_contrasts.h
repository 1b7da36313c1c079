// Bands, boxes and lines that touch each other, or the page's ground: two colours that were told apart may get one name
// of the theme.
#pragma once

#include "host/base/result.h"

#include <QHash>

class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// Made before the colours of a page get other names.
class AreaContrasts
{
public:
    explicit AreaContrasts(SlideBase& page);

    // What can't be told from its ground any more takes a darker shade of its colour, or a lighter one where it was
    // lighter. Stands inside the caller's step.
    HRESULT keep() const;

private:
    struct Area {
        float contrast; // to most of what lies behind it
        bool isLighter;
    };
    SlideBase& m_page;
    QHash<int, Area> m_fills, m_lines; // by the shapes' ids
};

} // namespace BEAUTIFYDOCUMENT
