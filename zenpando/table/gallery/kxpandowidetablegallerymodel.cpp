/*
 * Fills, titles and paints the grid for choosing a table size. prepareItems adds a header and then
 * the cells row by row; a hover signal makes changedTitle store the index and rewrite the header.
 * When painted, each cell compares its position with the hovered one to decide whether it is
 * filled. prepareItems has to run before the first hover, as changedTitle relies on the header
 * being there.
 */
#include "zenpando/table/gallery/kxpandowidetablegallerymodel.h"

#include "host/shell/widgets/skinned.h"

#include <QPainter>

namespace
{

constexpr double cellSide = 20;
constexpr double cellGap = 2; // on each side
constexpr double headerHeight = 28;
const QString look = QStringLiteral("KxTableGallery");

} // namespace

KxPandoWideTableGalleryModel::KxPandoWideTableGalleryModel(QObject* parent)
    : KGalleryAbstractModel(parent)
{
    connect(this, &KGalleryAbstractModel::indexHovered, this, &KxPandoWideTableGalleryModel::changedTitle);
}

bool KxPandoWideTableGalleryModel::prepareItems()
{
    // The header also marks the model as filled. Without this test each new popup would add all
    // elements once more.
    if (m_header)
        return true;
    m_header = new TableGridHeader(this);
    m_header->setText(tr("Insert Table"));
    addElement(m_header);
    // The header comes first, so a cell's index is 1 + row * 24 + column: row 2, column 4 has 53.
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
            addElement(new KxPandoWideTableGalleryModelItem(*this, row, column));
    return true;
}

void KxPandoWideTableGalleryModel::changedTitle(int index)
{
    m_hovered = index;
    // The header is no cell, so hovering over it brings back the plain title. Row 2, column 4
    // reads "3 * 5 Table", as positions count from 0.
    const auto* cell = qobject_cast<KxPandoWideTableGalleryModelItem*>(element(index));
    m_header->setText(cell ? tr(" %1 * %2 Table").arg(cell->row() + 1).arg(cell->column() + 1) : tr("Insert Table"));
}

QSize TableGridHeader::itemSize() const
{
    return {scaled(cellSide), scaled(headerHeight)};
}

void TableGridHeader::drawItem(QPainter& painter, const QRect& rect, bool) const
{
    painter.setPen(commonColor("text"));
    // trimmed() drops the blank at the start of the size title, so both titles begin at the same
    // x.
    painter.drawText(rect.adjusted(scaled(cellGap), 0, 0, 0), Qt::AlignVCenter, m_text.trimmed());
}

KxPandoWideTableGalleryModelItem::KxPandoWideTableGalleryModelItem(KxPandoWideTableGalleryModel& model, int row,
                                                                   int column)
    : KGalleryModelAbstractItem(&model)
    , m_model(model)
    , m_row(row)
    , m_column(column)
{
    setProperty("qtspyItemFlag", QStringLiteral("TableGalleryViewItem_%1_%2").arg(row).arg(column));
}

QSize KxPandoWideTableGalleryModelItem::itemSize() const
{
    return {scaled(cellSide), scaled(cellSide)};
}

void KxPandoWideTableGalleryModelItem::drawItem(QPainter& painter, const QRect& rect, bool) const
{
    const int gap = scaled(cellGap);
    const QRect square = rect.adjusted(gap, gap, -gap, -gap);
    // The hovered cell is the lower right corner of the future table. With row 2, column 4
    // hovered, rows 0 to 2 and columns 0 to 4 are filled, 15 cells. Without a hovered cell only
    // borders are drawn.
    const auto* corner = qobject_cast<KxPandoWideTableGalleryModelItem*>(m_model.element(m_model.hoveredIndex()));
    painter.setRenderHint(QPainter::Antialiasing, false);
    if (corner && m_row <= corner->m_row && m_column <= corner->m_column)
        painter.fillRect(square, KDrawHelper::getColorFromTheme(look, "grid-hover", QColor(249, 184, 139)));
    // The border comes after the fill, which would otherwise paint over its upper and left lines.
    painter.setPen(KDrawHelper::getColorFromTheme(look, "border", commonColor("line")));
    painter.drawRect(square);
}
