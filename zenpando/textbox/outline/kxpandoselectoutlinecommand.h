// The button that floats beside a paragraph, and the levels that it offers. One for a main window.
#pragma once

#include "host/shell/kcommand.h"

#include <QPointer>

class KxPandoSelectOutlineButton;

class KxPandoSelectOutlineCommand : public KCommand
{
    Q_OBJECT

public:
    explicit KxPandoSelectOutlineCommand(KMainWindow* window, QObject* parent = nullptr);
    ~KxPandoSelectOutlineCommand() override;

    // The point is the screen's: the middle of the button's lower edge; sideways, of its right one.
    void showButtonAt(const QPoint& point, bool sideways);
    void hideButton();

    void trigger() override; // asks for the levels; "popupLevels" shows them
    KCommand* clone(KMainWindow* window, QObject* parent) override;
    QWidget* createPocketWidget(QWidget* parent) override;
    QWidget* createExtendedWidget(QWidget* parent) override;
    QString customTip() const override { return tip(); }

public slots:
    void popupLevels();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QPointer<KxPandoSelectOutlineButton> m_button;
};
