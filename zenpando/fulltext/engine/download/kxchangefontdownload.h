// Makes the fonts of a font group usable for one slide.
#pragma once

#include "host/base/result.h"

#include <QObject>
#include <QVariantMap>

class kxChangeFontDownload : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;

    // The parameters of the command: "font" has the "font_group_id" and its "fonts". With success one of the two ends
    // comes, in a later turn; it takes the place of an earlier start.
    HRESULT start(const QVariantMap& parameters);
    void stop(); // no signal comes any more; others may wait for the same fonts

signals:
    void groupFontDownloadSuccess(int groupId);
    void groupFontDownloadError(int groupId);
    void groupFontDownloadProgress(int groupId, int percent);

private:
    QList<QMetaObject::Connection> m_connections; // to what tells of all groups
};
