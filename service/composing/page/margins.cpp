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
    for (const QString& part : {slide.layout(), slide.master()})
        for (const pugi::xml_node shape : shapesIn(slide.root(part).child("p:cSld").child("p:spTree"))) {
            const Inheritance inherited(slide, shape);
            const QRectF box = inherited.box();
            if (!placeholderKind(shape).isEmpty() && part == slide.layout()) {
                const auto inset = [&](const char* side) {
                    const pugi::xml_attribute own = inherited.ofFrame(side);
                    return own ? own.as_double() / emuPerPoint : usualInset;
                };
                m_frames += {box.left() + inset("lIns"), box.right() - inset("rIns")};
            } else if (box.height() < thin && box.width() > widest * m_width) {
                m_frames += {box.left(), box.right()};
            }
        }
}

double Margins::endFrom(double left) const
{
    constexpr double nearly = 0.01;       // of the page
    constexpr double widestMargin = 0.15; // of it, too
    const double farthest = m_width - left + (m_bar < left ? m_bar : 0) + nearly * m_width;
    double end = m_width - left;
    for (const auto& [from, to] : m_frames)
        if ((m_bar > 0 && to < farthest) ||
            (left > widestMargin * m_width && std::abs(from - left) < nearly * m_width && to < m_width))
            end = std::max(end, to);
    return end;
}
