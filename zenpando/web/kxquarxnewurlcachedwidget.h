// Pages that are windows of their own.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KCommand;

enum WidgetState { WidgetAtMinimum = 0, WidgetResized = 1, WidgetFillsScreen = 2 }; // the values go to pages

// Without a frame, with a shadow; its page drags it.
class KPomraCommonWebDiaglog : public KPomraCommonDragableWidget
{
    Q_OBJECT

public:
    KPomraCommonWebDiaglog(QWidget* parent, const QString& name, int flag = -1);

protected:
    QWidget* createWaitingWidget() override;
    void keyPressEvent(QKeyEvent* event) override;
};

// A modal one that keeps its page from one opening to the next. After an error page the next opening loads anew.
// Its page API may have the signals getModalWidgetState(WidgetState*) and setModalWidgetState(WidgetState).
class KxQuarxNewUrlCachedWidget : public KPomraCommonWebDiaglog
{
    Q_OBJECT

public:
    KxQuarxNewUrlCachedWidget(QWidget* parent, const QString& name);

    void setCommand(KCommand* command); // also of its page API

public slots:
    void onGetModalWidgetState(WidgetState* state);
    void onSetModalWidgetState(WidgetState state);

protected:
    void initWebView() override;
    void showEvent(QShowEvent* event) override;

private:
    void onResetFocus();
    QRect screenArea() const;

    QPointer<QObject> m_command;
    QRect m_formerGeometry;
};

void showCenteredIfModal(QWidget* widget); // over its parent's window; doesn't block
QSize webDialogSizeForScreen(bool large);  // pixels, by the width of the current main window
