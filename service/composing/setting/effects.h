// Effects pass from the shapes that go to those that took their text.
#pragma once

#include <QHash>
#include <QSet>
#include <QVector>

#include <pugixml.hpp>

struct Heirs {
    struct Text {
        int formerShape = 0; // ids in the file
        int formerParagraph = 0;
        int shape = 0;
        int paragraph = 0;
    };
    QVector<Text> texts;
    QHash<int, QVector<int>> companions; // of a new shape: its card, mark and number, which come and go with it
};

// An effect on a shape that is gone without an heir goes too; all others stay.
void passEffects(pugi::xml_node slide, const Heirs& heirs);

// A new shape enters together with the first of these.
void letEnterWith(const pugi::xml_node& slide, int shape, const QSet<int>& others);
