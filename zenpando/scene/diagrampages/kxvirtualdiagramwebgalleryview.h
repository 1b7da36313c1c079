// A page with choices for a diagram in the popup of a gallery command. The page reads from "pageSource" where it stands,
// see BeautifyTemplatePageSource. Closing the popup ends a download that only the page shows.
#pragma once

#include "zenpando/beautify/info/widgets/kxpandowebgalleryview.h"

class KxWebViewContainer;
class KxWebViewJsApiBase;

class KxVirtualDiagramWebGalleryView : public KxPandoWebGalleryView
{
    Q_OBJECT

public:
    KxVirtualDiagramWebGalleryView(KxGalleryCommand* command, QWidget* parent, int pageSource);

    void init(const QString& url); // makes the web widget and loads the page

protected:
    // The page API; KxChangeDiagramJsApi here. It belongs to the view's command.
    virtual KxWebViewJsApiBase* createJsApi(KxWebViewContainer* container);
    QSize viewSizeForScreenType(BEAUTIFYDOCUMENT::ScreenType type) const override;
    virtual void aboutToShow() {}
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    class Page;

    int m_pageSource;
};
