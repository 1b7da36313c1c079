// Single values among the parameters that the server delivers.
#pragma once

struct KFpccombEntry;

int configItemIntValue(const KFpccombEntry& item); // rounded; 0 for what is no number
bool isWholeNumber(const KFpccombEntry& item);     // within its precision
