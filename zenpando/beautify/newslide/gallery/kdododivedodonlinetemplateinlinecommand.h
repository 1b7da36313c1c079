// The strip of designs in the ribbon. A design of the template service opens the window for the whole deck, an installed
// one is applied at once. The strip's last button drops a page with all designs down.
#pragma once

#include "zenpando/web/webgallery.h"

class KDododIvedodOnlineTemplateGalleryInline;
class KDododIvedodOnlineTemplateModel;
class KxPandoTemplatePreviewWidget2;

class KDododIvedodOnlineTemplateInlineCommand : public KxBeautifyDocumentWebGalleryCommand
{
    Q_OBJECT

public:
    KDododIvedodOnlineTemplateInlineCommand(KMainWindow* window, QObject* parent);

    void update() override;
    QWidget* createInlineWidget(QWidget* parent) override;
    QWidget* createExtendedWidget(QWidget* parent) override;
    KGalleryAbstractModel* model() const override;

    // What the application asks of the command by name: "shellEntryType", "businessFrom" and, once, "_APP_SRC_".
    HRESULT namedValue(const QString& name, QVariant& value);

signals:
    void setButtonState(bool enabled);

private:
    void onIndexClicked(int index);
    void onIndexHovered(int index, const KDododIvedodOnlineTemplateGalleryInline& strip);
    void hidePreview();

    KDododIvedodOnlineTemplateModel* m_model;
    QPointer<KxPandoTemplatePreviewWidget2> m_preview;
};
