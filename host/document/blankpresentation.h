// What a new presentation holds: one design with eleven layouts. Its title slide is added by Slides::addFresh.
#pragma once

class SlideBase;

namespace package
{
class Package;
}

void fillBlankPackage(package::Package& package); // an empty one

// Tags by which an untouched first slide, and the default design's master, are known.
void markAsDefaultBlank(SlideBase& page);
