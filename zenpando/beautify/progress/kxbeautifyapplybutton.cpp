/*
 * Fetches the apply button's look from the server, keeps it for the whole process and paints with
 * it. requestLookConfig applies a known look at once or sends a request, whose reply goes through
 * parsing, icon loading and applyLook. The base class stores its look in plainLook, the Ex class
 * in lookTable, and virtual methods let the shared steps work on either. Look colours also need
 * the button's own m_lookValid; until updateLookValid sets it, the base class paints.
 */
#include "zenpando/beautify/progress/kxbeautifyapplybutton.h"

#include "host/net/kpomranetwork.h"
#include "host/net/kpomraresnetworksdk.h"
#include "host/runtime/folders.h"
#include "host/runtime/localpaths.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/service_urls.h"

#include <QFileInfo>
#include <QJsonDocument>
#include <QPainter>
#include <QPainterPath>
#include <QPointer>
#include <QUrlQuery>

#include <map>

namespace
{

const QString ThemeClass = QStringLiteral("KxBeautifyApplyButton");
constexpr int Height = 24;
constexpr int Radius = 4;
constexpr int IconGap = 4;
constexpr int RequestTimeout = 5000;

// Entries are never removed, so running downloads may hold on to them.
ApplyButtonLook plainLook;
// A map leaves its elements in place when others are inserted, so a reference captured by
// loadIconOf stays good.
std::map<int, ApplyButtonLook> lookTable;

// A malformed reply or a missing key ends in empty strings and invalid colours, which isValid()
// rejects, so parsing needs no error path.
ApplyButtonLook parseLook(const QByteArray& reply)
{
    const QJsonValue look = QJsonDocument::fromJson(reply)["data"]["default"]["default"]["default"]["fail"];
    return {.background = QColor(look["btn_color"].toString()),
            .pressed = QColor(look["btn_color_click"].toString()),
            .hover = QColor(look["btn_color_hover"].toString()),
            .text = QColor(look["fontColor"].toString()),
            .iconUrl = look["icon"].toString(),
            .iconFile = {},
            .title = look["title"].toString()};
}

QString lookConfigUrl(const QString& rmsp)
{
    QUrl url(KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/client-mall/api/mall/list_btn_config");
    url.setQuery(QUrlQuery{{"rmsp", rmsp},
                           {"platform", "pc"},
                           {"scene", "beauty"},
                           {"area", "list"},
                           {"resource", ""},
                           {"refresh", "1"},
                           {"quarx-pomra-request-id", KPomraUtils::generateTraceId()}});
    return url.toString(QUrl::FullyEncoded);
}

} // namespace

bool ApplyButtonLook::isValid() const
{
    return background.isValid() && pressed.isValid() && hover.isValid() && text.isValid() && !title.isEmpty();
}

void forgetApplyButtonLooks()
{
    // Looks are emptied in place, not erased. A download that ends later writes its iconFile into
    // an empty look, which stays invalid without colours.
    plainLook = {};
    for (auto& [key, look] : lookTable)
        look = {};
}

KxBeautifyApplyButton::KxBeautifyApplyButton(const QString& rmsp, QWidget* parent)
    : KLiteButton(tr("apply"), parent)
    , m_rmsp(rmsp)
{
    setSizeType(Large);
    applyThemeClass(QStringLiteral("KLiteButton_Status_Highlight"));
    setFixedHeight(scaled(KDrawHelper::getHintFromTheme(ThemeClass, QStringLiteral("height"), Height)));
}

ApplyButtonLook KxBeautifyApplyButton::currentLook() const
{
    return plainLook;
}

QString KxBeautifyApplyButton::rmsp() const
{
    return m_rmsp.isEmpty() ? KPomraUtils::makeRmspValue(getModuleAppTag()) : m_rmsp;
}

void KxBeautifyApplyButton::applyLook(const ApplyButtonLook& look)
{
    if (!look.isValid())
        return;
    if (!look.iconFile.isEmpty())
        setIcon(QIcon(look.iconFile));
    setText(look.title);
    update();
    emit lookApplied();
}

// With a known look, lookApplied is emitted before this returns, so connect to it first. Without
// one, each call sends its own request, even while another is under way.
void KxBeautifyApplyButton::requestLookConfig()
{
    if (currentLook().isValid()) {
        applyLook(currentLook());
        return;
    }
    KPomraNetWork* network = getPomraNetWork();
    if (!network)
        return;
    const auto answered = [self = QPointer(this)](const QByteArray& reply) {
        if (self)
            self->takeLookConfig(reply);
    };
    network->request(
        lookConfigUrl(rmsp()), {}, KPomraNetWork::Get, getModuleBaseName(), getModuleFileVersion(), answered,
        [](const auto&) {}, RequestTimeout);
}

void KxBeautifyApplyButton::takeLookConfig(const QByteArray& reply)
{
    if (!parseLookConfig(reply))
        return;
    // For a shown button m_lookValid isn't touched, so one that has the theme's colours keeps them
    // and takes just title and icon.
    if (isHidden()) // a button doesn't change its colours before the user's eyes
        updateLookValid(currentLook());
    // An icon already on disk is entered into the look here, before applyLook reads it;
    // lookApplied may then be emitted twice.
    loadLookIcons();
    applyLook(currentLook());
}

bool KxBeautifyApplyButton::parseLookConfig(const QByteArray& reply)
{
    const ApplyButtonLook look = parseLook(reply);
    if (look.isValid())
        plainLook = look;
    return look.isValid();
}

void KxBeautifyApplyButton::loadLookIcons()
{
    loadIconOf(plainLook);
}

// Folders and query are dropped: an address ending in a/red.png?v=2 gives red.png. A file found
// under that name isn't fetched again, so a changed icon needs a new name.
QString KxBeautifyApplyButton::iconCachePath(const QString& url)
{
    const QString name = QUrl(url).fileName();
    if (!LocalPaths::plainName(name))
        return {};
    return QStringList{ovrt::dirs::zavuriData(), getModuleAppTag(), "icon", name}.join(ovrt::dirs::separator());
}

// A download ends after this returns and writes through the reference, so sharedLook must be
// plainLook or an entry of lookTable, not a local copy.
void KxBeautifyApplyButton::loadIconOf(ApplyButtonLook& sharedLook)
{
    const QString file = iconCachePath(sharedLook.iconUrl);
    if (file.isEmpty())
        return;
    const auto arrived = [self = QPointer(this), &sharedLook, file] {
        sharedLook.iconFile = file;
        // The file is recorded even if the button is gone, as others share the look. An Ex button
        // may have another key by now, so its current look must name this file.
        if (self && self->currentLook().iconFile == file)
            self->applyLook(sharedLook);
    };
    if (QFileInfo::exists(file)) {
        arrived();
        return;
    }
    KPomraResNetworkSDK* downloads = KPomraResNetworkSDK::getInstance();
    if (!downloads || !makePrivateFolder(QFileInfo(file).path()))
        return;
    ovpomraresnetwork::DownloadArgs download;
    download.urls = QStringList{sharedLook.iconUrl};
    download.destinationFile = file;
    downloads->startDownload(
        download, [arrived](const QString&, const auto&) { arrived(); }, [](const QString&, int) {},
        [](const QString&, const auto&) {});
}

void KxBeautifyApplyButton::drawBackground(QPainter& painter)
{
    // m_lookValid belongs to this button, the look to the process: a look may be known but not yet
    // accepted here, or accepted and since emptied.
    if (!m_lookValid || !currentLook().isValid()) {
        KLiteButton::drawBackground(painter);
        return;
    }
    const ApplyButtonLook look = currentLook();
    const QPainterPath frame = KDrawHelper::getBoundPathF(rect(), KLiteStyle::dpiScaled(Radius));
    painter.fillPath(frame, isDown() ? look.pressed : underMouse() ? look.hover : look.background);
    if (const QColor border = KDrawHelper::getColorFromTheme(ThemeClass, KDrawHelper::Prop_Border); border.isValid())
        painter.strokePath(frame, border);
}

// The look's text colour is readable on the look's ground only.
void KxBeautifyApplyButton::drawText(QPainter& painter)
{
    if (!m_lookValid || !currentLook().isValid()) {
        KLiteButton::drawText(painter);
        return;
    }
    QRect room = prepareTextArea();
    const int iconWidth = icon().isNull() ? 0 : iconSize().width() + scaled(IconGap);
    const QString shown = fontMetrics().elidedText(text(), Qt::ElideRight, room.width() - iconWidth);
    // Centres icon and text as one block. With a room from 0 to 99, 20 for icon and gap and 40 of
    // text, left becomes 49 - 30 = 19 and the text starts at 39.
    room.setLeft(room.center().x() - (iconWidth + fontMetrics().horizontalAdvance(shown)) / 2);
    icon().paint(&painter, QRect(room.left(), room.top(), iconSize().width(), room.height()));
    painter.setPen(currentLook().text);
    painter.drawText(room.adjusted(iconWidth, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter, shown);
}

ApplyButtonLook KxBeautifyApplyButtonEx::currentLook() const
{
    const auto entry = lookTable.find(m_lookKey);
    // find() adds no entry for an unknown key; the empty look returned is invalid, so the base
    // class paints.
    return entry == lookTable.end() ? ApplyButtonLook() : entry->second;
}

bool KxBeautifyApplyButtonEx::parseLookConfig(const QByteArray& reply)
{
    if (const ApplyButtonLook look = parseLook(reply); look.isValid())
        lookTable[0] = look;
    return !lookTable.empty();
}

void KxBeautifyApplyButtonEx::loadLookIcons()
{
    for (auto& [key, look] : lookTable)
        loadIconOf(look);
}
