/*
 * Checks the timeline service on a live presentation: inserting, changing, previewing, failing,
 * and hovering in the dialog's page. The fixture turns the service's signals into words in ends,
 * and the preview's JSON into an object. A test starts a request, waits with end() for the words,
 * then compares slides, tags and undo steps. Content and undo count taken beforehand show whether
 * a request left anything behind.
 */
#include "zenpando/scene/timeline/ktimelinedataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/scene/pages/scenedialog_test.h"

#include "host/document/application.h"
#include "host/document/ownprompt.h"
#include "host/document/shape.h"
#include "host/testing/hostfixture.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

class Timelines : public HostFixture
{
protected:
    Timelines()
    {
        // Words are appended in the order the signals arrive. A change that reports
        // timeLineChanged and then applyTemplteFinish reads "changed ok", and an end reported
        // twice would show as an extra word.
        QObject::connect(&service, &KTimelineDataService::applyTemplteFinish,
                         [this](bool ok) { ends += ok ? "ok " : "not "; });
        QObject::connect(&service, &KTimelineDataService::downloadTemplateFailed, [this] { ends += "failed "; });
        QObject::connect(&service, &KTimelineDataService::timeLineChanged,
                         [this](bool ok) { ends += ok ? "changed " : "unchanged "; });
        QObject::connect(&service, &KTimelineDataService::getTimeLinePreview,
                         [this](const QString& json) { preview = QJsonDocument::fromJson(json.toUtf8()).object(); });
    }

    // Asks the online service for the styles that suit the given number of events and takes the
    // templateInfo of one, counted from 0. An emphasis style is set only when some event is
    // emphasised.
    static TimelineChoice choice(int style, int count, const QStringList& emphasis = {}, const QString& color = {})
    {
        const QJsonObject question{{"screen", "16:9"}, {"count", count}};
        const QString url = getDomainUrlWithPath("pomraapiquarx", "/beautify/scene/v1/timelines");
        const QJsonObject data = QJsonDocument::fromJson(fetchFromStandIn(url, &question))["data"].toObject();
        TimelineChoice made;
        made.templateInfo = data["styles"][style]["templateInfo"].toObject().toVariantMap();
        made.emphasis = emphasis;
        made.emphasisStyle = emphasis.isEmpty() ? "" : "1";
        made.colorId = color;
        return made;
    }
    // Waits for the first word, then calls idle() before reading, so that signals which come in
    // the meantime count too. The record is emptied for the next request.
    QString end()
    {
        EXPECT_TRUE(waitUntil([&] { return !ends.isEmpty(); }));
        idle();
        return std::exchange(ends, {}).trimmed();
    }

    _Slide& on(int number) const { return *presentation().slides().item(number); }
    // The texts of a timeline's events, in their order: "1999 born|2005 school".
    QString events(int number) const
    {
        KBeautifySlide units(&on(number));
        units.collectSlideShapes();
        QStringList texts;
        for (int item = 1; item <= units.itemCount(); ++item) {
            QStringList own;
            for (Shape* shape : units.diagramItemShapes(item))
                if (QString text; succeeded(getShapeText(shape, &text)) && !text.isEmpty())
                    own.append(text);
            // An item without text still adds an empty entry, so a slide with five filled events
            // and a sixth empty one ends in a bare "|".
            texts.append(own.join(' '));
        }
        return texts.join('|');
    }
    // Fills each shape that still has a prompt with a text naming slide and item. On slide 2, item
    // 1 gives 10 * 2 + 1, so "date21" where the unit type ends in "a" and "deed21" elsewhere.
    void type(int number)
    {
        KBeautifySlide units(&on(number));
        units.collectSlideShapes();
        for (int item = 1; item <= units.itemCount(); ++item)
            for (Shape* shape : units.diagramItemShapes(item))
                if (!ownPrompt(*shape).isEmpty())
                    setShapeText(shape, (shape->tags().value(TagKey::unitType).endsWith('a') ? "date" : "deed") +
                                            QString::number(10 * number + item));
    }

    KTimelineDataService& service = *ZenPandoManager::instance()->getTimelineDataService();
    // Passed as the asker of the requests; the service needs only some QObject here.
    QObject page;
    QString ends;
    QJsonObject preview;
};

} // namespace

TEST_F(Timelines, runOverSlidesAndKeepTheirWords)
{
    const std::string before = contentOf(presentation());
    const int slides = presentation().slides().count();
    const int steps = presentation().transactionTool().undoCount();
    // Nine events are spread over two slides, five and four, which the joined counts "54" show.
    // Event 7 is then the second on the second slide, as 7 - 5 = 2, and the first slide carries no
    // emphasis. Both slides together must cost a single undo step.
    service.insertTimeLine(1, choice(0, 9, {"7"}), &page);
    ASSERT_EQ(end(), "ok");
    ASSERT_EQ(presentation().slides().count(), slides + 2);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    EXPECT_EQ(on(2).tags().value(TagKey::slideItemCount) + on(3).tags().value(TagKey::slideItemCount), "54");
    EXPECT_EQ(on(3).tags().value(TagKey::timelineEmphasis), "2");
    EXPECT_EQ(on(2).tags().value(TagKey::timelineEmphasis), "");

    service.changeTimeLine(2, choice(3, 5), TimelineChange::Template, &page); // its prompts stay prompts
    ASSERT_EQ(end(), "changed ok");
    type(2);
    const QString words = events(2);
    // Five dates prove that each event still had its prompt after the change; otherwise type()
    // would have passed it over.
    ASSERT_EQ(words.count("date"), 5);
    // getCurrentTimeLineInfo takes no slide number, so the slide has to be selected first.
    on(2).select();
    EXPECT_EQ(QJsonDocument::fromJson(service.getCurrentTimeLineInfo().toUtf8())["count"], "5");
    // The typed words must survive each change of style, count and colour. With six events for
    // five texts the last stays empty, and the "|" it leaves at the end is cut off before
    // comparing.
    for (const auto& [style, count, color] : {std::tuple(1, 5, ""), {3, 5, ""}, {2, 6, ""}, {2, 6, "5"}, {2, 6, "0"}}) {
        service.changeTimeLine(2, choice(style, count, {}, color), TimelineChange::Template, &page);
        ASSERT_EQ(end(), "changed ok") << style;
        EXPECT_EQ(events(2).remove(QRegularExpression("\\|$")).toStdString(), words.toStdString()) << style;
        EXPECT_EQ(on(2).tags().value(TagKey::slideItemCount).toInt(), count);
    }
    on(2).tags().add(TagKey::slideId, "s77_4"); // a theme's
    on(2).tags().remove(TagKey::diagramGroupCode);
    // With room for only three events, the words of the fourth and fifth must not be lost: they
    // follow the third deed, each as a line of its own.
    service.changeTimeLine(2, choice(2, 3, {}, ""), TimelineChange::Template, &page);
    ASSERT_EQ(end(), "changed ok");
    EXPECT_EQ(events(2).toStdString(), "date21 deed21|date22 deed22|date23 deed23\rdate24\rdeed24\rdate25\rdeed25");
    // The difference of the two counts is the number of steps made since the start, so this undoes
    // the whole test at once.
    presentation().transactionTool().undo(presentation().transactionTool().undoCount() - steps);
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Timelines, showHowTheyWouldLook)
{
    const std::string before = contentOf(presentation());
    // Thirteen events need three slides, hence three pictures in the list.
    service.requestTimeLinePreview(1, choice(1, 13, {"2", "8"}, "3"), {480, 270}, &page);
    ASSERT_EQ(end(), "ok");
    ASSERT_EQ(preview["list"].toArray().size(), 3);
    // The text before the first comma is the head of a data URL; the rest is the picture in
    // Base64.
    const QByteArray picture =
        QByteArray::fromBase64(preview["list"].toArray()[0].toString().section(',', 1).toLatin1());
    EXPECT_EQ(QImage::fromData(picture).size(), QSize(480, 270));
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Timelines, faultsEndOnceAndLeaveNothing)
{
    const TimelineChoice whole = choice(0, 9);
    const QVariantList slides = whole.templateInfo["slides"].toList();
    TimelineChoice two = whole; // no slide, only how events look
    two.templateInfo["slides"] = slides.mid(slides.size() - 2);
    TimelineChoice unknown = whole;
    unknown.templateInfo["slides"] = QVariantList{QVariantMap{{"sid", "1"}}, slides[1], slides[2]};
    const QString second = fileOf(slides[1].toMap()["sid"].toString());
    // Without this file name the faults set by bend() further down would hit nothing, and the test
    // would prove little.
    ASSERT_FALSE(second.isEmpty());
    const std::string before = contentOf(presentation());
    // After a failure the wanted words must come exactly once, the content must be unchanged and
    // no second document may stay open. As end() empties the record, the cases can follow one
    // another.
    const auto endsWithout = [&](const char* what, const char* wanted) {
        EXPECT_EQ(end(), wanted) << what;
        EXPECT_TRUE(contentOf(presentation()) == before) << what;
        EXPECT_EQ(DocumentCollection::instance().count(), 1);
    };
    service.insertTimeLine(1, two, &page);
    endsWithout("two records", "failed");
    service.insertTimeLine(1, unknown, &page);
    endsWithout("an unknown file", "failed");
    // The damage is in the second slide's file, so an insertion that stopped halfway would show in
    // the content.
    bend(second, {{"wrongMd5", true}});
    service.insertTimeLine(1, whole, &page);
    endsWithout("a damaged middle file", "failed");
    // A change that cannot be made reports through both signals, unlike a failed insertion, which
    // ends with "failed" alone.
    service.changeTimeLine(1, whole, TimelineChange::Template, &page);
    endsWithout("a slide without timeline", "unchanged not");

    // The slide goes, or the page, while the files come.
    _Slide* slide = presentation().slides().item(1)->duplicate();
    bend(second, {{"delay", 200}});
    service.changeTimeLine(slide->index(), choice(1, 9), TimelineChange::Template, &page);
    // Removed right after the request, without waiting, so the service has to cope with a slide
    // that no longer exists when it wants to apply the template.
    slide->remove();
    endsWithout("a slide that went", "unchanged not");
    auto closing = std::make_unique<QObject>();
    service.insertTimeLine(1, choice(2, 9), closing.get());
    closing.reset();
    // No signal is expected once the asker is gone, so end() would wait in vain. idle() lets
    // pending work run, and ends must still be empty.
    idle();
    EXPECT_EQ(ends, "");
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Timelines, stayAsTheyWereAfterHovering)
{
    service.insertTimeLine(1, choice(0, 5), &page);
    ASSERT_EQ(end(), "ok");
    on(2).select();
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    const KxWebViewContainer* dialog = editDesign(".style");
    ASSERT_TRUE(dialog);
    // Sends the pointer event straight to the page's element, so the test does not depend on where
    // the mouse is or how the page is laid out.
    const auto hover = [&](int style) {
        runInPage(*dialog, QStringLiteral("document.querySelectorAll('.style')[%1].dispatchEvent(new PointerEvent("
                                          "'pointerenter'))")
                               .arg(style));
    };
    // After the pointer leaves, the slide must look as before and no undo step may remain. The 300
    // gives late work a chance to show itself before the comparison.
    const auto leave = [&] {
        runInPage(*dialog, "document.querySelector('.styles').dispatchEvent(new PointerEvent('pointerleave'))");
        idle();
        runEvents(300);
        EXPECT_TRUE(contentOf(presentation()) == before);
        EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    };
    const QVariantList slides = choice(1, 5).templateInfo["slides"].toList();
    // The delay keeps the first file of style 1 on its way, so that the leave below comes before
    // the preview can be shown.
    bend(fileOf(slides[0].toMap()["sid"].toString()), {{"delay", 300}});
    hover(1);
    leave(); // while the file comes
    // The request that was cut short may have left words or not; they must not satisfy the wait in
    // the loop.
    ends.clear();
    for (const int style : {1, 2, 3}) {
        hover(style);
        EXPECT_TRUE(waitUntil([&] { return ends.contains("ok"); })) << style;
        ends.clear();
    }
    leave();
    // Here nothing waits between the hovers, so requests overtake one another, and one leave must
    // still restore the slide.
    for (const int style : {1, 2, 3, 0, 2, 1, 3})
        hover(style);
    leave();
    openSceneDialog()->close();
}
