// The gallery with diagrams for the selected text: beside a text, and as a drop-down in the ribbon.
#pragma once

#include "zenpando/web/webgallery.h"

class KxPandoTxToDgmWebGalleryCommand : public KxBeautifyDocumentWebGalleryRestartCommand
{
    Q_OBJECT

public:
    KxPandoTxToDgmWebGalleryCommand(KMainWindow* window, QObject* parent);

    void update() override; // shows for a text that can become a diagram
    QString galleryPageUrl() const override;
    void restart() override { emit reloadWebView(); }

protected:
    KxQuarxWebGalleryView* createGalleryView(QWidget* parent) override;
    bool m_isInRibbon = false;
};

class KxPandoTxToDgmLockCommand : public KxPandoTxToDgmWebGalleryCommand
{
    Q_OBJECT

public:
    KxPandoTxToDgmLockCommand(KMainWindow* window, QObject* parent);

    void update() override; // stays in its place, off where it can't work
    QWidget* createPocketWidget(QWidget* parent) override;

signals:
    void menuButtonPopUp();
};
