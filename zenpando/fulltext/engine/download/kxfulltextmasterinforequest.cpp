/*
 * Asks the service for the master types of a slide's design and builds the design info from them.
 * Every request has a runner of its own. The indexes of the designs come from that runner and only
 * the types from the answer, so a failed service costs the types but not the designs.
 */
#include "zenpando/fulltext/engine/download/kxfulltextmasterinforequest.h"

#include "host/document/presentation.h"
#include "host/net/networkmanager.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/online/matching/kxmasterinforunner.h"

#include <QJsonArray>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

QMap<QString, int> masterTypesOf(const QJsonDocument& answer)
{
    QMap<QString, int> types;
    // The key joins category and number: "custom" and 12 give "custom12". Of two entries with one
    // key the later counts, and an answer that isn't "ok" gives an empty map.
    for (const QJsonValue design : answer["result"] == "ok" ? answer["data"].toArray() : QJsonArray())
        if (const QString category = design["cat"].toString(); !category.isEmpty())
            types.insert(category + QString::number(design["tdx"].toInt()), design["masterType"].toInt());
    return types;
}

} // namespace

kxFullTextMasterInfoRequest::kxFullTextMasterInfoRequest(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager(this))
{
}

HRESULT kxFullTextMasterInfoRequest::request(_Presentation& presentation, int slideIndex)
{
    // The host counts slides from 1, so index 0 asks for item 1.
    _Slide* slide = presentation.slides().item(slideIndex + 1);
    if (!slide)
        return E_FAIL;
    auto* runner = new KxMasterInfoRunner(this);
    // The presentation is held by reference only. The life token tells whether it still exists
    // when the answer comes, and must be asked before the reference is used.
    const auto answer = [this, runner, &presentation, life = presentation.transactionTool().life()](
                            RunnerResult result, const QJsonDocument& document) {
        runner->release();
        const QVariantMap& indexes = runner->designIndexes();
        if (indexes.isEmpty() || life.expired())
            return emit masterInfoRequestFinished(false, {});
        const auto types = result == RunnerResult::Success ? masterTypesOf(document) : QMap<QString, int>();
        emit masterInfoRequestFinished(true,
                                       KxSmartBeautifyService::buildDesignInfo(indexes, types, &presentation, false));
    };
    connect(runner, &KxRunnerBase::done, this, answer, Qt::QueuedConnection); // it may answer inside the call
    runner->request(QStringLiteral("multibeautify"), &presentation, slide, m_network,
                    KxMasterInfoRunner::Scope::OnlySlide);
    return S_OK;
}
