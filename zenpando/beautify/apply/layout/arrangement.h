// How a slide shows what it says, for comparing it before and after a change of its arrangement.
#pragma once

#include "host/base/result.h"

#include <QColor>
#include <QHash>
#include <QRectF>
#include <QSizeF>
#include <QString>
#include <QStringList>
#include <QVector>

#include <vector>

class Shape;
class SlideGrounds;
class _Slide;

// Drawings and words that stand alike on the slides around, and bands across the page.
std::vector<Shape*> fixturesOf(_Slide& slide);

bool namesPlace(const QString& words); // such as "top left"

bool formBlock(const QVector<QRectF>& pictures); // close together, and none on another

// Drawn by the layout or master: panels on parts of the page, and where its colour changes from one side to the other.
QVector<QRectF> panelsAmong(const std::vector<QRectF>& art, const QSizeF& size, const SlideGrounds& page);
QVector<double> edgesAcross(const std::vector<QRectF>& art, const QSizeF& size, const SlideGrounds& page);

class Arrangement
{
public:
    // Slides that show a layout of ours already are judged by the sizes from before the first one.
    explicit Arrangement(_Slide& slide);
    Arrangement(_Slide& slide, const SlideGrounds& page);  // without its own shapes, for several of one slide
    HRESULT noteSizes(_Slide& slide) const;                // after a change, on the former one
    double objectsScale() const { return m_objectsScale; } // of the area, to that from before the first layout

    // What somebody who saw the former one would miss here, in a word; empty when it is as good.
    QString lossAgainst(const Arrangement& former) const;
    // A part of that where nothing has grown: there a larger picture makes up for a line that broke.
    bool keepsLinesWhole(const Arrangement& former) const;

private:
    struct Text { // a paragraph
        QString words;
        QRectF box; // points on the page
        double letters = 0;
        int lines = 1;
        bool hasMark = false;
        bool endsShort = false; // in a few letters on a line of their own
        QRgb ink = 0;           // of its first letter
        bool isBoxed = false;   // on a fill of its own
        QRgb fill = 0;
        int level = 0;
        bool isBold = false;
        int shape = 0;             // its id
        bool isParted = false;     // by an empty line from the one above
        bool isPointing = false;   // with an arrow to what stands beside it
        bool endsInWord = false;   // alone on its last line
        bool isTitle = false;      // by its place
        bool endsSentence = false; // with a stop or the like
    };
    struct Object { // a picture, table, chart or embedded object
        QString name;
        QRectF box;
        int rows = 0;       // of a table, in lines
        double letters = 0; // in its cells
    };
    struct Member { // of what stands on the page beside its headline: a whole text, or an object
        int shape;  // of a text
        QStringList things;
        QVector<QRectF> boxes;
    };
    struct Below { // a headline
        QString thing;
        double air; // in its letters
        bool isInColumn;
    };
    struct Growth {
        double smallest = 1; // of any object
        double largest = 1;
        double table = 1;    // of the smallest one
        double mean = 1;     // of all letters
        double shrunken = 0; // share of the letters that are clearly smaller, but for a headline that is still large
    };

    double meanLetters() const;
    double areaOfObjects() const;
    const Text* find(const QString& words) const;
    // Its heading and the rest may stand apart, or it may go on in a longer one.
    std::vector<const Text*> partsOf(const QString& paragraph) const;
    // Null for words that stood in several lines, such as a time.
    const Text* findOnly(const QString& words, const Arrangement& former) const;
    const Object* objectAbove(const QRectF& words) const; // the nearest in whose column they stand
    Growth growthFrom(const Arrangement& former) const;
    bool keepsFixtures(const Arrangement& former) const;
    bool keepsFoot(const Arrangement& former) const;
    bool keepsOrder(const Arrangement& former) const;
    bool keepsMarks(const Arrangement& former) const;
    bool keepsRows(const Arrangement& former) const;
    bool keepsConclusion(const Arrangement& former) const;
    bool keepsWeights(const Arrangement& former) const;
    bool keepsColors(const Arrangement& former) const;
    bool keepsBoxes(const Arrangement& former) const;
    bool keepsLikeness(const Arrangement& former) const;
    const QRectF* cardOf(const Text& text) const;
    bool keepsCardsEqual(const Arrangement& former) const;
    bool keepsTextsApart(const Arrangement& former) const;
    bool keepsWordsBelowPictures(const Arrangement& former) const;
    bool keepsCaptions(const Arrangement& former) const;
    bool keepsFormOfCaptions(const Arrangement& former) const;
    bool keepsLastLine(const Arrangement& former) const;
    bool keepsLabels(const Arrangement& former) const;
    bool keepsBoxesFree(const Arrangement& former) const;
    bool keepsHeadline(const Arrangement& former) const;
    double airAtHeadline(const QString& words) const; // in its letters
    std::vector<Below> thingsBelow(const Text& head) const;
    bool leavesHeadline(const Arrangement& former, const Text& head, const Text& now) const;
    bool isUnderlined(const Text& head) const;
    bool isOnBand(const Text& head) const;
    bool keepsNamedPlaces(const Arrangement& former) const;
    bool keepsPointing(const Arrangement& former) const;
    bool keepsMargins(const Arrangement& former) const;
    bool mixesThings(const Arrangement& former) const;
    bool gathersPictures(const Arrangement& former) const;
    bool keepsPicturesInLine(const Arrangement& former) const;
    int lineCount() const;
    QHash<int, QStringList> listsByShape() const;
    QRectF boxOf(const QStringList& texts) const;
    bool keepsListsApart(const Arrangement& former) const;
    bool keepsPointsWhole(const Arrangement& former) const;
    bool keepsRemarksWhole(const Arrangement& former) const;
    QVector<QStringList> sections() const;
    bool setsSectionsApart(const Arrangement& former) const;
    std::vector<Member> members() const;
    std::vector<Member> membersBeside(int headline) const; // its shape: the numbers of points can be larger
    QVector<QRectF> placesOf(const QStringList& things) const;
    bool isInColumnBeside(const QRectF& object, const QRectF& words, double reach) const;
    bool keepsCompany(const Arrangement& former) const;
    bool keepsLinesAtPictures(const Arrangement& former) const;
    bool keepsLastWords(const Arrangement& former) const;
    bool keepsGroups(const Arrangement& former) const;
    bool squeezesTexts(const Arrangement& former, double gain) const; // by how much something else has grown
    bool stacksLines(const Arrangement& former, bool forLargerPicture) const;
    bool keepsEdges(const Arrangement& former) const;
    int textsOnEdges() const;
    bool keepsAir(const Arrangement& former) const;
    int fullCards() const;
    int thingsOnPanelEdges() const;
    bool breaksLines(const Arrangement& former, bool inLists) const;
    bool hasUnevenCards() const;
    bool isLike(const Arrangement& former) const;

    QSizeF m_page;
    QVector<Text> m_texts;
    QVector<Object> m_objects;
    QVector<QRectF> m_boxes;       // of whole texts and objects
    QHash<int, QRectF> m_fixtures; // by the ids of their shapes
    QHash<int, QRectF> m_frames;   // of all outermost shapes
    double m_lettersScale = 1;     // from what the slide shows to what it showed at first
    double m_objectsScale = 1;
    QStringList m_signs;   // the forms that say something with the words in them, such as arrows
    int m_numbers = 0;     // paragraphs that are counted, and what counts them
    int m_brokenWords = 0; // also compounds, at their hyphens
    int m_effects = 0;
    int m_moving = 0;   // shapes and paragraphs that have effects
    int m_spilling = 0; // texts that are larger than their frames
    QVector<QRectF> m_cards;
    QVector<QRectF> m_panels;
    QVector<double> m_edges;    // across the page
    QVector<QRectF> m_rules;    // thin lines across
    bool m_namesPlaces = false; // in words, such as "at the left"
    double m_lowestPlace = 0;   // where the last of the deck's places for content ends
    bool m_isCut = false;       // words run off the page
};
