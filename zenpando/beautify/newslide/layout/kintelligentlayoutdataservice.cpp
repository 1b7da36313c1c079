/*
 * Makes preview pictures by way of the layout service it derives from. A requestPreview notes
 * whether a layout or a diagram is wanted, begin starts getting the template, and applyTemplate,
 * instead of changing the document, emits the path of a picture. Requests of several pages are put
 * in a row by inTurn; begin marks the service as busy, and endTurn frees it and starts the next
 * one.
 */
#include "zenpando/beautify/newslide/layout/kintelligentlayoutdataservice.h"

#include "host/document/presentation.h"
#include "host/document/slides.h"
#include "zenpando/beautify/newslide/sampletexts.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/document_edits.h"
#include "zenpando/document/designs/presentation_files.h"

#include <QTimer>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

KIntelligentLayoutDataService* ZenPandoManager::getIntelligentLayoutDataService()
{
    return service<KIntelligentLayoutDataService>([] { return new KIntelligentLayoutDataService; });
}

KIntelligentLayoutDataService::KIntelligentLayoutDataService(QObject* parent)
    : KOnlineChangeLayoutDataService(parent)
{
    using Service = KIntelligentLayoutDataService;
    // Listens to its own signals, since a request may end in any of these ways; an end left out
    // would keep the waiting pages waiting.
    connect(this, &Service::applyTemplteFinish, this, &Service::endTurn);
    connect(this, &Service::downloadTemplateFailed, this, &Service::endTurn);
    connect(this, &Service::requestCancelled, this, &Service::endTurn);
    connect(this, &Service::downloadFailedWithMessage, this, [this](const QString& result) {
        if (result != QLatin1String("ok"))
            endTurn();
    });
}

// A page that asks again loses its older waiting turn: while A is served and B asks twice, only
// B's second wish waits. The page being served isn't queued but runs at once. The service becomes
// busy in begin, so `ask` has to lead to requestPreview to hold the turn.
void KIntelligentLayoutDataService::inTurn(QObject* asker, const std::function<void()>& ask)
{
    forgetTurn(asker);
    if (m_isBusy && !isFor(asker))
        m_turns.append({asker, ask});
    else
        ask();
}

void KIntelligentLayoutDataService::cancelFor(QObject* asker)
{
    // Dropped first, so that the end of the cancelled request can't start this page's waiting one.
    forgetTurn(asker);
    if (isFor(asker))
        onCancelTemplateDownload();
}

void KIntelligentLayoutDataService::forgetTurn(const QObject* asker)
{
    m_turns.erase(
        std::remove_if(m_turns.begin(), m_turns.end(), [asker](const Turn& turn) { return turn.asker == asker; }),
        m_turns.end());
}

// The next one begins when all have heard of this end.
void KIntelligentLayoutDataService::endTurn()
{
    m_isBusy = false;
    QTimer::singleShot(0, this, [this] {
        // Goes on past turns whose asker is gone or whose wish began nothing. A turn leaves the
        // list before it runs, as `ask` may change the list. If several ends have queued this, a
        // later run stops at the busy flag.
        while (!m_isBusy && !m_turns.isEmpty())
            if (const Turn turn = m_turns.takeFirst(); turn.asker)
                turn.ask();
    });
}

HRESULT KIntelligentLayoutDataService::begin(const TemplateRequest& request, const QSize& size)
{
    beginRequest(false, request.asker);
    m_screenType = request.screenType;
    m_previewSize = size;
    m_previewData = request.templateInfo.value(QStringLiteral("previewData")).toMap();
    m_transferData = request.templateInfo.value(QStringLiteral("transferData")).toString();
    const bool begins =
        parseTemplateInfo(request.templateInfo) && downloadOrFetchFileInfo(request.files, currentTemplateId());
    m_isBusy = begins;
    // A request that never began still ends its turn, or the pages in the row would wait on.
    if (!begins)
        endTurn();
    return begins ? S_OK : E_FAIL;
}

HRESULT KIntelligentLayoutDataService::requestPreview(const LayoutRequest& request, const QSize& size)
{
    m_diagram = {};
    m_takesDesign = request.takesDesign;
    return begin(request, size);
}

HRESULT KIntelligentLayoutDataService::requestPreview(const DiagramRequest& request, const QSize& size)
{
    // Held as a reference, because the slide may be gone when the template arrives.
    m_diagramSlide = SlideReference(getActivePresentationSlide(request.slide));
    m_pageSource = request.pageSource;
    m_diagram = {request.diagramKey, request.templateInfo.value(QStringLiteral("unitType")).toString(),
                 request.templateInfo.value(QStringLiteral("unitIndex")).toString(), request.useSourceFormat};
    // An empty key must not go on: applyTemplate would take the request for one about a layout.
    return request.diagramKey.isEmpty() ? E_FAIL : begin(request, size);
}

// On a copy of the slide.
QString KIntelligentLayoutDataService::previewDiagram()
{
    using Kind = KOnlineDiagramDataService::DiagramChangeKind;
    _Slide* slide = m_diagramSlide.slide();
    const std::unique_ptr<_Presentation> copy = slide ? createPresentationOfSlides(SlideRange({slide})) : nullptr;
    if (!copy)
        return {};
    const DiagramChange change = KOnlineDiagramDataService::changeKindOf(m_pageSource) == Kind::Style
                                     ? DiagramChange::Style
                                     : DiagramChange::ItemCount;
    const HRESULT code = changeForPicture(*copy->slides().item(1), [&] {
        return changeDiagramStyleOrNum(copy.get(), 1, change, layoutSource(templateInfo()), m_diagram);
    });
    return failed(code) ? QString() : exportSlideRangeThumbnail(copy->slides().range(1), m_previewSize);
}

QString KIntelligentLayoutDataService::currentSlidePreview(const QSize& size) const
{
    return renderSelectedSlidesThumbnail(size);
}

void KIntelligentLayoutDataService::loadTemplateInfoFromServer(const QString& id)
{
    if (!id.isEmpty()) // to look at a layout is no use of it, so it isn't recorded
        httpPost(fileUrlsAddress(), fileUrlsBody({id}, {{QStringLiteral("try"), true}}),
                 QStringLiteral("downloadTemplateInfo"));
}

QString KIntelligentLayoutDataService::previewLayout()
{
    const SlideRange selected = getSelectionSlideRange();
    _Slide* slide = selected.count() == 1 ? selected.item(1) : nullptr;
    // Asks the service that really changes layouts, which holds the earlier state. If its last
    // change is still on top, the picture starts from the slide before that change, just as the
    // change itself would. With several slides selected there is no such slide, and the selection
    // is used.
    _Slide* offered = ZenPandoManager::instance()->getOnlineChangeLayoutDataService()->offeredSlide(slide);
    return previewIntelligentLayout(templateInfo(), m_screenType, m_takesDesign, m_previewSize,
                                    offered ? SlideRange({offered}) : selected);
}

// Returns true even if no picture could be made; the empty path tells the listeners.
bool KIntelligentLayoutDataService::applyTemplate()
{
    emit getPreview(m_diagram.unitKey.isEmpty() ? previewLayout() : previewDiagram());
    return true;
}
