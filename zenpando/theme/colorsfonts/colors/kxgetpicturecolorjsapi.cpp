/*
 * Serves the page that takes a colour scheme from a picture. The presentation's pictures go out in
 * slices: a request goes to PictureDataHelper, whose requestFinish leads to sendPictureData. A
 * local file is chosen in a dialog and answered with a short result, and its bytes follow in a
 * separate message. m_documentId remembers the active presentation, so that the list is reset and
 * the page told when another becomes active.
 */
#include "zenpando/theme/colorsfonts/colors/kxgetpicturecolorjsapi.h"

#include "host/drawing/pictureheader.h"
#include "host/runtime/jsonhelper.h"
#include "host/shell/kmainwindow.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/kxscenebeautifynotifyfilter.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/web/utils/file_dialogs.h"

#include <QFileInfo>

namespace
{
constexpr qint64 LargestPicture = 10 * 1024 * 1024;
}

KxGetPictureColorJsApi::KxGetPictureColorJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxGenerateColorAbstractJsApi(container, pageWidget)
    , m_pictures(new picture_data::PictureDataHelper(this))
    , m_documentId(BEAUTIFYDOCUMENT::getActivePresentationId())
{
    using Notices = KxSceneBeautifyNotifyFilter;
    connect(m_pictures, &picture_data::PictureDataHelper::requestFinish, this,
            &KxGetPictureColorJsApi::sendPictureData);
    if (const Notices* notices = ZenPandoManager::instance()->getSceneBeautifyNotifyFilter())
        connect(notices, &Notices::itemActivation, this, [this] {
            // Queued, so the active presentation is looked up after the activation has been
            // handled.
            QMetaObject::invokeMethod(this, &KxGetPictureColorJsApi::onDocumentChange, Qt::QueuedConnection);
        });
}

// The page counts when it is shown: the presentation may have changed since.
void KxGetPictureColorJsApi::getPictureCount(KxWebViewJSContext& context)
{
    m_pictures->reset();
    setResult(context, QVariantMap{{"count", m_pictures->pictures().size()}});
}

void KxGetPictureColorJsApi::getSelectPicture(KxWebViewJSContext& context)
{
    // A missing "limit" reads as 0 and is ignored, whereas a missing "offset" means the start.
    if (const int limit = context.getValue("limit").toInt(); limit > 0)
        m_pictures->requestPictures(context.getValue("offset").toInt(), limit);
}

void KxGetPictureColorJsApi::sendPictureData(int offset, int limit)
{
    QVariantList sent;
    const QVector<picture_data::Picture>& list = m_pictures->pictures();
    // With 12 pictures, offset 8 and limit 5, entries 8 to 11 go out and the reported "offset" is
    // 8 + 4 - 1 = 11. A negative offset, or one past the end, sends empty "data".
    for (int at = offset; at >= 0 && at < list.size() && at - offset < limit; ++at)
        sent.append(QVariantMap{{"title", list[at].title},
                                {"images", QString::fromLatin1(m_pictures->thumbnail(list[at]))},
                                {"group", list[at].group}});
    callbackToJS("notifyGetSelectPicture",
                 JsonHelper::variantMapSerialize(
                     {{"count", list.size()}, {"data", sent}, {"offset", offset + sent.size() - 1}}));
}

void KxGetPictureColorJsApi::getLocalPicture(KxWebViewJSContext& context)
{
    // The page can go away while the file dialog is open, and this object with it; hence the check
    // before anything is queued on it.
    const QPointer<KxGetPictureColorJsApi> self = this;
    const QString sign = context.getValue("sign").toString();
    const QString path = showOpenPictureDialog(false);
    const bool isTooLarge = QFileInfo(path).size() > LargestPicture;
    setResult(context, QVariantMap{{"result", path.isEmpty() ? "finished" : isTooLarge ? "fail" : "success"}});
    if (self && !path.isEmpty() && !isTooLarge)
        QMetaObject::invokeMethod(
            this, [this, path, sign] { sendLocalPicture(path, sign); }, Qt::QueuedConnection);
}

void KxGetPictureColorJsApi::sendLocalPicture(const QString& path, const QString& sign)
{
    QFile file(path);
    QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.read(LargestPicture) : QByteArray();
    if (ovpt::readPictureHeader(bytes).format == "tiff") // pages can't read it
        bytes = BEAUTIFYDOCUMENT::saveImageToBuffer(QImage(path), "png");
    callbackToJS("sendImageData",
                 formatResult(QVariantMap{{"sign", sign}, {"data", QString::fromLatin1(bytes.toBase64())}}));
}

void KxGetPictureColorJsApi::onDocumentChange()
{
    const quint32 id = BEAUTIFYDOCUMENT::getActivePresentationId();
    // Activation alone is no change: going from 3 to 3 returns here, from 3 to 5 goes on. The new
    // id is stored either way.
    if (std::exchange(m_documentId, id) == id)
        return;
    m_pictures->reset();
    callbackToJS("DocChange", {});
}
