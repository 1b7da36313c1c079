// What goes to the assistant and comes back, and what is reported of it.
#include "zenpando/copilot/channel/copilot_rawrequest.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/copilot/channel/kxpandocopilotagent.h"
#include "zenpando/copilot/channel/pandoaigcproxy.h"
#include "zenpando/online/standin_test.h"

#include "host/runtime/hostconfig.h"
#include "host/runtime/kdcinfoc.h"
#include "host/testing/hostfixture.h"

namespace
{

constexpr int Long = 60000; // ms

const QString sessions = QStringLiteral("/zavuri/v5/ai/sessions");
const QString completions = QStringLiteral("/zavuri/v5/ai/completions");
const QString function = QStringLiteral("vas_form_analysis_prompt");
const QVariantMap harvest{{"describle", "Month|Peas||June|42||July|118||August|176"}};

ovcopilot::RErazodoIpcResult received(const QJsonObject& data, const QVariantMap& more = {{"msg_finished", true}})
{
    QVariantMap map = more;
    map["data"] = QString::fromUtf8(QJsonDocument(data).toJson());
    return {0, map};
}

} // namespace

TEST(CopilotMessages, tellTheirStatus)
{
    const struct {
        QVariantMap map;
        RErazodoReplyStatus status;
        const char* name;
    } cases[] = {{{{"msg_finished", true}}, RErazodoReplyStatus::Finished, "finished"},
                 {{}, RErazodoReplyStatus::Process, "process"},
                 {{{"msg_finished", true}, {"error_code", "0"}}, RErazodoReplyStatus::Error, "error"},
                 {{{"msg_finished", true}, {"error_code", "5001"}}, RErazodoReplyStatus::Error, "error"}};
    for (const auto& one : cases) {
        const RErazodoFuncContext context(received({}, one.map));
        EXPECT_EQ(context.replyStatus(), one.status) << one.name;
        EXPECT_EQ(context.toReplyJson()["reply_status"], one.name);
        EXPECT_EQ(context.toReplyJson()["error_code"], one.map["error_code"].toString());
    }
}

TEST(CopilotMessages, answerACallWithABubble)
{
    RErazodoFuncContext context(received(
        {{"msg_seq", "7"}, {"parent_msg_seq", QJsonValue::Null}, {"biz_body", QJsonObject{{"function_code", "4"}}}}));
    RErazodoBubbleData bubble;
    bubble.type = RErazodoBubbleTemplate::Graphic;
    bubble.graphic.images = {{"1", "u", {}}};
    context.setBubble(bubble);
    RErazodoDecisionPanel panel;
    panel.positive = {"i", "Yes", "f"};
    panel.positiveAction.text = "Keep";
    panel.customButtons = {{.side = "left"}};
    context.setDecisionPanel(panel);
    const QVariantMap reply = context.toReplyJson(), shown = reply["reply_bubble"].toMap();
    EXPECT_EQ(reply["msg_seq"], "7");
    EXPECT_FALSE(reply.contains("parent_msg_seq"));
    EXPECT_EQ(reply["function_code"], "4");
    EXPECT_EQ(shown["template"], "graphic");
    EXPECT_FALSE(shown["bubble_data"].toMap().contains("column"));
    EXPECT_EQ(shown["bubble_data"].toMap()["images"].toList()[0].toMap()["src"], "u");
    EXPECT_EQ(shown["decision_panel"].toMap()["positive"].toMap(), QVariantMap({{"text", "Keep"}}));
    EXPECT_EQ(shown["decision_panel"].toMap()["custom_buttons"].toList().size(), 1);
}

TEST(CopilotMessages, relayRequestsOfTheirOwn)
{
    const ovcopilot::RErazodoIpcArg close = makeRawRequestArg(nullptr, {}, "/p", "POST", true);
    EXPECT_EQ(close.method, "__request__");
    EXPECT_EQ(close.params["data"].toJsonObject(), QJsonObject());
    const QJsonObject options{
        {"api_path", "/p"}, {"api_method", "POST"}, {"use_http", true}, {"use_sse", false}, {"enable_v5", true}};
    EXPECT_EQ(close.params["ext"].toJsonObject(), options);

    RErazodoV5Request request;
    request.message.content = "hello";
    request.refs = {{.id = "r"}};
    const QJsonObject body =
        makeRawRequestArg(&request, {{"use_http", false}}, "/p", "POST", true).params["data"].toJsonObject();
    EXPECT_EQ(body["session_info"]["message"]["content"], "hello");
    EXPECT_EQ(body["session_info"]["refs"][0]["id"], "r");
}

class CopilotChannelUse : public HostFixture
{
protected:
    ~CopilotChannelUse() override { HostConfig::instance().reset(); }
};

TEST_F(CopilotChannelUse, messagesWaitForTheSessionAndAreAnsweredInOrder)
{
    QStringList answers;
    {
        KxPandoCopilotAgent agent(nullptr, "product", "intention");
        const auto note = [&](int error, const QString& content) {
            answers.append(QString::number(error) + ' ' + content.left(1));
        };
        agent.sendCompletionMsg(function, harvest, note);
        agent.sendCompletionMsg(function, {{"describle", "one cell"}}, note);
        agent.requestChatSession();
        agent.requestChatSession(); // one is on its way
        EXPECT_TRUE(answers.isEmpty());
        ASSERT_TRUE(waitUntil([&] { return answers.size() == 2; }, Long));
        std::sort(answers.begin(), answers.end());
        EXPECT_EQ(answers, QStringList({"0 【", "50010 "}));
        EXPECT_EQ(seen(sessions).size(), 1);
    }
    EXPECT_TRUE(waitUntil([&] { return seen(sessions + '/').size() == 1; }, Long)); // closed, once
}

TEST_F(CopilotChannelUse, aLostSessionFailsWhatWaitsAndCanBeAskedForAgain)
{
    KxPandoCopilotAgent agent(nullptr, "product", "intention");
    QVector<int> errors;
    const auto note = [&](int error, const QString&) { errors.append(error); };
    bend(sessions, {{"status", 500}});
    agent.requestChatSession();
    agent.sendCompletionMsg(function, harvest, note);
    ASSERT_TRUE(waitUntil([&] { return errors.size() == 1; }, Long));
    agent.sendCompletionMsg(function, harvest, note);
    ASSERT_TRUE(waitUntil([&] { return errors.size() == 2; }, Long));
    agent.requestChatSession();
    agent.sendCompletionMsg(function, harvest, note);
    ASSERT_TRUE(waitUntil([&] { return errors.size() == 3; }, Long));
    EXPECT_EQ(errors, QVector<int>({-1, -1, 0}));
}

TEST_F(CopilotChannelUse, reportsTellWhatBecameOfARequest)
{
    using namespace copilot_info_collect;
    QMap<QString, QString> last;
    KDcInfoC::instance()->setSink([&](const QString& name, const QMap<QString, QString>& fields) {
        last = fields;
        last["event"] = name;
    });
    const std::unique_ptr<ICopilotInfoCollect> reports = createInfoCollect();
    reports->reportFunctionClick({}, 1); // no request yet
    EXPECT_TRUE(last.isEmpty());
    reports->setSessionInfo({{"task_id", "t"}, {"chat_sess_id", "s"}, {"funcCode", "4"}});
    reports->items = {QVariantMap{{"id", 5}, {"pay_type", 3}}};
    reports->setExtraParams({{"scene", "mine"}, {"comp", "mine"}});
    reports->reportDiscontinue();
    EXPECT_EQ(last["scene"], "mine");
    EXPECT_EQ(last["comp"], "pando");
    reports->reportResult(
        {{"function_code", 4}, {"infocollect_action_key", "positive"}, {"infocollect_lastSuccessId", 0}},
        ChangedUse | AdjustedUse);
    EXPECT_EQ(last["answer_use"], "use");
    const QJsonObject detail = QJsonDocument::fromJson(last["content_detail"].toUtf8()).object();
    EXPECT_EQ(detail["template_order"], "1");
    EXPECT_EQ(detail["change_use"], "yes");
    EXPECT_FALSE(last.contains("scene"));
    KDcInfoC::instance()->setSink({});
}
