// "Several Slides": a popup with a page on which the user ticks new slides. An add-on answers the page and inserts them.
#pragma once

#include "host/shell/kcommand.h"

class KxNewSlideWebGalleryCommand : public KxGalleryCommand
{
    Q_OBJECT

public:
    using KxGalleryCommand::KxGalleryCommand;
    ~KxNewSlideWebGalleryCommand() override;

    void update() override;
    // The same page for all popups: what it has begun goes on after its popup has closed.
    QWidget* createExtendedWidget(QWidget* parent) override;

private:
    QPointer<QWidget> m_page;
};
