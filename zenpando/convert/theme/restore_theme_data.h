// A theme that was made of a small copy gets the full pictures of the source back before it is used.
#pragma once

#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/download/cloudtemplatecache.h"

#include <memory>

class KSlideMappingData;

namespace slide_theme
{
class TemplataData;
}

// What a converted theme brings along; both may be null.
struct ThemeRestoreData {
    std::shared_ptr<const KSlideMappingData> originals;                        // of the copy that went to the service
    std::shared_ptr<const slide_theme::cache::LocalTemplateCacheHepler> cache; // keeps the theme for the next time
};

// Answers the size of the theme's file.
qint64 restoreDocumentThemeData(const slide_theme::TemplataData& theme, const ThemeRestoreData& data,
                                slide_theme::ChangeThemeTimeInfoCollector* times = nullptr);
