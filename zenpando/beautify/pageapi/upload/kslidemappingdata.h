// Slides go to services as a small copy: without media, with reduced pictures, their shapes marked. This record keeps
// what they had, and puts it back into the presentation that the service makes of them.
#pragma once

#include "zenpando/document/slides/shape_originals.h"

#include <QSet>

#include <functional>
#include <memory>

class SlideRange;
class _Presentation;

struct SmallCopyOptions {
    BEAUTIFYDOCUMENT::PictureReduction reduction;
    bool keepsUnusedLayouts = false;
    std::function<bool(int slidesDone)> goOn; // asked after each slide; false gives up
};

class KSlideMappingData
{
public:
    // A hidden presentation with the slides and their designs; null on failure. The slides, all of one presentation,
    // are left as they were. What earlier calls recorded stays.
    std::unique_ptr<_Presentation> makeSmallCopy(const SlideRange& slides, const SmallCopyOptions& options = {});
    // Into all slides, layouts and masters; no mark is left.
    void restoreSlidePictures(_Presentation& presentation) const;
    void clear() { m_originals = {}; }

    // The marks that the slide's shapes carry, and those that they, its layout and its master get in a small copy.
    static QSet<qint64> marksOn(_Slide& slide);
    static QSet<qint64> marksFor(_Slide& slide);

private:
    BEAUTIFYDOCUMENT::ShapeOriginals m_originals;
};
