/*
 * Asks for designs for small invented slides and checks what the answers have in common, not which
 * design wins. Each slide is written as the JSON that UserUnits::read() takes, from a short list
 * of units. rankDeckPages() serves where a rule must hold for candidates of any look,
 * chooseDeckPage() where one look and the designs used before it matter. The tests share one set
 * of designs, loaded on first use from a path relative to the working directory.
 */
#include "service/matching/deckpages.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

constexpr int harbour = 20260001;

const Designs& designs()
{
    static Designs all;
    [[maybe_unused]] static const bool isLoaded = all.load("bin/service-data");
    return all;
}

struct Told {
    QString type;
    QString index;
    int letters = 20;
};

// The arrays run in parallel: the same position in each tells of the same unit, so each must grow
// in every turn of the loop. {"f", "2"} becomes the uid 256*f*2 with 20 letters and one paragraph.
UserUnits slide(const QVector<Told>& units, int listType = 1)
{
    QJsonArray ids, letters, paragraphs, outlines;
    for (const Told& unit : units) {
        ids.append("256*" + unit.type + '*' + unit.index);
        letters.append(unit.letters);
        paragraphs.append(1);
        const QJsonArray outline{QJsonObject{{"listType", unit.type == "a" ? 0 : listType}}};
        outlines.append(QJsonObject{{"uid", ids.last()}, {"paragraphs", outline}});
    }
    const QJsonObject group{{"uid", ids}, {"cCnt", letters}, {"pCnt", paragraphs}, {"txtOutline", outlines}};
    return UserUnits::read({QJsonObject{{"regType", "normal"}, {"regIndex", 0}, {"units", QJsonArray{group}}}});
}

// contents(3) makes 256*a*1 with 8 letters and 256*l_h_f*1_1_1 to 256*l_h_f*1_3_1 with 24 each,
// four units in all.
UserUnits contents(int entries, int listType = 1)
{
    QVector<Told> units{{"a", "1", 8}};
    for (int i = 1; i <= entries; ++i)
        units.append({"l_h_f", QStringLiteral("1_%1_1").arg(i), 24});
    return slide(units, listType);
}

} // namespace

TEST(DeckPages, takeDesignsOfTheirLookThatHoldAll)
{
    for (const int entries : {3, 4, 6}) {
        const UserUnits user = contents(entries);
        const auto page = chooseDeckPage(designs(), {user}, {harbour, "text", "16:9", {}});
        ASSERT_TRUE(page) << entries;
        EXPECT_EQ(page->design->number, harbour);
        EXPECT_EQ(page->pairing.pairs.size(), user.units.size());
        // Either one text takes all points, or the design has exactly as many items: four points
        // may not go into a design for three or six.
        EXPECT_TRUE(page->design->items <= 1 || page->design->items == entries);
    }
}

TEST(DeckPages, tellTheOrderOfNumberedPoints)
{
    constexpr int numbered = 2;
    for (const int entries : {4, 9}) {
        const QVector<DeckPage> pages = rankDeckPages(designs(), contents(entries, numbered), "text", "16:9");
        EXPECT_FALSE(pages.isEmpty()) << entries;
        for (const DeckPage& page : pages)
            EXPECT_TRUE(page.design->numbered || !page.pairing.tailoring.numbered.empty())
                << entries << ' ' << page.design->file.toStdString();
    }
}

TEST(DeckPages, joinThePointsOfAListButNoLabels)
{
    enum { Label, Point, Numbered };
    const auto isOneText = [](const DeckPage& page) { return page.design->items <= 1; };
    // The sentence above numbered points would be the first of them.
    const QVector<Told> led{{"a", "1", 8}, {"f", "2"}, {"l_h_f", "1_1_1"}, {"l_h_f", "1_2_1"}};
    const struct {
        UserUnits user;
        bool areJoined;
    } cases[] = {{contents(9, Point), true},
                 {contents(9, Label), false},
                 {slide(led, Point), true},
                 {slide(led, Numbered), false}};
    for (const auto& one : cases) {
        const QVector<DeckPage> pages = rankDeckPages(designs(), one.user, "text", "16:9");
        // False asks that no ranked design has one text, true only that some design has; the
        // number printed is the position of the case.
        EXPECT_EQ(std::any_of(pages.begin(), pages.end(), isOneText), one.areJoined) << &one - cases;
    }
}

TEST(DeckPages, centreNoPointWithOthersBelowIt)
{
    const auto isCentred = [](const DeckPage& page) { return page.design->arrangement == "tiles"; };
    const QVector<Told> headed{{"a", "1", 8}, {"l_h_a", "1_1_1"}, {"l_h_f", "1_1_1"}, {"l_h_f", "1_2_1"}};
    // The first case shows that tiles are on offer for two points, so the second can't pass for
    // lack of them.
    for (const auto& [user, mayBeCentred] : {std::pair(contents(2), true), {slide(headed), false}}) {
        const QVector<DeckPage> pages = rankDeckPages(designs(), user, "text", "16:9");
        EXPECT_FALSE(pages.isEmpty());
        EXPECT_EQ(std::any_of(pages.begin(), pages.end(), isCentred), mayBeCentred);
    }
}

TEST(DeckPages, keepPicturesBesideWhatIsSaidOfThem)
{
    UserUnits user = slide({{"a", "1", 8}, {"d", "1"}, {"d", "2"}, {"l_h_f", "1_1_1"}, {"l_h_f", "1_2_1"}});
    for (const bool arePaired : {true, false}) {
        // Set after reading, so the same units are ranked twice and only this flag can make the
        // difference.
        user.arePaired = arePaired;
        const QVector<DeckPage> pages = rankDeckPages(designs(), user, "text", "16:9");
        EXPECT_FALSE(pages.isEmpty());
        for (const DeckPage& page : pages)
            EXPECT_EQ(page.design->objectCount == 2, arePaired) << page.design->file.toStdString();
    }
}

TEST(DeckPages, leaveNotesAtTheFoot)
{
    const QVector<DeckPage> pages = rankDeckPages(
        designs(), slide({{"a", "1", 8}, {"l_h_f", "1_1_1"}, {"l_h_f", "1_2_1"}, {"f", "3"}}), "text", "16:9");
    EXPECT_FALSE(pages.isEmpty());
    for (const DeckPage& page : pages)
        for (const QJsonValue pair : page.pairing.pairs)
            EXPECT_NE(pair["csUid"].toString(), "256*f*3");
}

TEST(DeckPages, vary)
{
    const QVector<UserUnits> user{contents(4)};
    const auto first = chooseDeckPage(designs(), user, {harbour, "text", "16:9", {}});
    ASSERT_TRUE(first);
    // The first choice is handed in as used, which puts it last, so another that fits goes before
    // it.
    const auto second = chooseDeckPage(designs(), user, {harbour, "text", "16:9", {first->design->slideId()}});
    ASSERT_TRUE(second);
    EXPECT_NE(first->design->id, second->design->id);
}

TEST(DeckPages, refuseWhatWouldBecomeTooSmall)
{
    EXPECT_FALSE(chooseDeckPage(designs(), {slide({{"a", "1"}, {"f", "2", 9000}})}, {harbour, "text", "16:9", {}}));
    // The same four points do find a design of the other look in the test above, so only the look
    // can be the cause here.
    EXPECT_FALSE(chooseDeckPage(designs(), {contents(4)}, {1, "text", "16:9", {}}));
}
