// What the page asks of the run, and how the result comes back.
#include "zenpando/fulltext/window/steps/kxcontroller.h"

#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/fulltext/window/steps/beautifysingleslideproc.h"
#include "zenpando/fulltext/window/steps/changethemeproc.h"
#include "zenpando/theme/template/template_units.h"

#include "host/document/application.h"
#include "host/drawing/slidepainter.h"
#include "host/runtime/language.h"

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify
{

namespace
{

QString fullBeautifyStep()
{
    return ovrt::kCachedTr("zenpando_translate", "full beautify", "ZenPando_FullBeautify");
}

} // namespace

int KxController::slideCount() const
{
    return getSlideCount(sourcePresentation());
}

_Presentation* KxController::sourcePresentation() const
{
    return m_document ? m_document->sourcePresentation() : nullptr;
}

_Presentation* KxController::workingPresentation() const
{
    return m_document ? m_document->workingPresentation() : nullptr;
}

QVariantMap KxController::themeDatas() const
{
    return m_changeTheme && m_changeTheme->templateId() != 0 ? m_changeTheme->datas() : m_cachedThemeDatas;
}

_Presentation* KxController::usersSlides() const
{
    return m_former ? m_former.get() : sourcePresentation();
}

qint64 KxController::themeTemplateId() const
{
    return themeDatas().value("id").toLongLong();
}

void KxController::refreshSlideTypes()
{
    m_slideTypes.clear();
    for (int slideIndex = 1; slideIndex <= slideCount(); ++slideIndex) {
        QString type;
        getSlideType(workingSlide(slideIndex), &type);
        m_slideTypes.append(type);
    }
}

QJsonObject KxController::recommendData(int slideIndex) const
{
    if (m_beautifyPass && !m_chosenRecommendations.contains(slideIndex))
        return m_beautifyPass->chosenRecommendation(slideIndex);
    return m_chosenRecommendations.value(slideIndex);
}

QString KxController::joinUsedIds(const QString& key) const
{
    QStringList ids;
    for (const QVariantMap& used : {themeDatas(), m_fontParams, m_colorParams})
        if (used.contains(key))
            ids.append(QString::number(used[key].toULongLong()));
    for (int slideIndex = 1; slideIndex <= slideCount(); ++slideIndex)
        if (const QJsonObject used = recommendData(slideIndex); used.contains(key))
            ids.append(QString::number(used[key].toInt()));
    return ids.join(';');
}

void KxController::fillIntegrityCheck(QVariantMap& result) const
{
    result.insert("integritycheckuuid", m_sessionUuid);
    result.insert("integritycheckvalue", joinUsedIds("id"));
}

QImage KxController::workingSlideThumbnail(int slideIndex, const QSize& size) const
{
    // Standard layouts only help a theme: nobody is to take them for a result.
    const bool isUsers =
        m_ground == Ground::StandardLayouts && !isRunning() && !m_changedSlides.contains(slideIndex - 1);
    if (isUsers)
        return sourceSlideThumbnail(slideIndex, size);
    _Slide* slide = size.isEmpty() ? nullptr : workingSlide(slideIndex);
    return slide ? drawing::paintSlide(*slide, size) : QImage();
}

QImage KxController::sourceSlideThumbnail(int slideIndex, const QSize& size) const
{
    _Slide* slide = size.isEmpty() ? nullptr : getSlideByIndex(usersSlides(), slideIndex);
    return slide ? drawing::paintSlide(*slide, size) : QImage();
}

void KxController::recognizeSlide(int slideIndex, const std::function<void(const QJsonObject&)>& callback)
{
    using proc::KxFullDocBeautifySingleService;
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() || failed(setGround(Ground::UsersOwn)))
        return callback({});
    auto* service = new KxFullDocBeautifySingleService(*m_document, {slideIndex, {}, nullptr, themeTemplateId()}, this);
    connect(service, &KxFullDocBeautifySingleService::skeletonGenerated, this, [service, callback] {
        service->deleteLater();
        service->disconnect();
        callback(service->currentSlideData());
    });
    if (service->startBeautify())
        return;
    service->disconnect();
    service->deleteLater();
    callback({});
}

bool KxController::hasAppliedThemeTemplate() const
{
    return getAppliedThemeTemplateId(getSlideByIndex(sourcePresentation(), 1)) != 0;
}

bool KxController::isReadOnly() const
{
    return sourcePresentation() && sourcePresentation()->isReadOnly();
}

HRESULT KxController::applyResult()
{
    const HRESULT code = m_document->applySlides({m_changedSlides.begin(), m_changedSlides.end()});
    return failed(code) || !m_document->appliedSlideIndexes().empty() ? code : E_FAIL;
}

bool KxController::applyToDocument()
{
    _Presentation* source = sourcePresentation();
    if (!source || isReadOnly())
        return false;
    KUndoTransactionGuard step(source->transactionTool(), fullBeautifyStep());
    step.setSuccess(succeeded(applyResult()));
    return succeeded(step.finish());
}

// Another file gets the whole document: the working copy lacks what belongs to no slide.
bool KxController::saveDocument(const QString& path, int format)
{
    _Presentation* source = sourcePresentation();
    if (!source || path.isEmpty() || !workingPresentation())
        return false;
    const _Presentation* shown = DocumentCollection::instance().findPresentationByFile(path);
    if (shown && shown != source)
        return false; // what its window shows would be gone
    if (shown == source) {
        std::unique_ptr<_Presentation> former = m_former ? nullptr : source->hiddenCopy();
        KUndoTransactionGuard step(source->transactionTool(), fullBeautifyStep());
        step.setSuccess(succeeded(applyResult()) && succeeded(source->saveAs(path, format)));
        if (failed(step.finish()))
            return false;
        source->setSaved(true); // the file was written within the step, which has only now become the document's state
        if (former)
            m_former = std::move(former);
        return true;
    }
    const std::unique_ptr<_Presentation> copy = source->hiddenCopy();
    if (!copy)
        return false;
    m_document->setSourcePresentation(copy.get());
    const bool ok = succeeded(applyResult()) && succeeded(copy->saveAs(path, format));
    m_document->setSourcePresentation(source);
    return ok;
}

} // namespace fulltext_beautify
