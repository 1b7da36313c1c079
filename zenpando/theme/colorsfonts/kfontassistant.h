// Makes the fonts of a font group usable: missing files are fetched into a folder of the user's and registered with the
// application. It also writes a group's fonts into slides that have not been recognised.
#pragma once

#include "host/base/result.h"
#include "zenpando/theme/colorsfonts/coverfontdownloader.h"
#include "zenpando/theme/colorsfonts/fontstore.h"

#include <QVariantList>

class QNetworkReply;
class _Presentation;
class _Slide;

class KFontAssistant : public QObject
{
    Q_OBJECT

public:
    KFontAssistant();

    static QString hiddenFontsDir(); // ends with "/"; made when missing

    // Each font is a map: "id", "name", "file_url", "font_type", "use_type", perhaps "md5". They take the place of
    // those that the group had. With nothing to fetch the success comes before this returns, and for a name that no
    // file can have the error. The result is {"is_ok", "need_download"}.
    int downloadGroupFonts(int groupId, const QVariantList& fonts, QString* resultJson = nullptr);
    void stop(); // the group stays pending, and says nothing more

    const FontGroup* group(int groupId) const { return m_store.findGroup(groupId); } // or null

    // Into the slide, or into all masters, layouts and slides. The caller opens the step.
    HRESULT applyGroupFontsToSlide(int groupId, _Slide* slide, _Presentation* presentation, bool wholePresentation);

public slots:
    void onFinished(QNetworkReply* reply); // a list of links, each of which becomes a group

signals:
    void fontDownloadProgress(int groupId, int percent);
    void groupFontDownloadSuccess(int groupId);
    void groupFontDownloadError(int groupId); // the group's other files have come; it can be asked for again

private:
    static bool record(FontGroup& group, const QVariantMap& font); // false for an unsafe name
    void startNextLink();

    FontStore m_store;
    internal::CoverFontDownloader m_downloader;
    QList<int> m_waitingLinks;
};
