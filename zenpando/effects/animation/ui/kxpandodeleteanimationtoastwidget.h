// Says over the middle of the slide that animations were deleted.
#pragma once

#include "zenpando/beautify/info/widgets/kxpandoshorttoast.h"

class KxPandoDeleteAnimationToastWidget : public KxPandoShortToast
{
    Q_OBJECT

public:
    KxPandoDeleteAnimationToastWidget(const QString& text, QWidget* window);
};
