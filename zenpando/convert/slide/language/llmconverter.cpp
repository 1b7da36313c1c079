/*
 * Sends the texts of one slide to a language model and keeps the years, contacts and companies it
 * names until buildTree makes nodes of them. A start runs through the chat session, the question
 * and the reply, with one timer over all three steps. Whatever ends first, be it answer, error or
 * timeout, goes through finish, which lets only one signal out for each start. Each text travels
 * under a fresh id, and an answer that names an unknown id is refused as a whole.
 */
#include "zenpando/convert/slide/language/llmconverter.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/convert/slide/convert_log.h"
#include "zenpando/copilot/channel/pandoaigcproxy.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/shapes/leaf_shapes.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QUuid>

#include <algorithm>

using namespace beautify_common_data;

namespace slide_convert
{

namespace
{

constexpr int timeLimitMs = 15000;

// A list of {"result": text}.
bool readResults(const QJsonValue& list, QStringList& out)
{
    const QJsonArray entries = list.toArray();
    for (const QJsonValue& entry : entries) {
        // Texts read before a faulty entry stay in the output; parseResultItem then drops its
        // whole result, so they get no further.
        if (!entry.isObject() || !entry.toObject().contains("result"))
            return false;
        out.append(entry["result"].toString());
    }
    // A missing or wrong value has become an empty array above and passes the loop, so it is
    // turned down here. A list that is present but empty counts as an answer.
    return list.isArray();
}

template<typename Node>
void addTexts(Page& page, const QStringList& texts)
{
    for (const QString& text : texts) {
        auto node = std::make_unique<Node>();
        node->text = text;
        page.addChild(std::move(node));
    }
}

} // namespace

LLMConverter::LLMConverter()
{
    m_timeLimit.setSingleShot(true);
    m_timeLimit.setInterval(timeLimitMs);
    connect(&m_timeLimit, &QTimer::timeout, this, [this] { finish(false); });
}

LLMConverter::~LLMConverter() = default;

void LLMConverter::start(const ConvertParams& params)
{
    // This can throw, so it stands before the flag and the timer: a start that fails leaves
    // nothing running that could emit later.
    m_slide = SlideReference(&slideOf(params));
    m_isRunning = true;
    m_timeLimit.start();
    m_proxy = pando_aigc::createAigcProxy(buildChatSessionInfo(params.presentation),
                                          [this](const QString& chatSessionId) { onChatSession(chatSessionId); });
}

void LLMConverter::onChatSession(const QString& chatSessionId)
{
    // The slide may have been deleted while the session was being set up. A session that comes
    // after the timeout also ends here, and finish then does nothing because the flag is already
    // down.
    _Slide* slide = m_slide.slide();
    if (chatSessionId.isEmpty() || !slide || !m_isRunning)
        return finish(false);
    RErazodoFuncRequest request;
    request.stream = false;
    request.functionCode = "pando_slide_beautify_identify";
    request.functionParameters["input"] =
        QString::fromUtf8(QJsonDocument(buildQuestion(*slide)).toJson(QJsonDocument::Compact));
    // The reply finds its slot by this name, so the two must be renamed together. An empty return
    // is taken as a question that wasn't sent, which ends the run without waiting for the timer.
    if (m_proxy->sendCompletionMsg(request.toJson(), this, "onPandoSlideBeautifyIdentifyPrompt").isEmpty())
        finish(false);
}

QJsonObject LLMConverter::buildQuestion(_Slide& slide)
{
    // The ids belong to one question; those of an earlier start must not validate a new answer.
    m_askedTexts.clear();
    QJsonArray contents;
    for (Shape* top : slide.shapes().range())
        BEAUTIFYDOCUMENT::visitShapeTree(*top, [&](Shape& shape) {
            const text::TextBody* body = shape.drawing().textBody();
            if (!body || !body->hasText())
                return true;
            const QString guid = QUuid::createUuid().toString(QUuid::WithoutBraces);
            m_askedTexts.insert(guid);
            // Text and id lie together under the key "guid", and parseResultItem looks for the id
            // by the same nesting.
            contents.append(QJsonObject{{"guid", QJsonObject{{"text", body->text()}, {"guid", guid}}}});
            return true;
        });
    const QJsonObject question{{"contents", contents}};
    logJson("slide_convert::LLMConverter::chatSessionCreateCallBack", question);
    return question;
}

void LLMConverter::onPandoSlideBeautifyIdentifyPrompt(const QString&, const ovcopilot::RErazodoIpcResult& result)
{
    const RErazodoFuncContext answer(result);
    if (answer.hasFailed()) {
        logInfo("slide_convert::LLMConverter::onPandoSlideBeautifyIdentifyPrompt",
                QStringLiteral("reply status error errorCode: %1").arg(answer.errorCode()));
        return finish(false);
    }
    // A reply in any other state is passed over and the timer keeps running, so a reply that never
    // finishes still ends as unusable.
    if (answer.replyStatus() == RErazodoReplyStatus::Finished)
        finish(parseContent(answer.messageText()));
}

bool LLMConverter::parseContent(const QString& content)
{
    m_results.clear();
    const QJsonObject answer = QJsonDocument::fromJson(content.toUtf8()).object();
    logJson("slide_convert::LLMConverter::parseContent", answer);
    const QJsonArray items = answer["contents"].toArray();
    // Content that isn't JSON gives an empty object and fails the array test. An empty array
    // passes: the model has answered and found nothing. The first bad item makes the whole answer
    // unusable, even if results before it were stored.
    return answer["contents"].isArray() &&
           std::all_of(items.begin(), items.end(), [this](const QJsonValue& item) { return parseResultItem(item); });
}

bool LLMConverter::parseResultItem(const QJsonValue& item)
{
    const QJsonValue results = item["results"];
    IdentifyResult found;
    // All four lists must be there, though each may be empty. Asked texts that the answer leaves
    // out are not missed.
    if (!m_askedTexts.contains(results["guid"]["guid"].toString()) || !readResults(results["years"], found.years) ||
        !readResults(results["companys"], found.companys) ||
        !readResults(results["contacts"]["telephone_numbers"], found.telephoneNumbers) ||
        !readResults(results["contacts"]["mails"], found.mails))
        return false;
    m_results.append(found);
    return true;
}

// The listener may delete this object.
void LLMConverter::finish(bool isUsable)
{
    // With a limit of 15 seconds, a reply in the sixteenth finds the flag lowered by the timeout
    // and is dropped without a second signal.
    if (!std::exchange(m_isRunning, false))
        return;
    m_timeLimit.stop();
    emit identifyFinished(isUsable);
}

RootPtr LLMConverter::buildTree(const ShapeGuids&)
{
    _Slide* slide = m_slide.slide();
    RootPtr root = createDefaultRoot(slide ? &slide->presentation() : nullptr);
    // The cast relies on createDefaultRoot putting a Page at the root.
    auto& page = static_cast<Page&>(*root->rootNode);
    for (const IdentifyResult& found : qAsConst(m_results)) {
        addTexts<Year>(page, found.years);
        // Telephone numbers and mail addresses both become Contact nodes; from here on the node
        // type no longer tells them apart.
        addTexts<Contact>(page, found.telephoneNumbers);
        addTexts<Contact>(page, found.mails);
        addTexts<Company>(page, found.companys);
    }
    return root;
}

} // namespace slide_convert
