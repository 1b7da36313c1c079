// All items of a gallery below each other, for popups. Arrows, Enter and the mouse choose.
#pragma once

#include "host/shell/widgets/kgallerymodel.h"

#include <QVector>
#include <QWidget>

class KScrollGalleryView : public QWidget
{
    Q_OBJECT

public:
    KScrollGalleryView(KGalleryAbstractModel& model, QWidget* parent); // the model lives at least as long

    void setCheckedIndex(int index); // -1: none
    QSize sizeHint() const override { return m_size; }

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void arrange();
    void hover(int index);
    int indexAt(const QPoint& point) const; // that can be chosen; -1: none
    int nextIndex(int dx, int dy) const;

    KGalleryAbstractModel& m_model;
    QVector<QRect> m_places;
    QSize m_size;
    int m_hovered = -1;
    int m_checked = -1;
};
