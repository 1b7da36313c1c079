// The page with the styles, in the popup of its command. It closes when the pointer has left it for a second, and when
// a style was kept; what it showed until then is taken back.
#pragma once

#include "zenpando/scene/diagrampages/kxvirtualdiagramwebgalleryview.h"

#include <QTimer>

class KxPandoTextboxBeautifyShowAllWidget : public KxVirtualDiagramWebGalleryView
{
    Q_OBJECT

public:
    KxPandoTextboxBeautifyShowAllWidget(KxGalleryCommand* command, QWidget* parent, int pageSource);

    void closePopup();

protected:
    KxWebViewJsApiBase* createJsApi(KxWebViewContainer* container) override;
    QSize viewSizeForScreenType(BEAUTIFYDOCUMENT::ScreenType) const override { return {293, 432}; }
    void enterEvent(QEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    void onCloseTimeout();
    void onApplyCommit();

    QTimer m_close;
    bool m_cursorInside = false;
};
