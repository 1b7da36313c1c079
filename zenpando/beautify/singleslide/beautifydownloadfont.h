// Fetches the fonts that a design needs into the user's folder of fonts, and makes them known to the application.
#pragma once

#include "host/net/kpomraresnetworksdk.h"

#include <QHash>
#include <QObject>
#include <QStringList>
#include <QVariantList>

struct FontDownloadItem {
    ovpomraresnetwork::DownloadArgs args;
    QString fontName;
    qint64 fontId = 0;
};

class BeautifyDownloadFont : public QObject
{
    Q_OBJECT

public:
    explicit BeautifyDownloadFont(QObject* parent = nullptr);
    ~BeautifyDownloadFont() override;

    // Ends with the signal, in a later turn. What was under way before is given up.
    void beginDownloadFont(const QVector<FontDownloadItem>& items);
    void cancelFontDownload(); // no signal comes

    // From the list of a service. Fonts without an address, or whose name is no plain file name, are left out.
    static QVector<FontDownloadItem> parseFontInfos(const QVariantList& fontInfos);
    static QString installedFontPath(const QString& fontName);

    // Each makes fonts usable at once, in all open documents. False when that fails.
    static bool applyOnlineFont(const QString& fontName, qint64 fontId); // one that was fetched before
    static bool applyFontFile(const QString& fontFamily, const QString& fontFilePath);
    static bool installFonts(const QStringList& fonts);

signals:
    void sigDownlaodFinish(const QStringList& fonts); // those that have come

private:
    void onFontDownloadFinished(const QString& id, bool ok);

    QHash<QString, QString> m_pending; // fonts by their downloads
    QStringList m_downloaded;
};
