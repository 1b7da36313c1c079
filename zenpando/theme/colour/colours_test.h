// Two schemes, and slides coloured by hand.
#pragma once

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/theme/colour/changethemecolor.h"
#include "zenpando/theme/colour/engine/colordata.h"
#include "zenpando/theme/colour/master_colors.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/testing/deck.h"

// Twelve entries, as many as ThemeIndex has from Dark1 to FollowedLink.
inline const QVector<QColor> sea{"#10202c", "#ffffff", "#1c3d52", "#e6f0f4", "#0b6e99", "#f2a541",
                                 "#3fa66b", "#8a4fb0", "#f4d35e", "#c8443c", "#2255cc", "#7755aa"};
// Unlike in the other scheme, the seventh entry is nearly black and the eighth very pale, which
// puts brightness and contrast to work.
inline const QVector<QColor> wine{"#1d1114", "#fffdfa", "#47202a", "#f5e9e2", "#8c1c3a", "#dd8866",
                                  "#20242f", "#fbeec1", "#5b7f4a", "#4a6f9c", "#aa3355", "#886677"};

inline drawing::Color rgb(QRgb value, double transparency = 0)
{
    drawing::Color color = drawing::Color::fromRgb(value);
    color.setTransparency(transparency);
    return color;
}

// Takes the colour by value, so the caller's own keeps its brightness.
inline drawing::Color tinted(drawing::Color color, double brightness)
{
    color.setBrightness(brightness);
    return color;
}

inline Font fontOf(const Shape& shape, int start = 0, int length = -1)
{
    return shape.textFrame().textRange().characters(start, length).font();
}

inline Shape& addCard(Deck& deck, const QRectF& frame, const drawing::Color& color, const QString& text = {})
{
    Shape& card = deck.shape().at(frame.x(), frame.y(), frame.width(), frame.height()).fill(color).lastShape();
    // Without an outline, the fill is the only colour of the card apart from its text.
    card.lineFormat().setVisible(false);
    // Only a card with text gets a text colour. It is plain black picked by hand, so it has no
    // theme index yet.
    if (!text.isEmpty())
        fontOf(deck.text(text).lastShape()).setColor(rgb(0));
    return card;
}

inline Shape& addBlackText(Deck& deck, const QRectF& frame, const QString& text)
{
    Shape& box = deck.textBox(text).at(frame.x(), frame.y(), frame.width(), frame.height()).lastShape();
    fontOf(box).setColor(rgb(0));
    return box;
}

inline int indexOf(const drawing::Fill& fill)
{
    // A gradient is judged by the first stop in stored order, any other fill by its single colour.
    // A colour picked by hand gives NoThemeColor.
    return theme_color::themeIndexOf(fill.stops().isEmpty() ? fill.color() : fill.stops().first().color);
}

inline QRgb shownOn(SlideBase& page, const drawing::Color& color)
{
    // Resolved with the scheme of the page itself, so the same theme colour can give different
    // values on two pages.
    return color.toRgb(page.themeAgent().interpreter());
}

// Against what is painted below the middle of the shape.
inline float contrastOf(const Shape& shape, int start = 0, int length = 1)
{
    SlideBase& page = shape.page();
    // Painted at one pixel per point, so the middle of the frame can be used directly as a pixel
    // position. Text is left out, or the pixel might belong to a letter instead of the ground.
    const QImage ground = drawing::paintSlide(page, page.size().toSize(), {.paintsText = false});
    return drawing::contrast(shownOn(page, fontOf(shape, start, length).color()),
                             ground.pixel(shape.frame().center().toPoint()));
}

inline HRESULT recolour(_Slide& slide, const QVector<QColor>& colors, int mode,
                        const UpdateThemeColorParams& params = {})
{
    // Both steps run inside one changeLook. The master gets its colours first, and the slide is
    // recoloured only if that succeeded; otherwise the code of the failure is returned.
    return changeLook({&slide}, SlideMemory::Colors, [&] {
        const HRESULT code = applyThemeColorsToMaster(slide.master(), colors, mode);
        return failed(code) ? code : theme_color::ChangeThemeColor().updateThemeColor(&slide, true, &params);
    });
}
