/*
 * Gives the listed events of a timeline slide the animation of a sample file. It collects the
 * shapes of each event, then groups and animates them and records the list in the slide's emphasis
 * tag, all within one transaction.
 */
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/effects/animation/engine/diagram_animation.h"
#include "zenpando/effects/animation/items/item_groups.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"

using namespace BEAUTIFYDOCUMENT;

HRESULT KBeautifyOperations::applyTimelineAnimation(_Presentation& presentation, _Slide& slide,
                                                    const QStringList& items, const QString& path)
{
    // The scope has to live until the transaction is done, since sample is a slide of the
    // presentation it holds.
    const KEditTransactionScope file(path);
    _Slide* sample = getSlideByIndex(file.presentation(), 1);
    if (!sample)
        return E_FAIL;
    KBeautifySlide units(&slide);
    units.collectSlideShapes();
    std::vector<DrawingShapes> events;
    for (const QString& item : items) {
        DrawingShapes shapes;
        for (Shape* shape : units.diagramItemShapes(item.toInt()))
            shapes.push_back(&shape->drawing());
        // An item without shapes makes no event, but the tag below still names it, as it joins the
        // full list.
        if (!shapes.empty())
            events.push_back(std::move(shapes));
    }
    return presentation.transactionTool().change([&] {
        DrawingShapes moved; // an event moves as a whole
        HRESULT code = groupItems(events, &moved);
        if (succeeded(code) && !moved.empty())
            code = applyDiagramAnimationClass(
                &slide, sample, animationClassOfStructureCode(sample->tags().value(TagKey::slideAnimationType)), moved);
        // The tag is written even when nothing was moved, but not after a failure. Items "2" and
        // "5" are stored as "2,5".
        return failed(code) ? code : slide.tags().add(TagKey::timelineEmphasis, items.join(QLatin1Char(',')));
    });
}
