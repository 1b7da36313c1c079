/*
 * Puts a theme's fonts and colours on a design's master and reports how long each took. Fonts go
 * first, then colours, and one list of key and value pairs runs through both so that each can add
 * its own time. The report goes out at the end whether or not either part took hold. The font and
 * colour functions can also be called by themselves; the pairs then belong to the caller, who
 * decides whether to post them.
 */
#include "zenpando/theme/changetheme/apply/theme_parts.h"

#include "host/document/design.h"
#include "host/drawing/theme.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/colour/master_colors.h"

#include <QDateTime>

namespace
{

constexpr int SchemeColorCount = 12;
constexpr int UsualStyle = 2;
// Read with the style less one: style 1 gives BackgroundLight1, style 3 BackgroundDark2 and style
// 4 BackgroundDark1, so the order of the entries matters.
constexpr BackgroundMode modeOfStyle[] = {BackgroundLight1, BackgroundLight2, BackgroundDark2, BackgroundDark1};

void addTimeSince(ThemeTelemetryPairs& pairs, const char* key, qint64 start)
{
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    // A start of 0 means that no time was taken, and a start later than now, as after the clock
    // was set back, would give a negative span. In both cases the key is left out.
    if (start != 0 && start <= now)
        pairs.append({QLatin1String(key), QString::number(now - start)});
}

} // namespace

void applyThemeTemplateParts(Design* design, const QString& entry, int pageCount, qint64 startTime,
                             const QVariantMap& fonts, const QVariantMap& colorData)
{
    if (!design)
        return;
    ThemeTelemetryPairs pairs{{"design_count", "1"}, {"page_count", QString::number(pageCount)}};
    if (!entry.isEmpty())
        pairs.append({"apply_entry", entry});
    // This is the time up to the fonts and colours; "apply_theme_all_time" below counts from the
    // same start and includes them.
    addTimeSince(pairs, "apply_theme_template_time", startTime);
    applyThemeFontDataTimed(fonts.value("lists").toList(), design, pairs);
    applyThemeColorData(colorData, design, pairs);
    addTimeSince(pairs, "apply_theme_all_time", startTime);
    postThemeApplyTelemetry(pairs);
}

bool applyThemeColorData(const QVariantMap& colorData, Design* design, ThemeTelemetryPairs& pairs,
                         theme_color::PagesInUse inUse)
{
    QVector<QColor> colors;
    const int style = colorData.value("style", UsualStyle).toInt();
    // The range has to be checked before the table is read with style - 1. Text that is no number
    // becomes 0 through toInt() and is refused like any 0; a missing style counts as 2.
    if (!design || style < 1 || style > int(std::size(modeOfStyle)) || !parseThemeColorList(colorData, &colors))
        return false;
    const qint64 start = QDateTime::currentMSecsSinceEpoch();
    if (failed(applyColorSchemeToMaster(&design->master(), colors, modeOfStyle[style - 1], inUse)))
        return false;
    addTimeSince(pairs, "apply_theme_color_time", start);
    return true;
}

bool parseThemeColorList(const QVariantMap& colorData, QVector<QColor>* colors)
{
    const QVariant names = colorData.value("colors").toMap().value("color_scheme");
    if (names.isNull())
        return false;
    // Names are gathered apart from the caller's list, so a bad one at the end leaves that list as
    // it was. Names after the twelfth are neither read nor checked.
    QVector<QColor> read;
    for (const QVariant& name : names.toList().mid(0, SchemeColorCount)) {
        if (!QColor::isValidColor(name.toString()))
            return false;
        read.append(QColor(name.toString()));
    }
    *colors += read;
    return true;
}

bool applyThemeFontData(const QVariantList& fonts, Design* design)
{
    if (!design)
        return false;
    drawing::ThemeFontScheme scheme = design->master().fontScheme();
    // setFontScheme() is reached only when the list could be taken into the scheme.
    return BEAUTIFYDOCUMENT::applyFontListToScheme(fonts, scheme) && succeeded(design->master().setFontScheme(scheme));
}

bool applyThemeFontDataTimed(const QVariantList& fonts, Design* design, ThemeTelemetryPairs& pairs)
{
    if (!design)
        return false;
    const qint64 start = QDateTime::currentMSecsSinceEpoch();
    const bool applied = applyThemeFontData(fonts, design);
    // Added for a failure too, unlike the colour time, which stands for a success.
    addTimeSince(pairs, "apply_theme_font_time", start);
    return applied;
}

void postThemeApplyTelemetry(const ThemeTelemetryPairs& pairs)
{
    QHash<QString, QString> fields{{"KLM", "pomra_changetheme.classpage.0.0[page]"},
                                   {"func_version", KDcInfoCDetail::getVersion()},
                                   {"is_login", isUserSignedIn() ? "true" : "false"},
                                   {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh:mm:ss")},
                                   {"component", "pando"}};
    // insert() replaces, so a pair with the key of a field above wins over it, and of two equal
    // keys the later one counts.
    for (const auto& [key, value] : pairs)
        fields.insert(key, value);
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(QStringLiteral("pomra_changetheme_upload"), fields);
}
