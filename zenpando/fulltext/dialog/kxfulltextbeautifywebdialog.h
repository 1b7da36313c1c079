// Lies dim over the main window while the page works on the document, so that nobody changes it meanwhile. It owns the
// page's window and the document's side of it, and goes with either.
#pragma once

#include "zenpando/fulltext/dialog/kxfulltextbeautifywebview.h"
#include "zenpando/fulltext/window/fulltext_entries.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QWidget>

class kxFullBeautifySdkController;

class KxFulltextBeautifyWebDialog : public QWidget
{
    Q_OBJECT
public:
    KxFulltextBeautifyWebDialog(QWidget* parent, FullTextTab tab, const QVariantMap& parameters);
    ~KxFulltextBeautifyWebDialog() override;

    KxFulltextBeautifyWebView* webView() const { return m_view; }
    void start(); // the document's way to the service

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    void upload();
    void onUploadDocFinished(const QString& key);
    void onUploadFileProgress(qlonglong total, qlonglong done);
    void onDocumentRemoved();

    QPointer<KxFulltextBeautifyWebView> m_view;
    kxFullBeautifySdkController* m_controller;
    QElapsedTimer m_openTime;
    bool m_wasPageShown = false;
};
