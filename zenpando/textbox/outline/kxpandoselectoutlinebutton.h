// Floats above the main window and leaves the caret where it is.
#pragma once

#include "host/shell/quickhelp.h"

class KxPandoSelectOutlineButton : public KQuickHelpShadowButton
{
    Q_OBJECT

public:
    explicit KxPandoSelectOutlineButton(QWidget* parent);

protected:
    bool event(QEvent* event) override;
};
