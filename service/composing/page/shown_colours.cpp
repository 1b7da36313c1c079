/*
 * Gathers the strong colours of a slide's fills, outlines and words, and tells whether a later set
 * has lost one of their hues. Fills, headlines and table cells go through Shares, which adds up
 * areas by colour and sorts them. Outlines and coloured runs are listed in the order of the
 * shapes, and may repeat. The two checks for lost hues work on such lists, so a colour that has
 * turned pale is missing from the later one.
 */
#include "service/composing/page/shown_colours.h"

#include "service/composing/tables/tables.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

using Kind = SlideShape::Kind;

namespace
{

class Shares
{
public:
    void add(const QColor& colour, double area)
    {
        // The area counts in full however transparent the colour is, as rgb() leaves out the
        // alpha.
        if (colour.isValid() && colour.alpha() > 0 && isStrong(colour))
            m_areas[colour.rgb()] += area;
    }

    QVector<QColor> largestFirst() const
    {
        QVector<QColor> colours;
        for (auto area = m_areas.begin(); area != m_areas.end(); ++area)
            colours += QColor(area.key());
        std::sort(colours.begin(), colours.end(), [&](const QColor& one, const QColor& other) {
            // QHash has no fixed order, so colours with equal areas are sorted by their value to
            // keep the result the same from run to run.
            return std::pair(m_areas[one.rgb()], one.rgb()) > std::pair(m_areas[other.rgb()], other.rgb());
        });
        return colours;
    }

private:
    QHash<QRgb, double> m_areas;
};

} // namespace

bool isStrong(const QColor& colour)
{
    // Both limits must be exceeded: #C62828 has a saturation of 158 / 198 = 0.8 and a value of
    // 0.78 and is strong, while grey has no saturation.
    return colour.hsvSaturationF() > 0.4 && colour.valueF() > 0.3;
}

bool isColoured(const QColor& ground)
{
    // Less is asked than by isStrong(): #F0D8A8, with a saturation of 0.3, is coloured but not
    // strong.
    return ground.hsvSaturationF() >= 0.2 && ground.valueF() >= 0.2;
}

QVector<QColor> coloursOfForms(const SlideContent& content, const Theme& theme)
{
    QVector<QColor> colours = coloursOfFills(content, theme);
    for (const SlideShape& shape : content.shapes)
        if (const QColor outline = theme.fillIn(shape.node.child("p:spPr").child("a:ln"));
            shape.kind == Kind::Text && !shape.isHidden && outline.isValid() && isStrong(outline))
            colours += outline;
    return colours;
}

bool losesHue(const QVector<QColor>& before, const QVector<QColor>& after)
{
    constexpr int near = 25; // degrees
    return std::any_of(before.begin(), before.end(), [&](const QColor& one) {
        // With nothing before, nothing can be lost; with nothing after, each hue from before is.
        return std::none_of(after.begin(), after.end(), [&](auto& other) { return hueDistance(one, other) < near; });
    });
}

QVector<QColor> coloursInTexts(const SlideContent& content, const Theme& theme)
{
    QVector<QColor> colours;
    for (const SlideShape& shape : content.shapes) {
        if (shape.isHidden || !shape.hasText() || shape.placeholder == "title")
            continue;
        // Only a colour set on the run itself is read here.
        for (const pugi::xml_node& run : descendants(textBodyOf(shape.node), "a:r"))
            if (const QColor ink = theme.fillIn(run.child("a:rPr")); ink.isValid() && isStrong(ink))
                colours += ink;
    }
    return colours;
}

bool losesHueOfWords(const QVector<QColor>& before, const QVector<QColor>& after)
{
    constexpr int apart = 60; // degrees
    return std::any_of(before.begin(), before.end(),
                       [&](const QColor& one) { return hueDistance(one, before.first()) > apart; }) &&
           losesHue(before, after);
}

QVector<QColor> coloursOfFills(const SlideContent& content, const Theme& theme)
{
    Shares shares;
    for (const SlideShape& shape : content.shapes)
        if (shape.kind == Kind::Text && !shape.isHidden)
            shares.add(theme.fillOf(shape.node), areaOf(shape.box));
    return shares.largestFirst();
}

// Single words, lines and outlines have colours of their own because they mean something.
QVector<QColor> coloursOfWords(const SlideContent& content, const Theme& theme)
{
    Shares shares;
    for (const SlideShape& shape : content.shapes) {
        // The headline counts with the area of the whole page, which puts it before the cells of
        // any table that is smaller than that.
        if (shape.placeholder == "title" && shape.hasText() && !shape.isHidden)
            shares.add(shape.lines.first().ink, areaOf({{}, content.size}));
        if (shape.kind != Kind::Table)
            continue;
        const std::vector<pugi::xml_node> cells = descendants(tableOf(shape.node), "a:tc");
        // Each cell gets an equal share of the table, whatever its real size: 12 cells of a table
        // of 24000 count 2000 each.
        for (const pugi::xml_node cell : cells)
            shares.add(theme.fillIn(cell.child("a:tcPr")), areaOf(shape.box) / cells.size());
    }
    return shares.largestFirst();
}
