// Designs that have the standard layouts, and the step that moves a presentation's slides onto them. All edits stand
// inside the caller's step. Indexes of slides count from 0.
#pragma once

#include "host/base/result.h"
#include "zenpando/document/designs/layoutkinds.h"
#include "zenpando/web/utils/telemetry.h"

#include <QRectF>

#include <memory>
#include <vector>

class CustomLayout;
class Design;
class PageKindMapping;
class _Presentation;
class _Slide;

inline const QString standardThemeDesignName = QStringLiteral("Zavuri 主题");

HRESULT findLayoutByName(Design& design, const QString& name, CustomLayout** layout);
HRESULT getOrCreateLayout(Design& design, int kind, CustomLayout** layout, int position = -1); // from 0; -1 = end
HRESULT rebuildStandardLayouts(Design& design);                                                // no slide may use it
bool hasStandardLayouts(const Design& design);                                                 // and no others
HRESULT addStandardThemeDesign(_Presentation& presentation, Design** design); // the first of the designs from then on
HRESULT preserveCustomDesigns(_Presentation& presentation); // they stay when their slides have left them

enum StandardLayoutFlag : unsigned {
    KeepPictures = 1,
    DropPictures = 2,
    TextPagesAsTheyAre = 4, // no pieces are joined, no roles corrected, and the master takes their layout's shapes
    CompareDecorations = 8,
    StandardLayoutsKeepingPictures = KeepPictures | CompareDecorations,
    StandardLayoutsDroppingPictures = DropPictures | CompareDecorations
};

// An empty list is filled with all slides; an empty mapping is made. With `needsCoverAndEnd` it fails unless the first
// cover and the first end slide stand on layouts of their kinds.
HRESULT mapTemplateLayouts(std::unique_ptr<PageKindMapping>& mapping, _Presentation& presentation, unsigned flags,
                           std::vector<int>& slideIndexes, DurationMap* durations, bool needsCoverAndEnd = false);
// The part of it that needs no tags.
HRESULT recognizeSlidePages(std::unique_ptr<PageKindMapping>& mapping, _Presentation& presentation);

QRectF presentationSlideRect(_Presentation& presentation);   // points
QString slideLayoutName(const _Slide& slide);                // empty without a layout
HRESULT setSlideLayout(_Slide& slide, CustomLayout& layout); // with the layout's background
bool isSlideInIndexList(const _Slide* slide, const std::vector<int>& sortedIndexes);

// Beside date, footer and number, three shapes on the layout for title and content, of which one is a body and one at
// most a title.
bool isPlainTitleContentSlide(_Slide& slide, const QString& layoutName);
