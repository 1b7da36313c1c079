/*
 * Decides whether the user may be asked for feedback, opens the question and sends the answer.
 * startConfigRequest clears the state of the last dialog and asks for the configuration; if enough
 * time has passed since the last survey, a second request asks for the limits and sets the two
 * flags that permit a survey. Until both answers have come in well the flags stay false, so a
 * failed request means no survey. showSurvey records the time and connects the dialog to
 * sendAnswer, which adds file ids and the function name before posting.
 */
#include "zenpando/fulltext/survey/kxuserfeedbackcontroller.h"

#include "host/runtime/settings.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/fulltext/survey/kxuserfeedbackdialog.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include <QNetworkAccessManager>

namespace
{

constexpr int timeoutMs = 2000;

const QString Entrance = QStringLiteral("multibeautify");
const QString SettingsKey = QStringLiteral("userfeedback_cfg");
const QString LastTimeKey = QStringLiteral("lastShowDialogTime");

QJsonObject clientBody()
{
    return {{"appId", "quarx_pc"}, {"protocolVersion", "1.0"}, {"clientVersion", getClientVersion()}};
}

bool isOk(const QJsonObject& answer)
{
    return answer["result"] == QLatin1String("ok");
}

// The setting is a JSON object kept as text. Missing or unreadable text parses to an empty object,
// and that, like a value that is not a number, gives -1, the mark for never.
qint64 readLastShowTime()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(getModuleAppTag());
    const QJsonObject record = QJsonDocument::fromJson(settings.value(SettingsKey).toString().toUtf8()).object();
    return record.contains(LastTimeKey) ? qint64(record[LastTimeKey].toDouble(-1)) : -1;
}

void saveLastShowTime(qint64 time)
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(getModuleAppTag());
    const QJsonObject record{{LastTimeKey, time}};
    settings.setValue(SettingsKey, QString::fromUtf8(QJsonDocument(record).toJson(QJsonDocument::Compact)));
}

} // namespace

void KxUserFeedBackConfigRunner::requestConfig(QNetworkAccessManager* manager)
{
    get(manager, getDomainUrlWithPath(QStringLiteral("apimdquarx"), QStringLiteral("/easy/pandov3/fetch/config")),
        timeoutMs);
}

KxUserFeedBackParamRunner::KxUserFeedBackParamRunner(QObject* parent)
    : KxRunnerBase(parent)
{
    sendAsUser();
}

void KxUserFeedBackParamRunner::requestLimit(QNetworkAccessManager* manager)
{
    init(Entrance, manager, makeApiUrl(ApiPath::MultiDistributeLimit, ApiProxy::Ai), timeoutMs, clientBody(), {});
}

void KxUserFeedBackParamRunner::submitFeedback(QNetworkAccessManager* manager, const QJsonObject& answer)
{
    QJsonObject body = answer;
    const QJsonObject client = clientBody();
    // Inserted after the answer's own fields, so on an equal key the client's value replaces the
    // one from the dialog.
    for (auto entry = client.begin(); entry != client.end(); ++entry)
        body.insert(entry.key(), entry.value());
    body.insert("clientType", "personal");
    body.insert("pluginVersion", getPluginVersion().isEmpty() ? getClientVersion() : getPluginVersion());
    init(Entrance, manager, makeApiUrl(ApiPath::MultiFeedback, ApiProxy::Ai), timeoutMs, body, {});
}

KxUserFeedBackController::KxUserFeedBackController(QObject* parent)
    : QObject(parent)
    , m_network(new QNetworkAccessManager(this))
{
}

KxUserFeedBackController* ZenPandoManager::getUserFeedBackController()
{
    return service<KxUserFeedBackController>([] { return new KxUserFeedBackController; });
}

// Sends one request through a new runner and passes the "data" object of a good answer to then.
// The new runner takes the place of the last one in m_question; an older request still runs to its
// end, but its answer is dropped, so a dialog never gets the answer meant for the one before.
template<class Runner, class Ask, class Then>
void KxUserFeedBackController::ask(Ask send, Then then)
{
    auto* runner = new Runner(this);
    m_question = runner;
    connect(runner, &KxRunnerBase::done, this,
            [this, runner, then](BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer) {
                // Compared before release(): m_question is a QPointer and would turn null if the
                // runner were deleted first.
                const bool isPresent = m_question == runner;
                runner->release();
                if (isPresent && result == BEAUTIFYDOCUMENT::RunnerResult::Success && isOk(answer.object()))
                    then(answer.object()["data"].toObject());
            });
    // Sent only after the connection is made, so that even an immediate done signal is heard. The
    // call happens before ask returns, which lets callers capture locals by reference in send.
    send(*runner);
}

void KxUserFeedBackController::startConfigRequest()
{
    // Belongs to the dialog before. The last show time is kept, as it holds across dialogs.
    m_file = m_result = {};
    m_useFunc.clear();
    m_showAfterFinish = m_showAfterQuit = m_isApplied = false;
    ask<KxUserFeedBackConfigRunner>([this](auto& runner) { runner.requestConfig(m_network); },
                                    [this](const QJsonObject& data) { onConfig(data); });
}

void KxUserFeedBackController::onConfig(const QJsonObject& data)
{
    const QJsonObject feedback = data["feedback"].toObject();
    // A switch that is off or missing gives an interval of 0, which ends the matter before the
    // settings are read or the limits requested.
    const qint64 interval = feedback["switch"].toBool() ? qint64(feedback["AskCircle"].toDouble()) : 0;
    if (interval <= 0)
        return;
    // The settings are read once. After that the value in memory serves, which showSurvey keeps up
    // to date.
    if (!std::exchange(m_isLastShowTimeRead, true))
        m_lastShowTime = readLastShowTime();
    // With an interval of 86400 and a last survey at 1000000, a survey is possible from 1086401
    // on; at exactly 1086400 it is still too early. A user never asked before passes at once.
    if (m_lastShowTime != -1 && qint64(currentSecsSinceEpoch()) - m_lastShowTime <= interval)
        return;
    ask<KxUserFeedBackParamRunner>([this](auto& runner) { runner.requestLimit(m_network); },
                                   [this](const QJsonObject& answer) { onLimit(answer); });
}

void KxUserFeedBackController::onLimit(const QJsonObject& data)
{
    // A missing field counts as exceeded, so an incomplete answer withholds the survey.
    m_showAfterFinish = !data["finish_exceed"].toBool(true);
    m_showAfterQuit = !data["quit_exceed"].toBool(true);
}

void KxUserFeedBackController::setFileId(const QString& id, int type)
{
    m_file = {id, type};
}

void KxUserFeedBackController::setBeaFileId(const QString& id, int type)
{
    m_result = {id, type};
}

void KxUserFeedBackController::showSurvey()
{
    auto* survey = new KxUserFeedBackDialog(currentMainWindow(), !m_isApplied);
    connect(survey, &KxUserFeedBackDialog::sendData, this, &KxUserFeedBackController::sendAnswer);
    // The time counts from showing, not from answering: closing the survey without a word starts
    // the interval as well.
    m_lastShowTime = currentSecsSinceEpoch();
    m_isLastShowTimeRead = true;
    saveLastShowTime(m_lastShowTime);
    EventArgs values = makeEventArgs({{"popup_type", "survey"}});
    postTelemetryEvent("zq_fulltextbeauty_popup_show", values);
}

void KxUserFeedBackController::sendAnswer(bool uploadFiles, QJsonObject answer)
{
    EventArgs values = makeEventArgs({{"btn_name", "survey_submit"}});
    postTelemetryEvent("zq_fulltextbeauty_button_click", values);
    // Without consent, or without an id, the key is still sent but empty, and its "Type" key is
    // left out. With id "x" and type 2 the answer gets fileId "x" and fileIdType 2.
    const auto insert = [&](const QString& key, const FileId& file) {
        const bool isSent = uploadFiles && !file.id.isEmpty();
        answer.insert(key, isSent ? file.id : QString());
        if (isSent)
            answer.insert(key + "Type", file.type);
    };
    insert("fileId", m_file);
    insert("beaFileId", m_result);
    answer.insert("useFunc", uploadFiles ? m_useFunc : QString());
    // Nothing waits for the outcome; the dialog has already moved on to its thanks.
    ask<KxUserFeedBackParamRunner>([&](auto& runner) { runner.submitFeedback(m_network, answer); },
                                   [](const QJsonObject&) {});
}
