// Text boxes that take a style.
#pragma once

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/textbox/styles/style_shapes.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using Service = KxPandoTextboxBeautifyDataService;
using Choice = Service::Choice;

// The limit handed to waitUntil() wherever a test waits for a signal of the service.
constexpr int Long = 60000;
constexpr int raised = 30000;

// The split drops empty parts before the trimming, so "One \r\rTwo" gives "One" and "Two", while a
// line holding just a space stays in the list as an empty string.
inline QStringList wordsOf(const Shape& shape)
{
    QStringList lines = shape.textFrame().textRange().text().split(QRegularExpression("[\r\v]"), Qt::SkipEmptyParts);
    for (QString& line : lines)
        line = line.trimmed();
    return lines;
}

// Works on the second slide of the fixture's presentation and keeps a log of how the service ended
// each choice. The constructor connects the log, choose() clears and reads it, and the destructor
// takes the connections down.
class TextboxStyles : public HostFixture
{
protected:
    TextboxStyles()
        : slide(*presentation().slides().item(2))
    {
        slide.select();
        const auto note = [this](const char* end) { return [this, end] { ends.append(end); }; };
        // These connections name no receiver object, so Qt can't end them along with the fixture.
        // Their handles are kept for the destructor.
        connections = {QObject::connect(&service(), &Service::applySuccess, note("shown")),
                       QObject::connect(&service(), &Service::applyCommited, note("kept")),
                       QObject::connect(&service(), &Service::applyFail, note("failed"))};
    }
    ~TextboxStyles() override
    {
        // The slots write to ends through this. Left connected, a later signal of the service
        // would reach a destroyed fixture.
        for (const QMetaObject::Connection& connection : connections)
            QObject::disconnect(connection);
    }

    static Service& service() { return *ZenPandoManager::instance()->getTextboxBeautifyDataService(); }

    Shape& addText(const QString& text, float left = 100, float top = 150)
    {
        Shape* box = slide.shapes().addTextBox(left, top, 380, 40);
        box->textFrame().textRange().setText(text);
        return *box;
    }

    // What the page would be told. Empty when the text can't be read.
    TextboxStyleInfo read(Shape& box)
    {
        // The slot is connected before the request goes out, so an answer that comes during the
        // call still counts.
        bool isRead = false;
        const QMetaObject::Connection connection =
            QObject::connect(&service(), &Service::recognitionFinished, [&isRead] { isRead = true; });
        // The service is handed no shape, so the box has to be the selection before it is
        // recorded.
        box.select();
        EXPECT_EQ(service().recordSelectedTextbox(), S_OK);
        EXPECT_EQ(service().requestShapeRecognition(), S_OK);
        EXPECT_TRUE(waitUntil([&] { return isRead; }, Long));
        // The slot refers to the local isRead and must be gone before this method returns, also
        // after a wait that ran out.
        QObject::disconnect(connection);
        TextboxStyleInfo info;
        service().currentTemplateInfo(&info, true);
        return info;
    }

    // Missing or malformed JSON turns into an empty array here, so both lookups below then simply
    // find nothing.
    static QJsonArray stylesFor(const QString& textboxType)
    {
        const QJsonObject body{{"textboxType", textboxType}, {"protocolVersion", "1.0"}, {"appId", "quarx_pc"}};
        const QString address = getDomainUrlWithPath("pomraclientweb", "/beautify/textbox/v1/styles");
        return QJsonDocument::fromJson(fetchFromStandIn(address, &body)).object()["data"].toArray();
    }

    // Takes the first style of the type. The id goes through a variant because
    // QJsonValue::toString() gives an empty string for a number.
    static QString styleOfType(const QString& textboxType, TemplateType type)
    {
        for (const QJsonValue style : stylesFor(textboxType))
            if (style["type"].toInt() == int(type))
                return style["id"].toVariant().toString();
        ADD_FAILURE() << "no style of type " << int(type);
        return {};
    }

    // Unlike styleOfType(), a name that isn't found adds no test failure. The caller has to look
    // out for the empty string.
    static QString styleNamed(const QString& textboxType, const QString& name)
    {
        const QJsonArray styles = stylesFor(textboxType);
        const auto style =
            std::ranges::find(styles, name, [](const QJsonValue& one) { return one["name"].toString(); });
        return style == styles.end() ? QString() : (*style)["id"].toVariant().toString();
    }

    // Returns the words logged for this one choice, in order of arrival, such as "shown kept". If
    // no signal comes in time, the test fails and the result is empty.
    QString choose(const QString& id, Choice choice)
    {
        // Cleared before the call, since a signal may come while selectTemplate() is still
        // running.
        ends.clear();
        EXPECT_EQ(service().selectTemplate(&service(), id, -1, choice), S_OK);
        EXPECT_TRUE(waitUntil([this] { return !ends.isEmpty(); }, Long));
        // The wait ends with the first signal. Joining after these turns lets the result show a
        // second one that has come by then.
        turn(3);
        return ends.join(' ');
    }

    // One click after the other brings a shape, or a paragraph of its text; -1 is the whole shape.
    void fadeIn(const std::vector<std::pair<Shape*, int>>& targets)
    {
        AnimationSequence sequence = slide.timeline().mainSequence();
        for (const std::pair<Shape*, int>& target : targets) {
            const AnimationEffect* effect =
                sequence.addEffect(*target.first, animation::EffectType::Fade, animation::EffectClass::Entrance);
            // On failure this leaves the whole method, so the remaining targets get no effect.
            ASSERT_TRUE(effect);
            if (target.second < 0)
                continue;
            // Both places take the same number: 2 gives st="2" end="2", which is a single
            // paragraph. The effect was made for the whole shape and is narrowed afterwards.
            const QString range = QStringLiteral(R"(<p:txEl><p:pRg st="%1" end="%1"/></p:txEl>)").arg(target.second);
            presentation().transactionTool().change([&] {
                for (pugi::xml_node node : animation::targetsIn(effect->node()))
                    slide.journal().insertXml(node, range.toStdString());
                return S_OK;
            });
        }
    }

    // All other shapes are numbers beside the text.
    QStringList orderInShow(const Shape& text, const Shape& picture) const
    {
        QStringList order;
        for (const AnimationEffect* effect : slide.timeline().mainSequence().effects()) {
            const pugi::xml_node target = animation::targetsIn(effect->node()).front();
            // Without a paragraph range pugixml yields an empty value, so a whole text on click
            // reads "click text " with a space at the end, and its paragraph 1 reads "click text
            // 1".
            const QString paragraph = target.child("p:txEl").child("p:pRg").attribute("st").value();
            const QString name = effect->target() == &text
                                     ? "text " + paragraph
                                     : QString(effect->target() == &picture ? "picture" : "number");
            order += (effect->triggerType() == animation::Trigger::OnClick ? "click " : "") + name;
        }
        return order;
    }

    // The deleter does nothing because the presentation isn't the deck's to free. With the usual
    // one, the temporary Deck would destroy it at the end of this statement.
    QByteArray saved() const
    {
        return Deck(std::shared_ptr<_Presentation>(&presentation(), [](auto*) {})).saved();
    }

    _Slide& slide;
    // Filled by the slots from the constructor; holds what came since the last choose().
    QStringList ends;
    QList<QMetaObject::Connection> connections;
};
