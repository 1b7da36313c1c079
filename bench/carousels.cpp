// Pictures of a carousel change places without being read.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/flashpicture/frames/frame_edits.h"

#include "bench/bench.h"
#include "host/document/slide.h"
#include "host/testing/deck.h"

using namespace bench;

namespace
{

Deck carousel(const QSize& photos)
{
    Deck made = deck().slide();
    for (int number = 1; number <= 10; ++number)
        made.picture(plainImage(QColor::fromHsv(number * 30, 200, 200), photos.width(), photos.height()))
            .at(100, 100, 600, 400)
            .tagged(TagKey::diagramModelType, "flashPicture")
            .tagged(TagKey::unitType, QStringLiteral("\u03B6_h_d"))
            .tagged(TagKey::unitIndex, QString("1_%1_1").arg(number));
    return made;
}

double timeToMove(const Deck& deck)
{
    return milliseconds([&] {
        deck.tool().begin();
        if (failed(moveFlashPicture(readCarousel(&deck.on(1)), 0, 9)))
            qFatal("the picture was not moved");
        deck.tool().commit("move");
    });
}

const Topic topic("carousels", [] {
    const Deck large = carousel({4000, 3000});
    const Deck tiny = carousel({40, 30});
    print("moving the first of ten 12-megapixel photos to the end, against tiny ones",
          compare(
              15, [&] { return timeToMove(large); }, [&] { return timeToMove(tiny); }),
          1.5);
});

} // namespace
