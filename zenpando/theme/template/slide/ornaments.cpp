#include "zenpando/theme/template/slide/ornaments.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

const QString hiddenTag = QStringLiteral("hiddenOrnaments"); // on slides; the next design may show its own again

struct Ornament {
    Shape* shape;
    QRectF frame;
};

// Only where something is painted.
class Sheet
{
public:
    explicit Sheet(const QSizeF& page)
        : m_image((page * scale).toSize().expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied)
    {
        m_image.fill(Qt::transparent);
    }

    void add(const Shape& shape, SlideBase& page)
    {
        constexpr double twipsPerPoint = 20;
        const ovpt::PixelAllowance allowance(m_image.size());
        QPainter painter(&m_image);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.scale(scale / twipsPerPoint, scale / twipsPerPoint);
        drawing::paintShape(painter, drawing::DefaultRenderModel(shape.drawing()),
                            {.page = &page, .paintsText = false});
    }

    // Pixels of this sheet, and how many of them the other one covers.
    std::pair<int, int> coveredBy(const Sheet& other) const
    {
        std::pair<int, int> count;
        for (int y = 0; y < m_image.height(); ++y)
            for (int x = 0; x < m_image.width(); ++x)
                if (isPainted(x, y)) {
                    ++count.first;
                    count.second += other.isPainted(x, y);
                }
        return count;
    }

private:
    static constexpr double scale = 0.5;

    bool isPainted(int x, int y) const
    {
        constexpr int faint = 60; // of 255
        return qAlpha(reinterpret_cast<const QRgb*>(m_image.constScanLine(y))[x]) > faint;
    }

    QImage m_image;
};

bool isGround(const QRectF& frame, const QSizeF& page)
{
    constexpr double largest = 0.25; // of the page
    const QRectF seen = frame & QRectF({}, page);
    return seen.width() * seen.height() > largest * page.width() * page.height();
}

// None where they can't go: with them a panel, a logo or words would.
std::vector<Ornament> ornamentsBehind(_Slide& slide)
{
    std::vector<Ornament> ornaments;
    for (SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (Shape* shape : page->shapes().range()) {
            if (shape->isPlaceholder() || !isShown(*shape))
                continue;
            const QRectF frame = seenFrame(*shape);
            if (isGround(frame, slide.size()) || isLogo(*shape) || shape->drawing().hasText())
                return {};
            ornaments.push_back({shape, frame});
        }
    }
    return ornaments;
}

const Shape& outermostOf(const Shape& shape)
{
    const Shape* outermost = &shape;
    while (const Shape* group = outermost->parentGroup())
        outermost = group;
    return *outermost;
}

// Dots of one row count together: some may be hidden and others not.
bool isOneCut(_Slide& slide, const std::vector<Ornament>& ornaments, const std::vector<Shape*>& art)
{
    constexpr double least = 0.03; // of an ornament
    constexpr double reach = 1;    // points; lines have no width
    Sheet content(slide.size());
    bool hasContent = false;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        const QRectF frame = seenFrame(shape).adjusted(-reach, -reach, reach, reach);
        const auto touches = [&](const Ornament& one) { return one.frame.intersects(frame); };
        const auto bears = [&](const Ornament& one) { return one.frame.contains(frame); };
        if (!isShown(shape) || std::ranges::find(art, &outermostOf(shape)) != art.end() ||
            std::ranges::none_of(ornaments, touches) || std::ranges::any_of(ornaments, bears))
            continue;
        if (isLogo(shape))
            return true; // they would be seen between its letters
        content.add(shape, slide);
        hasContent = true;
    }
    if (!hasContent)
        return false;
    std::map<std::pair<int, int>, std::pair<int, int>> counts; // by size
    for (const Ornament& one : ornaments) {
        Sheet alone(slide.size());
        alone.add(*one.shape, slide);
        const auto [all, covered] = alone.coveredBy(content);
        std::pair<int, int>& count = counts[{qRound(one.frame.width()), qRound(one.frame.height())}];
        count.first += all;
        count.second += covered;
    }
    return std::ranges::any_of(counts, [](const auto& entry) {
        const auto [all, covered] = entry.second;
        return covered > least * all && covered < (1 - least) * all;
    });
}

} // namespace

HRESULT showHiddenOrnaments(_Slide& slide)
{
    if (!slide.tags().contains(hiddenTag))
        return S_FALSE;
    const HRESULT code = slide.tags().remove(hiddenTag);
    return failed(code) ? code : slide.setDisplayMasterShapes(true);
}

HRESULT hideCutOrnaments(_Slide& slide, const ShapeRange& art)
{
    if (const HRESULT code = showHiddenOrnaments(slide); failed(code))
        return code;
    const std::vector<Ornament> behind = ornamentsBehind(slide);
    std::vector<Ornament> all = behind;
    for (Shape* shape : art)
        if (const QRectF frame = seenFrame(*shape); !isGround(frame, slide.size()) && !shape->drawing().hasText())
            all.push_back({shape, frame});
    if (all.empty() || !isOneCut(slide, all, art.shapes()))
        return S_FALSE;
    for (size_t i = behind.size(); i < all.size(); ++i)
        if (const HRESULT code = all[i].shape->remove(); failed(code))
            return code;
    if (behind.empty())
        return S_OK;
    slide.tags().add(hiddenTag, QStringLiteral("1"));
    return slide.setDisplayMasterShapes(false);
}

} // namespace theme_template
