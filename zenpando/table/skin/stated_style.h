// Takes the style away from a table that looks the same afterwards: its cells say themselves what they had from it.
#pragma once

#include "host/base/result.h"

class Table;

HRESULT stateTableStyle(Table& table);
