/*
 * Turns the user's colour schemes into requests to the service, and writes one to the folder of
 * custom schemes under a free name. Added and updated records carry the colours as numbered
 * fields, filled from schemeColorNames(), so their order is that of the scheme's slots. The
 * outcome of a request goes to the caller's callback, while that of writing a file is the return
 * value.
 */
#include "zenpando/theme/colorsfonts/schemes/custom_color_schemes.h"

#include "host/drawing/themefiles.h"
#include "host/runtime/language.h"
#include "zenpando/theme/colorsfonts/schemes/scheme_files.h"

#include <QDir>
#include <QJsonArray>

namespace
{

const QString StorePath = QStringLiteral("/user/my_resource/v1/color_scheme/");

void writeSchemeColors(QJsonObject& record, const drawing::ThemeColorScheme& scheme)
{
    // Fields count from 1 and slots from 0: slot 0 becomes "color1", slot 4 becomes "color5".
    int number = 0;
    for (const QString& color : schemeColorNames(scheme))
        record.insert(QStringLiteral("color%1").arg(++number), color);
}

} // namespace

void addCustomColorScheme(int background, const QString& name, const drawing::ThemeColorScheme& scheme,
                          const PomraRequestDone& done)
{
    QJsonObject record{{"back_ground", background}, {"name", name}};
    writeSchemeColors(record, scheme);
    sendPomraRequest(StorePath + "add", record, PomraMethod::Post, done);
}

void updateCustomColorScheme(int background, const QString& id, const QString& name,
                             const drawing::ThemeColorScheme& scheme, const PomraRequestDone& done)
{
    QJsonObject record{{"back_ground", background}, {"id", id}, {"name", name}};
    writeSchemeColors(record, scheme);
    sendPomraRequest(StorePath + "update", record, PomraMethod::Post, done);
}

void deleteCustomColorScheme(const QString& id, const PomraRequestDone& done)
{
    sendPomraRequest(StorePath + "del", {{"ids", QJsonArray{id}}}, PomraMethod::Post, done);
}

HRESULT saveCustomColorSchemeFile(const drawing::ThemeColorScheme& scheme, QString* name, const QStringList& taken)
{
    // The new name goes to a copy, since the caller's scheme stays as it is.
    drawing::ThemeColorScheme named = scheme;
    named.setName(
        firstFreeSchemeName(SchemeKind::Colors, ovrt::kCachedTr("KxBeautifyDocumentJsApi", "saveColor"), taken));
    // The folder may not exist yet, and the export needs it. After a failure *name is left
    // untouched.
    if (!QDir().mkpath(customSchemeFolder(SchemeKind::Colors)) ||
        !drawing::SimpleThemeExport::exportColorScheme(named, customSchemePath(SchemeKind::Colors, named.name())))
        return E_FAIL;
    *name = named.name();
    return S_OK;
}

QStringList schemeColorNames(const drawing::ThemeColorScheme& scheme)
{
    QStringList names;
    for (int slot = 0; slot < scheme.count(); ++slot)
        names.append(scheme.getColor(slot).toQColor().name());
    return names;
}
