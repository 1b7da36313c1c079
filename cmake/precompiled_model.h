// For the module: most of its files include the document's objects, whose headers take longer than their own code.
#pragma once

#include "cmake/precompiled.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/propertyset.h"
#include "host/text/textbody.h"

#include <numeric>
#include <ranges>
#include <set>
