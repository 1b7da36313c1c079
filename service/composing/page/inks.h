// Colours that can be read where they stand on the slide that is being composed.
#pragma once

#include "service/package/theme.h"
#include "service/reading/slidecontent.h"

#include <QImage>

#include <vector>

class Inks
{
public:
    // `bare` shows the slide without its body; without it the ground is the theme's.
    Inks(const Theme& theme, const QSizeF& slide, const QImage& bare = {});

    const Theme& theme() const { return m_theme; }
    void cover(const pugi::xml_node& shape) { m_shapes.push_back(shape); } // it lies above all before it
    void takeColoursOf(const SlideContent& content);                       // of what stands there

    QColor groundOf(const QRectF& box) const;
    bool isLight(const QColor& ground) const; // words on it are dark; on full colours that is up to the slide's own
    bool isEven(const QRectF& box) const;     // no edge of a shape runs through it
    bool hasArt(const QRectF& box) const;     // the bare slide shows a drawing or pattern there
    // The wanted ink if it has that contrast; else a shade of it, or the nearest of the theme's that has.
    QString readable(const QString& wanted, const QColor& ground, double least = readableContrast) const;
    // The one that the deck's ornaments, the slide's shapes, its headline, its tables or its logo show, lively ones
    // first, or else the deck's other slides. Without any it is the theme's first that stands out, or that of dark
    // panels or a tone of the page where these are painted in colours that the theme doesn't have.
    QString accentOn(const QColor& ground) const;
    QStringList namesOf(const QColor& color) const;      // the theme's for it; often none
    QColor ofOrnaments() const { return m_ofOrnaments; } // invalid without any; often pale
    // Whether a new area may have that full colour: the deck shows one, or shows nothing at all.
    bool mayFill(const QColor& colour) const;
    bool speakByHues() const; // the slide's shapes have so many that each means something
    // For lines and signs: the headline's own colour if it has one.
    QString accentOn(const QColor& ground, const QColor& headline) const;
    // For panels with white words: the headline's, where the other would turn brown.
    QString accentBelowWhite(const QColor& ground) const;
    // For words above others: the headline's own colour if it has one, else that accent; a darker or lighter shade
    // where it is too faint. Empty where no colour goes with the ground. On dark ones it is nearly as clear as the
    // words' present ink.
    QString headingInk(const QColor& headline, const QColor& ground, const QColor& present) const;
    // For panels on a ground of another hue than the accent's, which would turn muddy there: that ground's own tone,
    // lighter or darker. On white, grey in place of pink. Empty where a tint of the accent is good.
    QString toneOn(const QColor& ground, const QString& accent) const;
    QString toneOfPanels(const QColor& ground, const QString& accent) const; // white on parchment and the like
    bool isStrange(const QColor& ground) const; // the page is painted in other colours than its theme's

private:
    bool isOfTheme(const QColor& colour) const;
    bool isOfShapes(const QColor& colour) const; // some on the slide are filled with it
    QStringList shownOn(const QColor& ground) const;
    QStringList accentsLike(const QColor& ink) const;
    QColor toneOfPage(const QColor& ground) const;
    QColor clearShadeOfOrnaments(const QColor& ground) const;
    QString tintOfBars(const QColor& ground, const QColor& accent) const;

    Theme m_theme;
    QSizeF m_slide;
    QImage m_bare;
    QColor m_paper;
    QColor m_ofOrnaments;       // some decks never show their theme's accents
    QColor m_ofMarks;           // such as a logo
    QColor m_ofDarkPanels;      // others than the theme's
    QVector<QColor> m_ofShapes; // the largest first
    QVector<QColor> m_ofWords;  // the headline's, then those of tables
    QColor m_ofHeadline;
    QVector<QColor> m_ofDeck; // of its other slides
    bool m_hasLightLetters = false;
    std::vector<pugi::xml_node> m_shapes;
};

bool areNear(const QColor& one, const QColor& other); // hardly anybody can tell them apart
bool isPlain(const QColor& ink);                      // nearly black, grey or white
bool isRed(const QColor& colour);                     // its tints are pink
bool isDull(const QColor& colour);                    // its tints are grey
bool turnsBrown(const QColor& colour);                // when it is darkened

QString inkOf(const pugi::xml_node& letters);                          // of a design's own; "tx1" when they have none
void replaceAccent(const pugi::xml_node& node, const QString& accent); // the first, by another or a plain colour
// A see-through tint of the accent becomes one that looks alike on that ground.
void makeOpaque(const pugi::xml_node& shape, const QColor& accent, const QColor& ground);
// On dark grounds such a tint hardly shows.
void strengthenTint(const pugi::xml_node& shape, const QColor& accent, const QColor& ground);
// On light ones that of a dark accent is a heavy slab.
void softenTint(const pugi::xml_node& shape, const QColor& accent, const QColor& ground);
// What refers to an accent that can't be told from the theme's ground refers to the next one that can.
void replaceHiddenAccents(const pugi::xml_node& node, const Theme& theme);
