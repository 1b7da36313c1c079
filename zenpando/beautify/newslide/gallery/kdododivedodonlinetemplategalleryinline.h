/*
 * Declares the ribbon widget for the designs; tileRect is made public because the command places
 * its preview under the hovered tile.
 */
#pragma once

#include "host/shell/kgalleryinline.h"

class KDododIvedodOnlineTemplateInlineCommand;

class KDododIvedodOnlineTemplateGalleryInline : public KGalleryInline
{
    Q_OBJECT

public:
    KDododIvedodOnlineTemplateGalleryInline(KDododIvedodOnlineTemplateInlineCommand& command, QWidget* parent);

    using KGalleryInline::tileRect;

public slots:
    void setButtonState(bool enabled);

protected:
    void showEvent(QShowEvent* event) override;
};
