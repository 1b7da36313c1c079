// Which design of one look a slide of a whole deck takes. The slide is known only by the units that a client tells of,
// and by how many letters each of them has.
#pragma once

#include "service/matching/pairs.h"
#include "service/store/designs.h"

#include <QStringList>

#include <optional>

struct DeckPageWish {
    int look = 0; // the number that its designs have in common
    QString kind; // "title", "contents", "sectionTitle", "text", "endPage"
    QString screen;
    QStringList used;                    // templates of the slides around it; they come last
    bool isShown = false;                // to the user, before he takes it
    std::optional<bool> isInverted = {}; // of covers; any when unset
};

bool isInverted(const Design& design); // its title has the colour of usual grounds
// The cover without a picture, which stands for a look. Those with one should be as light.
bool hasInvertedCover(const Designs& designs, int look);

struct DeckPage {
    const Design* design = nullptr;
    Pairing pairing;
};

// All that fit one slide, of any look, the best first.
QVector<DeckPage> rankDeckPages(const Designs& designs, const UserUnits& slide, const QString& kind,
                                const QString& screen);

// One design for all slides, which hold the same: the pairs are those of the first. Nothing when a unit has no place in
// any, or when its letters would be too small.
std::optional<DeckPage> chooseDeckPage(const Designs& designs, const QVector<UserUnits>& slides,
                                       const DeckPageWish& wish);
