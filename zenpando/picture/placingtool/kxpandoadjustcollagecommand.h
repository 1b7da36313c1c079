// "Adjust Collage", for a picture of a collage: opens the tool over the slide.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoAdjustCollageCommand : public KCommand
{
    Q_OBJECT

public:
    explicit KxPandoAdjustCollageCommand(KMainWindow* window, QObject* parent = nullptr);

    void update() override;
    void trigger() override;
    QString customTip() const override;
};
