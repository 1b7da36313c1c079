// Icons are known by their ids. The service tells their files, which come together with the template's.
#include "zenpando/scene/numbers/knumdiagramdataservice.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonArray>
#include <QUrl>

namespace
{

// Empty when there is no key to sign with.
QByteArray questionFor(const QString& iconId)
{
    // QVariantMap keeps its keys sorted, so the form always runs app_id, client_type,
    // is_filter_storage_url, mb_id, and then sig, which is made from the others. The signature
    // covers the plain values; percent-encoding is applied only when the form is written.
    const QVariantMap values{{QStringLiteral("app_id"), QStringLiteral("xa_gvdqgzy")},
                             {QStringLiteral("client_type"), QStringLiteral("dl")},
                             {QStringLiteral("is_filter_storage_url"), QStringLiteral("1")},
                             {QStringLiteral("mb_id"), iconId}};
    const QString signature = makeRequestSig(values, signingConstant(SigningConstant::Icon));
    if (signature.isEmpty())
        return {};
    QByteArray form;
    for (auto value = values.begin(); value != values.end(); ++value)
        form += value.key().toUtf8() + '=' + QUrl::toPercentEncoding(value->toString()) + '&';
    return form + "sig=" + signature.toUtf8();
}

// By the numbers' ids.
QMap<QString, NumIconInfo> iconsShownOn(_Slide& slide, const QString& diagramKey)
{
    QMap<QString, NumIconInfo> icons;
    const QVariantMap info = KBeautifyOperations::instance().numDiagramItemInfoOfSlide(slide, diagramKey);
    for (const QVariant& item : info.value(QStringLiteral("num")).toList())
        for (const QVariant& entry : item.toMap().value(QStringLiteral("numValues")).toList()) {
            const QVariantMap number = entry.toMap();
            // A number listed twice ends up with the later icon. One without an icon still gets an
            // entry with an empty id: addIcon drops it, while iconsOtherThanOn counts it as being
            // on the slide.
            NumIconInfo& icon = icons[number.value(QStringLiteral("numid")).toString()];
            icon.iconId = number.value(QStringLiteral("iconid")).toString();
            icon.iconType = number.value(QStringLiteral("icontype")).toString();
        }
    return icons;
}

} // namespace

void KNumDiagramDataService::addIcon(const QString& key, const NumIconInfo& icon)
{
    // Entries without a key or an id are dropped here, so callers needn't check. Each icon lies on
    // the heap, so its file record keeps its address when the vector grows.
    if (!key.isEmpty() && !icon.iconId.isEmpty())
        m_icons.push_back(std::make_unique<WantedIcon>(WantedIcon{key, icon, {}}));
}

void KNumDiagramDataService::addIconsIn(const QVariantList& items)
{
    for (const QVariant& entry : items) {
        const QVariantMap item = entry.toMap();
        addIcon(item.value(QStringLiteral("itemIconUnitID")).toString(),
                {item.value(QStringLiteral("itemIconID")).toString(), {}, {}, {}, true});
        const QStringList ids = item.value(QStringLiteral("iconIDs")).toStringList();
        const QStringList keys = item.value(QStringLiteral("numIDs")).toStringList();
        // Ids and keys are paired by position, and only if there are equally many: "iconIDs" 7, 8
        // with "numIDs" a, b gives 7 to a and 8 to b, but with a third key none is added.
        for (int i = 0; ids.size() == keys.size() && i < ids.size(); ++i)
            addIcon(keys[i], {ids[i], {}, {}, {}, false});
    }
}

void KNumDiagramDataService::addIconsOf(_Slide& slide)
{
    // m_diagramKey must already name the diagram. These icons carry their type, while those from
    // addIconsIn leave it empty, which iconsOtherThanOn takes as fitting any type.
    const QMap<QString, NumIconInfo> shown = iconsShownOn(slide, m_diagramKey);
    for (auto icon = shown.begin(); icon != shown.end(); ++icon)
        addIcon(icon.key(), *icon);
}

void KNumDiagramDataService::requestIconInfos()
{
    m_fetchAgain = [this] { requestIconInfos(); };
    const QString name = QStringLiteral("bulkFetchIconDownloadInfo");
    const QString url =
        getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QStringLiteral("/proxy/dapi-kelpi/mb.php/meta/get"));
    // Ends what is still running before the pointer is overwritten, so that late replies don't mix
    // with the new ones.
    cancelDownload();
    m_multiDownloadTasks = new KMultiDownloadTasks(name, this);
    // One request for each icon, as a question holds a single id.
    for (const auto& wanted : m_icons) {
        const QByteArray question = questionFor(wanted->icon.iconId);
        // Nothing has been run yet at this point, so one question that can't be signed ends the
        // whole request before anything is sent.
        if (question.isEmpty()) {
            cancelDownload();
            return queueFailure();
        }
        KDownloadParams request;
        request.setUrl(url);
        request.setOperation(KDownloadParams::Post);
        request.setTag(name);
        request.setHeader(QStringLiteral("Content-Type"), QStringLiteral("application/x-www-form-urlencoded"));
        request.setUploadData(question);
        m_multiDownloadTasks->append(KDownloadMgr::defaultInstance()->createTask(request));
    }
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onSuccess, this,
            [this](TASKID, const QString&, const QByteArray& reply) { onIconInfo(reply); });
    connect(m_multiDownloadTasks, &KMultiDownloadTasks::onError, this,
            [this](TASKID id, const KDownloadErrorInfo& error) {
                if (!goesOnWithoutIcons())
                    onMultiDownloadRequestError(id, error);
            });
    // Run only after both signals are connected, so that no reply is missed.
    m_multiDownloadTasks->run();
}

void KNumDiagramDataService::onIconInfo(const QByteArray& reply)
{
    const TemplateAnswer answer = getDataValueByParseJson(reply);
    // A refusal ends the request, unless the icons are the diagram's own and can be done without.
    if (answer.isRefused())
        return goesOnWithoutIcons() ? void() : refuse(answer);
    // Matched by id, since replies can come in any order and several numbers may want the same
    // icon. An icon that the reply doesn't name keeps an empty address, and icons() leaves it out.
    for (const QJsonValue entry : answer.data.toArray())
        for (const auto& wanted : m_icons)
            if (wanted->icon.iconId == entry["id"].toString())
                setFile(wanted->file, entry["storage_url"].toString(), entry["filesize"].toString(),
                        entry["md5"].toString(), {});
    // Each reply gets here, but only the last one starts the template, so that all addresses are
    // known by then.
    if (isAllTaskDone())
        fetchTemplate();
}

// The template mostly brings the same ones.
bool KNumDiagramDataService::goesOnWithoutIcons()
{
    if (!m_request.keepsIcons)
        return false;
    m_request.lacksIcons = true;
    cancelDownload();
    // Addresses that did arrive are dropped as well: either all icons are had or none. The flag
    // above is set first, as icons() needs it to list them without an address.
    for (const auto& wanted : m_icons)
        wanted->file.url.clear();
    fetchTemplate();
    return true;
}

QMap<QString, NumIconInfo> KNumDiagramDataService::icons() const
{
    QMap<QString, NumIconInfo> icons;
    for (const auto& wanted : m_icons) {
        // An icon without an address is normally left out. When lacksIcons is set, none has one,
        // and all are listed so that their ids can still be compared with the slide's.
        if (wanted->file.url.isEmpty() && !m_request.lacksIcons)
            continue;
        NumIconInfo icon = wanted->icon;
        icon.path = wanted->file.localPath;
        // A key that was added twice keeps the later icon.
        icons.insert(wanted->key, icon);
    }
    return icons;
}

// Pictures and drawn figures don't take each other's places.
QMap<QString, NumIconInfo> KNumDiagramDataService::iconsOtherThanOn(_Slide& slide) const
{
    // Say the slide shows icon 7 of type x for number a. A known icon 9 for a is taken if its type
    // is x or empty, and left out if it is y. Icon 7 again is left out, as is an icon for a number
    // that the slide doesn't have.
    const QMap<QString, NumIconInfo> shown = iconsShownOn(slide, m_diagramKey);
    QMap<QString, NumIconInfo> others;
    const QMap<QString, NumIconInfo> known = icons();
    for (auto icon = known.begin(); icon != known.end(); ++icon)
        if (const NumIconInfo there = shown.value(icon.key());
            shown.contains(icon.key()) && icon->iconId != there.iconId &&
            (icon->iconType.isEmpty() || icon->iconType == there.iconType))
            others.insert(icon.key(), *icon);
    return others;
}
