// Ways to hang some pictures side by side and above each other, so that all of them end in line.
#pragma once

#include <QRectF>
#include <QVector>

#include <functional>

struct AlbumNode {
    enum Kind { Picture, Words, Row, Column } kind = Picture;
    int picture = 0;
    double width = 0; // of words in a row: a share of the room
    QVector<AlbumNode> nodes;
};

// All that keep this order, from left to right and from top to bottom.
QVector<AlbumNode> albumsOf(const QVector<int>& pictures);

// The same album with words above, below or beside any part of it. In a row they take one of these shares of the room.
QVector<AlbumNode> withWords(const AlbumNode& album, const QVector<double>& widths);

struct AlbumSizes {
    QVector<double> forms;                                  // of pictures: width by height
    double gap = 0;                                         // between them
    std::function<double(int picture, double width)> below; // the room for its caption
    std::function<double(double width)> heightOfWords;      // with the air around them
};

struct HungAlbum {
    QSizeF size;
    QVector<QRectF> pictures; // from its corner
    QRectF words;
};

// As wide as the room, or as it allows. `fills`: the words take what is left of its height, or of a row. Nothing where
// that can't be.
HungAlbum hang(const AlbumNode& album, const AlbumSizes& sizes, const QSizeF& room, bool fills);

// Each of these as it is, or all of them larger by the same, from left to right on one line, with their captions below
// it. Nothing where they would have to shrink visibly.
HungAlbum hangOnLine(const QVector<QRectF>& pictures, const AlbumSizes& sizes, const QSizeF& room);
