// Lies over the slide and lets the user rearrange a collage on it: a picture that is dragged onto another changes
// places with it, and the borders between pictures move. All that is one step, which stays open to the end.
#pragma once

#include "host/base/notify.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/picture/placingtool/kplacingsplitnode.h"

#include <QImage>
#include <QPointer>
#include <QTimer>
#include <QVariantList>
#include <QWidget>

#include <functional>
#include <optional>
#include <vector>

class KxPlacingPicturesScreenShotToolbar;
class KxPlacingPicturesTeaching;
class KxPlacingPicturesTeachingToolbar;
class KxView;
class Shape;
class _Presentation;
class _Slide;

class KxPlacingPicturesScreenShotTool : public QWidget, private IKCoreNotifyFilter
{
    Q_OBJECT
    // Rectangles that can be dragged, for scripts.
    Q_PROPERTY(QVariantList borders READ borders)

public:
    using Listener = std::function<void(bool isKept)>; // called once, when all is over

    // For the collage of that key on the slide that the view shows. Null when it has fewer than two pictures, or when
    // the document can't be edited now. The tool deletes itself.
    static KxPlacingPicturesScreenShotTool* open(KxView& view, const QString& collageKey, Listener listener = {});
    ~KxPlacingPicturesScreenShotTool() override;

    const QVector<QRect>& frames() const { return m_frames; }
    KPlacingSplitNode& splitRoot() const { return *m_root; }
    QRect framesBoundingRect() const;
    QVariantList borders() const;

    void takeMouse(QMouseEvent& event);
    void showTeachingToolbar(const QString& text);

signals:
    void quit();

public slots:
    void onCancelClicked();
    void onOkClicked();
    void onReplayClicked();
    void onTeachingOkClicked();
    void onShowToolbar();
    void onSplitterTimeOut();

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    enum State { Idle, DraggingPicture, DraggingBorder };
    struct Target { // at most one of the two
        int frame = -1;
        KPlacingSplitNode* border = nullptr;
        bool operator==(const Target&) const = default;
    };

    KxPlacingPicturesScreenShotTool(KxView& view, _Slide& slide, const std::vector<Shape*>& pictures,
                                    Listener listener);

    int notify(const ovoNotify& notice) override;
    void followView();
    void readFrames();
    void refreshScreenshot();
    Target hitTest(const QPoint& point) const;
    int clampSplitterDelta(const QPoint& point) const;
    void moveSplitter(const QPoint& point);
    void swapPictures(int one, int other);
    bool ensureUndoTransaction();
    QRectF placeOf(int frame) const;
    enum class Start { UsersCrop, WhatIsSeen };
    HRESULT applyFrameRect(Shape& picture, const QRectF& frame, Start start);
    bool isTeaching() const;
    void scheduleToolbar();
    int barTop(const QWidget& bar) const;
    void setState(State state);
    void end(bool keep);

    QPointer<KxView> m_view;
    _Presentation& m_presentation; // answers to the end of the program
    _Slide& m_slide;
    Listener m_listener;
    std::vector<Shape*> m_pictures; // each in the frame of its place
    bool m_areWhole = false; // and stay so
    QVector<QRect> m_frames;
    std::unique_ptr<KPlacingSplitNode> m_root;
    QImage m_screenshot;
    QImage m_dragImage;
    std::optional<KUndoTransactionGuard> m_step; // from the first change on

    State m_state = Idle;
    Target m_current; // that is dragged
    Target m_hover;
    QPoint m_pointer;
    bool m_isPressedWithoutMove = false;
    bool m_isFinished = false;

    QTimer m_splitterTimer;
    QTimer m_toolbarTimer;
    KxPlacingPicturesScreenShotToolbar* m_toolbar = nullptr;
    QPointer<KxPlacingPicturesTeachingToolbar> m_teachingToolbar;
    QPointer<KxPlacingPicturesTeaching> m_teaching;
};
