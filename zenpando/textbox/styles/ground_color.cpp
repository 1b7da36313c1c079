#include "zenpando/textbox/styles/ground_color.h"

#include "host/document/presentation.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/textbox/styles/style_shapes.h"

#include <algorithm>
#include <optional>

namespace
{

// No value: one sees through it.
std::optional<QColor> colorOf(const drawing::Fill& fill, const drawing::SchemeColorInterpreter& theme)
{
    if (!fill || fill.transparency() > 0.5)
        return std::nullopt;
    const auto seen = [&theme](const drawing::Color& color) { return QColor(color.toRgb(theme)); };
    if (fill.kind() == drawing::FillType::Solid)
        return seen(fill.color());
    if (fill.kind() == drawing::FillType::Gradient && !fill.stops().isEmpty())
        return seen(fill.stops()[fill.stops().size() / 2].color);
    return QColor();
}

} // namespace

QColor groundColorBehind(Shape& box, const QRectF& words)
{
    const drawing::SchemeColorInterpreter& theme = box.page().themeAgent().interpreter();
    const ShapeList own = accessoriesOf(box);
    bool isBelow = false;
    for (SlideBase* page = &box.page(); page; page = page->parentPage()) {
        const std::vector<Shape*> shapes = page->shapes().range().shapes();
        for (auto shape = shapes.rbegin(); shape != shapes.rend(); ++shape) {
            if (*shape == &box) {
                isBelow = true;
                continue;
            }
            if (!isBelow || (*shape)->placeholderType() > 0 || !(*shape)->frame().contains(words.center()) ||
                std::find(own.begin(), own.end(), *shape) != own.end())
                continue;
            if ((*shape)->drawing().isPicture())
                return {};
            if (const std::optional<QColor> color = colorOf((*shape)->fill(), theme))
                return *color;
        }
        isBelow = true; // layouts and masters lie below all that the slide has
    }
    const Shape* ground = Shape::backgroundOf(box.page());
    return ground ? colorOf(ground->fill(), theme).value_or(QColor()) : QColor();
}
