// The designs that cropped collages follow, in small units of a grid.
#pragma once

#include "collage/layouts.h"

// In their own order; frame i is for picture i. For more than ten pictures the largest frames are halved.
CollageLayoutSet collageTemplates(int count);

// Adds the arrangement in which frames of these sizes fill the canvas, each as large as given. None: nothing.
void addFrameTemplate(const CollageFrame& canvas, const CollagePictures& frames, CollageLayoutSet& table);
void takeExactLayout(CollageLayoutSet& table, CollageLayoutSet& found);
