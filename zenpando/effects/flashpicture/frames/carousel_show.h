// How a carousel plays. The show opens on the first picture, brings each in turn, for as many rounds as there are to
// be, and ends on the last one, which stays. In a stack each click brings a picture, with its effects; in a strip it
// moves all of them on by one place. The user's own effects keep their order and what starts them.
#pragma once

#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"

struct FlashSettings {
    static constexpr int automatic = 0;
    static constexpr int usualRate = 2;
    static constexpr int most = 10; // of rate and rounds, from 1

    int mode = 1;         // else with clicks
    int rate = usualRate; // a larger one is slower
    int times = 1;        // rounds; −1 for a carousel that has none to set
};
FlashSettings readFlashSettings(const Carousel& carousel); // as its pictures have them on record
bool readConfigStatus(const Carousel& carousel);

// Edits happen in one round: they begin with the first of these and end with the last, which gives the carousel its
// rounds, mode and speed again. In between a new last frame takes its place in the show, or one that is about to go
// leaves it. For strips there is nothing to do before the end.
HRESULT keepOneRound(const Carousel& carousel);
HRESULT playLastFrame(const Carousel& carousel);
HRESULT stopBeforeLastFrame(const Carousel& carousel);
HRESULT openOnFirstPicture(const Carousel& carousel); // once the one before it has gone
HRESULT applyFlashSettings(const Carousel& carousel, const FlashSettings& settings);

// S_OK also when nothing moves.
HRESULT setFlashSwitchMode(const Carousel& carousel, const FlashSettings& settings);
HRESULT changeFlashRate(const Carousel& carousel, int oldRate, int newRate);
