// The page of designs beside the slide. Its page API follows the document while it is shown.
#pragma once

#include "zenpando/web/kxpomracommonwebwidget.h"

#include <QVariantMap>

class KxBeautifySingleTpWidget : public KxPomraCommonWebWidget
{
    Q_OBJECT

public:
    using KxPomraCommonWebWidget::KxPomraCommonWebWidget;

    void init(const QString& url, const QString& appId, bool visible = true, int apiFlag = 0) override;
    void takeOpening(const QVariantMap& parameters); // "first_entry": who has opened the pane

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    QString getErrorPage() const override;
    void onLoadedFinished(bool ok) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void setEntrance(const QString& entrance);
};
