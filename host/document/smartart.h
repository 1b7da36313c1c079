// What a smart art says, from the data that its file keeps for laying it out anew. A value.
#pragma once

#include <QString>

#include <vector>

class Shape;

struct SmartArtNode {
    QString text;
    std::vector<SmartArtNode> children;
};

struct SmartArt {
    // The family of its layout: "List", "Process", "Cycle", "Hierarchy", "Relationship", "Matrix", "Pyramid" or
    // "Picture"; empty when the file tells none of these.
    QString category;
    std::vector<SmartArtNode> nodes;

    static SmartArt of(const Shape& shape); // empty for other shapes
};
