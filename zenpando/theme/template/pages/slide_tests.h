// Slides that are neither recognised nor laid out anew.
#pragma once

class _Slide;

namespace identify::diagram
{
class Identify;
}

bool isSlideVisible(const _Slide& slide);

// Forty or more shapes without text fill a grid: a calendar, a wall of pictures.
bool isCellGridSlide(const identify::diagram::Identify& loaded);
bool isCellGridSlide(_Slide& slide);

// The slide has a kind, and each of its shapes is a unit of its own.
bool isCompletelyBeautifiedSlide(_Slide& slide);
