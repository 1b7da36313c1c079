/*
 * Checks the marks that styles put beside the points of a list: that there are as many as points,
 * that they can be seen, and that they stay beside their points. The tests build a list with
 * addText, let the fixture pick a style by its type and wait for "kept", then look at the
 * accessories that belong to the box. Tests that go through several cases undo or remove their
 * shapes in between, so that each case starts afresh.
 */
#include "zenpando/textbox/styles/textboxstyles_test.h"

TEST_F(TextboxStyles, showNumbersAlsoWhereTheThemeIsPale)
{
    drawing::ThemeColorScheme pale = slide.colorScheme();
    // A very light first accent colour. A mark that took it over unchanged would hardly stand out
    // from white, which the loop below measures.
    pale.setColor(drawing::Color::Accent1, drawing::Color::fromRgb(0xFFBBE0E3));
    ASSERT_EQ(slide.setColorScheme(pale), S_OK);
    Shape& box = addText("First\rSecond\rThird");
    ASSERT_EQ(choose(styleOfType(read(box).textboxType, TemplateType::NumberIcon), Choice::Click), "kept");
    ASSERT_EQ(accessoriesOf(box).size(), 3U);
    for (const Shape* mark : accessoriesOf(box))
        EXPECT_GE(drawing::contrast(mark->fill().color().toRgb(slide.themeAgent().interpreter()), qRgb(255, 255, 255)),
                  drawing::visibleContrast);
}

// The typed numbers, in Western and in Chinese writing, must go when icons take their place, and
// the words must stay as they are.
TEST_F(TextboxStyles, putIconsInPlaceOfTypedNumbers)
{
    for (const bool isChinese : {false, true}) {
        Shape& box = isChinese ? addText(QStringLiteral("1、预算安排\r2、团队分工\r3、时间计划"), 100, 350)
                               : addText("1. Budget for spring\r2. Team of five\r3. Schedule");
        const QStringList words = isChinese ? QStringList{"预算安排", "团队分工", "时间计划"}
                                            : QStringList{"Budget for spring", "Team of five", "Schedule"};
        for (const TemplateType type : {TemplateType::AiIcon, TemplateType::AiIcon2}) {
            const QString kind = read(box).textboxType;
            ASSERT_EQ(kind, "MultPara_icon");
            ASSERT_EQ(choose(styleOfType(kind, type), Choice::Click), "kept");
            EXPECT_EQ(wordsOf(box), words);
            const ShapeList icons = accessoriesOf(box);
            ASSERT_EQ(icons.size(), 3U);
            for (const Shape* icon : icons) {
                // An icon may reach into the frame by less than 12 points, where the margin lies,
                // and stands behind the box in the order of shapes.
                EXPECT_LT(icon->frame().right(), box.left() + 12);
                EXPECT_LT(icon->zOrderPosition(), box.zOrderPosition());
            }
            // Brings the typed numbers back, so that the second type of icon starts from the same
            // text as the first.
            ASSERT_EQ(presentation().transactionTool().undo(), S_OK);
        }
    }
}

TEST_F(TextboxStyles, giveEachOfManyPointsItsMark)
{
    for (const int count : {12, 20}) {
        QStringList points;
        for (int point = 1; point <= count; ++point)
            points.append(QStringLiteral("Point %1").arg(QChar('a' + point)));
        // The points read "Point b", "Point c" and so on, up to "Point u" for 20.
        Shape& box = addText(points.join('\r'), 100, 20);
        const QString kind = read(box).textboxType;
        ASSERT_EQ(choose(styleOfType(kind, TemplateType::NumberIcon), Choice::Click), "kept");
        EXPECT_EQ(accessoriesOf(box).size(), size_t(count));
        EXPECT_EQ(wordsOf(box), points);
        // The longer list has to end within 540 points of the top too, so the letters or the
        // spacing must give way, not the number of marks.
        EXPECT_LE(box.frame().bottom(), 540);
        // The marks are shapes of their own and would stay on the slide if only the box were
        // removed.
        ASSERT_EQ(service().removeStyleDecorations(&box), S_OK);
        box.remove();
    }
}

TEST_F(TextboxStyles, keepTheirMarksBesideThePointsInWiderLetters)
{
    Shape& box = addText("Water the young plants early in the morning\rWeed the beds once a week before it rains\r"
                         "Pick what is ripe and store it in the cellar\rMend the fence");
    box.textFrame().textRange().font().setName("Liberation Sans Narrow");
    const QString kind = read(box).textboxType;
    ASSERT_EQ(choose(styleOfType(kind, TemplateType::AiIcon), Choice::Click), "kept");
    // Counts the pairs in which the middle of a mark lies between the top and bottom of a point. A
    // mark that stands between two points adds nothing, so four points with their marks give 4.
    const auto marksBesidePoints = [&] {
        const ListItems points = buildItemList(box, pointsByLevel(box));
        int count = 0;
        for (const Shape* mark : accessoriesOf(box))
            count += int(std::ranges::count_if(points, [&](const ListItem& point) {
                const double middle = mark->frame().center().y();
                return middle >= point.rectangle.top() && middle <= point.rectangle.bottom();
            }));
        return count;
    };
    ASSERT_EQ(marksBesidePoints(), 4);
    const double height = box.drawing().textBody()->textRectangle().height();
    presentation().transactionTool().change([&] {
        // The fonts change through changeLook after the style has been kept, so the marks have to
        // be moved with the points and not made anew by choosing a style.
        return changeLook({&slide}, SlideMemory::Fonts, [&] {
            box.textFrame().textRange().font().setName("DejaVu Sans Mono");
            return S_OK;
        });
    });
    // Makes sure that the wider letters really broke into more lines. Without this the last check
    // could pass although no point had moved.
    ASSERT_GT(box.drawing().textBody()->textRectangle().height(), height * 1.4);
    EXPECT_EQ(marksBesidePoints(), 4);
}

TEST_F(TextboxStyles, bearBlankLinesOfAnotherLevelAndPointsOfTwoParagraphs)
{
    for (const char* text : {"Spring\r\rSummer\r\rAutumn", "Sow the beans and\r   the peas\rWater them\rReap"}) {
        Shape& box = addText(text);
        // Paragraphs count from 1 here. Blank ones go to level 2, those that begin with a space
        // stay without a bullet, and the rest get one. So "   the peas" belongs to the point above
        // it, and both texts have three points.
        for (int number = 1; number <= box.textFrame().textRange().paragraphCount(); ++number) {
            const TextRange paragraph = box.textFrame().textRange().paragraph(number);
            if (paragraph.text().trimmed().isEmpty())
                paragraph.paragraphFormat().setLevel(2);
            else if (!paragraph.text().startsWith(' '))
                paragraph.paragraphFormat().setBulletKind(BulletCharacter);
        }
        const QStringList words = wordsOf(box);
        const QString kind = read(box).textboxType;
        ASSERT_EQ(choose(styleOfType(kind, TemplateType::AiIcon), Choice::Click), "kept") << text;
        EXPECT_EQ(accessoriesOf(box).size(), 3U) << text;
        EXPECT_EQ(wordsOf(box), words);
        presentation().transactionTool().undo();
        box.remove();
    }
}

TEST_F(TextboxStyles, goByTheLettersAndNotByABlankLineBeforeThem)
{
    Shape& box = addText("\rFirst\rSecond\rThird");
    box.textFrame().textRange().font().setSize(24);
    text::PropertySet small;
    // Sizes in a property set are in twentieths of a point, so this is 8 points. It goes only to
    // the first character, the mark of the blank first line.
    small.setSize(8 * 20);
    ASSERT_EQ(box.textFrame().body()->apply(small, 0, 1), S_OK);
    const TextboxStyleInfo info = read(box);
    // The size reported must be that of "First" and not the 8 of the blank line; otherwise the
    // style would set the whole list too small.
    EXPECT_EQ(info.fontSize, 24);
    ASSERT_EQ(choose(styleOfType(info.textboxType, TemplateType::Normal), Choice::Click), "kept");
    EXPECT_EQ(box.textFrame().textRange().paragraph(2).font().size(), 24);
}
