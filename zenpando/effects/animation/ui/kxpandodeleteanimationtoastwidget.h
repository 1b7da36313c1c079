// Says over the middle of the slide that animations were deleted. It goes by itself, or with the user's next action.
#pragma once

#include "zenpando/beautify/info/widgets/kxpandoslidetipwidgetbase.h"

class KxPandoDeleteAnimationToastWidget : public KxPandoSlideTipWidgetBase
{
    Q_OBJECT

public:
    KxPandoDeleteAnimationToastWidget(const QString& text, QWidget* window);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void moveOverSlide();

    QString m_text;
};
