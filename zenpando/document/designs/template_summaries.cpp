#include "zenpando/document/designs/template_summaries.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/presentation.h"

#include <algorithm>
#include <numeric>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// A change of theme names the parts of the user's own slides as well. Covers may take another layout all the same.
bool keepsItsArrangement(_Slide& slide)
{
    const DrawingShapes shapes = collectSlideShapes(slide.shapes(), Collect::GroupsAndLeaves);
    return isTextSlide(&slide) && std::none_of(shapes.begin(), shapes.end(), [](drawing::AbstractShape* shape) {
               const int origin = shape->api().tags().value(TagKey::templateIndex).toInt();
               return origin != 0 && origin != recognizedTemplateIndex;
           });
}

QVariantMap templateInfoOf(_Slide& slide)
{
    QVariantMap info;
    IBeautifyOperations* operations = beautifyOperations();
    if (operations && slide.shapes().count() > 0 && !hasPlainShapes(&slide) && !keepsItsArrangement(slide))
        operations->getSlideBeautifyInfo(slide, info);
    return info;
}

// From the first slide to the last one.
void appendVariants(_Presentation* presentation, int first, int last, QStringList& variants)
{
    constexpr int most = 3;
    const int full = variants.size() + most;
    for (int number = first; number <= last && variants.size() < full; ++number) {
        const QString index = firstGroupedUnitTemplateIndex(getSlideByIndex(presentation, number));
        if (!index.isEmpty() && !variants.contains(index))
            variants += index;
    }
}

} // namespace

QVariantList collectSlidesTemplateInfo(_Presentation* presentation)
{
    QVector<int> all(getSlideCount(presentation));
    std::iota(all.begin(), all.end(), 0);
    return collectSlidesTemplateInfoAt(presentation, all);
}

QVariantList collectSlidesTemplateInfoAt(_Presentation* presentation, const QVector<int>& positions)
{
    QVariantList infos;
    for (const int position : positions)
        if (_Slide* slide = getSlideByIndex(presentation, position + 1))
            infos.append(templateInfoOf(*slide));
    return infos;
}

QString firstGroupedUnitTemplateIndex(_Slide* slide)
{
    for (drawing::AbstractShape* shape :
         slide ? collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves) : DrawingShapes()) {
        const KPandoBeautifyUnit unit(getApiShape(shape));
        if (unit.isGroupedElementUnit() && !unit.templateIndex().isEmpty())
            return unit.templateIndex();
    }
    return {};
}

QStringList collectSlideVariants(_Presentation* presentation, int number)
{
    QStringList variants;
    appendVariants(presentation, 1, number - 1, variants);
    appendVariants(presentation, number + 1, getSlideCount(presentation), variants);
    return variants;
}

QVariantList collectNeighbourSlideTemplateInfo(_Slide* slide)
{
    QVariantList infos;
    if (!slide || slide->isFree())
        return infos;
    _Presentation& presentation = slide->presentation();
    const int count = getSlideCount(&presentation);
    for (int distance = 1; distance < count; ++distance)
        for (const int number : {slide->index() - distance, slide->index() + distance}) {
            QVariantMap info;
            if (succeeded(slideTemplateInfo(&presentation, number, &info)))
                infos.append(info);
        }
    return infos;
}

bool hasOnlineDiagramInfo(int number)
{
    return slideHasGraphicUnit(getActivePresentationSlide(number));
}

QStringList getCurrentSlideThemeColors()
{
    return themeColorNames(getCurrentSlide());
}

QString currentSlideTagText(const QString& name)
{
    _Slide* slide = getCurrentSlide();
    return slide ? slide->tags().value(name) : QString();
}

} // namespace BEAUTIFYDOCUMENT
