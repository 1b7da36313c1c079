// Ways to set all that a slide holds anew, in the deck's own look. `Drawing::rearrange` does it.
#pragma once

#include "service/reading/slidecontent.h"

struct Design;
struct Reading;

struct Rearrangement {
    const char* name; // the design's arrangement
    bool (*suits)(const SlideContent& content, const Reading& reading);
    double worth;        // of the new order, against letters and pictures that only grow where they stand (`gainOf`)
    bool isLoud = false; // by a panel up to the page's edge, which mustn't cost anything
    bool weighsPictures = false; // by itself: some become smaller for the sake of their order
};

const Rearrangement* rearrangementOf(const Design& design); // null where it is none
