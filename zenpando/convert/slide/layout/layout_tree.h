// The content tree of a slide that has nothing but placeholders, by what its layout means them for.
#pragma once

#include "zenpando/convert/slide/content_tree.h"
#include "zenpando/document/commontree/diagrams.h"

class _Slide;

namespace slide_convert
{

class KLayoutRecognizeRunner;

// Null when a part of the slide has no place in the tree.
RootPtr buildLayoutCommonData(const KLayoutRecognizeRunner& recognized, _Slide& slide, const ShapeGuids& guids);

beautify_common_data::PageType pageTypeFromLayout(const _Slide& slide);

} // namespace slide_convert
