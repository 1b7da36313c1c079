/*
 * Keeps one process-wide pointer, null until set; it is borrowed and never deleted here.
 */
#include "zenpando/core/services/ibeautifyoperations.h"

namespace
{

IBeautifyOperations* g_operations = nullptr;

} // namespace

IBeautifyOperations* beautifyOperations()
{
    return g_operations;
}

void setBeautifyOperations(IBeautifyOperations* operations)
{
    g_operations = operations;
}
