// A gallery in the ribbon: one row of its tiles at a time, buttons for the other rows, and one that extends it.
#pragma once

#include <QPointer>
#include <QWidget>

class KGalleryAbstractModel;
class KToolButton;
class KxGalleryCommand;

class KGalleryInline : public QWidget
{
    Q_OBJECT

public:
    KGalleryInline(KxGalleryCommand& command, QWidget* parent); // the command has its model by now

    KxGalleryCommand* command() const { return m_command; }
    void setColumns(int columns);
    QSize sizeHint() const override;

    int hoveredIndex() const { return m_hovered; }
    // What the mouse does. A tile is brought into view first; false when there is none that can be used.
    bool hover(int index);
    bool click(int index);

public slots:
    virtual void extendButtonClicked(); // the command's extended widget in a popup

protected:
    void setButtonsEnabled(bool enabled); // those for other rows only where there are any
    QRect tileRect(int index) const;
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    KToolButton* addButton(const char* name);
    void follow();
    void showRow(int row);
    int tileCount() const;
    QSize tileSize() const;
    int indexAt(const QPoint& point) const; // -1: none

    QPointer<KxGalleryCommand> m_command;
    QPointer<KGalleryAbstractModel> m_model;
    KToolButton* m_up;
    KToolButton* m_down;
    KToolButton* m_extend;
    int m_columns = 1;
    int m_row = 0;
    int m_hovered = -1;
    bool m_pressClosedPopup = false;
};

using KGalleyInlineStyle = KGalleryInline;
