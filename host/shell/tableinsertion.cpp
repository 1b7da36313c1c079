#include "host/shell/tableinsertion.h"

#include "host/shell/kxmultimodecommand.h"

bool insertChosenTable(KMainWindow& window, IDataPump& source)
{
    QVariant size;
    return succeeded(source.namedValue(QStringLiteral("tableSize"), size)) &&
           insertTable(window, size.toUInt() & 0xFFFF, size.toUInt() >> 16);
}
