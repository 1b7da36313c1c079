// Lays plain texts on a panel at one side of the page, and pictures at the other.
#pragma once

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

class Besider : Rearranger
{
public:
    Besider(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
        , m_column(drawing)
    {
    }

    bool run();

private:
    // In points, on a slide of the usual size.
    static constexpr double gap = 18;
    static constexpr double padding = 16;
    static constexpr int fewestLetters = 40; // fewer are a caption, or a headline

    struct Arrangement {
        QRectF panel;
        QVector<QRectF> pictures;
        double padding = 0; // of the panel; 0 for the usual one
        double raised = 1;
        double broken = 0; // of short lines
        double scale = 1;  // of the pictures
        double merit = -1e9;
    };

    bool isHeadlineAmongTexts() const;
    void take(const Arrangement& best);
    bool standBesideOthers();
    bool areLedTo() const;
    bool canBeSet();
    bool isPicture(int shape) const;
    QRectF shownBox(int picture) const;
    bool isInOwnBox(int text) const;
    double paddingOf(const Arrangement& chosen) const;
    bool collect();
    void sortAsRead();
    bool isColumn() const;
    bool hasRemarkApart() const;
    QRectF headlineNow() const;
    bool areTied();
    bool standBeside() const;
    bool becomesColumn(const Arrangement& tried) const;
    bool isTextLeft() const;
    QRectF picturesNow() const;
    bool isHeadlineBeside(const QRectF& panel) const;
    bool isFree(const QRectF& panel) const;
    static bool breaksLines(const Arrangement& tried);
    bool gainsMuch(const Arrangement& tried) const;
    bool isWorthIt(const Arrangement& tried) const;
    bool isCut() const;
    double padded(double by) const { return by * padding * m_scale; }
    double leastPadding(double raised) const; // large letters need more air
    bool keepsLines(double width, double by);
    double lettersWanted() const;
    QRectF freeRoom() const;
    QRectF alignedRoom() const;
    Arrangement arrange();
    Arrangement withStrip(const QRectF& room);
    Arrangement bestIn(const QRectF& room);
    bool judgePictures(Arrangement& tried, const QRectF& place) const;
    bool addPanel(Arrangement& tried, const QRectF& room);
    Arrangement withPicturesKept(const QRectF& room);
    void setPictures(const Arrangement& chosen);
    void setTexts(const Arrangement& chosen);

    ColumnOfTexts m_column;
    QVector<int> m_pictures;
    mutable QHash<int, QRectF> m_shownShares; // of pictures
    QRectF m_headline;
    bool m_hidesMuch = false, m_hidesWords = false;
    double m_hiddenWords = 0; // share of a text
    bool m_keepsPlaces = false;
    bool m_areOrnaments = false; // the pictures
    bool m_isShort = false;      // the text: it needs no column
};
