#include "zenpando/beautify/newslide/sampletexts.h"

#include "zenpando/document/base/tag_keys.h"

#include "host/document/ownprompt.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"
#include "host/text/textframe.h"

#include <QTranslator>

#include <gtest/gtest.h>

TEST(SampleTexts, becomePromptsAlsoInGroups)
{
    Deck made = deck().slide();
    const auto add = [&] {
        made.textBox("Date").textBox("Heading");
        return made.on(1).shapes().range().group() ? S_OK : E_FAIL;
    };
    ASSERT_EQ(changeWithPrompts(made.on(1), add), S_OK);
    EXPECT_EQ(ownPrompt(*made.shape(1, 1).groupItems().item(1)), "Date");
}

TEST(SampleTexts, ofAnyLengthBecomePromptsOnAllSlidesOfADeck)
{
    Deck made = deck().slide().textBox("Click here").slide().textBox("Water it");
    const auto add = [&] {
        for (const char* words : {"Click here", "Water it"})
            made.textBox(words).tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitPresetText, words);
        return S_OK;
    };
    ASSERT_EQ(changeWithPrompts(made.slides().all(), add), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), "Click here") << "his own words";
    EXPECT_EQ(ownPrompt(made.shape(2, 2)), "Click here");
    EXPECT_EQ(ownPrompt(made.shape(2, 3)), "") << "he has said so on this slide";
}

TEST(SampleTexts, ofSeveralLinesStayWhereTheyStoodBefore)
{
    const QString words = "Click here\rWater it";
    Deck made = deck().slide().textBox(words);
    made.tagged(TagKey::unitType, "l_h_f").tagged(TagKey::unitPresetText, words);
    ASSERT_EQ(changeWithPrompts(made.on(1), [] { return S_OK; }), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), words);
}

TEST(SampleTexts, areTranslatedInPicturesUnlikeTheUsersOwn)
{
    struct Translator : QTranslator {
        bool isEmpty() const override { return false; }
        QString translate(const char*, const char* text, const char*, int) const override
        {
            return QStringList{"Date", "Heading"}.contains(text) ? QStringLiteral("其他") : QString();
        }
    } translator;
    QCoreApplication::installTranslator(&translator);
    Deck made = deck().slide().textBox("Date");
    ASSERT_EQ(changeForPicture(made.on(1), [&] { return made.textBox("Heading"), S_OK; }), S_OK);
    EXPECT_EQ(made.shape(1, 1).textFrame().textRange().text(), "Date");
    EXPECT_EQ(made.shape(1, 2).textFrame().textRange().text(), "其他");
}
