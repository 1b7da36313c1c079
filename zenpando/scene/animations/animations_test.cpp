#include "host/animation/timeline.h"
#include "zenpando/beautify/pageapi/pageapi_test.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/kaniassfactory.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/scene/animations/kaniassbase.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The index is 1 for each box, so the type alone tells the boxes of a slide apart. The result can
// take further tags, as the code on the end page does with its subtype.
Deck tagged(Deck deck, const QString& type)
{
    return deck.tagged("OVO_VQ_BEAUTIFY_FLAG", "#vq#")
        .tagged("OVO_VQ_UNIT_TYPE", type)
        .tagged("OVO_VQ_UNIT_INDEX", "1");
}

// Two boxes carry a unit type and the third has none, so an assistant for covers leaves it alone.
// The tests count on this order: shape 1 is the title, shape 3 the untagged box.
QByteArray cover()
{
    Deck made = deck().slide().tagged("OVO_VQ_SLIDE_TYPE", "title");
    tagged(made.textBox("The garden's year").at(60, 100, 500, 80), "a");
    tagged(made.textBox("Four seasons").at(60, 200, 500, 50), "b");
    made.textBox("By hand").at(60, 400, 500, 50);
    return made.saved();
}

QList<QJsonObject> offered(const QString& modelType)
{
    const QJsonObject wish{{"modelType", modelType}};
    const QByteArray answer =
        fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", "/beautify/scene/v1/animations"), &wish);
    QList<QJsonObject> animations;
    for (const QJsonValue animation : QJsonDocument::fromJson(answer)["data"]["animations"].toArray())
        animations.append(animation.toObject());
    return animations;
}

} // namespace

class SceneAnimations : public WithPageApi
{
protected:
    // Resetting destroys the assistant before it, which gives up its download. The diagram matters
    // to the model "normal" alone and must be set before the first request.
    void animateWith(const char* model, const QString& diagram = {})
    {
        assistant.reset(createAniAssistant(model));
        assistant->setDiagramId(diagram);
        QObject::connect(assistant.get(), &KAniAssBase::applyed, [this](int, bool ok) { ends.append(ok); });
    }

    // Whether it came in the end, with or without a download.
    bool apply(const QJsonObject& animation)
    {
        ends.clear();
        const QString path = onlineTemplateLocalPath(animation["url"].toString());
        // Asked before the request, because S_OK means two things: applied when the file was here,
        // merely started when it was not. With a file that is here no signal follows, and waiting
        // for one would use up the whole patience.
        const bool isHere = isTemplateCached(path, animation["md5"].toString());
        const HRESULT code = begin(animation);
        if (failed(code) || isHere)
            return succeeded(code);
        waitUntil([this] { return !ends.isEmpty(); }, PatientMs);
        // Gives false too when no signal came in time, as the list is empty then.
        return ends.value(0);
    }
    HRESULT begin(const QJsonObject& animation)
    {
        return assistant->downloadAndApply(animation["id"].toInt(), animation["url"].toString(), {},
                                           animation["md5"].toString(), *getCurrentSlide());
    }

    std::unique_ptr<KAniAssBase> assistant;
    QList<bool> ends;
};

// Three steps are made for each animation, two applications and one cleaning, and so three undos
// have to bring back the parts of the saved deck.
TEST_F(SceneAnimations, eachAnimatesACoverOnceAndGoesByUndo)
{
    const Deck talk = open(cover());
    const QByteArray before = talk.saved();
    animateWith("cover");
    const QList<QJsonObject> animations = offered("cover");
    // Without this an empty list would skip the loop and the test would pass with nothing checked.
    ASSERT_GE(animations.size(), 6);
    for (const QJsonObject& animation : animations) {
        const std::string name = animation["names"]["en"].toString().toStdString();
        ASSERT_TRUE(apply(animation)) << name;
        const int effects = talk.on(1).timeline().mainSequenceCount();
        EXPECT_GT(effects, 0) << name;
        EXPECT_EQ(talk.on(1).tags().value("OVO_VQ_SLIDE_ANIMATION_ID").toInt(), animation["id"].toInt());
        // The second time replaces the first: the timeline is cleared before the effects are
        // added, so their number stays the same instead of doubling.
        ASSERT_TRUE(apply(animation)) << name;
        EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), effects) << name;
        EXPECT_EQ(assistant->cleanAnimation(talk.on(1)), S_OK) << name;
        EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 0) << name;
        // The cover has three boxes; any more would be decoration shapes that the cleaning left
        // behind.
        EXPECT_EQ(talk.on(1).shapes().count(), 3) << name;
        talk.tool().undo();
        talk.tool().undo();
        talk.tool().undo();
        EXPECT_EQ(partsOf(talk.saved()), partsOf(before)) << name;
    }
}

TEST_F(SceneAnimations, cleaningLeavesWhatIsNoPartOfTheCover)
{
    const Deck talk = open(cover());
    animateWith("cover");
    ASSERT_TRUE(apply(offered("cover").first()));
    EXPECT_TRUE(assistant->isAnimated(talk.on(1)));
    // An effect on the box without a unit type. Cleaning goes by the shapes of the page, so this
    // one effect stays and the count below is 1.
    talk.on(1).timeline().mainSequence().addEffect(talk.shape(1, 3), animation::EffectType(10),
                                                   animation::EffectClass::Entrance);
    EXPECT_EQ(assistant->cleanAnimation(talk.on(1)), S_OK);
    EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 1);
    EXPECT_EQ(talk.on(1).tags().value("OVO_VQ_SLIDE_ANIMATION_ID"), "");
    EXPECT_FALSE(assistant->isAnimated(talk.on(1)));

    // Now the effect is on the title. The slide has no animation tag at this point, which shows
    // that the answer comes from the timeline and not from tags.
    talk.on(1).timeline().mainSequence().addEffect(talk.shape(1, 1), animation::EffectType(10),
                                                   animation::EffectClass::Entrance);
    EXPECT_TRUE(assistant->isAnimated(talk.on(1))) << "the user's own";
}

TEST_F(SceneAnimations, anEndMovesWithItsCode)
{
    Deck made = deck().slide().tagged("OVO_VQ_SLIDE_TYPE", "endPage");
    tagged(made.textBox("Thank you").at(60, 100, 500, 80), "a");
    // Saved before the code is added, so that one deck yields both the page without a code and the
    // page with it.
    const QByteArray plain = made.saved();
    tagged(made.textBox("Code").at(60, 300, 120, 120), "i").tagged("OVO_VQ_UNIT_SUBTYPE", "j");
    animateWith("endPage");

    QJsonObject filter;
    const Deck without = open(plain);
    EXPECT_EQ(assistant->getExtFilter(without.on(1), filter), S_OK);
    EXPECT_EQ(filter, (QJsonObject{{"qr_code", 0}}));
    // Emptied because the filter is only ever added to; the entry from the deck before would still
    // be in it.
    filter = {};
    const Deck talk = open(made.saved());
    EXPECT_EQ(assistant->getExtFilter(talk.on(1), filter), S_OK);
    EXPECT_EQ(filter, QJsonObject());
    for (const QJsonObject& animation : offered("endPage")) {
        const std::string name = animation["names"]["en"].toString().toStdString();
        EXPECT_TRUE(apply(animation)) << name;
        EXPECT_EQ(assistant->cleanAnimation(talk.on(1)), S_OK) << name;
        EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 0) << name;
        // The title and the code, with no decoration left.
        EXPECT_EQ(talk.on(1).shapes().count(), 2) << name;
    }
}

TEST_F(SceneAnimations, anItemOfADiagramMovesAsOne)
{
    const QJsonObject wish{{"screen", "16:9"}};
    const QByteArray list =
        fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", "/proxy/zqsuitmb/quibo/v1/diagram/list"), &wish);
    QString id;
    // There is no break, so the last diagram with four items is taken.
    for (const QJsonValue diagram : QJsonDocument::fromJson(list)["data"]["diagrams"].toArray())
        if (diagram["items"] == 4)
            id = diagram["templateInfo"]["id"].toString();
    const QJsonObject ids{{"ids", QJsonArray{id.toInt()}}};
    const QByteArray files =
        fetchFromStandIn(getDomainUrlWithPath("pomraapiquarx", "/proxy/easy/pandov3/fetch/fileurls"), &ids);
    const Deck talk =
        open(fetchFromStandIn(QJsonDocument::fromJson(files)["data"]["fetchResults"][0]["mb_url"].toString()));

    QString type;
    QString key;
    ASSERT_TRUE(KSceneBeautifyAssistant::extractModel(&talk.on(1), &type, &key));
    animateWith("normal", key);
    for (const QJsonObject& animation : offered("normal")) {
        ASSERT_TRUE(apply(animation));
        // One effect for each of the four items, whose shapes are grouped first. It stays at 4
        // from one animation to the next, as each removes the effects of the one before.
        EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 4) << animation["names"]["en"].toString().toStdString();
    }
    EXPECT_EQ(assistant->cleanAnimation(talk.on(1)), S_OK);
    EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 0);
    // No unit of the slide has this key, so there are no shapes to animate and the request fails.
    animateWith("normal", "diagram*1*l1-1*l*1");
    EXPECT_FALSE(apply(offered("normal").first()));
}

TEST_F(SceneAnimations, whatComesTooLateOrDamagedChangesNothing)
{
    Deck talk = open(cover());
    animateWith("cover");
    const QJsonObject animation = offered("cover").first();
    const QString file = QUrl(animation["url"].toString()).path();

    // The file arrives with a sum other than the one asked for, which has to end as a failed
    // download with an untouched timeline.
    bend(file, {{"wrongMd5", true}});
    EXPECT_FALSE(apply(animation));
    EXPECT_EQ(talk.on(1).timeline().mainSequenceCount(), 0);

    // The delay leaves time to close the document between the start of the download and its end.
    bend(file, {{"delay", 300}});
    ends.clear();
    // Calls begin and not apply, which would wait for the end before the document could be closed.
    ASSERT_EQ(begin(animation), S_OK);
    closeActiveDocument();
    waitUntil([this] { return !ends.isEmpty(); }, PatientMs);
    // Compares the whole list: one signal and no second, and it tells of a failure.
    EXPECT_EQ(ends, QList<bool>{false});
}
