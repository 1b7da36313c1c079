// A shape of a diagram as it is painted in another colour scheme: fill and line take the colours of their recorded
// roles, also where the document has other ones.
#pragma once

#include "host/drawing/rendermodel.h"

class KDgmRenderModelDelegation : public drawing::DelegateRubberRenderChildModel
{
public:
    using DelegateRubberRenderChildModel::DelegateRubberRenderChildModel;

    drawing::FillFetcher fillFetcher(const drawing::KDrawingEnvParam& environment) const override;
    drawing::OutlineFetcher outlineFetcher(const drawing::KDrawingEnvParam& environment) const override;
};
