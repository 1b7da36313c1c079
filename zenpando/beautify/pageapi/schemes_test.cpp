// The user's own colour and font schemes, between the dialogs, their files and the service.
#include "host/addons/kpomraaccount.h"
#include "host/drawing/themefiles.h"
#include "host/shell/widgets/dialogs.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/theme/changetheme/kxchangethemepanedataservice.h"
#include "zenpando/theme/colorsfonts/schemes/scheme_files.h"

#include <QDir>

namespace
{

const QString ColorStore = "/user/my_resource/v1/color_scheme/";
const QString FontStore = "/user/font_group/v1/";
// Two ways for the service to fail, handed to bend(): an answer that carries a refusing code, and
// an answer that is cut off at once.
const QJsonObject Refusal{{"body", QJsonObject{{"code", 7}}}};
const QJsonObject Away{{"cutAfter", 0}};

// Goes through QVariant so that numbers and strings can be compared alike. A value that is no
// array gives an empty list, and a record without the key gives an empty string, so the count of
// records still shows.
QStringList valuesOf(const QJsonValue& records, const QString& key)
{
    QStringList values;
    for (const QJsonValue record : records.toArray())
        values.append(record[key].toVariant().toString());
    return values;
}

QJsonArray stored(const QString& store)
{
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", store + "list")))["data"]
        .toArray();
}

// Puts the requests as the page would. A request returns is_ok at once, while the end that
// involves the service comes later as an event: modifyFinish for colors, refreshCustomFonts for
// fonts. Tests therefore look at the returned value first and then wait for the event.
class Schemes : public WithPageApi
{
protected:
    QJsonValue localColors() { return page->ask("getSystemColorScheme", {{"colorSchemeType", "custom"}})["data"]; }
    QJsonValue localFonts() { return page->ask("getSystemfontScheme")["fontDatas"]; }

    bool change(QVariantMap arguments, const QString& command, const QString& name, const QVariant& id,
                const QVariantList& answers)
    {
        // The answers have to be queued before the request, since the dialogs open while it is
        // being handled. A text answers the name dialog with a new name, and the constants stand
        // for the buttons.
        for (const QVariant& answer : answers)
            queueDialogAnswer(answer);
        arguments.insert({{"cmdType", command}, {"themeName", name}, {"themeId", id}});
        return page->ask("modifyOrdeleteCustomScheme", arguments)["is_ok"].toBool();
    }

    // Gives the end that the page hears.
    QString editColors(const QString& name, const QString& id, const QString& color, const QVariantList& answers)
    {
        // All twelve colors are the same, so a test may check any one of them. The ends are joined
        // below, so that a second end would spoil the comparison: "success success" is not
        // "success".
        change({{"colors", QVector<QVariant>(12, color).toList()}}, "modifyCommand", name, id, answers);
        return page->await("modifyFinish").join(' ');
    }

    // The entry with use_type 3 is read back as the e_title and e_body names. True only says that
    // the request was accepted: it is also the result when the user cancels or the service fails
    // afterwards.
    bool editFonts(const QString& name, int id, const QString& font, const QVariantList& answers)
    {
        const QVariantList fonts{QVariantMap{{"use_type", 1}, {"name", "Asian"}},
                                 QVariantMap{{"use_type", 3}, {"name", font}}};
        return change({{"isFontScheme", true}, {"fonts", fonts}}, "modifyCommand", name, id, answers);
    }
};

} // namespace

TEST_F(Schemes, builtInColorsBeginWithTheApplicationsOwn)
{
    const QJsonValue schemes = page->ask("getSystemColorScheme", {{"colorSchemeType", "local"}})["data"];
    EXPECT_EQ(valuesOf(schemes, "name").mid(0, 2), (QStringList{"Quarx", "Zavuri"}));
    EXPECT_GT(schemes.toArray().size(), 5);
    // The order checked above matters here: the second scheme is the one that the open
    // presentation uses.
    EXPECT_EQ(schemes[1]["colors"], page->ask("getCurrentThemeColor"));
    EXPECT_EQ(page->ask("getSystemColorScheme", {{"colorSchemeType", "other"}}), (QJsonObject{{"result", false}}));

    const QJsonDocument theme = QJsonDocument::fromJson(page->ask("getPresThemeInfo").toString().toUtf8());
    // The theme information gives its colors without the number sign, the scheme list with it.
    EXPECT_EQ('#' + theme["colorSchemes"][4].toString(), schemes[1]["colors"][4].toString());
    EXPECT_EQ(theme["themeFontName"], "Zavuri");
}

TEST_F(Schemes, smartChangesSuitTheDeckUntilTheUserChooses)
{
    KxChangeThemePaneDataService& switches = *ZenPandoManager::instance()->getChangeThemePaneDataService();
    // A large area in a fixed color turns the switch on, one in a theme color turns it off. The
    // third round shows that the suggestion follows the deck back again and does not just stay
    // off.
    for (const bool isFixed : {true, false, true}) {
        const drawing::Color color = isFixed ? drawing::Color::fromRgb(0xFF7A1F5C) : accent(1);
        open(deck().slide(LayoutBlank).shape().at(0, 0, 960, 100).fill(color).saved());
        page->ask("suggestColorSwitches");
        EXPECT_EQ(switches.smartChangeColor(), isFixed);
    }
    // The deck of the last round still has its fixed color, for which the suggestion was true a
    // moment ago. Only the user's own choice can now keep it false.
    switches.setSmartChangeColor(false);
    page->ask("suggestColorSwitches");
    EXPECT_FALSE(switches.smartChangeColor());
}

TEST_F(Schemes, aColorSchemeIsMadeEditedRenamedAndDeleted)
{
    // The first number is the name of a scheme that only the service has.
    queueDialogAnswer(AnswerOk);
    EXPECT_EQ(page->ask("showCustomColorDlg", {{"names", QStringList("Custom 1")}})["is_ok"], true);
    EXPECT_EQ(valuesOf(localColors(), "name"), QStringList("Custom 2"));

    // The new name has a dot on purpose: if the part after it were taken for a file suffix, the
    // scheme would come back as "Plan 2".
    EXPECT_EQ(editColors("Custom 2", {}, "red", {"Plan 2.1"}), "success");
    EXPECT_EQ(valuesOf(localColors(), "name"), QStringList("Plan 2.1"));
    const QJsonValue record = stored(ColorStore).first();
    EXPECT_EQ(record["name"], "Plan 2.1");
    EXPECT_EQ(record["color12"], "#ff0000");
    EXPECT_EQ(record["back_ground"], 2);
    const QString id = record["id"].toString();

    // A cancelled edit ends as "finished", which is neither success nor failure, and the file
    // keeps its red.
    EXPECT_EQ(editColors("Plan 2.1", id, "blue", {AnswerCancel}), "finished");
    EXPECT_EQ(localColors()[0]["colors"][0], "#ff0000");
    EXPECT_EQ(editColors("Plan 2.1", id, "blue", {AnswerOk}), "success");
    EXPECT_EQ(valuesOf(stored(ColorStore), "color1"), QStringList("#0000ff"));

    EXPECT_FALSE(change({}, "deleteCommand", "Plan 2.1", id, {AnswerNo}));
    // Taken without waiting: after a No there is no service to wait for, so the end is there when
    // the request returns. The confirmed deletion below has to be awaited.
    EXPECT_EQ(page->take("modifyFinish"), QStringList("finished"));
    EXPECT_TRUE(change({}, "deleteCommand", "Plan 2.1", id, {AnswerYes}));
    EXPECT_EQ(page->await("modifyFinish"), QStringList("success"));
    // Without any color scheme the answer has no "data" at all, while the list of fonts is then an
    // empty array.
    EXPECT_TRUE(localColors().isUndefined());
    EXPECT_TRUE(stored(ColorStore).isEmpty());
}

TEST_F(Schemes, anotherSchemeIsReplacedOnlyWhenTheUserSaysSo)
{
    editColors("A", {}, "red", {AnswerOk});
    editColors("B", {}, "blue", {AnswerOk});
    // The first answer renames B to the name of an existing scheme, the second answers the
    // question whether to replace that one. After a No both schemes stay.
    EXPECT_EQ(editColors("B", {}, "lime", {"A", AnswerNo}), "finished");
    EXPECT_EQ(localColors().toArray().size(), 2);

    EXPECT_EQ(editColors("B", {}, "lime", {"A", AnswerYes}), "success");
    // B has moved over A: one scheme is left, with A's name and the color of the edit.
    EXPECT_EQ(valuesOf(localColors(), "name"), QStringList("A"));
    EXPECT_EQ(lastBody(ColorStore + "add")["name"], "A");
    EXPECT_EQ(lastBody(ColorStore + "add")["color1"], "#00ff00");
}

TEST_F(Schemes, colorsOutliveAServiceThatRefusesOrIsAway)
{
    // Each save fails at the service but still leaves its file. The second save finds "saveColor
    // 1" taken and counts on to 2.
    for (const QJsonObject& how : {Refusal, Away}) {
        bend(ColorStore + "add", how);
        page->ask("saveCurrentColorScheme");
        EXPECT_EQ(page->await("modifyFinish"), QStringList("fail"));
    }
    QStringList names = valuesOf(localColors(), "name");
    names.sort();
    EXPECT_EQ(names, (QStringList{"saveColor 1", "saveColor 2"}));
    EXPECT_EQ(lastBody(ColorStore + "add")["back_ground"], 1);

    // A scheme that only the service has keeps a file until the service has the edit, too.
    const QString id = stored(ColorStore).first()["id"].toString();
    EXPECT_EQ(editColors("Remote", id, "red", {AnswerOk}), "success");
    EXPECT_FALSE(valuesOf(localColors(), "name").contains("Remote"));
    EXPECT_EQ(editColors("Remote", "999", "blue", {AnswerOk}), "fail");
    EXPECT_TRUE(valuesOf(localColors(), "name").contains("Remote"));
}

TEST_F(Schemes, aSchemeThatCannotBeWrittenIsNotSent)
{
    // The folder's path ends with a slash; without it, it names a file that now blocks the folder.
    // The scheme cannot be written, and so nothing may reach the service either.
    writeFile(customSchemeFolder(SchemeKind::Colors).chopped(1), "a file in the folder's place");
    page->ask("saveCurrentColorScheme");
    EXPECT_EQ(page->await("modifyFinish"), QStringList("fail"));
    EXPECT_TRUE(stored(ColorStore).isEmpty());
}

TEST_F(Schemes, aNameIsNoPath)
{
    const QString outside = customSchemeFolder(SchemeKind::Colors) + "../x.xml";
    // Both folders must exist. Otherwise the step up through ".." could fail by itself, and the
    // test would pass without any check of the name.
    QDir().mkpath(customSchemeFolder(SchemeKind::Colors));
    QDir().mkpath(customSchemeFolder(SchemeKind::Fonts));
    writeFile(outside, "precious");
    // The bad name comes in by each way: as the scheme to edit, as the new name typed in the
    // dialog, and as the scheme to delete, there even with a Yes.
    EXPECT_EQ(editColors("../x", {}, "red", {}), "fail");
    EXPECT_EQ(editColors("A", {}, "red", {"../x", AnswerOk}), "finished");
    EXPECT_FALSE(editFonts("../x", 0, "Latin", {}));
    for (const bool isFont : {false, true})
        EXPECT_FALSE(change({{"isFontScheme", isFont}}, "deleteCommand", "../x", {}, {AnswerYes}));
    EXPECT_EQ(readFile(outside), "precious");
}

TEST_F(Schemes, aFontSchemeMovesToTheServiceOnceThatHasIt)
{
    queueDialogAnswer("Blue");
    EXPECT_EQ(page->ask("showCustomFontDlg")["is_ok"], true);
    EXPECT_EQ(valuesOf(localFonts(), "group_name"), QStringList("Blue"));
    // Up to here the scheme is a local file. With this event the service has it, and the local
    // list is empty.
    page->await("refreshCustomFonts");
    EXPECT_EQ(localFonts(), QJsonArray());
    ASSERT_EQ(valuesOf(stored(FontStore), "group_name"), QStringList("Blue"));
    const QJsonValue group = stored(FontStore).first();
    EXPECT_EQ(page->ask("isFontExist", {{"fontName", group["e_body_font_name"]}})["isExist"], true);
    const int id = group["id"].toInt();

    // The edit is accepted although the service fails, because the file holds it until a later
    // edit gets through. Each round expects exactly one local entry, so the second does not add
    // another beside the first.
    for (const QJsonObject& how : {Refusal, Away}) {
        bend(FontStore + "update", how);
        EXPECT_TRUE(editFonts("Blue", id, "Not Installed", {AnswerOk}));
        page->await("refreshCustomFonts");
        EXPECT_EQ(valuesOf(localFonts(), "e_title_font_name"), QStringList("Not Installed"));
    }
    // This time the service takes the edit. The file left by the failed rounds has to go, and the
    // record there is renamed, not doubled.
    EXPECT_TRUE(editFonts("Blue", id, "Other", {"Green"}));
    page->await("refreshCustomFonts");
    EXPECT_EQ(localFonts(), QJsonArray());
    EXPECT_EQ(valuesOf(stored(FontStore), "group_name"), QStringList("Green"));
    EXPECT_EQ(valuesOf(stored(FontStore), "e_body_font_name"), QStringList("Other"));

    EXPECT_TRUE(change({{"isFontScheme", true}}, "deleteCommand", "Green", id, {AnswerYes}));
    page->await("refreshCustomFonts");
    EXPECT_TRUE(stored(FontStore).isEmpty());
}

TEST_F(Schemes, aLocalFontSchemeKeepsItsFontNumbers)
{
    drawing::FontCollection fonts;
    fonts.setLatinFont("Fetched");
    fonts.setEastAsianFont("Asian");
    // The page sends only names with its fonts, so after an edit the number 57 can only come from
    // the old file. The -1 is shown to the page as 0.
    fonts.setFontIdMap({{"Fetched", "57"}, {"Asian", "-1"}});
    drawing::ThemeFontScheme scheme;
    scheme.setMajorFont(fonts);
    scheme.setMinorFont(fonts);
    const QString path = customSchemePath(SchemeKind::Fonts, "Mine");
    QDir().mkpath(customSchemeFolder(SchemeKind::Fonts));
    ASSERT_TRUE(drawing::SimpleThemeExport::exportFontScheme(scheme, path));
    const QByteArray file = readFile(path);

    // Neither a cancelled edit nor one without fonts may touch the file, which is compared byte by
    // byte.
    EXPECT_TRUE(editFonts("Mine", 0, "Other", {AnswerCancel}));
    EXPECT_FALSE(change({{"isFontScheme", true}}, "modifyCommand", "Mine", 0, {}));
    EXPECT_EQ(readFile(path), file);

    EXPECT_TRUE(editFonts("Mine", 0, "Fetched", {"Renamed"}));
    // No waiting here: a scheme with the id 0 is local, and no request goes to the service, as the
    // last line checks.
    EXPECT_TRUE(page->hasHeard("refreshCustomFonts"));
    EXPECT_EQ(valuesOf(localFonts(), "group_name"), QStringList("Renamed"));
    EXPECT_EQ(localFonts()[0]["e_title_font_id"], 57);
    EXPECT_EQ(localFonts()[0]["c_title_font_id"], 0);
    EXPECT_TRUE(seen(FontStore).isEmpty());
}

TEST_F(Schemes, ofASignedInUserAreHisAlone)
{
    getPomraAccount()->signIn({{"user", "Ada"}}, {});
    ASSERT_TRUE(waitUntil([] { return getPomraAccount()->isSignedIn(); }, PatientMs));
    page->ask("saveCurrentColorScheme");
    EXPECT_EQ(page->await("modifyFinish"), QStringList("success"));
    // The save has succeeded, yet the list read here, which names no user, stays empty: the scheme
    // does not end up among those of everybody.
    EXPECT_TRUE(stored(ColorStore).isEmpty());
}
