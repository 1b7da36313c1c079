/*
 * Loads designs from template files and gives them to slides, or puts them in the place of the
 * designs selected in the master view. The functions that start from a template wrap their work in
 * inStep(); the loading and the removal of layouts rely on the step of their caller. Inside a step
 * each action runs only if those before it succeeded, and the first failure is returned to
 * inStep(). applyTemplateInfo() gathers the slides and hands them to beautifySpecialDocument(),
 * which lays them out and then calls applyDesignTemplateToSlides(), whose step stands inside its
 * own.
 */
#include "zenpando/document/designs/designs_from_files.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/web/utils/kmatchtemplateinfo.h"

#include "host/base/events.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"

#include <QFileInfo>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Templates whose master has to name them, too.
constexpr int documentTemplate = 43;

// An empty path and a folder both count as no file.
bool hasFile(const KTemplateInfo& record)
{
    return QFileInfo(record.localPath).isFile();
}

bool isSlideView(int viewType)
{
    return viewType == KxSubWindow::NormalView || viewType == KxSubWindow::OverviewType ||
           viewType == KxSubWindow::NotesPageView;
}

// Stands inside the caller's step.
HRESULT giveDesign(_Presentation& presentation, SlideRange slides, const KTemplateInfo& file, Design** out)
{
    Design* design = nullptr;
    HRESULT code = loadDesignFromFile(&presentation, file.localPath, file.fileKeyDigest, &design);
    if (succeeded(code))
        code = slides.setDesign(*design);
    // The file may have marked its design as preserved, and then it would stay after its last
    // slide has left it.
    if (succeeded(code))
        code = design->setPreserved(false);
    if (failed(code))
        return code;
    // Written on success only, so that the caller gets no design from a step that is taken back.
    if (out)
        *out = design;
    return S_OK;
}

// The file's design takes their place and their slides, also where they have none. Stands inside the caller's step.
HRESULT replaceSelectedDesigns(_Presentation& presentation, SlideRange slides, const KTemplateInfo& file)
{
    const std::vector<Design*> selected = presentation.selection().designs();
    Design* design = nullptr;
    // The new design gets the index of the first selected one, which moves behind it; -1 puts it
    // last.
    HRESULT code = presentation.designs().load(file.localPath, file.fileKeyDigest,
                                               selected.empty() ? -1 : selected[0]->index(), &design);
    if (succeeded(code) && slides.count() > 0)
        code = slides.setDesign(*design);
    if (succeeded(code)) // without a slide it would vanish
        code = design->setPreserved(slides.count() == 0);
    // A former design may have gone already when its last slide took the new one, so isFree() is
    // asked before it is removed.
    for (Design* former : selected)
        if (succeeded(code) && !former->isFree())
            code = former->remove();
    // The selected master went with its design, so the selection has to move to the new one.
    return failed(code) ? code : presentation.selection().setMasterPage(&design->master());
}

HRESULT nameTemplate(const SlideRange& slides, const KTemplateInfo& file)
{
    for (_Slide* slide : slides)
        if (const HRESULT code = setTemplateName(slide->tags(), {file.category, file.tdx}); failed(code))
            return code;
    return S_OK;
}

// What can't be laid out stays as it is; the design comes to it all the same.
HRESULT layOutSlides(_Presentation& presentation, const QVector<int>& positions,
                     const QVector<const KMatchTemplateInfo*>& layouts)
{
    // Spans the whole loop, as events pass between the slides. Without an application it gets null
    // for both.
    const LongOperation operation(kxApp ? kxApp->coreApplication() : nullptr,
                                  kxApp ? kxApp->deferredEvents() : nullptr);
    for (const int position : positions) {
        // The list is read by the slide's position in the document, not by its place in
        // "positions": position 2 takes entry 2 even if it is the first one given. value() returns
        // null past the end.
        const KMatchTemplateInfo* layout = layouts.value(position);
        if (!layout || !hasFile(*layout))
            continue;
        const LayoutChoice choice{layout->category, isCustomOrBaseTag(layout->category)};
        // The layout function counts slides from 1.
        if (failed(applyIntelligentLayout(&presentation, position + 1, layoutSource(*layout), choice)))
            continue;
        // False means that the document has closed meanwhile, so no further slide of it may be
        // touched.
        if (!letEventsPass(presentation))
            return E_FAIL;
    }
    return S_OK;
}

} // namespace

HRESULT loadDesignFromFile(_Presentation* presentation, const QString& path, const QString& password, Design** out)
{
    if (!presentation)
        return E_FAIL;
    presentation->beginBulk();
    // The result is kept until endBulk() has run, so that the bulk also ends when loading fails.
    const HRESULT code = presentation->designs().load(path, password, -1, out);
    presentation->endBulk();
    return code;
}

HRESULT applyDesignTemplate(const QString& path, const QString& category, const QString& index)
{
    _Presentation* presentation = getActivePresentation();
    KTemplateInfo file;
    file.localPath = path;
    file.category = category;
    file.tdx = index;
    if (!presentation || !hasFile(file))
        return E_FAIL;
    const int viewType = getActiveWindowViewType();
    const bool showsMaster = viewType == KxSubWindow::MasterView;
    // In other views there is nothing to give a design to, and that counts as success.
    if (!showsMaster && !isSlideView(viewType))
        return S_OK;
    SlideRange slides =
        showsMaster ? presentation->slides().range(collectTargetSlideIndexes(presentation)) : getSelectionSlideRange();
    // No selected slide means all slides here. In the master view the range stays empty, as the
    // selected design may have no slides and is replaced all the same.
    if (!showsMaster && slides.count() == 0)
        slides = presentation->slides().range();
    return inStep(*presentation, Step::DesignTemplate, [&] {
        HRESULT code = showsMaster ? replaceSelectedDesigns(*presentation, slides, file)
                                   : giveDesign(*presentation, slides, file, nullptr);
        // Without both parts the slides keep the template name they had.
        if (succeeded(code) && !category.isEmpty() && !index.isEmpty())
            code = nameTemplate(slides, file);
        return code;
    });
}

HRESULT applyDesignTemplateToSlides(_Presentation* presentation, const QVector<int>& positions,
                                    const KTemplateInfo& file, Design** out)
{
    if (!presentation || !hasFile(file))
        return E_FAIL;
    const SlideRange slides = presentation->slides().range(positions);
    return inStep(*presentation, Step::DesignTemplate, [&] {
        const HRESULT code = giveDesign(*presentation, slides, file, out);
        // The name is written only when the design has come and the file has an index.
        return failed(code) || file.tdx.isEmpty() ? code : nameTemplate(slides, file);
    });
}

HRESULT beautifySpecialDocument(_Presentation* presentation, const QVector<int>& positions, const KTemplateInfo& file,
                                const QVector<const KMatchTemplateInfo*>& layouts)
{
    if (!presentation)
        return E_FAIL;
    Selection& selection = presentation->selection();
    const bool showsMaster = selection.masterPage() != nullptr;
    // Remembered before the step, since layouts and designs that change may move the selection.
    const SlideRange selected = selection.slides();
    return inStep(*presentation, Step::BeautifyDocument, [&] {
        HRESULT code = S_OK;
        // With four positions and an empty list this is passed over, and the slides get the design
        // alone.
        if (positions.size() <= layouts.size())
            code = layOutSlides(*presentation, positions, layouts);
        Design* design = nullptr;
        if (succeeded(code))
            code = applyDesignTemplateToSlides(presentation, positions, file, &design);
        if (succeeded(code) && file.fileType == documentTemplate)
            code = setTemplateName(*getDesignTemplateTags(design), {file.category, file.tdx});
        // The master that was shown may have gone with its last slide, so the new design's master
        // is selected instead.
        if (succeeded(code) && showsMaster)
            return selection.setMasterPage(&design->master());
        // The selection is set again only if it has changed.
        if (succeeded(code) && selection.slides().slides() != selected.slides())
            return selection.setSlides(selected);
        return code;
    });
}

HRESULT applyTemplateInfo(_Presentation* presentation, const KTemplateInfo& file,
                          const QVector<const KMatchTemplateInfo*>& layouts)
{
    if (!presentation || !hasFile(file))
        return E_FAIL;
    QVector<int> positions = collectTargetSlideIndexes(presentation);
    // A slide may be a target and follow the template already; targets {1} and followers {0, 1}
    // make {1, 0}, each slide once.
    for (const int position : slidesOfTemplateDesigns(presentation, file.category, file.tdx))
        if (!positions.contains(position))
            positions.append(position);
    if (!positions.isEmpty())
        return beautifySpecialDocument(presentation, positions, file, layouts);
    // Reached when no slide is concerned, as with a selected design that no slide uses. The master
    // view replaces that design, the normal view adds the new one as the last.
    const int viewType = getActiveWindowViewType();
    if (viewType != KxSubWindow::MasterView && viewType != KxSubWindow::NormalView)
        return E_FAIL;
    return inStep(*presentation, Step::DesignTemplate, [&] {
        return viewType == KxSubWindow::MasterView
                   ? replaceSelectedDesigns(*presentation, {}, file)
                   : loadDesignFromFile(presentation, file.localPath, file.fileKeyDigest);
    });
}

_Master* getFirstSlideMaster(_Presentation* presentation)
{
    const _Slide* first = getSlideByIndex(presentation, 1);
    return first ? first->master() : nullptr;
}

HRESULT removeUnusedLayouts(_Master* master)
{
    if (!master)
        return E_FAIL;
    // Counts down because a removal shifts the numbers behind it. The count is read anew each
    // time: of three unused layouts 3 and 2 go, then one is left and the loop ends.
    for (int number = master->layoutCount(); number >= 1 && master->layoutCount() > 1; --number)
        if (CustomLayout* layout = master->layout(number); !layout->isUsed())
            if (const HRESULT code = layout->remove(); failed(code))
                return code;
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
