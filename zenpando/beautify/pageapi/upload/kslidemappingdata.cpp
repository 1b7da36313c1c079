#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/document/textdefaults.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/presentation_files.h"

#include <set>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The slides with the layouts and masters that go along, each once.
std::set<SlideBase*> pagesOf(const SlideRange& slides, bool withUnusedLayouts)
{
    std::set<SlideBase*> pages;
    for (_Slide* slide : slides) {
        for (SlideBase* page = slide; page; page = page->parentPage())
            pages.insert(page);
        if (withUnusedLayouts && slide->master())
            pages.insert(slide->master()->layouts().begin(), slide->master()->layouts().end());
    }
    return pages;
}

// The marks are on the user's own shapes only while they are copied.
HRESULT copyMarked(const SlideRange& slides, _Presentation& target, ShapeOriginals& originals, bool withUnusedLayouts)
{
    const std::set<SlideBase*> pages = pagesOf(slides, withUnusedLayouts);
    MarkRefShapeOp mark(&originals);
    for (SlideBase* page : pages)
        visitPageLeafShapes(*page, mark);
    const HRESULT code = slides.copyTo(target, 0, nullptr);
    MarkRefShapeOp unmark(nullptr);
    for (SlideBase* page : pages)
        visitPageLeafShapes(*page, unmark);
    return code;
}

// What a slide uses refuses to go.
void stripToSlideDesigns(_Presentation& presentation, bool keepsUnusedLayouts)
{
    for (_Master* master : std::vector(presentation.designs().masters())) {
        if (succeeded(master->design()->remove()) || keepsUnusedLayouts)
            continue;
        for (CustomLayout* layout : std::vector(master->layouts()))
            layout->remove();
    }
}

} // namespace

std::unique_ptr<_Presentation> KSlideMappingData::makeSmallCopy(const SlideRange& slides,
                                                                const SmallCopyOptions& options)
{
    std::unique_ptr<_Presentation> copy = slides.count() > 0 ? createPresentationLikeFile({}) : nullptr;
    if (!copy || failed(matchPresentationSlideSize(&slides.item(1)->presentation(), copy.get(), true)) ||
        failed(copyTextDefaults(slides.item(1)->presentation(), *copy)) || // or the design comes back as another one
        failed(copyMarked(slides, *copy, m_originals, options.keepsUnusedLayouts)))
        return nullptr;
    stripToSlideDesigns(*copy, options.keepsUnusedLayouts);

    CompressOp compress(options.reduction, &m_originals);
    visitPresentationMasterLeafShapes(*copy, compress);
    for (_Slide* slide : copy->slides().range()) {
        visitSlideLeafShapes(*slide, compress);
        if (options.goOn && !options.goOn(slide->index()))
            return nullptr;
    }
    return copy;
}

void KSlideMappingData::restoreSlidePictures(_Presentation& presentation) const
{
    RestoreBlipAtomOp restore(m_originals);
    for (_Slide* slide : presentation.slides().range())
        visitSlideLeafShapes(*slide, restore);
    visitPresentationMasterLeafShapes(presentation, restore);
}

QSet<qint64> KSlideMappingData::marksOn(_Slide& slide)
{
    QSet<qint64> marks;
    visitSlideShapeTree(slide, [&](Shape& shape) {
        if (const qint64 mark = shape.tags().value(TagKey::originalShape).toLongLong())
            marks.insert(mark);
        return true;
    });
    return marks;
}

QSet<qint64> KSlideMappingData::marksFor(_Slide& slide)
{
    QSet<qint64> marks;
    for (SlideBase* page = &slide; page; page = page->parentPage())
        for (Shape* top : page->shapes().range())
            visitShapeTree(*top, [&](Shape& shape) {
                marks.insert(MarkRefShapeOp::markOf(shape));
                return true;
            });
    return marks;
}
