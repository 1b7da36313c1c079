/*
 * Answers questions about a shape from its tags and changes the tags of slides and their shapes.
 * The readers of type and index ask the recognition's current reading first and turn to the
 * shape's own tags when it has no unit for the shape. The two functions that write return the
 * first failing code at once and leave earlier changes standing, so they depend on the caller's
 * step to take those back.
 */
#include "zenpando/document/units/unit_tags.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/pictures/fill_area_rule.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QJsonDocument>
#include <QJsonObject>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Null if shape or recognition is missing or the reading has no unit with this id; callers take
// that as the sign to look at the tags.
const BeautifyUnitExtInfo* recognizedUnit(Shape* shape, const SlideRecContext* recognition)
{
    return shape && recognition ? recognition->currentUnit().unitWithShape(shape->id()) : nullptr;
}

// The middle of an axis has no flag: AlignLeftMiddle gives the left flag alone, and codes not
// listed give 0.
int alignmentOf(FillAlign align)
{
    switch (align) {
    case AlignLeftTop:
        return AlignPictureLeft | AlignPictureTop;
    case AlignLeftBottom:
        return AlignPictureLeft | AlignPictureBottom;
    case AlignLeftMiddle:
        return AlignPictureLeft;
    case AlignRightTop:
        return AlignPictureRight | AlignPictureTop;
    case AlignRightBottom:
        return AlignPictureRight | AlignPictureBottom;
    case AlignRightMiddle:
        return AlignPictureRight;
    case AlignCenterTop:
        return AlignPictureTop;
    case AlignCenterBottom:
        return AlignPictureBottom;
    default:
        return 0;
    }
}

} // namespace

QString unitTypeOf(Shape& shape)
{
    return shape.tags().value(TagKey::unitType);
}

UnitKind readUnitTypeAndTextSubtype(Shape* shape, const SlideRecContext* recognition, bool fallBackToTags)
{
    // The recognised unit answers for both fields together; an empty sub type from it is not
    // filled up from the shape's tags.
    if (const BeautifyUnitExtInfo* unit = recognizedUnit(shape, recognition))
        return {unit->tags.value(TagKey::unitType), unit->tags.value(TagKey::unitTextSubType)};
    if (!shape || !fallBackToTags)
        return {};
    return {shape->tags().value(TagKey::unitType), shape->tags().value(TagKey::unitTextSubType)};
}

QString readUnitIndex(Shape* shape, const SlideRecContext* recognition)
{
    if (const BeautifyUnitExtInfo* unit = recognizedUnit(shape, recognition))
        return unit->tags.value(TagKey::unitIndex);
    return shape ? shape->tags().value(TagKey::unitIndex) : QString();
}

ChipFill readChipFillAreaRule(int kind, const KBeautifyUnitBase& unit)
{
    // -999 and 2 show the picture, 1 fills the area, 3 asks the template's rule, and other numbers
    // leave the defaults of ChipFill.
    enum Kind : int { NoKind = -999, Covering = 1, Showing = 2, AsTemplate = 3 };
    if (kind == NoKind || kind == Showing)
        return {PictureFit::Show};
    if (kind == Covering)
        return {PictureFit::Fill};
    if (kind != AsTemplate)
        return {};
    // Text that is no JSON object, such as "[]", becomes an empty object here, so the rule is
    // parsed without members instead of failing.
    const QByteArray json = unit.tagValue(TagKey::fillAreaRule).toUtf8();
    const FillAreaRule rule = parseFillAreaRule(QJsonDocument::fromJson(json).object());
    return {PictureFit::ShowToo, alignmentOf(fillAlignCode(rule.fillAlign))};
}

bool isMediaCoverShape(Shape* shape)
{
    return isDrawingShapeKindZero(getDrawingShape(shape)) && !shape->tags().value(TagKey::mediaCoverFlag).isEmpty();
}

bool hasTableEmphasis(Shape* shape)
{
    // Compared with TriTrue, so that another state of hasTable doesn't pass for a table.
    return shape && shape->hasTable() == TriTrue && !shape->tags().value(TagKey::tableEmphasis).isEmpty();
}

HRESULT copySlideTags(_Slide* target, _Slide* source, bool clearFamilyFirst)
{
    if (!target || !source)
        return E_FAIL;
    // Must come before the clearing, which would otherwise empty the source too.
    if (target == source)
        return S_OK;
    KPandoBeautifyTags tags(target->tags());
    // Family tags that the source lacks would outlive the copy without this.
    if (clearFamilyFirst)
        if (const HRESULT code = clearTags(tags, TagsToClear::Family); failed(code))
            return code;
    return copyTags(source->tags(), tags);
}

HRESULT clearBackgroundUnitTags(_Slide* slide)
{
    if (!slide)
        return E_FAIL;
    for (Shape* shape : slide->shapes().range()) {
        Tags& tags = shape->tags();
        // Other sub types, such as "j", stay; the background type below goes whatever the sub type
        // is.
        if (tags.value(TagKey::unitSubType) == QLatin1String("h"))
            if (const HRESULT code = tags.remove(TagKey::unitSubType); failed(code))
                return code;
        if (const HRESULT code = tags.remove(TagKey::slideBackgroundType); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
