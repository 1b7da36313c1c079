#pragma once

class _Slide;

namespace theme_template
{

class FormerContent;

// Designs have their titles at the left and their art at the right. A slide that reads from the right takes them the
// other way round, and so does one whose title comes after a number on a picture of the user's; unless a photo is its
// page. Inside the caller's step.
void mirrorPlaces(_Slide& slide, const FormerContent& former);

} // namespace theme_template
