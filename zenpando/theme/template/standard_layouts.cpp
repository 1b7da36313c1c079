/*
 * Builds the design that holds the standard layouts and answers the questions that moving slides
 * onto it raises. addStandardThemeDesign first frees the design's name, then adds the design and
 * has rebuildStandardLayouts fill it through getOrCreateLayout. Layouts are recognised by name
 * throughout, so a renamed layout counts as missing. The steps that edit stop at the first failure
 * and hand its code on, without undoing what they did before.
 */
#include "zenpando/theme/template/standard_layouts.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/layoutedits.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/template/standard/placeholdershapes.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The newest design of the name is the one that carries it.
HRESULT freeStandardName(Designs& designs)
{
    QStringList names;
    for (const _Master* master : designs.masters())
        names.append(master->design()->name());
    // Of several designs with the name the last one is renamed. If "1_" with the name is taken
    // already, it gets "2_", and so on; the list is finite, so the loop ends.
    const int position = names.lastIndexOf(standardThemeDesignName);
    if (position < 0)
        return S_OK;
    for (int number = 1;; ++number)
        if (const QString name = QString::number(number) + '_' + standardThemeDesignName; !names.contains(name))
            return designs.item(position + 1)->setName(name);
}

} // namespace

HRESULT findLayoutByName(Design& design, const QString& name, CustomLayout** layout)
{
    *layout = design.master().layoutByName(name);
    return *layout ? S_OK : E_FAIL;
}

// An existing layout of the name is returned as it is, wherever it stands; the position matters
// for a new one.
HRESULT getOrCreateLayout(Design& design, int kind, CustomLayout** layout, int position)
{
    const QString name = layoutNameOfType(kind);
    if (name.isEmpty())
        return E_FAIL;
    if (succeeded(findLayoutByName(design, name, layout)))
        return S_OK;

    CustomLayout* made = createLayout(design.master(), hostCodeOfLayoutType(kind), position);
    if (!made)
        return E_FAIL;
    if (LayoutKind(kind) == LayoutKind::TitleAndSubtitle)
        theme_template::LayoutAppendPlaceholder::append(*made, PlaceholderKind::Subtitle);
    // The new layout is handed out once it has its name. Until then the caller's pointer is the
    // null that the search left there.
    if (const HRESULT code = made->setName(name); failed(code))
        return code;
    *layout = made;
    return S_OK;
}

HRESULT rebuildStandardLayouts(Design& design)
{
    // Goes through a copy, because removing a layout changes the master's own list. With all of
    // them gone, none of the old names can be found again below, and the new layouts get the
    // positions 0, 1, 2 and so on in the order of standardLayoutKinds.
    for (CustomLayout* layout : std::vector(design.master().layouts()))
        if (const HRESULT code = layout->remove(); failed(code))
            return code;
    int position = 0;
    for (const LayoutKind kind : standardLayoutKinds) {
        CustomLayout* layout = nullptr;
        if (const HRESULT code = getOrCreateLayout(design, int(kind), &layout, position++); failed(code))
            return code;
    }
    return S_OK;
}

bool hasStandardLayouts(const Design& design)
{
    // Number and order have to agree as well: one layout more, or two that changed places, make it
    // false.
    return !design.isFree() && std::ranges::equal(design.master().layouts(), standardLayoutKinds,
                                                  [](CustomLayout* layout, LayoutKind kind) {
                                                      return layout->name() == layoutNameOfType(int(kind));
                                                  });
}

HRESULT addStandardThemeDesign(_Presentation& presentation, Design** design)
{
    // Has to come before the new design is added, or two designs would carry the same name.
    if (const HRESULT code = freeStandardName(presentation.designs()); failed(code))
        return code;
    Design* added = presentation.designs().add(standardThemeDesignName, 1);
    if (!added)
        return E_FAIL;
    if (const HRESULT code = rebuildStandardLayouts(*added); failed(code))
        return code;
    *design = added;
    return S_OK;
}

HRESULT preserveCustomDesigns(_Presentation& presentation)
{
    // Designs with the standard layouts and recoloured copies are passed over, so this call does
    // not protect them.
    for (_Master* master : std::vector(presentation.designs().masters()))
        if (!hasStandardLayouts(*master->design()) && !master->tags().contains(recoloredCopy))
            if (const HRESULT code = master->design()->setPreserved(true); failed(code))
                return code;
    return S_OK;
}

QRectF presentationSlideRect(_Presentation& presentation)
{
    return {0, 0, presentation.pageSetup().width(), presentation.pageSetup().height()};
}

QString slideLayoutName(const _Slide& slide)
{
    return slide.layout() ? slide.layout()->name() : QString();
}

HRESULT setSlideLayout(_Slide& slide, CustomLayout& layout)
{
    // A picture behind nothing is all that the slide shows.
    const bool isPhoto = !slide.followMasterBackground() && slide.background().item(1)->fill().hasBlip() &&
                         !BEAUTIFYDOCUMENT::slideHasContent(&slide);
    // Whether the slide is a photo was read before this call, since a new layout may change what
    // the slide holds. Such a slide keeps its own background; the others take the master's.
    const HRESULT code = slide.setLayout(layout);
    return failed(code) || isPhoto ? code : slide.setFollowMasterBackground(true);
}

bool isSlideInIndexList(const _Slide* slide, const std::vector<int>& sortedIndexes)
{
    // Slides count from 1 and the list from 0, so slide 3 is looked up as 2. The binary search
    // needs the list in ascending order.
    return slide && slide->index() > 0 && std::ranges::binary_search(sortedIndexes, slide->index() - 1);
}

bool isPlainTitleContentSlide(_Slide& slide, const QString& layoutName)
{
    constexpr int shapeCount = 3; // title, body, and the empty placeholder that the body has left
    // Five shapes, of which two are a date and a number, leave three and pass.
    if (layoutName != layoutNameOfType(int(LayoutKind::TitleAndContent)) ||
        slide.shapes().count() - slide.GetHeadersFooters().count() != shapeCount)
        return false;
    int titles = 0;
    int bodies = 0;
    for (Shape* shape : slide.shapes().range()) {
        // Groups and shapes without words were counted among the three but can be neither title
        // nor body. That is how the empty placeholder drops out here.
        if (QString words; shape->type() == ShapeType::Group || failed(getShapeText(shape, &words)) || words.isEmpty())
            continue;
        const QString type = shape->tags().value(TagKey::unitType);
        const QString subtype = shape->tags().value(TagKey::unitSubType);
        titles += isTitleUnitType(type);
        bodies += isTextUnitType(type) && (subtype.isEmpty() || subtype == "a");
    }
    // A slide without a title passes, too, but one with no body or with two does not.
    return titles <= 1 && bodies == 1;
}
