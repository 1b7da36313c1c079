/*
 * Keeps one function current at a time and carries its request to the network and the answer back.
 * request() ends the former function, makes a new one and starts it; its request signal leads to
 * innerRequest(), which posts the body, and the finished signal of m_request leads to onReply(),
 * which lets the function parse the answer. A text that parse() returns goes back to the function
 * as a failure. The user's later wishes go to the same function through m_currentFunc, which is
 * null when there is none.
 */
#include "zenpando/assistant/core/kpomraservice.h"

#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>
#include <QNetworkReply>
#include <QNetworkRequest>
#include <QUrlQuery>

using Func = AiBeautifyFunc;

KPomraService::KPomraService(QObject* parent)
    : QObject(parent)
{
    connect(&m_request, &LatestRequest::finished, this, &KPomraService::onReply);
}

KPomraService::~KPomraService() = default;

void KPomraService::setCurrentFunc(Func* function)
{
    m_currentFunc = function;
    // Queued, so the post is made from the event loop, after the code that emitted the signal has
    // returned.
    connect(function, &Func::request, this, &KPomraService::innerRequest, Qt::QueuedConnection);
}

bool KPomraService::request(int type, const ChatCall& call, bool silent)
{
    // This comes before createFunc(), so an unknown type ends the former function too, though the
    // answer is false.
    release();
    Func* function = createFunc(type, call);
    if (!function)
        return false;
    setCurrentFunc(function);
    function->setSilent(silent);
    function->start();
    return true;
}

bool KPomraService::apply(int type, const ChatCall& call)
{
    return isCurrent(type) && m_currentFunc->switchResult(call);
}

bool KPomraService::retry(int type)
{
    if (!isCurrent(type))
        return false;
    m_currentFunc->start();
    return true;
}

bool KPomraService::changeImage()
{
    if (!m_currentFunc)
        return false;
    // This pointer stays with the one function even if showResults() leads to another becoming
    // current, and turns null if the function is deleted.
    const QPointer<Func> function = m_currentFunc;
    function->setState(CallState::ChangingImages);
    function->showResults();
    if (function) {
        function->addReportFlags(copilot_info_collect::ChangedUse);
        function->reportFunctionClick(-1, 1, QStringLiteral("change"));
    }
    return true;
}

void KPomraService::release()
{
    m_request.cancel();
    if (!m_currentFunc)
        return;
    // Disconnected first, so nothing that terminate() emits comes back here. terminate() may also
    // delete the function, hence the second check.
    m_currentFunc->disconnect(this);
    m_currentFunc->terminate();
    if (m_currentFunc)
        m_currentFunc->deleteLater(); // it may be the one who calls
    m_currentFunc.clear();
}

void KPomraService::abandon()
{
    if (!m_currentFunc)
        return;
    m_request.cancel();
    // Unlike release(), this leaves m_currentFunc set; only discard() may end the function, so it
    // is checked before the report.
    const QPointer<Func> function = m_currentFunc;
    function->setState(CallState::Abandoned);
    function->discard();
    if (function)
        function->reportResult(QStringLiteral("abandon"), -1, true);
}

void KPomraService::reportResult(const QString& actionKey)
{
    if (m_currentFunc)
        m_currentFunc->reportResult(actionKey, -1, true);
}

int KPomraService::rewindResultPage()
{
    if (m_currentFunc)
        m_currentFunc->rewindResultPage();
    return 0;
}

void KPomraService::downloadFonts(const ChatCall& call)
{
    if (!m_currentFunc) {
        Func* function = createFunc(Func::Fonts, call);
        if (!function)
            return;
        setCurrentFunc(function);
        // Takes a copy of the call, because the download can end long after this method has
        // returned. The receiver's method is found by name, so it must be a slot or invokable.
        const auto answer = [call](bool ok) {
            if (call.receiver)
                QMetaObject::invokeMethod(call.receiver, call.method.toLatin1().constData(), Qt::DirectConnection,
                                          Q_ARG(bool, ok));
        };
        connect(function, &Func::downloadFontSuccess, this, [answer] { answer(true); });
        connect(function, &Func::downloadFontFailure, this, [answer] { answer(false); });
    }
    m_currentFunc->downloadFonts();
}

// --- the request ---

// An older one that is still under way counts no more.
void KPomraService::innerRequest()
{
    constexpr int mostResults = 20;
    constexpr int patience = 10000; // ms
    // A queued call is still delivered after release() has disconnected the function, and then
    // there may be none.
    if (!m_currentFunc)
        return;
    QUrl url(m_currentFunc->requestUrl());
    // Starts from the query that the URL already has, so its own parameters are kept beside the
    // new one.
    QUrlQuery query(url);
    query.addQueryItem(QStringLiteral("rmsp"), KPomraUtils::makeRmspValue(QString::fromLatin1(getModuleAppTag())));
    url.setQuery(query);
    QNetworkRequest request(url);
    m_currentFunc->setHeaders(request);
    QJsonObject body = m_currentFunc->requestBody();
    body["limit"] = mostResults;
    m_request.post(request, QJsonDocument(body).toJson(), patience);
}

void KPomraService::onReply(int error, const QByteArray& body)
{
    if (!m_currentFunc)
        return;
    if (error != QNetworkReply::NoError)
        return m_currentFunc->callbackUiRequestFailed(
            error == QNetworkReply::TimeoutError ? QStringLiteral("Timeout") : QStringLiteral("NetworkError"));
    const QPointer<Func> function = m_currentFunc;
    // A body that is no JSON object becomes an empty one, so parse() has to cope with missing
    // keys: ChangeSkinFunc then answers "data is null".
    const QString problem = function->parse(QJsonDocument::fromJson(body).object());
    if (function && !problem.isEmpty())
        function->callbackUiRequestFailed(problem);
}
