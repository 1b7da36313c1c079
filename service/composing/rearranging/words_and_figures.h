// A column with most of a slide's words, and all else that it shows: pictures, or a drawing that stays as it is.
#pragma once

#include "service/composing/rearranging/rearranger.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

class WordsAndFigures : protected Rearranger
{
protected:
    WordsAndFigures(Drawing& drawing, Heights& heights)
        : Rearranger(drawing, heights)
        , m_column(drawing)
    {
    }
    ~WordsAndFigures() = default;

    bool collect(); // false where there aren't both, or they belong together
    bool standBeside() const;
    bool isTextLeft() const; // or shall be: left stays left, and what stood above comes first

    bool hasAcross() const { return !m_above.isNull() || !m_below.isNull(); }
    QRectF roomBetween(QRectF room, double gap) const; // those lines
    QRectF belowOrnaments(const QRectF& room) const;
    bool isCalmFor(const QRectF& panel) const;
    QRectF bareDrawing() const; // the figures without their captions
    bool isDrawn() const;       // a chart or the like, which has no edges that a panel could join

    ColumnOfTexts m_column;
    QVector<int> m_figures;
    int m_rule = -1;         // an upright line right beside the words, which goes with them
    QRectF m_headline;       // that nobody has marked
    QRectF m_above, m_below; // lines across words and figures, which stay; null where there are none
    QRectF m_words, m_shown;
    bool m_arePictures = false; // which can be laid out anew

private:
    bool isPaper(int shape) const;
    bool isNote(int shape) const; // words in a box of their own
    void sortAsRead();
    bool hasSigns() const;
    bool areMostWords(const QVector<int>& others) const;
    bool hasFigure() const;
    bool isPicture(int shape) const;
    bool overlap() const;
    bool isOnFigure(int text) const;
    void takeAcross(QVector<int>& texts, bool isAbove);
    void takeColumn(QVector<int>& texts);
    void takeNotes();
    void takeRule();
};
