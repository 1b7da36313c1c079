// What the way through the chat adds to changes of whole decks, and what its cards leave in memory.
#include "bench/bench.h"

#include "host/shell/chat/chattalk.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontrollertp.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/theme/colorsfonts/united/kxunitedfontassistant.h"

#include <QFile>

namespace
{

constexpr int Rounds = 3;
constexpr int Long = 300000; // ms

// What the service answered the chat last.
QJsonValue answerTo(const QString& path)
{
    const QJsonObject question = lastBody(path);
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &question))["data"];
}

double memory() // megabytes that are in use
{
    QFile file("/proc/self/statm");
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ')[1].toDouble() * 4096 / 1e6 : 0;
}

class Application : public HostFixture
{
public:
    explicit Application(int slides)
    {
        QObject::connect(&m_talk, &ChatTalk::cardsCame, [this](const ChatCards& cards) { m_cards = cards; });
        _Slide& slide = *presentation().slides().item(2);
        slide.shapes().addTextBox(60, 160, 800, 200)->textFrame().textRange().setText("Dig the beds\rSow the peas");
        while (presentation().slides().count() < slides)
            slide.duplicate();
        idle();
    }
    void TestBody() override {}

    double chat(const QString& message)
    {
        const double time = bench::milliseconds([&] {
            m_talk.send(presentation(), message);
            waitUntil([&] { return !m_talk.isBusy(); }, Long);
        });
        m_talk.discard();
        idle();
        return time;
    }

    // Begins an apply that calls back at its end.
    double direct(const std::function<void(const std::function<void()>&)>& begin)
    {
        bool hasEnded = false;
        const double time = bench::milliseconds([&] {
            begin([&] { hasEnded = true; });
            waitUntil([&] { return hasEnded; }, Long);
        });
        presentation().transactionTool().undo();
        idle();
        return time;
    }

    double colors()
    {
        QStringList scheme;
        for (const QJsonValue color :
             answerTo("/proxy/smart-color/api/search/v1/random")["records"][0]["colors"].toArray())
            scheme.append('#' + color.toString());
        KxThemeColorsBeautifyController controller;
        return direct([&](auto& end) {
            QObject::connect(&controller, &KxThemeColorsBeautifyController::themeColorApplied, end);
            controller.setPresentation(&presentation());
            controller.init();
            controller.apply({{"method", "ChangeColor"},
                              {"color", QVariantMap{{"color_scheme", scheme}}},
                              {"style", 1},
                              {"smartChangeColor", true},
                              {"changeTitleColor", false},
                              {"hideApplyWindow", true}});
        });
    }

    double fonts()
    {
        QVariantList files;
        for (const QJsonValue file : answerTo("/proxy/download/download/adapter/v1/smart_font")["lists"].toArray())
            files.append(file["extra"].toVariant());
        KxUnitedFontAssistant assistant(nullptr, &presentation());
        return direct([&](auto& end) {
            QObject::connect(&assistant, &KxUnitedFontAssistant::applyFinished, end);
            QObject::connect(&assistant, &KxUnitedFontAssistant::downloadSuccess, &assistant,
                             &KxUnitedFontAssistant::startApply, Qt::QueuedConnection);
            assistant.downloadGroupFonts(1, files);
        });
    }

    double look()
    {
        const QJsonValue look = answerTo("/proxy/orvik/api/easy/v3/stylembs/aiExpSource")["slides"][0];
        const QJsonValue pages = answerTo("/proxy/orvik/api/easy/pandov3/sm/fetch/supporting")["slides"];
        QVariantList slides;
        for (int index = 0; index < presentation().slides().count(); ++index)
            slides.append(index);
        KxFullBeautifyControllerTp controller(nullptr);
        return direct([&](auto& end) {
            QObject::connect(&controller, &KxFullBeautifyControllerTp::sigFullTextBeautifyApplyFinished, end);
            controller.attachPresentation(&presentation());
            controller.apply({{"method", "ChangeSkin"},
                              {"slides", pages.toVariant()},
                              {"color", look["colorSchemes"].toVariant()},
                              {"templateId", look["tid"].toVariant()},
                              {"colorIndex", 0},
                              {"width", 154},
                              {"height", 87},
                              {"slideIndexs", slides},
                              {"userTarget", false}});
        });
    }

    void chooseCards(int count)
    {
        if (!m_talk.hasResult()) {
            m_talk.send(presentation(), "make it blue");
            waitUntil([&] { return !m_talk.isBusy(); }, Long);
        }
        for (int i = 1; i <= count && !m_cards.images.isEmpty(); ++i) {
            m_talk.choose(m_cards.images[i % m_cards.images.size()].id);
            waitUntil([&] { return !m_talk.isBusy(); }, Long);
        }
    }

private:
    ChatTalk m_talk;
    ChatCards m_cards;
};

const bench::Topic topic("chat", [] {
    {
        Application application(100);
        const std::tuple<const char*, const char*, double (Application::*)()> changes[] = {
            {"colours for 100 slides through the chat / directly", "make it blue", &Application::colors},
            {"fonts", "friendlier fonts", &Application::fonts},
            {"another look", "a business look", &Application::look}};
        for (const auto& [name, message, direct] : changes) {
            application.chat(message); // what is fetched once
            bench::print(
                name,
                bench::compare(
                    Rounds, [&] { return application.chat(message); }, [&] { return (application.*direct)(); }),
                1.3);
        }
    }
    Application application(10);
    application.chooseCards(5);
    const double early = memory();
    application.chooseCards(25);
    bench::print("memory after 30 cards / after 5", {memory(), early}, 1.1, "MB");
});

} // namespace
