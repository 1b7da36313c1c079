// The page of a command: in a pane, or in a popup that takes its size from the page.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KCommand;

class KxPomraCommonWebWidget : public KPomraCommonWebWidget
{
    Q_OBJECT

public:
    KxPomraCommonWebWidget(KCommand* command, QWidget* parent, const QString& name);

    KCommand* command() const; // null once it is gone
    void setContentSize(const QSize& size); // pixels; the parent and the popup around it follow

protected:
    void initWebView() override; // its page API learns the command, too

private:
    QPointer<QObject> m_command;
};
