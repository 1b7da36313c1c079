/*
 * Paints a table's look in memory for one of eleven skins. The painter takes the positions of
 * title, head and body from the grid model once, and the skin number picks the method that colours
 * cells and draws lines. Later calls overwrite earlier ones on the same cells and edges, so the
 * order of steps inside a skin matters. Skins up to 4 take theme shades where these are given;
 * those from 5 on ignore them and start at the first head row, below a title. The result reaches
 * the document only through TableLook::writeTo().
 */
#include "zenpando/table/skin/table_skins.h"

#include <QColor>

namespace
{

using drawing::DashType;
using Line = TableLook::Line;

// The accents sit at indexes 4 to 9 of a palette, so an accent number is taken modulo this and
// added to 4.
constexpr int accents = 6;
constexpr QRgb bandGrey = 0xF2F2F2;
constexpr QRgb lineGrey = 0xD9D9D9;
constexpr QRgb darkGrey = 0x595959;
constexpr QRgb paleGrey = 0xE1E1E1;
constexpr auto white = TableLook::white;
constexpr auto textGrey = TableLook::textGrey;
constexpr auto outerBorders = {TableLook::Top, TableLook::Left, TableLook::Bottom, TableLook::Right};

// QColor::rgb() sets the alpha byte to 0xFF. It is masked away because colours here are bare
// 0xRRGGBB: 0xFF3B93BF becomes 0x3B93BF.
QRgb plain(const QColor& color)
{
    return color.rgb() & 0xFFFFFF;
}

// Keeps hue and saturation and sets the HSL lightness to 240 of 255, however dark the colour was.
// A grey has hue -1, which fromHsl() accepts, so it stays grey.
QRgb lighten(QRgb color)
{
    constexpr int lightness = 240;
    const QColor given(color);
    return plain(QColor::fromHsl(given.hslHue(), given.hslSaturation(), lightness));
}

class SkinPainter
{
public:
    // Members are initialised in the order of their declaration, so look must stay ahead of the
    // counts read from it, and m_head must stay last. Two levels are tested before the title: with
    // a title and two head rows the body starts at 3 and m_head is 3 - 2 = 1. With a title and one
    // head row it is 2 - 1 = 1, and without a title and with one head row it is 0.
    SkinPainter(const Table& table, const KTableGridModel& grid, const TablePalette& palette,
                const std::optional<TableShades>& shades)
        : look(table)
        , m_palette(palette)
        , m_shades(shades)
        , m_rows(look.rowCount())
        , m_columns(look.columnCount())
        , m_body(grid.headerRowIndex())
        , m_hasTitle(grid.hasTitleRow())
        , m_hasTwoLevels(grid.hasTwoLevelHeader())
        , m_head(m_hasTwoLevels ? m_body - 2
                 : m_hasTitle   ? m_body - 1
                                : 0)
    {
    }

    // The skin must lie between firstTableSkin and lastTableSkin, as it is used as an index
    // without a check.
    void paint(int skin)
    {
        using Paint = void (SkinPainter::*)();
        // The order is that of the skin numbers: -1 gives index 0, thickRules, and 9 gives index
        // 10, chequered. A new skin has to go in at its number's place.
        static constexpr Paint skins[] = {
            &SkinPainter::thickRules,   &SkinPainter::framed,        &SkinPainter::darkCorner,
            &SkinPainter::plainGrid,    &SkinPainter::colouredHeads, &SkinPainter::ruled,
            &SkinPainter::wideGaps,     &SkinPainter::colouredNames, &SkinPainter::stripedHeads,
            &SkinPainter::colouredRows, &SkinPainter::chequered};
        (this->*skins[skin - firstTableSkin])();
    }

    TableLook look;

private:
    // --- blocks ---
    CellBlock rows(int first, int end) const { return {first, end, 0, m_columns}; }
    CellBlock row(int number) const { return rows(number, number + 1); }
    CellBlock column(int number) const { return {0, m_rows, number, number + 1}; }
    CellBlock body() const { return rows(m_body, m_rows); }
    // Column 1 is meant as the table's, not the block's. In a table of one column the block
    // becomes empty, and painting it changes nothing.
    static CellBlock behindFirst(CellBlock block)
    {
        block.firstColumn = 1;
        return block;
    }
    static CellBlock firstOf(CellBlock block)
    {
        block.endColumn = 1;
        return block;
    }
    int top() const { return m_hasTitle ? 1 : 0; } // the first row that isn't a title
    // Tells whether the merged cell at this place covers two rows or more. Skins use it to find
    // heads that reach through both levels and bodies that can't be banded.
    bool isOverRows(int row, int column) const
    {
        const CellBlock area = look.mergeArea(row, column);
        return area.endRow - area.firstRow > 1;
    }
    // The first column after the merged cell, or column + 1 for a single cell. Loops over head
    // groups step with it, so each group is visited once.
    int groupEnd(int row, int column) const { return look.mergeArea(row, column).endColumn; }

    // --- colours ---
    QRgb main() const { return m_shades ? m_shades->base[4] : m_palette[4]; }
    // Numbers wrap round after six: accent(6) is accent(0) again, at index 4.
    QRgb accent(int number) const { return (m_shades ? m_shades->base : m_palette)[4 + number % accents]; }
    // With shades, the pale colour is the accent's entry in the first derived row; without them it
    // is worked out from the accent itself.
    QRgb paleAccent(int number) const
    {
        return m_shades ? m_shades->derived[0][4 + number % accents] : lighten(accent(number));
    }
    // The level picks one of the five derived rows (0 to 4), the colour an entry of the palette (0
    // to 9). Without shades the caller's own colour is used.
    QRgb shade(QRgb fixed, int level, int color) const { return m_shades ? m_shades->derived[level][color] : fixed; }

    void forBorders(std::initializer_list<TableLook::Border> borders, const Line& line)
    {
        for (const TableLook::Border border : borders)
            look.setBorder(look.all(), border, line);
    }
    void hide(const CellBlock& cells, std::initializer_list<TableLook::Border> borders)
    {
        for (const TableLook::Border border : borders)
            look.hideBorder(cells, border);
    }

    // A body with cells that reach over several rows has lines in place of bands.
    void band(QRgb color, bool startsWithColor, std::initializer_list<TableLook::Border> lines = {},
              const Line& line = {})
    {
        // The whole body turns white first, which drops body fills set before. Skins therefore
        // call this after their other steps, and the rows left out below are already white.
        look.fill(body(), white);
        for (int number = m_body; number < m_rows; ++number)
            for (int cell = 0; cell < m_columns; ++cell)
                if (isOverRows(number, cell)) {
                    for (const TableLook::Border border : lines)
                        look.setBorder(body(), border, line);
                    // One merged cell is enough to give up the bands for the whole body. Where the
                    // caller gave no lines, the body is left plain white.
                    return;
                }
        // With a body from row 1, the coloured rows are 1, 3, 5 if it starts with colour, else 2,
        // 4, 6.
        for (int number = m_body + (startsWithColor ? 0 : 1); number < m_rows; number += 2)
            look.fill(row(number), color);
    }

    // --- the skins ---
    void thickRules() // -1
    {
        const Line line{DashType::Solid, 2.25, m_palette[4]};
        // The plain grid comes first, since it draws every edge and fills every cell. The thick
        // lines then replace its thin ones at three places.
        plainGrid();
        look.setBorder(look.all(), TableLook::Bottom, line);
        // With a title this line runs between the title and the head, and the title's own upper
        // edge keeps the thin line of the grid.
        look.setBorder(rows(top(), m_body), TableLook::Top, line);
        look.setBorder(rows(top(), m_body), TableLook::Bottom, line);
        band(shade(bandGrey, 0, 0), false);
    }

    void framed() // 0
    {
        const Line frame{DashType::Solid, 1.5, main()};
        // This colour is meant for the body; the text of title and head rows is set again below.
        look.setTextColor(look.all(), m_shades ? m_shades->base[1] : textGrey);
        // The dotted lines inside go first, so that the frame lines set further down can replace
        // them under the title and the head.
        forBorders({TableLook::InnerHorizontal, TableLook::InnerVertical}, {DashType::Dot, 0.25, main()});
        forBorders(outerBorders, frame);
        if (m_hasTitle) {
            look.setBorder(row(0), TableLook::Bottom, frame);
            look.setTextColor(row(0), white);
            look.fill(row(0), main());
            look.setTextColor(rows(1, m_body), main());
            look.fill(rows(1, m_body), white);
        } else {
            // The dotted lines drawn above have the main colour and would vanish on a head filled
            // with it, so they are drawn again in white.
            const Line gap{DashType::Dot, 0.25, white};
            look.setTextColor(rows(0, m_body), white);
            look.fill(rows(0, m_body), main());
            look.setBorder(rows(0, m_body), TableLook::InnerVertical, gap);
            // Without a title, a body from row 2 means two head rows, which need a line between
            // them.
            if (m_body == 2)
                look.setBorder(row(0), TableLook::Bottom, gap);
        }
        look.setBorder(row(m_body - 1), TableLook::Bottom, frame);
        band(shade(bandGrey, 0, 0), true);
    }

    void darkCorner() // 1
    {
        const QRgb dark = shade(textGrey, 2, 1);
        const Line gap{DashType::Solid, 1.5, white};
        const Line rule{DashType::Solid, 1.5, main()};
        look.setTextColor(rows(0, m_body), white);
        look.setTextColor(body(), dark);
        look.fill(rows(0, m_body), main());
        look.setBorder(look.all(), TableLook::InnerVertical, gap);
        look.setBorder(look.all(), TableLook::Bottom, rule);
        // The title has just been coloured as a part of the head, because rows from 0 to the body
        // were filled. Here it goes back to white with text in the main colour.
        if (m_hasTitle) {
            look.setBorder(row(0), TableLook::Top, rule);
            look.setTextColor(row(0), main());
            look.fill(row(0), white);
        }
        // The corner is the first head cell, over all its columns and down to the body. It has to
        // follow the fill of the head, which would cover it.
        look.fill({top(), m_body, 0, groupEnd(top(), 0)}, dark);
        // In a head of two levels, a white line parts an upper cell from those below it. Cells
        // that reach through both rows are skipped, as the line would cut through them.
        for (int cell = 0; m_hasTwoLevels && cell < m_columns; ++cell)
            if (!isOverRows(m_body - 2, cell))
                look.setBorder({m_body - 2, m_body - 1, cell, cell + 1}, TableLook::Bottom, gap);
        band(shade(bandGrey, 0, 0), false, {TableLook::InnerHorizontal, TableLook::InnerVertical},
             {DashType::Dash, 0.5, lineGrey});
    }

    // thickRules() builds on this one too, so a change here shows in both skins.
    void plainGrid() // 2
    {
        constexpr QRgb unreadableGrey = 0x848587;
        const QRgb dark = shade(textGrey, 2, 1);
        look.setTextColor(rows(0, m_body), main());
        // Only this one main colour sends the first column to the dark text; the head keeps the
        // main colour even then.
        look.setTextColor(firstOf(body()), main() == unreadableGrey ? dark : main());
        look.setTextColor(behindFirst(body()), dark);
        const Line line{DashType::SystemDash, 0.75, main()};
        forBorders(outerBorders, line);
        forBorders({TableLook::InnerHorizontal, TableLook::InnerVertical}, line);
        look.fill(look.all(), white);
    }

    void colouredHeads() // 3
    {
        const QRgb dark = shade(darkGrey, 1, 1);
        const QRgb grey = shade(lineGrey, 1, 0);
        const Line rule{DashType::Solid, 1.5, dark};
        look.setTextColor(look.all(), shade(textGrey, 2, 1));
        look.setBorder(firstOf(body()), TableLook::Right, {DashType::Solid, 1, grey});
        // The inner lines of this block begin at the edge between columns 1 and 2, so the stronger
        // line right of column 0 stays.
        look.setBorder(behindFirst(body()), TableLook::InnerVertical, {DashType::Solid, 0.5, grey});
        look.setBorder(look.all(), TableLook::Bottom, rule);
        if (m_hasTitle)
            look.setBorder(row(0), TableLook::Top, rule);
        // Only the upper head row gets white text here. In a head of two levels, colourGroups()
        // gives the lower cells the colour of their group.
        look.setTextColor(row(top()), white);
        m_hasTwoLevels ? colourGroups(dark) : colourColumns(dark);
        band(shade(bandGrey, 0, 0), false, {TableLook::InnerHorizontal}, {DashType::Solid, 0.5, lineGrey});
    }

    // Up to two columns, the first takes an accent like the other: accents 0 and 1. With three
    // columns the first is dark and the others take accents 0 and 1, so the accents start over
    // behind the names.
    void colourColumns(QRgb dark)
    {
        const bool isPair = m_columns < 3;
        look.fill(firstOf(rows(top(), m_body)), isPair ? accent(0) : dark);
        for (int cell = 1; cell < m_columns; ++cell)
            look.fill({m_body - 1, m_body, cell, cell + 1}, accent(isPair ? cell : cell - 1));
    }

    // Gives each group of the upper head row one accent and the cells below it the pale form of
    // the same accent. It needs two head rows above the body.
    void colourGroups(QRgb dark)
    {
        const int upper = m_body - 2;
        const int lower = m_body - 1;
        // Groups are counted before any is coloured, because their number decides whether the
        // corner is dark or takes the first accent.
        int groups = 0;
        for (int cell = 0; cell < m_columns; cell = groupEnd(upper, cell))
            ++groups;
        const bool hasCorner = isOverRows(top(), 0);
        if (hasCorner)
            look.fill(firstOf(rows(top(), m_body)), groups < 3 ? accent(0) : dark);
        // A corner with one group beside it makes two groups: the corner has accent 0, so the
        // group starts with 1. A corner with three groups makes four: the corner is dark and the
        // groups take 0, 1 and 2.
        int number = hasCorner && groups < 3 ? 1 : 0;
        for (int cell = hasCorner ? groupEnd(upper, 0) : 0; cell < m_columns; ++number) {
            const int end = groupEnd(upper, cell);
            look.fill({upper, lower, cell, end}, accent(number));
            // A head that reaches through both rows is written from its top left cell, which has
            // its accent already. Only split groups need the pale row, with text in the accent to
            // stay readable on it.
            if (!isOverRows(lower, cell)) {
                const CellBlock below{lower, m_body, cell, end};
                look.setBorder(below, TableLook::InnerVertical, {DashType::Solid, 0.5, white});
                look.fill(below, paleAccent(number));
                look.setTextColor(below, accent(number));
            }
            cell = end;
        }
    }

    void ruled() // 4
    {
        const Line frame{DashType::Solid, 1.5, main()};
        const Line thin{DashType::Dash, 0.5, main()};
        look.setTextColor(look.all(), main());
        forBorders({TableLook::Top, TableLook::Bottom}, frame);
        // With a title, the lines under title and head are 1 point wide, thinner than the frame;
        // without one, the line under the head is as wide as the frame.
        if (m_hasTitle) {
            const Line line{DashType::Solid, 1, main()};
            look.setBorder(row(m_body - 1), TableLook::Bottom, line);
            look.setBorder(row(0), TableLook::Bottom, line);
            if (!m_hasTwoLevels)
                look.setBorder(row(m_body - 1), TableLook::InnerVertical, thin);
        } else {
            look.setBorder(row(m_body - 1), TableLook::Bottom, frame);
        }
        if (m_hasTwoLevels) {
            look.setBorder(rows(m_body - 2, m_body), TableLook::InnerHorizontal, thin);
            look.setBorder(row(m_body - 2), TableLook::InnerVertical, thin);
            // Goes through the groups of the upper row and draws their sides in the lower row, so
            // the lines of both rows meet. The last group has no line on its right, where the
            // table ends.
            for (int cell = 1; cell < m_columns;) {
                const int end = groupEnd(m_body - 2, cell);
                const CellBlock group{m_body - 1, m_body, cell, end};
                look.setBorder(group, TableLook::Left, thin);
                if (end != m_columns)
                    look.setBorder(group, TableLook::Right, thin);
                cell = end;
            }
        }
        band(paleAccent(0), false, {TableLook::InnerHorizontal, TableLook::InnerVertical},
             {DashType::Dash, 0.5, m_palette[4]});
    }

    void wideGaps() // 5
    {
        const CellBlock head = rows(m_head, m_body);
        // Inner lines of this block start one row further down, so none is drawn right under the
        // first head row.
        const CellBlock below = rows(m_head + 1, m_rows);
        look.setTextColor(head, white);
        look.fill(firstOf(head), textGrey);
        look.fill(behindFirst(head), m_palette[4]);
        look.fill(behindFirst(body()), bandGrey);
        look.setBorder(below, TableLook::InnerHorizontal, {DashType::Solid, 1, textGrey});
        look.hideDiagonals({0, 1, 0, 1});
        look.setBorder(look.all(), TableLook::Bottom, {DashType::Solid, 1.5, textGrey});
        // Wide lines in the colour of what lies behind them look like space between the columns:
        // white in the body, grey in the head.
        look.setBorder(behindFirst(body()), TableLook::InnerVertical, {DashType::Solid, 6, white});
        look.setBorder(behindFirst(head), TableLook::InnerVertical, {DashType::Solid, 6, textGrey});
        look.setBold(row(m_head), true);
        look.setBold(body(), false);
    }

    void colouredNames() // 6
    {
        const CellBlock below = rows(m_head + 1, m_rows);
        look.fill(behindFirst(row(m_head)), textGrey);
        look.fill(firstOf(rows(m_head, m_rows)), m_palette[4]);
        look.setTextColor(row(m_head), white);
        look.setTextColor(firstOf(rows(m_head, m_rows)), white);
        // The white lines run over the whole table, a title included, while the fills start at the
        // first head row.
        look.setBorder(look.all(), TableLook::InnerVertical, {DashType::Solid, 2.25, white});
        look.setBorder(look.all(), TableLook::InnerHorizontal, {DashType::Solid, 1, white});
        setNamesBold(below);
    }

    // Bold is switched off for the other cells, not just left unset, so words that were bold
    // before don't compete with the names.
    void setNamesBold(const CellBlock& below)
    {
        look.setBold(row(m_head), true);
        look.setBold(firstOf(below), true);
        look.setBold(behindFirst(below), false);
    }

    void stripedHeads() // 7
    {
        const CellBlock below = rows(m_head + 1, m_rows);
        // Without a fill the corner shows what lies behind it, and its text takes the theme's text
        // colour when it is written.
        look.clearFill(firstOf(row(m_head)));
        for (int cell = 0; cell < m_columns; ++cell) {
            // Column 1 takes the second accent, index 5, and column 6 comes back to index 4. The
            // first accent is used for the names in column 0.
            if (cell > 0)
                look.fill({m_head, m_head + 1, cell, cell + 1}, m_palette[4 + cell % accents]);
            look.fill({m_head + 1, m_rows, cell, cell + 1}, cell % 2 == 1 ? white : bandGrey);
        }
        look.setTextColor(firstOf(below), m_palette[4]);
        look.setTextColor(behindFirst(row(m_head)), white);
        look.setBold(behindFirst(row(m_head)), true);
        look.setBold(behindFirst(below), false);
        look.setBorder(below, TableLook::InnerHorizontal, {DashType::Solid, 0.5, paleGrey});
        look.setBorder(behindFirst(row(m_head)), TableLook::InnerVertical, {DashType::Solid, 1.5, paleGrey});
        look.setBorder(look.all(), TableLook::Bottom, {DashType::Solid, 1.5, paleGrey});
    }

    void colouredRows() // 8
    {
        const Line gap{DashType::Solid, 1.5, white};
        const CellBlock below = rows(m_head + 1, m_rows);
        for (int number = m_head + 1; number < m_rows; ++number) {
            // The accent follows the row number in the table, so a title shifts the colours by
            // one: the first row below the head has index 5 without a title and 6 with one. The
            // stripes beside it count from the head and start with white either way.
            look.fill(firstOf(row(number)), m_palette[4 + number % accents]);
            look.fill(behindFirst(row(number)), (number - m_head) % 2 == 1 ? white : bandGrey);
        }
        look.fill(behindFirst(row(m_head)), textGrey);
        look.clearFill(firstOf(row(m_head)));
        look.setTextColor(firstOf(below), white);
        look.setTextColor(behindFirst(row(m_head)), white);
        look.setBold(behindFirst(row(m_head)), true);
        look.setBold(firstOf(rows(m_head, m_rows)), true);
        look.setBorder(below, TableLook::InnerHorizontal, gap);
        look.setBorder(rows(m_head, m_rows), TableLook::InnerVertical, gap);
        // The line under the head leaves out column 0, where the corner has no fill.
        look.setBorder(behindFirst(row(m_head)), TableLook::Bottom, gap);
    }

    void chequered() // 9
    {
        // The names and the head have colours of their own here, so this skin looks the same under
        // every palette.
        constexpr QRgb blue = 0x3B93BF;
        constexpr QRgb red = 0xE34D4D;
        const Line gap{DashType::Solid, 0.5, white};
        const CellBlock below = rows(m_head + 1, m_rows);
        for (int number = below.firstRow; number < m_rows; ++number)
            for (int cell = 1; cell < m_columns; ++cell) {
                // Adds the parity of the row to that of the column, counted from the first cell
                // inside. The cell at the start gives 0 and is white, its neighbours to the right
                // and below give 1, and the one diagonal to it gives 2, the darkest.
                const int depth = (number - below.firstRow) % 2 + (cell - 1) % 2;
                look.fill({number, number + 1, cell, cell + 1}, depth == 0 ? white : depth == 1 ? bandGrey : lineGrey);
            }
        look.fill(firstOf(below), blue);
        look.fill(behindFirst(row(m_head)), red);
        look.clearFill(firstOf(row(m_head)));
        setNamesBold(below);
        look.setBorder(firstOf(below), TableLook::InnerHorizontal, gap);
        look.setBorder(behindFirst(row(m_head)), TableLook::InnerVertical, gap);
        look.setTextColor(firstOf(below), white);
        look.setTextColor(behindFirst(row(m_head)), white);
    }

    // Palette and shades are held as copies, so the painter doesn't depend on how long the caller
    // keeps its own.
    const TablePalette m_palette;
    const std::optional<TableShades> m_shades;
    const int m_rows;
    const int m_columns;
    const int m_body; // the first row of the content
    const bool m_hasTitle;
    const bool m_hasTwoLevels;
    const int m_head; // the first row that heads columns
};

} // namespace

// The table is only read here. The grid must describe the same table, as its row numbers are used
// on the look directly.
TableLook paintTableSkin(const Table& table, const KTableGridModel& grid, int skin, const TablePalette& palette,
                         const std::optional<TableShades>& shades)
{
    SkinPainter painter(table, grid, palette, shades);
    painter.paint(skin);
    return painter.look;
}
