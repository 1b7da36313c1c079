// Where a figure and the remarks around it stand when both get larger: the remarks in columns of one width beside it,
// each as near to its spot as the others allow.
#pragma once

#include "service/composing/rearranging/remarks/remarks_found.h"
#include "service/composing/tidying/pictures/column_of_texts.h"
#include "service/package/geometry.h"

class RemarksPlaces
{
public:
    static constexpr double padding = 10; // of panels, in points on a slide of the usual size

    struct Places {
        QRectF figure;
        QVector<QRectF> remarks;
        QVector<double> raised;  // their letters
        bool beginLevel = false; // their lines, from one side to the other
        double spareAbove = 0;   // them, then
        double merit = 0;
    };

    RemarksPlaces(Drawing& drawing, const Remarks& remarks);

    std::optional<Places> best();
    double gainOf(const Places& places) const; // of all letters, on average
    QTransform moveTo(const Places& places) const { return transformBetween(m_remarks.shown, places.figure); }

private:
    static constexpr double between = 12; // remarks, in points

    struct Sizes {
        QRectF room;
        double figure = 1;  // against the user's
        double letters = 0; // of the remarks beside it
        double raised = 1;  // at most
    };
    struct Column {
        Remarks::Side side = Remarks::Left;
        QVector<int> remarks;
        double left = 0, width = 0;
        QVector<double> heights;
        bool hasLines = false; // to spots on the figure
        bool isPaired = false; // its only remark, with that at the other side
    };

    const SlideShape& at(int remark) const { return m_drawing.at(m_remarks.all[remark].shape); }
    QVector<QRectF> rooms() const;
    double mostGrown(const QRectF& room) const;
    double besideFigure(Remarks::Side side, double scale) const;
    double widestAside(double letters) const;
    std::optional<Places> placesFor(Sizes sizes);
    QRectF spanOfLine(int remark, const Places& places, const QRectF& room) const;
    void placeLines(Places& places, Sizes& sizes);
    bool hidesArt(const Places& places) const;
    void bringLinesNear(Places& places) const;
    double tailBelow(int remark, double height) const;
    bool measure(Column& column, const Sizes& sizes, Places& places);
    bool arePair(const Column& left, const Column& right) const;
    bool level(Column& left, Column& right) const;
    double heightOf(const Column& column) const;
    void fill(Column& column, double height) const;
    bool place(Column& column, const Sizes& sizes, Places& places);
    double levelOfRow(int remark, const Places& places) const;
    double levelOf(const Remarks::Leader& leader, const Places& places) const;

    Drawing& m_drawing;
    const Remarks& m_remarks;
    ColumnOfTexts m_column;
    const double m_scale;
    QRectF m_headline, m_title; // its frame
};
