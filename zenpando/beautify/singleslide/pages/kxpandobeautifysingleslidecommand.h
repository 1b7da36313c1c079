// The buttons for the current slide: "Quick Design" gives it a design at once, "Beautify Slide" opens the window.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"

class KxBeautifySingleSlideWebGalleryView;

class KxPandoBeautifySingleSlideCommand : public KxBeautifyCacheCommand<KxGalleryCommand>
{
    Q_OBJECT

public:
    KxPandoBeautifySingleSlideCommand(KMainWindow* window, QObject* parent);

    void update() override;
    bool isExtensible() override; // the click; nothing pops up

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& method);

protected:
    QWidget* createContentWidget(QWidget* parent) override; // one for all windows

private:
    bool m_entryHidden;
};

class KFullTextBeautifySlideCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    KFullTextBeautifySlideCommand(KMainWindow* window, QObject* parent);
    void update() override;
    QWidget* createPocketWidget(QWidget* parent) override; // tells when it is shown
    bool eventFilter(QObject* watched, QEvent* event) override;

public slots:
    void onEntryControlUpdate(bool hide, const QString& key, const QString& method);

signals:
    void notifyTabChange(); // the window is opened for another slide, maybe

protected:
    void onTriggered() override;

private:
    QPointer<KxBeautifySingleSlideWebGalleryView> m_galleryView;
    bool m_hidden;
};
