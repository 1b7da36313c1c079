// What it costs to tell the matching of designs what slides hold.
#include "bench/bench.h"
#include "host/testing/deck.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/units/kbeautifyslide.h"

using namespace bench;

namespace
{

// Measures buildSlideMatchInfo twice: over 200 text slides against merely reading their units and
// texts, and on a slide with a large picture against one with a small picture. The decks are made
// of shapes that asUnit tags as units, and they are reopened or saved and loaded before the clock
// starts. describe and readTexts have the same signature, so that measureSlideInfo can pass either
// to one timing loop.
void asUnit(Deck& built, const QString& type, const QString& index)
{
    built.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
    built.tagged(TagKey::unitType, type).tagged(TagKey::unitIndex, index);
}

Deck deckOfTexts(int slides)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide) {
        // The order of calls decides what is tagged: slideType follows slide() and goes on the
        // slide, while the tags of asUnit follow textBox and go on the box.
        asUnit(built.slide().tagged(TagKey::slideType, "text").textBox("The title of the slide"), "a", "1");
        for (int item = 1; item <= 4; ++item) {
            // For item 3 the heading and its text both get the index 1_3_1, and the types l_h_a
            // and l_h_f tell them apart.
            asUnit(built.textBox("A heading"), "l_h_a", QString("1_%1_1").arg(item));
            asUnit(built.textBox("What there is to say about it\rand a second line"), "l_h_f",
                   QString("1_%1_1").arg(item));
        }
    }
    return built.reopened();
}

QByteArray slideWithPicture(int width, int height)
{
    Deck built = deckOfTexts(1);
    asUnit(built.slide().tagged(TagKey::slideType, "text").picture(plainImage(Qt::darkCyan, width, height)), "d", "1");
    return built.saved();
}

void describe(_Slide& slide)
{
    QVariantList infos;
    KBeautifyOperations::instance().buildSlideMatchInfo(slide, infos, {.measuresObjects = true});
}

void readTexts(_Slide& slide)
{
    // buildUnits comes first, because the loop walks what it has built. The texts are fetched and
    // dropped, as just the time counts.
    KBeautifySlide units(&slide);
    units.buildUnits();
    for (const KPandoBeautifyUnit* unit : units.units())
        unit->unitText();
}

void measureSlideInfo()
{
    const Deck texts = deckOfTexts(200);
    const auto ofAll = [&](void (*work)(_Slide&)) {
        return milliseconds([&] {
            for (_Slide* slide : texts.slides().all())
                work(*slide);
        });
    };
    print("matching info of 200 slides / their units and texts",
          compare(
              9, [&] { return ofAll(describe); }, [&] { return ofAll(readTexts); }),
          5);

    // 5472 × 3648 makes 19,961,856 pixels, the 20 megapixels of the title, against 60,000 in the
    // small picture.
    const Deck large = deckFrom(slideWithPicture(5472, 3648));
    const Deck small = deckFrom(slideWithPicture(300, 200));
    const auto often = [](const Deck& one) {
        return milliseconds([&] {
            // Slide 2 is the one with the picture, since deckOfTexts(1) puts a text slide before
            // it.
            for (int i = 0; i < 100; ++i)
                describe(one.on(2));
        });
    };
    print("matching info with a photo of 20 megapixels / with a small picture",
          compare(
              9, [&] { return often(large); }, [&] { return often(small); }),
          1.5);
}

const Topic topic("info", measureSlideInfo);

} // namespace
