// The logos and words that stand on the layout and master behind a slide, and the logos that are drawn into its ground,
// go along into another look.
#pragma once

#include "zenpando/beautify/apply/memory/grounds/banner_panels.h"
#include "zenpando/beautify/apply/memory/logos/quotation_marks.h"
#include "zenpando/beautify/apply/memory/words/copied_text.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/drawing/fill.h"
#include "host/drawing/geometry2d.h"
#include "host/text/textstyle.h"

#include <QHash>
#include <QRectF>
#include <QRgb>
#include <QSet>

#include <optional>
#include <vector>

class FootersInPlace;
class Shape;
class SlideBase;
class _Slide;

class KeptLogos
{
public:
    static constexpr double closeTogether = 18; // points between a sign and its name, or the logos of partners

    explicit KeptLogos(_Slide& slide);

    // Inside the caller's step: those that can't be seen any more come onto the slide, at their place or in a free
    // corner. Earlier copies go where the look shows the logo itself.
    void restore(_Slide& slide, const FootersInPlace& footers) const;

    // After the texts have gone to other margins: the large quotation marks around them follow.
    void keepMarksAtQuotes(_Slide& slide) const;

    // After settling grounds: what a logo stood on when its words were written may have gone.
    static HRESULT keepWordsReadable(_Slide& slide);

    bool areAllOn(_Slide& slide) const;
    bool isTornOn(_Slide& slide) const;             // one of several parts, or much smaller
    QRectF placeOf(const QByteArray& source) const; // with what is drawn beside it; empty for others

    // The colours on which those stood that were drawn into the ground, by picture.
    const QHash<QByteArray, QRgb>& groundsOfMarks() const { return m_groundsOfMarks; }

private:
    // A master that no slide uses any more is gone by then, with its shapes.
    struct Logo {
        QByteArray source; // the picture that shows it; more than the logo where it is drawn into the ground
        drawing::Fill picture;
        std::optional<drawing::Geometry2D> form;
        QRectF frame;
        QSet<QString> words;       // that stand on it
        QSet<int> tables;          // that hide a part of it
        bool showsItsName = false; // the words of the layout are in the picture
        bool isCut = false;        // by an edge of the page: elsewhere its flat side would show
        bool fillsCorner = false;
        BannerPanels panels;
        QString wordsBelow; // that begin where it does
        QRectF title;       // its words, where they stand on the picture
        bool isInGround = false;
        bool hasBoard = false; // in the picture

        bool isOn(_Slide& slide) const; // or no picture
    };
    struct Words {
        QString text;
        CopiedText copy;
        text::FrameStyle style;
        std::vector<int> alignments; // of its paragraphs
        QRectF frame;
        QRectF place;   // of the words themselves
        float rotation; // of a name that stands upright
        int lines;
        QRgb color;
        QByteArray logo; // on which they stand
        QuoteAtMark quote;
    };
    BEAUTIFYDOCUMENT::DrawingShapes findDrawnLogos(_Slide& slide); // and the shapes that they consist of
    void findWords(_Slide& slide);
    struct Names { // in one line with a logo
        QSet<QString> words;
        QPointF way; // that they have gone
    };
    bool isAsFreeAsBefore(const Logo& logo, const QRectF& place, _Slide& slide, std::vector<QRectF> taken) const;
    QHash<const Logo*, QRectF> placesTogether(const std::vector<const Logo*>& drawn, const QPointF& way, _Slide& slide,
                                              const std::vector<QRectF>& taken) const;
    std::vector<const Logo*> standingTogetherWith(const Logo& logo, const QSizeF& page) const; // and itself
    QHash<QByteArray, Names> restoreWords(_Slide& slide, bool ofLostLogos) const;              // by logo
    std::vector<const Logo*> logosInLineWith(const std::vector<const Words*>& block, _Slide& slide) const;
    void restoreWordsOn(const Logo& logo, const QRectF& place, _Slide& slide) const;
    static Shape* write(const Words& words, const QRectF& place, _Slide& slide);
    void removeOrnamentsAt(const QRectF& logo, _Slide& slide) const;
    void lowerArtBelow(const QRectF& logo, _Slide& slide) const;
    void removeStripesIn(const QRectF& logo, _Slide& slide) const;

    std::vector<Logo> m_logos;
    std::vector<Words> m_words;
    QHash<QByteArray, QRgb> m_groundsOfMarks;
    std::vector<QRectF> m_taken;           // by all else that was on the slide
    QSet<int> m_shapes;                    // of the slide itself
    std::vector<const SlideBase*> m_pages; // that were seen on it; only to be compared
};
