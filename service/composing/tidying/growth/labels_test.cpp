/*
 * Checks what tidying does to the words in small drawings: how large they get, which ink and fill
 * they end with, and what they keep clear of. Each test builds its markup with form() and line(),
 * puts it on a page, runs tidiedInPlace() and measures the file that comes out, finding shapes by
 * their ids. Where growth or new ink is the point, the outcome must be Done. Where only a limit
 * must hold, a page left as it was is measured instead.
 */
#include "service/composing/tidying/growth/drawn_test.h"

#include "service/package/theme.h"

TEST(Labels, growInBoxesBelowAPaleSheet)
{
    const QSizeF page = pageWithHeadline().size();
    const double high = 0.3 * page.height(), top = 0.3 * page.height(), wide = 0.42 * page.width();
    // The boxes begin at 0.05 and 0.53 of the page's width; being 0.42 wide, they leave 0.06
    // between them.
    const auto left = [&](int i) { return (0.05 + 0.48 * i) * page.width(); };
    QString drawing;
    for (int i = 0; i < 2; ++i)
        drawing += form(101 + i, "rect", {left(i), top, wide, high}, "Helper");
    // Added last, so it lies over the first box, reaching 6 beyond it at the top and on both
    // sides. Its fill is 25 percent opaque, so the words still show through. The replacement looks
    // for the exact fill that form() writes and does nothing if that is worded differently.
    drawing += form(110, "rect", {left(0) - 6, top - 6, wide + 12, 0.6 * page.height()}, "")
                   .replace(R"(<a:schemeClr val="accent1"/>)",
                            R"(<a:schemeClr val="accent2"><a:alpha val="25000"/></a:schemeClr>)");
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    EXPECT_GT(firstLineIn(SlideFile::open(work.file).value(), 101).size, 16);
}

TEST(Labels, growAwayFromALineBesideThem)
{
    constexpr int label = 201;
    // Bare words: the shape loses its fill, and its text starts at the left. The pattern ends at
    // the closing p:spPr, so that only the fill of the shape is taken out.
    const auto words = [](int id, const QPointF& at, const QString& text) {
        return form(id, "rect", {at, QSizeF(90, 24)}, text)
            .replace(QRegularExpression("<a:solidFill>.*</a:solidFill></p:spPr>"), "</p:spPr>")
            .replace("algn=\"ctr\"", "algn=\"l\"");
    };
    const QString drawing = words(label, {300, 250}, "leaves fall") + words(202, {520, 330}, "rain comes") +
                            form(301, "ellipse", {120, 200, 90, 90}, "Litter") +
                            form(302, "ellipse", {640, 200, 90, 90}, "Soil");
    const auto lettersIn = [](const SlideFile& file) {
        for (const SlideShape& shape : readSlide(file).shapes)
            if (shape.id == label)
                return shape;
        return SlideShape();
    };
    // The page is read once without the line, to learn where the letters themselves end; their box
    // is wider. The line then starts 7 to the right of them at half their height, so they cannot
    // grow that way without reaching it.
    const QRectF letters = lettersIn(pageWith(drawing)).seen();
    const QPointF start(letters.right() + 7, letters.center().y());
    const Work work = tidiedInPlace(pageWith(drawing + line(110, start, start + QPointF(50, 60))));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    const SlideShape now = lettersIn(result);
    EXPECT_GT(now.size(), 1.1 * 12);
    // Growth alone is not enough: the letters, now above 13.2, must still end before the line
    // begins.
    EXPECT_LT(now.seen().right(), boxIn(result, 110).left());
}

TEST(Labels, growTogetherWithTheLineOfWordsBelowTheirDrawing)
{
    constexpr int label = 300, note = 301;
    constexpr double size = 10;
    // Three boxes stand in a column with gaps of 29 and 31, each bridged by a line, and further
    // lines lead to a fourth box at the right. The label stands among those lines, and the note 21
    // below the column, outside the drawing proper.
    SlideFile file = pageWith(
        form(101, "rect", {220, 175, 326, 60}, "Soil") + form(102, "rect", {220, 264, 326, 60}, "Upper store") +
        form(103, "rect", {220, 355, 326, 60}, "Ground water") + form(104, "roundRect", {700, 287, 180, 76}, "River") +
        line(110, {384, 235}, {384, 264}) + line(111, {384, 324}, {384, 355}) + line(112, {546, 279}, {700, 303}) +
        line(113, {546, 381}, {700, 344}));
    appendTextBox(file.shapeTree(), label, "Label", {562, 385, 140, 25}, {size, "tx1", "l", "t"}, "slow");
    appendTextBox(file.shapeTree(), note, "Note", {220, 436, 440, 30}, {size, "tx1", "l", "t"},
                  "Sealed areas: rain goes to the upper store directly");
    const Work work = tidiedInPlace(file);
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Both texts start at 10 and must get above 11; the id in the message tells which one stayed
    // behind.
    for (const int text : {label, note})
        EXPECT_GT(firstLineIn(result, text).size, 1.1 * size) << text;
}

TEST(Labels, takeNoFurtherLineBesideAnArrow)
{
    constexpr int label = 201;
    // The words' box ends at 390 while the upright line stands at 388, so there is no room to
    // widen to the right.
    const QString words = form(label, "rect", {300, 250, 90, 40}, "home book, every day")
                              .replace(QRegularExpression("<a:solidFill>.*</a:solidFill></p:spPr>"), "</p:spPr>")
                              .replace("algn=\"ctr\"", "algn=\"l\"");
    const SlideFile file =
        pageWith(words + line(110, {388, 200}, {388, 340}) + form(301, "rect", {330, 140, 120, 60}, "Parents") +
                 form(302, "rect", {330, 340, 120, 60}, "Teacher"));
    const Work work = tidiedInPlace(file);
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    const double size = firstLineIn(result, label).size;
    // The width needed rises with the letters: at size 12 it is 63.6, so the box must be wider
    // than 78. Letters that grow in a box of the same width would push the second word onto a
    // further line.
    EXPECT_GT(boxIn(result, label).width() - 14.4, 5.3 * size) << "room for its first two words";
}

TEST(Labels, turnWhiteOnDarkBoxesWhileOthersStayBlack)
{
    QString drawing;
    // Only the middle box is dark. All three get black ink of their own, since form() sets none,
    // so the ink has to be changed on one box and left alone on its neighbours.
    for (int i = 0; i < 3; ++i)
        drawing += form(101 + i, "rect", {100. + 260 * i, 250, 200, 80}, i == 1 ? "Queue" : "Socket")
                       .replace(R"(<a:schemeClr val="accent1"/>)",
                                QString(R"(<a:srgbClr val="%1"/>)").arg(i == 1 ? "3333CC" : "00CC99"))
                       .replace(R"(<a:rPr sz="1200"/>)", R"(<a:rPr sz="1600"><a:solidFill><a:srgbClr val="000000"/>)"
                                                         R"(</a:solidFill></a:rPr>)");
    const Work work = tidiedInPlace(pageWith(drawing));
    ASSERT_EQ(work.outcome, Work::Done) << work.problem.toStdString();
    const SlideFile result = SlideFile::open(work.file).value();
    // Any ink with enough contrast will do here; on the light box it must be exactly the black it
    // had.
    EXPECT_GE(contrast(firstLineIn(result, 102).ink, "#3333CC"), readableContrast);
    EXPECT_EQ(firstLineIn(result, 101).ink, QColor(Qt::black));
}

TEST(Labels, keepOffWhatIsDrawnAtTheSideOfTheirBox)
{
    constexpr int label = 103, door = 110;
    // Multiplied by the size of the letters, this gives the distance from the middle of the word
    // to its end.
    constexpr double halfOfWord = 2.05; // sizes of letters
    const auto room = [](int id, const QRectF& box, const QString& text, const char* size) {
        return form(id, "rect", box, text).replace("1200", size);
    };
    // The rooms share their walls, so none can widen without meeting another. The door reaches
    // from 395 to 416 and so stands 10 inside the label's box, which ends at 405.
    const SlideFile file = pageWith(room(101, {53, 168, 267, 227}, "Studio in use 41 hours a week", "1700") +
                                    room(102, {320, 168, 85, 120}, "Changing room", "1300") +
                                    room(label, {320, 288, 85, 107}, "Entrance", "1300") +
                                    room(104, {405, 168, 235, 227}, "Studio empty since 2022", "1800") +
                                    room(door, {395, 313, 21, 48}, "", "1300").replace("accent1", "accent2"));
    const Work work = tidiedInPlace(file);
    const SlideFile result = SlideFile::open(work.outcome == Work::Done ? work.file : file.save()).value();
    // At first the door is 32.5 from the middle of the label, and size 13 needs 26.65. With both
    // left in place, letters of about 15.9 would touch the door.
    EXPECT_GT(boxIn(result, door).left() - boxIn(result, label).center().x(),
              halfOfWord * firstLineIn(result, label).size);
}

TEST(Notes, stayPaleWhereAnArrowBeginsOnThem)
{
    // `inside` is how far above the note's lower edge its arrow starts. The notes are white with
    // an outline in the colour of the arrows, and the fill of the first one after tidying is
    // returned.
    const auto fillOfNoteWith = [](double inside) {
        QString drawing;
        for (int i = 0; i < 3; ++i) {
            const QRectF note(80 + 280 * i, 180, 200, 60);
            drawing +=
                form(101 + i, "rect", note, "Look here")
                    .replace(R"(<a:schemeClr val="accent1"/></a:solidFill></p:spPr>)",
                             R"(<a:srgbClr val="FFFFFF"/></a:solidFill><a:ln><a:solidFill><a:srgbClr val="B9252E"/>)"
                             R"(</a:solidFill></a:ln></p:spPr>)") +
                line(110 + i, {note.center().x(), note.bottom() - inside}, {note.center().x() + 40, 330})
                    .replace(R"(<a:schemeClr val="tx1"/>)", R"(<a:srgbClr val="B9252E"/>)");
        }
        const Work work = tidiedInPlace(pageWith(drawing));
        // The page used when nothing was done still has white notes, so the first check below also
        // fails if tidying did not take place.
        const SlideFile result =
            SlideFile::open(work.outcome == Work::Done ? work.file : pageWith(drawing).save()).value();
        return Theme(result).fillOf(findShape(result.shapeTree(), 101));
    };
    // An arrow from the very edge leaves the note free to take another fill. One that starts 20
    // inside a note 60 high is drawn over it, and there the white must stay.
    EXPECT_NE(fillOfNoteWith(0), QColor(Qt::white));
    EXPECT_EQ(fillOfNoteWith(20), QColor(Qt::white));
}
