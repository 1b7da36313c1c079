// A layout against what can't be avoided: opening its file, copying its slide in and deleting it again.
#include "bench/bench.h"
#include "host/testing/deck.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/tag_keys.h"

#include <QTemporaryDir>

using namespace bench;

namespace
{

// A title and four items of a heading and a text.
void addUnits(Deck& built, const QString& text)
{
    built.slide().tagged(TagKey::templateCategory, "custom");
    // Unit 0 is the title. After it an odd unit and the next even one form an item: units 1 and 2
    // give (1 + 1) / 2 = 1 and (2 + 1) / 2 = 1, units 7 and 8 give 4.
    for (int unit = 0; unit <= 8; ++unit) {
        const int item = (unit + 1) / 2;
        // Each item has its own column, 180 wide; the l_h_a shape stands at 100 and its l_h_f at
        // 200 below it. The title takes column 0.
        built.shape().text(text).at(float(item) * 180, unit % 2 ? 100 : 200, 170, 100);
        built.lastShape().textFrame().setAutoSize(FitShrinkText);
        built.tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
        built.tagged(TagKey::unitType, unit == 0 ? "a" : unit % 2 ? "l_h_a" : "l_h_f");
        built.tagged(TagKey::unitIndex, unit == 0 ? "1" : QString("1_%1_1").arg(item));
    }
}

Deck talkOf(int slides)
{
    Deck built = deck();
    for (int slide = 0; slide < slides; ++slide)
        addUnits(built, "What the garden needs in this season");
    return built.reopened();
}

// Each is taken back outside of the time.
double timeOfApply(const Deck& talk, const QString& path)
{
    // Declared outside the timed lambda, so the guard ends after the time has been taken, and the
    // next round meets the same deck.
    const KUndoTransactionGuard step(talk.tool(), "bench");
    return milliseconds([&] {
        KBeautifyOperations::instance().applyLayoutFromTemplateFile(talk.presentation(), talk.on(2), {path}, {});
    });
}

double timeOfCopy(const Deck& talk, const QString& path)
{
    const KUndoTransactionGuard step(talk.tool(), "bench");
    return milliseconds([&] {
        // Opened within the time, and closed within it too, as the scope ends with the lambda.
        const KEditTransactionScope file(path);
        SlideRange copies;
        file.presentation()->slides().range(1).copyTo(talk.presentation(), 2, &copies, SlideRange::TargetLook);
        // copyTo has filled copies with the slides it made, so exactly these go and the slides of
        // the talk stay.
        copies.remove();
    });
}

const Topic topic("layout", [] {
    const QTemporaryDir folder;
    const QString path = folder.filePath("design.pptx");
    Deck design = deck();
    addUnits(design, "Example");
    design.presentation().saveCopyAs(path, {});
    const Deck small = talkOf(3);
    const Deck large = talkOf(200);

    // Serves twice: as the measured side against a plain copy, then as the baseline for the long
    // deck.
    const auto inSmall = [&] { return timeOfApply(small, path); };
    print("a layout / opening, copying in and deleting its slide",
          compare(21, inSmall, [&] { return timeOfCopy(small, path); }), 5);
    // The same template goes onto slide 2 in both decks, so what the ratio shows above 1 comes
    // from the other slides.
    print("a layout among 200 slides / among 3",
          compare(
              21, [&] { return timeOfApply(large, path); }, inSmall),
          1.3);
});

} // namespace
