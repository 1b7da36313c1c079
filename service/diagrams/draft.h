// A page with nothing but the words of a diagram on it, and what they are to each other. So words are laid out as those
// of any slide are.
#pragma once

#include "service/diagrams/words.h"
#include "service/matching/plan.h"

struct Room {
    QSizeF slide{960, 540};
    QRectF area; // that the diagram may take

    // The members "slideSize" and "area". Nothing for one that can't be.
    static std::optional<Room> read(const QJsonObject& request);
};

struct Draft {
    SlideFile file;
    SlideContent content;
    Reading reading;
    QString structure;

    // `model` gives the page its master.
    static std::optional<Draft> make(const DiagramWords& words, const Room& room, const QByteArray& model);
};

// The size, colours and fonts of the slide that the diagram is for.
void takeLook(SlideFile& file, const DiagramWords& words, const Room& room);
