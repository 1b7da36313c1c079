// The window of themes. There is one for all main windows; closing hides it.
#pragma once

#include "zenpando/web/kxquarxnewurlcachedwidget.h"

class kxPandoChangeThemePopWidget : public KxQuarxNewUrlCachedWidget
{
    Q_OBJECT

public:
    static kxPandoChangeThemePopWidget* instance(bool create); // null without one, or without a main window

    kxPandoChangeThemePopWidget(QWidget* parent, const QSize& size);

    void showFor(KCommand* command, const QString& entrance); // over the current main window, without a hand-over

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void closeWithoutDocuments();
};
