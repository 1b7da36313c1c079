#include "service/composing/page/margins.h"

#include "service/composing/page/sheet.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

Margins::Margins(const SlideFile& slide, const QImage& bare, const QSizeF& page)
    : m_width(page.width())
    , m_bar(barAtLeft(bare, page))
{
    constexpr double thin = 4, usualInset = 7.2; // points
    constexpr double widest = 0.3;               // of the page; shorter lines are ornaments
    if (m_bar <= 0)
        return;
    for (const QString& part : {slide.layout(), slide.master()})
        for (const pugi::xml_node shape : shapesIn(slide.root(part).child("p:cSld").child("p:spTree"))) {
            const Inheritance inherited(slide, shape);
            const QRectF box = inherited.box();
            if (!placeholderKind(shape).isEmpty() && part == slide.layout()) {
                const pugi::xml_attribute inset = inherited.ofFrame("rIns");
                m_ends += box.right() - (inset ? inset.as_double() / emuPerPoint : usualInset);
            } else if (box.height() < thin && box.width() > widest * m_width) {
                m_ends += box.right();
            }
        }
}

double Margins::endFrom(double left) const
{
    constexpr double nearly = 0.01; // of the page
    const double farthest = m_width - left + (m_bar < left ? m_bar : 0) + nearly * m_width;
    double end = m_width - left;
    for (const double own : m_ends)
        if (own < farthest)
            end = std::max(end, own);
    return end;
}
