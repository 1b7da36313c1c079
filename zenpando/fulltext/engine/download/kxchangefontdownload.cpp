/*
 * Passes on what the font assistant tells of all groups, for the one group that was asked for.
 * start() replaces the connections of an earlier call, and the first end to arrive drops them
 * before it is passed on, so success and failure can't both be told.
 */
#include "zenpando/fulltext/engine/download/kxchangefontdownload.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

HRESULT kxChangeFontDownload::start(const QVariantMap& parameters)
{
    constexpr int noGroup = -1;
    const QVariantMap font = parameters.value("font").toMap();
    const int asked = font.value("font_group_id").toInt();
    const QVariantList fonts = font.value("fonts").toList();
    KFontAssistant* assistant = ZenPandoManager::instance()->getFontAssistant();
    if (!assistant || asked == noGroup || fonts.isEmpty())
        return E_FAIL;

    // After the checks, so that a refused start leaves an earlier one running.
    stop();
    const auto tellEnd = [this, asked](auto signal) {
        return [this, asked, signal](int group) {
            // A queued call that was posted before stop() still arrives after the disconnect. The
            // empty list then holds it back.
            if (group != asked || m_connections.isEmpty())
                return;
            stop();
            emit(this->*signal)(group);
        };
    };
    // Queued, since the assistant tells at once when nothing is missing.
    m_connections = {
        connect(assistant, &KFontAssistant::groupFontDownloadSuccess, this,
                tellEnd(&kxChangeFontDownload::groupFontDownloadSuccess), Qt::QueuedConnection),
        connect(assistant, &KFontAssistant::groupFontDownloadError, this,
                tellEnd(&kxChangeFontDownload::groupFontDownloadError), Qt::QueuedConnection),
        connect(assistant, &KFontAssistant::fontDownloadProgress, this, [this, asked](int group, int percent) {
            if (group == asked)
                emit groupFontDownloadProgress(group, percent);
        })};
    assistant->downloadGroupFonts(asked, fonts);
    return S_OK;
}

void kxChangeFontDownload::stop()
{
    // The list is empty before the first disconnect, which is what tellEnd() looks at.
    for (const QMetaObject::Connection& connection : std::exchange(m_connections, {}))
        disconnect(connection);
}
