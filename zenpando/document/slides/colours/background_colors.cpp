#include "zenpando/document/slides/colours/background_colors.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/theme.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slidegrounds.h"

#include <algorithm>
#include <optional>

namespace
{
using Color = std::optional<QRgb>; // 0xRRGGBB

const QString substrateType = QStringLiteral("y");

QString textOf(Color color)
{
    return color ? QString::number(*color, 16) : QString();
}

Color fillColor(const Shape& shape)
{
    const FillFormat fill = shape.fillFormat();
    if (fill.type() != FillFormatType::Solid || fill.visible() != TriTrue)
        return {};
    const int seen = fill.foreRgb(); // blue stands first
    return qRgb(seen & 0xff, seen >> 8 & 0xff, seen >> 16 & 0xff) & RGB_MASK;
}

Color taggedColor(Tags& tags, const QString& key)
{
    const QString text = tags.value(key);
    return text.isEmpty() ? Color() : Color(QRgb(text.toInt()));
}

Color substrateColor(SlideBase& page)
{
    Shape* topmost = nullptr;
    const auto consider = [&](Shape* shape) {
        if (shape->tags().value(TagKey::unitType) == substrateType)
            topmost = shape;
    };
    for (Shape* shape : page.shapes().range()) { // from the back
        if (shape->type() != ShapeType::Group)
            consider(shape);
        for (Shape* member : shape->groupItems())
            consider(member);
    }
    if (!topmost)
        return {};
    const Color fill = fillColor(*topmost);
    return fill ? fill : taggedColor(topmost->tags(), TagKey::unitSubstrateColor);
}

Color ownFillColor(SlideBase& page)
{
    return fillColor(*page.background().item(1));
}

Color markerColor(SlideBase& page)
{
    Shape* marker = page.shapes().item(TagKey::templateMarker);
    return marker ? taggedColor(marker->tags(), TagKey::slideBackgroundSubstituteColor) : Color();
}

Color pageColor(SlideBase& page)
{
    const Color fill = ownFillColor(page);
    return fill ? fill : markerColor(page);
}

Color masterColor(_Master& master)
{
    if (const Color fill = ownFillColor(master))
        return fill;
    const Color tagged = taggedColor(master.tags(), TagKey::slideBackgroundSubstituteColor);
    return tagged ? tagged : markerColor(master);
}

bool followsMaster(const SlideBase& page)
{
    return page.followMasterBackground() == TriTrue;
}

Color colorOf(_Slide& slide)
{
    if (const Color plate = substrateColor(slide))
        return plate;
    _Master* master = slide.master();
    if (!master)
        return {};
    if (const Color plate = substrateColor(*master))
        return plate;
    if (const Color own = pageColor(slide))
        return own;
    return followsMaster(slide) ? masterColor(*master) : Color();
}

Color colorOfLayout(CustomLayout& layout)
{
    if (const Color own = pageColor(layout))
        return own;
    _Master* master = layout.master();
    return master && followsMaster(layout) ? masterColor(*master) : Color();
}

Color colorWithLayout(_Slide& slide)
{
    if (const Color plate = substrateColor(slide))
        return plate;
    CustomLayout* layout = slide.layout();
    _Master* master = slide.master();
    if (!layout || !master)
        return {};
    for (SlideBase* page : {static_cast<SlideBase*>(layout), static_cast<SlideBase*>(master)})
        if (const Color plate = substrateColor(*page))
            return plate;
    if (const Color own = ownFillColor(slide))
        return own;
    if (const Color tagged = taggedColor(slide.tags(), TagKey::slideBackgroundSubstituteColor))
        return tagged;
    if (!followsMaster(slide))
        return {};
    return colorOfLayout(*layout);
}

QColor colorOrBackground(Color color, SlideBase& page)
{
    if (color)
        return QColor(*color);
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    return QColor(theme.schemeColor(drawing::Color::Background1).toRgb(theme));
}

// A gradient may be dark as a whole.
bool hasDarkGround(_Master& master)
{
    const drawing::SchemeColorInterpreter theme = master.themeAgent().interpreter();
    const drawing::Fill ground = master.background().item(1)->fill();
    if (ground.kind() == drawing::FillType::Gradient && !ground.stops().isEmpty())
        return std::ranges::all_of(ground.stops(), [&](const drawing::GradientStop& stop) {
            return BEAUTIFYDOCUMENT::isDarkColor(QColor(stop.color.toRgb(theme)));
        });
    return BEAUTIFYDOCUMENT::isDarkColor(colorOrBackground(fillColor(*master.background().item(1)), master));
}
} // namespace

QString BEAUTIFYDOCUMENT::backgroundColorOfSlide(_Slide& slide)
{
    return textOf(colorOf(slide));
}

QString BEAUTIFYDOCUMENT::backgroundColorOfSlideWithLayout(_Slide& slide)
{
    return textOf(colorWithLayout(slide));
}

QString BEAUTIFYDOCUMENT::backgroundColorOfLayout(CustomLayout& layout)
{
    return textOf(colorOfLayout(layout));
}

QColor BEAUTIFYDOCUMENT::pageColorOf(_Slide& slide)
{
    return colorOrBackground(colorOf(slide), slide);
}

bool BEAUTIFYDOCUMENT::hasDarkGrounds(_Presentation& deck)
{
    const std::vector<_Slide*>& slides = deck.slides().all();
    const auto dark = std::ranges::count_if(slides, [](_Slide* slide) {
        if (!hasDarkGround(*slide->master()))
            return false;
        const std::optional<QColor> seen =
            SlideGrounds(*slide, SlideGrounds::PageAlone).behind({QPointF(), slide->size()});
        return seen && isDarkColor(*seen);
    });
    return 2 * size_t(dark) > slides.size();
}
