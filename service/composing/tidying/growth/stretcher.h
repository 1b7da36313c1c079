// Fills the free area with a drawing, its width and its height each by a scale of its own. Boxes and lines take both;
// circles, pictures and turned forms keep their proportions, together with what touches them.
#pragma once

#include "service/composing/tidying/growth/page_filler.h"

class Stretcher : PageFiller
{
public:
    Stretcher(Drawing& drawing, const QImage& bare)
        : PageFiller(drawing, bare)
    {
    }

    // `ofRims`: the share of the gaps between boxes that these may grow into, of what the gaps can spare.
    bool run(double ofRims);

private:
    enum class Way { Stretched, Kept, Line, Words };
    struct Part {
        int shape = 0;
        Way way = Way::Stretched;
        QRectF box;       // that is seen
        int cluster = -1; // of kept ones
        QTransform move;
    };

    static QString formOf(const SlideShape& shape);
    static bool isLineLike(const SlideShape& shape);

    bool takes(const QRectF& room);
    bool fills(const QRectF& room);
    bool shrinksOthers() const;
    double areaGrown() const;
    QRectF aimAt(const QRectF& room);
    bool hasRims(const Part& part) const;
    QRectF grownBox(const Part& part) const;
    QSizeF rims() const;
    QSizeF scalesIn(const QRectF& room) const;

    bool collect();
    void add(int shape);
    bool mayBeOpened(int group) const;
    Way wayOf(int shape) const;
    static bool isBox(const QString& form);
    static bool isNearlyBox(const SlideShape& shape, const QString& form);
    QRectF boundsOf(int shape, const QRectF& box) const;
    static bool isOpen(const SlideShape& shape);
    void joinKept();

    bool move();
    void keepTouching(int cluster);
    bool isSound() const;
    void place(const Part& part);
    QRectF placeOfWords(const Part& words, const QVector<Part*>& placed) const;
    void keepWordsLevel();
    std::optional<QRectF> lineOf(const Part& line) const;
    bool isStub(const Part& line, const QRectF& now) const;
    QPointF moved(const QPointF& end) const;
    QPointF withRims(const QPointF& end) const;

    QVector<Part> m_parts;
    QVector<int> m_unseen;
    QSet<int> m_opened; // groups
    QRectF m_used;
    QTransform m_all;
    QSizeF m_rims{0, 0}; // by which boxes grow beyond that
    double m_ofRims = 1;
    double m_by = 1; // letters, and what keeps its form
};
