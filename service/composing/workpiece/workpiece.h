// A slide on its way into a design: all that is done to its file. The painting between the steps is its owner's.
#pragma once

#include "service/composing/changes/relations.h"
#include "service/composing/changes/sizes.h"
#include "service/composing/page/pageart.h"
#include "service/composing/setting/composition.h"
#include "service/composing/tidying/page_marks.h"
#include "service/composing/workpiece/subject.h"
#include "service/painting/painters.h"
#include "service/store/designs.h"

#include <QCache>

class Neighbours;

struct SlideOrder {
    QJsonObject description;                // that the slide was read by; empty: it is read from its file
    const Neighbours* neighbours = nullptr; // of a slide that comes with its deck
    QString kind;                           // "title", "text" ... where the client knows it
    const Design* design = nullptr;
    bool isWanted = false; // for its arrangement, though others may gain more
    bool denyCrop = false;
    bool keepsTableLook = false;
    CollageWish collage;
    bool collagesPhotosOnly = false;  // nobody chooses; parts of screenshots say more where they are
    bool changesVisibly = false;      // nobody looks before it is done: a slide that seems the same is refused
    QHash<int, QString> pictureKinds; // by shape id, as far as the client knows them
    QStringList colors;               // in place of the look's
    QHash<int, QByteArray> cutouts;   // by shape id: a PNG in place of its picture
};

struct Outcome {
    enum Kind { Done, Refused, Failed } outcome = Failed;
    QString problem;
};

// What all designs for a slide need to know, and only the first of them finds out.
struct Findings {
    QCache<QByteArray, Subject> subjects{512};           // by the digest of the picture
    QCache<QByteArray, std::optional<double>> gains{16}; // of tidied slides, by the digest of all that counts for them
};

// How much the texts and tables of a composed slide take of the height that they have, at most.
double fullness(const PaintedSlide& painted, const Heights& heights);

class Workpiece
{
public:
    Workpiece(const Designs& designs, Findings& findings, const SlideOrder& order);

    // The slide that the file has selected. Each attempt begins with the slide as it was uploaded.
    bool read(SlideFile& file);
    // A file can hold what its description didn't tell. Then the look stays, in an arrangement that suits.
    bool findDesign();
    bool suitsDesign() const { return suitsFile(*m_design); } // as it is
    const Design& design() const { return *m_design; }

    // In the deck's own look the picture of the slide without its body is needed, and the installed fonts for its
    // faces.
    bool needsBareSlide() const;
    QStringList faces() const;
    bool tidies() const;                                    // the drawing that is there
    bool needsUsersSlide() const;                           // a picture of it as it is, too
    bool hasChangedTitle() const { return m_changesTitle; } // before anything else
    // Nobody has asked for this design: it must say and show all that the user's slide does.
    bool mustKeepAll() const;
    bool showsCode() const; // which has to keep its lines in any look: that picture tells them
    void setUsers(const PaintedSlide& users)
    {
        m_users = users;
        m_art.reset();
    }
    void removeBody(); // the slide is of no use afterwards but for that picture
    void setBareSlide(const PaintedSlide& bare)
    {
        m_bare = bare;
        m_art.reset();
    }
    // A design whose art lies on its layout: that layout with nothing on it, the picture of which counts as the ground.
    // Empty for all others.
    QByteArray layoutAlone() const;

    // `masters`: see `Composition`.
    Outcome compose(Heights& heights, QMap<QString, QString>* masters = nullptr);
    // By the heights that were found on the composed slide's picture: whether its texts stay within their places. If
    // not, the next attempt takes them to be larger, unless this was it already.
    enum Fit { Fits, FitsWithCaution, Overflows, Breaks };
    Fit judge(const PaintedSlide& painted, const Heights& heights);
    // A table that gains nothing in its own look is set in the design's by the next attempt. False if that is no way.
    bool leavesLookOfTable();
    bool seemsUnchanged(const QImage& picture) const; // the tidied slide

private:
    struct Verdict {
        double worst = 0; // of the room that texts take
        QSet<int> spoilt; // ids of texts that lie where they can't be read
        QSet<int> harmed; // ids of shapes

        bool isSpoilt() const { return !spoilt.isEmpty(); }
        bool fits() const { return worst <= 1 && harmed.isEmpty(); }
    };
    bool breaksUp(const PaintedSlide& painted) const;
    bool spoilsGround(const PaintedSlide& painted) const;
    QSet<int> harmedShapes(const PaintedSlide& painted, const Relations::Torn& torn) const;
    bool evensOut(const QSet<int>& unlike);
    bool evensRows(const PaintedSlide& painted, const Heights& heights);
    Fit polish(const PaintedSlide& painted);
    Fit mend(const Verdict& verdict, const PaintedSlide& painted, const Heights& heights);
    bool takeHalf(const QSet<int>& harmed, const PaintedSlide& painted);
    Fit takeCaution(const Verdict& verdict);
    bool mayStayPut() const;
    Fit stayPut(); // tried anew, with letters that grow where they are

    Reading reading() const;
    bool suitsFile(const Design& design) const;
    void takeDesignWithHeadings();
    QSet<int> spoiltTexts(const PaintedSlide& painted) const;
    const PageArt& artOfPage() const;
    bool hidesArtBelowCards() const;
    QImage groundOfTidied() const;
    bool bringsPanelsOntoWords(const SlideContent& after) const;
    QSet<int> shapesOnEdges(const SlideContent& before, const SlideContent& after) const;
    bool bringsTextsOntoEdges(const PaintedSlide& painted, const SlideContent& after) const;
    bool harmsWhatIsSetAnew(const PaintedSlide& painted) const;
    Subject subjectOf(const SlideShape& shape);
    bool mayCrop(const SlideShape& picture) const; // as far as its user and his program say
    SlideContent withDrawnParts(SlideContent content);
    bool takeCutouts();
    Outcome cropPhoto();
    bool isOnPaper() const; // that its words need no panel on
    Outcome arrange(const Reading& reading, Heights& heights, QMap<QString, QString>* masters);
    Outcome tidyDrawing(const Reading& drawing, Heights& heights);
    // What texts and pictures gain where they stand. Nothing when there is no such offer.
    std::optional<double> gainOfTidying() const;
    std::optional<double> findGainOfTidying() const;
    QString installed(const QString& face) const;
    int headline() const; // the id of its shape; -1 without one
    Outcome setInDesign(const Reading& reading, Heights& heights, QMap<QString, QString>* masters);
    Outcome setInRoom(const QRectF& room, const Reading& reading, Heights& heights, QMap<QString, QString>* masters);
    Outcome setAsPlanned(const Composition& composition, Stage stage, Heights& heights);
    QString problemBeside(const std::optional<double>& tidied) const; // the gain of the slide that is only tidied
    QString problemInLook(const Reading& reading) const;              // of ours, before it is set
    QString lostInLook() const;                                       // and afterwards
    QString foreignFace(const Theme& theme, const Reading& reading) const;
    Stage stageIn(const Theme& theme, const Reading& reading, const QRectF& room) const;
    QString problemOfCollage(const Reading& reading, const Stage& stage, Measure& measure) const;
    bool reachesFoot(const QRectF& room, const Reading& reading) const; // with panels
    void reachDown(std::optional<Plan>& plan, Stage& stage, const Reading& reading, Measure& measure) const;
    QString settle(Plan& plan, const Reading& reading, const Stage& stage, bool isInDeck, Measure& measure) const;
    QString problemIn(const Reading& reading) const;
    std::optional<Plan> planCollage(const Reading& reading, Stage stage, Measure& measure) const;
    bool mayKeepTables() const;
    bool hasTableOnWords() const;
    bool keepsSizes(const Reading& reading, const Plan& plan) const; // those that the user has
    bool isBestForCover(const Plan& plan) const;                     // though all designs show it smaller
    bool lookAtPictures(const Reading& reading, bool changesBrightness, Stage& stage, QHash<int, QRectF>& subjects);
    bool showsAccentAt(const QRectF& box) const; // the deck, on its own pages
    std::optional<SlideFile> tableModelFile(const Reading& reading, const TableColour& shown) const;
    TableColour tableColour(const Reading& reading) const;
    void suitTablesToPage(const Inks& inks) const;

    const Designs& m_designs;
    Findings& m_findings;
    const SlideOrder m_order;
    const Design* m_design;
    SlideFile* m_file = nullptr;
    SlideContent m_content;
    Reading m_reading;
    bool m_needsOrder = false;
    PaintedSlide m_bare;
    PaintedSlide m_users;
    PageMarks m_marks;
    mutable std::optional<PageArt> m_art; // on these pictures, once it is asked for
    QVector<QColor> m_formerColours;      // of fills and outlines, before shapes go
    QVector<QColor> m_formerInks;         // of single words, too
    SlideContent m_former, m_tidied;
    Relations m_relations;               // of the former
    QSet<int> m_harmed;                  // ids of texts that larger letters, or another place, have spoilt
    QSet<int> m_unlike;                  // ids of texts that were alike, and would no longer be
    Growths m_largest;                   // of what would outgrow others
    std::optional<Growths> m_beforeHalf; // the same, once harmful letters are tried with half of their growth
    bool m_triedEvenness = false;
    bool m_staysPut = false; // nothing can be laid out anew
    bool m_enlargesPicture = false, m_keepsPicture = false;
    bool m_keepsGround = false; // which a panel has spoilt
    bool m_keepsPaper = false;
    bool m_keepsTables = false;
    enum { Untried, Tried, Left } m_lookOfTable = Untried; // its own
    bool m_changesTitle = false;
    double m_caution = 1;
    QHash<int, double> m_cautions;       // of some texts, by id
    QVector<PlannedRow> m_rows;          // in which the points stand
    QVector<double> m_wordsInRows;       // as they were painted before
    std::optional<PaintedLines> m_lines; // as the attempt before this had them
    bool m_needsLines = false;
};
