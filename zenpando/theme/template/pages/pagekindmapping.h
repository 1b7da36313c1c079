// The slides of a presentation by their kinds, as the standard layouts need them. Hidden slides and grids of cells are
// not among them.
#pragma once

#include "host/base/result.h"
#include "zenpando/theme/template/pages/pagerecord.h"

#include <QImage>

#include <deque>

class _Presentation;

class PageKindMapping
{
public:
    explicit PageKindMapping(_Presentation* presentation);

    // The part of the work that needs no tags, so it can be done while the slides are being recognised.
    HRESULT collectPages(bool collectPictures);
    // Reads the tags. To finalise is to join the pieces of titles and to correct the roles of texts, inside the
    // caller's step, on the slides with these indexes (from 0, ascending; empty: all).
    HRESULT analyse(bool finalise, bool collectPictures, const std::vector<int>& slideIndexes = {});

    const PageRecords& pages() const { return m_pages; } // in the order of the slides
    PageRecords pagesOfKind(const QString& kind) const { return m_pagesByKind.value(kind); }
    QRectF mappingSlideRect() const; // points

    struct PageShapes {
        PageRecord* page;
        std::vector<int> shapeIds;
    };
    using PageGroup = std::vector<PageShapes>;
    // Pages whose shapes cover the same places; the same by the shapes with text alone.
    std::vector<PageGroup> layoutGroups() const { return groupByLayout(false); }
    std::vector<PageGroup> layoutGroupsNonEmpty() const { return groupByLayout(true); }
    PageGroup textTitleCandidates() const; // the largest text at the top of each text page that has one

private:
    void collectPictures(PageRecord& page);
    const QImage* storePicture(QImage picture);
    void finalise(const std::vector<int>& slideIndexes);
    std::vector<PageGroup> groupByLayout(bool textsOnly) const;

    _Presentation* m_presentation;
    std::deque<PageRecord> m_records;
    PageRecords m_pages;
    QMap<QString, PageRecords> m_pagesByKind;
    std::deque<QImage> m_pictures;
};
