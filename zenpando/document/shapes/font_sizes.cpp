/*
 * Gives texts that belong together one font size. unifyTitleAndBodyFontSizes splits the units by
 * the last letter of their type and hands the two lists to unifyAutoFitFontSize in turn, so
 * neither influences the other. That one first measures the texts through the host's own shrinking
 * and sets sizes only afterwards, since the smallest isn't known before the last text is measured.
 * The first failed call ends the work, and its code is returned.
 */
#include "zenpando/document/shapes/font_sizes.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_format.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr float smallestReadable = 10; // points

struct SizedText {
    Font font;
    bool shrinksByItself = false;
    bool isTooLarge = false; // for its shape
    float fittingSize = std::numeric_limits<float>::max();
};

bool hasOwnText(Shape& shape, const text::TextBody& body)
{
    // Both sides are simplified, so a text that differs from the prompt only in blanks or line
    // ends still counts as none.
    const QString text = body.text(0, body.length() - 1).simplified();
    return !text.isEmpty() && text != shapePresetText(&shape).simplified();
}

// The host knows which size fits: it finds it while the text shrinks by itself.
HRESULT measure(Shape& shape, SizedText& sized)
{
    const TextFrame frame = shape.textFrame();
    const int mode = frame.autoSize();
    const float size = sized.font.size();
    if (!hasOwnText(shape, *frame.body()))
        return S_OK;
    sized.shrinksByItself = mode == FitShrinkText;
    // fittingSize keeps its maximum here, so this text has no say in the smallest size.
    if (sized.shrinksByItself)
        return S_OK;
    if (const HRESULT code = setTextFitMode(&shape.drawing(), FitShrinkText); failed(code))
        return code;
    // The same Font is asked again after the switch and now tells the shrunk size: 24 points that
    // fit only at 18 give 18 and isTooLarge. Then the shape gets its former mode back.
    sized.fittingSize = sized.font.size();
    sized.isTooLarge = std::abs(sized.fittingSize - size) >= std::numeric_limits<float>::epsilon();
    return setTextFitMode(&shape.drawing(), TextFit(mode));
}

} // namespace

HRESULT unifyTitleAndBodyFontSizes(const DrawingShapes& units)
{
    for (const char* letter : {"f", "a"}) {
        DrawingShapes alike;
        std::copy_if(units.begin(), units.end(), std::back_inserter(alike), [&](drawing::AbstractShape* unit) {
            return unit && getApiShape(unit)->tags().value(TagKey::unitType).endsWith(QLatin1String(letter));
        });
        if (const HRESULT code = unifyAutoFitFontSize(alike); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT unifyAutoFitFontSize(const DrawingShapes& shapes)
{
    std::vector<SizedText> texts;
    float smallest = std::numeric_limits<float>::max();
    for (drawing::AbstractShape* shape : shapes) {
        const std::optional<Font> font = getShapeTextFont(getApiShape(shape));
        if (!font || font->size() <= 0) // has several sizes, and needs them
            continue;
        texts.push_back({*font});
        if (const HRESULT code = measure(*getApiShape(shape), texts.back()); failed(code))
            return code;
        smallest = std::min(smallest, texts.back().fittingSize);
    }
    // No text was measured, so there is no size to set.
    if (smallest == std::numeric_limits<float>::max())
        return S_OK;
    for (SizedText& text : texts) {
        // Fitting sizes of 24 and 14 make both texts 14. With 24 and 8 the 8 is below 10, so only
        // the text that had to shrink gets it and the other keeps its 24. Prompts aren't measured,
        // yet they take the size in the first case.
        const bool takesSize = smallest < smallestReadable ? text.isTooLarge : !text.shrinksByItself;
        if (const HRESULT code = takesSize ? text.font.setSize(smallest) : S_OK; failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
