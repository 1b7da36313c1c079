#include "service/composing/page/ownlook.h"

#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/recognition.h"
#include "service/reading/samples_test.h"

#include <QPainter>

#include <gtest/gtest.h>

TEST(OwnLook, theBodyBeginsBelowARuleUnderTheHeadline)
{
    SlideFile file = sampleSlide(ShortPoints);
    for (const SlideShape& shape : readSlide(file).shapes)
        setBox(shape.node, shape.box.translated(0, shape.placeholder == "title" ? 20 : 40));
    const auto body = [&] {
        const SlideContent content = readSlide(file);
        const SlideShape& title = content.shapes.first();
        return areaForBody(file, content, recognise(content), {{}, {{title.id, title.seen()}}});
    };
    const QRectF rule(60, body().top() - 2, 120, 0);
    appendMarkup(file.shapeTree(),
                 QString(R"(<p:cxnSp><p:nvCxnSpPr><p:cNvPr id="90" name="Rule"/><p:cNvCxnSpPr/><p:nvPr/></p:nvCxnSpPr>)"
                         R"(<p:spPr><a:xfrm><a:off x="%1" y="%2"/><a:ext cx="%3" cy="0"/></a:xfrm><a:prstGeom )"
                         R"(prst="line"/><a:ln w="25400"><a:solidFill><a:schemeClr val="accent2"/></a:solidFill>)"
                         R"(</a:ln></p:spPr></p:cxnSp>)")
                     .arg(emu(rule.x()))
                     .arg(emu(rule.y()))
                     .arg(emu(rule.width())));
    EXPECT_GT(body().top(), rule.bottom() + 6);
}

TEST(OwnLook, theBodyKeepsClearOfDotsInACorner)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill(Qt::white);
    const auto room = [&] { return roomForBody(file, content, recognise(content), bare); };
    const QRectF free = room(), dots(free.right() - 30, free.bottom() - 60, 30, 60);
    for (const double down : {0, 25, 50})
        QPainter(&bare.picture).fillRect(QRectF(dots.left(), dots.top() + down, 9, 9), QColor(190, 190, 190));
    EXPECT_FALSE(room().isEmpty());
    EXPECT_FALSE(room().intersects(dots));
}

TEST(OwnLook, theBodyEndsBeforeSoftLight)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill(QColor("#D4DFE5"));
    const auto room = [&] { return roomForBody(file, content, recognise(content), bare); };
    const QRectF free = room(), light(free.right() - 100, free.top() + 60, 300, 150);
    for (double edge = 0; edge <= 10; ++edge) {
        QColor shade("#F0EEDF");
        shade.setAlphaF(0.2);
        QPainter(&bare.picture).fillRect(grown(light, -edge), shade);
    }
    EXPECT_FALSE(room().isEmpty());
    EXPECT_FALSE(room().intersects(grown(light, -5)));
}

TEST(OwnLook, theBodyBeginsWithItsWordsOnAFaintBand)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill(QColor("#D4DFE5"));
    const auto room = [&] { return roomForBody(file, content, recognise(content), bare); };
    const QRectF free = room();
    const QRectF band(0, free.center().y(), free.left() + 80, content.size.height());
    QPainter(&bare.picture).fillRect(band, QColor("#E4DFDA"));
    EXPECT_EQ(room().left(), free.left());
}

TEST(OwnLook, theBodyLeavesAirAboveSmallWordsOfThePage)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    bare.picture.fill("#FCF6EC");
    const auto room = [&] { return roomForBody(file, content, recognise(content), bare); };
    const QRectF free = room();
    const double top = free.bottom() + 5;
    for (double x = free.right() - 150; x < free.right(); x += 6) // letters
        QPainter(&bare.picture).fillRect(QRectF(x, top, 1, 6), QColor("#A09888"));
    EXPECT_FALSE(room().isEmpty());
    EXPECT_LT(room().bottom(), top - 12);
}

TEST(OwnLook, theBodyHasTheHeadlinesMarginAtBothSides)
{
    const SlideFile file = sampleSlide(ShortPoints);
    for (const pugi::xml_node shape : shapesIn(file.root(file.layout()).child("p:cSld").child("p:spTree")))
        if (placeholderKind(shape) == "body") // it ends far before its headline does
            setBox(shape, {60, 120, 500, 360});
    const SlideShape list = readSlide(file).shapes[1];
    setBox(list.node, {60, 120, 500, 360});
    const SlideContent content = readSlide(file);
    const SlideShape& title = content.shapes.first();
    const double width = content.size.width();
    const PaintedSlide bare{{}, {{title.id, {60, 40, 300, 40}}}};
    EXPECT_NEAR(areaForBody(file, content, recognise(content), bare).right(), width - 60, 1);

    const QVector<QRectF> rooms = roomsBelowTitle({30, 120, width - 50, 300}, file, content, recognise(content), bare);
    ASSERT_FALSE(rooms.isEmpty());
    EXPECT_NEAR(rooms.first().left(), 60, 0.1);
    EXPECT_NEAR(rooms.first().right(), width - 60, 0.1);
}

TEST(OwnLook, pointsStayBelowAHeadlineFarFromThePagesEdge)
{
    constexpr double start = 260;
    const SlideFile file = sampleSlide(ShortPoints);
    for (const double left : {start, 60.0}) {
        setBox(readSlide(file).shapes[1].node, {left, 120, 600, 360});
        const SlideContent content = readSlide(file);
        const SlideShape& title = content.shapes.first();
        const PaintedSlide bare{{}, {{title.id, {start + 7, 40, 300, 40}}}};
        const QVector<QRectF> rooms = roomsBelowTitle({30, 120, 880, 300}, file, content, recognise(content), bare);
        ASSERT_EQ(rooms.size(), left == start ? 1 : 0);
        if (!rooms.isEmpty())
            EXPECT_NEAR(rooms.first().left(), start + 7, 0.1);
    }
}

TEST(OwnLook, theBodyEndsInLineWithAPanelBelowIt)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const QRectF room(60, 120, 800, 250);
    for (const double further : {-20, 30, 90}) {
        setFill(appendTextBox(file.shapeTree(), 90, "Panel", {60, 400, 800 + further, 50}, {14}, "Come at ten")
                    .child("p:spPr"),
                "accent1");
        const SlideContent content = readSlide(file);
        PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
        bare.picture.fill(Qt::white);
        Reading reading;
        reading.fixed = {content.shapes.size() - 1};
        EXPECT_NEAR(inLineWithPanels(room, content, reading, bare).right(), 860 + (further < 90 ? further : 0), 0.1);
        if (further < 90) // the panel may begin with the words of the frame above it
            EXPECT_EQ(inLineWithPanels(room.adjusted(-7, 0, 0, 0), content, reading, bare).left(), room.left());
        file.shapeTree().remove_child(findShape(file.shapeTree(), 90));
    }
}

TEST(OwnLook, theBodyGoesOnWhereThePageShadesOffSlowly)
{
    const SlideFile file = sampleSlide(ShortPoints);
    const SlideContent content = readSlide(file);
    PaintedSlide bare{QImage(content.size.toSize(), QImage::Format_RGB32), {}};
    const auto roomOn = [&](const QBrush& ground) {
        QPainter(&bare.picture).fillRect(bare.picture.rect(), ground);
        return roomForBody(file, content, recognise(content), bare);
    };
    QLinearGradient shade(0, 0, bare.picture.width(), 0);
    shade.setColorAt(0, "#061228");
    shade.setColorAt(1, "#3C74D8");
    EXPECT_EQ(roomOn(shade), roomOn(QColor("#061228")));
}
