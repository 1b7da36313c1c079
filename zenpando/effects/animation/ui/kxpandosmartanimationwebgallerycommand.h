// "Smart Animation" in the ribbon: a drop-down with the animations for the selected shapes.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"
#include "zenpando/web/kpomracommonwebwidget.h"

// The framework asks for the button and for the content separately, so a button can exist without
// its page ever being created.
class KxPandoSmartAnimationWebGalleryCommand : public KPomraCommonCommand<KxGalleryCommand>
{
    Q_OBJECT

public:
    KxPandoSmartAnimationWebGalleryCommand(KMainWindow* window, QObject* parent);

    void update() override;
    QWidget* createPocketWidget(QWidget* parent) override;

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& value);

protected:
    QWidget* createContentWidget(QWidget* parent) override;

private:
    // Set from the entry control on construction and by onEntryControlUpdate() afterwards; read in
    // update().
    bool m_isHidden;
};

// Declaring closeWindow() would hide the base class's overloads of that name, so a using
// declaration brings them back in.
class KxPandoSmartAnimationWebGalleryView : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    using KBeautifyCommmonWebWidget::KBeautifyCommmonWebWidget;
    using KBeautifyCommmonWebWidget::closeWindow;

    // Scaled for the screen; createContentWidget() fixes the view to this size.
    QSize sizeHint() const override;

public slots:
    void closeWindow(); // the popup around it

protected:
    void hideEvent(QHideEvent* event) override;
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
};
