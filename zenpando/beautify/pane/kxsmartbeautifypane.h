// The strip of designs below a slide view. It takes the place of the notes while it is open, and closes when the user
// edits, undoes his own work or goes to another slide. Closed, it is hidden and keeps its page and what it has learnt.
#pragma once

#include "host/base/notify.h"
#include "host/base/openwork.h"
#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"

#include <QPointer>
#include <QVariantMap>
#include <QWidget>

#include <optional>

class KxRunnerController;
class KxSmartBeautifyKxViewEventFilter;
class KxSmartBeautifyPaneJsApi;
class KxSplitterWebWidget;
class KxView;
class QPropertyAnimation;
class QSplitter;
struct RecognitionSnapshot;

// The widget itself or the nearest one around it; null without one.
template<class Class>
Class* nearestOf(QWidget* widget)
{
    while (widget && !qobject_cast<Class*>(widget))
        widget = widget->parentWidget();
    return static_cast<Class*>(widget);
}

class KxSmartBeautifyPane : public QWidget, private IKCoreNotifyFilter, private KxRunnerControllerAdapter
{
    Q_OBJECT
    Q_PROPERTY(int animHeight READ height WRITE setFixedHeight)

public:
    // Opens at once, between the slide and the notes.
    KxSmartBeautifyPane(QSplitter& splitter, KxView& view, QWidget* notes, const RecognitionSnapshot* snapshot);
    ~KxSmartBeautifyPane() override;

    void showPane(const RecognitionSnapshot* snapshot);
    void hidePaneNow(bool restoreNotes);     // without the animation
    bool isOpen() const { return m_isOpen; } // and not on its way out
    void holdOpenHeight(bool hold);          // else the user may drag its upper edge
    void setTransferData(const QVariantMap& properties);
    void onFirstViewLoaded(const QVariantMap& times);

    KxRunnerController& controller() const { return *m_controller; }
    QString pathId() override;

public slots:
    void onHiddenButtonClicked(const QString& closeType = QStringLiteral("click"));
    void onHiddenLargeImgPreview();

signals:
    void paneHidden();
    void splitterMoved(int position, int index);

protected:
    bool event(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    enum class PageState { Requested, Failed, Loaded, Shown };

    // Opening and closing.
    bool isNarrow() const;
    int openHeight() const;
    void animateTo(int height);
    void _onShowAnimEnd();
    void makeResizable();
    void finishHide(bool restoreNotes);
    void showNotes(bool shown);
    void setHeightInSplitter(QWidget* widget, int height);
    void _onMoveSplitter();

    // The application.
    int notify(const ovoNotify& notice) override;
    void followApplication();
    void followQuickHelp();
    void _onBeforePopupWidget();
    bool isCoveredByOtherWindow() const;

    // The page.
    QString pageUrl() const;
    void createPage();
    void _onBrowserCreated();
    void _onWebPageReload();
    void _onWebSucced(bool ok);
    void _onShowWebView();
    void syncWebWidgetSize();
    void tellPageHidden();
    void post(const QString& event, const QString& text = {});

    QString entrance() override;
    void logoResult(const QString& json) override;
    void editStarted() override;
    void undoRedo(bool reset, int steps) override;
    void resetDone() override;
    void slideSwitched() override;
    void recognitionInfo(const QJsonObject* aiResultInfo) override;
    void recCacheResult(bool failed, const QString& callback, const QString& structObjKey,
                        const QString& slideObjKey) override;
    void matchFinished(int pageIndex, const QJsonDocument& reply) override;
    void rematch() override;
    bool isAnimating() override;
    void stopHttpAccessTimer() override;
    void startHttpAccessTimer() override;

    void reportClose(const QString& closeType);
    void reportAllTimings(const QString& type);

    QSplitter& m_splitter;
    QPointer<QWidget> m_notes;
    KxRunnerController* m_controller;
    QPropertyAnimation* m_heightAnimation;
    KxSmartBeautifyKxViewEventFilter* m_wheelGuard;
    KxSplitterWebWidget* m_webWidget = nullptr;
    QPointer<KxSmartBeautifyPaneJsApi> m_pageApi;
    NotifySourcePointer m_application;
    std::optional<OpenWork> m_moving;
    std::optional<OpenWork> m_loading; // until the page or its error shows

    int m_rightMargin;
    int m_startHeight = 0;
    int m_chosenHeight = 0;           // the last one that it had while it could be dragged
    std::optional<int> m_notesHeight; // of notes that were turned off for the pane
    int m_timerPauses = 0;
    bool m_isOpen = false;
    bool m_isResizable = false;
    bool m_reportsTimings = true;

    PageState m_pageState = PageState::Requested;
    bool m_hadFailed = false;   // the page, before the pane was opened
    bool m_pageIsStale = false; // it shows what the controller has forgotten
    bool m_pageKnowsStale = false;
    bool m_firstRecDelivered = false;
    QVariantMap m_firstRecResult;
};
