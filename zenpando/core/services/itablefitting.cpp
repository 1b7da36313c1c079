/*
 * One borrowed pointer, null at start; a later call replaces it.
 */
#include "zenpando/core/services/itablefitting.h"

namespace
{

ITableFitting* g_fitting = nullptr;

} // namespace

ITableFitting* tableFitting()
{
    return g_fitting;
}

void setTableFitting(ITableFitting* fitting)
{
    g_fitting = fitting;
}
