// The pane of the special edition.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KxBeautifySingleTpWebWidgetVy : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    explicit KxBeautifySingleTpWebWidgetVy(QWidget* parent);
    void init(const QString& url, const QString& appId, bool visible = true, int apiFlag = 0) override;

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
};

class KxBeautifySinglePaneVy : public QWidget
{
    Q_OBJECT

public:
    explicit KxBeautifySinglePaneVy(QWidget* parent);
};
