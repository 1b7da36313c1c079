#include "zenpando/beautify/newslide/decklook.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/text/textframe.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double gap = 12;  // points, between the title and what is below it
constexpr double edge = 40; // below that

bool isTitleUnit(Shape* shape)
{
    return shape->tags().value(TagKey::unitType) == QLatin1String("a");
}

bool hasArt(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    return std::any_of(shapes.begin(), shapes.end(),
                       [](Shape* shape) { return shape->tags().value(TagKey::unitType) == QLatin1String("i"); });
}

CustomLayout* titleLayout(_Presentation& presentation, int position)
{
    const _Slide* neighbour = presentation.slides().item(std::max(position, 1));
    const _Master* master = neighbour ? neighbour->master() : nullptr;
    return master ? master->layoutByCode(LayoutTitleOnly) : nullptr;
}

QRectF around(const ShapeRange& shapes)
{
    QRectF area;
    for (const Shape* shape : shapes)
        area |= shape->frame();
    return area;
}

// The deck's title gets the prompt of the other, so that it can be seen, and is known as one.
HRESULT copyPrompt(Shape& source, _Slide& slide)
{
    for (Shape* shape : slide.shapes().range()) {
        const auto type = static_cast<PlaceholderType>(shape->placeholderType());
        if (type != PlaceholderType::Title && type != PlaceholderType::CenterTitle)
            continue;
        const HRESULT code = shape->textFrame().textRange().setText(source.textFrame().textRange().text());
        return failed(code) ? code : KBeautifyShapeUnit(shape).copyTagsFrom(&source, true);
    }
    return S_OK;
}

// Where the deck's titles reach further down, the rest moves or shrinks.
HRESULT makeRoomForTitle(_Slide& slide, const ShapeRange& body, double slideHeight)
{
    double top = 0;
    for (const Shape* shape : slide.shapes().range())
        if (shape->isPlaceholder() && shape->frame().bottom() < slideHeight / 2)
            top = std::max(top, shape->frame().bottom() + gap);
    const QRectF area = around(body);
    if (area.top() >= top || area.isEmpty())
        return S_OK;
    const double scale = std::min(1.0, (slideHeight - edge - top) / area.height());
    for (Shape* shape : body) {
        QRectF frame = shape->frame();
        frame.moveTop(top + (frame.top() - area.top()) * scale);
        frame.setHeight(frame.height() * scale);
        if (const HRESULT code = shape->setFrame(frame); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT insertSlideInDeckLook(_Presentation& presentation, int position, const NewSlidesChoice& choice,
                              SlideRange* inserted)
{
    CustomLayout* layout = titleLayout(presentation, position);
    const OpenFreePresentationFileHelper file(choice.path, choice.password);
    _Presentation* opened = file.GetPresentation();
    _Slide* source = opened ? opened->slides().item(1) : nullptr;
    if (!layout || !source || source->tags().value(TagKey::slideType) != QLatin1String("text") || hasArt(*source))
        return insertNewSlideFromFile(&presentation, position, choice, inserted);

    return inStep(presentation, Step::NewSlide, [&] {
        if (const HRESULT code = adaptSlideSize(opened, &presentation, choice.takesSize); failed(code))
            return code;
        SlideRange added = presentation.slides().add(position + 1, *layout);
        _Slide* slide = added.item(1);
        if (!slide)
            return E_FAIL;
        std::vector<Shape*> shapes;
        HRESULT code = S_OK;
        for (Shape* shape : source->shapes().range())
            if (!isTitleUnit(shape))
                shapes.push_back(shape);
            else if (code = copyPrompt(*shape, *slide); failed(code))
                return code;
        ShapeRange body;
        code = ShapeRange(shapes).copyTo(*slide, ShapeRange::TargetLook, &body);
        if (succeeded(code))
            code = makeRoomForTitle(*slide, body, presentation.pageSetup().height());
        if (succeeded(code))
            code = copySlideTags(slide, source, false);
        if (succeeded(code))
            code = added.select();
        if (succeeded(code) && inserted)
            *inserted = added;
        return code;
    });
}
