// Dark boxes on a white page, and small pale things on a black one: they were seen by their colour alone. Where they
// have kept it, or nearly, on a page that has turned, they get lighter or darker until they stand out again, and all
// that was in one colour stays so.
#pragma once

#include "host/base/result.h"

#include <QRgb>

#include <map>

class _Slide;

class StrongForms
{
public:
    StrongForms() = default;
    explicit StrongForms(_Slide& slide); // before a change, in the look that it has
    HRESULT keep(_Slide& slide) const;   // when all has its colours but the words

private:
    std::map<int, QRgb> m_forms; // with their colours, by the ids of their shapes
};
