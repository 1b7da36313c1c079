// Addresses of the module's pages: local ones ship with it, online ones come from the page server.
#pragma once

#include <QHash>
#include <QString>
#include <QUrl>

enum WebPage : int {
    PageLoadingTemplate = 0,
    PageNetworkError = 1,
    PageNotFound = 2,
    PageLoading = 3,
    PageTemplateDownload = 4,
    PageThemeDownload = 7,
    PageThemeReplaceDownload = 8,
    PageColorsApply = 9,
    PageTemplateDialog = 10, // designs for the whole deck
    PageTemplateInline = 12,
    PageTemplatePreview = 13,
    PageSmartBeautifyPane = 18,
    PageSmartBeautifyFilter = 20,
    PageFullTextBeautify = 21, // followed by the name of its first tab
    PageLocalColors = 27
};

class KWebResourceLocator
{
public:
    static QString resourceDir(); // a file address
    static QString pageUrl(int page); // empty for an unknown number, or without a page server
    // With "lang" and "fallback" where they are absent.
    static QString pageUrlWithLanguage(int page);
};

// The pages of one feature by name. They lie on the page server, below the feature's folder.
class KWebPageRoutes
{
public:
    explicit KWebPageRoutes(const QString& folder)
        : m_folder(folder)
    {
    }

    void setRoute(const QString& name, const QString& path) { m_paths.insert(name, path); }
    QString pageUrl(const QString& name) const; // empty for an unknown one, or without a page server

private:
    QString m_folder;
    QHash<QString, QString> m_paths;
};

QString localWebPageUrl(int page); // empty for online ones

// The error page: kind 1 no network, else not found.
QString makeErrorUrlBuilder(int kind, bool closeButton);

QString getServerAppId();
