// A wand whose sparks twinkle in a loop while work goes on.
#pragma once

#include "host/shell/widgets/klitebutton.h"

#include <QVariantAnimation>

class WandLabel : public KLiteLabel
{
    Q_OBJECT

public:
    explicit WandLabel(QWidget* parent);

    void start();
    void stopAtLoopEnd();
    bool isRunning() const { return m_loop.state() == QAbstractAnimation::Running; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QVariantAnimation m_loop;
};
