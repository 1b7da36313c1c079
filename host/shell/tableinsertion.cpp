/*
 * Reads the size and place the user chose from the command's source and hands them to
 * insertTable().
 */
#include "host/shell/tableinsertion.h"

#include "host/shell/kxmultimodecommand.h"

bool insertChosenTable(KMainWindow& window, IDataPump& source)
{
    QVariant size;
    if (failed(source.namedValue(QStringLiteral("tableSize"), size)))
        return false;
    // A size of 0x00030002 means 2 rows and 3 columns.
    return insertTable(window, size.toUInt() & 0xFFFF, size.toUInt() >> 16, [&source](const QRectF& usual) {
        QVariant place = usual;
        source.namedValue(QStringLiteral("tablePlace"), place);
        return place.toRectF();
    });
}
