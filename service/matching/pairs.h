// Which unit of the user's slide goes to which place of a design. Every "sUidMap" is made here.
#pragma once

#include "service/store/tailoring.h"

#include <QJsonArray>

#include <optional>

// The units that a client tells of in "slideInfos".
struct UserUnits {
    struct Unit {
        QString id; // "256*l_h_f*1_2_1"
        QString type;
        QString index;
        int letters = 0;
        int paragraphs = 1;
        bool isNumbered = false; // its points have numbers that count by themselves
        bool isMarked = false;   // they have bullets or such numbers, all of them
        QVector<int> lengths;    // of the paragraphs, where they are told

        QChar letter() const { return type.back(); }
        int item() const { return type.contains('_') ? index.section('_', 1, 1).toInt() : 0; }
    };
    QVector<Unit> units;      // as they are read
    bool hasNumerals = false; // its items have numbers on shapes of their own, which give way to those of a design
    int regIndex = -1;
    bool arePaired = false; // each object belongs to one of the points

    bool isNumbered() const;                             // its points come in an order
    bool isList() const;                                 // nothing but points, which may as well stand in one text
    static UserUnits read(const QJsonArray& slideInfos); // of the "normal" reading
};

struct Pairing {
    QJsonArray pairs; // "csUid" is the user's unit, "ssUid" the design's
    int regIndex = -1;
    Tailoring tailoring; // of the file that the pairs are meant for
};

// Nothing when one of the units finds no place, or a point's place stays empty. Without units there are no pairs, and
// the design is as it is.
std::optional<Pairing> pairUnits(const UserUnits& user, const Design& design);
