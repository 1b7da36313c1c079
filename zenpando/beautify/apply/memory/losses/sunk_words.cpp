/*
 * Finds runs of text that have nearly no contrast on the new slide but were clearly readable on
 * the former one.
 */
#include "zenpando/beautify/apply/memory/losses/sunk_words.h"

#include "zenpando/document/slides/readable/textreader.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT::readable;

bool sinksWords(_Slide& former, _Slide& now)
{
    constexpr float clear = 3, unseen = 1.5f;
    constexpr int fewest = 4; // letters
    const TextReader reader(now);
    const auto sinks = [&](const SeenRun& seen) {
        return seen.run.length >= fewest && contrastOf(seen, reader.theme()) < unseen;
    };
    // The former slide is read only if some run is hard to see now.
    if (std::ranges::none_of(reader.runs(), sinks))
        return false;
    const BEAUTIFYDOCUMENT::TextContrasts before(former);
    return std::ranges::any_of(reader.runs(), [&](const SeenRun& seen) {
        // Words without a counterpart, or that were already faint, aren't blamed on the new look.
        const auto* stretch = sinks(seen) ? formerOf(seen, before) : nullptr;
        return stretch && stretch->contrast >= clear;
    });
}
