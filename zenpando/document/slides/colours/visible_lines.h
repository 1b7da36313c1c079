// The lines of tables and smart arts that show what lies behind them.
#pragma once

#include "zenpando/document/slides/shapereader.h"

class Table;

namespace BEAUTIFYDOCUMENT::visible
{

ShapeContrasts::Rules contrastsOfRules(const Table& table, const Ground& ground, const ShapeReader& reader);
// Faint ones guide the eye, too: they may get fainter, but not vanish.
HRESULT keepRules(Table& table, const ShapeContrasts::Rules& before, const Ground& ground, const ShapeReader& reader);

// Between the boxes of a smart art.
float faintestLine(Shape& art, const ShapeReader& reader);
void keepLines(Shape& art, float former, const ShapeReader& reader);

} // namespace BEAUTIFYDOCUMENT::visible
