#pragma once

struct ThemeFontExtractInfo;

// Three events: what was found, how long it took, and which categories have a font.
void postExtractFontEvents(const ThemeFontExtractInfo& info);
