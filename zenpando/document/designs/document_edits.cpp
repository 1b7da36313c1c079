/*
 * Edits slides on behalf of features, in three stages: find the slide, layout or operations the
 * edit needs, give E_FAIL if one is absent, and only then do the work in a lambda run by inStep.
 * The lambda's HRESULT carries the outcome. The preview goes the same way through
 * applyIntelligentLayout, but on a temporary presentation holding copies of the slides, so that
 * the step is opened there and not in the active presentation. The record converters feed that
 * call.
 */
#include "zenpando/document/designs/document_edits.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/shapes/like_shapes.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"

#include "host/document/application.h"
#include "host/document/slide_numbers.h"

#include <QFileInfo>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// As the page setup numbers the forms of slides.
int sizeKind(int screenType)
{
    // A screen type that is neither standard nor phone gets 16:9, 0 included.
    enum : int { FourToThree = 1, SixteenToNine = 101, Phone = 102 };
    return screenType == StandardScreen ? FourToThree : screenType == PhoneScreen ? Phone : SixteenToNine;
}

// Whoever shows something beside the diagram puts it away.
void tellThatDiagramChanges()
{
    constexpr unsigned diagramChanges = 4689;
    constexpr int style = 1;
    DocumentCollection::instance().notices().sendNotify(diagramChanges, nullptr, style);
}

} // namespace

HRESULT setPresentationScreenType(_Presentation* presentation, int screenType)
{
    // Answered ahead of inStep, so a form that already fits opens no step.
    if (screenTypeOf(presentation) == screenType)
        return S_FALSE;
    if (!presentation)
        return E_FAIL;
    return inStep(*presentation, Step::PageSetup, [&] {
        PageSetup& setup = presentation->pageSetup();
        // The scale mode goes first, to be in force when the new kind changes the size. If it
        // fails, the kind is left alone.
        const HRESULT code = setup.setScaleMode(ScaleMode::Fit);
        return failed(code) ? code : setup.setKind(sizeKind(screenType));
    });
}

HRESULT changeSlidesLayout(_Presentation* presentation, const SlideRange& slides, int layoutId)
{
    CustomLayout* layout = presentation ? presentation->layoutById(layoutId) : nullptr;
    if (!layout)
        return E_FAIL;
    return inStep(*presentation, Step::ChangeLayout, [&] {
        // The first slide that fails ends the loop, with its code as the result of the step. An
        // empty range gives S_OK.
        for (_Slide* slide : slides)
            if (const HRESULT code = slide->setLayout(*layout); failed(code))
                return code;
        return S_OK;
    });
}

HRESULT insertNewSlideWithLayout(_Presentation* presentation, int position, int layoutId, SlideRange* inserted)
{
    CustomLayout* layout = presentation ? presentation->layoutById(layoutId) : nullptr;
    if (!layout)
        return E_FAIL;
    SlideRange added;
    const HRESULT code = inStep(*presentation, Step::NewSlide, [&] {
        // Positions count from 0 but the new slide's number from 1: position 0 makes it slide 1,
        // position 3 slide 4.
        added = presentation->slides().add(position + 1, *layout);
        return added.count() > 0 ? added.select() : E_FAIL;
    });
    // On failure the caller's range keeps what it held.
    if (succeeded(code) && inserted)
        *inserted = added;
    return code;
}

HRESULT applyIntelligentLayout(_Presentation* presentation, int number, const LayoutSource& file,
                               const LayoutChoice& choice)
{
    // The step below dereferences the presentation on the strength of this slide, so a null
    // presentation must yield no slide here.
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    if (!slide || !operations)
        return E_FAIL;
    return inStep(*presentation, Step::IntelligentLayout,
                  [&] { return operations->applyLayoutFromTemplateFile(*presentation, *slide, file, choice); });
}

HRESULT changeDiagramStyleOrNum(_Presentation* presentation, int number, DiagramChange change, const LayoutSource& file,
                                DiagramChoice& choice)
{
    _Slide* slide = getSlideByIndex(presentation, number);
    IBeautifyOperations* operations = beautifyOperations();
    if (!slide || !operations)
        return E_FAIL;
    // Only a change of style sends the notice; a new item count goes straight to the operations.
    if (change == DiagramChange::ItemCount)
        return inStep(*presentation, Step::DiagramItemCount,
                      [&] { return operations->changeDiagramItemCount(*presentation, *slide, file, choice); });
    return inStep(*presentation, Step::DiagramStyle, [&] {
        // Sent before the diagram is touched, and so also when the change then fails.
        tellThatDiagramChanges();
        return operations->changeDiagramStyle(*presentation, *slide, file, choice);
    });
}

HRESULT insertNewSlideFromFile(_Presentation* presentation, int position, const NewSlidesChoice& choice,
                               SlideRange* inserted)
{
    IBeautifyOperations* operations = beautifyOperations();
    // A missing path or a folder is refused before a step is opened.
    if (!presentation || !operations || !QFileInfo(choice.path).isFile())
        return E_FAIL;
    return inStep(*presentation, Step::NewSlide,
                  [&] { return operations->insertSlidesFromFile(*presentation, position, choice, inserted); });
}

LayoutSource layoutSource(const KMatchTemplateInfo& record)
{
    // The values go by position, so their order must follow that of LayoutSource.
    return {record.localPath, record.fileKeyDigest, record.diagramPairs, record.shapePairs};
}

LayoutChoice layoutChoice(const KMatchTemplateInfo& record, bool takesDesign)
{
    LayoutChoice choice{record.category, takesDesign};
    // A record that needs adapting keeps room only if its design isn't taken; it is judged in both
    // cases.
    choice.keepsRoom = !takesDesign && record.needsAdapting;
    choice.isJudged = record.needsAdapting;
    choice.followsMasterBackground = takesDesign;
    return choice;
}

QString previewIntelligentLayout(const KMatchTemplateInfo& record, int screenType, bool takesDesign, const QSize& size,
                                 const SlideRange& slides)
{
    _Presentation* active = getActivePresentation();
    // Slides passed in take precedence over the selection. All of them are copied, but the layout
    // is applied to the first alone.
    const SlideRange selected = slides.count() > 0 ? slides : getSelectionSlideRange();
    if (!active || selected.count() == 0 || !beautifyOperations())
        return {};
    const std::unique_ptr<_Presentation> scratch = createPresentationLikeFile(record.localPath, record.fileKeyDigest);
    if (!scratch)
        return {};
    // With 0 or the active type the temporary presentation takes the active one's slide size
    // before anything is copied in. Any other type skips this and keeps the file's size.
    const bool isForThisScreen = screenType == 0 || screenType == screenTypeOf(active);
    if (isForThisScreen && failed(matchPresentationSlideSize(active, scratch.get(), true)))
        return {};
    SlideRange copies;
    // Position 0 puts the copies in front, so the first is slide 1, the number used below. Its
    // first number is set to what the original shows: a slide showing 7 still shows 7 in the
    // picture.
    if (failed(selected.copyTo(*scratch, 0, &copies)) ||
        failed(setFirstNumber(*scratch, shownNumber(*selected.item(1)))))
        return {};
    markLikes(selected.item(1)->shapes().range(), copies.item(1)->shapes().range()); // it has no slides around it
    // The flag is on just for the next call. A return put between the two settings would leave it
    // on.
    setOnlineLayoutChangeFlag(true);
    const HRESULT code =
        applyIntelligentLayout(scratch.get(), 1, layoutSource(record), layoutChoice(record, takesDesign));
    setOnlineLayoutChangeFlag(false);
    // Compared with S_OK because 1 also counts as success, yet no layout was applied. The picture
    // is made before the temporary presentation, which holds the copies, is destroyed on return.
    return code == S_OK ? exportSlideRangeThumbnail(copies, size) : QString(); // 1: the file could not be opened
}

} // namespace BEAUTIFYDOCUMENT
