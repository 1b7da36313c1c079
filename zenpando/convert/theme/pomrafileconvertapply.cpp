// The way in for other components of the suite: a whole change of theme without a window. It keeps the result.
#include "zenpando/convert/theme/kxdocfileconvertapply.h"

#include "zenpando/web/utils/host_access.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

#include <functional>

using doc_to_theme::FrontDisplayState;
using doc_to_theme::KxDocFileConvertApply;

namespace
{

struct Source {
    QString localPath, cloudFileId, cloudGroupId, cloudFileName;

    QString whatIsWrong() const
    {
        if (!localPath.isEmpty())
            return QFileInfo::exists(localPath)
                       ? QString()
                       : QStringLiteral("Template file '%1' does not exist.").arg(QDir::toNativeSeparators(localPath));
        if (cloudFileId.isEmpty())
            return QStringLiteral("Cloud file ID is empty.");
        if (cloudGroupId.isEmpty())
            return QStringLiteral("Cloud group ID is empty.");
        return cloudFileName.isEmpty() ? QStringLiteral("Cloud file name is empty.") : QString();
    }
};

void later(std::function<void()> call)
{
    QMetaObject::invokeMethod(qApp, std::move(call), Qt::QueuedConnection);
}

} // namespace

// Exactly one of the two is called, once and in a later turn; only without an application it is at once.
extern "C" Q_DECL_EXPORT void
PomraFileConvertApply(QString& localPath, QString& cloudFileId, QString& cloudGroupId, QString& cloudFileName,
                      std::function<void(QString, QString, QString, QString)> onSucceeded,
                      std::function<void(QString, QString, QString, QString, QString)> onFailed)
{
    const Source source{localPath, cloudFileId, cloudGroupId, cloudFileName};
    const auto reportFailure = [source, onFailed](const QString& message) {
        if (onFailed)
            onFailed(source.localPath, source.cloudFileId, source.cloudGroupId, source.cloudFileName, message);
    };
    if (!qApp)
        return reportFailure(QStringLiteral("KxApp is null."));
    if (const QString fault = source.whatIsWrong(); !fault.isEmpty())
        return later([=] { reportFailure(fault); });
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return later([=] { reportFailure(QStringLiteral("Converting failed.")); });

    auto* flow = new KxDocFileConvertApply(*presentation, QStringLiteral("test"), qApp);
    QObject::connect(flow, &KxDocFileConvertApply::sigUpdateCurrentState, flow, [flow](FrontDisplayState state) {
        if (int(state) < 0)
            flow->onStopClicked();
        else if (state == FrontDisplayState::Finished)
            flow->onFrontFinish(true);
    });
    QObject::connect(flow, &KxDocFileConvertApply::sigFinished, flow, [=](bool isDone) {
        flow->deleteLater();
        if (!isDone)
            later([=] { reportFailure(QStringLiteral("Converting failed.")); });
        else if (onSucceeded)
            later(
                [=] { onSucceeded(source.localPath, source.cloudFileId, source.cloudGroupId, source.cloudFileName); });
    });
    if (source.localPath.isEmpty())
        flow->startCloudFile(source.cloudFileId.toLongLong(), source.cloudGroupId.toLongLong());
    else
        flow->startLocalFile(source.localPath, QFileInfo(source.localPath).size());
}
