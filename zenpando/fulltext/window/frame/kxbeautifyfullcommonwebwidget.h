// The page of such a window. When it can't be loaded, the widget says so itself and offers a way on.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KLiteToastWidget;
class KxBeautifyFullCommonDialog;

class KxBeautifyFullCommonWebWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    explicit KxBeautifyFullCommonWebWidget(KxBeautifyFullCommonDialog& dialog);

    void closeWindow(int reason) override; // asks as Escape does

public slots:
    void onFlashWindow();

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void loadErrorPage() override;

private:
    QWidget* createErrorPage();

    KxBeautifyFullCommonDialog& m_dialog;
    QWidget* m_errorPage = nullptr;
    QPointer<KLiteToastWidget> m_toast;
};
