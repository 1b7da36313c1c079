// Animates one diagram of the slide, item by item. The rest of the slide keeps its animations. Pages don't hear of its
// steps.
#pragma once

#include "zenpando/scene/animations/kaniassbase.h"

class KNormalDiagramAniAss : public KAniAssBase
{
public:
    HRESULT applyAnimation(int id, const QString& path, const QString& key, _Slide& slide) override;
    HRESULT cleanAnimation(_Slide& slide) override;
    bool isAnimated(_Slide& slide) const override;
};
