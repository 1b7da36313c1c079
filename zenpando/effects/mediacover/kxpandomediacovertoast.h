// Says over a video that its cover has changed. It goes by itself, or with the user's next action.
#pragma once

#include <QWidget>

class KxPandoMediaCoverToast : public QWidget
{
    Q_OBJECT

public:
    // The middle counts in pixels of the view. Without a view the toast stays in the parent's corner.
    KxPandoMediaCoverToast(const QString& text, const QPoint& middle, QWidget* view, QWidget* parent);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_text;
    QWidget* m_view; // only compared
};
