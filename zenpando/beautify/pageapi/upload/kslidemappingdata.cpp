/*
 * Builds the reduced presentation that goes to a service and later puts the recorded originals
 * back into what the service returns. Shapes of the slides, their layouts and masters are marked,
 * copied with the marks on, and unmarked again; the reduction then works on the copy alone. The
 * record of originals ties both ways together: copying adds to it, restoring reads it. The two
 * mark queries let a caller compare a returned slide with the slide it was made from.
 */
#include "zenpando/beautify/pageapi/upload/kslidemappingdata.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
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
        // Climbs from the slide through its layout to the master, where parentPage() ends the
        // loop. Ten slides on one layout and master give twelve pages.
        for (SlideBase* page = slide; page; page = page->parentPage())
            pages.insert(page);
        if (withUnusedLayouts && slide->master())
            pages.insert(slide->master()->layouts().begin(), slide->master()->layouts().end());
    }
    return pages;
}

// The marks are on the user's own shapes only while they are copied.
std::unique_ptr<_Presentation> markedCopy(const SlideRange& slides, ShapeOriginals& originals, bool withUnusedLayouts)
{
    // One set serves both marking and unmarking, so each page that gets marks loses them again.
    const std::set<SlideBase*> pages = pagesOf(slides, withUnusedLayouts);
    MarkRefShapeOp mark(&originals);
    for (SlideBase* page : pages)
        visitPageLeafShapes(*page, mark);
    std::unique_ptr<_Presentation> copy =
        createPresentationOfSlides(slides, [=](const CustomLayout&) { return withUnusedLayouts; });
    // Runs before the result is looked at: returning early on a null copy would leave the marks in
    // the user's document.
    MarkRefShapeOp unmark(nullptr);
    for (SlideBase* page : pages)
        visitPageLeafShapes(*page, unmark);
    return copy;
}

} // namespace

std::unique_ptr<_Presentation> KSlideMappingData::makeSmallCopy(const SlideRange& slides,
                                                                const SmallCopyOptions& options)
{
    std::unique_ptr<_Presentation> copy = markedCopy(slides, m_originals, options.keepsUnusedLayouts);
    // When the reduction fails or goOn gives up, the half-reduced copy is destroyed here and the
    // caller gets null.
    return copy && makeSmall(*copy, options.reduction, m_originals, options.goOn) ? std::move(copy) : nullptr;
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
        // A tag that is missing or isn't a number reads as 0, so 0 stands for no mark and is left
        // out.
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
