// The page of designed tables. It hears when it comes ("notifyDisplay") and goes ("notifyHidden").
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

#include <QElapsedTimer>

class KxOnlineGalleryTableWebView : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    using KPomraCommonWebWidget::KPomraCommonWebWidget;

    virtual QSize contentSize() const; // at most the main window
    QSize sizeHint() const override { return contentSize(); }

public slots:
    void onUpdateWidgetSize() { setFixedSize(contentSize()); }
};

class kxPandoOnlineGalleryTableWebView : public KxOnlineGalleryTableWebView
{
    Q_OBJECT

public:
    explicit kxPandoOnlineGalleryTableWebView(QWidget* parent);

    QSize contentSize() const override;

signals:
    void pageShown();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;

private:
    void onLoadFinished(bool ok);

    bool m_pageVisible = false;
};

// Reports how long the user has looked at it.
class KxPandoOnlineGalleryTableReporter : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QElapsedTimer m_shown;
};
