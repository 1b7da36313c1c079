// The window with the dialog's page; before that with the way of the document to the service.
#pragma once

#include "host/web/kxcommonwebwidget.h"

#include <QTimer>

class KxFullTextBeautifyJsApi;
class KxFullTextUploadFileWidget;
class kxFullBeautifySdkController;

class KxFulltextBeautifyWebView : public ovolite::KxCommonWebDialog
{
    Q_OBJECT
public:
    // The parameters are handed on to the page.
    KxFulltextBeautifyWebView(QWidget* parent, const QString& pageUrl, const QVariantMap& parameters);

    static QSize sizeOn(const QSize& screen); // both in pixels at 96 dots an inch

    KxFullTextUploadFileWidget* uploadPage() const { return m_uploadPage; }
    void loadPage(kxFullBeautifySdkController* controller); // again after a failure
    bool isPageShown() const { return m_isPageShown; }

signals:
    void uploadFileRetry();
    void pageShown();

private:
    const QString m_pageUrl;
    const QVariantMap m_parameters;
    QPointer<kxFullBeautifySdkController> m_controller;
    KxFullTextUploadFileWidget* m_uploadPage;
    QTimer m_patience; // with a page that doesn't come
    bool m_isPageShown = false;
};
