// Drawings, frames and logos that have gone, shrunk, or got into the way of words.
#pragma once

class _Slide;

// A frame that was drawn around a number or a heading is empty now.
bool emptiesFrames(_Slide& former, _Slide& now);
// Places for photos have taken in a drawing or a logo, or there was no room for it.
bool distortsDrawings(_Slide& former, _Slide& now);
// Words that stood beside the user's picture lie on it.
bool coversPicture(_Slide& former, _Slide& now);
// The look had no room for a logo, a header or a drawing: what is left of it stands aside, and small.
bool shrinksDrawings(_Slide& former, _Slide& now);
// A sign around the words or beside them. What else covers have, and what stands alike on other slides, comes with the
// look; but a sketch has its place there.
bool losesDrawing(_Slide& former, _Slide& now);
// Across the page it names the deck; a smaller one would stand beside the look's own art.
bool movesBanner(_Slide& former, _Slide& now);
// The new look had no free place for it.
bool losesLogo(_Slide& former, _Slide& now);
