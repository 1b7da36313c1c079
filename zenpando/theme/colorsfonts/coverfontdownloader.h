// Fetches, unpacks and registers the missing font files of one group at a time.
#pragma once

#include "zenpando/online/downloads/kbeautifymultionlinedataservicebaseex.h"

#include <QHash>

struct FontFile;
struct FontGroup;

namespace internal
{

class CoverFontDownloader : public QObject
{
    Q_OBJECT

public:
    CoverFontDownloader();

    void startGroup(FontGroup& group); // the one before hears nothing more
    void stop();

signals:
    void fontDownloadProgress(int groupId, int percent);
    // One of the two, when the last file of the group has come or failed.
    void groupDownloadSuccess(int groupId);
    void groupDownloadError(int groupId);

private slots:
    void onDataSuccess(int fileId);
    void onDataError(int fileId);
    void onDataProgress(int percent);

private:
    void endGroupWhenDone();

    KBeautifyMultiOnlineDataServiceBaseEx m_service;
    FontGroup* m_group = nullptr;
    QHash<int, FontFile*> m_awaited;
};

} // namespace internal
