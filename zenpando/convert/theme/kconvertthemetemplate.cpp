#include "zenpando/convert/theme/kconvertthemetemplate.h"

#include "host/addons/kpomraaccount.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"
#include "host/runtime/appinfo.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/pomra/khttpaccesssseventsaccess.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>

namespace doc_to_theme
{

namespace
{

constexpr int silenceMs = 120000; // after which nothing more is expected
constexpr int good = 200;

QJsonObject bodyFor(const ThemeSource& source)
{
    QJsonObject body{{"rmsp", KPomraUtils::makeRmspValue("kpandocopilot")},
                     {"gen_thumb", true},
                     {"thumb", QJsonObject{{"width", 1920}, {"height", 1080}}},
                     {"slides_prefix_n", source.leadingSlides},
                     {"slides_suffix_n", source.trailingSlides}};
    if (source.isCloudFile()) {
        body["cloud_file_id"] = source.cloudFileId;
        body["cloud_file_group_id"] = source.cloudGroupId;
    } else {
        body["user_pptx_object_key"] = source.objectKey;
    }
    return body;
}

} // namespace

KConvertThemeTemplate::KConvertThemeTemplate(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager(this))
{
}

KConvertThemeTemplate::~KConvertThemeTemplate() = default;

bool KConvertThemeTemplate::start(const ThemeSource& source)
{
    detach();
    if (source.objectKey.isEmpty() && !source.isCloudFile())
        return false;
    QNetworkRequest request(QUrl(getDomainUrlWithPath("pomraapiquarx", "/beautify/service/task/convertthemetemplate")));
    request.setRawHeader("Accept", "text/event-stream");
    request.setRawHeader("X-Client-Entrance", "aigc");
    request.setRawHeader("X-Client-Type", "pcpando");
    request.setRawHeader("X-Client-Version", ovrt::info::version().toUtf8());
    request.setHeader(QNetworkRequest::ContentTypeHeader, "application/json");
    const KPomraAccount* account = getPomraAccount();
    if (const auto* login = account ? account->loginProvider() : nullptr) // signed out there is none
        login->setRequestHeaders(request);

    m_reply = m_network->post(request, QJsonDocument(bodyFor(source)).toJson());
    m_access = std::make_unique<KCommonHttpAccess>(m_reply, QString(), silenceMs);
    connect(m_reply, &QNetworkReply::readyRead, this, &KConvertThemeTemplate::onReadyRead);
    connect(m_access.get(), &KCommonHttpAccess::done, this, &KConvertThemeTemplate::onFinished);
    m_access->go();
    return true;
}

void KConvertThemeTemplate::stop()
{
    detach();
}

void KConvertThemeTemplate::detach()
{
    if (m_reply)
        m_reply->disconnect(this);
    m_reply = nullptr;
    if (!m_access)
        return;
    m_access->disconnect(this);
    m_access.release()->deleteLater(); // it may be the sender
}

void KConvertThemeTemplate::onReadyRead()
{
    m_access->startTimer();
    if (m_reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() != good)
        return; // its end tells
    const QStringList events = takeServerEvents(*m_reply);
    for (const QString& event : events)
        if (m_reply) // a listener may stop the run
            handleResponse(event);
}

// A last event may come without the end of its line.
void KConvertThemeTemplate::onFinished()
{
    const int status = m_reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (m_access->isTimeout())
        return fail(QNetworkReply::TimeoutError, "qNetwork error");
    if (m_access->isNetworkError() || status != good)
        return fail(status, "qNetwork error");
    const QList<QByteArray> rest = m_access->rawResult().split('\n');
    for (const QByteArray& line : rest)
        if (m_reply && line.startsWith("data:"))
            handleResponse(QString::fromUtf8(line.mid(5)));
    if (m_reply)
        fail(0, "the answer is not complete");
}

void KConvertThemeTemplate::handleResponse(const QString& event)
{
    const QJsonObject told = QJsonDocument::fromJson(event.toUtf8()).object();
    if (told.isEmpty())
        return;
    static const QStringList stageEnds{"recognize_finish", "extract_finish", "export_finish", "finish"};
    const QString type = told["type"].toString();
    if (told.contains("error_msg") || told["msg"].toString() != "success" ||
        (stageEnds.contains(type) && told["result"].toString() != "ok"))
        return fail(told["code"].toInt(), told["msg"].toString());

    const QJsonObject data = told["data"].toObject();
    if (type == "recognize_finish") {
        emit sigExtractFinish();
    } else if (type == "extract_progressing_color") {
        emit sigGenarateColorFinish();
    } else if (type == "extract_progressing_font") {
        emit sigGenarateFontFinish();
    } else if (type == "export_result_file") {
        emit sigExportingFileFinish(data["file_url"].toString());
    } else if (type == "export_finish") {
        emit sigExportFinished(data, QString::fromUtf8(m_reply->rawHeader("x-request-id")));
    } else if (type == "finish") {
        detach();
        emit sigSucceed();
    }
}

void KConvertThemeTemplate::fail(int code, const QString& message)
{
    detach();
    emit sigFaild(code, message);
}

} // namespace doc_to_theme
