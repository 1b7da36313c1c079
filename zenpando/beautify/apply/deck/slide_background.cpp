// The backgrounds of a design are layouts of its master. A slide takes the shapes, the fill and the fonts of one.
#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/tags.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/kept_faces.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/document/units/unit_tags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct BackgroundLayout {
    CustomLayout* layout = nullptr;
    QString darkOrLight;
};

// One of its first shapes names the kind.
BackgroundLayout matchBackgroundLayout(CustomLayout* layout, const QString& kind)
{
    constexpr int lastMarker = 5;
    // Shapes count from 1, and the first of the five with the tag decides: when it names another
    // kind, the layout is out, whatever the later ones say.
    for (int number = 1; layout && number <= std::min(lastMarker, layout->shapes().count()); ++number) {
        const Tags& tags = layout->shapes().item(number)->tags();
        if (const QString own = tags.value(TagKey::slideBackgroundType); !own.isEmpty())
            return own == kind ? BackgroundLayout{layout, tags.value(TagKey::slideDarkOrLight)} : BackgroundLayout();
    }
    return {};
}

// From where designs keep it to the end, and then back to the start.
BackgroundLayout findBackgroundLayout(const _Master& master, const QString& kind)
{
    constexpr int firstBackground = 12;
    static const QStringList kinds{"general", "frame", "leftRight", "topBottom", "bottomTop", "navigation", "belt"};
    // "belt" is the seventh kind and starts at 12 + 6 = 18; an unknown kind starts at 1. The
    // second loop goes down from the one before the start, so no layout is looked at twice.
    const int start = kinds.contains(kind) ? firstBackground + kinds.indexOf(kind) : 1;
    BackgroundLayout found;
    for (int number = start; !found.layout && number <= master.layoutCount(); ++number)
        found = matchBackgroundLayout(master.layout(number), kind);
    for (int number = start - 1; !found.layout && number >= 1; --number)
        found = matchBackgroundLayout(master.layout(number), kind);
    return found;
}

HRESULT removeOldBackground(_Slide& slide)
{
    std::vector<Shape*> shapes = slide.shapes().range().shapes();
    // Erasing from the list keeps a shape on the slide: what is left are the shapes with the
    // background's tag and the units of type "i" with subtype "h", and these are removed.
    std::erase_if(shapes, [](Shape* shape) {
        return shape->tags().value(TagKey::slideBackgroundType).isEmpty() &&
               !KBeautifyShapeUnit(shape).isUnitTypeIWithSubTypeH();
    });
    return ShapeRange(shapes).remove();
}

// Placeholders stay where they stood before the slide came to a layout that has none.
HRESULT assignBlankLayout(_Slide& slide, const QMap<int, QRectF>& frames)
{
    const CustomLayout* layout = slide.layout();
    // Slides on other layouts are left alone. For a blank one the layout of the same name is
    // looked up in the slide's own master and assigned when it is not the present one. The frames
    // are put back even when the layout stays.
    if (!layout || (layout->name() != QStringLiteral("空白") && layout->code() != LayoutBlank))
        return S_OK;
    CustomLayout* blank = slide.master()->layoutByName(layout->name());
    const HRESULT code = blank && blank != layout ? slide.setLayoutOnly(*blank) : S_OK;
    return failed(code) ? code : restoreFrames(&slide, frames);
}

HRESULT copyBackgroundShapes(CustomLayout& layout, _Slide& slide)
{
    // The layout's placeholders stay behind; the slide gets the other shapes alone.
    std::vector<Shape*> shapes = layout.shapes().range().shapes();
    std::erase_if(shapes, [](const Shape* shape) { return shape->isPlaceholder(); });
    ShapeRange copies;
    HRESULT code = ShapeRange(shapes).copyTo(slide, ShapeRange::TargetLook, &copies);
    // The copies count from 1, the stack from 0. Going upwards puts them at the bottom in their
    // own order, beneath what the slide already had.
    for (int position = 0; succeeded(code) && position < copies.count(); ++position) {
        Shape& copy = *copies.item(position + 1);
        code = copy.setZOrderPosition(position);
        // With these two tags removeOldBackground finds the copies when the slide gets its next
        // background.
        if (succeeded(code))
            code = copy.tags().add(TagKey::unitType, QStringLiteral("i"));
        if (succeeded(code))
            code = copy.tags().add(TagKey::unitSubType, QStringLiteral("h"));
    }
    return code;
}

HRESULT copyBackgroundFill(CustomLayout& layout, _Slide& slide)
{
    // A slide that follows its master shows the master's background, so that has to end before a
    // fill of its own can show.
    const HRESULT code = slide.setFollowMasterBackground(false);
    return failed(code) ? code : slide.background().item(1)->setFill(layout.background().item(1)->fill());
}

bool isTitle(const Shape& shape)
{
    return shape.isTitle();
}

bool isBody(const Shape& shape)
{
    return shape.type() == ShapeType::TextBox ||
           (shape.isPlaceholder() &&
            placeholder::areAlike(PlaceholderKind(shape.placeholderKind()), PlaceholderKind::Body));
}

QString findMasterFontName(const _Master& master, bool (*isWanted)(const Shape&))
{
    // The first hit in the order of the layouts wins; shapes whose font has no name are passed
    // over.
    for (CustomLayout* layout : master.layouts())
        for (Shape* shape : layout->shapes().range())
            if (const auto font = isWanted(*shape) ? getShapeTextFont(shape) : std::nullopt;
                font && !font->name().isEmpty())
                return font->name();
    return {};
}

// Also one that has left its placeholder.
bool isTitleOfSlide(Shape& shape)
{
    return shape.isTitle() || readUnitTypeAndTextSubtype(&shape, recognitionStore().get(), true).type == "a";
}

// A text that shows the face already goes on following its theme.
HRESULT applyThemeFontsToSlide(_Slide& slide, const _Master& master)
{
    const QString title = findMasterFontName(master, isTitle);
    const QString body = findMasterFontName(master, isBody);
    // Both faces are needed. Without one of them the texts stay as they are, and that is no
    // failure.
    if (title.isEmpty() || body.isEmpty())
        return S_OK;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QString& wanted = isTitleOfSlide(shape->api()) ? title : body;
        if (const HRESULT code = shape->hasText() ? setLatinFace(getShapeTextRange(&shape->api()), wanted) : S_OK;
            failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT KBeautifyOperations::applySlideBackground(_Presentation& source, _Presentation&, _Slide& slide,
                                                  const QString& kind, const QMap<int, QRectF>& frames, int design)
{
    const Design* lender = source.designs().item(design);
    const BackgroundLayout found =
        lender && !kind.isEmpty() ? findBackgroundLayout(lender->master(), kind) : BackgroundLayout();
    // Checked before the first edit: without a fitting layout, or for a free slide, nothing has
    // been changed yet.
    if (!found.layout || slide.isFree())
        return E_FAIL;

    // The old background goes before the copies come, since these get the same tags and would be
    // removed with it.
    HRESULT code = removeOldBackground(slide);
    if (succeeded(code))
        code = assignBlankLayout(slide, frames);
    // Done before the background's shapes arrive, so that texts among them keep their own faces.
    if (succeeded(code))
        code = applyThemeFontsToSlide(slide, lender->master());
    if (succeeded(code))
        code = copyBackgroundShapes(*found.layout, slide);
    if (succeeded(code))
        code = slide.tags().add(TagKey::slideDarkOrLight, found.darkOrLight);
    if (succeeded(code))
        code = slide.tags().add(TagKey::slideBackgroundType, kind);
    if (succeeded(code))
        code = copyBackgroundFill(*found.layout, slide);
    // Other codes of success become S_OK.
    return failed(code) ? code : S_OK;
}
