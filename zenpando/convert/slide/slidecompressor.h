// The small copy of a slide that goes to the services, and the way back: its shapes are marked by the ids that the
// content tree calls them, and what they had is remembered under these until the next copy is marked.
#pragma once

#include "zenpando/convert/slide/iconvertctrl.h"
#include "zenpando/document/slides/shape_originals.h"

class Shape;
class SlideBase;

namespace slide_convert
{

class SlideCompressor : public IDecompress
{
public:
    // A shape keeps its id for good. Groups have none, their members have.
    void collectShapeIds(_Slide& slide);
    const ShapeGuids& shapeGuidMap() const { return m_shapeGuids; }

    // A hidden presentation with nothing but the slide and what it uses of its design. Null on failure.
    std::unique_ptr<_Presentation> compress(_Slide& slide, bool keepsStandardLayouts) const;
    void markShapes(_Slide& slide, _Presentation& copy); // and makes them small

    bool decompress(_Slide& target) override;

private:
    using GuidOf = std::function<QString(const Shape&)>;
    void markPage(SlideBase& source, SlideBase& copy, const GuidOf& guidOf);

    ShapeGuids m_shapeGuids;
    QHash<const Shape*, QString> m_designGuids; // shapes of masters and layouts: their numbers repeat the slide's
    BEAUTIFYDOCUMENT::ShapeOriginals m_originals;
    bool m_hasCopied = false;
};

} // namespace slide_convert
