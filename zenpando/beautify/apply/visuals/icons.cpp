/*
 * Replaces the icons of diagrams and layouts by pictures from files, and swaps the picture within
 * an existing shape. Records are matched to units by id, by position in a list or by the number
 * that a visual is bound to, and these ways meet in replaceIconShape. That one builds the new
 * shape, copies tags and look from the old one and removes the old one last. A unit's former shape
 * must not be used after that.
 */
#include "zenpando/beautify/apply/visuals/icons.h"

#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/visuals/diagram_edit.h"
#include "zenpando/beautify/apply/visuals/icon_outline.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using drawing::PictureAtom;
using drawing::PictureAtomPtr;

namespace
{

using Unit = KPandoBeautifyUnit;

const QString noTagsShapeFlag = QStringLiteral("OVO_VQ_NO_TAGS_SHAPE_FLAG"); // came from no template

// Null both when the file gives no picture and when the picture has no image to show, so callers
// need one check.
PictureAtomPtr readablePicture(const QString& path)
{
    const PictureAtomPtr picture = PictureAtom::fromFile(path);
    return picture && !picture->image().isNull() ? picture : nullptr;
}

// As long as the old icon's longer side. Icons that are nearly square become so.
QRectF iconFrame(const QRectF& old, const QSize& proportions)
{
    // A size that is missing or has a zero side leaves the old frame as it is, and keeps the
    // division below from a zero height.
    if (proportions.isEmpty())
        return old;
    const double ratio = double(proportions.width()) / proportions.height();
    const double side = std::max(old.width(), old.height());
    // For an old icon of 40 by 30 the side is 40: proportions of 200 by 100 give 40 by 20, 50 by
    // 100 give 20 by 40, and 95 by 100, within a tenth of square, give 40 by 40.
    QRectF frame(0, 0, ratio < 0.9 ? side * ratio : side, ratio > 1.1 ? side / ratio : side);
    frame.moveCenter(old.center());
    return frame;
}

// A drawn icon is coloured by its fill, which would lie behind a picture as a box. So its successor is drawn, too.
Shape* addIcon(Shapes& shapes, const PictureAtomPtr& picture, const QRectF& frame, bool isDrawn)
{
    const std::optional<drawing::Geometry2D> outline = isDrawn ? outlineOfDrawing(*picture) : std::nullopt;
    // A drawn icon whose successor yields no outline, such as a bitmap, is still replaced, but by
    // a picture.
    if (!outline)
        return shapes.addPicture(picture, frame);
    Shape* shape = shapes.addShape(QStringLiteral("rect"), float(frame.left()), float(frame.top()),
                                   float(frame.width()), float(frame.height()));
    return shape && succeeded(shape->drawing().setGeometry(*outline)) ? shape : nullptr;
}

HRESULT takeLook(Shape& icon, const Shape& sample)
{
    HRESULT code = sample.pickUp();
    if (succeeded(code))
        code = icon.applyPickedUp();
    // Decided by the new shape, not by what was asked for: a picture that follows a drawn icon has
    // just taken over its fill and line, which would show as a box. Both are cleared again below.
    const bool wouldBeBoxed = icon.drawing().isPicture() && !sample.drawing().isPicture();
    if (failed(code) || !wouldBeBoxed)
        return code;
    drawing::Outline none;
    none.setFill(drawing::Fill());
    code = icon.setFill({});
    return failed(code) ? code : icon.setLine(none);
}

HRESULT takeTags(Shape& icon, Shape& old, const NumIconInfo& info)
{
    KPandoBeautifyTags tags(icon.tags());
    // Copied first, so that the id and style set afterwards replace those of the old icon.
    HRESULT code = copyTags(old.tags(), tags);
    if (succeeded(code))
        code = tags.setValue(TagKey::iconFileId, info.iconId);
    return failed(code) ? code : tags.setValue(TagKey::iconStyle, info.iconType);
}

// Null when it fails. The new icon stands in front of the old one, or of its outermost group.
Shape* replaceIconShape(Shape& old, const PictureAtomPtr& picture, const NumIconInfo& info)
{
    // A group gives its look through its item 1, while frame, rotation and tags still come from
    // the group itself.
    const Shape* sample = old.type() == ShapeType::Group ? old.groupItems().item(1) : &old;
    if (!sample)
        return nullptr;
    const bool isDrawn = !sample->drawing().isPicture() && !sample->fill().hasBlip();
    // The new shape is added to the page itself, so its place is counted among the top-level
    // shapes and not within the old icon's group.
    const int position = BEAUTIFYDOCUMENT::getTopLevelShape(&old.drawing())->indexAmongSiblings() + 1;
    Shape* icon = addIcon(old.page().shapes(), picture, iconFrame(old.frame(), info.iconSize), isDrawn);
    // The first step that fails skips the rest. Removal has to stay at the end, because tags and
    // look are read from the old shape, and the sample may be that very shape or an item in it.
    if (!icon || failed(icon->setLockAspect(false)) || failed(icon->setRotation(old.rotation())) ||
        failed(icon->setZOrderPosition(position)) || failed(takeTags(*icon, old, info)) ||
        failed(takeLook(*icon, *sample)) || failed(old.remove()))
        return nullptr;
    return icon;
}

QSize parseSize(const QString& text)
{
    // "24*32" becomes 24 by 32. A missing or unreadable side becomes 0, which iconFrame takes as
    // no proportions.
    const QStringList sides = text.split(QLatin1Char('*'));
    return {sides.value(0).toInt(), sides.value(1).toInt()};
}

// Neighbours take turns through the list.
HRESULT applyIconFromList(Unit& unit, const QVariantList& icons)
{
    if (icons.isEmpty() || !unit.shape())
        return E_FAIL;
    // With three icons, leaves 0 to 4 take entries 0, 1, 2, 0 and 1. Unreadable or negative leaves
    // count as 0, since a negative remainder would be no valid index.
    const QVariantMap entry = icons[std::max(unit.layerLevelLeaf().toInt(), 0) % icons.size()].toMap();
    const auto text = [&](const char* key) { return entry.value(QLatin1String(key)).toString(); };
    const NumIconInfo info{text("icon_id"), text("icon_path"), text("icon_type"), parseSize(text("icon_size"))};
    // The path is checked before the file is opened, so one outside the template cache isn't read
    // at all.
    const PictureAtomPtr picture = isInTemplateCache(info.path) ? readablePicture(info.path) : nullptr;
    if (!picture || info.iconId.isEmpty())
        return E_FAIL;
    return unit.shape()->presentation().transactionTool().change([&] {
        Shape* icon = replaceIconShape(*unit.shape(), picture, info);
        return icon ? icon->tags().add(noTagsShapeFlag, QStringLiteral("1")) : E_FAIL;
    });
}

// The first number of the item that is to get an icon: takes it off the list.
HRESULT replaceIconOfNumber(const KBeautifySlide& slide, Unit& item, QMap<QString, NumIconInfo>& byNumber)
{
    // Ends at the first unit whose number has a record, so an item uses up one record at most.
    for (Unit* unit : item.childUnits(true)) {
        const QString numberId = unit->tagValue(TagKey::numVisualBindId);
        if (numberId.isEmpty() || !byNumber.contains(numberId))
            continue;
        // Figures are icons themselves, and all of a row show the same one.
        Unit* beside = unit->isUnitTypeX() ? nullptr : iconOfVisual(slide, *unit);
        // Taking the record out of the map keeps a later item with the same number from using it
        // again. Without an icon beside the visual the whole item is handed over, and
        // applyIconRecord looks for icons in it.
        return applyIconRecord(beside ? *beside : item, byNumber.take(numberId));
    }
    return S_FALSE;
}

HRESULT replaceIconOfUnit(const KBeautifySlide& slide, const QString& fullUnitId, const NumIconInfo& icon)
{
    // A full id has three parts joined by asterisks, of which the last two find the unit on this
    // slide. Another form, or a unit that isn't there, gives S_FALSE and not an error.
    const QStringList parts = fullUnitId.split(QLatin1Char('*'));
    Unit* unit = parts.size() == 3 ? slide.findUnit(parts[1], parts[2]) : nullptr;
    return unit ? applyIconRecord(*unit, icon) : S_FALSE;
}

} // namespace

HRESULT applyUnitIcons(const std::vector<Unit*>& units, const FeatureResult::ReplaceContentSet& table)
{
    // The ids are tried from the unit's own to its parent's, and the first hit stays, so an entry
    // for the unit itself goes before one for its container.
    for (Unit* unit : units) {
        // A service knows the unit by the id that its tag tells, not by that of the slide which it has come to.
        auto entry = table.byUid.end();
        for (const QString& id :
             {unit->fullUnitId(true), unit->fullUnitId(), unit->parentFullUnitId(true), unit->parentFullUnitId()})
            if (entry == table.byUid.end() && !id.isEmpty())
                entry = table.byUid.find(id);
        // Children come before their unit, because replacing the unit's shape removes the old one
        // with whatever is grouped in it.
        HRESULT code = applyUnitIcons(unit->children(), table);
        // An entry found through any of the ids still has to be meant for this type of unit;
        // otherwise the unit is passed over without an error.
        if (unit->isUnitTypeX() && entry != table.byUid.end() && entry->unitType == unit->unitTypeLetter())
            code = applyIconFromList(*unit, entry->content.toList());
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT applyIconRecord(Unit& unit, const NumIconInfo& icon)
{
    const PictureAtomPtr picture = readablePicture(icon.path);
    if (!picture || icon.iconId.isEmpty() || !unit.page())
        return E_FAIL;
    std::vector<Unit*> icons = unit.isTypeHOrGraphic() ? unit.childUnits(true) : std::vector{&unit};
    // The shapes are dereferenced without a check further down, so units without one have to go
    // here.
    std::erase_if(icons,
                  [](const Unit* one) { return !one->isUnitTypeX() || !one->shape() || one->shape()->isFree(); });
    if (icons.empty())
        return S_FALSE;
    return unit.page()->presentation().transactionTool().change([&] {
        const auto replace = [&](const Unit* one) { return replaceIconShape(*one->shape(), picture, icon) != nullptr; };
        // Stops at the first icon that can't be replaced and makes the whole change fail.
        return std::ranges::all_of(icons, replace) ? S_OK : E_FAIL;
    });
}

HRESULT KBeautifyOperations::replaceNumIcons(_Slide& slide, const QString& diagramKey,
                                             const QMap<QString, NumIconInfo>& icons)
{
    return editDiagram(slide, diagramKey, [&](const KBeautifySlide& units, Unit& diagram) {
        QVector<HRESULT> codes;
        QMap<QString, NumIconInfo> byNumber;
        // Keys mean two things: the full id of a unit for item icons, and the number of a visual
        // for the others, which are gathered first and then dealt out to the diagram's children.
        for (auto icon = icons.begin(); icon != icons.end(); ++icon) {
            if (icon->isItemIcon)
                codes += replaceIconOfUnit(units, icon.key(), *icon);
            else
                byNumber.insert(icon.key(), *icon);
        }
        for (Unit* item : diagram.children())
            codes += replaceIconOfNumber(units, *item, byNumber);
        // Success needs at least one replaced icon and no failure. S_FALSE beside S_OK is fine,
        // but S_FALSE throughout means that nothing matched, and that is reported as E_FAIL.
        return codes.contains(S_OK) && std::ranges::none_of(codes, failed) ? S_OK : E_FAIL;
    });
}

HRESULT KBeautifyOperations::replaceShapePicture(Shape& shape, const QString& path)
{
    const PictureAtomPtr picture = readablePicture(path);
    drawing::AbstractShape& drawn = shape.drawing();
    if (!picture || !drawn.geometry())
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        if (const HRESULT code = drawn.setPicID(picture); failed(code))
            return code;
        // Fetched after the new picture is set, so that this write doesn't bring back the old one.
        // The crop and stretch rectangles were made for the former picture and are reset to show
        // the whole new one.
        drawing::Fill whole = drawn.picture();
        whole.setSourceRectangle({});
        whole.setStretchRectangle({});
        whole.setStretched(true);
        return drawn.setPicture(whole);
    });
}
