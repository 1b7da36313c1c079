// Icons of diagrams and layouts give way to downloaded ones. The new shape takes the old one's middle, tags and look.
// Both stand inside the caller's step; units that were built before know only the old shapes.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/online/matching/featureresult.h"

// Each icon among the units and below them takes one of those that the service lists for it or for its container.
// The first failure ends it; a file outside the template cache is one.
HRESULT applyUnitIcons(const std::vector<KPandoBeautifyUnit*>& units, const FeatureResult::ReplaceContentSet& table);

// The unit when it is an icon, or all icons below it. S_FALSE when there is none.
HRESULT applyIconRecord(KPandoBeautifyUnit& unit, const NumIconInfo& icon);
