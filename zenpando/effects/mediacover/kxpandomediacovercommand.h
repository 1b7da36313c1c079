// "Video Cover": a drop-down with styles for the cover of the selected video.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/kpomracommonwebwidget.h"

class KxPandoMediaCoverCommand : public KxBeautifyCacheCommand<KxGalleryCommand>
{
    Q_OBJECT

public:
    using KxBeautifyCacheCommand<KxGalleryCommand>::KxBeautifyCacheCommand;

    void update() override;
    static QString dropdownUrl();

protected:
    QWidget* createContentWidget(QWidget* parent) override;
};

class KxPandoMediaCoverWebView : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    using KBeautifyCommmonWebWidget::KBeautifyCommmonWebWidget;

public slots:
    void onCloseMediaCoverCommand(); // the popup closes
    void onTimeout();                // nobody has opened it for long

signals:
    void closeMediaCoverCommand();

protected:
    void hideEvent(QHideEvent* event) override;
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
};
