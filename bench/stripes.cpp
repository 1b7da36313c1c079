// Colouring a diagram of items costs no more than a few pictures of its slide, and animating items grows with their
// number.
#include "bench/bench.h"
#include "host/animation/timeline.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/stripe/kstripeenumerationdataservice.h"
#include "zenpando/effects/stripe/stripe_item_animation.h"
#include "zenpando/effects/stripe/stripe_tints.h"
#include "zenpando/effects/stripe/stripediagram.h"
#include "zenpando/effects/stripe/stripehighlight.h"

using namespace bench;

namespace
{

// Measures three edits of a diagram of items: tinting it and mending the contrast of its texts,
// both against painting the slide, and highlighting 24 items against 6. itemsOf builds the diagram
// from shapes that addPart tags, and changing puts an edit between begin and cancel, so that one
// deck can serve many rounds. Highlighting is compared with itself at another size, which shows
// how its cost grows rather than how it stands beside a painting.
const QString key = QStringLiteral("diagram*1*l1-1*l*1");

void addPart(Deck& made, const QString& type, const QString& index, const QString& subType = {})
{
    // The tags go on the shape made last, so this has to follow directly on its making. The group
    // code l1-1 also stands in key, with which the diagram is looked up later; change the two
    // together.
    made.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue)
        .tagged(TagKey::unitType, type)
        .tagged(TagKey::unitIndex, index)
        .tagged(TagKey::templateIndex, "1")
        .tagged(TagKey::diagramGroupCode, "l1-1");
    // With no subtype given, as for the words of an item, the tag is left out rather than set to
    // an empty text.
    if (!subType.isEmpty())
        made.tagged(TagKey::unitSubType, subType);
}

// Each with a ground, a number and words.
Deck itemsOf(int count)
{
    Deck made = deck().slide();
    for (int item = 1; item <= count; ++item) {
        // Six items to a row: item 8 gives 7 % 6 = 1 and 7 / 6 = 1, so it stands at 160, 140. The
        // division has to be done in whole numbers before the cast, or the tops would shift within
        // a row.
        const float left = 10.f + 150.f * float((item - 1) % 6);
        const float top = 10.f + 130.f * float((item - 1) / 6);
        // Left open for the part's number: 1_2_1 is the ground of item 2 and 1_2_2 its number. The
        // words have 1_2_1 too, but under the type l_h_f.
        const QString index = QStringLiteral("1_%1_").arg(item);
        made.shape().at(left, top + 20, 140, 90).fill(drawing::Color::fromRgb(0xFFE8EAEE));
        addPart(made, "l_h_i", index + '1', "b");
        made.shape().text(QString::number(item)).at(left, top, 20, 18).fill(drawing::Color::fromRgb(0xFF203040));
        addPart(made, "l_h_i", index + '2', "e");
        made.textBox("Some words about it").at(left + 5, top + 30, 130, 60);
        addPart(made, "l_h_f", index + '1');
    }
    return made;
}

// begin and cancel stay off the clock. A failed edit ends the program, so its time is never
// compared.
double changing(Deck& made, const std::function<HRESULT()>& edit)
{
    made.tool().begin();
    const double time = milliseconds([&] {
        if (failed(edit()))
            qFatal("the items were not changed");
    });
    made.tool().cancel();
    return time;
}

double timeToHighlight(int count)
{
    // The pattern has one item of two shapes, the ground first and the number second. Each gets
    // two fill colour effects, four in all, with those of the ground ahead in the sequence.
    Deck pattern = deck().slide().shape();
    addPart(pattern, "l_h_i", "1_1_1", "b");
    pattern.shape();
    addPart(pattern, "l_h_i", "1_1_1", "e");
    for (int part : {1, 2})
        for (int effect = 0; effect < 2; ++effect)
            pattern.on(1).timeline().mainSequence().addEffect(pattern.shape(1, part), animation::EffectType::FillColor,
                                                              animation::EffectClass::Emphasis);
    Deck made = itemsOf(count);
    // Finding the items and making the highlight count in the time, while building the pattern and
    // the diagram doesn't.
    return changing(made, [&] {
        constexpr AnimationClass lightsUpInTurn = 10;
        const StripeHighlight highlight(made.on(1), key, StripeHighlight::GroundsAndNumbers, {});
        return applyStripeItemAnimation(&made.on(1), &pattern.on(1), lightsUpInTurn,
                                        StripeDiagram(&made.on(1), key).collectStripeItems(), highlight);
    });
}

const Topic topic("stripes", [] {
    Deck made = itemsOf(6);
    const auto painting = [&] {
        // A picture taken from a store would make the painting nearly free, and the edits would
        // look dear beside it.
        drawing::KDrawingEnvParam anew;
        anew.themeAgent = &made.on(1).themeAgent(); // such pictures aren't kept
        return milliseconds([&] { drawing::paintSlide(made.on(1), QSize(1280, 720), anew); });
    };
    const auto tinting = [&] {
        return changing(made, [&] {
            StripeEnumLayout layout(&made.on(1), key);
            return applyStripeEnumColors(layout, int(StripeTint::AccentsInTurn), false);
        });
    };
    const auto contrast = [&] {
        return changing(made, [&] { return KStripeEnumerationDataService::fixTextContrast(made.on(1)); });
    };
    print("tinting six items, against painting the slide", compare(21, tinting, painting), 3);
    print("making all texts readable, against painting the slide", compare(21, contrast, painting), 3);
    print("highlighting 24 items, against 6",
          compare(
              9, [] { return timeToHighlight(24); }, [] { return timeToHighlight(6); }),
          5);
});

} // namespace
