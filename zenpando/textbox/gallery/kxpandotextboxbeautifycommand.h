// "Text Style" beside a selected text box and in its menu: a popup with styles, which show on the box itself.
#pragma once

#include "host/shell/kcommand.h"
#include "zenpando/web/kpomracommoncommand.h"

class KxPandoTextboxBeautifyShowAllWidget;

class KxPandoTextboxBeautifyCommand : public KPomraCommonCommand<KxGalleryCommand>
{
    Q_OBJECT

public:
    KxPandoTextboxBeautifyCommand(KMainWindow* window, QObject* parent);

    void update() override; // shows for a single shape with words of the user's
    bool isExtensible() override { return false; }
    bool isTriggerable() const override { return true; }
    void trigger() override; // opens the popup beside the box, never over it
    static QString pageUrl();
    using KCommand::syncCommandInfo;
    Q_INVOKABLE void syncCommandInfo(QWidget* button); // it gets a name, by which the application finds it

protected:
    QWidget* createContentWidget(QWidget* parent) override;

private:
    bool isApplicable() const;

    QPointer<KxPandoTextboxBeautifyShowAllWidget> m_gallery;
    bool m_wasEnabled = false;
};
