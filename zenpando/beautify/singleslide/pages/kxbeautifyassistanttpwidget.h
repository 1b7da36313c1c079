#pragma once

#include "zenpando/web/kxpomracommonwebwidget.h"

class KxBeautifyAssistantTpWidget : public KxPomraCommonWebWidget
{
    Q_OBJECT

public:
    using KxPomraCommonWebWidget::KxPomraCommonWebWidget;

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
};
