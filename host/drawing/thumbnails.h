// Small pictures of layouts and slides for galleries.
#pragma once

#include "host/document/slide.h"

#include <QImage>
#include <QVariantList>

#include <memory>

// Each entry of a list is a map: "layoutId", "name", "index" (from 1) and "thumb" (a png in Base64).
// Entries of a folder have "path" instead of "layoutId".
class IKSlideLayoutHelp
{
public:
    virtual ~IKSlideLayoutHelp() = default;

    virtual QSizeF pageSize() const = 0; // twips; empty when the presentation is closed
    virtual QImage slideImage(_Slide& slide, const QSize& pixels) const = 0;

    // Layouts of the master that the page belongs to; without a page those of the first master.
    // The start counts from 0, a count of -1 means all.
    virtual QVariantList layoutThumbnails(const SlideBase* page, const QSize& pixels, int start = 0,
                                          int count = -1) const = 0;

    enum SizeKind { Wide = 0, Standard = 1, Phone = 2 }; // 16:9, 4:3, 9:16
    // The first slides of the folder's presentations that have this shape of page. Pages count from 0.
    virtual QVariantList presetThumbnails(const QSize& pixels, int sizeKind, const QString& folder, int page,
                                          int pageSize) const = 0;
};

// Null without a presentation. The presentation has to outlive the helper.
std::unique_ptr<IKSlideLayoutHelp> CreateSlideLayoutHelp(_Presentation* presentation);
