// The strip of themes in the ribbon, and the preview of the theme under the mouse.
#pragma once

#include "zenpando/web/webgallery.h"

class KTemplatePreviewWidget;
class KxPandoChangeThemeInlineModel;

class KxPandoChangeThemeInlineCommand : public KxBeautifyDocumentWebGalleryCommand
{
    Q_OBJECT

public:
    KxPandoChangeThemeInlineCommand(KMainWindow* window, QObject* parent);

    void update() override;
    QWidget* createInlineWidget(QWidget* parent) override;
    KGalleryAbstractModel* model() const override;

    void onShowHoverPreview(const QVariantMap& args, const QWidget& page); // "id", "moban_type", "urls"
    void hidePreview();

private:
    void onIndexClicked(int index);
    void onIndexHovered(int index, const QWidget& strip);
    void showHoverPreview(const QString& id, const QString& urls, const QWidget& anchor, bool fromStrip);

    KxPandoChangeThemeInlineModel* m_model;
    QPointer<KTemplatePreviewWidget> m_preview;
};
