/*
 * Paints a table in one of the numbered skins and keeps tags on it from which the look can be
 * painted again. changeSkin wraps applySkin in a named step and notes the table's frame, so that a
 * later call can tell whether the table was moved. recolorTables goes the other way: it reads the
 * skin and colour index from the tags, makes a palette from the theme's colours and sends the
 * table through applySkin and writeTags again. Text in cells without a fill is checked last,
 * against what lies behind the table.
 */
#include "zenpando/table/skin/ktableskin.h"

#include "zenpando/beautify/apply/memory/slidememory.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/ktableemphasizeset.h"
#include "zenpando/theme/colour/color_values.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"
#include "host/runtime/language.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Place of the first accent. The entries 0 to 3 before it are neither turned by paletteNamed nor
// darkened by paletteOf.
constexpr int leadingColor = 4;

// Drops the alpha byte, as palettes hold none: 0xFF1F5FAF becomes 0x1F5FAF.
quint32 plain(const QColor& color)
{
    return color.rgb() & 0xFFFFFF;
}

// The caller must have at least ten colours: the copy runs over the palette's length, not the
// list's, and would read past the end of a shorter one.
TablePalette firstTen(const QVector<QColor>& colors)
{
    TablePalette palette{};
    std::transform(colors.begin(), colors.begin() + palette.size(), palette.begin(), plain);
    return palette;
}

QColor withBrightness(const QColor& color, double brightness)
{
    const double lightness = color.lightnessF();
    // A positive value goes that part of the way to white, a negative one that part of the way to
    // black. From lightness 0.4, a brightness of 0.5 gives 0.7 and one of -0.5 gives 0.2.
    const double shifted = (brightness > 0 ? 1 - lightness : lightness) * brightness + lightness;
    return QColor::fromHsl(color.hslHue(), color.hslSaturation(), int(shifted * 255));
}

std::optional<TableShades> shadesOf(SlideBase& page)
{
    const QVector<QColor> colors = themeColorsOfModel(&page);
    // A theme with fewer colours gives no shades at all, and applySkin then paints without them
    // instead of failing.
    if (colors.size() < int(TablePalette().size()))
        return {};
    TableShades shades;
    shades.base = firstTen(colors);
    for (size_t color = 0; color < shades.base.size(); ++color) {
        // The steps depend on the colour itself, so each base colour looks up its own five. The
        // result is indexed by step first and by colour second.
        const std::array<float, 5>& table = theme_color::shadeBrightnessTable(shades.base[color]);
        for (size_t level = 0; level < table.size(); ++level)
            shades.derived[level][color] = plain(withBrightness(colors[int(color)], table[level]));
    }
    return shades;
}

// Points, as they have always been written.
QString frameText(const Shape& table)
{
    QStringList sides;
    // The format is part of what is stored: isFrameKnown compares texts, so other digits or
    // another order would make tables noted earlier look moved. A table at 60, 60 of 600 by 240
    // gives "60*60*600*240".
    for (const float side : {table.left(), table.top(), table.width(), table.height()})
        sides.append(QString::number(side, 'g', 6));
    return sides.join('*');
}

// As pages name colours: the accent that leads, with the others in turn behind it; the grey ones stay grey.
TablePalette paletteNamed(const QString& colorIndex, TablePalette palette)
{
    if (colorIndex == KTableSkin::greyIndex)
        return KTableSkin::greyPalette;
    const auto first = palette.begin() + leadingColor;
    const int lead = colorIndex.toInt();
    // Text that is no number reads as 0 and, like a number above 6, leaves the order alone. With
    // accents A to F, index 3 gives C D E F A B.
    if (lead >= 1 && lead <= palette.end() - first)
        std::rotate(first, first + lead - 1, palette.end());
    return palette;
}

bool isSkin(int number)
{
    return number >= firstTableSkin && number <= lastTableSkin;
}

// A table whose frame was never noted counts as unknown, just like one that was moved.
bool isFrameKnown(Shape& table)
{
    return table.tags().value(TagKey::tableFrame) == frameText(table);
}

std::vector<std::pair<Shape*, QRectF>> seeThroughCells(const Table& table)
{
    std::vector<std::pair<Shape*, QRectF>> cells;
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            Shape* cell = table.cell(row, column);
            // Rows and columns count from 1 here but from 0 in the merge area. Of a merged area
            // only the first cell is taken, with the fill looked at after the skin was painted.
            if (area.firstRow == row - 1 && area.firstColumn == column - 1 && cell && !cell->fill())
                cells.emplace_back(cell, table.shownFrame(row, column));
        }
    return cells;
}

// Cells without a fill show the slide, which needn't be as light as its theme says.
HRESULT keepReadable(Shape& shape)
{
    const auto cells = seeThroughCells(*shape.table());
    auto* slide = dynamic_cast<_Slide*>(&shape.page());
    // On a page that is no slide the cells stay as they were painted.
    if (cells.empty() || !slide)
        return S_OK;
    SlideGrounds grounds(*slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide->shapes(), Collect::Leaves)) {
        // The walk ends at the table, so neither it nor a shape listed after it counts as ground.
        if (leaf == &shape.drawing())
            break;
        if (isShown(leaf->api()))
            grounds.add(leaf->api());
    }
    const drawing::SchemeColorInterpreter& theme = slide->themeAgent().interpreter();
    for (const auto& [cell, frame] : cells) {
        const std::optional<QColor> ground = grounds.behind(frame);
        const auto standsOut = [&](const drawing::Color& color) {
            return drawing::contrast(color.toRgb(theme), ground->rgb());
        };
        const drawing::Color usual(drawing::Color::Text1);
        const drawing::Color other(drawing::Color::Background1);
        // The test for a missing ground must stay first, since standsOut reads it unchecked. The
        // colour changes only if the usual one is too weak and the other is better; on a tie the
        // usual one stays.
        if (!ground || standsOut(usual) >= drawing::readableContrast || standsOut(usual) >= standsOut(other))
            continue;
        if (const HRESULT code = cell->textFrame().textRange().font().setColor(other); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT KTableSkin::applySkin(Shape* shape, int skin, const TablePalette& palette, bool fromTheme)
{
    KTableGridModel grid;
    if (!isSkin(skin) || failed(grid.build(shape)))
        return E_FAIL;
    // Nothing is written yet. S_FALSE passes as a success, so a caller that needs a painted table
    // must compare with S_OK.
    if (grid.headerRowIndex() < 1)
        return S_FALSE;
    const std::optional<TableShades> shades = fromTheme ? shadesOf(shape->page()) : std::nullopt;
    const HRESULT code = paintTableSkin(*shape->table(), grid, skin, palette, shades).writeTo(*shape->table());
    return failed(code) ? code : keepReadable(*shape);
}

HRESULT KTableSkin::changeSkin(Shape* shape, int skin, const TablePalette& palette, const TableSkinOptions& options)
{
    // Checked before the step begins, so that a wrong call doesn't open one.
    if (!shape || !shape->table() || !isSkin(skin))
        return E_FAIL;
    const QString name = ovrt::kCachedTr("zenpando_translate", "change table skin", "ZenBeautify_ChangeTableSkin");
    return inStep(shape->presentation(), name, [&] {
        // Must be read before painting, which can change the row heights and with them the frame.
        const bool wasKnown = isFrameKnown(*shape);
        const bool isMoved = options.checkFrame && !wasKnown;
        const TablePalette& colors = isMoved ? greyPalette : palette;
        const HRESULT code = applySkin(shape, isMoved ? firstTableSkin : skin, colors, options.fromTheme);
        // This also catches S_FALSE, so a table without a head row gets no tags.
        if (code != S_OK)
            return code;
        if (options.checkFrame)
            shape->tags().add(TagKey::tableFrameChanged, isMoved ? "1" : "0");
        if (options.checkFrame || wasKnown) // bold letters may need higher rows: that is no move
            shape->tags().add(TagKey::tableFrame, frameText(*shape));
        // Written as a decimal number: the grey 0x646464 is stored as 6579300.
        return shape->tags().add(TagKey::tableEmphasisColor, QString::number(colors[leadingColor]));
    });
}

HRESULT KTableSkin::writeTags(Shape& table, int skin, const QString& colorIndex, const TablePalette& palette)
{
    QStringList colors;
    for (const quint32 color : palette)
        colors.append(QString::number(color, 16).rightJustified(6, '0').toUpper());
    Tags& tags = table.tags();
    // The list is built before the loop starts, so all three tags are tried even if the first
    // fails; the first failure is what the caller gets.
    for (const HRESULT code :
         {tags.add(TagKey::tableSkin, QString::number(skin)), tags.add(TagKey::tableSkinColorIndex, colorIndex),
          tags.add(TagKey::tableSkinColors, colors.join('*'))})
        if (failed(code))
            return code;
    return S_OK;
}

TablePalette KTableSkin::paletteOf(const QVector<QColor>& theme)
{
    constexpr double step = -0.05;
    TablePalette palette = firstTen(theme);
    for (size_t i = leadingColor; i < palette.size(); ++i) {
        const QRgb given = palette[i] | 0xFF000000;
        QRgb color = given;
        // Every try starts from the given colour, 5% darker than the last, so rounding doesn't add
        // up. Accents that already stand out from white stay exactly as they are.
        for (double darker = step; drawing::contrast(color, 0xFFFFFFFF) < drawing::readableContrast; darker += step)
            color = drawing::withBrightness(given, darker);
        palette[i] = color & 0xFFFFFF;
    }
    return palette;
}

static const SlideColorsItem tables([](_Slide& slide) -> HRESULT {
    const QVector<QColor> colors = themeColorsOfModel(&slide);
    // A slide without theme colours is passed over as a success; one to nine colours end in
    // E_INVALIDARG.
    return colors.isEmpty() ? S_OK : KTableSkin::recolorTables(slide, colors);
});

HRESULT KTableSkin::recolorTables(SlideBase& page, const QVector<QColor>& colors)
{
    if (colors.size() < int(TablePalette().size()))
        return E_INVALIDARG;
    const TablePalette ofTheme = paletteOf(colors);
    for (Shape* shape : page.shapes().range()) {
        Tags& tags = shape->tags();
        bool hasSkin = false;
        // The flag is needed because 0 is a skin as well, and a missing tag would read as 0.
        const int skin = tags.value(TagKey::tableSkin).toInt(&hasSkin);
        if (!hasSkin || !shape->table())
            continue;
        const QString colorIndex = tags.value(TagKey::tableSkinColorIndex);
        const TablePalette palette = paletteNamed(colorIndex, ofTheme);
        HRESULT code = applySkin(shape, skin, palette);
        if (code == S_OK)
            code = writeTags(*shape, skin, colorIndex, palette);
        // S_FALSE gets here too: the skin's tags then stay, but the emphasis colour is renewed.
        if (succeeded(code) && tags.contains(TagKey::tableEmphasisColor))
            code = tags.add(TagKey::tableEmphasisColor, QString::number(palette[leadingColor]));
        // Emphasis goes on after the skin, which would otherwise paint over it. A failure ends the
        // loop, and the tables after this one aren't reached.
        if (failed(code) || !KTableEmphasizeSet::reapplyAll(shape))
            return E_FAIL;
    }
    return S_OK;
}
