// The buttons "Style" and "Items" beside a diagram: their popup shows it in other styles, or with other numbers of items.
// The feature pane shows the styles, too.
#pragma once

#include "zenpando/web/webgallery.h"

class KxDiagramGalleryCommand : public KxBeautifyDocumentWebGalleryRestartCommand
{
    Q_OBJECT

public:
    KxDiagramGalleryCommand(KMainWindow* window, QObject* parent, int pageSource);

    // Shows for diagrams of templates. The properties "diagramID" and "relatedSlideIndex" follow the user's.
    void update() override;
    QString galleryPageUrl() const override;
    void restart() override;

protected:
    KxQuarxWebGalleryView* createGalleryView(QWidget* parent) override;

private:
    int m_pageSource;
};

class KxDiagramStyleCommand : public KxDiagramGalleryCommand
{
    Q_OBJECT

public:
    explicit KxDiagramStyleCommand(KMainWindow* window, QObject* parent = nullptr);
    QString customTip() const override;
};

class KxDiagramItemsCommand : public KxDiagramGalleryCommand
{
    Q_OBJECT

public:
    explicit KxDiagramItemsCommand(KMainWindow* window, QObject* parent = nullptr);
    QString customTip() const override;
};

class KxRelatedDiagramTpCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override; // the page hears when the user comes to another diagram
    QWidget* createExtendedWidget(QWidget* parent) override;

private:
    QPointer<KPomraCommonWebWidget> m_page;
};
