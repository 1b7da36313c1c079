// The logos, bands and background pictures that come again on the text slides of a document. They leave each slide
// that gets a new design, and the backgrounds come back afterwards. The slides are those of a working copy; what is
// collected are the shapes of the document itself, which stays open and unchanged meanwhile.
#pragma once

#include "host/base/result.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/document/shapes/drawing_shapes.h"

class KRepeatedShapeGroups
{
public:
    // Positions from 0; those without a recognition don't count. A shape repeats when it stands twice, from five slides
    // on three times. True when any does.
    bool collect(_Presentation& presentation, const SlideRecognitions& recognitions, const QVector<int>& textSlides);

    // These stand inside the caller's step. The position is that of the slide in the document.
    HRESULT stripSlide(_Slide& slide, const SlideRecContext* recognition, int position, bool withLayout);
    HRESULT restoreBackgrounds(_Slide& slide, int position) const; // behind everything, in their old order

private:
    struct RepeatedShapeEntry {
        drawing::AbstractShape* shape;
        const _Slide* slide;
        bool isOfLayout;
        QMap<int, int> positions; // where it stood in the stack, by the slides that lost it
    };
    using Groups = std::vector<RepeatedShapeEntry>;

    static void keepRepeatedGroups(Groups& groups, int threshold);
    static HRESULT strip(Groups& groups, const BEAUTIFYDOCUMENT::DrawingShapes& shapes, int position);

    Groups m_decorations;
    Groups m_backgrounds;
};
