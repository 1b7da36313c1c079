// The colours in which an animation lights up the parts of a diagram's items, and lets them go again. What is lit can
// still be read: the colour is as light or dark as the words and their grounds ask for.
#pragma once

#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/effects/stripe/stripeenumlayout.h"

#include "host/drawing/color.h"

class AnimationEffect;

// Six hexadecimal digits, with or without "#". Nothing for any other text: it may come from a page or a file.
std::optional<drawing::Color> stripeColor(const QString& text);

class StripeHighlight
{
public:
    // Which parts are lit: of an unknown animation none, and its effects keep their own colours.
    enum Variant : int { AsTemplate = 0, GroundsAndNumbers = 1, Outlines = 2, NumbersAndWords = 3 };
    static Variant stripeAnimationVariant(const QString& animationId);

    // Without a usable colour the first accent of the theme.
    StripeHighlight(_Slide& slide, const QString& diagramKey, Variant variant, const QString& color);

    bool lights(Shape& shape) const;
    // Inside the caller's step, on a copy of the template's effect.
    HRESULT lightUp(AnimationEffect& effect, Shape& shape) const;
    HRESULT letGo(AnimationEffect& effect, Shape& shape) const;

private:
    int partsOf(Shape& shape) const; // of ColourPart
    drawing::Color colorFor(Shape& shape, int part) const;
    QColor seen(const drawing::Color& color) const;
    QColor groundOf(Shape& text) const;
    QColor fillOf(Shape& shape, const drawing::Color& color) const;
    std::vector<QColor> wordsOn(Shape& ground) const;
    bool standsOnFill(Shape& text) const;

    _Slide& m_slide;
    Variant m_variant;
    drawing::Color m_color{drawing::Color::Accent1};
    QColor m_page;
    SlideGrounds m_grounds;
    std::vector<TextBackgroundPair> m_texts; // of all items
};
