// The parts of the panel that drops down from the settings button of a task pane.
#pragma once

#include <QAbstractButton>
#include <QVBoxLayout>

namespace pomra
{

class KxPomraTpSettingsBtn : public QAbstractButton
{
    Q_OBJECT

public:
    enum Look { CheckMark, Switch }; // before the text, after it
    KxPomraTpSettingsBtn(const QString& text, Look look, QWidget* parent);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    const Look m_look;
};

class KxPomraTpSettingsSeperator : public QWidget
{
    Q_OBJECT

public:
    explicit KxPomraTpSettingsSeperator(QWidget* parent);

protected:
    void paintEvent(QPaintEvent* event) override;
};

// Its ground is that of the popup around it.
class KxPomraTpSettingWidget : public QWidget
{
    Q_OBJECT

public:
    explicit KxPomraTpSettingWidget(QWidget* parent);
};

} // namespace pomra
