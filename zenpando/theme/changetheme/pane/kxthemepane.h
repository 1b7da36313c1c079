// The themes beside the slide: the content of their task pane, and the widget of its page.
#pragma once

#include "zenpando/web/kpomracommonwebwidget.h"

class KxDocumentNotify;
class KxThemeJsApi;

class KxThemePaneWebWidget : public KBeautifyCommmonWebWidget
{
    Q_OBJECT

public:
    explicit KxThemePaneWebWidget(QWidget* parent);

    KxThemeJsApi* themeJsApi() const; // null until the browser is there
    void setEntrance(const QString& entrance);

signals:
    void switchThemeWidget(int tab);

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void initWebView() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    KxDocumentNotify* m_notify;
    QString m_entrance = QStringLiteral("sidebar");
};

class KxThemePane : public QWidget
{
    Q_OBJECT

public:
    explicit KxThemePane(QWidget* parent);

    KxThemePaneWebWidget* webWidget() const { return m_webWidget; }
    KxThemeJsApi* themeJsApi() const { return m_webWidget->themeJsApi(); }
    void setTaskPaneData(const QVariantMap& args); // a hand-over
    void pushUIEvent();                            // the page reads it
    void onSwitchToDialogModeClicked();

signals:
    void sendSwitchThemeWidget(int tab);

private:
    KxThemePaneWebWidget* m_webWidget;
};
