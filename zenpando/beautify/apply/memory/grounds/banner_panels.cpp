/*
 * Takes panels that lie between a layout's picture and the slide's words along into another look.
 * The constructor reads the old look, so it has to run before the change: it keeps the fill,
 * resolved colour, form and frame of each panel that bears words, and where these words stood.
 * bringTo then rebuilds the panels as shapes of the slide, shifted as far as the picture, and
 * moves the words back onto them.
 */
#include "zenpando/beautify/apply/memory/grounds/banner_panels.h"

#include "zenpando/beautify/apply/memory/grounds/side_panels.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/outline.h"

#include <algorithm>
#include <ranges>

using namespace BEAUTIFYDOCUMENT;

// From the lowest: a layout may lay its own onto a picture of the master.
static DrawingShapes shapesAbove(const Shape& picture, _Slide& slide)
{
    DrawingShapes art = collectSlideShapes(picture.page().shapes(), Collect::Leaves);
    // The picture itself stays as the first entry, which is why the constructor skips it.
    art.erase(art.begin(), std::ranges::find(art, &picture.drawing()));
    for (SlideBase* page = slide.parentPage(); page && page != &picture.page(); page = page->parentPage()) {
        const DrawingShapes nearer = collectSlideShapes(page->shapes(), Collect::Leaves);
        art.insert(art.end(), nearer.begin(), nearer.end());
    }
    return art;
}

BannerPanels::BannerPanels(const Shape& picture, _Slide& slide)
{
    constexpr double mostly = 0.9;
    const QRectF banner = picture.frame();
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const DrawingShapes texts = collectSlideShapes(slide.shapes(), Collect::Leaves);
    for (const drawing::AbstractShape* above : shapesAbove(picture, slide)) {
        const Shape& shape = above->api();
        const QRectF frame = shape.frame();
        // Only what bringTo can rebuild from a colour, a form and an upright frame is taken, hence
        // solid fills without rotation.
        if (&shape == &picture || !isShown(shape) || above->isPlaceholder() || above->hasText() ||
            shape.fill().kind() != drawing::FillType::Solid || shape.rotation() != 0 ||
            !rectFillExceeds(frame, banner, mostly))
            continue;
        bool bearsWords = false;
        for (const drawing::AbstractShape* text : texts)
            if (const QRectF words = text->hasText() && isShown(text->api()) ? shapeWordBounds(text->api()) : QRectF();
                !words.isEmpty() && rectFillExceeds(words, frame, mostly)) {
                m_words.insert(text->id(), words);
                bearsWords = true;
            }
        // The colour is resolved in the theme of now, as a scheme colour may mean another one
        // after the change.
        if (bearsWords)
            m_panels.push_back({shape.fill(), shape.fill().color().toRgb(theme), above->geometry(), frame});
    }
}

HRESULT BannerPanels::bringTo(_Slide& slide, const QPointF& way, const QString& mark) const
{
    drawing::Outline none;
    none.setFill(drawing::Fill(drawing::FillType::None));
    // Each copy is sent to the very back, so the highest goes first and the lowest last, which
    // restores their order. A picture that belongs beneath them must be sent to the back after
    // this.
    for (const Panel& panel : m_panels | std::views::reverse) {
        const QRectF frame = panel.frame.translated(way);
        Shape* copy = slide.shapes().addShape(QStringLiteral("rect"), float(frame.left()), float(frame.top()),
                                              float(frame.width()), float(frame.height()));
        if (!copy)
            return E_FAIL;
        if (panel.form)
            copy->drawing().setGeometry(*panel.form);
        // Without a counterpart in the new look the panel keeps its former RGB colour. The
        // transparency comes from the old fill in either case.
        drawing::Fill fill =
            drawing::Fill::solid(panelColorInLook(panel.color, slide).value_or(drawing::Color::fromRgb(panel.color)));
        fill.setTransparency(panel.fill.transparency());
        copy->setFill(fill);
        copy->setLine(none);
        copy->zOrder(Shape::ToBack);
        if (const HRESULT code = copy->tags().add(theme_color::keptLogoTag, mark); failed(code))
            return code;
    }
    // The new layout may have other places for them.
    for (auto former = m_words.begin(); former != m_words.end(); ++former)
        if (Shape* text = slide.shapes().findById(former.key()); text && text->drawing().hasText()) {
            // Words are aligned by their left side and vertical middle, not by their frame. If
            // their middle was at 50, the picture moved down by 10 and they are at 70 now, the
            // frame goes up by 10.
            const QRectF now = shapeWordBounds(*text), wanted = former->translated(way);
            text->setFrame(
                text->frame().translated(wanted.left() - now.left(), wanted.center().y() - now.center().y()));
        }
    return S_OK;
}
