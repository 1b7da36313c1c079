// Pictures and texts that take the whole free area, in the arrangement that somebody has given them: straight gaps part
// it, and each side is laid out by itself.
#pragma once

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

#include <map>

class Spread
{
public:
    Spread(Drawing& drawing, Heights& heights);
    bool run(bool comeInTurns);
    bool takeSides(bool comeInTurns);

private:
    static constexpr double inLine = 4;        // points
    static constexpr double impossible = -1e9; // merit

    // What moves as one.
    struct Part {
        enum { Picture, Text, Whole } kind = Whole;
        QVector<int> shapes;
        int caption = -1;   // of a picture
        QRectF box;         // as the user has it
        double seen = 0;    // area on the page; 0 for texts
        double largest = 0; // scale
    };

    // The user's arrangement, cut by straight gaps.
    struct Cut {
        QVector<int> parts; // one of them, or pictures
        bool isRow = false;
        int first = -1, second = -1;
        double share = 0; // of the first, where columns are made alike
    };

    struct Laid {
        double merit = impossible;
        QSizeF size;
        QVector<std::pair<int, QRectF>> places; // by parts
    };

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }

    // What there is.
    QRectF solidBox(int picture) const;
    double scaleOfPicture(int shape) const;
    bool collect();
    bool isSign(const Part& part) const;
    bool areTied(const Part& one, const Part& other) const;
    bool isMarkOn(const Part& picture, const Part& mark) const;
    bool joinTied();
    void findCaptions();
    QRectF drawnBox(const Part& picture) const;
    bool isUneven() const;
    bool isWrong();

    // The cuts.
    int add(const Cut& cut);
    int cutApart(QVector<int> parts);
    bool are(const QVector<int>& parts, int kind) const;
    bool areAlike(const QVector<int>& columns, const QVector<int>& others) const;
    int cut(QVector<int> parts);
    QRectF room() const;

    // The arrangement.
    bool arrange(int root, double leastMerit);
    double lettersWanted(double good = 24) const; // in points
    std::pair<Laid, double> bestIn(const QRectF& room, int root);
    Laid lay(int cut, const QSizeF& room);
    Laid layText(int part, const QSizeF& room);
    Laid layPictures(const QVector<int>& parts, const QSizeF& room);
    double visibleOf(const QVector<int>& parts) const;
    double growthOfCaption(int text, double width);
    QRectF placeOfCaption(int part, const QRectF& picture);
    double heightOfCaptions(const QVector<int>& parts, const QVector<QRectF>& pictures);
    bool beginLevel(const QVector<int>& one, const QVector<int>& other) const;
    bool beginAtOneEdge(const QVector<int>& one, const QVector<int>& other) const;
    Laid laySides(int cut, const QSizeF& room);
    Laid layColumns(const Cut& cut, const QSizeF& room);
    Laid joined(const Laid& first, const Laid& second, bool isRow, const QSizeF& room, bool isInLine) const;

    // The text at one side, the pictures at the other.
    void takeRemarks();
    Laid layColumn(int text, const QSizeF& room);
    std::pair<Laid, double> bestSides(int text, const QVector<int>& pictures, const QSizeF& room);

    // Its places on the page.
    QRectF wordsIn(int part, const QRectF& place) const;
    QVector<std::pair<int, QRectF>> withEqualPictures(QVector<std::pair<int, QRectF>> places) const;
    QVector<std::pair<int, QRectF>> withLevelTexts(QVector<std::pair<int, QRectF>> places) const;
    bool hidesArt(const Part& part, const QRectF& place) const;
    bool keepsInLine(const QVector<std::pair<int, QRectF>>& places) const;
    bool keepsRowsInLine(const QVector<std::pair<int, QRectF>>& places) const;
    void levelCaptions(const QVector<std::pair<int, QRectF>>& places);
    bool set(const Laid& chosen, const QRectF& room);

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_gap;
    ColumnOfTexts m_column;
    QVector<Part> m_parts;
    QVector<Cut> m_cuts;
    QRectF m_used;
    double m_top = 0;  // below a line that belongs to the headline
    double m_seen = 0; // area of all that isn't text
    bool m_isWrong = false;
    bool m_isUneven = false;
    bool m_hidesWords = false;
    bool m_hidesMuch = false; // words, or much of another picture
    bool m_isLast = false;
    bool m_areCaptionsAbove = false;
    bool m_comeInTurns = false;
    double m_raised = 1;
    std::map<int, double> m_largestCaptions; // growth by size, once their pictures have places
    int m_turned = -1;                       // a cut that goes the other way
    std::map<std::tuple<int, int, int>, Laid> m_known;
};
