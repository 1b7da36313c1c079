/*
 * Reads what is known of a shape or a slide from its tags, and for shapes from a recognition where
 * the tag is missing. It also keeps the switch for the treatment of titles, one value for the
 * whole process.
 */
#include "zenpando/theme/template/template_units.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/runtime/kfpccomb.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/slidereccontext.h"

namespace
{

bool& titleUnitSwitch()
{
    // The configuration is asked once, at the first use. A missing item, a missing entry or one
    // that is not of the yes-or-no type means off.
    static bool isOn = [] {
        constexpr int item = 48720;
        const auto data = KFpccomb::getInstance()->getData(item);
        const KFpccombEntry entry = data ? data->entries.value("unitTitle") : KFpccombEntry();
        return entry.type == KFpccombEntry::YesNo && entry.value.toBool();
    }();
    // Returned by reference, so that setTitleUnit can overwrite the value; its first call still
    // loads the configuration before it does.
    return isOn;
}

} // namespace

bool slide_theme::isTitleUnit()
{
    return titleUnitSwitch();
}

void slide_theme::setTitleUnit(bool on)
{
    titleUnitSwitch() = on;
}

bool readShapeUnitType(Shape* shape, QString& type, const SlideRecContext* store)
{
    // The tag wins. Its reader empties `type` when there is none, so nothing old is left if the
    // store does not know the shape either.
    return readShapeUnitTypeTag(shape, type) || readShapeUnitTypeFromStore(shape, type, store);
}

bool readShapeUnitTypeFromStore(Shape* shape, QString& type, const SlideRecContext* store)
{
    const BeautifyUnitExtInfo* unit = shape && store ? store->currentUnit().unitWithShape(shape->id()) : nullptr;
    if (unit)
        type = unit->tags.value(TagKey::unitType);
    return unit != nullptr;
}

bool readShapeUnitTypeTag(Shape* shape, QString& type)
{
    type = shape ? shape->tags().value(TagKey::unitType) : QString();
    return !type.isEmpty();
}

bool readSlideType(_Slide* slide, QString* type)
{
    const QString written = slide ? slide->tags().value(TagKey::slideType) : QString();
    if (type)
        *type = written;
    return !written.isEmpty();
}

HRESULT getSlideType(_Slide* slide, QString* type)
{
    if (!slide || !type)
        return E_INVALIDARG;
    readSlideType(slide, type);
    return S_OK;
}

HRESULT getPlaceholderType(Shape* shape, int* type)
{
    if (!shape || !type)
        return E_INVALIDARG;
    if (!shape->isPlaceholder())
        return E_FAIL;
    *type = shape->placeholderType();
    return S_OK;
}

QRectF shapeFrameRect(const Shape* shape)
{
    return shape ? shape->frame() : QRectF();
}
