/*
 * Remembers, by shape id, the fixed-width face of placeholders with text, and sets it again if a
 * change of layout has taken it away. The constructor has to run before the change and keep after
 * it.
 */
#include "zenpando/beautify/apply/memory/words/fixed_width_texts.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/kept_faces.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

FixedWidthTexts::FixedWidthTexts(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && leaf->isPlaceholder())
            if (const QString face = leaf->api().textFrame().textRange().font().name(); isFixedWidthFace(face))
                m_faces.insert(leaf->id(), face);
}

HRESULT FixedWidthTexts::keep(_Slide& slide) const
{
    for (auto text = m_faces.begin(); text != m_faces.end(); ++text) {
        const Shape* shape = slide.shapes().findById(text.key());
        if (!shape || !shape->drawing().hasText())
            continue;
        // Another fixed-width face that the new layout brings is left as it is; only a
        // proportional one gives way to the former.
        Font font = shape->textFrame().textRange().font();
        if (const HRESULT code = isFixedWidthFace(font.name()) ? S_OK : font.setName(text.value()); failed(code))
            return code;
    }
    return S_OK;
}
