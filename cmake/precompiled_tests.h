// For the tests of the application and the module.
#pragma once

#include "cmake/precompiled_model.h"

#include <gtest/gtest.h>
