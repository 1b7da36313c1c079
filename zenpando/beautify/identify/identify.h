// Finds the diagram on one slide: by rules among plain shapes, or by the tags that its shapes have.
//
//     Diagrams found;
//     Identify identification(slide, &found);
//     identification.identify();
//
// What it finds points into its records: whoever keeps a diagram longer detaches it. Loading is for the UI thread;
// after that the pass may run on any one.
#pragma once

#include "zenpando/beautify/identify/model/diagram.h"
#include "zenpando/document/units/shape_id_map.h"

class _Slide;

namespace identify::diagram
{

struct LoadOptions {
    bool contentShapesOnly = true;     // no shapes that show nothing
    bool skipSpecialShapes = true;     // no dates, footers, slide numbers and giant words
    bool dropShapesUnderGroups = true; // no texts that a group covers
};

class Identify
{
public:
    explicit Identify(_Slide* slide = nullptr, Diagrams* result = nullptr, LoadOptions options = {});
    virtual ~Identify() = default;

    virtual void identify(); // loads the slide and runs the pass into the result

    void loadShapes();
    void loadSlideShapes(_Slide& slide);
    void releaseSlide() { m_slide = nullptr; }
    // What else stands on the slide, into a list of the caller.
    void loadLayoutShapes(_Slide& slide, OriginalShapes& list) const;
    static void loadGridShapes(_Slide& slide, OriginalShapes& list); // charts and tables, as if they were texts

    // The pass. Appends one diagram at most. The same records give the same answer, after a bounded number of tries.
    void identifyDiagrams(Diagrams& out);
    // Appends the complete diagrams that the tags of these shapes tell of.
    void identifySubset(Diagrams& out, const BEAUTIFYDOCUMENT::ShapeIdMap& shapeMap);

    OriginalShapes shapes;
    Diagrams rejected; // of all passes, each with its reason

protected:
    _Slide* m_slide;
    Diagrams* m_result;

private:
    void dropShapesUnderGroups(_Slide& slide);

    LoadOptions m_options;
};

// In one of its items something stands twice: the user has copied shapes together with their tags, which no longer tell
// the truth.
bool hasUnitTwice(const Diagram& diagram);

} // namespace identify::diagram
