// What single tags say of a shape, and tags that go from one slide to another. A recognition may know more than the
// tags; null stands for none.
#pragma once

#include "zenpando/document/pictures/picture_crops.h"

#include "host/base/result.h"

#include <QString>

class KBeautifyUnitBase;
class Shape;
class SlideRecContext;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

QString unitTypeOf(Shape& shape); // by its own tag alone

struct UnitKind {
    QString type;
    QString textSubType;
};
// What the recognition's current reading says of the shape. Shapes that it doesn't know: their tags if wanted, else
// nothing.
UnitKind readUnitTypeAndTextSubtype(Shape* shape, const SlideRecContext* recognition, bool fallBackToTags);
QString readUnitIndex(Shape* shape, const SlideRecContext* recognition); // falls back to the tags

struct ChipFill {
    PictureFit fit = PictureFit::ShowToo;
    int alignment = 0; // see PictureAlignment
};
// How a picture goes into the area of a template's unit. The kind is the one that a matching service names, -999 =
// none.
ChipFill readChipFillAreaRule(int kind, const KBeautifyUnitBase& unit);

bool isMediaCoverShape(Shape* shape); // a video with a cover
bool hasTableEmphasis(Shape* shape);  // a table with a highlighted row or column

// These stand inside the caller's step.
HRESULT copySlideTags(_Slide* target, _Slide* source, bool clearFamilyFirst);
HRESULT clearBackgroundUnitTags(_Slide* slide); // its shapes are no background any more

} // namespace BEAUTIFYDOCUMENT
