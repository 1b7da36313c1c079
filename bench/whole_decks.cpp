// What working copies of long decks cost: in time, in memory, and for a new colour scheme.
#include "bench/bench.h"

#include "host/base/memorywatch.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

using namespace bench;

namespace
{

constexpr int Rounds = 5;
constexpr int Many = 200;

QByteArray talkOf(int slides)
{
    const Deck made = deckFrom(readFile(sampleTalk()));
    for (int i = 0; made.slides().count() < slides; ++i)
        made.on(4 + i % 10).duplicate()->moveTo(made.slides().count() - 1);
    return made.saved();
}

double oneByOne(const QByteArray& file)
{
    const Deck deck = deckFrom(file);
    return milliseconds([&] {
        KxDirtyDocument copy(&deck.presentation());
        for (int index = 0; index < deck.slides().count(); ++index)
            copy.dirtySlide(index);
        copy.applyAllSlides();
    });
}

double asRanges(const QByteArray& file)
{
    const Deck deck = deckFrom(file);
    const std::unique_ptr<_Presentation> other = _Presentation::createLike(deck.presentation());
    return milliseconds([&] {
        deck.slides().range().copyTo(*other, 0, nullptr);
        other->slides().range().copyTo(deck.presentation(), -1, nullptr);
    });
}

void measure()
{
    const QByteArray talk = talkOf(Many);
    print("200 slides out one by one and back / one copy each way",
          compare(
              Rounds, [&] { return oneByOne(talk); }, [&] { return asRanges(talk); }),
          3);
}

const Topic topic("deck", measure);

} // namespace
