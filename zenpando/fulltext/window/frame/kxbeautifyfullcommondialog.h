// The frame of the windows in which a whole document is beautified: it covers the main window, which waits behind it,
// and has a page below a bar with Save, Save As and Abort.
#pragma once

#include <QDialog>
#include <QElapsedTimer>
#include <QIcon>
#include <QMap>

class KxBeautifyFullCommonJsApi;
class KxWebViewContainer;

class KxBeautifyFullCommonDialog : public QDialog
{
    Q_OBJECT

public:
    enum Button { Save, SaveAs, Abort };

    explicit KxBeautifyFullCommonDialog(QWidget* parent); // deleted when it is closed

    int exec() override;
    void setButtonState(int id, bool enabled, const QString& toolTip);
    QString entryId() const { return m_entryId; } // of this opening, for reports

    virtual KxBeautifyFullCommonJsApi* createJsApi(KxWebViewContainer* container) = 0;

signals:
    void flashWindow(); // the user clicked the main window
    void saveClicked();
    void saveAsClicked();
    void closeShow();              // the question comes
    void closeClicked(int answer); // 1 apply and quit, 0 quit, else stay

protected:
    void initLayout(const QIcon& icon, const QString& title, const QString& url, const QString& appId);

    virtual void openFeedbackPage(const QString&) {}
    virtual QObject* createPageReporter(QWidget*) { return nullptr; } // event filters
    virtual QObject* createButtonReporter(Button, QWidget*) { return nullptr; }
    virtual bool isSaved() const { return false; }
    virtual bool isStarted() const { return false; }

    bool eventFilter(QObject* watched, QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QWidget* createToolBar(const QIcon& icon, const QString& title);
    QWidget* createWebWidget(const QString& url, const QString& appId);
    void coverMainWindow();
    void onCloseClicked();

    const QString m_entryId;
    QElapsedTimer m_deactivateTimer;
    QMap<int, QWidget*> m_buttons;
};

// Pictures and files of the work need room. The user is told when there is too little.
bool checkDiskSpace();
