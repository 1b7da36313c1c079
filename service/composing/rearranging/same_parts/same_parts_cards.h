// Equal cards for parts that are made alike, with figures and letters as large as the page allows.
#pragma once

#include "service/composing/rearranging/same_parts/same_parts_found.h"
#include "service/composing/tidying/pictures/column_of_texts.h"

struct PartCards {
    enum class Place { None, Left, Above, Head /* from edge to edge */ };
    struct Text {                       // from the top
        double own = 0;                 // height of its letters
        double height = 0, between = 0; // with the room below it
        double raised = 1;
        double plate = 0; // around its letters
    };
    struct Card {
        QRectF box;
        QRectF figure, text; // rooms
        QVector<Text> texts;
        double scale = 1; // of its figures
    };
    struct Rule {
        int shape;
        // Along the figures of all parts, across between two of them, or an arrow from one to the next.
        enum Kind { Through, Between, Link } kind;
    };

    SameParts found; // in the order in which they are read
    std::vector<ColumnOfTexts> texts;
    QVector<Rule> rules;
    QRectF middle; // around what stands between the parts
    bool wasRow = false;

    QVector<Card> cards;
    Place place = Place::None; // of the figures, in each card
    int columns = 0;
    QColor paper; // below the figures, in their own colour; invalid where they need none
};

// Until most of their letters have this size, as long as their headings stay smaller than the slide's.
double growthTo(double size, const Drawing& drawing, const QVector<SameParts::Part>& parts);

// Nothing where they would gain nothing by it.
std::optional<PartCards> cardsFor(Drawing& drawing, const SameParts& found);
