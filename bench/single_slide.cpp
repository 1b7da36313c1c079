// A finished design on its way into the user's deck costs little more than to open it and to copy its slide.
#include "zenpando/beautify/singleslide/design_insertion.h"

#include "bench/bench.h"
#include "host/document/application.h"
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

using namespace bench;

namespace
{

// Times insertDesign at slide 8 of the sample talk against opening the same bytes and copying
// slide 1 into the same deck. Both ways run through undoing, which calls begin before the work and
// cancel after the clock has stopped, so that a run doesn't start from the slides left by the one
// before. The design is made once, from a copy of the user's own slide saved under the dark theme.
constexpr int PhotoSlide = 8;

const Topic topic("single-slide", [] {
    const Deck user = deckFrom(readFile(sampleTalk()));
    Deck sent = deck();
    SlideRange copies;
    user.slides().range(PhotoSlide).copyTo(sent.presentation(), 0, &copies);
    const QByteArray design = sent.theme("dark").saved();
    const auto undoing = [&](const std::function<HRESULT()>& insert) {
        HRESULT code = S_OK;
        const double time = milliseconds([&] {
            user.tool().begin();
            code = insert();
        });
        // Looked at before the time is returned, so that an insertion that gave up early can't
        // pass for a fast one.
        if (failed(code))
            qFatal("the design was not inserted");
        user.tool().cancel();
        return time;
    };
    print("inserting a downloaded design, against opening it and copying its slide",
          compare(
              31, [&] { return undoing([&] { return insertDesign(*user.slides().item(PhotoSlide), design, nullptr, {}); }); },
              [&] {
                  return undoing([&] {
                      const OpenFreePresentationFileHelper file(design);
                      SlideRange inserted;
                      return file.GetPresentation()->slides().range(1).copyTo(user.presentation(), PhotoSlide, &inserted);
                  });
              }),
          3);
});

} // namespace
