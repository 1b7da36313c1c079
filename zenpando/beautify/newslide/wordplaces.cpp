#include "zenpando/beautify/newslide/wordplaces.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/newslide/neighbourlook.h"
#include "zenpando/beautify/newslide/neighbourtitle.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr QRectF usualTitle(0.07, 0.06, 0.86, 0.14), usualText(0.07, 0.25, 0.86, 0.62); // of the page

QRectF onPage(const QRectF& part, const _Slide& slide)
{
    return mapRectBetweenFrames(part, {{}, slide.size()}, {0, 0, 1, 1});
}

Shape* addPlace(_Slide& slide, PlaceholderKind kind, const QString& name, const QRectF& part)
{
    const QRectF frame = onPage(part, slide);
    Shape* place =
        slide.shapes().addTextBox(float(frame.left()), float(frame.top()), float(frame.width()), float(frame.height()));
    if (!place || failed(place->setName(name)) || failed(place->textFrame().setAutoSize(FitNone)) ||
        failed(place->setFrame(frame)))
        return nullptr;
    return failed(place->ConvertToPlaceHolder(int(kind))) ? nullptr : place;
}

// The longest one beside its title.
Shape* mainTextOf(_Slide& slide)
{
    Shape* longest = nullptr;
    int most = 0;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const int length = leaf->hasText() && !leaf->api().isTitle() ? leaf->textBody()->length() : 0;
            length > most) {
            most = length;
            longest = &leaf->api();
        }
    return longest;
}

HRESULT takeFace(const Font& letters, Font& own)
{
    HRESULT code = letters.name().isEmpty() ? S_OK : own.setName(letters.name());
    if (succeeded(code) && !letters.eastAsianName().isEmpty())
        code = own.setEastAsianName(letters.eastAsianName());
    return failed(code) ? code : own.setColor(letters.color());
}

// Those of a neighbour, but no small print, and none that outdo the title.
HRESULT takeLettersOf(const Shape* text, const Shape& title, Shape& place)
{
    constexpr float smallest = 0.026f; // of the page's height
    constexpr float largest = 0.8f;    // of the title's
    Font own = place.textFrame().textRange().font();
    const Font letters = text ? text->textFrame().textRange().characters(0, 1).font() : own;
    const float wanted = std::max(letters.size(), smallest * float(place.page().size().height()));
    const HRESULT code = text ? takeFace(letters, own) : S_OK;
    return failed(code)
               ? code
               : own.setSize(std::floor(std::min(wanted, largest * title.textFrame().textRange().font().size())));
}

} // namespace

HRESULT addPlacesForWords(const Neighbours& neighbours, _Slide& slide)
{
    constexpr double gap = 12; // points
    Shape* title = addPlace(slide, PlaceholderKind::Title, QStringLiteral("Title"), usualTitle);
    Shape* text = title ? addPlace(slide, PlaceholderKind::Object, QStringLiteral("Content"), usualText) : nullptr;
    if (!text)
        return E_FAIL;
    HRESULT code = takeTitleOf(neighbours, *title);
    if (succeeded(code))
        code = takeLettersOf(neighbours.model ? mainTextOf(*neighbours.model) : nullptr, *title, *text);
    if (failed(code))
        return code;
    const QRectF head = title->frame();
    QRectF room = text->frame();
    room.setLeft(head.left());
    room.setRight(head.right());
    room.setTop(head.bottom() + gap);
    return room.isValid() ? text->setFrame(room) : E_FAIL;
}

HRESULT unfoldPlaces(_Slide& slide)
{
    for (Shape* place : slide.shapes().range())
        if (place->isPlaceholder() && !placeholder::isHeaderOrFooter(PlaceholderKind(place->placeholderKind())) &&
            place->frame().isEmpty())
            if (const HRESULT code = place->setFrame(onPage(place->isTitle() ? usualTitle : usualText, slide));
                failed(code))
                return code;
    return S_OK;
}
