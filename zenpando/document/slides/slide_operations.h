// Questions and changes of slides by number, most of them for the beautify operations. Numbers count from 1; E_FAIL
// when there is no such slide or the operations are not there.
#pragma once

#include "host/base/result.h"

#include <QString>
#include <QStringList>
#include <QVariantMap>

class _Presentation;

namespace BEAUTIFYDOCUMENT
{

QString slideTypeAt(_Presentation* presentation, int number); // empty without such a slide
bool unitUsesSourceFormatAt(_Presentation* presentation, int number, const QString& unitKey);
HRESULT slideDiagramInfoAt(_Presentation* presentation, int number, const QString& unitKey, QVariantMap* out);
void slideMatchInfoAt(_Presentation* presentation, int number, QVariantList& out); // appends
void slideDiagramMatchInfoAt(_Presentation* presentation, int number, QVariantMap& out);
HRESULT applyUnitSchemeColorAt(_Presentation* presentation, int number, const QString& unitKey, const QString& schemeId,
                               const QStringList& colors);
HRESULT applyTimelineColorsAt(_Presentation* presentation, int number, const QString& schemeId,
                              const QStringList& colors);

} // namespace BEAUTIFYDOCUMENT
