// The cover of a video: what an add-on paints over its poster. All that a cover is stands in tags of the video.
#pragma once

#include "host/base/result.h"

#include <QRectF>
#include <QString>

class QPainter;
class Shape;

// Videos with this tag show a cover. Those whose names begin like the second say how it looks; only where the last
// painting put its parts, which other tags of that family tell, makes no difference to it.
inline const QString mediaCoverFlagTag = QStringLiteral("OVO_VQ_MEDIACOVER_FLAG");
inline const QString mediaCoverTagPrefix = QStringLiteral("OVO_VQ_UNIT_MEDIACOVER_");
inline const QString mediaCoverPlaceTagSuffix = QStringLiteral("RECT");

struct CoverView {
    double pixel = 1;      // in the painter's units. Buttons, gaps and letters count in pixels, at every zoom
    bool isEdited = false; // prompts show
};

class IBeautifyMediaCover
{
public:
    enum Frame : int { FirstFrame = 0, CurrentFrame = 1, PictureFile = 2 };

    virtual ~IBeautifyMediaCover() = default;

    virtual bool isAvailable() = 0;
    // Called while the video is painted, right after its poster. The place lies as the video does, turned or not.
    // Tags that are written meanwhile belong to no step; other edits are not allowed.
    virtual HRESULT paintCover(Shape* video, QPainter* painter, const QRectF& place, const CoverView& view) = 0;
    virtual int reservedQuery() = 0;
    virtual HRESULT setCoverFrame(int mode) = 0; // another poster for the selected video
};
