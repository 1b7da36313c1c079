/*
 * Works out from the pictures, videos, tables and units of a slide which features apply to it, as
 * a set of bits, and turns such bits into names. slideFeatureFlags first gathers counts from the
 * leaf shapes, then takes the slide's type from the recognition or its tags, and only then decides
 * on the bits. The names come from one table that featureName and featureNames share.
 */
#include "zenpando/beautify/pane/controller/slide_features.h"

#include "zenpando/beautify/pane/controller/shape_statistics.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/fetchshapesinfoop.h"
#include "zenpando/document/units/kbeautifyslide.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int MostPicturesOfCollage = 9;

// The order here is the order of the list that featureNames returns. SlideHasPictures has no
// entry, so it never yields a name.
constexpr std::pair<SlideFeature, const char*> names[] = {
    {FeatureSmartLayout, "smartlayout"},     {FeatureCollage, "collage"},
    {FeatureCarousel, "carousel"},           {FeatureCreativeCrop, "creativecrop"},
    {FeatureTextToDiagram, "texttodiagram"}, {FeatureTable, "beautitable"},
    {FeatureVideo, "beautivideo"},           {FeatureCreativeCutout, "creativecutout"},
};

// Texts, and the first slides of blank templates. A slide of no template has no id, which counts as one of these.
bool takesCollage(const KBeautifySlide& slide, const QString& type)
{
    static const QString blankCovers =
        QStringLiteral("custom20184553_1,custom20187308_1,custom20205081_1,custom20205175_1,custom20205176_1");
    return type.isEmpty() || type == "text" || blankCovers.contains(slide.tagValue(TagKey::slideId)) ||
           (slide.templateSubcategory() == "19" && slide.tagValue(TagKey::slideIndex) == "1");
}

} // namespace

unsigned slideFeatureFlags(_Slide& slide)
{
    FetchShapesInfoOp shapes;
    visitSlideLeafShapes(slide, shapes);
    int pictures = shapes.pictureCount();
    // A crop group counts as one picture: with 5 pictures, 4 of them in one group, 5 - 3 leaves 2.
    for (const int members : shapes.cropGroupCounts())
        pictures -= members - 1;
    const KBeautifySlide units(&slide);
    const QString recognizedType = units.recognizedSlideType();
    const QString type = recognizedType.isEmpty() ? units.tagValue(TagKey::slideType) : recognizedType;
    const bool hasItems = shapes.hasGraphicUnit() || !shapesReadAsItems(slide).isEmpty();
    // One video beside a picture doesn't count as alone, which leaves the smart layout open to
    // such a slide.
    const bool isVideoAlone = shapes.videoCount() == 1 && pictures == 0;

    // The picture bits can overlap. Three pictures set SlideHasPictures and FeatureCarousel, 0x80
    // and 0x4, and also FeatureCollage if takesCollage agrees; a single one sets SlideHasPictures
    // and FeatureCreativeCrop.
    unsigned flags = 0;
    const auto set = [&flags](SlideFeature feature, bool holds) { flags |= holds ? feature : 0U; };
    set(FeatureSmartLayout, !shapes.hasTableHead() && !isVideoAlone && !(type == "contents" && hasItems));
    set(FeatureTextToDiagram, hasItems);
    set(SlideHasPictures, pictures > 0);
    set(FeatureCreativeCrop, pictures == 1);
    set(FeatureCarousel, pictures > 2);
    set(FeatureCollage, pictures >= 2 && pictures <= MostPicturesOfCollage && takesCollage(units, type));
    set(FeatureTable, shapes.hasTableHead());
    set(FeatureVideo, isVideoAlone);
    return flags;
}

QString featureName(SlideFeature feature)
{
    // Gives an empty string for a value without a name, since value(0) doesn't need the list to
    // have an entry.
    return featureNames(feature).value(0);
}

QStringList featureNames(unsigned flags)
{
    QStringList set;
    for (const auto& [feature, name] : names)
        if (flags & feature)
            set.append(QLatin1String(name));
    return set;
}
