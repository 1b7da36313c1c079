// Pictures without order, each perhaps with a caption, and perhaps a remark about all of them.
#pragma once

#include "service/composing/tidying/drawing.h"

struct AlbumParts {
    struct Picture {
        int shape = 0;
        QRectF box; // what is seen of it, as the user has it
        int caption = -1;
        double largest = 1;  // scale, before it gets blurred
        bool isRead = false; // as screenshots are
    };
    QVector<Picture> pictures; // in the order of reading
    int remark = -1;
    int title = -1;      // one of these texts, where the headline stands among the pictures
    double headFoot = 0; // below which they have their room

    QRectF all() const;
    QVector<int> captions() const;
};

// Nothing where anything else is among them, or where they say something by their places.
std::optional<AlbumParts> findAlbum(const Drawing& drawing);
