// What a theme brings beside its slides and layouts: fonts and colours for a design. All stands in the caller's step.
#pragma once

#include "zenpando/theme/colour/art_pictures.h"

#include <QColor>
#include <QVariantMap>
#include <QVector>

class Design;

using ThemeTelemetryPairs = QVector<QPair<QString, QString>>;

// The fonts ("lists"), then the colours, and a report of the times. A part that can't be read is left out.
void applyThemeTemplateParts(Design* design, const QString& entry, int pageCount, qint64 startTime,
                             const QVariantMap& fonts, const QVariantMap& colorData);

// {"colors": {"color_scheme": [names]}, "style": 1 to 4}. False, and no change, for an invalid colour or style.
bool applyThemeColorData(const QVariantMap& colorData, Design* design, ThemeTelemetryPairs& pairs,
                         theme_color::PagesInUse inUse = theme_color::PagesInUse::OfSlides);
bool parseThemeColorList(const QVariantMap& colorData, QVector<QColor>* colors);

// Entries as `applyFontListToScheme` takes them.
bool applyThemeFontData(const QVariantList& fonts, Design* design);
bool applyThemeFontDataTimed(const QVariantList& fonts, Design* design, ThemeTelemetryPairs& pairs);

void postThemeApplyTelemetry(const ThemeTelemetryPairs& pairs);
