// Larger letters for the texts of a drawing, where they stand. Those of one size keep one.
#pragma once

#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/letters/letter_text.h"
#include "service/composing/tidying/letters/room_for_letters.h"

#include <map>

class Raiser
{
public:
    Raiser(Drawing& drawing, Heights& heights);
    bool run();
    // How much larger all letters together would be.
    double gain();

private:
    // In points, on a slide of the usual size.
    static constexpr double goodLetters = 24;
    static constexpr int fewLetters = 90;   // Latin ones
    static constexpr double goodTitle = 54; // on covers
    static constexpr double mostRaised = 1.7;
    static constexpr double leastRaised = 1.055;
    static constexpr double clearlyRaised = 1.2;
    static constexpr double leastInset = 2;   // of tight words in their box
    static constexpr double narrow = 9;       // sizes of letters; with more lines a text looks like a tower
    static constexpr double comfortable = 16; // and here they may break

    using Text = LetterText;

    struct Step {
        QVector<Text> texts; // in letters of one size
        double by = 1;
    };

    using Kinds = std::map<std::pair<int, int>, QVector<Text>>; // by size; signs, and letters on cards, apart

    // What the larger letters leave to the smaller ones.
    struct Order {
        int letters = 0;    // Latin ones, in all texts
        double heading = 0; // on a slide of the usual size
        double largest = 0;
        double ofSingle = 0; // a text that is alone in its size
        double least = 0;    // below a cover's title the others have no order
    };
    struct Wish {
        double size = 0;
        std::optional<double> bold; // tried before it
        double inWholeLines = 0;    // where no line breaks for it
    };
    QVector<Step> steps();
    Kinds findKinds() const;
    Order orderOf(const Kinds& kinds) const;
    Wish wishFor(const Kinds::value_type& kind, const Kinds& kinds, const Order& order) const;
    double growthOf(Kinds::value_type& kind, Kinds& kinds, const Wish& wish);
    bool standsBesideLongerOnes(const Text& text, const QVector<Text>& texts) const;
    static bool breakEvenly(const QVector<Text>& texts);
    double raiseWithTight(QVector<Text>& texts, double by, double most, const RoomForLetters& room);
    bool fitsInPlace(Text& text, double by);
    void levelGrowth(QVector<Step>& steps, const Kinds& kinds);

    // How large they may be beside others.
    bool hasChart() const;
    bool isAlone(const QVector<Text>& texts) const;

    enum Ground { Sign, Page, Card, Note };

    Ground groundOf(int shape) const;
    static bool isNumber(const QString& text);
    static bool isLabel(const Text& text) { return isOneLine(text) && text.letters.width() < comfortable * text.size; }
    bool areOnFigures(const QVector<Text>& texts) const;
    double mostBesideFigures(const Kinds::value_type& free, Kinds& kinds);
    void keepInLine(QVector<Text>& texts) const;
    double sizeOfKind(int shape) const;
    int lettersOf(const QVector<Text>& texts) const;
    bool isRemark(const QVector<Text>& texts) const;
    double cautionOf(const Text& text) const;
    QVector<Text> growing(const QVector<Text>& texts) const;
    double grownBy(int shape) const { return m_drawing.growth * m_drawing.raised[shape]; }
    double asInTables() const;
    double belowSettled(double size) const;
    double belowHeadline(double share) const;
    double nameBelow(double title) const;
    double belowCoverTitle() const;
    bool isAtFootOfCover(int shape) const;

    // Whether a text fits with larger letters, and where.
    QRectF reachOf(const Text& text, const RoomForLetters& room) const;
    QRectF nearerReachOf(const Text& text, const RoomForLetters& room) const;
    QRectF levelWithPictures(QRectF reach, const Text& text) const;
    const Measure::Text& measured(const Text& text, const SlideLine& line);
    double marginOf(const Text& text, const SlideLine& line, double by) const;
    int rowsOf(const Text& text, double width, double by, double caution);
    bool breaksBadly(const Text& text, double former, double width, double by);
    bool leavesWordsAlone(const Text& text, double former, double width, double by);
    bool breaksWholeLine(const Text& text, double former, double width, double by);
    bool leavesNumberAlone(const Text& text, double width, double by);
    bool breaksHeading(const Text& text, double width, double by);
    bool breaksSentences(const Text& text, double width, double by);
    // Frames are a little wider than their letters need: programs measure them differently.
    // Headings may become bold.
    double spareFor(const Text& text, double by) const { return spareFor(text, by, text.isBroken); }
    double spareFor(const Text& text, double by, bool isBroken) const;
    bool leavesAirAside(const Text& text, double width, double by) const;
    bool leavesAir(const Text& text, double height, double by, bool hasNewLine) const;
    double blankLinesOf(const Text& text, const QString& anchor) const;
    bool isEnumeration(const Text& text) const;

    // Of a text, before its letters grow.
    struct Lines {
        double former = 0; // width
        int rows = 0;
        bool isOneRow = false;
        double widestWord = 0;
        double widest = 0;
        double most = 0; // width that they may take
    };
    bool fits(Text& text, double by, bool keepsLines);
    QRectF offLines(const Text& text, const QRectF& place) const;
    bool hidesLines(const Text& text, const QRectF& letters) const;
    Lines linesOf(Text& text);
    double roomBeside(const Text& text) const;
    QVector<double> widthsFor(const Text& text, double by, const Lines& lines) const;
    std::optional<int> rowsIn(double width, const Text& text, double by, const Lines& lines, bool keepsLines);
    static QRectF placeFor(const Text& text, const QSizeF& size, const QString& anchor);

    void raise(Text text, double by);

    Drawing& m_drawing;
    Heights& m_heights;
    RoomForLetters m_room;
    RoomForLetters m_nearRoom;
    RoomForLetters m_roomAtEdge;
    bool m_mayComeNearer = false; // the last resort, when panels have grown and nothing is arranged anew
    Measure m_measure;
};
