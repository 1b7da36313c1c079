#include "zenpando/document/designs/template_slides.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/contained_sets.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_copies.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/pagescale.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"

#include <algorithm>
#include <map>
#include <set>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Where templates keep the layout for a kind of slide; 0 for other kinds.
int layoutNumber(const QString& slideKind)
{
    static const QMap<QString, int> numbers{{QStringLiteral("title"), 1},
                                            {QStringLiteral("sectionTitle"), 3},
                                            {QStringLiteral("contents"), 6},
                                            {QStringLiteral("endPage"), 11}};
    return numbers.value(slideKind);
}

bool followsTemplate(_Slide* slide, const Design* design)
{
    const KBeautifySlide units(slide);
    const TemplateName name = templateOf(design);
    return name.isComplete() && units.masterTemplateCategory().compare(name.category, Qt::CaseInsensitive) == 0 &&
           units.masterTemplateIndex().compare(name.index, Qt::CaseInsensitive) == 0;
}

// Empty ones still wait for the user's words.
HRESULT replacePlaceholders(_Slide& slide)
{
    const ShapeRange shapes = slide.shapes().range();
    for (Shape* shape : shapes)
        if (shape->isPlaceholder() && placeholder::hasContent(*shape) && !replacePlaceholderByCopy(shape))
            return E_FAIL;
    return S_OK;
}

// Designs with the same key are taken for one. Empty for those that come from no template.
QString mergeKey(const Design* design)
{
    const TemplateName name = templateOf(design);
    return name.isComplete() ? name.category + QLatin1Char('*') + name.index + QLatin1Char('*') + themeColorKey(design)
                             : QString();
}

} // namespace

HRESULT applyTemplateSlide(_Presentation* presentation, _Slide* slide, _Presentation* source,
                           const TemplateSlide& choice)
{
    const Design* design = source ? source->designs().item(choice.design) : nullptr;
    IBeautifyOperations* operations = beautifyOperations();
    if (!presentation || !slide || !design || (!choice.backgroundKind.isEmpty() && !operations))
        return E_FAIL;
    if (choice.skipsSameTemplate && followsTemplate(slide, design))
        return S_OK;
    if (const HRESULT code = spreadPresentation(*source, getSlideSize(presentation)); failed(code))
        return code;
    const QMap<int, QRectF> frames = placeholderFrames(slide);
    if (choice.takesDesign)
        if (const HRESULT code = applyTemplateDesign(presentation, slide, source, choice); failed(code))
            return code;
    HRESULT code = S_OK;
    if (!choice.backgroundKind.isEmpty())
        code = operations->applySlideBackground(*source, *presentation, *slide, choice.backgroundKind, frames,
                                                choice.design);
    if ((choice.backgroundKind.isEmpty() || failed(code)) && !choice.keepsBackground)
        if (const HRESULT followed = slide->setFollowMasterBackground(true); failed(followed))
            return followed;
    return code;
}

HRESULT applyTemplateDesign(_Presentation* presentation, _Slide* slide, _Presentation* source,
                            const TemplateSlide& choice)
{
    const Design* wanted = source ? source->designs().item(choice.design) : nullptr;
    if (!presentation || !slide || !wanted)
        return E_FAIL;
    Design* design = findMatchingDesign(presentation, wanted);
    if (!design)
        design = wanted->master().copyTo(*presentation);
    if (!design)
        return E_FAIL;
    if (choice.replacesPlaceholders)
        if (const HRESULT code = replacePlaceholders(*slide); failed(code))
            return code;
    if (const HRESULT code = slide->setDesign(*design); failed(code))
        return code;
    CustomLayout* layout = design->master().layout(layoutNumber(choice.slideKind));
    if (!layout)
        return S_OK;
    // The content has left its placeholders: new ones would only lie empty above it.
    return choice.replacesPlaceholders ? slide->setLayoutOnly(*layout) : slide->setLayout(*layout);
}

Design* findMatchingDesign(_Presentation* presentation, const Design* design)
{
    if (!presentation || !design)
        return nullptr;
    const TemplateName name = templateOf(design);
    for (const _Master* master : presentation->designs().masters()) {
        Design* own = master->design();
        if (templateOf(own) != name || master->layoutCount() != design->master().layoutCount())
            continue;
        // Nothing tells where designs without a name come from; their look has to do.
        if (name.isComplete() || (own->name() == design->name() && themeColorKey(own) == themeColorKey(design)))
            return own;
    }
    return nullptr;
}

QMap<int, QRectF> placeholderFrames(_Slide* slide)
{
    QMap<int, QRectF> frames;
    if (slide)
        for (const Shape* shape : slide->shapes().range())
            if (shape->isPlaceholder())
                frames.insert(shape->id(), shape->frame());
    return frames;
}

HRESULT restoreFrames(_Slide* slide, const QMap<int, QRectF>& frames)
{
    if (!slide)
        return E_FAIL;
    for (Shape* shape : slide->shapes().range()) {
        const auto frame = frames.find(shape->id());
        if (frame == frames.end())
            continue;
        if (const HRESULT code = shape->setFrame(*frame); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT mergeDuplicateDesigns(_Presentation* presentation)
{
    if (!presentation || presentation->isClosed())
        return E_FAIL;
    // Designs that lose their last slide vanish; so all are looked up before the first change.
    std::vector<Design*> designs;
    QMap<QString, std::vector<int>> groups;
    for (const _Master* master : presentation->designs().masters()) {
        if (const QString key = mergeKey(master->design()); !key.isEmpty())
            groups[key].push_back(int(designs.size()));
        designs.push_back(master->design());
    }

    const std::vector<_Slide*> slides = presentation->slides().all();
    // By the place of a design: the positions of the slides that it can serve.
    std::map<int, std::set<int>> usage;
    for (const std::vector<int>& group : qAsConst(groups)) {
        for (int position = 0; position < int(slides.size()) && group.size() > 1; ++position) {
            const _Slide& slide = *slides[position];
            const auto isOwn = [&](int place) { return designs[place] == slide.design(); };
            if (std::none_of(group.begin(), group.end(), isOwn))
                continue;
            for (const int place : group)
                if (isOwn(place) || designs[place]->master().holdsLayoutOf(slide))
                    usage[place].insert(position);
        }
    }
    removeContainedSets(usage);

    std::map<int, Design*> assigned; // a later design takes the place of an earlier one
    for (const auto& [place, positions] : usage)
        for (const int position : positions)
            assigned[position] = designs[place];
    for (const auto& [position, design] : assigned)
        if (const HRESULT code = slides[position]->setDesign(*design); failed(code))
            return code;
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
