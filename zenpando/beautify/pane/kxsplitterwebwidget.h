// The pane's page, and what stands in its place when it can't be loaded.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KxSmartBeautifyErrorPane : public QWidget
{
    Q_OBJECT

public:
    explicit KxSmartBeautifyErrorPane(QWidget* parent);
    QSize minimumSizeHint() const override { return sizeHint(); }

signals:
    void retryButtonClicked();
};

class KxSplitterWebWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    explicit KxSplitterWebWidget(QWidget* parent);

    // At browserCreated. Its reload() is for the owner to answer, who knows the address.
    void setJsApi(KPomraCommonJsApi* api);
    void setSplitterRect(const QRect& area) { m_splitterRect = area; }

signals:
    void moveSplitter(); // the pointer moves in a drag that began in the page's drag area
    void retryButtonClicked();
    void browserCreated();
    void webSucceed(bool ok);

protected:
    ovolite::KxCommonJsApi* createJsApi() override { return nullptr; }
    void onBrowserCreated() override;
    void onLoadedFinished(bool ok) override;
    void loadErrorPage() override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void onDragWidget();
    void onSetDragArea(const QRect& area);
    void showErrorPane();

    QRect m_splitterRect;
    KxSmartBeautifyErrorPane* m_errorPane = nullptr;
};
