// Reports what becomes of a request to the assistant: asked, answered, used, changed, given up.
#pragma once

#include "zenpando/copilot/channel/copilot_messages.h"

#include <QHash>

#include <memory>

namespace copilot_info_collect
{

// One for each call of a function. Its owner keeps the results here that the user sees.
class ICopilotInfoCollect
{
public:
    virtual ~ICopilotInfoCollect() = default;

    virtual void reportCreateRequest(const RErazodoFuncRequest& request) = 0;
    virtual void reportFinishRequest(const ovcopilot::RErazodoIpcResult& reply) = 0; // only the last reply counts
    virtual void reportDiscontinue() = 0;
    virtual void reportAnswerUse(const QString& actionKey, const QString& contentDetail) = 0;
    // Both take the arguments of the call, and with them "infocollect_action_key", "infocollect_lastSuccessId" (which
    // result), "infocollect_result" (whether it went well) and for designs of slides "infocollect_curSource".
    virtual void reportResult(const QVariantMap& info, quint32 flags) = 0;
    virtual void reportFunctionClick(const QVariantMap& info, int result) = 0; // 1 went well; 0 and 2 didn't
    virtual void reportFailure() = 0;                                          // the service refuses the content
    virtual void setExtraParams(const QHash<QString, QString>&) {}             // for the next event alone

    void setSessionInfo(const QVariantMap& arguments); // of the call

    QVariantList items; // JSON objects
    QString funcCode;
    QString chatSessId;
    QString taskId;
    QString requestContent;
};

// For reportResult: other results were looked at, the request was adjusted, neither is to be said.
enum ResultFlag : quint32 { ChangedUse = 1, AdjustedUse = 2, WithoutUse = 0x100000 };

class KPandoCopilotInfoCollect : public ICopilotInfoCollect
{
public:
    void reportCreateRequest(const RErazodoFuncRequest& request) override;
    void reportFinishRequest(const ovcopilot::RErazodoIpcResult& reply) override;
    void reportDiscontinue() override;
    void reportAnswerUse(const QString& actionKey, const QString& contentDetail) override;
    void reportResult(const QVariantMap& info, quint32 flags) override;
    void reportFunctionClick(const QVariantMap& info, int result) override;
    void reportFailure() override;
    void setExtraParams(const QHash<QString, QString>& pairs) override { m_extraParams = pairs; }

private:
    using Fields = QHash<QString, QString>;
    Fields callFields() const; // which function, session and request
    QString contentDetail(const QVariantMap& info, quint32 flags) const;
    void post(const QString& event, Fields fields);

    Fields m_extraParams;
};

std::unique_ptr<ICopilotInfoCollect> createInfoCollect();

} // namespace copilot_info_collect
