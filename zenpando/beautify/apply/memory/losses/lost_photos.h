// Photos that a slide showed, itself or behind its content, and that its new look has no place for.
#pragma once

#include <functional>

class _Slide;

// The look of a deck is what most of its slides share.
bool isOfFew(const _Slide& slide, const std::function<bool(_Slide&)>& isAlike);
bool isOnPictureOfDeck(_Slide& slide); // most slides have this ground, or one of its set

// What stands alike on most slides, or on a layout for them, is an ornament of the old look.
bool losesPhoto(_Slide& former, _Slide& now);
