/*
 * Fills the tiles of the strip with themes and applies the one that is clicked. The model asks a
 * runner for the list and hands each theme to the tile of the same index; the tile then finds its
 * cover on disk or downloads it. A tile's status decides what is drawn and what a click does: ask
 * for the list again, load the cover again or apply the theme. Applying may first need a sign-in,
 * and then goes through the settings store either directly or as a one-click change. Clicks and
 * hovers are reported with a common set of fields.
 */
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinemodel.h"

#include "host/addons/kpomraaccount.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/localpaths.h"
#include "host/shell/kcommand.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinelistrunner.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/theme/oneclick/ioneclickthemeservice.h"
#include "zenpando/theme/oneclick/ithemeschedule.h"
#include "zenpando/theme/oneclick/theme_records.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDateTime>
#include <QDir>
#include <QPainter>
#include <QPainterPath>

using namespace BEAUTIFYDOCUMENT;
using Status = KxPandoChangeThemeInlineItem::Status;

namespace
{

constexpr int TileCount = 16;
// Stands in when a theme carries no numeric "moban_type".
constexpr int UnknownTemplateKind = 3;
constexpr int SuffixLength = 4; // ".jpg"

QVariantMap commonEventFields(const QString& entrance)
{
    return {{"first_entry", entrance},
            {"is_login", isUserSignedIn()},
            {"func_version", ovrt::info::version()},
            {"event_time", QDateTime::currentDateTime().toString("yyyy-MM-dd hh::mm:ss")}};
}

void postThemeEvent(const char* name, const QVariantMap& fields)
{
    slide_theme::CollectDcInfo(fields).postEvent(QLatin1String(name));
}

} // namespace

KxPandoChangeThemeInlineModel::KxPandoChangeThemeInlineModel(KCommand& command)
    : KGalleryAbstractModel(&command)
    , m_command(command)
{
}

// Counts what is already there, so a second call adds nothing. The tiles exist before any list
// comes and are filled again in place, never replaced.
bool KxPandoChangeThemeInlineModel::prepareItems()
{
    while (count() < TileCount)
        addElement(new KxPandoChangeThemeInlineItem(*this));
    return true;
}

KxPandoChangeThemeInlineItem* KxPandoChangeThemeInlineModel::tile(int index) const
{
    return qobject_cast<KxPandoChangeThemeInlineItem*>(element(index));
}

void KxPandoChangeThemeInlineModel::requestThemeList()
{
    // The old runner is cut off before it is released, so a late answer cannot overwrite the tiles
    // after the new one.
    if (m_listRunner) {
        m_listRunner->disconnect(this);
        m_listRunner->release();
    }
    m_listRunner = new KxPandoChangeThemeInlineListRunner(placement().position, this);
    connect(m_listRunner, &KxRunnerBase::done, this, [this](RunnerResult result, const QJsonDocument& reply) {
        const bool hasCome = result == RunnerResult::Success;
        const QJsonArray themes = hasCome ? KxPandoChangeThemeInlineListRunner::itemsOf(reply) : QJsonArray();
        for (int index = 0; index < count(); ++index) {
            // The status must be set before the data. A cover already on disk makes the tile Ready
            // inside setThemeData, and setting ListReceived afterwards would undo that and drop a
            // download just begun. With 10 themes for 16 tiles, the last 6 stay at ListReceived
            // and offer a retry. A refusal that arrives as a success leaves all of them so.
            tile(index)->setStatus(hasCome ? Status::ListReceived : Status::ListFailed);
            if (index < themes.size())
                tile(index)->setThemeData(themes[index].toObject());
        }
    });
    // Comes after the connection, as a kept list is delivered inside this call.
    m_listRunner->start();
}

void KxPandoChangeThemeInlineModel::onPostItemActStateMsg(int index) const
{
    if (const KxPandoChangeThemeInlineItem* item = tile(index))
        postThemeEvent("pomra_changetheme_hover", item->buildThemeItemEvent());
}

void KxPandoChangeThemeInlineModel::onPostextendButtonClickedMsg() const
{
    QVariantMap fields = commonEventFields(placement().stripEntrance);
    fields.insert("pre_klm", "pomra_changetheme.classpage.exhibitionstand.drop_down_button[button]");
    postThemeEvent("pomra_changetheme_click", fields);
}

// --- a tile ---

KxPandoChangeThemeInlineItem::KxPandoChangeThemeInlineItem(KxPandoChangeThemeInlineModel& model)
    : m_model(model)
{
}

// A change of status also ends the tile's download, so the cover of an earlier theme cannot arrive
// on a later one.
void KxPandoChangeThemeInlineItem::setStatus(Status status)
{
    delete m_download;
    m_status = status;
    m_model.update();
}

void KxPandoChangeThemeInlineItem::setThemeData(const QJsonObject& theme)
{
    m_theme = theme;
    // Empty addresses are left out, so the first entry can serve as a cover and the joined text
    // has no gaps.
    m_previewUrls.clear();
    for (const QJsonValue preview : theme["preview_urls"].toArray())
        if (const QString url = preview["image_url"].toString(); !url.isEmpty())
            m_previewUrls.append(url);
    loadThumbnail();
}

void KxPandoChangeThemeInlineItem::loadThumbnail()
{
    // The const access matters: on a changeable object, looking up a missing key would insert it.
    const QString cover = std::as_const(m_theme)["theme_mb_data"]["cover_pic"].toString();
    const QString url = cover.isEmpty() ? m_previewUrls.value(0) : cover;
    const QString name = url.section('/', -1);
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    // Leaving here keeps the status as it was. A tile fresh from the list therefore stays at
    // ListReceived, and a click on it asks for the whole list again. The length check makes sure
    // something is left of the name once the suffix is cut.
    if (name.size() <= SuffixLength || !LocalPaths::plainName(name) || !manager)
        return;
    const QString folder = getOnlineTemplateCacheDir() + "online/";
    QDir().mkpath(folder);
    // A cover named ab12.jpg is kept as ab12_ds.png. A file found there is used without any
    // request.
    const QString path = folder + name.chopped(SuffixLength) + "_ds.png";
    if (QFile::exists(path))
        return takeThumbnail(path);

    // Has to come before the new task is made, since setStatus deletes the download the tile
    // holds.
    setStatus(Status::CoverComing);
    KDownloadParams params;
    // The service is asked for a picture six times the tile's width and height: 468 by 264 for 78
    // by 44, before scaling.
    params.setUrl(url + QStringLiteral("/%1x%2.png").arg(scaled(468)).arg(scaled(264)));
    params.setSavePath(path);
    m_download = new KDownloadTask(this);
    m_download->attach(manager->createTask(params), manager);
    connect(m_download, &KDownloadTask::onSuccess, this, [this, path] { takeThumbnail(path); });
    connect(m_download, &KDownloadTask::onError, this, [this] { setStatus(Status::CoverFailed); });
    m_download->run();
}

void KxPandoChangeThemeInlineItem::takeThumbnail(const QString& path)
{
    m_thumbnail = QImage(path);
    // A file that cannot be read as a picture is removed, or the next try would find it on disk
    // and fail again without downloading.
    if (m_thumbnail.isNull())
        QFile::remove(path);
    setStatus(m_thumbnail.isNull() ? Status::CoverFailed : Status::Ready);
}

QSize KxPandoChangeThemeInlineItem::itemSize() const
{
    return {scaled(78), scaled(44)};
}

void KxPandoChangeThemeInlineItem::drawItem(QPainter& painter, const QRect& rect, bool isHovered) const
{
    // The margin leaves room for the hover line: a pen of scaled(2) is centred on the outline and
    // reaches scaled(1) beyond it, just to the edge of the tile.
    const QRect place = rect.adjusted(scaled(1), scaled(1), -scaled(1), -scaled(1));
    const QPainterPath outline = KDrawHelper::getBoundPath(place, scaled(4));
    const QColor accent = KDrawHelper::getColorFromTheme("CommonThemePalette", "kd-color-line-brand");
    if (m_status == Status::Ready) {
        // Scaling to device pixels keeps the cover sharp on dense screens. A place of 76 by 42 at
        // a ratio of 2 needs 152 by 84.
        const QSize pixels = place.size() * painter.device()->devicePixelRatioF();
        painter.setClipPath(outline);
        painter.drawImage(place, m_thumbnail.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        // Clipping ends before the line is drawn, as it would cut off the line's outer half.
        painter.setClipping(false);
        painter.strokePath(outline, QPen(commonColor("line"), scaled(1)));
    } else {
        painter.fillPath(outline, commonColor("hover"));
    }

    // ListReceived counts as a failure here, because a tile that got a usable cover address has
    // moved on from it. A tile still waiting shows only the plain fill.
    if (m_status == Status::ListFailed || m_status == Status::ListReceived || m_status == Status::CoverFailed) {
        QFont font = painter.font();
        font.setUnderline(isHovered);
        painter.setFont(font);
        painter.setPen(accent);
        painter.drawText(place, Qt::AlignCenter, tr("retry"));
    } else if (isHovered) {
        painter.strokePath(outline, QPen(accent, scaled(2)));
    }
}

// In the window that a change of theme has.
static void tellFailure()
{
    const std::unique_ptr<slide_theme::IThemeSchedule> schedule = slide_theme::createThemeSchedule(0);
    schedule->show(false);
    schedule->showFailed();
}

// A tile whose cover is still coming falls through to applying, since its theme is already known.
// In Created no list has come yet, so there is nothing to do.
void KxPandoChangeThemeInlineItem::clicked()
{
    if (m_status == Status::Created)
        return;
    if (m_status == Status::CoverFailed)
        return loadThumbnail();
    if (m_status == Status::ListFailed || m_status == Status::ListReceived)
        return m_model.requestThemeList();

    KPomraAccount* account = getPomraAccount();
    // The sign-in is skipped when there is no account service, when the user is signed in, or when
    // the one-click entrance is enabled for this placement.
    if (!account || account->isSignedIn() || isOneKeyEntranceEnabled(m_model.placement().decorate("booth")))
        return applyTheme();
    // The answer may come much later. By then the tile may be gone or another presentation active,
    // and the theme must not land on a document the user did not choose. The callback alone does
    // not prove a sign-in, so that is asked again.
    account->signIn({}, [self = QPointer(this), documentId = getActivePresentationId()] {
        if (!self || getActivePresentationId() != documentId)
            return;
        if (isUserSignedIn())
            self->applyTheme();
        else
            tellFailure();
    });
}

void KxPandoChangeThemeInlineItem::applyTheme()
{
    const ThemePlacement placement = m_model.placement();
    const QString oneKey = placement.decorate("booth");
    const bool isOneClick = isOneKeyEntranceEnabled(oneKey);
    // Reported before the checks below, so a click that is then refused still counts.
    postClick(isOneClick);

    _Presentation* presentation = getActivePresentation();
    ChangeThemeSettingsStore* store = changeThemeSettingsStore();
    if (!store || isThemeChangeRefused(presentation))
        return;
    const int fileType = m_theme.value("file_type").toInt();
    // Without one-click the store gets only the name, id and file type; the other way also passes
    // the kind and both entrances.
    if (!isOneClick)
        return store->applyById(*presentation,
                                {{"resource_name", tip()}, {"resource_id", resourceId()}, {"file_type", fileType}});
    const int kind = m_theme.value("moban_type").toInt(UnknownTemplateKind);
    store->beginOneClick(true, placement.stripEntrance)
        ->changeSpecifiedTheme({resourceId(), -1, tip(), kind, {}, {}}, fileType, {{"second_entry", oneKey}});
}

QVariantMap KxPandoChangeThemeInlineItem::buildThemeItemEvent() const
{
    const QString entrance = m_model.placement().stripEntrance;
    QVariantMap fields = commonEventFields(entrance);
    // The common fields are taken first and these are added to them. Both page counts are the
    // number of slides in the active presentation.
    fields.insert({{"resource_id", resourceId()},
                   {"resource_type", m_theme["resource_type"].toString()},
                   {"file_type", m_theme["file_type"].toInt()},
                   {"resource_name", tip()},
                   {"plugin_version", KDcInfoCDetail::getVersion()},
                   {"element_type", "resource"},
                   {"element_name", "resource"},
                   {"pre_klm", QStringLiteral("pomra_changetheme.classpage.%1.resource[resource]").arg(entrance)},
                   {"total_pages", getActivePresentationSlideCount()},
                   {"apply_pages", getActivePresentationSlideCount()}});
    return fields;
}

// Takes the fields a hover sends and adds the act, so the two events can be compared;
// "preview_type" is present only for one-click.
void KxPandoChangeThemeInlineItem::postClick(bool isOneClick) const
{
    QVariantMap fields = buildThemeItemEvent();
    fields.insert("act", "download");
    if (isOneClick)
        fields.insert("preview_type", "beautifypreview");
    postThemeEvent("pomra_changetheme_click", fields);
}
