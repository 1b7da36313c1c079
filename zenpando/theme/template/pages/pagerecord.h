// What is known of one slide while the slides are moved onto the standard layouts.
#pragma once

#include "zenpando/beautify/identify/identify.h"
#include "zenpando/theme/template/pages/slidetagsnapshot.h"

#include <QMap>

#include <memory>

class QImage;

struct PageRecord {
    _Slide* slide = nullptr;
    std::unique_ptr<SlideTagSnapshot> snapshot; // null until the pages are analysed
    std::unique_ptr<identify::diagram::Identify> identify;
    identify::diagram::Diagrams diagrams; // point to the records of "identify"
    bool identified = false;
    bool contentsChanged = false; // its diagram was found by rules, not by its tags

    // How the decorations at its edges look, by the ids of their shapes. Equal pictures of all pages are one object.
    QMap<int, const QImage*> pictureMap;

    std::vector<const QImage*> pictures() const; // each once
};

using PageRecords = std::vector<PageRecord*>;

// All its shapes, with and without text. They go with the identification: keep ids.
identify::diagram::ShapeList textEntries(PageRecord& page);

void identifyPage(PageRecord& page, bool* contentsChanged = nullptr); // only the first call works
void clearPageIdentification(PageRecord& page);                       // after its shapes have changed

bool isPageSelected(const PageRecord& page, const std::vector<int>& sortedIndexes);
QRectF pagesSlideRect(const PageRecords& pages); // points; empty without pages
