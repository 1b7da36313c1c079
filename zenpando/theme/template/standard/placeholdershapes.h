// Makes placeholders of a layout out of the text boxes of the first slide of a kind, puts the slides on that layout,
// and makes their own boxes its placeholders. Shapes are known by their unit tags. All inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/document/placeholder.h"

#include <memory>
#include <vector>

class CustomLayout;
class _Slide;

namespace theme_template
{

class IPlaceholderShapes
{
public:
    virtual ~IPlaceholderShapes() = default;

    // Only the slides with these indexes (from 0, ascending) change. The first failure ends it.
    virtual HRESULT apply(const std::vector<_Slide*>& slides, const std::vector<int>& slideIndexes,
                          CustomLayout& layout) const = 0;
};

std::unique_ptr<IPlaceholderShapes> createPlaceholderShapes(const QString& pageKind); // null for unknown kinds

// The layout's first placeholder of the kind becomes a subtitle in the master's place for text.
HRESULT prepareSubtitlePlaceholder(CustomLayout& layout, PlaceholderKind kind);

struct LayoutAppendPlaceholder {
    static HRESULT append(CustomLayout& layout, PlaceholderKind kind); // prepared as a subtitle
};

} // namespace theme_template
