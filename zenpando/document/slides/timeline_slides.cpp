/*
 * Reads and writes what a slide's tags say of its timeline, and passes changes of its look on to
 * the beautify operations. The readers work on the current slide or on a given one, and answer
 * from tags and from the key of the diagram's unit. A change of style goes to the shapes first and
 * is written to the tags after that, where currentSlideTimelineInfo() finds it again.
 */
#include "zenpando/document/slides/timeline_slides.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_diagrams.h"
#include "zenpando/document/units/unit_key.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

namespace BEAUTIFYDOCUMENT
{

bool hasTimelineType(_Slide* slide)
{
    slide = slide ? slide : getCurrentSlide();
    return slide && !slide->tags().value(TagKey::timelineType).isEmpty();
}

QString timelineKey(_Slide& slide)
{
    // The first leaf with a timeline id decides, and the rest are not looked at. Without such a
    // leaf the slide's own diagram key is the answer.
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (!getApiShape(shape)->tags().value(TagKey::timelineIdInGroup).isEmpty())
            return unitKey(shape);
    return slideDiagramUnitKey(&slide, QStringLiteral("diagram"));
}

HRESULT currentSlideTimelineInfo(QVariantMap* out)
{
    _Slide* slide = getCurrentSlide();
    if (!slide || !out)
        return E_FAIL;
    const Tags& tags = slide->tags();
    const QString emphasis = tags.value(TagKey::timelineEmphasis);
    QString style = tags.value(TagKey::timelineEmphasisStyle);
    // Emphasised items without a written style are reported as style "1". That is the usual case
    // after changeTimelineStyle() on a slide without a style tag, since it writes items and colour
    // but no style.
    if (!emphasis.isEmpty() && style.isEmpty())
        style = QStringLiteral("1");
    const QString key = timelineKey(*slide);
    out->insert(QStringLiteral("count"), tags.value(TagKey::slideItemCount));
    out->insert(QStringLiteral("emphasis"), emphasis);
    out->insert(QStringLiteral("emphasisId"), style);
    out->insert(QStringLiteral("color"), tags.value(TagKey::timelineColor));
    // The key's parts are divided by stars: "a*b*c" gives "a" here and "b" below. An empty key
    // gives two empty texts.
    out->insert(QStringLiteral("category"), key.section(QLatin1Char('*'), 0, 0));
    out->insert(QStringLiteral("tdx"), key.section(QLatin1Char('*'), 1, 1));
    return S_OK;
}

HRESULT currentSlideTimelineItemRange(QString* out)
{
    _Slide* slide = getCurrentSlide();
    if (!slide || !out)
        return E_FAIL;
    const Tags& tags = slide->tags();
    *out = tags.value(TagKey::timelineMinimumItems) + QLatin1Char(',') + tags.value(TagKey::timelineMaximumItems);
    return S_OK;
}

HRESULT clearCurrentSlideTimelineEmphasis()
{
    _Slide* slide = getCurrentSlide();
    if (!slide)
        return E_FAIL;
    // The items go first. If that fails, the style stays as well, so the two still belong
    // together.
    const HRESULT code = slide->tags().remove(TagKey::timelineEmphasis);
    return failed(code) ? code : slide->tags().remove(TagKey::timelineEmphasisStyle);
}

HRESULT changeTimelineStyle(_Presentation* presentation, int number, const TimelineStyle& style,
                            QVector<int>* changedShapes)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    if (!slide || !operations || !changedShapes)
        return E_FAIL;
    const HRESULT code =
        operations->applyTimelineEmphasis(*presentation, *slide, style.items, style.path, style.colors, *changedShapes);
    // Without records the shapes have their new look, while the tags go on naming the former
    // choice.
    if (failed(code) || !style.records)
        return code;
    // Items "1" and "3" are written as "1,3". The colour follows only if this succeeded.
    const HRESULT written = slide->tags().add(TagKey::timelineEmphasis, style.items.join(QLatin1Char(',')));
    return failed(written) ? written : slide->tags().add(TagKey::timelineColor, style.colorText);
}

HRESULT changeTimelineEmphasis(_Presentation* presentation, _Slide* slide, const QStringList& items,
                               const QString& path)
{
    IBeautifyOperations* operations = beautifyOperations();
    return presentation && slide && operations ? operations->applyTimelineAnimation(*presentation, *slide, items, path)
                                               : E_FAIL;
}

} // namespace BEAUTIFYDOCUMENT
