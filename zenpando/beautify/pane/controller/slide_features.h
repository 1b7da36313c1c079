// Which features have something to work on in a slide.
#pragma once

#include <QString>
#include <QStringList>

class _Slide;

// Pages know the values.
enum SlideFeature : unsigned {
    FeatureSmartLayout = 0x1,
    FeatureCreativeCrop = 0x2,
    FeatureCarousel = 0x4,
    FeatureCollage = 0x8,
    FeatureTextToDiagram = 0x10,
    FeatureTable = 0x20,
    FeatureVideo = 0x40,
    SlideHasPictures = 0x80, // no feature, and without a name
    FeatureCreativeCutout = 0x100
};

// As the recognition in force reads the slide, else as its tags do. The cutout is for the caller to add.
unsigned slideFeatureFlags(_Slide& slide);
QString featureName(SlideFeature feature);
QStringList featureNames(unsigned flags); // in the order of requests
