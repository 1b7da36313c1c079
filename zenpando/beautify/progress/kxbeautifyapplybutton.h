// The button that applies a result. The server may deliver its colours, title and icon; all buttons of a class share
// that look once it is known.
#pragma once

#include "host/shell/widgets/klitebutton.h"

#include <QIcon>

struct ApplyButtonLook {
    QColor background;
    QColor pressed;
    QColor hover;
    QColor text;
    QString iconUrl;
    QString iconFile; // empty until the icon is there
    QString title;

    bool isValid() const;
};

class KxBeautifyApplyButton : public KLiteButton
{
    Q_OBJECT

public:
    KxBeautifyApplyButton(const QString& rmsp, QWidget* parent);

    virtual ApplyButtonLook currentLook() const;
    QString rmsp() const;

    void updateLookValid(const ApplyButtonLook& look) { m_lookValid = look.isValid(); }
    void applyLook(const ApplyButtonLook& look); // title and icon; nothing for an invalid look
    void requestLookConfig();                    // asks the server only while no look is known

    // Empty for an address whose file name is not a plain one.
    static QString iconCachePath(const QString& url);

signals:
    void lookApplied(); // the button may need another width

protected:
    virtual bool parseLookConfig(const QByteArray& reply);
    virtual void loadLookIcons();
    void loadIconOf(ApplyButtonLook& sharedLook);

    void drawBackground(QPainter& painter) override;
    void drawText(QPainter& painter) override;

private:
    void takeLookConfig(const QByteArray& reply);

    QString m_rmsp;
    bool m_lookValid = false;
};

// Keeps several looks and shows the one that its owner chooses.
class KxBeautifyApplyButtonEx : public KxBeautifyApplyButton
{
    Q_OBJECT

public:
    using KxBeautifyApplyButton::KxBeautifyApplyButton;

    ApplyButtonLook currentLook() const override;
    void setLookKey(int key) { m_lookKey = key; }

protected:
    bool parseLookConfig(const QByteArray& reply) override;
    void loadLookIcons() override;

private:
    int m_lookKey = 0;
};

void forgetApplyButtonLooks(); // for tests, which share a process
