/*
 * Fetches fill and outline as the base class does, then swaps in the colours of the shape's
 * recorded roles and keeps the interpreter.
 */
#include "zenpando/document/diagrams/kdgmrendermodeldelegation.h"

#include "zenpando/document/units/scheme_color_tags.h"

drawing::FillFetcher KDgmRenderModelDelegation::fillFetcher(const drawing::KDrawingEnvParam& environment) const
{
    const drawing::FillFetcher own = DelegateRubberRenderChildModel::fillFetcher(environment);
    // Roles are on record with a shape, so a model without one keeps the base class's answer.
    if (!shape())
        return own;
    return {own.interpreter(), BEAUTIFYDOCUMENT::fillInRole(*shape(), own.fill())};
}

drawing::OutlineFetcher KDgmRenderModelDelegation::outlineFetcher(const drawing::KDrawingEnvParam& environment) const
{
    const drawing::OutlineFetcher own = DelegateRubberRenderChildModel::outlineFetcher(environment);
    if (!shape())
        return own;
    return {own.interpreter(), BEAUTIFYDOCUMENT::outlineInRole(*shape(), own.outline())};
}
