// Whether pages of two designs say the same, in one presentation or in two. Ids of all kinds, the design's name, its
// preserved flag and the slides that links jump to don't count; tags and the bytes of pictures do.
#pragma once

class CustomLayout;
class _Master;

bool haveEqualThemes(const _Master& a, const _Master& b);
bool areEqualMasters(const _Master& a, const _Master& b);           // with their themes, whatever layouts they have
bool areEqualLayouts(const CustomLayout& a, const CustomLayout& b); // whatever their masters
