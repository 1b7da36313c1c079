// Fetches, unpacks and registers the missing font files of one group at a time.
#pragma once

#include "zenpando/online/downloads/kbeautifymultionlinedataservicebaseex.h"
#include "zenpando/theme/colorsfonts/fontstore.h"

#include <QHash>

namespace internal
{

class CoverFontDownloader : public QObject
{
    Q_OBJECT

public:
    CoverFontDownloader();

    // Another group that is still coming ends with its error. The same one goes on with what it needs now.
    void startGroup(FontGroup& group);
    void stop(); // without a word

signals:
    void fontDownloadProgress(int groupId, int percent);
    // One of the two, when the last file of the group has come or failed.
    void groupDownloadSuccess(int groupId);
    void groupDownloadError(int groupId);

private:
    void onDataSuccess(int fileId);
    void onDataProgress(int percent);
    void endFile(int fileId, bool isThere);

    KBeautifyMultiOnlineDataServiceBaseEx m_service;
    FontGroup* m_group = nullptr;
    QHash<int, FontFile> m_awaited; // by their ids
};

} // namespace internal
