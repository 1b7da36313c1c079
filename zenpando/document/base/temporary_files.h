// Pictures that pages show and placeholders that layouts begin with, and the end of temporary files.
#pragma once

#include "host/base/result.h"
#include "host/document/slide.h"
#include "host/drawing/pictureatom.h"

#include <QImage>
#include <QStringList>
#include <QThreadPool>

#include <atomic>

// Deletes files in the background, one after the other, without hurry.
class KRemoveTempFileMgr
{
public:
    KRemoveTempFileMgr();
    ~KRemoveTempFileMgr(); // ends the work at the next file; what is left stays

    void removeFiles(const QStringList& paths);

private:
    QThreadPool m_worker;
    std::atomic_bool m_stops = false;
};

namespace BEAUTIFYDOCUMENT
{

// Where the storage service keeps a presentation for a while. A new name at each call.
QString makeTempPptxObjectKey();

// In the given size, stretched or cut around the centre; without a size as it is. Null when it can't be drawn.
QImage blipImage(const drawing::PictureAtomPtr& atom, const QSize& size = {}, bool crop = false);
// A png file in the cache that stays; empty on failure.
QString exportBlipImage(const drawing::PictureAtomPtr& atom, const QSize& size = {}, bool crop = false);

// Of the first slide, in a file that lives as long as the application; empty on failure.
QString exportSlideRangeThumbnail(const SlideRange& slides, const QSize& size);
QStringList exportSlideThumbnails(_Presentation* presentation, const QSize& size);

// A small picture in the middle of the slide, which the user's own will replace. Null on failure.
Shape* insertPlacingPicturePlaceholder(_Slide* slide);
Shape* insertCollagePlaceholder(_Slide* slide);

// Pages can't open files of this machine. Answers the picture as a "data:" address and deletes the file; empty on
// failure.
QString takePictureAddress(const QString& path);
QByteArray saveImageToBuffer(const QImage& image, const char* format); // empty on failure
QString presetLayoutResPath(); // the folder of the preset layouts; empty without them

} // namespace BEAUTIFYDOCUMENT
