#pragma once

namespace identify::diagram
{
class Identify;
}

// Forty or more shapes without text fill a grid: a calendar, a wall of pictures. Such a slide is left as it is.
bool isCellGridSlide(const identify::diagram::Identify& loaded);
