/*
 * Finds font groups by a style keyword at a web service and puts one of them on the whole
 * presentation. An apply has several stages: apply() posts for the group's file list,
 * onFilesKnown() hands the list to a KxUnitedFontAssistant for download, and only after the
 * download is the former result withdrawn and the new one applied. onApplyFinished() closes a run
 * that succeeds, and fail() reports one that does not. m_request and m_assistant tell which stage
 * is under way, and terminate() uses them to stop it.
 */
#include "zenpando/assistant/deck/fontfunc.h"

#include "host/document/presentation.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/theme/colorsfonts/united/kxunitedfontassistant.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonDocument>

#include <utility>

namespace
{

constexpr int resultCount = 12;
constexpr int platform = 8;
// Ten seconds, for the request for the group's files.
constexpr int timeoutMs = 10000;

} // namespace

FontFunc::~FontFunc()
{
    // The reply handlers hold a bare pointer to this object, so a request that is still open must
    // not outlive it. The assistant is a child and is deleted by QObject.
    if (KPomraNetWork* network = m_request ? getPomraNetWork() : nullptr)
        network->cancel(m_request);
}

QString FontFunc::requestUrl() const
{
    return KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/smart-font/api//search/v1/random";
}

// Each word is followed by a blank.
QString FontFunc::styleKeyword() const
{
    // The words come from "changefont", else from the action key, else the default is used. {"a",
    // "b"} gives "a b ". An action key that is present but empty still counts as a word, so the
    // default is not used and the result is a single blank.
    QStringList words = param("changefont").toStringList();
    if (words.isEmpty() && params().contains("action_key"))
        words.append(param("action_key").toString());
    if (words.isEmpty())
        words.append(QObject::tr("simple"));
    return words.join(' ') + ' ';
}

void FontFunc::requestPostBody()
{
    const QString keyword = styleKeyword();
    m_requestBody = {};
    // A lone blank, of size 1, means that there is no keyword; the request then goes out with an
    // empty body.
    if (keyword.size() > 1)
        m_requestBody = {
            {"keyword", keyword}, {"size", resultCount}, {"platform", platform}, {"hid", KDcInfoCDetail::getHdid()}};
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"), QStringLiteral("FontFunc::requestPostBody ") + keyword);
    emit request();
}

QString FontFunc::parse(const QJsonObject& reply)
{
    if (reply["data"].isNull() || reply["data"].isUndefined())
        return QStringLiteral("data is null");
    m_records = reply["data"]["records"].toArray().toVariantList();
    if (m_records.isEmpty())
        return QStringLiteral("records empty");
    // Result numbers are positions in m_records, which apply() and showResults() use as indexes.
    setResultCount(m_records.size());
    infoCollect().items = m_records;
    return apply(m_resultIds.first()) ? QString() : QStringLiteral("apply failed");
}

// True means only that the request for the files has been posted. Later failures arrive through
// fail(), not through the return value.
bool FontFunc::apply(int index)
{
    KPomraNetWork* network = getPomraNetWork();
    // The network is checked first, so that without one no apply is begun that nothing would end.
    if (!network || !beginApply(index))
        return false;

    const int group = m_records[index].toMap()["id"].toInt();
    const QJsonObject body{{"ids", QJsonArray{QJsonObject{{"id", group}}}},
                           {"rmsp", KPomraUtils::makeRmspValue(getModuleAppTag())}};
    const QVariantMap options{{"data", QJsonDocument(body).toJson(QJsonDocument::Compact)},
                              {"header", QVariantMap{{"Content-Type", "application/json"}}},
                              {"bRawData", true},
                              {"plgName", "zenpando"}};
    m_request = network->post(
        KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/download/download/adapter/v1/smart_font", options,
        KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(),
        [this, group](const QByteArray& reply) {
            // Cleared before going on, because a number other than 0 makes terminate() and the
            // destructor cancel a request, and this one is over.
            m_request = 0;
            onFilesKnown(group, reply);
        },
        [this](const ovpomraresnetwork::DownloadFailInfo& reason) {
            m_request = 0;
            fail(reason.errorMsg.isEmpty() ? QStringLiteral("download font error") : reason.errorMsg);
        },
        timeoutMs);
    return true;
}

void FontFunc::onFilesKnown(int group, const QByteArray& reply)
{
    QVariantList fonts;
    // A reply that is not valid JSON gives an empty document and so no entries, which ends in the
    // same error as an empty list.
    for (const QJsonValue file : QJsonDocument::fromJson(reply)["data"]["lists"].toArray())
        fonts.append(file["extra"].toVariant());
    if (fonts.isEmpty())
        return fail(QStringLiteral("lists is empty"));
    if (!presentation() || presentation()->slides().count() == 0)
        return fail(QStringLiteral("slide count is zero"));

    using Assistant = KxUnitedFontAssistant;
    m_assistant = new Assistant(this, presentation());
    connect(m_assistant, &Assistant::slideFontProcessing, this, [this](int done, int total) {
        showProgress(QObject::tr("Changing font(%1/%2pages)").arg(done).arg(total));
    });
    // The former result goes before the slides are looked at.
    const auto start = [this, assistant = m_assistant](int id) {
        const QPointer<Assistant> current(assistant);
        invokeCallback(CallState::Abandoned, params());
        if (current && current == m_assistant)
            current->startApply(id);
    };
    // Queued, so that the callback and the apply run after the assistant has returned from
    // emitting the signal.
    connect(m_assistant, &Assistant::downloadSuccess, this, start, Qt::QueuedConnection);
    connect(m_assistant, &Assistant::downloadError, this, [this] { fail(QStringLiteral("download font error")); });
    connect(m_assistant, &Assistant::applyFinished, this,
            [this](int, const QString& error) { onApplyFinished(error); });
    m_assistant->downloadGroupFonts(group, fonts);
}

void FontFunc::onApplyFinished(const QString& error)
{
    // The assistant reports a cancelled run as the error text "cancel"; that is an interruption
    // and not a failure.
    if (error == QLatin1String("cancel"))
        return onBeautifyInterrupted();
    if (!error.isEmpty())
        return fail(error);
    finishApply();
    // A click counts when m_isApplied is set or an action key started the call; other first
    // results are not reported.
    if (m_isApplied || !param("action_key").toString().isEmpty())
        reportFunctionClick(m_imageId, 1);
}

void FontFunc::fail(const QString& error)
{
    callbackUiRequestFailed(error);
}

void FontFunc::showResults(int defaultId)
{
    const auto pictureOf = [this](int id) { return m_records[id].toMap()["thumb_medium_url"].toString(); };
    sendCards(nextCards(pictureOf), localWords({"simple", "business", "cartoon", "chinese style", "little fresh"}),
              defaultId);
}

void FontFunc::terminate()
{
    // The number is set to 0 before cancel() runs, so a handler called from within it finds no
    // open request.
    if (KPomraNetWork* network = m_request ? getPomraNetWork() : nullptr)
        network->cancel(std::exchange(m_request, 0));
    if (KxUnitedFontAssistant* assistant = std::exchange(m_assistant, nullptr)) {
        // Disconnected before the changes are discarded, so that no signal from this reaches
        // onApplyFinished() or fail().
        assistant->disconnect(this);
        assistant->discardPendingChanges();
        assistant->deleteLater(); // it may be the one that calls
    }
}
