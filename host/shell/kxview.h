// A page on the screen that people work on: slides (frame 1), layouts and masters (frame 4).
#pragma once

#include "host/base/notify.h"
#include "host/document/transactiontool.h"

#include <QPointer>
#include <QTransform>
#include <QWidget>

#include <memory>

class IKView;
class Shape;
class SlideBase;
class SlideEditor;
class _Presentation;

class KxView : public QWidget, private IKCoreNotifyFilter, private ITransactionEvent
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
    void setZoom(double factor);
    double shownZoom() const; // 1 = 96 dots an inch

    void endInPlaceEditing(); // text editing has ended when this returns
    void setShown(bool slideShow); // add-ons see a view that can't be edited while a show runs

signals:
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
    void paintPrompts(QPainter& painter, SlideBase& page);

    _Presentation& m_presentation;
    int m_frameId;
    IKView* m_core;
    std::unique_ptr<SlideEditor> m_editor;
    double m_zoom = 0;
    QPointF m_offset;
};
