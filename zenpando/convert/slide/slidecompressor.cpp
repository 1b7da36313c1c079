#include "zenpando/convert/slide/slidecompressor.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slides.h"
#include "host/document/tags.h"
#include "host/runtime/language.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/shapes/like_shapes.h"

#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

namespace slide_convert
{

namespace
{

class LeafShapes : public EnumLeafShapeOp
{
public:
    explicit LeafShapes(SlideBase& page) { visitPageLeafShapes(page, *this); }
    bool visitShape(Shape& shape) override
    {
        byId.insert(shape.id(), &shape);
        return true;
    }

    QMap<int, Shape*> byId;
};

bool isStandardLayout(const CustomLayout& layout)
{
    static constexpr const char* standard[] = {"Title Only", "Blank", "Title and Content", "Content Only"};
    return std::any_of(std::begin(standard), std::end(standard), [name = layout.name()](const char* text) {
        return name == ovrt::kCachedTr("pando_pandocore", text);
    });
}

} // namespace

void SlideCompressor::collectShapeIds(_Slide& slide)
{
    const LeafShapes shapes(slide);
    for (auto one = shapes.byId.begin(); one != shapes.byId.end(); ++one)
        if (!m_shapeGuids.contains(one.key()))
            m_shapeGuids.insert(one.key(), QUuid::createUuid().toString());
}

std::unique_ptr<_Presentation> SlideCompressor::compress(_Slide& slide, bool keepsStandardLayouts) const
{
    return createPresentationOfSlides(SlideRange({&slide}), keepsStandardLayouts ? isStandardLayout : KeepsLayout());
}

void SlideCompressor::markShapes(_Slide& slide, _Presentation& copy)
{
    collectShapeIds(slide);
    m_originals = {};
    m_hasCopied = true;

    _Slide& copied = *copy.slides().item(1);
    markPage(slide, copied, [this](const Shape& shape) { return m_shapeGuids.value(shape.id()); });
    const GuidOf designGuid = [this](const Shape& shape) {
        QString& guid = m_designGuids[&shape];
        if (guid.isEmpty())
            guid = QUuid::createUuid().toString();
        return guid;
    };
    markPage(*slide.master(), *copied.master(), designGuid);
    for (CustomLayout* layout : copied.master()->layouts()) {
        CustomLayout* source =
            layout == copied.layout() ? slide.layout() : slide.master()->layoutByName(layout->name());
        if (source)
            markPage(*source, *layout, designGuid);
    }
    makeSmall(copy, {.onlyDensePictures = false, .smallFilesToo = true}, m_originals);
}

void SlideCompressor::markPage(SlideBase& source, SlideBase& copy, const GuidOf& guidOf)
{
    const LeafShapes originals(source);
    const LeafShapes copies(copy);
    LikeShapes likeShapes; // the copy has no slides around it
    for (auto one = copies.byId.begin(); one != copies.byId.end(); ++one) {
        Shape* original = originals.byId.value(one.key());
        if (!original)
            continue;
        const QString guid = guidOf(*original);
        rememberOriginals(*original, guid, m_originals);
        one.value()->tags().add(TagKey::shapeGuid, guid);
        markLikes(likeShapes.countFor(*original), *one.value());
    }
}

bool SlideCompressor::decompress(_Slide& target)
{
    if (!m_hasCopied)
        return false;
    RestoreBlipAtomOp restore(m_originals, TagKey::shapeGuid);
    visitSlideLeafShapes(target, restore);
    visitPresentationMasterLeafShapes(target.presentation(), restore);
    return true;
}

} // namespace slide_convert
