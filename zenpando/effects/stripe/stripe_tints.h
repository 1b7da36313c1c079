// The ways to colour a diagram of items in the theme's accents. A diagram whose design has accents of its own is never
// tinted: it gets its recorded colours back, which follow the theme.
#pragma once

#include "zenpando/effects/stripe/stripeenumlayout.h"

enum class StripeTint : int {
    OneAccent = 1,
    AccentsInTurn = 2, // from three items
    SecondStressed = 3 // from two; the others are toned down
};

// Each takes an empty record and fills it. A tinted diagram counts as one without accents from then on.
bool usesAccentColors(StripeEnumLayout& layout);
// Inside the caller's step. E_FAIL for an unknown tint that would be needed.
HRESULT applyStripeEnumColors(StripeEnumLayout& layout, int tint, bool usedAccentColor);

// These take a filled record.
bool hasAccentSchemeTags(const StripeEnumLayout& layout);
bool hasAccentColors(const StripeEnumLayout& layout);
HRESULT restoreTagColors(const StripeEnumLayout& layout);
HRESULT applySingleAccentColors(const StripeEnumLayout& layout);
HRESULT applyCyclingAccentColors(const StripeEnumLayout& layout);
HRESULT applyEmphasisColors(const StripeEnumLayout& layout);
