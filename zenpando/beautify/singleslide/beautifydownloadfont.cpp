/*
 * Turns a service's list of fonts into downloads and sends one signal when the last of them has
 * ended, well or not. The pending table holds what is under way, by download id, and each finished
 * download takes its entry out; an empty table means the round is over. Making fonts usable is a
 * separate step through the static methods, which share one call to the resource service and are
 * not started by a download.
 */
#include "zenpando/beautify/singleslide/beautifydownloadfont.h"

#include "host/addons/kpomraresapplysdk.h"
#include "host/runtime/localpaths.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"
#include "zenpando/web/utils/module_version.h"

#include <QTimer>

namespace
{

using Action = KPomraResApplySDK::FontAction;

// The map is taken by value, so the shared settings can be added to it. Success needs the service,
// an accepted call and "is_ok" in the result.
bool applyFonts(Action action, QVariantMap parameters)
{
    parameters.insert({{"applyAction", int(action)}, {"addRecentFont", true}, {"copyFile", true}});
    QVariantMap result;
    KPomraResApplySDK* service = KPomraResApplySDK::getInstance();
    return service && service->pomraResApply({{"type", "online_font"}}, parameters, result) && result["is_ok"].toBool();
}

} // namespace

BeautifyDownloadFont::BeautifyDownloadFont(QObject* parent)
    : QObject(parent)
{
}

BeautifyDownloadFont::~BeautifyDownloadFont()
{
    // The callbacks hold this object, so its downloads must be given up before it goes.
    cancelFontDownload();
}

QVector<FontDownloadItem> BeautifyDownloadFont::parseFontInfos(const QVariantList& fontInfos)
{
    QVector<FontDownloadItem> items;
    for (const QVariant& info : fontInfos) {
        const QVariantMap font = info.toMap();
        const QString name = font["resource_name"].toString();
        const QString url = font["storage_url"].toString();
        // The name becomes part of a path, so it is checked together with its ending before
        // installedFontPath uses it.
        if (name.isEmpty() || url.isEmpty() || !LocalPaths::plainName(name + ".ttf"))
            continue;
        FontDownloadItem item;
        item.fontName = name;
        item.fontId = font["mb_id"].toLongLong();
        item.args.resourceKind = "cloudfont";
        item.args.moduleName = getModuleBaseName();
        item.args.moduleVersion = getModuleFileVersion();
        item.args.templateId = font["mb_id"].toString();
        item.args.resourceId = font["rid"].toString();
        item.args.md5 = font["md5"].toString();
        item.args.size = font["file_size"].toLongLong();
        item.args.urls = QStringList(url);
        item.args.destinationFile = installedFontPath(name);
        items.append(item);
    }
    return items;
}

QString BeautifyDownloadFont::installedFontPath(const QString& fontName)
{
    // No separator is put between folder and name, so the folder has to end with one.
    return KPomraResApplySDK::fontFolder() + fontName + ".ttf";
}

void BeautifyDownloadFont::beginDownloadFont(const QVector<FontDownloadItem>& items)
{
    // The old round goes first, so that its entries can't delay the end of the new one.
    cancelFontDownload();
    m_downloaded.clear();
    KPomraResNetworkSDK* service = KPomraResNetworkSDK::getInstance();
    for (const FontDownloadItem& item : items)
        if (service)
            m_pending.insert(service->startDownload(
                                 item.args,
                                 [this](const QString& id, const auto&) { onFontDownloadFinished(id, true); }, {},
                                 [this](const QString& id, const auto&) { onFontDownloadFinished(id, false); }),
                             item.fontName);
    logSingleSlideInfo({}, QStringLiteral("real download font num: %1").arg(m_pending.size()));
    // Without a service or items no callback would ever come. The signal waits for the event loop,
    // and with this object as context it is dropped if the object is deleted first.
    if (m_pending.isEmpty())
        QTimer::singleShot(0, this, [this] { emit sigDownlaodFinish({}); });
}

void BeautifyDownloadFont::cancelFontDownload()
{
    if (KPomraResNetworkSDK* service = KPomraResNetworkSDK::getInstance())
        for (const QString& id : m_pending.keys())
            service->cancelDownload(id);
    m_pending.clear();
}

void BeautifyDownloadFont::onFontDownloadFinished(const QString& id, bool ok)
{
    // Failed fonts leave the table too, but not into the answer: of three downloads with one
    // failure, the single signal names two.
    const QString font = m_pending.take(id);
    if (ok)
        m_downloaded.append(font);
    if (!m_pending.isEmpty())
        return;
    logSingleSlideInfo({}, "all font download finish");
    emit sigDownlaodFinish(m_downloaded);
}

bool BeautifyDownloadFont::applyOnlineFont(const QString& fontName, qint64 fontId)
{
    return applyFonts(Action::FontOfName, {{"fontName", fontName}, {"fontID", fontId}});
}

bool BeautifyDownloadFont::applyFontFile(const QString& fontFamily, const QString& fontFilePath)
{
    return applyFonts(Action::FontOfFile, {{"fontFamily", fontFamily}, {"fontFilePath", fontFilePath}});
}

bool BeautifyDownloadFont::installFonts(const QStringList& fonts)
{
    // An empty list answers false without asking the service.
    return !fonts.isEmpty() && applyFonts(Action::FontList, {{"installedFonts", fonts}});
}
