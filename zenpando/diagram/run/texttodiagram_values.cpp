#include "zenpando/diagram/run/texttodiagram_values.h"

#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/document/base/feature_parameters.h"

namespace
{

constexpr int parameters = 59733;

} // namespace

QString outcomeName(quint32 code)
{
    static const QHash<quint32, QString> names{
        {AccessRefused, "certificate_error"}, {NetworkFailed, "net_error"},      {TextMissing, "text_missing"},
        {TextTooLong, "text_exceeded"},       {TextRejected, "censor_error"},    {TextNotParsed, "parse_error"},
        {AssistantFailed, "call_llm_error"},  {RefineFailed, "refine_error"},    {NothingMatches, "search_error"},
        {FetchFailed, "download_error"},      {ApplyFailed, "beautify_error"},
    };
    return names.value(code, QStringLiteral("other_error"));
}

QString aiAccessStateName(int state)
{
    static const QHash<int, QString> names{
        {-1, "invoke_failed"},
        {2001, "user_banned"},
        {2101, "user_uncertified_and_agreement_unsigned"},
        {2102, "user_uncertified"},
        {2103, "agreement_unsigned"},
        {2106, "login_required"},
    };
    return names.value(state, QStringLiteral("undefined"));
}

bool textToDiagramLLMEnabled()
{
    return jsonBool(parameters, QStringLiteral("isEnableLLM"), false);
}

bool changesOnDialog()
{
    return jsonBool(parameters, QStringLiteral("isChangeOnDialog"), false);
}

int textToDiagramMaxWordCount()
{
    return jsonInt(parameters, QStringLiteral("maxWordCount"), 1000);
}

int maxMatchCount()
{
    return jsonInt(parameters, QStringLiteral("maxMatchCount"), 10);
}

QString textToDiagramModel()
{
    return jsonString(parameters, QStringLiteral("LLMModel"), QStringLiteral("minimax"));
}

void postReportEvent(const QString& name, const ReportInfo& base, const ReportInfo& own)
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!collector)
        return;
    ReportInfo fields = base;
    for (auto pair = own.begin(); pair != own.end(); ++pair)
        fields.insert(pair.key(), pair.value());
    collector->postGeneralEvent(name, fields);
}

void logTextToDiagram(const QString& text)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando texttodiagram"), text);
}
