/*
 * Checks which signals the font assistant sends and what a group holds afterwards. The fixture
 * writes each end into one string, "+" for success and "-" for an error, followed by the group's
 * id, so a comparison covers both number and order of the signals.
 */
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include "zenpando/theme/oneclick/oneclick_test.h"

namespace
{

class FontAssistant : public ThemeFixture
{
protected:
    FontAssistant()
    {
        QObject::connect(&assistant, &KFontAssistant::groupFontDownloadSuccess,
                         [this](int group) { heard += QString("+%1 ").arg(group); });
        QObject::connect(&assistant, &KFontAssistant::groupFontDownloadError,
                         [this](int group) { heard += QString("-%1 ").arg(group); });
    }

    static QVariantMap installed(const char* name, int use)
    {
        // Type 2 isn't FontUse::OnlineFont, so record takes the font by name and success comes
        // without a download.
        return {{"id", 0}, {"name", name}, {"font_type", 2}, {"use_type", use}};
    }
    static QVariantMap online(const QString& address)
    {
        return {{"id", 5}, {"name", FetchedFace}, {"font_type", 1}, {"use_type", 3}, {"file_url", address}};
    }
    static QString address() { return fetched(ThemeWithFont).fonts.value(0).storage_url; }
    bool hears(const QString& text)
    {
        return waitUntil([&] { return heard == text; });
    }

    KFontAssistant assistant;
    QString heard;
};

} // namespace

TEST_F(FontAssistant, aGroupHasTheFontsThatItWasGivenLast)
{
    // The first face returns at the end on purpose. If old fonts stayed, the second Caladea would
    // be dropped as a duplicate and Carlito, then the last entry, would be found.
    for (const char* face : {"Caladea", "Carlito", "Caladea"}) {
        assistant.downloadGroupFonts(0, {installed(face, FontUse::LatinTexts)});
        EXPECT_EQ(assistant.group(0)->faceFor(FontUse::LatinTexts), face);
    }
    EXPECT_EQ(heard, "+0 +0 +0 ");
}

TEST_F(FontAssistant, eachGroupThatWaitsHearsHowItEnds)
{
    const QString font = address();
    // The delay keeps the first request under way when the second arrives; together they make one
    // fetch and one signal.
    bend(fontPath(), {{"delay", 300}});
    assistant.downloadGroupFonts(1, {online(font)});
    assistant.downloadGroupFonts(1, {online(font)});
    EXPECT_TRUE(hears("+1 "));
    EXPECT_EQ(seen(fontPath()).size(), 1);

    assistant.downloadGroupFonts(1, {online(font)});
    // No waiting here: with the file in place the signal comes before the call returns.
    EXPECT_EQ(heard, "+1 +1 ") << "it is there";
    QFile::remove(KFontAssistant::hiddenFontsDir() + FetchedFace + ".ttf");
    heard.clear();
    assistant.downloadGroupFonts(1, {online(font)});
    EXPECT_EQ(heard, "") << "it was taken away";
    // Group 1 is still being fetched, so starting group 2 ends it with an error first.
    assistant.downloadGroupFonts(2, {online(font)});
    EXPECT_TRUE(hears("-1 +2 "));
}

TEST_F(FontAssistant, whatIsNoFontOrHasNoPlainNameFails)
{
    assistant.downloadGroupFonts(1, {online(fetched(PlainTheme).storageUrl)});
    EXPECT_TRUE(hears("-1 "));
    QVariantMap unsafe = online(address());
    // Would lead out of the fonts folder; it is refused at once, without a request.
    unsafe["name"] = "../x";
    assistant.downloadGroupFonts(2, {unsafe});
    EXPECT_EQ(heard, "-1 -2 ");
    EXPECT_EQ(fontFiles(), QStringList());
}
