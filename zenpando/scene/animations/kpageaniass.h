// Animates covers, sections and ends: their title, subtitle, number and QR code. It takes the place of all animations
// that the slide has.
#pragma once

#include "zenpando/scene/animations/kaniassbase.h"

class KPageAniAss : public KAniAssBase
{
public:
    HRESULT applyAnimation(int id, const QString& path, const QString& key, _Slide& slide) override;
    HRESULT cleanAnimation(_Slide& slide) override;
    bool isAnimated(_Slide& slide) const override;
    HRESULT getExtFilter(_Slide& slide, QJsonObject& filter) override;
};
