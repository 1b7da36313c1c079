// The strip of themes as a widget, and the page that drops down from it.
#pragma once

#include "host/shell/kgalleryinline.h"
#include "zenpando/theme/changetheme/strip/theme_placements.h"
#include "zenpando/web/kpomracommonwebwidget.h"

class KxPandoChangeThemeInlineCommand;

class KxPandoChangeThemeWebGalleryView : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    KxPandoChangeThemeWebGalleryView(const ThemePlacement& placement, QWidget* parent);

signals:
    void toShowHoverPreview(const QVariantMap& args);
    void toStopHoverPreview();

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void onCloseWindow() override;

private:
    const ThemePlacement m_placement;
};

class KxPandoChangeThemeGalleryInline : public KGalleryInline
{
    Q_OBJECT

public:
    KxPandoChangeThemeGalleryInline(KxPandoChangeThemeInlineCommand& command, QWidget* parent);

    void extendButtonClicked() override; // opens the drop-down, or closes it

signals:
    void postExtendButtonClickedMsg();
    void sigFirstShow();

protected:
    void showEvent(QShowEvent* event) override;

private:
    QPointer<KxPandoChangeThemeInlineCommand> m_command;
    QPointer<KxPandoChangeThemeWebGalleryView> m_view; // goes from one popup to the next; a hidden child between them
    bool m_firstShow = true;
};
