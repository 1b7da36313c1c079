#include "zenpando/online/matching/kxmatchrunner.h"

#include "host/document/slide.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/web/utils/service_urls.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{
constexpr int Timeout = 10000; // ms

const QString textSlide = QStringLiteral("text");
const QString contentsSlide = QStringLiteral("contents");

struct FeaturePath {
    const char* feature;
    const char* path;
    bool wantsAllParameters = false;
};

const FeaturePath featurePaths[] = {
    {"carousel", "/carousel"},
    {"smartlayout", "/smartlayout", true},
    {"collage", "/collage"},
    {"beautitable", "/beautitable"},
    {"beautivideo", "/beautivideo"},
    {"creativecrop", "/creativecrop"},
    {"texttodiagram", "/texttodiagram"},
    {"supporting", "/supporting"},
    {"multi", "/features/multi"},
    {"matchlayout", "/multi/matchlayout"},
    {"multi_commit", "/multi/commit"},
    {"multi_special", "/multi/special"},
    {"multisp_commit", "/multisp/commit"},
    {"multisp", "/features/multisp"},
};
const FeaturePath otherFeatures{"", "/features/v2", true};

const FeaturePath& pathOf(const QString& feature)
{
    const auto found = std::find_if(std::begin(featurePaths), std::end(featurePaths),
                                    [&](const FeaturePath& entry) { return feature == QLatin1String(entry.feature); });
    return found == std::end(featurePaths) ? otherFeatures : *found;
}

QJsonObject bodyOf(const QVariantMap& parameters, const QJsonObject& extra)
{
    QJsonObject body = QJsonObject::fromVariantMap(parameters);
    for (auto member = extra.begin(); member != extra.end(); ++member)
        body.insert(member.key(), member.value());
    return body;
}

void appendOnce(QJsonArray& list, const QString& text)
{
    if (!list.contains(text))
        list.append(text);
}
} // namespace

QString KxMatchRunner::featureUrl(const QString& feature)
{
    return makeApiUrl(ApiPath::Match, ApiProxy::Ai) + QLatin1String(pathOf(feature).path);
}

void KxMatchRunner::request(QNetworkAccessManager* manager, const MatchQuestion& question, _Slide& slide, int page,
                            const QString& documentId)
{
    QVariantMap parameters = question.parameters;
    parameters.insert(QStringLiteral("page"), page);
    if (pathOf(question.feature).wantsAllParameters) {
        parameters.insert(QStringLiteral("docid"), documentId);
    } else {
        parameters.remove(QStringLiteral("slideInfoJson"));
        parameters.remove(QStringLiteral("features"));
    }
    QJsonObject body = bodyOf(parameters, question.extra);

    const UsedIds used =
        collectUsedIds(currentRecognition().slideType(slide.id()), collectNeighbourSlideTemplateInfo(&slide));
    body.insert(QLatin1String("used_ids"), used.templates);
    if (!used.assemblyLayouts.isEmpty())
        body.insert(QLatin1String("usedAsmbLayoutMbIds"), used.assemblyLayouts);
    init(question.entrance, manager, featureUrl(question.feature), Timeout, body, question.requestId);
}

KxMatchRunner::UsedIds KxMatchRunner::collectUsedIds(const QString& slideType, const QVariantList& neighbours)
{
    UsedIds used;
    const auto addAssemblyLayout = [&](const QVariantMap& info) {
        if (const QString id = info.value("chipXid").toString(); !id.isEmpty())
            appendOnce(used.assemblyLayouts, id);
    };
    const auto templateId = [](const QVariantMap& info, const char* category, const char* number) {
        return info.value(QLatin1String(category)).toString() + info.value(QLatin1String(number)).toString();
    };

    if (slideType == textSlide) {
        for (const QVariant& neighbour : neighbours) {
            const QVariantMap info = neighbour.toMap();
            if (info.isEmpty())
                continue;
            appendOnce(used.templates, templateId(info, "cat", "tdx"));
            addAssemblyLayout(info);
        }
        return used;
    }

    // Of each kind of slide the nearest counts, so it comes last.
    QMap<QString, QString> nearest;
    for (auto neighbour = neighbours.rbegin(); neighbour != neighbours.rend(); ++neighbour) {
        const QVariantMap info = neighbour->toMap();
        addAssemblyLayout(info);
        const QString type = info.value("slideType").toString();
        const bool hasMasterOfItsOwn = type == textSlide || type == contentsSlide;
        const QString id =
            hasMasterOfItsOwn ? templateId(info, "masterCat", "masterTdx") : templateId(info, "cat", "tdx");
        if (!type.isEmpty() && !id.isEmpty())
            nearest.insert(type, id);
    }
    for (const QString& type :
         {QStringLiteral("title"), QStringLiteral("endPage"), QStringLiteral("sectionTitle"), contentsSlide, textSlide})
        if (nearest.contains(type))
            appendOnce(used.templates, nearest.value(type));
    return used;
}

KxMultiMatchRunner::KxMultiMatchRunner(QObject* parent)
    : KxRunnerBase(parent)
{
    sendAsUser();
}

void KxMultiMatchRunner::request(QNetworkAccessManager* manager, const MatchQuestion& question, int timeoutMs,
                                 const std::vector<int>& pages)
{
    m_pages = pages;
    m_feature = question.feature;
    init(question.entrance, manager, KxMatchRunner::featureUrl(question.feature), timeoutMs,
         bodyOf(question.parameters, question.extra), question.requestId);
}

void KxSpecialPageMatchRunner::request(QNetworkAccessManager* manager, const MatchQuestion& question, int page)
{
    m_page = page;
    init(question.entrance, manager, KxMatchRunner::featureUrl(question.feature), Timeout,
         bodyOf(question.parameters, question.extra), question.requestId);
}
