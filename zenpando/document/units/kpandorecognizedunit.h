// A shape as a unit of the diagram that was found on its slide; any other shape as its tags tell.
#pragma once

#include "zenpando/document/units/kpandobeautifyunit.h"

class KPandoRecognizedUnit : public KPandoBeautifyUnit
{
public:
    explicit KPandoRecognizedUnit(Shape* shape);
};
