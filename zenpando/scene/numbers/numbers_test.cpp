#include "zenpando/scene/numbers/knumdiagramdataservice.h"
#include "zenpando/scene/numbers/number_animation.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/scene/pages/scenedialog_test.h"

#include "host/animation/timeline.h"
#include "host/document/design.h"
#include "host/document/ownprompt.h"
#include "host/document/pagesetup.h"
#include "host/document/shape.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/testing/hostfixture.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const QStringList styles{"bars", "columns", "rings", "people", "person"};

// Each signal adds to end instead of replacing it, so a call that answers twice gives okok and
// fails the comparison.
class NumberDiagrams : public HostFixture
{
protected:
    NumberDiagrams()
    {
        QObject::connect(&service, &KNumDiagramDataService::applyTemplteFinish,
                         [this](bool ok) { end += ok ? "ok" : "not"; });
        QObject::connect(&service, &KNumDiagramDataService::downloadTemplateFailed, [this] { end += "failed"; });
        QObject::connect(&service, &KNumDiagramDataService::signal_getPreview,
                         [this](const QString& json) { preview = QJsonDocument::fromJson(json.toUtf8()).object(); });
    }

    // Takes the first template of the style from the server's list for this count. An unknown
    // style gives an empty template, which the service answers with failed.
    static KNumDiagramDataService::Template file(const QString& style, int count)
    {
        const QJsonObject question{{"screen", "16:9"}, {"count", count}};
        const QString url = getDomainUrlWithPath("pomraapiquarx", "/beautify/scene/v1/numbers");
        const QJsonArray list = QJsonDocument::fromJson(fetchFromStandIn(url, &question))["data"]["styles"].toArray();
        for (const QJsonValue one : list)
            if (one["style"] == style)
                return {one["templateInfo"].toObject().toVariantMap(), {}};
        return {};
    }
    // One item for each value with one number in it; ids count from 1, so values({10, 20}) makes
    // the numbers 1 and 2.
    static QVariantMap values(const QList<double>& numbers)
    {
        QVariantList items;
        for (int i = 0; i < numbers.size(); ++i)
            items.append(QVariantMap{
                {"numValues", QVariantList{QVariantMap{{"numid", QString::number(i + 1)}, {"value", numbers[i]}}}}});
        return {{"num", items}};
    }
    QString wait()
    {
        EXPECT_TRUE(waitUntil([&] { return !end.isEmpty(); }));
        // Lets a late second answer come in before end is emptied for the next call.
        idle();
        return std::exchange(end, {});
    }
    // Slides count from 1; a diagram inserted after the first slide stands on this one.
    _Slide& slide() const { return *presentation().slides().item(2); }
    QString shown() const // "0 37.5 100"
    {
        QStringList texts;
        // Reads the diagram that the service holds as current, which changes when a test edits
        // another one.
        const QVariantMap info =
            KBeautifyOperations::instance().numDiagramItemInfoOfSlide(slide(), service.diagramID());
        for (const QVariant& item : info["num"].toList())
            for (const QVariant& number : item.toMap()["numValues"].toList())
                texts.append(number.toMap()["value"].toString());
        return texts.join(' ');
    }
    // The mode is a mask: the tests use 1 for the figures of a row, 8 for bars and columns and 32
    // for their labels. A shape without a number reads as item 0 and drops out.
    std::vector<Shape*> visuals(int item, int mode) const
    {
        std::vector<Shape*> shapes = slide().shapes().range().shapes();
        std::erase_if(shapes, [&](Shape* shape) {
            const Tags& tags = shape->tags();
            return tags.value(TagKey::numVisualBindId).toInt() != item ||
                   !(tags.value(TagKey::numVisualChangeModes).toInt() & mode);
        });
        return shapes;
    }

    KNumDiagramDataService& service = *ZenPandoManager::instance()->getNumDiagramDataService();
    QObject page;
    QString end;
    QJsonObject preview;
};

} // namespace

TEST_F(NumberDiagrams, areDrawnToScaleOnEverySlide)
{
    for (const QSizeF size : {QSizeF(960, 540), QSizeF(720, 405)}) {
        presentation().pageSetup().setSize(float(size.width()), float(size.height()));
        for (const QString& style : styles) {
            SCOPED_TRACE(style.toStdString() + std::to_string(size.width()));
            const std::string before = contentOf(presentation());
            service.insertNumDiagram(1, file(style, 3), values({0, 37.5, 100}), &page);
            ASSERT_EQ(wait(), "ok");
            EXPECT_EQ(shown(), "0 37.5 100");
            if (style == "bars" || style == "columns") {
                const auto length = [&](int item) {
                    const Shape& shape = *visuals(item, 8).at(0);
                    return style == "bars" ? shape.width() : shape.height();
                };
                EXPECT_NEAR(length(1), 0, 0.1);
                // The third value is 100 and so gives the full length; 37.5 must have 0.375 of it
                // on either slide size.
                EXPECT_NEAR(length(2), 0.375 * length(3), 0.1);
                const Shape& label = *visuals(3, 32).at(0);
                const Shape& bar = *visuals(3, 8).at(0);
                const double gap = style == "bars" ? label.left() - bar.left() - bar.width()
                                                   : bar.top() - label.top() - label.height();
                // On a slide 960 wide the label stands 6 beside a bar or 4 above a column; at 720
                // this shrinks to 4.5 and 3.
                EXPECT_NEAR(gap, (style == "bars" ? 6 : 4) * size.width() / 960, 0.3);
                EXPECT_LE(label.left() + label.width(), size.width());
            }
            if (style == "people") {
                QString fills; // full, part, empty
                for (Shape* figure : visuals(2, 1))
                    fills += figure->tags().value(TagKey::numValue) + ' ';
                // Ten figures at 37.5 show 3.75 of them: three full, the fourth at 75 and six
                // empty.
                EXPECT_EQ(fills.toStdString(), "100 100 100 75 0 0 0 0 0 0 ");
            }
            // One undo has to take back the whole insertion. It also removes the slide, so that
            // slide() finds the diagram of the next style.
            EXPECT_EQ(presentation().transactionTool().undo(), S_OK);
            EXPECT_TRUE(contentOf(presentation()) == before);
        }
    }
}

TEST_F(NumberDiagrams, keepTheirValuesAndWordsWithOtherItems)
{
    service.insertNumDiagram(1, file("bars", 3), values({10, 20, 30}), &page);
    ASSERT_EQ(wait(), "ok");
    // No values are passed, so the three given above have to be carried over.
    service.setItemCount(2, service.diagramID(), file("columns", 3), {}, &page);
    ASSERT_EQ(wait(), "ok");
    for (Shape* shape : slide().shapes().range())
        if (shape->tags().value(TagKey::unitType).endsWith("h_a")) {
            EXPECT_NE(ownPrompt(*shape), "");
            // The second step of the index is the item, so 1_2 gets word2 and each word tells
            // where it belongs.
            setShapeText(shape, "word" + shape->tags().value(TagKey::unitIndex).section('_', 1, 1));
        }
    // Each pass starts from what the one before has left. The three first values stay in front, 90
    // comes with the fourth item and survives the change to rings, and the fifth item brings 30.
    for (const auto& [style, count, wanted] :
         {std::tuple("bars", 4, "10 20 30 90"), {"rings", 4, "10 20 30 90"}, {"people", 5, "10 20 30 90 30"}}) {
        service.setItemCount(2, service.diagramID(), file(style, count), {}, &page);
        ASSERT_EQ(wait(), "ok") << style;
        EXPECT_EQ(shown().toStdString(), wanted) << style;
    }
    const auto words = [&] {
        QStringList texts;
        for (Shape* shape : slide().shapes().range())
            texts += shape->hasTextFrame() == TriTrue ? shape->textFrame().textRange().text() : QString();
        return texts.filter("word").join(' ').toStdString();
    };
    EXPECT_EQ(words(), "word1 word2 word3");
    service.setItemCount(2, service.diagramID(), file("rings", 2), {}, &page); // an item goes with its value
    ASSERT_EQ(wait(), "ok");
    EXPECT_EQ(shown() + ' ' + words().data(), "10 20 word1 word2");
}

TEST_F(NumberDiagrams, takeIconsByTheirNames)
{
    service.insertNumDiagram(1, file("bars", 2), values({10, 20}), &page);
    ASSERT_EQ(wait(), "ok");
    const QString iconFiles = QStringLiteral("/proxy/dapi-kelpi/mb.php/meta/get");
    // Icon files now answer with an error, yet the same count with the same icons has to end well.
    bend(iconFiles, {{"status", 500}});
    service.setItemCount(2, service.diagramID(), file("bars", 2), {}, &page); // the template has the same ones
    EXPECT_EQ(wait(), "ok");
    NumIconInfo icon;
    icon.iconId = "rocket";
    icon.iconType = "2";
    service.setNumIcon(2, service.diagramID(), "2", icon, &page);
    EXPECT_EQ(wait(), "ok");
    const auto shownIcons = [&] {
        QStringList ids;
        for (Shape* shape : slide().shapes().range())
            ids += shape->tags().value(TagKey::iconFileId);
        ids.removeAll("");
        return ids.join(' ').toStdString();
    };
    EXPECT_EQ(shownIcons(), "people rocket");
    service.setItemCount(2, service.diagramID(), file("rings", 3), {}, &page);
    ASSERT_EQ(wait(), "ok");
    // The rocket stays with the second item in another style; only the new third item takes its
    // icon from the template.
    EXPECT_EQ(shownIcons(), "people rocket heart");

    const std::string before = contentOf(presentation());
    bend(iconFiles, {{"status", 500}});
    service.setItemCount(2, service.diagramID(), file("bars", 3), {}, &page);
    // Without its icon files the change is refused as a whole, and the comparison below shows that
    // nothing was left half done.
    EXPECT_EQ(wait(), "not");
    // The id has to be sent as one value. Split at the ampersand, it would carry a second
    // parameter that names the rocket, which exists.
    icon.iconId = "nothing&mb_id=rocket";
    service.setNumIcon(2, service.diagramID(), "2", icon, &page);
    EXPECT_EQ(wait(), "not");
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NumberDiagrams, showHowTheyWouldLook)
{
    const std::string before = contentOf(presentation());
    QVariantMap wish = values({5, 50});
    wish["thumbSize"] = QSize(480, 270);
    service.getNumDiagramPreview(1, file("person", 2), wish, &page);
    ASSERT_EQ(wait(), "ok");
    // One template gives one picture, while the list of numbers has an entry for each of the two
    // items.
    EXPECT_EQ(preview["list"].toArray().size(), 1);
    EXPECT_EQ(preview["num"].toArray().size(), 2);
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NumberDiagrams, runUpToTheirValuesBesideTheUsersEffects)
{
    for (const QString& style : styles) {
        SCOPED_TRACE(style.toStdString());
        service.insertNumDiagram(1, file(style, 2), values({40, 80}), &page);
        ASSERT_EQ(wait(), "ok");
        Shape* own = slide().shapes().addShape("rect", 0, 0, 20, 20);
        const AnimationSequence sequence = slide().timeline().mainSequence();
        // The user's own effect, which clicks() leaves out and which must be the only one left at
        // the end. The copy of the sequence works on the same timeline, as the counts show.
        AnimationSequence(sequence).addEffect(*own, animation::EffectType::Fade, animation::EffectClass::Entrance);
        EXPECT_TRUE(service.setDynamicNumAnimFlag(2, true));
        const int count = sequence.count();
        // Two numbers with at least a visual and a text each make four effects, and the user's own
        // is the fifth.
        EXPECT_GT(count, 4);
        EXPECT_TRUE(service.setDynamicNumAnimFlag(2, true)); // once more, the same
        EXPECT_EQ(sequence.count(), count);

        const auto clicks = [&] {
            return std::ranges::count_if(sequence.effects(), [&](const AnimationEffect* effect) {
                return effect->target() != own && effect->triggerType() == animation::Trigger::OnClick;
            });
        };
        // One click for each number; its other effects run along with the first.
        EXPECT_EQ(clicks(), 2);
        EXPECT_TRUE(service.setDynamicNumAnimSeqType(2, 2));
        EXPECT_EQ(clicks(), 0);
        EXPECT_TRUE(service.setNumValue(2, service.diagramID(), "1", 90));
        // A new value must not bring the clicks back: the numbers still start together.
        EXPECT_EQ(clicks(), 0);
        EXPECT_FALSE(service.setDynamicNumAnimSeqType(2, 3));
        EXPECT_TRUE(service.setDynamicNumAnimFlag(2, false));
        ASSERT_EQ(sequence.count(), 1);
        EXPECT_EQ(sequence.item(0)->target(), own);
        EXPECT_FALSE(getDynamicNumAnimFlag(slide()));
        // The slide goes so that the next style is again inserted as the second one.
        slide().remove();
    }
}

TEST_F(NumberDiagrams, copiesAreDiagramsOfTheirOwn)
{
    service.insertNumDiagram(1, file("bars", 3), values({10, 20, 30}), &page);
    ASSERT_EQ(wait(), "ok");
    const QString first = service.diagramID();
    slide().select();
    slide().shapes().range().select();
    window().commands()->command("Copy")->trigger();
    window().commands()->command("Paste")->trigger();
    const ShapeRange copies = presentation().selection().shapes();
    // Pasting leaves the copies selected, so the last of them gives the key of the new diagram.
    const QString copy = unitKey(&copies.item(copies.count())->drawing());
    ASSERT_TRUE(service.setNumValue(2, copy, "1", 90));
    // Both diagrams have a number 1; the key decides which of them gets the 90.
    EXPECT_EQ(shown(), "90 20 30");

    service.setItemCount(2, copy, file("rings", 3), values({90, 20, 30}), &page);
    ASSERT_EQ(wait(), "ok");
    EXPECT_EQ(shown(), "90 20 30");
    EXPECT_TRUE(service.setDynamicNumAnimFlag(2, true)); // both count
    EXPECT_TRUE(service.setNumValue(2, first, "2", 70));
    // The first diagram still has its 10 and 30, although the copy was set to 90 and turned into
    // rings. The edit has made it the current one, which is why shown() reads it.
    EXPECT_EQ(shown(), "10 70 30");
    const Shape& bar = *visuals(2, 8).at(0);
    const Shape& label = *visuals(2, 32).at(0);
    EXPECT_GT(label.left(), bar.left() + bar.width());
}

TEST_F(NumberDiagrams, refuseWhatCantBe)
{
    service.insertNumDiagram(1, file("bars", 2), values({10, 20}), &page);
    ASSERT_EQ(wait(), "ok");
    const QString key = service.diagramID();
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    for (const float value : {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()})
        EXPECT_FALSE(service.setNumValue(2, key, "1", value));
    // The answer itself is not tested here; the comparisons at the end require that the call
    // leaves no trace.
    service.setNumValue(2, key, "9", 50); // no such number
    EXPECT_FALSE(service.setNumValue(2, "gone", "1", 50));
    EXPECT_FALSE(service.setNumValue(9, key, "1", 50));
    EXPECT_FALSE(service.setIconStyle(2, "gone", 1));
    service.setItemCount(2, "gone", file("bars", 4), {}, &page);
    EXPECT_EQ(wait(), "not");
    service.setItemCount(2, key, {}, {}, &page);
    // A template that can't be fetched is reported apart from a diagram that isn't there, which
    // gives not.
    EXPECT_EQ(wait(), "failed");
    service.setItemCount(1, key, file("rings", 4), {}, &page); // a slide without numbers
    EXPECT_EQ(wait(), "not");
    // Equal content would not reveal an empty step on the undo list, so the steps are counted too.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NumberDiagrams, followASliderInOneStep)
{
    service.insertNumDiagram(1, file("bars", 2), values({10, 20}), &page);
    ASSERT_EQ(wait(), "ok");
    slide().select();
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    const KxWebViewContainer* dialog = editDesign(".slider input");
    ASSERT_TRUE(dialog);
    // A slider sends input while it is dragged and change once it is let go; the page has to show
    // the first and keep the second.
    const auto move = [&](int value, const char* event) {
        runInPage(*dialog, QStringLiteral("{ const slider = document.querySelector('.slider input'); slider.value = %1;"
                                          " slider.dispatchEvent(new Event('%2')); }")
                               .arg(value)
                               .arg(event));
    };
    for (const int value : {30, 45, 60}) {
        move(value, "input");
        // Waits for each value, so that none is skipped because the next one overtakes it.
        EXPECT_TRUE(waitUntil([&] { return shown() == QString::number(value) + " 20"; })) << value;
    }
    move(75, "input");
    move(75, "change");
    // The kept change arrives after the event. Going idle afterwards gives a surplus step time to
    // appear, which the count below would catch.
    EXPECT_TRUE(waitUntil([&] { return presentation().transactionTool().undoCount() > steps; }));
    idle();
    EXPECT_EQ(shown(), "75 20");
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    openSceneDialog()->close();
    // The undo must lead back to 10, the value before the drag, and not to one that was only shown
    // on the way.
    presentation().transactionTool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(NumberDiagrams, takeMoreItemsAlsoWhenThePointerLeavesThePage)
{
    service.insertNumDiagram(1, file("bars", 2), values({10, 20}), &page);
    ASSERT_EQ(wait(), "ok");
    slide().select();
    KxWebViewContainer* dialog = editDesign(".slider input");
    ASSERT_TRUE(dialog);
    // The delay keeps the template for three items on its way long enough for the pointer to leave
    // first.
    bend(fileOf(file("bars", 3).info["sid"].toString()), {{"delay", 300}});
    runInPage(*dialog,
              "[...document.querySelectorAll('.choices button')].find(one => one.textContent === '3').click()");
    // The preview has to be running before the event is sent, or leaving the page would have
    // nothing to interrupt.
    ASSERT_TRUE(waitUntil([] { return ZenPandoManager::instance()->isOpPreviewing(); }));
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(dialog, &leave);
    // The third item arrives with the late template and brings its own 40, while 10 and 20 stay.
    EXPECT_TRUE(waitUntil([&] { return shown() == "10 20 40"; }));
    idle();
    openSceneDialog()->close();
}
