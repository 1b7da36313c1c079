// "New from Template" in the ribbon, and the button for the next slide in the slide view: a popup with slides of the
// online templates, the deck's own layouts and what was used lately. After each insertion it starts anew.
#pragma once

#include "zenpando/web/webgallery.h"

class KxNewSlideTemplateCommand : public KxBeautifyDocumentWebGalleryRestartCommand
{
    Q_OBJECT

public:
    KxNewSlideTemplateCommand(KMainWindow* window, QObject* parent);

    void update() override;
    bool isExtensible() override;
    QString customTip() const override;
    void restart() override;

protected:
    KxQuarxWebGalleryView* createGalleryView(QWidget* parent) override;
};
