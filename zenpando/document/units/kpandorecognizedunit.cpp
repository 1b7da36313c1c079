/*
 * Takes a unit's identity from the shape's recognition record if that names a unit type; otherwise
 * the base class gets an empty identity.
 */
#include "zenpando/document/units/kpandorecognizedunit.h"

#include "zenpando/document/units/recognized_units.h"

namespace
{

UnitIdentity identityOf(Shape* shape)
{
    const RecognizedUnit* record = shape ? recognitionRecord(*shape) : nullptr;
    return record && !record->unitType.isEmpty() ? recognizedIdentity(*record) : UnitIdentity();
}

} // namespace

KPandoRecognizedUnit::KPandoRecognizedUnit(Shape* shape)
    : KPandoBeautifyUnit(shape, identityOf(shape))
{
}
