// Diagrams and timelines in the colours of a list, and items of a timeline that stand out.
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/apply/visuals/diagram_edit.h"
#include "zenpando/beautify/apply/visuals/number_fills.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/shape.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

HRESULT recolor(Shape& shape, const QString& schemeId, const QStringList& colors)
{
    // S_FALSE is no failure here but leads to the second way, by the scheme colour ids read from
    // the drawing. The scheme is noted on the shape only after the colours went in.
    HRESULT code = recolorNumVisual(shape, colors);
    if (code == S_FALSE)
        code = applySchemeColorIds(shape.drawing(), colors, readSchemeColorIds(shape.drawing()));
    return failed(code) ? code : shape.tags().add(TagKey::diagramSchemeColorId, schemeId);
}

// Looks into groups as well, since roles may sit on nested shapes. If two shapes share a role, the
// one collected last wins, because insert() replaces the earlier entry.
QMap<QString, Shape*> shapesByRole(_Slide& slide)
{
    QMap<QString, Shape*> byRole;
    for (drawing::AbstractShape* drawn : collectSlideShapes(slide.shapes(), Collect::GroupsAndLeaves)) {
        const KPandoBeautifyUnit unit(getApiShape(drawn));
        if (const QString role = unit.tagValue(TagKey::timelineIdInGroup); !role.isEmpty() && !unit.isBodyPlaceholder())
            byRole.insert(role, unit.shape());
    }
    return byRole;
}

// A picture that fills the shape is the user's, and no part of its look.
HRESULT takeLook(Shape& shape, const Shape& sample)
{
    // Read before the look is applied, which would replace it, and put back afterwards if it holds
    // a picture.
    const drawing::Fill fill = shape.fill();
    HRESULT code = sample.pickUp();
    if (succeeded(code))
        code = shape.applyPickedUp();
    return succeeded(code) && fill.hasBlip() ? shape.setFill(fill) : code;
}

} // namespace

HRESULT KBeautifyOperations::applyDiagramSchemeColorId(_Presentation&, _Slide& slide, const QString& unitKey,
                                                       const QString& schemeId, const QStringList& colors)
{
    // The first shape that fails ends the loop, and editDiagram's step takes back the shapes
    // already coloured.
    return editDiagram(slide, unitKey, [&](const KBeautifySlide&, KPandoBeautifyUnit& diagram) {
        for (Shape* shape : diagram.shapes())
            if (const HRESULT code = recolor(*shape, schemeId, colors); failed(code))
                return code;
        return S_OK;
    });
}

HRESULT KBeautifyOperations::recolorTimelineSlide(_Slide& slide, const QString& schemeId, const QStringList& colors)
{
    // Tag and colours change in one step, so the slide can't name a scheme that its shapes didn't
    // get.
    return slide.presentation().transactionTool().change([&] {
        const HRESULT code = slide.tags().add(TagKey::timelineColor, schemeId);
        return failed(code) ? code : applySchemeColorTagsExcept(&slide, {}, colors);
    });
}

HRESULT KBeautifyOperations::applyTimelineEmphasis(_Presentation& presentation, _Slide& slide, const QStringList& items,
                                                   const QString& path, const QStringList& colors,
                                                   QVector<int>& changedShapes)
{
    const KEditTransactionScope file(path);
    // The sample is the first slide of the file. It gets the user's slide size and the new colours
    // before any look is picked up, so the looks arrive fitting. All this happens before the
    // user's step begins, so a failure here leaves his slide as it was.
    _Slide* sample = getSlideByIndex(file.presentation(), 1);
    if (!sample || failed(adaptSlideSize(&presentation, file.presentation(), true)) ||
        failed(recolorSlideByAccent(sample, colors)))
        return E_FAIL;
    // These shapes belong to the file's presentation, so it has to stay open until the last look
    // is taken.
    const QMap<QString, Shape*> samples = shapesByRole(*sample);

    KBeautifySlide units(&slide);
    units.collectSlideShapes();
    QVector<int> changed;
    const HRESULT result = presentation.transactionTool().change([&] {
        for (const QString& item : items) {
            for (Shape* shape : units.diagramItemShapes(item.toInt())) {
                // value() gives null for a role that the sample doesn't have; such a shape keeps
                // its look and isn't reported. If that goes for all of them, the result is still
                // S_OK.
                const Shape* look = samples.value(shape->tags().value(TagKey::timelineIdInGroup));
                if (!look)
                    continue;
                if (const HRESULT code = takeLook(*shape, *look); failed(code))
                    return code;
                changed.append(shape->id());
            }
        }
        return S_OK;
    });
    // The ids are gathered apart and handed over only now, because a failure takes the changes
    // back. What the caller's list held before stays in it.
    if (succeeded(result))
        changedShapes += changed;
    return result;
}
