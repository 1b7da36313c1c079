// The button "Arrange" beside a diagram that the user has drawn: its popup shows the items in other arrangements.
#pragma once

#include "zenpando/web/webgallery.h"

class KxPandoDiagramSchemesCommand : public KxBeautifyDocumentWebGalleryCommand
{
    Q_OBJECT

public:
    explicit KxPandoDiagramSchemesCommand(KMainWindow* window, QObject* parent = nullptr);

    void update() override;  // shows for a selected shape of such a diagram, when its items are built alike
    void trigger() override; // from a menu: the popup opens where that was
    QString customTip() const override;
    QWidget* createExtendedWidget(QWidget* parent) override; // it goes when its popup closes
};
