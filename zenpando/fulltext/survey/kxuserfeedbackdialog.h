// A short survey over the main window: five stars, and on request a few words and a contact. It deletes itself when it
// is closed. Without a parent, or over one that is smaller than it, it does not show.
#pragma once

#include <QAbstractButton>
#include <QJsonObject>
#include <QTimer>
#include <QWidget>

class KTextEdit;
class QCheckBox;
class QLabel;
class QPushButton;

// Clicking the score once more takes it back.
class KxIconListWidget : public QWidget
{
    Q_OBJECT
public:
    explicit KxIconListWidget(QWidget* parent = nullptr);
    int score() const { return m_score; } // 0: none yet

signals:
    void scoreChanged(int score);

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    int starAt(const QPoint& point) const;
    void setScore(int score);
    void light(int stars);

    int m_score = 0;
    int m_lit = 0;
};

class KxUserFeedBackDialog : public QWidget
{
    Q_OBJECT
public:
    // After a result was applied, or after the user has left without one.
    KxUserFeedBackDialog(QWidget* parent, bool quitCase);

signals:
    // "score", "msg", "contact", "source". Once, when the user sends it; true when his files may go along.
    void sendData(bool uploadFiles, const QJsonObject& data);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QWidget* makeHeader();
    QWidget* makeMainPage();
    QWidget* makeWritePage();
    QWidget* makeThanksPage();
    void send();
    void countDown();

    const bool m_quitCase;
    KxIconListWidget* m_stars = nullptr;
    QPushButton* m_sendButton = nullptr;
    QWidget* m_mainPage = nullptr;
    QWidget* m_writePage = nullptr;
    QWidget* m_thanksPage = nullptr;
    KTextEdit* m_message = nullptr;
    KTextEdit* m_contact = nullptr;
    QCheckBox* m_agreeBox = nullptr;
    QLabel* m_countdownLabel = nullptr;
    QTimer m_timer;
    int m_secondsLeft = 3;
};
