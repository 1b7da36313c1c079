// What somebody has drawn on a slide, on its way to tidier places. The steps work on copies of the boxes, in their
// order; each tells whether it has changed something. Only the colours go to the file at once.
#pragma once

#include "service/composing/page/areas.h"
#include "service/composing/page/margins.h"
#include "service/composing/page/pageart.h"
#include "service/composing/tables/tablegrowth.h"
#include "service/composing/tidying/tidying.h"

class Drawing
{
public:
    Drawing(SlideFile& slide, const TidyingOrder& order);

    // A headline that runs into pictures or other words takes a free place as one line.
    bool clearHeadline();
    bool joinBrokenLines(); // numbers, and what stood in one line until another face made it wider
    // Frames that are a little too narrow for a word, or for the last sign of a line, take the room beside them.
    bool widenTornTexts();
    // Boxes become as high as their words, which run over their edges.
    bool holdWords();
    // What nearly stands in a row or column does so.
    bool alignRows();
    // Words on a photo get a panel in its own tone, and on that the whole area. What brings a ground has it anyway.
    // On the deck's own art only what is hard to read.
    bool calmGround();
    void fitCalmGround(); // that panel ends below what stands on it
    // Pictures take the whole free area, in rows of equal height and without their empty edges. Drawn or written ones
    // stand on plates. Those that lie over each other, and enter one after the other, stay so.
    bool layPictures(bool comeInTurns);
    // The largest one grows where it stands, with what lies on it and its caption.
    bool enlargePicture();
    // Those side by side, or one above the other, end in one line, where that costs them little of their edges.
    bool levelPhotos();
    // Of words that have one width, while the pictures haven't: these would take them along.
    bool haveColumnsBelowPictures() const;
    // Pictures and texts that somebody has put wherever there was room take the whole free area, in his order. What lay
    // on words or on each other comes off them.
    bool spreadOut(Heights& heights, bool comeInTurns);
    // A text above or below small pictures takes one side of the page, and these the other.
    bool takeSides(Heights& heights, bool comeInTurns);
    // The slide's only table or chart takes the free room. Tables get larger letters and even rows, without lines
    // between their columns; charts larger labels.
    bool growTables(Heights& heights);
    // Of a chart with that size: by how much its small letters can grow, so that each still has its place.
    double growthOfLabels(int chart, const QSizeF& size) const;
    int intervalOfLabels(int chart, double room) const;
    double widthOfSteps(const pugi::xml_node& space) const; // by the size of its letters
    void growLabels(int chart, double by);
    bool growLabelsInPlace(); // of all charts that haven't grown with them
    // One of the ways below to set all anew, by its name. False where it suits the slide no better than what it has.
    bool rearrange(const QString& name, Heights& heights);
    // Two areas of one height: the texts on a panel, and beside it the pictures. Both come out as large as they were,
    // or larger.
    bool layBeside(Heights& heights);
    // Boxes and words that are joined by lines fill the free area in straight rows and columns.
    bool layJoined(Heights& heights);
    // What is remarked on a figure stands in columns beside it.
    bool layRemarks(Heights& heights);
    // Pictures take the page up to its edges, beside or below a headline on a panel of its own.
    bool layFilled(Heights& heights);
    // A few pictures without order come into rows or columns that end in line, with their captions below them.
    bool layAlbum(Heights& heights);
    // The words on a quiet panel up to the page's edge, and the rest as large as the page allows.
    bool laySplit(Heights& heights);
    // A photo beside the words takes its side of the page, up to the edges.
    bool layPhotoAtEdge(Heights& heights);
    void inkOn(int text, const QColor& ground);        // letters that can be read there, for good
    void keepReadable(int text, const QColor& ground); // the same where some can't
    // Two to six parts that are made alike, such as an icon with its heading and text, get equal cards that fill the
    // page.
    bool laySameParts(Heights& heights);
    // Commands and code stand on quiet panels, with lines and indents as they are and letters that are hardly smaller,
    // but for those that ran off the page.
    bool layListing(Heights& heights);
    // Code in a box of its own is as large as that allows.
    bool fillBoxesOfCode(Heights& heights);
    // It takes the room that is free around it. What stands in rows and columns also grows into the gaps between them,
    // if its letters gain much more by that.
    bool grow();
    // Panels grow into the gaps around them, where their words gain much by it.
    bool growPanels(Heights& heights);
    void centreArrows();
    double gainOfLetters(Heights& heights);  // that there is room for: by how much, times their number
    double scaleOfLetters();                 // on average, with what there is room for
    QVector<QVector<int>> longTexts() const; // that stand on nothing yet, with the short lines near them
    // Words that lie over others, run over the page's foot or break within themselves.
    bool partTexts(Heights& heights, bool mayMove);
    bool liftOffArt();
    // Headings with their notes, in alike columns, make room for each other: the smallest letters grow first.
    bool growColumns(Heights& heights);
    // As far as their places allow.
    bool raiseLetters(Heights& heights);
    bool isClearlyLarger() const; // some of it
    // Between the words of justified lines, which are wide in narrow columns.
    void closeGaps();
    // That are wider than their chart.
    bool wrapChartTitles();
    bool showHiddenBars();
    // Words that are hard to read.
    bool mendInks();
    // White ones of a table's style, on pale cells.
    bool mendHeadsOfTables();
    // Pale or empty boxes with words take the deck's full colours; those that share one still do.
    bool fillBoxes();
    bool standsAbove(int text) const;
    // Groups that are made alike, such as pictures with their texts, get a card each.
    bool putGroupsOnCards();
    // So do the points of a text, where they stand, with all that belongs to them.
    bool putPointsOnPanels(Heights& heights);
    // Beside pictures all words stand on one that is level with these.
    bool putWordsOnPanel(Heights& heights);
    // In a list without them, those that lead others stand out.
    bool liftLeadingPoints();
    // So do texts of some length.
    bool putTextsOnCards();
    // The words of a cover become one block on a panel of the accent: the whole page where it is empty, else a band
    // where it is calm. Nothing when something else stands among them.
    bool setCover(Heights& heights);
    // They do so on the page itself, where it is calm.
    bool setBlockOfCover(Heights& heights);
    // Its words take one bold step in size, and the art stays as it is.
    bool enlargeCover(Heights& heights, bool onlyOnArt);
    // Its picture grows where it is.
    bool enlargePictureOfCover();
    // One of nothing but words on an empty page stands on the accent.
    bool paintCover();
    // On a list that is pale but for some rows, these lie on a band.
    bool markStrongRow();
    // Quiet steps that give the page a look: a ground that holds the drawing together, and colour for its headline.
    bool decorate(Heights& heights, bool mayHold, bool earnsPanels);
    // What the steps above have put below the drawing, which keeps its place from then on.
    bool hasOurs() const;
    void write();
    bool isCalmIn(const QRectF& area) const;
    // The page's own, from one end of that area to the other. Invalid without one.
    QColor barIn(const QRectF& area, int thinnest) const;                  // in pixels
    QString clearLook(const QVector<int>& texts, const QRectF& box) const; // empty where they would suffer
    // For large panels beside pictures: on tinted paper a lighter one is a glaring slab.
    QString quietLook(const QVector<int>& texts, const QRectF& box) const;
    // A full colour of the deck's, for white words. Empty where the page or the words ask for a quieter panel, such as
    // those that say something by their own colour.
    QString strongLook(const QVector<int>& texts, const QRectF& box) const;
    bool carriesPanel(const QRectF& area) const;                                 // what it would hide there is no loss
    bool mayTakePanel(const QRectF& area) const;                                 // or next to nothing
    QString cardLookBelow(const QVector<int>& shapes, const QRectF& card) const; // empty where words would suffer
    QColor cardColour(const QColor& ground) const;
    void fill(int text, const QRectF& panel, double padding); // that is its own box
    // For one that enters after a while: a card would stand there empty.
    void bringPanel(int text, const QRectF& panel, const QString& look, double padding);
    pugi::xml_node addBelow(const QString& name, const QRectF& box, const QString& look); // below the drawing
    struct Ground {
        QColor colour;
        bool isEven = false;
    };
    Ground groundBelow(const QRectF& card) const; // before it is added
    void coverGround(const pugi::xml_node& card, const Ground& ground) const;
    pugi::xml_node addCard(const QRectF& box, const QString& look) { return addCard(box, look, groundBelow(box)); }
    pugi::xml_node addCard(const QRectF& box, const QString& look, const Ground& ground); // below the drawing

    const SlideShape& at(int shape) const { return content.shapes[shape]; }
    int topOf(int shape) const { return at(shape).group < 0 ? shape : at(shape).group; }
    bool isLine(int shape) const { return at(shape).kind == SlideShape::Kind::Line; }
    std::pair<QPointF, QPointF> endsOf(int line) const;
    // The box that it has with these ends. None when it would have to turn over.
    std::optional<QRectF> lineBetween(int line, const QPointF& from, const QPointF& to) const;
    bool isSeen(int shape) const;        // by itself: it is no group, and no empty frame
    QVector<int> outermost() const;      // groups, and what is seen by itself
    bool isDeepInGroup(int shape) const; // or in one that is turned: its measures are not those of the page
    bool isPlainText(int shape) const;   // by itself on the page, upright, and without a panel or formulas
    // A text, on another shape of the drawing that has such a contrast to the ground.
    bool liesOnPanel(int shape, double least = 1) const;
    double hangOfMarks(const QRectF& used) const;
    double largestGrowthOf(const QVector<int>& shapes) const; // as one, with the members of groups
    bool keepsLeft(const QRectF& used) const;
    QRectF withinMargins() const;         // of the sheet
    QRectF areaBelow(double top) const;   // there, with all that is shown already
    bool hasSpeechBubbles() const;        // whose tails reach out to those who speak
    bool isHeadlineBesidePicture() const; // with the words below it, which would leave it with another arrangement
    // Of that room, what keeps the headline's distance to both sides, unless something has come nearer.
    QRectF inLineWithHeadline(QRectF room, const QRectF& used) const;
    QRectF betweenDecksMargins(QRectF room, const QRectF& used) const; // at both sides, unless it is outside already
    bool isPlacedOnPaper(int shape) const;                             // a text, by its layout
    // Not where its lines begin at the edge, however wide they are.
    bool isCentredBelow(int caption, const QRectF& picture) const;
    QRectF freeRoom(double gap) const;              // also beside the place that the layout has for texts
    QRectF shownBox(int shape) const;               // what can be seen of it, where it stands by now
    QRectF withMarks(int text, QRectF words) const; // that stand before its lines
    // The same as is shown, with marks, and with rows of a table that run out of its frame.
    QRectF coveredBy(int shape) const;
    QRectF withoutInsets(int shape, const QRectF& box) const;
    QRectF withinForm(int shape) const;  // circles have less room than their box
    QRectF lineOfWords(int shape) const; // of a text that is one line, without what its spacing adds above it
    bool isSubtitle(int text) const;
    // From texts in their order: a line above all else, in letters that are no smaller, which nobody has marked as the
    // headline, or the line right below that. Null where there is none.
    QRectF takeHeadline(QVector<int>& texts) const;
    QColor headlineInk() const; // invalid without a headline
    void writeSpaces(int text) const;
    void writeLetters(int shape, double by) const;    // so much larger, but below the headline
    double weightAsTitle(int shape) const;            // among the texts of a cover
    bool isOpaque() const;                            // nothing shines through it
    bool areCardsLighter(const QColor& ground) const; // on tinted paper: beside pictures that is a glaring slab
    bool melts(int picture) const;                    // into the ground, without an edge
    double leftOfHeadlineBesideBar() const;
    QString alignmentOf(int text) const; // "l", "ctr", "r" ...
    QString alignmentOnCover(int title) const;
    bool isLogoOfCover(int picture) const; // drawn on the page's own ground
    bool isBadge(int picture) const;       // such as a small logo, which stays small
    bool isOrnament(int picture) const;    // the only picture, a small figure on the page's own ground: no poster
    bool isPlate(int picture) const;       // a small sign on a ground of its own, such as a licence's
    bool isWriting(int picture) const;     // a formula, on the page's own ground
    bool isHardToRead(int text) const;     // on what the deck has behind it
    bool isEvenIn(const QRectF& area, const QColor& ground, double alike = 1.3) const; // below the drawing
    // The ground without headline and footers, and perhaps some ornaments.
    QImage withoutLetters(const QColor& ground, const QVector<QRectF>& ornaments = {}) const;
    bool isEvenBelowLetters(const QRectF& area, const QColor& ground);        // without headline and footers
    bool isBackdrop(int text) const;                                          // faint and large, with other words on it
    double topOfRoomAbove(const QRectF& words, const QRectF& headline) const; // below that, and its rule or panel
    double topBelowHeadline() const; // from where the page is even below the headline, or 0
    QSet<std::pair<int, int>> linesAtBoxes() const;
    void place(int shape, const QRectF& box); // a top shape, with the members of a group
    // Some top shapes in their form, with letters and lines. `isWhole`: they are the drawing.
    void magnify(const QVector<int>& shapes, const QTransform& move, bool isWhole);
    bool showsThrough(int box) const;                       // a fill would hide what lies behind it
    bool hasPlainInk(int text, const QColor& ground) const; // that can be seen, and no links
    bool hasOneInk(int text, const QColor& ink) const;
    void setInk(int text, const QString& ink);
    QString bandBelow(int title, const QColor& ground) const; // its colour; empty where it would look like a patch

    SlideFile& slide;
    const TidyingOrder& order;
    const SlideContent& content;
    const QRectF page;
    const QRectF sheet; // of the page, or all of it
    const Margins margins;
    const double scale;
    QVector<int> body;              // with the members of groups
    QVector<QRectF> boxes;          // of all shapes, as they will be
    QVector<QRectF> letters;        // where they stand in these
    QVector<double> raised;         // letters, by so much more than the drawing
    QHash<int, double> raisedNotes; // texts whose smaller lines grow by more than their heading
    QRectF headArea;                // for the headline, beside or above pictures
    QRectF panel;                   // below its texts, beside the pictures
    QHash<int, double> spaces;      // between the paragraphs of texts that get their own, in points
    QSet<int> entering;             // ids of shapes that come after a while in the show
    QSet<int> forgotten;            // frames around nothing
    QSet<int> parted;               // texts that have just the room they need
    QSet<int> labelled;             // charts with larger letters
    QSet<int> inked;                // and those in the ink that suits their new ground
    QHash<int, double> magnified;   // shapes, with all that they are drawn with
    QSet<int> parting;              // members of groups that have places of their own
    QSet<int> stretched;            // groups, all of whose members do so
    QHash<int, TableGrowth> tables;
    bool keepsHeadline = false; // as it is
    QVector<int> shown;         // pictures that have been laid out, on plates where they need one
    QRectF area;                // room and drawing
    QRectF room;                // that it may take
    QImage bare;                // the ground, with what is put below the drawing
    const PageArt art;          // on that ground
    const bool isPatterned;     // as wood and cloth are
    double growth = 1;

private:
    static constexpr double leastMargin = 0.075; // of the page's height

    void keepBullets(int text, const QColor& ground, double least); // else they take the words' colour
    // A list with its signs, or another part that stands for itself, takes the free room around it as one, if its
    // letters gain more by it than this.
    bool growPart(Heights& heights, double gained);
    bool growAnyhow();
    bool growInPlace();
    bool leavesMiddle(const QVector<QRectF>& former) const; // letters
    bool growInForm();
    bool growAsWhole();
    struct Whole;
    QRectF roomAsWhole(const QRectF& used) const;
    QRectF besideHeadline(QRectF room, const QRectF& used) const;
    bool staysAsWhole(const Whole& whole) const;
    double mostGrownAsWhole(bool isAllText) const;
    void alignAsWhole(Whole& whole, double most) const;
    std::optional<QTransform> wayAsWhole(const Whole& whole, const QSizeF& size) const;
    bool keepsGrounds(const QTransform& move) const;
    // All that is drawn takes the largest place that is free on the page, and keeps its form. By how much it grows.
    double enlarge();
    // It fills the free area, its width and its height each by a scale of its own.
    bool stretch();
    void writeStretched();
    void magnifyLines();                  // and the margins in boxes
    QVector<QRectF> rulesAtTitle() const; // of a cover
    bool isForgottenFrame(int shape) const;
    bool isBehindPage(int shape) const;
    QRectF shownArea() const; // of the whole drawing, on the page
    double areaOfBoxes() const;
    double leastBelowHeadline(const QRectF& used) const;
    double stretchIn(double room, double height) const;
    void moveBy(int shape, const QTransform& move);
    bool bringBackHeadline(int title);
    bool hold();
    bool cutsArt(const QRectF& panel) const;
    bool isFaintIn(const QRectF& area) const; // a pattern that a card may hide
    bool isPatternIn(const QRectF& area) const;
    bool isSpreadEvenly(const QRectF& area) const;
    QImage withClearRules(const QColor& ground) const; // and with its lines in full
    double growthOfTitle(int chart, double by) const;  // no more than that
    double growthOfValues(int chart, double by) const; // too
    bool layCards(const QVector<QVector<int>>& groups, const QVector<QRectF>& boxes, double leastPadding = 0);
    pugi::xml_node chartIn(int shape) const; // its part's document element; null for other shapes
    pugi::xml_node addPanel(const QRectF& box, const QString& look, const QString& name = "Card");
    bool showsGround(const SlideShape& picture) const;
    bool paintHeadArea();
    bool speakByColour(const QVector<int>& texts, const QColor& panel) const;
    QString cardLook(const QColor& ground) const;
    // The words of these, when their ground becomes another.
    bool staysReadable(const QVector<int>& shapes, const QColor& ground, const QColor& now) const;
    QString tint(const QColor& ground) const;
    QRectF onPage(int shape) const;

    pugi::xml_node m_calmGround; // the panel that words on a photo got
};

constexpr double unseen = 1.04; // contrast

bool isSign(const QString& text);     // a number, or one letter, beside what is said
bool isIcon(const SlideShape& shape); // of a document, with its program's picture

bool areUneven(const QVector<QRectF>& pictures); // panels below them would show it

struct Rows {
    QRectF room;
    double gap = 0;
    double below = 0;  // each of them, for captions
    double shrink = 1; // against what fits
};
// All of the same height in a row, and all rows of the same width. `forms`: width by height. Bit i of `breaks`: a row
// ends after i.
QVector<QRectF> inRows(const QVector<double>& forms, uint breaks, const Rows& rows);

// What the painted slide shows around some letters. Invalid where that is no plain ground.
QColor shownAround(const QRectF& letters, const QImage& painted, const QSizeF& page);
bool shows(const QImage& picture, const QColor& colour); // somewhere, as a plain one
QString lookOfPanel(const QString& fill);
pugi::xml_node outlineIn(pugi::xml_node properties);           // of a shape; made when missing
void fillShape(pugi::xml_node properties, const QString& ink); // or its outline
QColor outlineOf(const Theme& theme, const SlideShape& shape); // invalid without any
