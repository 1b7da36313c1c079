/*
 * Checks what a thumbnail call was given and leaves the drawing to the slide layout help, which is
 * fetched for the presentation on each call. Nothing is kept between calls.
 */
#include "zenpando/beautify/info/thumbnails.h"

#include "zenpando/document/base/slide_size.h"

#include "host/drawing/thumbnails.h"

#include <QFileInfo>

using namespace BEAUTIFYDOCUMENT;

QImage renderSlideThumbnail(_Slide* slide, const QSize& pixels)
{
    return slide ? CreateSlideLayoutHelp(&slide->presentation())->slideImage(*slide, pixels) : QImage();
}

QVariantList masterLayoutThumbnails(_Presentation* presentation, const SlideBase* page, const QSize& pixels, int start,
                                    int count, bool fitsToSlide)
{
    if (!presentation)
        return {};
    // Scaled only on demand; otherwise the pixels are passed on as given.
    const QSize size = fitsToSlide ? scaledSlideSize(presentation, pixels) : pixels;
    return CreateSlideLayoutHelp(presentation)->layoutThumbnails(page, size, start, count);
}

QVariantList localTemplateThumbnails(_Presentation* presentation, const QSize& pixels, const QString& folder, int page,
                                     int pageSize)
{
    // A path that doesn't exist or names a file also gives an empty list.
    if (!presentation || !QFileInfo(folder).isDir())
        return {};
    return CreateSlideLayoutHelp(presentation)
        ->presetThumbnails(pixels, int(slideSizeKind(presentation)), folder, page, pageSize);
}
