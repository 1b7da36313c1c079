#include "host/base/result.h"
