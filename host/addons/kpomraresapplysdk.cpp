/*
 * Makes fonts known to the application, by file, by name or as a list, and keeps copies of them
 * for later runs. pomraResApply() chooses the way from "applyAction"; makeKnown() and keep() find
 * the kept copy through keptFile(), so both must go on using the same naming. registerKeptFonts()
 * enters the kept files again.
 */
#include "host/addons/kpomraresapplysdk.h"

#include "host/runtime/folders.h"
#include "host/runtime/localpaths.h"
#include "host/text/fontlibrary.h"
#include "host/text/privatefonts.h"

#include <QDir>

namespace
{

QString keptFile(const QString& name)
{
    return KPomraResApplySDK::fontFolder() + name + QStringLiteral(".ttf");
}

// Installed with the system, or fetched.
bool makeKnown(const QString& name)
{
    if (KxOnlineFontController::indexOfFont(name) >= 0)
        return true;
    // The name becomes part of a path, so it must be a plain file name before the kept file is
    // tried.
    return LocalPaths::plainName(name + QStringLiteral(".ttf")) && !KFT_AddPrivateFont(keptFile(name)).isEmpty();
}

QString keep(const QString& path, const QString& family)
{
    const QString place = keptFile(family);
    if (QFileInfo(path) == QFileInfo(place) || !LocalPaths::plainName(family + QStringLiteral(".ttf")))
        return path;
    QDir().mkpath(KPomraResApplySDK::fontFolder());
    // A copy that already exists is used and not overwritten. If copying fails, the font is still
    // taken from where it lies.
    return QFile::exists(place) || QFile::copy(path, place) ? place : path;
}

} // namespace

KPomraResApplySDK* KPomraResApplySDK::getInstance()
{
    static KPomraResApplySDK service;
    return &service;
}

QString KPomraResApplySDK::fontFolder()
{
    return ovrt::dirs::zavuriHome() + QStringLiteral("/pomraFonts/");
}

bool KPomraResApplySDK::pomraResApply(const QVariantMap& request, const QVariantMap& parameters, QVariantMap& result)
{
    QStringList fonts;
    bool ok = request.value(QStringLiteral("type")) == QLatin1String("online_font");
    // Another type, or a missing action, gives 0 here, so no action may have that number.
    switch (ok ? parameters.value(QStringLiteral("applyAction")).toInt() : 0) {
    case FontOfFile: {
        const QString family = parameters.value(QStringLiteral("fontFamily")).toString();
        QString path = parameters.value(QStringLiteral("fontFilePath")).toString();
        if (parameters.value(QStringLiteral("copyFile")).toBool())
            path = keep(path, family);
        // The names that go on from here are those the font library returns for the file, not the
        // "fontFamily" of the request.
        fonts = KFT_AddPrivateFont(path);
        ok = !fonts.isEmpty();
        break;
    }
    case FontOfName:
        fonts = QStringList(parameters.value(QStringLiteral("fontName")).toString());
        ok = makeKnown(fonts.first());
        break;
    case FontList:
        fonts = parameters.value(QStringLiteral("installedFonts")).toStringList();
        // Stops at the first font that can't be made known. Those before it stay registered,
        // though the answer is false.
        ok = !fonts.isEmpty() && std::all_of(fonts.cbegin(), fonts.cend(), makeKnown);
        break;
    default:
        ok = false;
    }
    if (ok) {
        // Recent names and the render cache are touched only on success, so a failed request
        // leaves both alone.
        if (parameters.value(QStringLiteral("addRecentFont")).toBool())
            addRecentFontNames(fonts);
        ClearRenderFontCache();
    }
    result = {{QStringLiteral("is_ok"), ok}};
    return ok;
}

void KPomraResApplySDK::registerKeptFonts()
{
    const QString ofAddOns = _XGetOSUserAppDataPath() + QStringLiteral("/Tavorine/hiddenfonts/");
    // A folder that doesn't exist lists no files. The result for a single file isn't looked at, so
    // one unusable font doesn't keep the others out.
    for (const QString& folder : {fontFolder(), ofAddOns})
        for (const QFileInfo& file : QDir(folder).entryInfoList({QStringLiteral("*.ttf")}, QDir::Files))
            KFT_AddPrivateFont(file.absoluteFilePath());
}
