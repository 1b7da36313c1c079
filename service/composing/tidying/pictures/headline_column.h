// A headline above pictures can stand beside them, and leave them the whole height that is calm.
#pragma once

#include "service/composing/tidying/pictures/column_of_texts.h"

class HeadlineColumn
{
public:
    explicit HeadlineColumn(Drawing& drawing);

    struct Place {
        QRectF panel;       // for the headline
        QRectF beside;      // what is left
        double by = 1;      // letters
        bool isPage = true; // the panel reaches its edges; else it is as high as the pictures
    };
    QVector<Place> places(); // the largest letters first; none where it has to stay
    void set(const Place& place, const QRectF& pictures);

private:
    bool mayMove() const;
    double faceScale();
    bool keepsWords(double width, double by);
    QRectF calmArea(); // with the headline and the pictures

    Drawing& m_drawing;
    ColumnOfTexts m_column;
    Measure m_measure;
    int m_title = -1;
    double m_faceScale = 1;
    QImage m_ground; // without the headline
};
