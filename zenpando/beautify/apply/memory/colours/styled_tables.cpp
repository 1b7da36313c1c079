/*
 * Keeps tables that a built-in style paints in one theme colour from turning loud, or into the hue
 * of their own marks, when the theme changes. The constructor remembers by shape which colour each
 * table shows, so it has to run before the change. Afterwards keep() compares this with the new
 * theme, gives the same style in another colour where it must, and writes a tag on the shape. From
 * that tag giveBack() restores the user's style, and the constructor learns which colour a table
 * had before it was moved.
 */
#include "zenpando/beautify/apply/memory/colours/styled_tables.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/colored_things.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/builtintablestyles.h"
#include "host/drawing/contrast.h"
#include "host/drawing/scheme.h"
#include "host/drawing/tablegraphic.h"

#include <QStringList>

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using Theme = drawing::SchemeColorInterpreter;

namespace
{

// The three parts are joined by spaces and split at them again, so their order matters to all who
// read the tag: front() is the style given, the second the user's, back() the colour.
const QString note = QStringLiteral("ownTableStyle"); // the one given, the user's, and the colour that this showed

struct Styled {
    Shape* shape;
    QByteArray style;
    Color color;
};

// Read in both directions: from a style's name to its colour when tables are collected, and back
// from a colour to the name when another style is chosen. Tables in styles of any other colour are
// left out.
const std::map<QByteArray, Color::SchemeColor> colorsOfStyles{
    {"dk1", Color::Dark1},       {"tx1", Color::Text1},       {"accent1", Color::Accent1}, {"accent2", Color::Accent2},
    {"accent3", Color::Accent3}, {"accent4", Color::Accent4}, {"accent5", Color::Accent5}, {"accent6", Color::Accent6}};

std::vector<Styled> styledTablesOn(_Slide& slide)
{
    std::vector<Styled> tables;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QByteArray style = leaf->getGraphicData() ? leaf->getGraphicData()->styleId().toUtf8() : QByteArray();
        const auto color = colorsOfStyles.find(objtable::builtInTableColor(style));
        if (color != colorsOfStyles.end())
            tables.push_back({&leaf->api(), style, Color(color->second)});
    }
    return tables;
}

bool areNear(QRgb mark, QRgb accent)
{
    return areOfOneHue(mark, accent, colored::otherHue, colored::leastTint);
}

// What stands out in a colour given by hand: red figures, and cells in a tint of any hue.
std::vector<QRgb> marksIn(Table& table, const Theme& theme)
{
    std::vector<QRgb> marks;
    for (const theme_color::CellFillAgent& cell : theme_color::CellFillAgent::cellsOf(table)) {
        const std::optional<colored::Paint> own =
            cell.hasOwnFill() ? colored::paintOf(cell.getForeFill(), theme, colored::leastTint) : std::nullopt;
        if (own && own->isPicked && colored::isPale(own->color))
            marks.push_back(own->color);
        for (const TextRun& run : cell.textRuns())
            if (const QRgb color = run.fill.color().toRgb(theme) | 0xFF000000;
                run.isOwn && run.isVisible && run.fill.kind() == drawing::FillType::Solid && isColored(color) &&
                colored::isReddish(color))
                marks.push_back(color);
    }
    return marks;
}

// That bear white words first.
std::vector<Color> accentsApart(QRgb former, const std::vector<QRgb>& marks, const Theme& theme)
{
    std::vector<Color> accents = accentsLike(former, theme);
    std::erase_if(accents, [&](const Color& accent) {
        return std::ranges::any_of(marks, [&](QRgb mark) { return areNear(mark, accent.toRgb(theme)); });
    });
    // Accents too pale for white words are not dropped but come last, and within both groups the
    // order of accentsLike() stays.
    std::ranges::stable_partition(accents, [&](const Color& accent) {
        return drawing::contrast(accent.toRgb(theme), 0xFFFFFFFF) >= drawing::visibleContrast;
    });
    return accents;
}

} // namespace

StyledTables::StyledTables(_Slide& slide)
    : m_isGrey(!isColored(colored::mainColorOf(slide)))
{
    const Theme theme = slide.themeAgent().interpreter();
    for (const Styled& table : styledTablesOn(slide)) {
        const QStringList noted = table.shape->tags().value(note).split(' ');
        // As long as the table still has the style it was given, the colour noted with it counts,
        // not the one seen now. After another choice the note is stale and the theme is asked.
        // Both ways give full alpha, so that keep() can compare the colours for equality.
        m_colors[table.shape->id()] =
            noted.front() == table.style ? QColor(noted.back()).rgb() : table.color.toRgb(theme) | 0xFF000000;
    }
}

HRESULT StyledTables::keep(_Slide& slide) const
{
    const Theme theme = slide.themeAgent().interpreter();
    for (const Styled& table : styledTablesOn(slide)) {
        const auto former = m_colors.find(table.shape->id());
        const QRgb now = table.color.toRgb(theme) | 0xFF000000;
        // Tables that came later have nothing to compare with, and one that is grey now is neither
        // loud nor in the hue of a mark.
        if (former == m_colors.end() || now == former->second || !isColored(now))
            continue;
        // Stays empty where nothing is wrong, and then the table keeps its style. A grey that
        // turned into a colour goes back to a dark one, unless the whole deck is grey. Otherwise
        // marks count only if the new colour comes near one that the former was apart from: blue
        // beside a red figure that turns red has to move, red beside red was so before.
        std::vector<Color> choice;
        if (!isColored(former->second) && !m_isGrey)
            choice = {Color(Color::Dark1), Color(Color::Text1)};
        else if (const std::vector<QRgb> marks = marksIn(*table.shape->table(), theme); std::ranges::any_of(
                     marks, [&](QRgb mark) { return areNear(mark, now) && !areNear(mark, former->second); }))
            choice = accentsApart(former->second, marks, theme);
        for (const Color& color : choice) {
            // The first colour in which this style exists is taken, and later ones are not tried.
            const auto name =
                std::ranges::find(colorsOfStyles, color.getScheme(), &decltype(colorsOfStyles)::value_type::second);
            const QByteArray style = objtable::builtInTableStyleIn(name->first, table.style);
            if (style.isEmpty())
                continue;
            HRESULT code = table.shape->table()->changeStyle(style);
            // Noted only once the style has changed. The second part is the style that the table
            // had until now, so giveBack() has to come before another keep(), or the user's own
            // would be lost.
            if (!failed(code))
                code = table.shape->tags().add(
                    note, QStringList{style, table.style, QColor(former->second).name()}.join(' '));
            if (failed(code))
                return code;
            break;
        }
    }
    return S_OK;
}

HRESULT StyledTables::giveBack(_Slide& slide)
{
    for (const Styled& table : styledTablesOn(slide)) {
        Tags& tags = table.shape->tags();
        if (!tags.contains(note))
            continue;
        const QStringList noted = tags.value(note).split(' ');
        // The style comes back before the tag goes, so a failure here leaves the note for another
        // try. Where the style is no longer the one given, only the tag is removed.
        HRESULT code = noted.size() > 1 && noted.front() == table.style // else somebody has chosen another one since
                           ? table.shape->table()->changeStyle(noted[1].toUtf8())
                           : S_OK;
        if (!failed(code))
            code = tags.remove(note);
        if (failed(code))
            return code;
    }
    return S_OK;
}
