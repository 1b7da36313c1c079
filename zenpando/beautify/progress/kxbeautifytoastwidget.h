// The small modal toast over the slide that a feature shows while it works, and that then offers the result. It knows
// nothing of the work: its owner sets the status and listens. It deletes itself when closed.
#pragma once

#include "zenpando/beautify/progress/slidetoast.h"

#include <QAbstractAnimation>
#include <QAbstractNativeEventFilter>
#include <QMap>

class KLiteButton;
class KLiteLabel;
class KxBeautifyApplyButton;
class QGraphicsOpacityEffect;
class QPropertyAnimation;
class QSequentialAnimationGroup;
class WandLabel;

struct BeautifyStatusInfo {
    QString text;
    int width = 0; // pixels; the toast grows beyond it when its texts need more
};

struct ToastOptions {
    bool closeDirectly = true; // else Close only emits `sigCloseClicked`
    bool withChangeButton = true;
    bool applyWording = true; // else the texts speak of replacing the slide
    bool extendedApplyButton = false;
    QString rmsp = {}; // for the apply button; empty: the module's own
    double placeInView = SlideToast::usualPlace;
    bool withSlideButtons = false; // to look at the result on other slides
};

class KxBeautifyToastWidget : public SlideToast, public QAbstractNativeEventFilter
{
    Q_OBJECT
    Q_PROPERTY(double toastOpacity READ toastOpacity WRITE setToastOpacity)

public:
    enum class BeautifyStatus { NoStatus = -1, Applying = 0, Finished = 1, Failed = 2, NoResult = 3 };
    Q_ENUM(BeautifyStatus)

    explicit KxBeautifyToastWidget(QWidget* parent, const ToastOptions& options = {});
    ~KxBeautifyToastWidget() override;

    // Both are dropped while the change to Finished is being shown: wait for `sigAnimationFinished`.
    void setBeautifyStatus(BeautifyStatus status);
    void applyStatusStyle(const QString& text, bool retryVisible, int width); // the look of a failure
    BeautifyStatus beautifyStatus() const { return m_status; }
    bool isFinished() const { return m_status == BeautifyStatus::Finished; }
    bool isInTransition() const;

    void setStatusText(BeautifyStatus status, const BeautifyStatusInfo& info); // from the next change on
    int statusWidth(BeautifyStatus status) const { return m_infos.value(status).width; }
    void setTipText(BeautifyStatus status, const QString& text = {}); // empty: the text of the status
    void setApplyButtonText(const QString& text);
    void setApplyButtonLookKey(int key);
    void setChangeButtonVisible(bool visible);
    void setPrivacyButtonVisible(bool visible);
    void setAdjustFinishedWidth(bool on) { m_adjustsFinishedWidth = on; }

    double toastOpacity() const;
    void setToastOpacity(double opacity);

    bool nativeEventFilter(const QByteArray& eventType, void* message, long* result) override;

signals:
    void sigStopClicked();
    void sigCancelClicked();
    void sigApplyClicked();
    void sigChangeClicked();
    void sigRetryClicked();
    void sigCloseClicked();
    void sigSlideWanted(int by); // -1 the one before, 1 the next
    void sigCurrentAnimationChanged(QAbstractAnimation* current);
    void sigAnimationStateChanged(QAbstractAnimation::State newState, QAbstractAnimation::State oldState);
    void sigAnimationFinished();
    void sigActivationChanged(bool active); // the user has pressed a button on another window

protected:
    void keyPressEvent(QKeyEvent* event) override;

private slots:
    void onCurrentAnimationChanged(QAbstractAnimation* current);
    void onStateChanged(QAbstractAnimation::State newState, QAbstractAnimation::State oldState);
    void onPrivacyClicked();

private:
    void addLabels();
    void addButtons(const ToastOptions& options);
    void addTransition();
    void addStatusWidget(QWidget* widget, const QList<BeautifyStatus>& statuses);
    void addSlideButtons();
    KLiteButton* addButton(const char* role, const QString& text, const QList<BeautifyStatus>& statuses);
    void addFade(QWidget* widget);

    void showWidgetsOfStatus(BeautifyStatus status);
    void applyLookOf(BeautifyStatus status);
    int neededWidth(BeautifyStatus status, const QString& text) const;
    void fitWidth(int least);
    void nudge(bool active);

    BeautifyStatus m_status = BeautifyStatus::NoStatus;
    QMap<BeautifyStatus, BeautifyStatusInfo> m_infos;
    QList<QWidget*> m_statusWidgets;
    QList<QGraphicsOpacityEffect*> m_opacityEffects;
    bool m_adjustsFinishedWidth = false;

    WandLabel* m_wand = nullptr;
    KLiteLabel* m_text = nullptr;
    KLiteButton* m_privacy = nullptr;
    KxBeautifyApplyButton* m_apply = nullptr;
    KLiteButton* m_retry = nullptr;
    KLiteButton* m_close = nullptr;
    KLiteButton* m_change = nullptr; // may stay null
    QSequentialAnimationGroup* m_transition = nullptr;
    QPropertyAnimation* m_widthAnimation = nullptr;
    QPointer<QSequentialAnimationGroup> m_nudge;
};

using BeautifyStatus = KxBeautifyToastWidget::BeautifyStatus;
