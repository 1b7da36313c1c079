// What a slide says, whichever way it came here: as a client's description or as an uploaded file. Lengths are points
// on the page. A description's words may be masked: lengths, marks and leading numbers are true, letters are not.
#pragma once

#include "likeness/likeness.h"
#include "service/package/slidefile.h"

#include <QColor>
#include <QJsonObject>
#include <QRectF>
#include <QVector>

#include <algorithm>

class QImage;

enum class Mark { None, Bullet, Number };

// What ends in a paragraph's mark or a line break.
struct SlideLine {
    QString text;
    int start = 0;   // in the shape's text
    int level = 1;   // from 1
    double size = 0; // 0 when it isn't known
    bool bold = false;
    Mark mark = Mark::None;
    bool isLettered = false;   // its number is a letter
    bool hasTick = false;      // its bullet is a box to tick or the like; only files tell
    bool followsBreak = false; // it goes on with the paragraph before it
    double margin = 0;         // of its paragraph
    double indent = 0;         // from there to its first words, where they have no mark; only files tell
    QRectF box;                // what it takes; null when that isn't known
    QString face;
    QColor ink;

    // Only for files.
    pugi::xml_node paragraph;
    int offset = 0;            // in the paragraph
    bool slants = false;       // its letters, where they say nothing else
    bool hasBoldWords = false; // behind plain ones
    QString numbering;         // "arabicPeriod", ...
    int ordinal = 0;
};

struct TableCell {
    int row = 0; // from 0
    int column = 0;
    int rows = 1;
    int columns = 1;
    QStringList lines;
    bool isBold = false; // only files tell, also the next
    QString face;
};

struct SlideShape {
    // Text is every plain shape, also one without words.
    enum class Kind { Text, Line, Picture, Table, Chart, Diagram, Media, Group, Other };

    int id = 0;     // that it has in the user's document
    int group = -1; // position of the outermost group around it
    Kind kind = Kind::Text;
    QRectF box;
    double rotation = 0;
    bool isPainted = false; // it has a fill or an outline
    bool isOpaque = false;  // its fill hides what lies behind it; only for files
    bool isHidden = false;
    bool isAnimationCopy = false; // a letter or shadow that only plays for another shape
    bool isFormula = false;       // only outlooks tell
    bool isFilm = false;          // else media are sounds
    QString placeholder;          // "title", "subTitle", "body", "footer"; empty for none
    QString unitType;             // as an earlier design or recognition left it
    QString unitIndex;
    LikeCount likes;          // members have those of their group
    QVector<SlideLine> lines; // without blank ones; none when there is only a prompt
    QVector<TableCell> cells;
    double cellSize = 0; // of most letters in a table; 0 when it isn't known
    QString cellFace;    // theirs, too
    QVector<double> columnWidths;
    pugi::xml_node node; // only for files

    bool hasText() const { return !lines.isEmpty(); }
    bool hasMarks() const; // bullets or numbers
    QString text() const;
    double size() const;   // of its largest letters
    QRectF bounds() const; // around its box as it is turned
    QRectF seen() const;   // of a bare text only the letters
};

struct SlideContent {
    QSizeF size;
    QString layout;           // "title", "sectionTitle" or empty for all others
    QString type;             // as the slide's own mark says; often empty
    QString templateId;       // of the design that it has; often empty
    bool hasControls = false; // buttons and players, which files keep apart from the shapes
    int index = 1;
    int count = 1;
    QVector<QColor> deckColours; // that it shows again and again, the most seen first; none where nobody told them
    QVector<SlideShape> shapes;  // from the back to the front; members follow their group

    double scale() const;                               // of letters, against slides of the usual size
    QVector<int> membersOf(int group) const;            // none for other shapes
    bool hasWords(int shape) const;                     // its members, too
    bool isHiddenMark(int shape) const;                 // in letters that nobody can read
    double usualSize(const QVector<int>& shapes) const; // the median of their lines; 0 without
    bool isUpright() const { return size.height() > size.width(); }
    bool isDark() const; // its letters are light
};

// Takes out of the shapes those for which it holds.
template<class Holds>
QVector<int> takeWhere(QVector<int>& shapes, Holds holds)
{
    const auto rest = std::stable_partition(shapes.begin(), shapes.end(), holds);
    const QVector<int> taken(shapes.begin(), rest);
    shapes.erase(shapes.begin(), rest);
    return taken;
}

bool liesOnSide(const SlideShape& shape);
QSizeF wholeSizeOf(const SlideShape& picture); // with what is cut away, as large as it is shown; files tell that

SlideContent readDescription(const QJsonObject& description);
SlideContent readShapeDescription(const QJsonObject& shape); // a slide of nothing else
SlideContent readSlide(const SlideFile& file);
// What classifiers get: the shapes as they stand in a picture of the page. Its size isn't told; it is taken as usual.
constexpr QSizeF outlookSize(960, 540);
SlideContent readOutlook(const QJsonArray& shapes, int slideCount, const QImage& picture);

// The index of the shape's unit. Free texts have one only in designs of ours: 2 for the lead, 3 for the note.
QString unitIndexOf(const QString& type, const QString& index, const QString& unitId);

// What the two forms of description have in common.
QString placeholderName(int type);
QString layoutName(int type);
void takeFonts(SlideLine& line, const QJsonArray& fonts, const char* sizeKey, const char* inkKey);

int widthOf(const QString& text); // in Latin letters
bool isMonospaced(const QString& face);
