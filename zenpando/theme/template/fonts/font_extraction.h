// The fonts in which a presentation is really written, whatever its theme says. Nothing is changed.
#pragma once

#include "host/base/result.h"
#include "host/drawing/scheme.h"

#include <QHash>

class _Presentation;

struct FontUsage {
    QString name;
    int objectCount = 0; // shapes, tables and titles of charts that use it
    int charCount = 0;
};
using FontUsages = QMap<QString, FontUsage>; // by name

namespace FontCategory
{
inline const QString majorLatin = QStringLiteral("MajorLatin");
inline const QString minorLatin = QStringLiteral("MinorLatin");
inline const QString majorFarEast = QStringLiteral("MajorFarEast");
inline const QString minorFarEast = QStringLiteral("MinorFarEast");
} // namespace FontCategory

struct ThemeFontExtractInfo {
    int pageCount = 0;
    int titleCount = 0;
    int textCount = 0;
    int tableCount = 0;
    int chartCount = 0;
    int pictureUnitCount = 0; // decorations, which don't count
    qint64 elapsedMs = 0;
    QHash<QString, FontUsages> usage; // by category
};

// The scheme of the first slide, with the most used font in each category that has any. A success is reported to the
// telemetry.
HRESULT extractThemeFontScheme(ThemeFontExtractInfo& info, drawing::ThemeFontScheme* scheme,
                               _Presentation* presentation, bool skipTitlesOnTitleSlides);
