#include "zenpando/copilot/channel/copilot_rawrequest.h"

namespace
{

QJsonObject toJson(const RErazodoRef& ref)
{
    return {{"id", ref.id},
            {"type", ref.type},
            {"content", QJsonObject{{"content_type", ref.contentType}, {"content", ref.content}}},
            {"file", QJsonObject{{"group_id", ref.groupId},
                                 {"file_id", ref.fileId},
                                 {"file_url", ref.fileUrl},
                                 {"file_name", ref.fileName},
                                 {"file_type", ref.fileType},
                                 {"ext", ref.ext}}},
            {"attrs", ref.attrs}};
}

} // namespace

QJsonObject RErazodoV5Request::toJson() const
{
    QJsonArray references;
    for (const RErazodoRef& ref : refs)
        references.append(::toJson(ref));
    const QJsonObject said{{"role", message.role}, {"content_type", message.contentType}, {"content", message.content}};
    const QJsonObject attributes{
        {"id", attr.id}, {"version", attr.version}, {"type", attr.type}, {"metadata", attr.metadata}};
    QJsonObject body{
        {"business_info",
         QJsonObject{{"billing_info", QJsonObject{{"product_name", businessInfo.productName},
                                                  {"intention_code", businessInfo.intentionCode}}},
                     {"audit_info", QJsonObject{{"scene", businessInfo.scene}, {"from", businessInfo.from}}}}},
        {"session_info",
         QJsonObject{{"session_id", sessionId}, {"message", said}, {"refs", references}, {"attr", attributes}}}};
    const QJsonObject extra = extraFields();
    for (auto field = extra.begin(); field != extra.end(); ++field)
        body[field.key()] = *field;
    return body;
}

ovcopilot::RErazodoIpcArg makeRawRequestArg(const RErazodoV5Request* request, const QJsonObject& extra,
                                            const QString& apiPath, const QString& apiMethod, bool usesHttp)
{
    QJsonObject options = RErazodoIpcOptions{.usesHttp = usesHttp, .apiPath = apiPath, .apiMethod = apiMethod}.toJson();
    options["enable_v5"] = true;
    for (auto option = extra.begin(); option != extra.end(); ++option)
        options[option.key()] = *option;
    return {"__request__", {{"data", request ? request->toJson() : QJsonObject()}, {"ext", options}}};
}
