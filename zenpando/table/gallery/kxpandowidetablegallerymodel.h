// The grid in which the user points at the size of a new table. Its header says that size.
#pragma once

#include "host/shell/widgets/kgallerymodel.h"

class TableGridHeader;

class KxPandoWideTableGalleryModel : public KGalleryAbstractModel
{
    Q_OBJECT

public:
    // Also the largest table the grid can give: 8 rows by 24 columns, from 192 cells.
    static constexpr int Rows = 8;
    static constexpr int Columns = 24;

    explicit KxPandoWideTableGalleryModel(QObject* parent);

    bool prepareItems() override;
    // An index among all elements, the header included, and not a cell number; -1 until the first
    // hover.
    int hoveredIndex() const { return m_hovered; }

private slots:
    void changedTitle(int index);

private:
    TableGridHeader* m_header = nullptr;
    int m_hovered = -1;
};

class TableGridHeader : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    using KGalleryModelAbstractItem::KGalleryModelAbstractItem;

    QString text() const { return m_text; }
    // Only stores the text; it appears when the header is next painted.
    void setText(const QString& text) { m_text = text; }
    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    // A title and not a choice, so it is disabled and has a line to itself.
    bool isEnabled() const override { return false; }
    Span span() const override { return Span::WholeLine; }

private:
    QString m_text;
};

class KxPandoWideTableGalleryModelItem : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    KxPandoWideTableGalleryModelItem(KxPandoWideTableGalleryModel& model, int row, int column); // from 0

    int row() const { return m_row; }
    int column() const { return m_column; }
    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    // The first cell of a row starts a new line. Row 0 needs no break, because the header before
    // it fills its whole line: (0, 0) is InLine, (1, 0) is StartsLine.
    Span span() const override { return m_column == 0 && m_row > 0 ? Span::StartsLine : Span::InLine; }

private:
    // Needed in drawItem to find the hovered cell, so the model must outlive its items.
    KxPandoWideTableGalleryModel& m_model;
    const int m_row;
    const int m_column;
};
