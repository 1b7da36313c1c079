// What can be lifted out of a table: a row or a column. A small copy of it lies over the table, styled and a little
// larger. Tags of the table say which row or column and in which style; the copy names its table and its kind.
#pragma once

#include "host/base/result.h"
#include "host/document/table.h"

#include <QString>

#include <array>
#include <optional>

struct TableEmphasis {
    int index = 0; // a row below the head, or a column; from 1
    int style = 0;
};

class KTableAbstractEmphasize
{
public:
    virtual ~KTableAbstractEmphasize() = default;

    using Kinds = std::array<const KTableAbstractEmphasize*, 2>;
    static const Kinds& kinds();                                            // that of rows comes first
    static const KTableAbstractEmphasize& kindFor(const QString& typeName); // rows, for an unknown one

    const QString& typeName() const { return m_typeName; }
    bool hasStyle(int style) const { return style >= m_firstStyle && style < m_firstStyle + 3; }
    // The cells that are lifted out. An index beyond the table means its last row or column.
    virtual std::optional<CellBlock> cellRange(Shape& table, int index) const = 0;

    std::optional<TableEmphasis> readTableTags(Shape& table) const;
    HRESULT clearTableTags(Shape& table) const;
    HRESULT writeTags(Shape& table, const TableEmphasis& emphasis, Shape& copy) const;

    Shape* findEmphasisCopy(Shape& table) const; // null without one

protected:
    KTableAbstractEmphasize(const char* typeName, const QString& indexTag, const QString& styleTag, int firstStyle);

private:
    const QString m_typeName;
    const QString m_indexTag;
    const QString m_styleTag;
    const int m_firstStyle;
};

class KTableHorizontalEmphasize : public KTableAbstractEmphasize
{
public:
    KTableHorizontalEmphasize();
    std::optional<CellBlock> cellRange(Shape& table, int index) const override;
};

class KTableVerticalEmphasize : public KTableAbstractEmphasize
{
public:
    KTableVerticalEmphasize();
    std::optional<CellBlock> cellRange(Shape& table, int index) const override;
};

bool canBeEmphasized(const Shape& shape); // a table of at least two rows and columns

// Tables that were duplicated are called the same: a copy belongs to the nearest of them below it. Null for other
// shapes.
Shape* findEmphasizedTable(Shape& copy);
int countEmphasisCopies(Shape& table);
