// What the page asks of the run.
#include "zenpando/fulltext/window/steps/kxcontroller.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/fulltext/window/steps/beautifysingleslideproc.h"
#include "zenpando/fulltext/window/steps/changethemeproc.h"

#include "host/drawing/slidepainter.h"

using namespace BEAUTIFYDOCUMENT;

namespace fulltext_beautify
{

// Zero without a deck. Loops over the slides then do nothing, and checks of the form "1 to
// slideCount()" turn every number away.
int KxController::slideCount() const
{
    return m_deck ? m_deck->slideCount() : 0;
}

_Presentation* KxController::sourcePresentation() const
{
    return m_deck ? m_deck->source() : nullptr;
}

_Presentation* KxController::workingPresentation() const
{
    return m_deck ? m_deck->working() : nullptr;
}

QVariantMap KxController::themeDatas() const
{
    // A theme pass without a template id does not count. Then the data of the last finished theme
    // are given, so its id can still be asked for when no pass holds one.
    return m_changeTheme && m_changeTheme->templateId() != 0 ? m_changeTheme->datas() : m_cachedThemeDatas;
}

qint64 KxController::themeTemplateId() const
{
    return themeDatas().value("id").toLongLong();
}

QJsonObject KxController::recommendData(int slideIndex) const
{
    // An entry of the controller's own wins over what the pass chose. Without a pass, a slide that
    // has no entry gives an empty object.
    if (m_beautifyPass && !m_chosenRecommendations.contains(slideIndex))
        return m_beautifyPass->chosenRecommendation(slideIndex);
    return m_chosenRecommendations.value(slideIndex);
}

QString KxController::joinUsedIds(const QString& key) const
{
    // The order is theme, fonts, colours, then the slides from 1 on. What lacks the key is left
    // out and duplicates stay: theme 7, no fonts, colours 9 and design 12 on slides 1 and 3 give
    // "7;9;12;12".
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
    if (m_deck && m_deck->isOnlyPrepared(slideIndex - 1) && !isRunning())
        return sourceSlideThumbnail(slideIndex, size);
    _Slide* slide = m_deck && !size.isEmpty() ? m_deck->slide(slideIndex - 1) : nullptr;
    return slide ? drawing::paintSlide(*slide, size) : QImage();
}

QImage KxController::sourceSlideThumbnail(int slideIndex, const QSize& size) const
{
    _Slide* slide = m_deck && !size.isEmpty() ? m_deck->usersSlide(slideIndex - 1) : nullptr;
    return slide ? drawing::paintSlide(*slide, size) : QImage();
}

void KxController::recognizeSlide(int slideIndex, const std::function<void(const QJsonObject&)>& callback)
{
    using proc::KxFullDocBeautifySingleService;
    // m_deck may be dereferenced at the end of this condition because without a deck slideCount()
    // is 0, and the range check has returned by then. Whoever is turned away still gets an answer,
    // an empty object.
    if (!canChange() || slideIndex < 1 || slideIndex > slideCount() ||
        failed(m_deck->setGround(WorkingDeck::Ground::UsersOwn)))
        return callback({});
    // The empty second value has the slide recognised anew, and without a list of chosen templates
    // no neighbour's design is considered.
    auto* service =
        new KxFullDocBeautifySingleService(m_deck->document(), {slideIndex, {}, nullptr, themeTemplateId()}, this);
    connect(service, &KxFullDocBeautifySingleService::skeletonGenerated, this, [service, callback] {
        // deleteLater() deletes only in a later turn, so the slide's data can still be read below.
        // Disconnecting before the callback keeps a repeated signal from answering twice.
        service->deleteLater();
        service->disconnect();
        callback(service->currentSlideData());
    });
    if (service->startBeautify())
        return;
    // Nothing got under way, so the callback is answered here. The signal is cut off first, or it
    // could answer a second time.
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

} // namespace fulltext_beautify
