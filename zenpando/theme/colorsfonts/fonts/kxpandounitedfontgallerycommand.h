// "United Font" in the ribbon: a drop-down with pairs of fonts for the deck.
#pragma once

#include "zenpando/theme/colorsfonts/schemegallery.h"

class KxPandoUnitedFontGalleryCommand : public SchemeGalleryCommand
{
    Q_OBJECT

public:
    KxPandoUnitedFontGalleryCommand(KMainWindow* window, QObject* parent);

    QString customTip() const override;

protected:
    bool canBeUsed() const override;
    QWidget* createContentWidget(QWidget* parent) override;
};

class kxPandoUnitedFontGalleryView : public SchemeGalleryPage
{
    Q_OBJECT

public:
    kxPandoUnitedFontGalleryView(KCommand* command, QWidget* parent);

    QSize sizeHint() const override; // by the width of the main window

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
};
