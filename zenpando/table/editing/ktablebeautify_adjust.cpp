#include "zenpando/table/editing/ktablebeautify.h"

void KTableBeautify::closeAutoAdjustPopup() {}

void KTableBeautify::closeAutoAdjustUnlessBusy() {}
