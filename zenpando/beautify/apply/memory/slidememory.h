// What a person would miss on a slide whose look has changed: words that can be read and have their size, drawings and
// logos that stand out, effects. Remembered before any change of colours, fonts, theme, look or layout, settled once
// after it.
#pragma once

#include "host/base/result.h"

#include <functional>
#include <memory>
#include <vector>

class _Slide;

class SlideMemory
{
public:
    // What the change may touch. All else is neither looked at nor mended, and costs nothing.
    enum Touch {
        Colors = 1,  // of the slide or of what lies behind its shapes
        Fonts = 2,   // letters get wider or higher, or others stand beside them
        Places = 4,  // another layout may move titles and texts
        Design = 32, // the same, but the slide's own arrangement stays wherever the new look has room for it
        Shapes = 8,  // new shapes take the place of old ones, and hold their words
        Items = 64,  // the same, but of one diagram that gets more or fewer items
        Scheme = 16  // only the theme's colours, which shapes follow by themselves; quick on long decks
    };

    // Inside the caller's step, with the slide as it is before the change. Where it is a copy that has been changed
    // already, the former one with the same shapes tells how it was.
    SlideMemory(_Slide& slide, int touches, _Slide* former = nullptr);
    void add(int touches); // what only a later part of the change may touch, as it is then
    SlideMemory(SlideMemory&&) noexcept;
    ~SlideMemory();

    // Once, after all else, inside the same step: effects, places, grounds, drawings, papers, words. What takes other
    // things from behind these goes in as soon as they have their places: their colours depend on it. S_FALSE for a
    // slide that has gone.
    HRESULT settle(const std::function<HRESULT()>& clearBehind = {});

    // After settling, where ornaments have gone from behind them.
    void keepDrawingsVisible() const;

private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};

// What a feature adds to each settling of colours, as a static object: where the slide's theme has others than before,
// its things on the slide take them.
struct SlideColorsItem {
    explicit SlideColorsItem(HRESULT (*recolor)(_Slide& slide));
};

// The same for what stands beside the lines of texts, which may break elsewhere in other fonts.
struct SlideLinesItem {
    explicit SlideLinesItem(HRESULT (*follow)(_Slide& slide));
};

// Around a change of all these slides, or of the designs that they share. Stands inside the caller's step. Between two
// slides it asks whether it goes on, with the share that is done; else it ends with E_ABORT. A copy that stands without
// its neighbours has the slide itself as its former one.
HRESULT changeLook(const std::vector<_Slide*>& slides, int touches, const std::function<HRESULT()>& change,
                   const std::function<bool(double)>& goesOn = {}, _Slide* former = nullptr);
