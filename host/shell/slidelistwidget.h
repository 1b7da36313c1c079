// Small pictures of all pages: of the slides, or of masters and layouts. Slides are selected, moved, added and
// deleted here. Only pictures that can be seen are painted.
#pragma once

#include "host/base/notify.h"
#include "host/document/presentation.h"
#include "host/document/transactiontool.h"

#include <QAbstractScrollArea>

class SlideBase;
class _Presentation;
class _Slide;

class SlideListWidget : public QAbstractScrollArea,
                        private IKCoreNotifyFilter,
                        private ITransactionEvent,
                        private IPresentationView
{
    Q_OBJECT

public:
    enum Pages { Slides, Masters };
    SlideListWidget(_Presentation& presentation, Pages pages, QWidget* parent = nullptr);
    ~SlideListWidget() override;

    QRect thumbnail(int position) const; // pixels of the viewport; from 0
    std::vector<SlideBase*> pages() const;

    bool addSlide();
    bool removeSlides();
    bool duplicateSlides();
    bool copySlides();

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    int notify(const ovoNotify& notice) override;
    void commit(const QString& name) override;
    void undo(int steps) override;
    void presentationChanged() override { viewport()->update(); }
    SlideBase* currentPage() const;
    void refresh();
    void showCurrent();
    QSize thumbnailSize() const;
    int positionAt(const QPoint& point) const; // -1 between two of them
    int gapAt(const QPoint& point) const;
    void select(int position, Qt::KeyboardModifiers modifiers);
    void moveSlides(int gap);

    _Presentation& m_presentation;
    Pages m_pages;
    int m_anchor = 0;
    int m_gap = -1; // where dragged slides would go
    QPoint m_pressed;
    bool m_mayDrag = false; // a slide was pressed
};
