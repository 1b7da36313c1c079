// Slides that are neither recognised nor laid out anew.
#pragma once

class _Slide;

bool isSlideVisible(const _Slide& slide);

// The slide has a kind, and each of its shapes is a unit of its own.
bool isCompletelyBeautifiedSlide(_Slide& slide);
