/*
 * Writes pictures for the page under random names into a temporary folder of its own and answers
 * with their addresses, encoding them on a worker.
 */
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonjsapi.h"

#include "host/runtime/folders.h"

#include <QUuid>

namespace
{

QString newName()
{
    return QUuid::createUuid().toString(QUuid::Id128);
}

} // namespace

KxBeautifyFullCommonJsApi::KxBeautifyFullCommonJsApi(const QString& folderName, KxWebViewContainer* container,
                                                     QWidget* pageWidget)
    : KxWebViewJsApiBase(container, pageWidget)
    , m_pictures(ovrt::dirs::temporary() + folderName + newName())
{
}

Future<QString> KxBeautifyFullCommonJsApi::saveImageAsync(const QImage& image, const QString& format)
{
    const bool isKnown = format == QLatin1String("png") || format == QLatin1String("jpeg");
    // Refused before any work starts; the caller gets the same empty address as after a failed
    // save.
    if (image.isNull() || !isKnown)
        return Future<QString>::resolved({});
    const QString name = newName() + '.' + format;
    const QString path = m_pictures.folder() + '/' + name;
    // The worker has copies of all it needs and doesn't touch this object.
    return runOnWorker([image, path, format] { return image.save(path, format.toLatin1()); })
        .then(this, [this, name](bool ok) { return ok ? m_pictures.addressOf(name) : QString(); });
}
