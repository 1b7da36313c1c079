// Pictures of one slide in the frames of a layout. All of this stands inside the caller's step.
#pragma once

#include "collage/layouts.h"
#include "host/drawing/pictureatom.h"
#include "zenpando/document/pictures/placing_tags.h"

#include <QMarginsF>

#include <vector>

class Shapes;
class _Slide;

// The pictures in the order of the frames. Those that a smaller layout had no frame for come back with a larger one.
struct KPlacingPicturesData {
    struct Pooled {
        drawing::PictureAtomPtr picture;
        QSizeF frame; // twips, as the user had it
        drawing::RelativeRectangle crop;
    };

    KPlacingPicturesData(const std::vector<Shape*>& pictures, const QRectF& area, double spacing, bool fullPicture);
    void reset(const std::vector<Shape*>& pictures, const QRectF& area, double spacing, bool fullPicture);

    std::vector<Shape*> pictures;
    std::vector<Pooled> pool;
    QRectF area; // points
    bool fullPicture = false;
    double spacing = collageSpacing;
};

// A layout that the pictures could take.
struct KPlacingPicturesScheme {
    // The ordinal names a layout that has no code of its own: "3-2".
    KPlacingPicturesScheme(KPlacingPicturesData* data, const CollageLayout& layout, int ordinal);

    KPlacingPicturesData* data; // lives longer
    QString name;
    QString code;
    CollageLayout layout;
    bool keepUserCrop = true;
    int frameGeometry = 4; // a rectangle; -1 leaves the form of each picture
};

// Takes the slide's pictures, and as many more or fewer as the layout has frames. writeInfo: they become a collage that
// is found again.
HRESULT applyPlacingScheme(const KPlacingPicturesScheme& scheme, _Slide& slide, bool writeInfo);

HRESULT exchangeZOrder(Shape& one, Shape& other);               // siblings; no shape between them moves
HRESULT sortCollageZOrder(const std::vector<Shape*>& pictures); // the first comes to lie at the back

QRectF unionPlacedRects(const std::vector<Shape*>& shapes, double* areaSum = nullptr); // points
