// Files of older programs keep the pictures and places of embedded objects and controls in a drawing beside the page.
// Its shapes are named "_x0000_s1026", or by the number alone. Places are EMU on the page.
#pragma once

#include <QHash>
#include <QRectF>
#include <QString>

#include <vector>

namespace package
{

class Journal;
class Part;

class LegacyDrawing
{
public:
    explicit LegacyDrawing(Part& page); // empty for a page without one

    static int numberOf(const QString& shapeId); // 0 when it has none
    Part* picture(const QString& shapeId) const; // null when there is none
    QRectF place(const QString& shapeId) const;  // empty when the drawing doesn't say

    // These shapes get these places; those of all other controls go, and with its last shape the drawing.
    void writeControls(Journal& journal, const QHash<QString, QRectF>& places) const;

private:
    struct Span {
        int start;
        int length;
    };
    int indexOf(const QString& shapeId) const; // -1 when unknown
    QString textOf(int index) const;

    Part& m_page;
    Part* m_part;
    QString m_text; // a letter for a byte, so that any encoding is written back as it was
    std::vector<Span> m_shapes;
    QHash<QString, int> m_indexes;
};

} // namespace package
