#include "zenpando/fulltext/window/steps/beautifysingleslideproc.h"

#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/fulltext/window/steps/steps_log.h"
#include "zenpando/theme/template/template_units.h"

#include "host/document/presentation.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify::proc
{

namespace
{

constexpr int MostServices = 8;

// Several lists side by side: no design has room for all of them.
bool isComplexPage(_Slide* slide, const QJsonValue& answer)
{
    using namespace beautify_common_data;
    if (!slide || !answer.isObject())
        return false;
    Root root;
    beautify_ai_recognize::ClassifierAnswerContext context(&slide->presentation());
    if (!beautify_ai_recognize::parsePageShapes(context, *slide, answer, root,
                                                beautify_ai_recognize::recognizeImageSize, {}))
        return false;
    const auto* page = dynamic_cast<const Page*>(root.rootNode.get());
    if (!page)
        return false;
    const auto isOutline = [](const NodePtr& node) { return node->nodeType() == NodeType::OutLine; };
    return std::ranges::count_if(page->children(), isOutline) > 1;
}

} // namespace

BeautifySingleSlideProc::~BeautifySingleSlideProc()
{
    halt();
}

void BeautifySingleSlideProc::halt()
{
    m_isHalted = true;
    m_pending.clear();
    m_choices.clear();
    for (Service* service : std::exchange(m_runningServices, {})) {
        service->disconnect(this);
        service->onCancelDownload();
        service->deleteLater();
    }
}

void BeautifySingleSlideProc::init(const QJsonArray& recognizeResults, qint64 themeTemplateId)
{
    m_recognizeResults = recognizeResults;
    m_themeTemplateId = themeTemplateId;
}

HRESULT BeautifySingleSlideProc::start(KxDirtyDocument& document)
{
    m_document = &document;
    m_total = getSlideCount(document.workingPresentation());
    if (m_total < 1) {
        QMetaObject::invokeMethod(this, &BeautifySingleSlideProc::failure, Qt::QueuedConnection);
        return E_FAIL;
    }
    for (int slideIndex = 1; slideIndex <= m_total; ++slideIndex)
        QMetaObject::invokeMethod(this, [this, slideIndex] { enter(slideIndex); }, Qt::QueuedConnection);
    return S_OK;
}

void BeautifySingleSlideProc::enter(int slideIndex)
{
    if (m_isHalted)
        return;
    QString kind;
    const char* reason = nullptr;
    _Slide* slide = getSlideByIndex(m_document->workingPresentation(), slideIndex);
    if (failed(getSlideType(slide, &kind)))
        reason = "shape tags is null.";
    else if (kind != QLatin1String("text"))
        reason = "not beautify beacause of non-text slide.";
    else if (isComplexPage(m_document->sourceSlide(slideIndex - 1), m_recognizeResults.at(slideIndex - 1)))
        reason = "slide is complex page.";
    else if (hasTimelineType(slide)) // another design would make a plain list of it
        reason = "slide shows a timeline.";
    if (reason) {
        logStep(QStringLiteral("beautifyService::startBeautify(slideIndex: %1, %2)").arg(slideIndex).arg(reason));
        return endBeautify(slideIndex, false);
    }
    m_choices.insert(slideIndex, {});
    const auto chooseInTurn = [this, slideIndex](const std::function<void()>& choose) {
        m_choices.insert(slideIndex, choose);
        chooseNext();
    };
    // The slide has taken a theme since it was recognised, and its shapes have moved.
    const SlideTask task{slideIndex,
                         QJsonValue(),
                         &m_chosenTemplateIds,
                         m_themeTemplateId,
                         collectTemplateIds(m_document->workingPresentation(), slide),
                         chooseInTurn};
    if (m_runningServices.size() >= MostServices)
        m_pending.append(task);
    else
        startSlide(task);
}

void BeautifySingleSlideProc::startSlide(const SlideTask& task)
{
    auto* service = new Service(*m_document, task, this);
    m_runningServices.insert(task.slideIndex, service);
    ++m_beautifiedCount;
    connect(service, &Service::recommendStatus, this,
            [this, service](RecommendStatu status) { onRecommendStatus(*service, status); });
    connect(service, &Service::applyFinish, this,
            [this, service](StatusCode status) { onApplyFinish(*service, status); });
    service->startBeautify();
    service->requestRecommend();
}

void BeautifySingleSlideProc::startNextPending()
{
    if (!m_pending.isEmpty() && m_runningServices.size() < MostServices)
        startSlide(m_pending.takeFirst());
}

// Neighbours are to differ, and the first one decides, whichever answer comes first.
void BeautifySingleSlideProc::chooseNext()
{
    if (m_choices.isEmpty() || !m_choices.first())
        return;
    const std::function<void()> choose = m_choices.take(m_choices.firstKey());
    QMetaObject::invokeMethod(this, &BeautifySingleSlideProc::chooseNext, Qt::QueuedConnection);
    choose();
}

void BeautifySingleSlideProc::onRecommendStatus(Service& service, RecommendStatu status)
{
    if (status == RecommendStatu::Chosen)
        return;
    const bool failed = status != RecommendStatu::NoDesigns;
    const QString line = QStringLiteral("beautifyService::onRecommendStatus(slideIndex: %1; Status : %2)")
                             .arg(service.taskIndex())
                             .arg(failed ? "fail" : "not recommend data");
    if (failed) {
        m_errorCode = NetworkError;
        ++m_recommendFailCount;
        logStepError(line);
    } else {
        logStep(line);
    }
    endSlide(service, failed);
}

void BeautifySingleSlideProc::onApplyFinish(Service& service, StatusCode status)
{
    m_chosenRecommendations.insert(service.taskIndex(), service.currentRecommendItem());
    endSlide(service, status != StatusCode::Success);
}

// Once for each: what a service still tells afterwards doesn't count.
void BeautifySingleSlideProc::endSlide(Service& service, bool failed)
{
    const int slideIndex = service.taskIndex();
    if (m_runningServices.take(slideIndex) != &service)
        return;
    service.disconnect(this);
    service.deleteLater();
    m_choices.remove(slideIndex);
    QMetaObject::invokeMethod(this, &BeautifySingleSlideProc::chooseNext, Qt::QueuedConnection);
    startNextPending();
    endBeautify(slideIndex, failed);
}

void BeautifySingleSlideProc::endBeautify(int slideIndex, bool failed)
{
    const bool isLast = ++m_finishedCount == m_total;
    const QPointer self(this);
    if (isLast)
        emit finished();
    if (!self)
        return;
    if (failed) {
        m_failPages.append(slideIndex);
        logStepError(QStringLiteral("beautifyService::endBeautify(fail, slideIndex : %1)").arg(slideIndex));
    } else {
        ++m_successCount;
        logStep(QStringLiteral("beautifyService::endBeautify(success, slideIndex : %1)").arg(slideIndex));
    }
    emit slideFinished(slideIndex, failed);
    if (self && isLast)
        complete();
}

void BeautifySingleSlideProc::complete()
{
    const bool ok = m_successCount >= 1;
    const QString line = QStringLiteral("beautifyService::Complete(total number: %1, including success number: %2, "
                                        "beautify number: %3, fail number: %4, recommend fail number: %5, Status : %6.)")
                             .arg(m_finishedCount)
                             .arg(m_successCount)
                             .arg(m_beautifiedCount)
                             .arg(m_failPages.size())
                             .arg(m_recommendFailCount)
                             .arg(ok ? "success" : "fail");
    if (ok) {
        logStep(line);
        emit success(m_failPages);
    } else {
        logStepError(line);
        emit failure();
    }
}

} // namespace fulltext_beautify::proc
