// Switches that the server delivers for the way in which themes are applied.
#pragma once

#include <QSet>

struct ThemeTemplateOptions {
    static constexpr int SameIndex = 0; // ways of recolouring
    static constexpr int FromTag = 1;

    int applyType = FromTag;
    bool isApplyResourceDgm = false;
    QSet<int> targetChartTypes;
    bool keep_picture = true;
    bool isusertemplatefollowslayout = true;
    bool isquarxtemplatefollowslayout = true;
    bool repeat_standard_layout = false; // also for decks that have the standard layouts already
    bool loaded = false;
};

// Once. What is missing or of another type stays as it is.
void loadThemeTemplateOptions(ThemeTemplateOptions& options);
void copyThemeTemplateOptions(ThemeTemplateOptions& destination, const ThemeTemplateOptions& source); // but "loaded"
