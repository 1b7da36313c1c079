// Gives the words of a cover one panel, without a touch on the art around them. Each way of doing so returns false
// where it finds no room; the next one may be tried then. The panel itself is left to the caller.
#pragma once

#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"
#include "service/matching/fitting/measure.h"

class CoverSetter
{
public:
    // `rules`: lines of the page at the title, which the panel takes in. `others`: by how much each shape's letters
    // would grow otherwise.
    CoverSetter(Drawing& drawing, Heights& heights, const QVector<QRectF>& rules, const QVector<double>& others);

    // All of an empty page, else a band.
    bool run(bool isEmptyPage);
    // Without a panel: the words have one edge, and air between the title and the names. False where others are about
    // as good.
    bool layBlock();

    QRectF panel() const { return m_panel; }
    const QString& colour() const { return m_colours.panel; }
    const QString& ink() const { return m_colours.ink; }
    const QVector<int>& rules() const { return m_rules; }   // which the panel replaces
    int lowestOnPanel() const { return lowestOn(m_panel); } // of the words and what belongs to them

private:
    struct Colours {
        QString panel;
        QString ink;
    };

    // One of the cover's texts, on its way to its new place.
    struct Words {
        int shape = 0;
        double fit = 1;    // what is shown, against what is told: programs shrink texts to their frames
        double size = 0;   // the user's, of its largest letters
        double wide = 1;   // letters, against what is measured: some fonts are replaced, some letters are spaced
        double spread = 1; // the same for lines, with the spaces between paragraphs
        int rows = 1;      // that the user has
        double by = 1;     // larger than the user has it
        double height = 0;
    };

    struct Band {
        QRectF box;
        int texts = 0; // so many of the first stand on it
        double score = 0;
        QVector<Words> words;
        double margin = 1;
        int added = 0; // lines of the title
    };

    // In points, on a slide of the usual size.
    static constexpr double sideMargin = 56;
    static constexpr double belowBand = 24; // to names and dates
    static constexpr double wholePage = 0.9;

    const SlideShape& at(int shape) const { return m_drawing.at(shape); }
    bool isTitle(const Words& words) const { return words.shape == m_words[m_title].shape; }

    // -- what stands there
    bool collect(); // false when there is something else than plain words
    void orderWords();
    void findTitle();
    void findAxis();
    void findRules();
    bool isRule(int shape, int title) const; // a line below the title, or through it
    void findBadge();                        // the number of a section, and the shape that it stands on
    QSizeF sizeOfBadge() const;              // round, where it is nearly so
    double heightOfBadge() const { return m_badge.isEmpty() ? 0 : sizeOfBadge().height() + 16 * m_scale; }
    void placeBadge(const QRectF& band);
    int inBandAtFirst() const; // what stands above the title, and a line below it; names and dates don't
    int lowestOn(const QRectF& panel) const;
    bool isAmongWords(int shape) const;
    bool wouldBeHidden(const QRectF& panel) const;
    bool wouldHide(const QRectF& panel) const;
    bool maySetAnew(int shape) const;
    bool mayStandOn(const QColor& panel, const Words& words) const;
    bool standsBesideWords(int shape) const;
    bool isGround(int shape) const;                // on all of the page, below the words
    bool standsInHead(int shape, int title) const; // above a line of the page, and the title below it
    bool standsByArt(int shape) const;             // beside a logo or sign, to which it belongs
    bool hasUnseenWords() const;                   // somebody has put them out of sight
    bool hasEmphasis(const Words& words) const;    // words that stand out by a colour of their own
    bool hasEffectsOnParagraphs(int shape) const;

    // -- a band
    bool fill(); // on an empty page the accent takes all of it
    bool layBand();
    Band bestBand();
    bool endWithUpright(Band& band) const; // false where the words don't fit beside it
    void findBand(double width, int inBand, double least, Band& best);
    bool reachesEdges(const QRectF& band) const;
    bool leavesRoomForKept(const QRectF& band, const QRectF& names) const;
    // A bar of the page is right above or below the band and its words: with a second one that looks like a mistake.
    bool isNearBar(const QRectF& used, double near, double thinnest) const; // shares of the page's height
    QRectF stripAt(double top, double bottom) const;

    // -- words on the page itself
    QRectF takeMainGroup();
    QString alignmentOf(const Words& words) const { return m_drawing.alignmentOf(words.shape); }
    void alignAsTitle();
    QRectF roomAroundTitle() const;
    bool breaksBadly(const QRectF& room);
    void enlargeShortTitle(const QRectF& room);
    double gapInBlock(int after) const;
    double heightOfBlock() const;
    bool gainsAsBlock() const;
    bool fitsAsBlock(const QRectF& room);

    // -- a section's page in the deck's full colour
    bool fillAboveArt();
    QRectF fieldAboveArt() const;
    bool hasSubtitleInTitle() const;
    bool isSubtitle(const Words& words, const SlideLine& line) const;
    bool breaksSubtitle(double width);
    bool fitsInto(const QRectF& box, double height); // with the widest margins that cost no line
    void straightenLines(const Words& title) const;

    // -- letters
    void calibrate(Words& words);
    bool hasBlankEnd(int shape) const;
    bool hasUnseenFill(int shape) const;
    bool hasFittedLetters(int shape) const;
    bool setSizes(double width); // false when it would be smaller than the user has it
    const Measure::Text& measured(const Words& words, const SlideLine& line);
    double sizeOf(const Words& words, const SlideLine& line, double by) const;
    int rowsIn(const Words& words, double width, double by);
    double heightOf(const Words& words, double width, double by);
    double widthOf(const Words& words, double width);
    bool breaksWord(const Words& words, double width, double by);
    double gapAfter(int words) const;
    double heightOf(int first, int last) const;
    double marginAtEnd() const { return std::min(m_side, sideMargin * m_scale); } // of lines that begin further in
    QRectF columnIn(const QRectF& band) const; // narrower margins leave that at which its lines begin

    // -- the result
    const QColor& hueOfLogo() const; // or of what else the page shows; invalid without any
    std::optional<Colours> coloursOn(const QRectF& area) const;
    bool isDarkAndBare() const; // a page of words that are large already
    bool paint(const Band& found);
    QRectF balanced(const Words& words, QRectF box);
    void setInks(const Words& words, const QString& ink, const QColor& ground);
    void place(const Words& words, const QRectF& box, const char* anchor);
    // The text takes all of its frame, and doesn't change it. Returns by how much it was fitted until now.
    double setFrame(int shape, const char* align, const char* anchor) const;

    Drawing& m_drawing;
    Heights& m_heights;
    const double m_scale;
    const QRectF m_page;
    const QVector<QRectF> m_pageRules;
    const QVector<double> m_others;
    CalmGround m_ground;
    QVector<Words> m_words; // from the top down
    int m_title = 0;
    QVector<int> m_badge; // its shape, and the number in it
    QVector<int> m_rules;
    QVector<int> m_kept;
    bool m_isField = false; // the panel takes the page down to its art
    double m_subtitle = 0;  // the lines after the title's first, against what the user has; 0 where they are none
    double m_headline = 0;  // letters of one that stands elsewhere, which stay the largest
    QRectF m_panel;
    Colours m_colours;
    mutable std::optional<QColor> m_hueOfLogo; // all pixels are read for it
    const char* m_align = "ctr";
    double m_margin = 1; // of the usual one
    double m_more = 1;   // letters, where the user has large ones
    double m_side = sideMargin * m_scale;
    Measure m_measure;
};
