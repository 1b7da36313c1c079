// The window with designs for the current slide, large. It keeps its page from one opening to the next.
#pragma once

#include "host/addons/kpomraaccount.h"
#include "zenpando/web/kxquarxnewurlcachedwidget.h"

class KxBeautifySingleSlideWebGalleryView : public KxQuarxNewUrlCachedWidget, private IUserInfoEvent
{
    Q_OBJECT

public:
    KxBeautifySingleSlideWebGalleryView(KCommand* command, QWidget* parent);
    ~KxBeautifySingleSlideWebGalleryView() override;

    void init(const QString& url, const QString& appId, bool visible = true, int apiFlag = 0) override;
    void closeWindow(int reason) override; // hides it

    // The sign-in of the user, for the pages of the service; taken away when the user signs out.
    void updateCookies();

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    void onBrowserCreated() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void onUserInfoChanged(bool) override { updateCookies(); }
    void notifyPageEvent(const QString& name);

    QPointer<QObject> m_ownCommand;
    QStringList m_cookies; // names of those that were set
};

QString singleSlideWindowUrl(); // empty without a page server
