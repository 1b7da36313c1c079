// A page on the screen that people work on: slides (frame 1), layouts and masters (frame 4).
#pragma once

#include "host/base/notify.h"
#include "host/document/presentation.h"
#include "host/document/transactiontool.h"

#include <QTimer>
#include <QTransform>
#include <QWidget>

#include <memory>

class EffectPreview;
class IKView;
class KMainWindow;
class QScrollBar;
class Shape;
class SlideBase;
class SlideEditor;
class _Presentation;

class KxView : public QWidget, private IKCoreNotifyFilter, private ITransactionEvent, private IPresentationView
{
    Q_OBJECT

public:
    KxView(_Presentation& presentation, int frameId, QWidget* parent = nullptr);
    ~KxView() override;

    IKView* coreView() const { return m_core; }
    _Presentation& presentation() const { return m_presentation; }
    int frameId() const { return m_frameId; }
    SlideBase* page() const;
    SlideEditor& editor() const { return *m_editor; }

    // Twips of the page to pixels of this widget. Factor 0 fits the page into the widget.
    QTransform pageToView() const;
    QRectF pageRectangle() const;
    double zoom() const { return m_zoom; }
    void setZoom(double factor, const QPointF& fixed = {}); // the point of this widget that stays where it is; none: the middle
    double shownZoom() const; // 1 = 96 dots an inch

    // What floats above the view: the bar beside selected shapes, the button for the next slide.
    void addQuickHelp(KMainWindow& window);
    const QList<QWidget*>& quickHelpWidgets() const { return m_quickHelp; }

    bool isCaretShown() const { return m_caretShown; } // it blinks
    void restartCaret();

    void endInPlaceEditing(); // text editing has ended when this returns
    void finishInput();       // all that was typed is in the document when this returns; the caret stays
    void playEffects();   // of the slide, without clicks, from the next turn on; see effectpreview.h
    void setShown(bool slideShow); // add-ons see a view that can't be edited while a show runs

signals:
    void inputFinishes(); // who still holds something back writes it now
    void zoomChanged();

protected:
    void paintEvent(QPaintEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    bool focusNextPrevChild(bool) override { return false; }

private:
    int notify(const ovoNotify& notice) override;
    void commit(const QString& name) override;
    void undo(int steps) override;
    void presentationChanged() override { update(); } // also inside a step, which a preview keeps open
    QSizeF roomForPanning() const;
    void showCaret(); // scrolls, while zoomed
    bool showNeighbour(int direction);
    void updateScrollBars();
    void somethingChanged(); // commands and add-ons look again, too

    _Presentation& m_presentation;
    int m_frameId;
    IKView* m_core;
    std::unique_ptr<SlideEditor> m_editor;
    EffectPreview* m_preview;
    double m_zoom = 0;
    QPointF m_offset; // of the page from the middle, while zoomed
    QScrollBar* m_horizontal;
    QScrollBar* m_vertical;
    QList<QWidget*> m_quickHelp;
    QTimer m_blink;
    double m_wheelSteps = 0; // touch pads send small parts of one
    bool m_caretShown = true;
};
