#include "zenpando/theme/oneclick/fetch/contentsfetchctrl.h"
#include "zenpando/theme/oneclick/fetch/ithemefetchctrl.h"
#include "zenpando/theme/oneclick/fetch/recommendrequest.h"
#include "zenpando/theme/oneclick/fetch/themefetchrequest.h"
#include "zenpando/theme/oneclick/oneclick_test.h"

using namespace slide_theme;

namespace
{

constexpr int Good = 1000000;

class Fetch : public ThemeFixture
{
protected:
    static void await(RequestBase& request)
    {
        int ends = 0;
        QObject listener;
        QObject::connect(&request, &RequestBase::requestFinished, &listener, [&] { ++ends; });
        EXPECT_TRUE(waitUntil([&] { return ends == 1; }));
    }

    static int recommended(const QSet<int>& used, quint8 style)
    {
        RecommendRequest request;
        request.request(used, {style});
        await(request);
        return request.recommendEntry().templateId;
    }

    static QJsonObject answer(int code, const QJsonValue& data)
    {
        return {{"body", QJsonObject{{"code", Good},
                                     {"errCode", code},
                                     {"error_code", Good},
                                     {"result", "ok"},
                                     {"msg", "success"},
                                     {"data", data}}}};
    }
};

} // namespace

TEST_F(Fetch, recommendationsWalkThroughAStyleAndThenThroughTheOthers)
{
    constexpr quint8 cartoon = 3;
    constexpr int red = 20270006, blue = 20270014;
    EXPECT_EQ(recommended({}, cartoon), red);
    EXPECT_EQ(recommended({red}, cartoon), blue);
    EXPECT_EQ(recommended({blue}, cartoon), ThemeWithFont);
    EXPECT_EQ(recommended({ThemeWithFont}, cartoon), red);
    EXPECT_EQ(recommended({red, blue, ThemeWithFont}, cartoon), PlainTheme);
}

TEST_F(Fetch, onlyAnAnswerThatIsGoodInAllPartsIsASuccess)
{
    const struct {
        QJsonObject how;
        qint64 code;
    } cases[] = {
        {answer(4010104, QJsonObject()), 4010104},
        {answer(123, QJsonObject()), std::numeric_limits<int>::min()},
        {answer(Good, QJsonObject{{"lists", QJsonArray()}}), Good},
        {{{"body", "<html>"}}, std::numeric_limits<int>::min()},
    };
    for (const auto& one : cases) {
        bend(InfoPath, one.how);
        ThemeFetchRequest request;
        request.requestThemeUrl(PlainTheme);
        await(request);
        EXPECT_FALSE(request.isSuccess());
        EXPECT_EQ(request.errorCode(), one.code);
    }

    ThemeFetchRequest unknown;
    unknown.requestThemeUrl(5);
    await(unknown);
    EXPECT_EQ(unknown.errorCode(), 4010104);
}

TEST_F(Fetch, silenceEndsARequestOnce)
{
    bend(RecommendPath, {{"delay", 300}});
    RecommendRequest request;
    int ends = 0;
    QObject::connect(&request, &RequestBase::requestFinished, [&] { ++ends; });
    request.setTimeout(1);
    request.request({}, {});
    await(request);
    runEvents(500);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(request.errorInfo({}).errorMsg, "&& tiemout");
}

TEST_F(Fetch, aFontSchemeTakesThePlaceOfTheThemesOwnListAndMayFail)
{
    const auto fontsOf = [this] {
        std::optional<ThemeFontInfos> fonts;
        double progress = 0;
        const auto fetch = createThemeFetchCtrl(&presentation());
        QObject::connect(fetch.get(), &IThemeFetchCtrl::progressed, [&](auto, double delta) { progress += delta; });
        fetch->getSpecifiedThemeAsync({.templateId = PlainTheme, .fontScheme = {{"id", ThemeWithFont}}}, {},
                                      fetch.get(), [&](QObject*, const auto& data) { fonts = data.fonts; }, {});
        EXPECT_TRUE(waitUntil([&] { return fonts.has_value(); }));
        EXPECT_DOUBLE_EQ(progress, 0.4);
        return fonts.value_or(ThemeFontInfos());
    };
    for (const QString& slow : {FontSchemePath, InfoPath}) {
        bend(slow, {{"delay", 100}});
        const ThemeFontInfos fonts = fontsOf();
        ASSERT_EQ(fonts.size(), 4);
        for (const ThemeFontInfo& font : fonts) {
            EXPECT_EQ(font.font_type == 1, font.resource_name == FetchedFace);
            EXPECT_EQ(font.font_type == 1, !font.storage_url.isEmpty());
        }
    }

    const QJsonObject list{{"rely_file_list", QJsonArray{QJsonObject{{"resource_name", "Foreign"}}}}};
    bend(FontSchemePath, {{"body", QJsonObject{{"quarx-pomra-request-id", "another"},
                                               {"data", QJsonObject{{"lists", QJsonArray{list}}}}}}});
    EXPECT_EQ(fontsOf().size(), 0);
}

TEST_F(Fetch, bothWaysFindTheContentsFiles)
{
    const auto countsOf = [](bool professional) {
        QObject asker;
        std::optional<QList<int>> counts;
        ContentsFetchCtrl fetch(professional);
        fetch.getContentsAsync(
            QString::number(PlainTheme), &asker, [&](QObject*, const auto& data) { counts = data.params.keys(); },
            [&](const ThemeErrorInfo&) { counts = QList<int>{-1}; });
        EXPECT_TRUE(waitUntil([&] { return counts.has_value(); }));
        std::sort(counts->begin(), counts->end());
        return *counts;
    };
    EXPECT_EQ(countsOf(true), (QList<int>{2, 3, 4, 5, 6}));
    EXPECT_EQ(countsOf(false), (QList<int>{2, 3, 4, 5, 6}));

    const QJsonObject body = lastBody(ContentsPath);
    EXPECT_EQ(
        QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", ContentsPath), &body))["code"],
        403020100)
        << "answered without a token";

    bend(ContentsPath, {{"body", QJsonObject{{"code", 0},
                                             {"msg", ""},
                                             {"result", "ok"},
                                             {"time-stamp", 1},
                                             {"quarx-pomra-request-id", "another"},
                                             {"data", QJsonObject{{"lists", QJsonArray()}}}}}});
    EXPECT_EQ(countsOf(false), QList<int>{-1});
}
