/*
 * Reads delivered entries as whole numbers and tells which of them are whole.
 */
#include "zenpando/convert/slide/config_items.h"

#include "host/runtime/kfpccomb.h"

#include <cmath>

int configItemIntValue(const KFpccombEntry& item)
{
    return item.type == KFpccombEntry::Number ? int(std::lround(item.value.toDouble())) : 0;
}

bool isWholeNumber(const KFpccombEntry& item)
{
    const double value = item.value.toDouble();
    // With a precision of 0.01, 2.995 is whole and 2.98 is not.
    return item.type == KFpccombEntry::Number && std::abs(value - std::round(value)) < item.precision;
}
