// Photos that took a side of the page up to a band of the former look. Where that has gone, they reach the page's edge,
// or the band that the new look has there.
#pragma once

#include "host/base/result.h"

#include <QHash>

class _Slide;

class PhotosAtBands
{
public:
    explicit PhotosAtBands(_Slide& slide);
    HRESULT keep(_Slide& slide) const; // inside the caller's step

private:
    QHash<int, Qt::Edges> m_edges; // where bands were, by the ids of the photos
};
