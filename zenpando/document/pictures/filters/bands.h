// Work on the rows of a picture, divided among threads.
#pragma once

#include <functional>

// Calls `work` with the first row of each band and the one behind its last. The bands are of equal height, the last one
// takes the rest. With one band, or one thread, it is called right here; else this waits until all have ended.
void forEachBand(int top, int height, int threads, const std::function<void(int first, int end)>& work);
