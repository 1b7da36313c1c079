// "Flash Picture" in the ribbon: a drop-down with templates that make a carousel of the slide's pictures.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/kpomracommonwebwidget.h"

class KxPandoFlashPictureWebGalleryCommand : public KPomraCommonCommand<KxGalleryCommand>
{
    Q_OBJECT

public:
    using KPomraCommonCommand<KxGalleryCommand>::KPomraCommonCommand;

    void update() override;
    QWidget* createPocketWidget(QWidget* parent) override;

public slots:
    void showTips();

signals:
    void createExtendedWidgetMessage(); // the gallery opens

protected:
    QWidget* createContentWidget(QWidget* parent) override;
    void onContentWidgetAttached(QWidget* content) override;

private:
    QPointer<QWidget> m_pocket; // the newest button
    bool m_mayShowTips = false; // until that button has led to tip or gallery, or the tip was shown enough
};

class KxPandoFlashPictureWebGalleryView : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    using KBeautifyCommmonWebWidget::closeWindow;
    using KBeautifyCommmonWebWidget::KBeautifyCommmonWebWidget;

    QSize sizeHint() const override;

public slots:
    void closeWindow(); // the popup around it

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
};
