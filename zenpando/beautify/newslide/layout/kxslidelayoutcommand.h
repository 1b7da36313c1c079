// The button "Layout": its popup shows the slide in the deck's own layouts and in those of templates.
#pragma once

#include "zenpando/web/webgallery.h"

class KxSlideLayoutCommand : public KxBeautifyDocumentWebGalleryRestartCommand
{
    Q_OBJECT

public:
    explicit KxSlideLayoutCommand(KMainWindow* window, QObject* parent = nullptr);

    void update() override;
    QString customTip() const override;
    QString galleryPageUrl() const override;
    void restart() override;

protected:
    KxQuarxWebGalleryView* createGalleryView(QWidget* parent) override;
};
