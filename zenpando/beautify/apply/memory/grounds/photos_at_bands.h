// Photos that took a side of the page up to a band of the former look. Where that has gone, they reach the page's edge,
// or the band that the new look has there. What was cut out and stood on a band at the foot stands there, too.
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
    QHash<int, double> m_grounds;  // on which others stood: the upper edges of bands
};
