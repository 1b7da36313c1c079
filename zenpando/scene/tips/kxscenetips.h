// A small picture beside a slide's picture in the slide list: what could be made of the slide's content, and a button
// that does it. It follows the list, and goes when the slide does.
#pragma once

#include <QPixmap>
#include <QPointer>
#include <QWidget>

class KxView;
class QPushButton;

class KxSceneTips : public QWidget
{
    Q_OBJECT

public:
    explicit KxSceneTips(KxView& view); // lies in the view, at the side of the list

    void showTip(int slideId, const QString& modelType); // not for a slide that is gone, nor for an unknown type

signals:
    void okClicked(int slideIndex, const QString& modelType, const QString& action); // "try", or "know" for the picture

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void answer(const QString& action);
    void reposition();
    int slideIndex() const; // 0: it is gone

    KxView& m_view;
    QPixmap m_picture;
    QString m_text;
    QString m_modelType;
    int m_slideId = 0;
    QPoint m_pressed;
    QPushButton* m_ok;
    QPushButton* m_close;
};
