// From an uploaded deck and a user's choices to the changed deck and its pictures. Number and order of the slides stay.
// A slide that fits nothing stays as it is.
#pragma once

#include "service/composing/workpiece/workpiece.h"
#include "service/decks/deckfonts.h"
#include "service/reading/neighbours.h"

struct DeckOrder {
    QByteArray deck;
    bool changesLayout = false; // each slide takes an arrangement that suits it
    QStringList arrangements;   // these where they do; none: any
    QString look;               // that the deck takes; empty: its own
    QStringList colors;         // a whole scheme, or none
    DeckFonts fonts;
    QHash<int, const Design*> picks; // by slide from 0: the design that was chosen for it alone
    int pictureWidth = 960;

    bool changesAll() const { return !colors.isEmpty() || !fonts.isEmpty(); }
    // Arrangements that a slide can take: of the look, or in the deck's own.
    QVector<const Design*> designsFor(const Designs& designs, const SlideFile& slide,
                                      const Neighbours& neighbours) const;
};

struct DeckWork {
    struct Slide {
        bool isChanged = false;
        QImage picture; // of a changed one
        QString design; // that it has been set in
    };
    QString problem;
    QByteArray file;
    QVector<Slide> slides;
};

class DeckStudio
{
public:
    DeckStudio(const Designs& designs, Painters& painters);

    // `done` is called once, in a later turn of the event loop.
    void change(const DeckOrder& order, std::function<void(const DeckWork&)> done);

private:
    class Job;

    const Designs& m_designs;
    Painters& m_painters;
    Findings m_findings;
};
