/*
 * Sends sample decks through DeckStudio and reads the saved file back to compare words, notes,
 * designs, colours and fonts with what went in. The fixture turns the callback into a plain return
 * value; one test asks DeckOrder for designs directly and paints nothing. Designs and samples are
 * found by relative paths, so the tests must run in the directory that holds bin.
 */
#include "service/decks/deckstudio.h"

#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"

#include <gtest/gtest.h>

#include <QEventLoop>
#include <QFile>
#include <QRegularExpression>

namespace
{

const Designs& designs()
{
    // The initialiser of a static runs once, so all tests share one loading.
    static Designs all;
    [[maybe_unused]] static const bool isLoaded = all.load("bin/service-data");
    return all;
}

const QStringList Plum{"#16112B", "#F7F5FD", "#292050", "#CBC4E8", "#8F78F5", "#F6B94A",
                       "#4FD1C5", "#F07FA8", "#9AA3C7", "#62A8F5", "#8F78F5", "#9AA3C7"};

QByteArray talk(const QString& name)
{
    QFile file("bin/samples/talk-" + name + ".pptx");
    file.open(QIODevice::ReadOnly);
    return file.readAll();
}

QStringList wordsOn(SlideFile& deck, int slide)
{
    // Each Han character is a word of its own, and other letters count in runs; digits and signs
    // are left out. "Q3 计划 ready" gives Q, 计, 划 and ready. The words are sorted below because a
    // new arrangement may put texts in another order.
    static const QRegularExpression word("\\p{Han}|(?:(?!\\p{Han})\\p{L})+");
    deck.select(slide);
    QStringList words;
    for (const pugi::xml_node letters : descendants(deck.shapeTree(), "a:t"))
        for (auto match = word.globalMatch(QString::fromUtf8(letters.text().get())); match.hasNext();)
            words += match.next().captured();
    words.sort();
    return words;
}

class WholeDecks : public testing::Test
{
protected:
    // Waits for the answer in a loop of its own. This needs `done` to come in a later turn: a quit
    // before exec has no effect, and the loop would never end.
    DeckWork change(DeckOrder order, const QByteArray& deck)
    {
        order.deck = deck;
        order.pictureWidth = 160;
        DeckWork result;
        QEventLoop loop;
        studio.change(order, [&](const DeckWork& work) {
            result = work;
            loop.quit();
        });
        loop.exec();
        return result;
    }

    Painters painters;
    DeckStudio studio{designs(), painters};
};

} // namespace

TEST_F(WholeDecks, keepTheirWordsSlidesAndNotesWhateverChanges)
{
    DeckOrder layout, look, both, dressed;
    layout.changesLayout = both.changesLayout = true;
    look.look = "Grove";
    both.look = "Midnight";
    dressed.colors = Plum;
    dressed.fonts = {"Caladea", {}, "Liberation Sans", {}};
    for (const QString name : {"en-16x9-branded", "zh-4x3"})
        for (const DeckOrder& order : {layout, look, both, dressed}) {
            SCOPED_TRACE(name.toStdString() + (order.changesLayout ? " layout " : " ") + order.look.toStdString());
            SlideFile before = SlideFile::open(talk(name)).value();
            const DeckWork work = change(order, talk(name));
            ASSERT_EQ(work.problem.toStdString(), "");
            SlideFile after = SlideFile::open(work.file).value();
            ASSERT_EQ(after.slides().size(), before.slides().size());
            int changed = 0;
            for (int slide = 0; slide < before.slides().size(); ++slide) {
                // wordsOn also selects the slide in both decks, which the look at the notes below
                // depends on.
                EXPECT_EQ(wordsOn(after, slide), wordsOn(before, slide)) << slide;
                EXPECT_EQ(after.target(after.slide(), "notesSlide").isEmpty(),
                          before.target(before.slide(), "notesSlide").isEmpty());
                changed += work.slides[slide].isChanged;
                EXPECT_EQ(work.slides[slide].isChanged, !work.slides[slide].picture.isNull());
            }
            // In the deck's own look some slides may find no arrangement and stay, so fewer
            // changes are asked for there.
            EXPECT_GE(changed, order.look.isEmpty() && order.changesLayout ? 8 : 13);
            const pugi::xml_node presentation = after.root(after.target("", "officeDocument"));
            const int masters = int(descendants(presentation, "p:sldMasterId").size());
            // A slide that stays keeps the former master in use beside the new one. If all have
            // changed, one master must be enough.
            EXPECT_LE(masters, changed < before.slides().size() ? 2 : 1) << "one for each look";
        }
}

TEST_F(WholeDecks, neighboursGetOtherArrangements)
{
    DeckOrder order;
    order.changesLayout = true;
    const DeckWork work = change(order, talk("en-16x9"));
    int compared = 0;
    for (int slide = 1; slide < work.slides.size(); ++slide) {
        const Design* design = designs().bySlideId(work.slides[slide].design, "16:9");
        if (!design || design->tidies()) // what somebody has drawn keeps its own
            continue;
        EXPECT_NE(work.slides[slide].design, work.slides[slide - 1].design) << slide;
        ++compared;
    }
    // Without this the test would pass if no slide had been set at all.
    EXPECT_GE(compared, 4);
}

TEST_F(WholeDecks, photosThatLieOverEachOtherBecomeCollages)
{
    DeckOrder order;
    order.changesLayout = true;
    const DeckWork work = change(order, talk("photos"));
    QVector<int> collages;
    for (int slide = 0; slide < work.slides.size(); ++slide)
        if (const Design* design = designs().bySlideId(work.slides[slide].design, "16:9"))
            if (design->kind == "collage")
                collages += slide;
    // Counted from 0, so the third and the fifth slide, and no others.
    EXPECT_EQ(collages, (QVector<int>{2, 4}));
}

TEST_F(WholeDecks, figuresThatTakeTheWholeSlideStayAsLarge)
{
    // No look is set in the order, as only then does the size of the body matter. The picture is
    // enlarged in the open deck, which the lambda reads again on its second call.
    SlideFile deck = SlideFile::open(talk("en-16x9")).value();
    deck.select(8);
    DeckOrder order;
    order.changesLayout = true;
    const auto canStandOnACard = [&] {
        const QVector<const Design*> chosen = order.designsFor(designs(), deck, Neighbours());
        return std::any_of(chosen.begin(), chosen.end(), [](auto* design) { return design->holds == "none"; });
    };
    EXPECT_TRUE(canStandOnACard());
    // Width and height below are the full page of a 16:9 deck in EMU, so the body takes more than
    // the 0.8 from which designs that hold "none" are dropped.
    const pugi::xml_node frame = descendants(deck.shapeTree(), "p:pic").front().child("p:spPr").child("a:xfrm");
    set(frame.child("a:off"), "x", "0");
    set(frame.child("a:off"), "y", "0");
    set(frame.child("a:ext"), "cx", "12192000");
    set(frame.child("a:ext"), "cy", "6858000");
    EXPECT_FALSE(canStandOnACard());
}

TEST_F(WholeDecks, colorsPickedByHandFollowTheSchemeAndStayReadable)
{
    SlideFile deck = SlideFile::open(talk("en-16x9")).value();
    for (int slide = 3; slide < 8; ++slide) { // a house colour, and one warning
        deck.select(slide);
        const pugi::xml_node run = descendants(deck.shapeTree(), "a:r").front();
        // Slides 3 to 6 share the blue, while the red occurs once.
        setFill(lettersOf(run), slide == 7 ? "#D00000" : "#0055AA");
    }
    DeckOrder order;
    order.colors = Plum;
    SlideFile after = SlideFile::open(change(order, deck.save()).file).value();
    for (int slide = 3; slide < 8; ++slide) {
        after.select(slide);
        const Theme theme(after);
        const pugi::xml_node run = descendants(after.shapeTree(), "a:r").front();
        const QColor ink = theme.fillIn(run.child("a:rPr"));
        EXPECT_GE(contrast(ink, theme.color("bg1")), readableContrast);
        // The blue has a hue of 210 and the fifth colour of the scheme one of 251. A run that kept
        // its blue would be 41 away and fail the limit of 12.
        if (slide == 7)
            EXPECT_EQ(ink, QColor("#D00000")) << "it says something";
        else
            EXPECT_LT(std::abs(ink.hslHue() - QColor(Plum[4]).hslHue()), 12);
    }
}

TEST_F(WholeDecks, symbolsAndCodeKeepTheirFonts)
{
    SlideFile deck = SlideFile::open(talk("en-16x9")).value();
    const auto runs = [](SlideFile& file) {
        file.select(4);
        return descendants(file.shapeTree(), "a:r");
    };
    const QStringList own{"Wingdings", "Courier New", "Georgia"};
    // Run 0 is left alone; runs 1 to 3 take the three faces in this order.
    for (int i = 0; i < own.size(); ++i)
        set(putInOrder(lettersOf(runs(deck)[size_t(i) + 1]).append_child("a:latin")), "typeface", own[i]);
    DeckOrder order;
    // Heading and text get the same name, so it doesn't matter which of them a run counts as.
    order.fonts = {"Caladea", {}, "Caladea", {}};
    SlideFile after = SlideFile::open(change(order, deck.save()).file).value();
    const auto faceOf = [&](int run) {
        return QString(runs(after)[size_t(run)].child("a:rPr").child("a:latin").attribute("typeface").value());
    };
    EXPECT_EQ(faceOf(1), "Wingdings");
    EXPECT_EQ(faceOf(2), "Courier New");
    // The attribute now holds a reference to the theme instead of a name, so it has to be resolved
    // first. The two faces above are compared as written.
    EXPECT_EQ(Theme(after).face(faceOf(3)), "Caladea");
}
