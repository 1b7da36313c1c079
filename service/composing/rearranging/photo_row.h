// Photos side by side, each perhaps with a caption below it, that fill whatever place they get.
#pragma once

#include "service/composing/rearranging/photo_crop.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

class PhotoRow
{
public:
    // Null where there is anything else among these.
    static std::unique_ptr<PhotoRow> among(Drawing& drawing, const QVector<int>& figures);

    struct Frames {
        QVector<QRectF> photos; // none where too much of them would be lost
        QVector<QRectF> captions;
        double kept = 1;   // of the photo that loses most
        double scale = 1;  // of them all
        double raised = 1; // the captions
    };
    Frames framesIn(const QRectF& place);
    void insetCaptions(Frames& frames, double by); // on a card, where that costs no further line
    double heightIn(double width);                 // of whole photos, with their captions
    double widthIn(double height);                 // the same
    bool isSingle() const { return m_parts.size() == 1; }
    double gapBeside() const; // from a panel: a single photo joins it, several stand as they do among themselves
    void standApart() { m_isApart = true; } // from it, also a single one
    // On a panel's side a single photo has so nearly its colour that the two would run together.
    bool meltsInto(const QColor& panel, bool isPanelLeft) const;
    void set(const Frames& frames, Heights& heights);
    QVector<int> captions() const;

private:
    struct Part {
        PhotoCrop photo;
        QRectF was;
        ColumnOfTexts caption;
    };

    explicit PhotoRow(Drawing& drawing)
        : m_drawing(drawing)
    {
    }
    bool isRow() const;
    double raisedCaptions() const;
    double gaps() const;
    static double formOf(const Part& part) { return part.was.width() / part.was.height(); }
    double forms() const;
    double widthOf(const Part& part, double all) const;
    double heightBelow(double width); // of captions

    Drawing& m_drawing;
    std::vector<Part> m_parts;
    bool m_isApart = false;
};
