// Diagrams of items as their page changes them, against the local service: animated item by item, coloured, restyled.
// Nothing beside them changes, and one undo takes each change back.
#include "zenpando/beautify/identify/drawn_slides_test.h"
#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/beautify/newslide/layout/konlinediagramdataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"
#include "zenpando/effects/stripe/kxstripeenumerationjsapi.h"
#include "zenpando/effects/stripe/stripediagram.h"
#include "zenpando/effects/stripe/stripehighlight.h"
#include "zenpando/online/standin_test.h"

#include "host/document/fillformat.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/shell/kxview.h"
#include "host/testing/hostfixture.h"
#include "host/web/kxwebviewcontainer.h"

#include <QTemporaryDir>

using namespace BEAUTIFYDOCUMENT;
using animation::Trigger;

namespace
{

// Upper bound of a wait. If it runs out, end() answers an empty string, so the comparison with the
// expected event fails instead of the test hanging.
constexpr int patience = 60000; // ms

// The page API as its page meets it.
class Page : public KxStripeEnumerationJsApi
{
public:
    using KxStripeEnumerationJsApi::KxStripeEnumerationJsApi;

    // Keeps what the web page would have been told, by function name and in order of arrival, so
    // that end() can read it.
    void callbackToJS(const QString& function, const QString& text, bool) override { m_told[function].append(text); }

    // Calls the slot by name through the meta-object system. The answer is null when the slot
    // returns without having answered, as a request may whose outcome arrives as an event. A field
    // read from null converts to false, so a missing answer looks like a refusal to the tests.
    QJsonValue ask(const QByteArray& slot, const QVariantMap& arguments = {})
    {
        KxWebViewJSContext context(arguments, [](const QJsonValue&) {});
        // A slot that is renamed or no longer invokable shows up here, not as an empty answer
        // further on.
        EXPECT_TRUE(QMetaObject::invokeMethod(this, slot, Q_ARG(KxWebViewJSContext&, context))) << slot.data();
        return context.isAnswered() ? context.result() : QJsonValue();
    }
    // How the request ended: the first of its events.
    std::string end()
    {
        // If both events have been told, the order of this list decides, not the order of arrival.
        const QStringList ends{"afterApplyOnlineSlide", "downloadTemplateFailed"};
        const auto come = [&] {
            return std::ranges::find_if(ends, [&](const QString& event) { return m_told.contains(event); });
        };
        waitUntil([&] { return come() != ends.end(); }, patience);
        const QString event = come() == ends.end() ? QString() : *come();
        // The name and the first text told with it: "afterApplyOnlineSlide" told with "true" gives
        // "afterApplyOnlineSlide true". Trimming leaves the bare name when the text is empty, and
        // nothing at all after a timeout.
        const QString text = event + ' ' + m_told.value(event).value(0);
        // The next call must wait for fresh events. So a request that tells an event has to be
        // followed by end() before the next request is judged, or its event is taken for the later
        // one.
        m_told.clear();
        return text.trimmed().toStdString();
    }

private:
    // Event name to the texts told with it since the last end().
    QHash<QString, QStringList> m_told;
};

const std::string applied = "afterApplyOnlineSlide true";
const std::string refused = "afterApplyOnlineSlide false";

// Asks the local service directly and unwraps "data". A reply that isn't JSON gives an undefined
// value, which turns into empty objects and strings further on and fails the test there.
QJsonValue answerOf(const QString& path, const QJsonObject& body)
{
    return QJsonDocument::fromJson(fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", path), &body))["data"];
}

// The last letter of the unit type tag, so "l_h_f" gives "f", the letter by which the tests find
// the words of an item.
QString unitLetterOf(drawing::AbstractShape& part)
{
    return part.api().tags().value(TagKey::unitType).right(1);
}

} // namespace

// A page API bound to slide 2 of the presentation. Test and page share the command object: its
// relatedSlideIndex says which slide is meant and its diagramID which diagram. A test that works
// elsewhere must set both, because slide() stays on slide 2.
class Stripes : public HostFixture
{
protected:
    Stripes()
    {
        container.resize(50, 50);
        container.show();
        page.setCommand(&command);
        // Must name the slide that slide() returns, or the tests would look at one slide while the
        // page changes another.
        command.setProperty("relatedSlideIndex", 2);
        slide().select();
    }

    _Slide& slide() const { return *presentation().slides().item(2); }
    TransactionTool& tool() const { return presentation().transactionTool(); }

    // The first diagram that the service lists for this style and number of items, as the record
    // that changeDiagramStyle takes.
    static QJsonObject design(const QString& style, int items)
    {
        const QJsonObject wish{{"style", style}, {"items", items}, {"screen", "16:9"}};
        return answerOf("/proxy/zqsuitmb/quibo/v1/diagram/list", wish)["diagrams"][0]["templateInfo"].toObject();
    }

    // Answers its key.
    QString insertDiagram(const QString& style, int items)
    {
        // The record holds the id as text, while the request below sends it as a number.
        const int id = design(style, items)["id"].toString().toInt();
        const QJsonValue file = answerOf("/proxy/zqsuitmb/quibo/v1/diagram/fileurls",
                                         {{"ids", QJsonArray{id}}, {"app", 3}})["fetchResults"][0];
        const QString path = folder.filePath("diagram.pptx");
        writeFile(path, fetchFromStandIn(file["mb_url"].toString()));
        EXPECT_EQ(KPandoBeautifyDiagramTool::instance().insertDiagramFile(view().coreView(), path), S_OK);
        // Inserting leaves the new shapes selected, so the first of them leads to the key of the
        // new diagram.
        const QString key = unitKey(getDrawingShape(presentation().selection().shapes().item(1)));
        // From here on the requests are about this diagram. After two insertions the later one is
        // current, and the first can be reached only by its returned key.
        command.setProperty("diagramID", key);
        return key;
    }

    // Collected anew on each call, from the slide and the key as they are now. Lists taken before
    // a change of style or an undo may hold shapes that are no longer on the slide.
    std::vector<DrawingShapes> items() const { return StripeDiagram(&slide(), diagram()).collectStripeItems(); }
    QString diagram() const { return command.property("diagramID").toString(); }

    // The animations that the service offers for the present diagram. The page's own description
    // of it is the request, completed by the model type and by whether the selection is meant.
    QList<QJsonObject> offered(bool selected = false)
    {
        QJsonObject wish = page.ask("getAnimationInfo").toObject();
        wish["modelType"] = "stripeEnum";
        wish["selected"] = selected;
        QList<QJsonObject> records;
        for (const QJsonValue one : answerOf("/beautify/scene/v1/animations", wish)["animations"].toArray())
            records.append(one.toObject());
        return records;
    }
    // A missing name is recorded as a failure, but the test goes on with an empty record.
    QJsonObject animation(const QString& name)
    {
        for (const QJsonObject& one : offered())
            if (one["name"] == name)
                return one;
        ADD_FAILURE() << name.toStdString() << " is not offered";
        return {};
    }
    // Sends the request and waits for its end, so the slide can be looked at as soon as this
    // returns.
    std::string apply(const QJsonObject& record)
    {
        page.ask("applyStripeEnum", {{"templateInfo", record.toVariantMap()}});
        return page.end();
    }

    // The main sequence only. Effects that wait for a click on a certain shape are in the
    // interactive sequences, which the tests count apart.
    AnimationEffects effects() const { return slide().timeline().mainSequence().effects(); }
    // Effects that start with or after another one don't count, so this is how many clicks the
    // main sequence takes.
    int clicks() const
    {
        return int(std::ranges::count(effects(), Trigger::OnClick, [](auto* one) { return one->triggerType(); }));
    }

    QTemporaryDir folder;
    QObject command;
    KxWebViewContainer container;
    Page page{&container};
};

TEST_F(Stripes, eachItemComesWholeOnItsClickAndNothingElseChanges)
{
    // Stands beside the animated diagram as a witness. The second insertion makes the cards the
    // current diagram.
    const QString other = insertDiagram("orbit", 3);
    insertDiagram("cards", 4);
    Shape& title = *slide().shapes().item(1);
    AnimationEffect* own = slide().timeline().mainSequence().addEffect(title, animation::EffectType::Fade,
                                                                       animation::EffectClass::Entrance);
    ShapeRange pair({slide().shapes().addTextBox(0, 0, 50, 20), slide().shapes().addTextBox(0, 20, 50, 20)});
    Shape* group = pair.group();
    // Taken once the title's effect and the group are there, so the comparison after the undo
    // covers them too.
    const std::string before = contentOf(presentation());
    const int steps = tool().undoCount();

    ASSERT_EQ(apply(animation("Wipe one by one")), applied);
    // The title's own effect and one for each of the four cards: 1 + 4 = 5, all started by a
    // click.
    EXPECT_EQ(effects().size(), 5U);
    EXPECT_EQ(clicks(), 5);
    // The effect that was there before keeps its place at the front, which is why item 0 is looked
    // up at index 1 below.
    EXPECT_EQ(effects().front(), own);
    const std::vector<DrawingShapes> all = items();
    ASSERT_EQ(all.size(), 4U);
    for (size_t item = 0; item < all.size(); ++item)
        for (drawing::AbstractShape* part : all[item]) // card, number and words are one shape now
            EXPECT_EQ(getTopLevelShape(part), &effects()[item + 1]->target()->drawing());
    EXPECT_EQ(group->groupItems().count(), 2);
    // In the other diagram each part is still a top-level shape of its own. Had its parts been
    // grouped, several would lead to the same shape and the count would shrink.
    for (const DrawingShapes& item : StripeDiagram(&slide(), other).collectStripeItems())
        EXPECT_EQ(toTopLevelShapes(item).size(), item.size());

    // Grouping the parts and adding the effects must be a single step for the user.
    EXPECT_EQ(tool().undoCount(), steps + 1);
    tool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Stripes, twelveItemsTakeTwelveClicksInTheirOrder)
{
    // Drawn in a mixed order, so neither the order of creation nor a comparison as text, which
    // puts "10" before "2", gives the right sequence. Position and unit index both follow the
    // number.
    for (const int item : {12, 3, 1, 10, 2, 11, 5, 4, 9, 8, 7, 6}) {
        Shape* words = slide().shapes().addTextBox(10, 40.f * float(item), 200, 30);
        words->textFrame().textRange().setText(QString::number(item));
        for (const auto& [name, value] : {std::pair(TagKey::beautifyFlag, TagKey::beautifyFlagValue),
                                          std::pair(TagKey::unitType, QStringLiteral("l_h_f")),
                                          std::pair(TagKey::unitIndex, QStringLiteral("1_%1_1").arg(item)),
                                          std::pair(TagKey::templateIndex, QStringLiteral("7")),
                                          std::pair(TagKey::diagramGroupCode, QStringLiteral("l1-1"))})
            words->tags().add(name, value);
    }
    // The key has to agree with the tags above: the same 7 and the same l1-1.
    command.setProperty("diagramID", "diagram*7*l1-1*l*1");
    // Applied one over the other without an undo, so clicks left behind by the former animation
    // would make the order too long.
    for (const QString name : {"Rise one by one", "Light up words", "Fade in, words last"}) {
        ASSERT_EQ(apply(animation(name)), applied);
        QStringList order;
        for (const AnimationEffect* effect : effects())
            if (effect->triggerType() == Trigger::OnClick)
                order.append(effect->target()->textFrame().textRange().text());
        const QStringList twelve{"1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"};
        // Only the first twelve are compared, because lighting up has a thirteenth click that lets
        // the last item go.
        EXPECT_EQ(order.mid(0, 12), twelve) << name.toStdString();
        EXPECT_EQ(order.size(), name.startsWith("Light") ? 13 : 12); // the last one is let go, too
    }
}

// Goes through the offered animations in a chain: each is applied on top of the one before it,
// then once more on top of itself.
TEST_F(Stripes, everyAnimationCanFollowEveryOther)
{
    insertDiagram("cards", 3);
    const QList<QJsonObject> all = offered();
    ASSERT_GE(all.size(), 14);
    for (const QJsonObject& one : all) {
        SCOPED_TRACE(one["name"].toString().toStdString());
        const std::string before = contentOf(presentation());
        EXPECT_EQ(apply(one), applied);
        // The page recognises the animation from the slide and answers the id of the record that
        // was applied.
        EXPECT_EQ(page.ask("getAnimationInfo")["currentAnimationId"], one["tid"]);
        // Some animations may work through interactive sequences, so those are added to the
        // effects of the main sequence. Counting only one kind would miss doubles of the other.
        const size_t first = effects().size() + size_t(slide().timeline().interactiveSequenceCount());
        EXPECT_EQ(apply(one), applied); // again: nothing doubles
        EXPECT_EQ(effects().size() + size_t(slide().timeline().interactiveSequenceCount()), first);
        EXPECT_EQ(items().size(), 3U);
        // Two undo steps for two applications, back to the state that this round began with.
        tool().undo();
        tool().undo();
        EXPECT_TRUE(contentOf(presentation()) == before);
        // Puts the first application back, so the next animation meets this one on the slide and
        // not an empty timeline.
        tool().redo();
    }
    // Clearing has to empty both kinds of sequences. Afterwards the id is an empty string.
    EXPECT_TRUE(page.ask("clearSmartAnim").toBool());
    EXPECT_TRUE(effects().empty());
    EXPECT_EQ(slide().timeline().interactiveSequenceCount(), 0);
    EXPECT_EQ(page.ask("getAnimationInfo")["currentAnimationId"], "");
}

TEST_F(Stripes, whatLightsUpGoesBackToItsOwnColour)
{
    insertDiagram("bands", 3);
    // Kept through the whole test: recolouring and tinting change these shapes but don't replace
    // them.
    const DrawingShapes second = items()[1];
    const auto isText = [](drawing::AbstractShape* part) { return unitLetterOf(*part) == "f"; };
    Shape& words = (*std::ranges::find_if(second, isText))->api();
    // A colour set by hand, so a return to some colour of the theme would be noticed.
    words.textFrame().textRange().font().setColor(drawing::Color::fromRgb(qRgb(0, 0, 0)));
    ASSERT_EQ(apply(animation("Light up words")), applied);
    EXPECT_EQ(clicks(), 4); // the last one lets the last item go
    for (const DrawingShapes& item : items())
        for (drawing::AbstractShape* part : item)
            if (const AnimationEffects own = listShapeEffects(&slide(), part); !own.empty()) {
                // A part that lights up has two effects: the first gives it the highlight, the
                // second takes it back to the colour that it has on the slide.
                ASSERT_EQ(own.size(), 2U);
                for (int at = 0; at < own[1]->count(); ++at)
                    if (own[1]->item(at)->property() == animation::Property::TextColor)
                        EXPECT_EQ(own[1]->item(at)->color(), part->api().textFrame().textRange().font().color());
            }

    // Read from the first effect each time, because adjusting the colour changes what the effect
    // holds.
    const auto litColour = [&] { return listShapeEffects(&slide(), &words.drawing()).front()->item(0)->color(); };
    const drawing::Color first = litColour();
    const int steps = tool().undoCount();
    // Text that isn't a colour is refused before anything is touched, so no undo step appears.
    EXPECT_FALSE(page.ask("adjustStripeEnumColor", {{"stripeColor", "red\"/><a:x"}})["is_ok"].toBool());
    EXPECT_EQ(tool().undoCount(), steps);
    EXPECT_TRUE(page.ask("adjustStripeEnumColor", {{"stripeColor", "802020"}})["is_ok"].toBool());
    // All effects of the diagram are recoloured in one step, which the undo below takes back
    // together.
    EXPECT_EQ(tool().undoCount(), steps + 1);
    EXPECT_EQ(litColour().getRgb(), qRgb(0x80, 0x20, 0x20));
    EXPECT_EQ(page.ask("getAnimationInfo")["stripeEnumColor"], "802020");
    tool().undo();
    EXPECT_EQ(litColour(), first);

    // Other colours for the diagram: the show goes back to these.
    const auto letGo = [&](const drawing::AbstractShape* part) {
        // The fill colour that the second effect returns to. A part without such an effect gives a
        // default colour, which the search below takes for "none".
        const AnimationEffects own = listShapeEffects(&slide(), const_cast<drawing::AbstractShape*>(part));
        for (int at = 0; own.size() == 2 && at < own[1]->count(); ++at)
            if (own[1]->item(at)->property() == animation::Property::FillColor)
                return own[1]->item(at)->color();
        return drawing::Color();
    };
    const auto numbered = std::ranges::find_if(second, [&](auto* part) { return letGo(part) != drawing::Color(); });
    ASSERT_NE(numbered, second.end());
    const drawing::Color former = (*numbered)->api().fill().color();
    // Tint 2 gives the items the accents in turn, so the second item moves on to the second accent
    // and its fill must change.
    ASSERT_TRUE(page.ask("setColorScheme", {{"textTint", 2}})["is_ok"].toBool());
    EXPECT_NE((*numbered)->api().fill().color(), former);
    // The effect has to follow the new fill. Otherwise the show would end on the former colour.
    EXPECT_EQ(letGo(*numbered), (*numbered)->api().fill().color());
}

TEST_F(Stripes, litWordsStandOutOnAGroundThatIsNeitherLightNorDark)
{
    insertDiagram("bands", 3);
    // A ground of middle brightness, where neither a light nor a dark highlight is an obvious
    // choice.
    const QRgb ground = qRgb(0x61, 0x8C, 0xAC);
    std::vector<drawing::AbstractShape*> texts;
    for (const DrawingShapes& item : items())
        std::ranges::copy_if(item, std::back_inserter(texts), [](auto* part) { return unitLetterOf(*part) == "f"; });
    ASSERT_EQ(texts.size(), 3U);
    // The fill is set on the text shapes themselves, so it is the ground directly behind the
    // words.
    for (drawing::AbstractShape* text : texts)
        text->api().setFill(drawing::Fill::solid(drawing::Color::fromRgb(ground)));
    ASSERT_EQ(apply(animation("Light up words")), applied);
    for (drawing::AbstractShape* text : texts) {
        const drawing::Color lit = listShapeEffects(&slide(), text).front()->item(0)->color();
        // The highlight may be a colour of the theme, so it is resolved through the slide's theme
        // before it is measured against the ground.
        EXPECT_GT(drawing::contrast(lit.toRgb(slide().themeAgent().interpreter()), ground), drawing::visibleContrast);
    }
}

TEST_F(Stripes, onlyTheSelectedItemsMove)
{
    insertDiagram("cards", 4);
    // Item 2 replaces the selection and item 0 is added to it: the order of selecting is the
    // reverse of the order of reading.
    for (const int item : {2, 0})
        getApiShape(items()[size_t(item)].front())->select(item == 2);
    EXPECT_TRUE(page.ask("getSelectedObject")["exist"].toBool());
    for (const QJsonObject& one : offered(true))
        EXPECT_EQ(one["narrExt"]["range"], 1) << one["name"].toString().toStdString();
    // This request goes by the selection, where applyStripeEnum takes the diagram as a whole.
    page.ask("applySmartAnim", {{"templateInfo", animation("Wipe one by one").toVariantMap()}});
    EXPECT_EQ(page.end(), applied);
    ASSERT_EQ(effects().size(), 2U);
    EXPECT_EQ(getTopLevelShape(items()[0].front()), &effects()[0]->target()->drawing()); // in the order of reading
    EXPECT_EQ(getTopLevelShape(items()[2].front()), &effects()[1]->target()->drawing());
}

TEST_F(Stripes, aSelectedGroupMovesAsItIs)
{
    insertDiagram("cards", 3);
    Shape* group =
        ShapeRange({slide().shapes().addTextBox(0, 0, 50, 20), slide().shapes().addTextBox(0, 20, 50, 20)}).group();
    // A card of the diagram and a group that has nothing to do with it are selected together.
    getApiShape(items()[1].front())->select(true);
    group->select(false);
    page.ask("applySmartAnim", {{"templateInfo", animation("Wipe one by one").toVariantMap()}});
    EXPECT_EQ(page.end(), applied);
    // One effect for the card and one for the group, which keeps its two members and isn't taken
    // apart.
    ASSERT_EQ(effects().size(), 2U);
    EXPECT_EQ(group->groupItems().count(), 2);
    EXPECT_FALSE(listShapeEffects(&slide(), &group->drawing()).empty());
}

TEST_F(Stripes, cardsDrawnByHandAreItems)
{
    _Slide& drawnSlide = *presentation().slides().item(3);
    // Removing the first shape moves the others up, so index 1 is right until the slide is empty.
    while (drawnSlide.shapes().count() > 0)
        drawnSlide.shapes().item(1)->remove();
    drawn::heading(drawnSlide);
    // Four cards side by side, with left edges at 30, 254, 478 and 702 and the numbers "01" to
    // "04".
    for (int item = 0; item < 4; ++item)
        drawn::card(drawnSlide, {30.0 + 224 * item, 180}, QString("0%1").arg(item + 1), drawn::english, item);
    drawnSlide.select();
    idle();
    // The cards are on slide 3. slide() and items() still mean slide 2, so this test reads
    // drawnSlide directly.
    command.setProperty("relatedSlideIndex", 3);
    QString type;
    QString key;
    ASSERT_TRUE(KSceneBeautifyAssistant::extractModel(&type, &key));
    EXPECT_EQ(type, "stripeEnum");
    command.setProperty("diagramID", key);
    const std::string before = contentOf(presentation());
    EXPECT_EQ(page.ask("getAnimationInfo")["itemCount"], 4);
    EXPECT_TRUE(contentOf(presentation()) == before); // a question changes nothing
    for (const QString name : {"Light up words", "Wipe one by one"}) {
        EXPECT_EQ(apply(animation(name)), applied);
        EXPECT_EQ(drawnSlide.timeline().mainSequence().item(0)->triggerType(), Trigger::OnClick);
    }
    // Four effects for four cards: the second animation has replaced the first and not joined it.
    EXPECT_EQ(drawnSlide.timeline().mainSequenceCount(), 4);
    tool().undo();
    tool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);
}

// --- colours ---

class StripeColours : public Stripes
{
protected:
    QStringList theme() const { return themeColorNames(&slide()); }
    // Passing theme() unchanged keeps the colours of the slide, so that only the tint has an
    // effect. The cast is needed because asking changes what the page has recorded.
    bool tint(int tint, const QStringList& colors) const
    {
        return const_cast<Page&>(page)
            .ask("setColorScheme", {{"colors", colors}, {"textTint", tint}})["is_ok"]
            .toBool();
    }
    // What the numbers of the items stand on, as places of the theme.
    QVector<int> numbers() const
    {
        // One entry for each part tagged "e", in the order of the items. 4 is the first accent, so
        // 4, 5, 6, 7 are the first four accents.
        QVector<int> colors;
        for (const DrawingShapes& item : items())
            for (drawing::AbstractShape* part : item)
                if (part->api().tags().value(TagKey::unitSubType) == "e")
                    colors.append(part->api().fillFormat().foreColor().getScheme());
        return colors;
    }
};

TEST_F(StripeColours, aPlainDiagramTakesTheThreeTints)
{
    using drawing::Color;
    // Tint 1 puts the items on the first accent, tint 2 takes the accents in turn, and tint 3
    // keeps the accent for the second item and gives the others the text colour.
    const struct {
        int tint;
        QVector<int> numbers;
    } cases[] = {{1, {4, 4, 4, 4}}, {2, {4, 5, 6, 7}}, {3, {Color::Text1, 4, Color::Text1, Color::Text1}}};
    insertDiagram("bands", 4);
    const std::string before = contentOf(presentation());
    for (const auto& [number, expected] : cases) {
        // Asked anew in each round: accents that come from the tint before mustn't be taken for
        // the diagram's own, or the next tint would be held back.
        ASSERT_FALSE(page.ask("usedAccentColor").toBool());
        ASSERT_TRUE(tint(number, theme())) << number;
        EXPECT_EQ(numbers(), expected) << number;
        EXPECT_FALSE(slide().hasOwnColorScheme()); // it goes on following its theme
    }
    // One undo for each of the three tints.
    for (int i = 0; i < 3; ++i)
        tool().undo();
    EXPECT_TRUE(contentOf(presentation()) == before);

    // It outlives a change of style and of count.
    ASSERT_TRUE(tint(2, theme()));
    // Uses up the events that the tints have told, so the next end() is about the change of style.
    page.end(); // of the colours
    for (const auto& [style, count, source] :
         {std::tuple("boxes", 4, int(DiagramStyleOfBar)), std::tuple("boxes", 3, int(DiagramCountOfBar))}) {
        page.ask("changeDiagramStyle", {{"templateInfo", design(style, count).toVariantMap()},
                                        {"pageSource", source},
                                        {"showDownloadWindow", false}});
        ASSERT_EQ(page.end(), applied);
        // The new items take up the turn from its start: three items have 4, 5, 6.
        EXPECT_EQ(numbers(), QVector<int>({4, 5, 6, 7}).mid(0, count)) << style;
    }
    const QString latest = diagram();
    tool().undo();
    tool().undo();
    // The two undo steps bring back the four bands in place of the boxes. Once this is answered,
    // the command must name the diagram that is there again.
    const QJsonValue info = page.ask("getAnimationInfo"); // of the former diagram
    EXPECT_EQ(info["itemCount"], 4);
    EXPECT_EQ(info["textTint"].toInt(), 2);
    EXPECT_NE(diagram(), latest);
}

TEST_F(StripeColours, aSchemeIsForThisSlideAlone)
{
    insertDiagram("cards", 3);
    // These cards bring accents of their own, so a scheme changes what the accents look like but
    // not which of them an item uses.
    EXPECT_TRUE(page.ask("usedAccentColor").toBool());
    const QVector<int> before = numbers();
    QStringList colors = theme();
    // Only one of the twelve names differs, so the comparison with theme() below shows that the
    // others came through as they were.
    colors[4] = "#123456";
    const QStringList others = themeColorNames(presentation().slides().item(1));
    const int steps = tool().undoCount();
    ASSERT_TRUE(tint(1, colors));
    EXPECT_EQ(theme(), colors);
    EXPECT_EQ(themeColorNames(presentation().slides().item(1)), others);
    // The places in the theme are the same, though the colours behind them may have changed.
    EXPECT_EQ(numbers(), before);
    EXPECT_EQ(tool().undoCount(), steps + 1);
}

// --- what can't be done leaves no trace ---

TEST_F(StripeColours, unusableRequestsEndOnceAndChangeNothing)
{
    insertDiagram("bands", 3);
    // A count far from the truth. Offering and applying animations must still work with it on the
    // slide.
    slide().tags().add(TagKey::slideItemCount, "2000000000");
    const QJsonObject good = animation("Wipe one by one");
    const QJsonObject present = animation("Light up words");
    ASSERT_EQ(apply(present), applied);
    // Taken with a working animation in place, so a failed request that removes the old effects
    // first would be noticed.
    const std::string before = contentOf(presentation());
    const int steps = tool().undoCount();

    QStringList eleven = theme();
    eleven.removeLast();
    QStringList wrong = theme();
    wrong[3] = "no colour";
    // One colour short, one name that is no colour, and a tint outside 1 to 3: each must be
    // refused as a whole.
    EXPECT_FALSE(tint(1, eleven));
    EXPECT_FALSE(tint(1, wrong));
    EXPECT_FALSE(tint(4, theme()));
    // Without a record there is nothing to fetch, so the refusal is the direct answer.
    EXPECT_FALSE(page.ask("applyStripeEnum", {{"data", QVariantList()}})["is_ok"].toBool());
    page.end(); // of the colours

    QJsonObject unknown = good;
    unknown["tid"] = "1";
    // No file can be had for this id, so the request ends with the failed download and not with a
    // refusal.
    EXPECT_EQ(apply(unknown), "downloadTemplateFailed");
    QJsonObject withoutCode = good; // the file of a diagram
    withoutCode["tid"] = design("cards", 3)["id"];
    // Here the file does arrive, but it is a diagram and holds no animation to take over.
    EXPECT_EQ(apply(withoutCode), refused);
    const QString key = diagram();
    // A key that fits no diagram on the slide. The proper one is put back afterwards for the
    // change of style.
    command.setProperty("diagramID", "diagram*1*l1-1*l*1");
    EXPECT_EQ(apply(good), refused);
    command.setProperty("diagramID", key);
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(tool().undoCount(), steps);

    // After a failure a change of style is one. The animation goes over to the new items.
    const int clicksBefore = clicks();
    page.ask("changeDiagramStyle", {{"templateInfo", design("rows", 3).toVariantMap()},
                                    {"pageSource", int(DiagramStyleOfBar)},
                                    {"showDownloadWindow", false}});
    EXPECT_EQ(page.end(), applied);
    // The change of style has replaced the shapes, so the items must be collected again.
    const std::vector<DrawingShapes> now = items();
    EXPECT_EQ(now.size(), 3U);
    // Keeps the comparison below from passing with zero clicks on both sides.
    EXPECT_GT(clicksBefore, 0);
    EXPECT_EQ(clicks(), clicksBefore);
    // An effect that still aims at a shape of the former diagram, or at something beside the
    // items, fails here.
    for (const AnimationEffect* effect : effects())
        EXPECT_TRUE(std::ranges::any_of(now, [&](const DrawingShapes& item) {
            return std::ranges::count(item, &effect->target()->drawing()) == 1;
        }));
    EXPECT_EQ(page.ask("getAnimationInfo")["currentAnimationId"], present["tid"]);
}

TEST_F(Stripes, aNewSlideCanComeWithItsItemsAnimated)
{
    const QJsonValue file = answerOf("/proxy/zqsuitmb/quibo/v1/diagram/fileurls",
                                     {{"ids", QJsonArray{design("rows", 3)["id"]}}, {"app", 3}})["fetchResults"][0];
    // The offers depend on a diagram that the page can describe, and the new slide doesn't exist
    // yet.
    insertDiagram("cards", 3); // the animations are offered for one
    QVariantMap effect = animation("Wipe one by one").toVariantMap();
    effect["modelType"] = "stripeEnum";
    KOnlineNewSlideDataService& service = *ZenPandoManager::instance()->getOnlineNewSlideDataService();
    QVector<bool> ends;
    // The slide arrives later, so the outcome is collected from the signal. The page as context
    // ends the connection when it goes.
    QObject::connect(&service, &KOnlineNewSlideDataService::applyTemplteFinish, &page,
                     [&](bool ok) { ends.append(ok); });
    const int steps = tool().undoCount();
    service.insertMultiOnlineSlideByUrl({.position = 2}, {}, {QVariantMap{{"url", file["mb_url"].toString()}}}, {},
                                        effect);
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, patience));
    EXPECT_EQ(ends, QVector<bool>{true});
    // Inserted at position 2, the slide becomes the third one, with one effect for each of its
    // three rows.
    EXPECT_EQ(presentation().slides().item(3)->timeline().mainSequenceCount(), 3);
    // The new slide and its animation are a single step.
    EXPECT_EQ(tool().undoCount(), steps + 1);
}

TEST_F(Stripes, aLateFileFindsItsOwnSlideOrNothing)
{
    insertDiagram("cards", 3);
    const QVariantMap record = animation("Rise one by one").toVariantMap();
    // Holds the file back, so that the user can be on another slide when it arrives.
    bend("/proxy/easy/pandov3/fetch/fileurls", {{"delay", 300}});
    page.ask("applyStripeEnum", {{"templateInfo", record}});
    presentation().slides().item(3)->select();
    EXPECT_EQ(page.end(), applied);
    // The animation goes to the slide that it was asked for, not to the one that is selected by
    // then.
    EXPECT_EQ(slide().timeline().mainSequenceCount(), 3);
    EXPECT_EQ(presentation().slides().item(3)->timeline().mainSequenceCount(), 0);

    slide().select();
    const int steps = tool().undoCount();
    // A second page API, because this one must end before its request does and the fixture's page
    // has to live on.
    auto closed = std::make_unique<Page>(&container);
    closed->setCommand(&command);
    bend("/proxy/easy/pandov3/fetch/fileurls", {{"delay", 300}});
    closed->ask("applyStripeEnum", {{"templateInfo", animation("Zoom one by one").toVariantMap()}});
    // The request is still under way. What arrives for a page that is gone must not touch the
    // slide.
    closed.reset();
    idle();
    EXPECT_EQ(tool().undoCount(), steps);
}

TEST(StripeColor, isSixHexadecimalDigits)
{
    // Letters of either case, with or without the leading sign.
    for (const char* text : {"1a2B3c", "#1a2b3c"})
        EXPECT_EQ(stripeColor(text)->getRgb(), qRgb(0x1a, 0x2b, 0x3c)) << text;
    // The length must be exact and the whole text must match. A line break at the end counts as a
    // further character, which a pattern ending in a plain dollar sign may let through.
    for (const char* text : {"", "red", "#123", "12345g", "1234567", "123456\n", "\"/><x a=\"123456"})
        EXPECT_FALSE(stripeColor(text)) << text;
}
