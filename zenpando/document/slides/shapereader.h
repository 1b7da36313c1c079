// What is seen of the shapes of a slide, from the back to the front: each stands before those that have been passed.
#pragma once

#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/text/textbody.h"

namespace BEAUTIFYDOCUMENT::visible
{

using Look = ShapeContrasts::Look;

class ShapeReader
{
public:
    explicit ShapeReader(SlideBase& slide);

    const drawing::SchemeColorInterpreter& theme() const { return m_theme; }
    const drawing::Fill& page() const { return m_page; }
    bool isCovered() const { return m_isCovered; } // by a shape as large as the page, which is its ground then
    Ground groundOf(const Shape& shape) const;
    Ground groundAt(const QRectF& place) const; // points

    void passOn(Shape& shape);

    bool isOnCard(const Shape& shape) const;

    Look lookOf(const Shape& shape, const Ground& ground) const;

    struct Card {
        QRectF area;
        std::optional<QRgb> color;
    };
    bool areNearly(QRgb color, const TextRuns& runs) const; // white or black

    // The colour below a text's middle, with the contrast that the letters need: none unless they are nearly white, or
    // nearly black.
    std::optional<std::pair<QRgb, ShapeContrasts::Words>> cardOfWords(Shape& text) const;

    // The same for the dark lines and letters of a drawing on nothing of its own.
    std::optional<std::pair<QRgb, ShapeContrasts::Words>> cardOfDrawing(const Shape& shape) const;

    // Below each part of it: one from a picture to its name lies on the page in between.
    Ground groundAlong(const Shape& line) const;

    double hiddenPartOf(const drawing::Fill& line, const Ground& ground) const;

    // Where a part of it lies on the page. That of a small one may be a narrow strip.
    float contrastToPage(const Shape& shape, const drawing::Fill& fill, const Ground& ground) const;

    bool isInPicture(const Shape& shape) const;

    // An arrow may begin beside the picture; other lines there belong to the slide, as do frames.
    std::optional<QRgb> pointerColor(const Shape& shape) const;

    // Where that begins. Nothing if it lies on pictures as a whole.
    Ground groundBesidePictures(const Shape& pointer) const;

    decltype(Look::ground) groundOfSlide(const Shape& shape) const;

    bool isDark(const drawing::Color& color) const;

    struct Mark {
        text::TextSpan paragraph;
        QRgb color;
        float contrast;
        bool isLikeWords; // in their colour, though it has its own
    };
    // Those with a colour of their own.
    std::vector<Mark> marksOf(const Shape& shape, const Ground& ground) const;

    // What lies behind its words. Empty where its fill has more than one colour.
    Ground withFill(const Shape& shape, Ground ground) const;

    // One line of a list may stand on a bar.
    Ground groundOfMark(const Shape& shape, const text::TextSpan& paragraph, const Ground& ofShape) const;

    bool areMarksLikeWords(const Shape& shape, const Ground& ground) const;

    float clearestMark(const Shape& shape, const Ground& ground) const;

    bool isLighterThan(const Ground& ground, const drawing::Color& color) const;

    // That by which a gradient is seen.
    const drawing::Color& clearestOf(const std::vector<drawing::Color>& colors, const Ground& ground) const;

    // Of a pale card on a pale ground.
    double tintOf(const drawing::Fill& fill, const Ground& ground) const;

    // On a plain ground it is a pale card, as long as it can be seen.
    bool isVeil(const drawing::Fill& fill, const Ground& ground) const;

    // Against the picture that its page has for a ground, or that the pages of the design have whose texts all have it.
    bool isVeilOfDesign(const Shape& shape, const Ground& ground) const;

    std::optional<QRgb> plainColorOf(const drawing::Fill& fill) const;

private:
    QRgb opaque(const drawing::Color& color) const { return color.toRgb(m_theme) | 0xFF000000; }

    drawing::SchemeColorInterpreter m_theme;
    SlideGrounds m_grounds;
    drawing::Fill m_page;
    bool m_isCovered = false;
    std::vector<Card> m_cards; // that have been passed
    std::vector<QRectF> m_pictures;
    std::vector<std::pair<QRectF, Ground>> m_gradients; // with what lies behind them
};

} // namespace BEAUTIFYDOCUMENT::visible
