// Makes the file of a diagram: one slide with nothing else on it, of the size of the user's, where the diagram lies in
// its area. Texts are painted once, so that none leaves its place.
#pragma once

#include "service/diagrams/offers.h"
#include "service/painting/painters.h"

class DiagramMaker
{
public:
    struct Order {
        DiagramWords words;
        Room room;
        const Design* design = nullptr;
        bool isInOneAccent = false; // else as the design has them

        QByteArray key() const;
    };
    struct Made {
        QByteArray file; // empty when the words don't fit
        QImage picture;
    };
    using Done = std::function<void(const Made&)>;

    DiagramMaker(const Designs& designs, Painters& painters);

    // `done` is called once, in a later turn of the event loop. The last ones are remembered: a tile's picture and its
    // file are one work.
    void make(const Order& order, const Done& done);

private:
    void compose(const Order& order, double caution, const Done& done);

    const Designs& m_designs;
    Painters& m_painters;
    QCache<QByteArray, Made> m_made{60};
    QHash<QByteArray, QVector<Done>> m_underWay;
};
