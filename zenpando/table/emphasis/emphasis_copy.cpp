/*
 * Builds the small table that makes a row or column stand out. Colour, place and growth are worked
 * out on the original; then the whole table is duplicated, its style is written into the cells,
 * and the copy is cropped, dressed and centred over the cells it shows. Last it takes over from a
 * former copy, gets its place in the stacking order and is tagged. The order matters, since each
 * step relies on the state the one before has left. Errors are passed up as HRESULT, and a
 * half-made copy is left to the caller's step.
 */
#include "zenpando/table/emphasis/emphasis_copy.h"

#include "host/animation/timeline.h"
#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/tablestyle.h"
#include "host/text/textbody.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/fit/celltext.h"
#include "zenpando/table/skin/stated_style.h"
#include "zenpando/theme/colour/color_values.h"

using drawing::Color;
using drawing::Fill;
using drawing::Outline;

namespace
{

// Table rectangles, line widths and shadows are in EMU, while frames and growth are in points;
// this factor stands wherever the two meet.
constexpr int emuPerPoint = 12700;
constexpr QRgb white = 0xFFFFFFFF;

struct EmphasisColor {
    QRgb rgb;
    bool isChosen; // by a skin or by the user; else it comes from the cells

    // 0 is the colour itself, 1 to 5 are the lighter and darker ones that a palette offers.
    QRgb variant(int number) const
    {
        // Variant 1 reads entry 0 of the brightness table and variant 5 reads entry 4, so the
        // number must stay within 0 to 5. The table itself depends on the colour.
        return number == 0 ? rgb : drawing::withBrightness(rgb, theme_color::shadeBrightnessTable(rgb)[number - 1]);
    }
    // A chosen colour is used exactly as it is; one found in the cells is replaced by its fifth
    // variant.
    QRgb strong() const { return variant(isChosen ? 0 : 5); }
};

// Gives a cell's colour only if it can serve as an accent: a missing cell, a fill that is not
// solid and a grey all give nothing, and the caller tries the next cell. Rows and columns count
// from 1.
std::optional<QRgb> colorOfCell(Shape& shape, const objtable::TableStyle& style, int row, int column)
{
    const Shape* cell = shape.table()->cell(row, column);
    if (!cell)
        return {};
    const drawing::IThemeAgent& theme = shape.page().themeAgent();
    // A fill stated on the cell wins over the one from the table style, even if it is of a kind
    // that is refused below.
    const Fill fill = cell->drawing().hasFillProp() ? cell->fill() : style.fill(row, column, theme).value_or(Fill());
    if (fill.kind() != drawing::FillType::Solid)
        return {};
    const QRgb rgb = fill.color().toRgb(theme.interpreter());
    // Equal channels mean grey, which includes black and white: 0x808080 is refused, 0x808081 is
    // not.
    const bool isGrey = qRed(rgb) == qGreen(rgb) && qGreen(rgb) == qBlue(rgb);
    return isGrey ? std::nullopt : std::optional(rgb | 0xFF000000);
}

// Takes the tagged colour first, then the first usable one from the cells around the selection,
// and the theme's first accent if none has any.
EmphasisColor emphasisColor(Shape& shape)
{
    bool isNumber = false;
    // The tag holds a decimal number: 16711680 is 0xFF0000 and becomes the opaque 0xFFFF0000. An
    // empty or unreadable tag clears isNumber and leads on to the cells.
    const uint chosen = shape.tags().value(TagKey::tableEmphasisColor).toUInt(&isNumber);
    if (isNumber)
        return {chosen | 0xFF000000, true};
    const objtable::TableStyle style(*shape.table());
    const CellBlock selected = shape.table()->selectedCells();
    // Blocks count from 0 and exclude their end, so endRow is also the number, counted from 1, of
    // the last selected row.
    const int row = selected.endRow;
    const int column = selected.endColumn;
    for (const auto& [r, c] :
         {std::pair(row, column), {row - 1, column}, {row + 1, column}, {row, column - 1}, {row, column + 1}, {1, 1}})
        if (const std::optional<QRgb> color = colorOfCell(shape, style, r, c))
            return {*color, false};
    return {Color(Color::Accent1).toRgb(shape.page().themeAgent().interpreter()), false};
}

struct Shadow {
    int blur; // points
    int degrees;
    int distance;
};

// What one style does to the copy. An absent text colour leaves the letters' colour alone, and an
// absent shadow leaves the effects alone.
struct CopyLook {
    std::optional<QRgb> text;
    std::optional<QRgb> fill; // else the cells keep theirs, made opaque
    QRgb border;
    enum { Around, AroundAndInside, Below } borders = Around; // inside lines stay, or go
    std::optional<Shadow> shadow;
    QSizeF growth; // points
};

// Styles 1 and 4 share their colours, as do 2 and 5, and differ only in the direction of growth.
// Growth is the total for both sides: the copy is centred, so 30 points give 15 at either end.
CopyLook lookOf(int style, const EmphasisColor& color)
{
    constexpr Shadow cast{4, 45, 6};
    constexpr Shadow glow{10, 0, 0};
    constexpr QSizeF wider(30, 6);
    constexpr QSizeF higher(6, 30);
    switch (style) {
    case 1:
        return {color.strong(), white, color.strong(), CopyLook::Around, cast, wider};
    case 2:
        return {white, color.variant(4), white, CopyLook::Around, cast, wider};
    case 3:
        return {color.variant(4), color.variant(1), color.variant(4), CopyLook::Below, {}, QSizeF(0, 0)};
    case 4:
        return {color.strong(), white, color.strong(), CopyLook::Around, cast, higher};
    case 5:
        return {white, color.variant(4), white, CopyLook::Around, cast, higher};
    default:
        // Reached by style 6 of the column menu. The shadow has no distance, so it spreads evenly
        // around the copy like a glow.
        return {{}, {}, white, CopyLook::AroundAndInside, glow, higher};
    }
}

// The copy lies over the original cells, whose text would show through any transparent part. A
// cell without a fill therefore gets the background colour.
Fill opaque(Fill fill)
{
    if (!fill)
        return Fill::solid(Color(Color::Background1));
    const auto withoutGaps = [](Color color) {
        color.setTransparency(0);
        return color;
    };
    // A gradient carries transparency in each of its stops, so changing only the fill's own colour
    // would leave gaps.
    QVector<drawing::GradientStop> stops = fill.stops();
    for (drawing::GradientStop& stop : stops)
        stop.color = withoutGaps(stop.color);
    fill.setStops(stops);
    fill.setColor(withoutGaps(fill.color()));
    return fill;
}

// Works run by run, so that mixed sizes keep their difference: 10 and 14 points become 11 and 15.
// A negative number makes the letters smaller, and a cell without runs is left as it is.
HRESULT enlarge(Shape& cell, float points)
{
    const TextRange text = cell.textFrame().textRange();
    for (int number = 1; number <= text.runCount(); ++number) {
        Font font = text.run(number).font();
        if (const HRESULT code = font.setSize(font.size() + points); failed(code))
            return code;
    }
    return S_OK;
}

// Expects the cropped copy, because a side is an outer one only by the copy's own edges. In a copy
// of one row and three columns with Around, the middle cell gets lines above and below and loses
// those at its left and right.
HRESULT drawBorders(Shape& cell, const CellBlock& area, const Table& table, const CopyLook& look)
{
    Outline line;
    line.setFill(Fill::solid(Color::fromRgb(look.border)));
    line.setDashType(drawing::DashType::Solid);
    line.setWidth(int(2.25 * emuPerPoint));
    Outline hidden;
    hidden.setFill(Fill());
    const std::pair<CellBorder, bool> borders[] = {{CellBorder::Top, area.firstRow == 0},
                                                   {CellBorder::Left, area.firstColumn == 0},
                                                   {CellBorder::Bottom, area.endRow == table.rowCount()},
                                                   {CellBorder::Right, area.endColumn == table.columnCount()}};
    for (const auto& [border, isOuter] : borders) {
        const bool isDrawn = isOuter && (look.borders != CopyLook::Below || border == CellBorder::Bottom);
        // Inner lines are removed only for Around. For Below, every line except the one along the
        // bottom edge stays untouched.
        const bool isHidden = !isOuter && look.borders == CopyLook::Around;
        if (const HRESULT code = isDrawn || isHidden ? setOwnBorder(cell, border, isDrawn ? line : hidden) : S_OK;
            failed(code))
            return code;
    }
    return S_OK;
}

HRESULT dressCell(Shape& cell, const CellBlock& area, const Table& table, const CopyLook& look)
{
    Font font = cell.textFrame().textRange().font();
    // All edits in the braced list run, from left to right, before the loop looks at the first
    // code. A failure does not keep the later ones from being tried; it only decides which code is
    // returned.
    for (const HRESULT code : {cell.setFill(look.fill ? Fill::solid(Color::fromRgb(*look.fill)) : opaque(cell.fill())),
                               drawBorders(cell, area, table, look), enlarge(cell, 1), font.setBold(true),
                               look.text ? font.setColor(Color::fromRgb(*look.text)) : S_OK})
        if (failed(code))
            return code;
    return S_OK;
}

HRESULT dress(Shape& copy, const CopyLook& look)
{
    Table& table = *copy.table();
    std::vector<std::pair<Shape*, CellBlock>> cells; // all are found before the first edit
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column)
            if (const CellBlock area = table.mergeArea(row, column);
                area.firstRow == row - 1 && area.firstColumn == column - 1)
                cells.emplace_back(table.cell(row, column), area);
    const HRESULT code = table.editCells([&] {
        for (const auto& [cell, area] : cells)
            if (const HRESULT code = dressCell(*cell, area, table, look); failed(code))
                return code;
        return S_OK;
    });
    if (failed(code) || !look.shadow)
        return code;
    drawing::OuterShadowEffect shadow;
    shadow.setTransparency(0.55);
    shadow.blur = look.shadow->blur * emuPerPoint;
    shadow.distance = look.shadow->distance * emuPerPoint;
    shadow.direction = drawing::PositiveFixedAngle::fromDegrees(look.shadow->degrees);
    drawing::Effects effects;
    effects.outerShadow = shadow;
    return copy.setEffects(effects);
}

// The cells' rectangle on the slide, in points. It starts out in EMU from the table's corner:
// 127000 EMU are 10 points, which gives 60 for a table whose left is 50.
QRectF placeOf(Shape& shape, const CellBlock& cells)
{
    const QRectF place = shape.table()->rectangleOf(cells);
    return QRectF(place.topLeft() / emuPerPoint, place.size() / emuPerPoint).translated(shape.left(), shape.top());
}

// Measures the widest word as bold text against the width between the margins: a cell 60 points
// wide with margins of 7 on both sides has room for 46. The first run's properties stand for the
// whole cell.
bool breaksWord(const Shape& cell, double width)
{
    const text::PropertySet look = cell.drawing().textBody()->runProperties(0);
    const TextFrame frame = cell.textFrame();
    const double room = width - frame.marginLeft() - frame.marginRight();
    return CellText(cell).widestWord({look.size() / 20.0, true, look.get(text::RunSpacing) / 20.0, {}}) > room;
}

// Bold letters may be too wide where a word had just enough room.
HRESULT keepWordsWhole(Table& table)
{
    constexpr int mostSteps = 4;
    std::vector<std::pair<Shape*, double>> cells;
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column)
            cells.emplace_back(table.cell(row, column), table.cellRectangle(row, column).width() / emuPerPoint);
    // Each cell shrinks on its own, by one point at a time and four at most in this loop, and
    // stops as soon as its widest word fits. The widths can be gathered beforehand, as smaller
    // letters do not change them.
    return table.editCells([&] {
        for (const auto& [cell, width] : cells)
            for (int step = 0; step < mostSteps && breaksWord(*cell, width); ++step)
                if (const HRESULT code = enlarge(*cell, -1); failed(code))
                    return code;
        return S_OK;
    });
}

// Centred over the cells. Larger and heavier letters may wrap once more: then they become smaller, until the copy is as
// high as it was to be.
HRESULT place(Shape& copy, const QRectF& cells, const QSizeF& growth)
{
    constexpr float tolerance = 0.5;
    constexpr int mostSteps = 4;
    // Cells of 200 by 20 with a growth of 30 by 6 give a frame of 230 by 26, which starts 15
    // points further left and 3 higher.
    QRectF frame(QPointF(), cells.size() + growth);
    frame.moveCenter(cells.center());
    Table& table = *copy.table();
    const CellBlock all{0, table.rowCount(), 0, table.columnCount()};
    // The first setFrame() gives the columns the widths that keepWordsWhole() measures against.
    // The second is needed because smaller letters may let rows become lower again.
    HRESULT code = copy.setFrame(frame);
    if (succeeded(code))
        code = keepWordsWhole(table);
    if (succeeded(code))
        code = copy.setFrame(frame);
    // Here all cells shrink together, and the frame is set again each time so that the rows can
    // follow. After four steps a copy that is still too high is accepted.
    for (int step = 0; succeeded(code) && step < mostSteps && copy.height() > frame.height() + tolerance; ++step) {
        code = table.editCells(all, [](Shape& cell) { return enlarge(cell, -1); });
        if (succeeded(code))
            code = copy.setFrame(frame);
    }
    // Uses the height the copy really has, so it stays centred even if it is higher than planned:
    // around a centre of 100, a copy 30 high starts at 85.
    return failed(code) ? code : copy.setTop(float(cells.center().y()) - copy.height() / 2);
}

// Less growth where the words beside these cells are near.
QSizeF growthBesideWords(Shape& shape, const CellBlock& cells, QSizeF growth)
{
    // Half of the 2.25 points that drawBorders() uses, since half the line lies outside the frame.
    // The two must change together.
    constexpr double halfBorder = 1.125;
    const Table& table = *shape.table();
    const QRectF covered = placeOf(shape, cells);
    for (int row = 1; row <= table.rowCount(); ++row) {
        for (int column = 1; column <= table.columnCount(); ++column) {
            const CellBlock area = table.mergeArea(row, column);
            // Blocks that only touch do not overlap: rows 2 to 3 and 3 to 4 give 3 < 3, which is
            // false. A merged cell that is covered in part counts as covered.
            const bool isCovered = area.firstRow < cells.endRow && area.endRow > cells.firstRow &&
                                   area.firstColumn < cells.endColumn && area.endColumn > cells.firstColumn;
            const QRectF words = isCovered ? QRectF() : BEAUTIFYDOCUMENT::shapeWordBounds(*table.cell(row, column));
            if (words.isEmpty())
                continue;
            // A gap is negative where the two overlap in that direction. Being apart in one
            // direction is enough, so only the one with the larger gap is limited.
            const double acrossGap = std::max(words.left() - covered.right(), covered.left() - words.right());
            const double downGap = std::max(words.top() - covered.bottom(), covered.top() - words.bottom());
            if (downGap > acrossGap)
                growth.setHeight(std::clamp(2 * (downGap - halfBorder), 0.0, growth.height()));
            else
                growth.setWidth(std::clamp(2 * (acrossGap - halfBorder), 0.0, growth.width()));
        }
    }
    return growth;
}

HRESULT cropTableCopy(Shape& copy, const CellBlock& cells)
{
    Table& table = *copy.table();
    for (const HRESULT code :
         {table.deleteRows(cells.endRow, table.rowCount()), table.deleteRows(0, cells.firstRow),
          table.deleteColumns(cells.endColumn, table.columnCount()), table.deleteColumns(0, cells.firstColumn)})
        if (failed(code))
            return code;
    return S_OK;
}

// What the user has given to the former copy.
HRESULT takeOver(Shape& copy, Shape& former)
{
    // Only slides have a timeline; on another kind of page this part is skipped and the rest still
    // applies.
    if (auto* slide = dynamic_cast<_Slide*>(&copy.page())) {
        const Timeline& timeline = slide->timeline();
        // Effects started by a click on some shape stand in the interactive sequences, so the main
        // one alone would not be enough.
        std::vector<AnimationSequence> sequences{timeline.mainSequence()};
        for (int index = 0; index < timeline.interactiveSequenceCount(); ++index)
            sequences.push_back(timeline.sequenceAt(index));
        for (const AnimationSequence& sequence : sequences)
            for (AnimationEffect* effect : sequence.effects())
                if (effect->target() == &former)
                    if (const HRESULT code = effect->setTarget(copy); failed(code))
                        return code;
    }
    for (const HRESULT code : {copy.setName(former.name()), copy.takeLinkAndDescription(former)})
        if (failed(code))
            return code;
    // Removal comes last, as the effects, name and link are read from the former copy before this.
    // The caller must not use it afterwards.
    return former.remove();
}

} // namespace

HRESULT createEmphasisCopy(const KTableAbstractEmphasize& kind, Shape& table, const TableEmphasis& emphasis)
{
    const std::optional<CellBlock> cells = kind.cellRange(table, emphasis.index);
    if (!cells)
        return E_FAIL;
    if (!kind.hasStyle(emphasis.style))
        return E_NOTIMPL;
    const CopyLook look = lookOf(emphasis.style, emphasisColor(table));
    // Files may state rows lower than their texts, which show higher all the same.
    if (const HRESULT code = table.table()->fitRows(); failed(code))
        return code;
    // Measured only after fitRows(), which may have changed the row heights and with them the
    // place of the cells.
    const QRectF covered = placeOf(table, *cells);
    const QSizeF growth = growthBesideWords(table, *cells, look.growth);
    Shape* former = kind.findEmphasisCopy(table);
    // Counted before duplicating, so the new copy cannot be among them. The former one is left out
    // because it will be gone when the number is used.
    const int others = countEmphasisCopies(table) - (former ? 1 : 0);
    Shape* copy = table.duplicate();
    if (!copy || !copy->table())
        return E_FAIL;
    // Before it is cropped: which cells have which look depends on their place in the whole table.
    if (copy->isPlaceholder())
        if (const HRESULT code = copy->detachPlaceholder(); failed(code))
            return code;
    if (const HRESULT code = stateTableStyle(*copy->table()); failed(code))
        return code;
    if (const HRESULT code = cropTableCopy(*copy, *cells); failed(code))
        return code;
    // Before place(), which has to measure the larger, bold letters to find out whether the copy
    // becomes too high.
    if (const HRESULT code = dress(*copy, look); failed(code))
        return code;
    if (const HRESULT code = place(*copy, covered, growth); failed(code))
        return code;
    if (former)
        if (const HRESULT code = takeOver(*copy, *former); failed(code))
            return code;
    // Has to follow takeOver(), so that the former copy no longer holds a position. With the table
    // at 4 and one copy of the other kind above it, the new copy goes to 4 + 1 + 1 = 6.
    if (const HRESULT code = copy->setZOrderPosition(table.zOrderPosition() + others + 1); failed(code))
        return code;
    // Reached only when the copy is complete, so no earlier failure gets as far as writing tags.
    return kind.writeTags(table, emphasis, *copy);
}

bool liesOverItsCells(const KTableAbstractEmphasize& kind, Shape& table, const Shape& copy)
{
    constexpr double tolerance = 0.05; // points; no key moves a table by less
    const std::optional<TableEmphasis> emphasis = kind.readTableTags(table);
    const std::optional<CellBlock> cells = emphasis ? kind.cellRange(table, emphasis->index) : std::nullopt;
    // Adds the distances in both directions: 0.03 across and 0.03 down make 0.06, which is too
    // far. Only the centres count, so a copy resized around its centre still lies over its cells.
    return cells && (copy.frame().center() - placeOf(table, *cells).center()).manhattanLength() < tolerance;
}
