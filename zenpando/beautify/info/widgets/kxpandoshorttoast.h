// A few words over the slide view. They go by themselves, or with the user's next action.
#pragma once

#include "zenpando/beautify/info/widgets/kxpandoslidetipwidgetbase.h"

class KxPandoShortToast : public KxPandoSlideTipWidgetBase
{
    Q_OBJECT

public:
    KxPandoShortToast(const QString& text, int shownMs, QWidget* window);
    void moveOverSlide(); // its middle

protected:
    void moveOver(const QPointF& middle); // in pixels of the slide view; without one the toast stays in the corner
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QString m_text;
};
