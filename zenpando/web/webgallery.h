// Gallery commands whose popup is a page.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommonwebwidget.h"

#include <QPointer>

// The page of a gallery in its popup.
class KxQuarxWebGalleryView : public QWidget
{
    Q_OBJECT

public:
    KxQuarxWebGalleryView(KxGalleryCommand* command, QWidget* parent);

    void setWebWidget(KPomraCommonWebWidget* widget);
    KPomraCommonWebWidget* webWidget() const { return m_webWidget; }
    KxGalleryCommand* command() const { return m_command; }
    void callPageFunction(const QString& function, const QString& text);
    void adjustToDefaultSize(); // the popup around it follows

protected:
    virtual QSize defaultViewSize() const { return {}; } // invalid: whatever the page takes

private:
    QPointer<KxGalleryCommand> m_command;
    QPointer<KPomraCommonWebWidget> m_webWidget;
};

class KxBeautifyDocumentWebGalleryCommand : public KxGalleryCommand
{
    Q_OBJECT

public:
    using KxGalleryCommand::KxGalleryCommand;

    QString pageAddress() const { return m_pageAddress; }
    void setPageAddress(const QString& address) { m_pageAddress = address; }
    void copyProperties(const KCommand& other) override;

private:
    QString m_pageAddress;
};

// One view, made once and moved into each popup.
class KxBeautifyDocumentWebGalleryRestartCommand : public KxBeautifyDocumentWebGalleryCommand
{
    Q_OBJECT

public:
    using KxBeautifyDocumentWebGalleryCommand::KxBeautifyDocumentWebGalleryCommand;
    ~KxBeautifyDocumentWebGalleryRestartCommand() override;

    QWidget* createExtendedWidget(QWidget* parent) override;
    virtual QString galleryPageUrl() const { return pageAddress(); }
    void clearWidget();
    virtual void detachPopupWidget();
    virtual void restart() = 0;

signals:
    void reloadWebView();

protected:
    virtual KxQuarxWebGalleryView* createGalleryView(QWidget* parent) = 0;
    KxQuarxWebGalleryView* view() const { return m_view; }

private:
    QPointer<KxQuarxWebGalleryView> m_view;
};
