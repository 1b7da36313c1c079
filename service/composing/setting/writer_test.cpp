/*
 * Checks the written words by way of whole offers: a sample slide is altered, composed in the
 * user's own look with the arrangement "rows", and the finished file is read back. The nodes of a
 * slide that was read point into its file, so changing them changes what is offered. Inks are
 * compared as the theme of the result gives them, whether they were written by name or by value.
 */
#include "service/composing/offers_test.h"

#include "service/composing/page/inks.h"
#include "service/package/markup.h"
#include "service/reading/samples_test.h"

TEST(Writer, keepsWhatIsGreyedOutPalerAndBoldWordsInTheirText)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape text = readSlide(file).shapes[1];
    ASSERT_GE(text.lines.size(), 3);
    // The last line becomes grey and the others black, which gives isMuted a strong line of the
    // same rank to compare with. The addresses can be compared because the list is const and isn't
    // copied.
    for (const SlideLine& line : text.lines)
        for (const pugi::xml_node run : descendants(line.paragraph, "a:r"))
            setFill(lettersOf(run), &line == &text.lines.last() ? "#B2B2B2" : "#000000");
    const pugi::xml_node run = descendants(text.lines.first().paragraph, "a:r").front();
    // Copied after the inks are set, so the bold words are black like their line and differ in
    // weight alone.
    const pugi::xml_node bold = run.parent().insert_copy_after(run, run);
    bold.child("a:t").text() = " at once";
    set(lettersOf(bold), "b", 1);

    const Work work = offerFor(file, [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    QColor greyed, stressed;
    for (const SlideShape& shape : readSlide(result).shapes)
        for (const pugi::xml_node written : descendants(shape.node, "a:r")) {
            const QString words = written.child("a:t").text().get();
            // Only a run that holds the whole last line counts. If the words were lost or split,
            // the colour would stay invalid and the assertion below would fail.
            if (words == text.lines.last().text)
                greyed = theme.fillIn(lettersOf(written));
            else if (words.endsWith("at once"))
                stressed = theme.fillIn(lettersOf(written));
        }
    ASSERT_TRUE(greyed.isValid() && stressed.isValid());
    // Bold words inside a line must not get a coloured ink as a heading's label would.
    EXPECT_TRUE(isPlain(stressed)) << stressed.name().toStdString();
    // The same distance of 3 by which isMuted knows a greyed line, so the result would still look
    // greyed.
    EXPECT_GT(contrast(greyed, stressed), 3) << greyed.name().toStdString();
    // Paler, but not as pale as before if that can't be read: the grey goes through readable on
    // its way.
    EXPECT_GE(contrast(greyed, Qt::white), readableContrast) << greyed.name().toStdString();
}

TEST(Writer, keepsAWordOfThanksALineBelowAListInItsColourAndInTheMiddle)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QString thanks = "Thank you all!";
    const double width = file.size().width();
    // From a quarter of the width and half as wide, so its middle is that of the slide.
    appendTextBox(file.shapeTree(), 90, "Thanks", {0.25 * width, 440, 0.5 * width, 40}, {28, "#E08A00", "ctr"}, thanks);
    const Work work = offerFor(file, [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = *SlideFile::open(work.file);
    double end = 0; // of the list
    // The lowest edge of all other shapes. The thanks count as 0, so they can't push the limit
    // that they are measured by.
    for (const SlideShape& shape : readSlide(result).shapes)
        end = std::max(end, shape.text() == thanks ? 0 : shape.box.bottom());
    for (const SlideShape& shape : readSlide(result).shapes)
        if (shape.text() == thanks) {
            // With letters of 28 points the gap must be at least 25.2, close to an empty line.
            EXPECT_GE(shape.box.top(), end + 0.9 * shape.size());
            // The exact value is expected, so the colour must come through without being darkened
            // for contrast.
            EXPECT_EQ(shape.lines.first().ink, QColor("#E08A00"));
            EXPECT_STREQ(shape.lines.first().paragraph.child("a:pPr").attribute("algn").value(), "ctr");
        }
}

TEST(Writer, stressesNoMoreWordsOfAHeadingThanTheUser)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideShape text = readSlide(file).shapes[1];
    // Levels go 0, 1, 0 and so on: even lines are headings, each with a plain run and a bold one
    // after it.
    for (int i = 0; i < text.lines.size(); ++i) {
        pugi::xml_node paragraph = text.lines[i].paragraph;
        set(paragraph.child("a:pPr") ? paragraph.child("a:pPr") : paragraph.prepend_child("a:pPr"), "lvl", i % 2);
        // The text was read before the bold run is added, so its first line still holds only the
        // plain words that are looked for below.
        const pugi::xml_node run = paragraph.child("a:r");
        if (i % 2 == 0) {
            const pugi::xml_node bold = paragraph.insert_copy_after(run, run);
            bold.child("a:t").text() = " at once";
            set(lettersOf(bold), "b", 1);
        }
    }
    const Work work = offerFor(SlideFile::open(file.save()).value(),
                               [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    int stressed = 0;
    for (const pugi::xml_node run : descendants(result.shapeTree(), "a:r")) {
        const QString words = run.child("a:t").text().get();
        const bool isBold = run.child("a:rPr").attribute("b").as_bool();
        stressed += isBold && words.endsWith("at once");
        // The plain words of the first heading must not become bold along with their neighbours,
        // which is the work of keepsPlain.
        EXPECT_FALSE(isBold && words == text.lines.first().text);
    }
    // Without this the test would also pass if no word had stayed bold.
    EXPECT_GT(stressed, 0);
}

TEST(Writer, givesAListOneInkWhereThePageShadesOff)
{
    const SlideFile file = sampleSlide(ShortPoints);
    // White is weaker on the light end than on the dark one, so an ink chosen spot by spot could
    // differ from line to line.
    shadeOff(file, "#8FE3FF", "#2080B0");
    for (const pugi::xml_node run : descendants(file.shapeTree(), "a:r"))
        setFill(lettersOf(run), "#FFFFFF");
    const Work work = offerFor(file, [](const Design& one) { return one.own && one.arrangement == "rows"; });
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const Theme theme(result);
    QStringList inks;
    for (const pugi::xml_node run : descendants(result.shapeTree(), "a:r"))
        inks += theme.fillIn(lettersOf(run)).name();
    // One entry must be left. A run without a fill would fail too, since an invalid colour gives
    // its name as black.
    inks.removeDuplicates();
    EXPECT_EQ(inks, QStringList("#ffffff"));
}
