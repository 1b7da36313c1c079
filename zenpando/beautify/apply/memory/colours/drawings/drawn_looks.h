// How drawn things look, which keep their own colours: lighter or darker where they would not be seen on the page.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <map>
#include <optional>
#include <set>
#include <utility>

class Shape;
class SlideGrounds;
class _Slide;

namespace drawing
{
class AbstractShape;
} // namespace drawing

namespace colored
{

bool hasLightWords(const BEAUTIFYDOCUMENT::TextRuns& words, const drawing::SchemeColorInterpreter& theme);
bool liesOn(const Thing& thing, const Thing& area);
bool holds(const Thing& area, const Thing& part); // wholly, also a line, which has no width
bool keepsHue(QRgb shade, QRgb own);              // a red that is neither as good as black nor as white
bool isBlack(QRgb color);                         // or as good as
QRectF frameOf(const Things& heap);
// That of the last one on which it lies as a whole; none on the page.
std::optional<QRgb> cardBelow(const Shape& shape, const BEAUTIFYDOCUMENT::DrawingShapes& leaves,
                              const drawing::SchemeColorInterpreter& theme);
bool areAsLarge(const Things& heap, const Things& other);

} // namespace colored

class DrawnLooks
{
public:
    DrawnLooks() = default;
    // Before a change. `bands` are told apart by those beside them, and `page` is without what stands on it.
    DrawnLooks(const colored::Things& drawn, const colored::Things& bands, const SlideGrounds& page);
    // Pale ones that lie behind the others, and black ones: on a dark page they have one of its dark shades.
    void darkenWithPage(std::set<int> parts) { m_ofPage = std::move(parts); }
    bool has(int shapeId) const { return m_parts.contains(shapeId); }
    HRESULT keep(_Slide& slide) const;

private:
    struct Look {
        std::optional<colored::Paint> fill;
        std::optional<colored::Paint> line;
        BEAUTIFYDOCUMENT::TextRuns words; // in colours that were picked for them
        float contrast = 0;               // to the page, 0 for bands
        QRgb page = 0;                    // behind it
        bool bearsWords = false;
        ptrdiff_t bornThings = 0;
        float onCard = 0; // contrast to the smallest part on which it lay, 0 for none
        double area = 0;  // with all that goes on from it in its colour
    };
    struct Part {
        Shape* shape;
        const Look* look;
        std::vector<QRgb> others; // in other colours, on which its edge lies
        std::optional<QRgb> card; // on which it lies
        bool isOnPageAlone = false;
    };
    struct Change {
        QRgb former;
        QRgb present;
        QRectF frame;
    };
    using Changes = std::vector<Change>;
    std::set<int> darkenedOnes(const BEAUTIFYDOCUMENT::DrawingShapes& leaves, _Slide& slide) const;
    void bringBack(const BEAUTIFYDOCUMENT::DrawingShapes& leaves, const std::set<int>& ofPage) const;
    static bool bordersOnPage(Part& part, const SlideGrounds& page, const SlideGrounds& below,
                              const BEAUTIFYDOCUMENT::DrawingShapes& leaves,
                              const std::map<QRgb, drawing::Fill>& shades, const Changes& changes);
    float neededContrast(const Part& part, bool isOnDark) const;
    HRESULT keepInSight(const Part& part, const SlideGrounds& page, const drawing::SchemeColorInterpreter& theme) const;
    bool isOfFills(QRgb color) const;
    bool hasSunk(const Part& part) const;
    HRESULT share(const std::map<QRgb, drawing::Fill>& shades, const std::vector<Part>& parts) const;

    std::map<int, Look> m_parts; // by the ids of their shapes
    std::set<int> m_ofPage;
};
