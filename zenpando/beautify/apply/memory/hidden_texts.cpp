/*
 * Sends texts that were hidden before a change of look to the back again where the change has
 * uncovered them. The constructor notes the hidden words, and keep compares them with those hidden
 * afterwards.
 */
#include "zenpando/beautify/apply/memory/hidden_texts.h"

#include "zenpando/beautify/apply/memory/seencontent.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

HiddenTexts::HiddenTexts(_Slide& slide)
    : m_paragraphs(SeenContent(slide).hiddenWords())
{
}

void HiddenTexts::keep(_Slide& slide) const
{
    if (m_paragraphs.isEmpty())
        return;
    const QSet<QString> seen = m_paragraphs - SeenContent(slide).hiddenWords();
    for (Shape* shape : slide.shapes().range()) {
        const QString words = shape->drawing().hasText() ? shape->drawing().textBody()->text().simplified() : QString();
        if (!seen.contains(words))
            continue;
        // The hidden words are gathered anew after the reordering. Where the text can still be
        // seen at the back, the step reports failure instead of passing a useless move off as a
        // success.
        slide.presentation().transactionTool().change([&] {
            const HRESULT code = shape->zOrder(Shape::ToBack);
            return succeeded(code) && !SeenContent(slide).hiddenWords().contains(words) ? E_FAIL : code;
        });
    }
}
