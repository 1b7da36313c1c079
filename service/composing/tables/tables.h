// The user's tables keep their cells and words, and get other measures or another dress.
#pragma once

#include "service/composing/page/inks.h"
#include "service/matching/fitting/tablefit.h"

pugi::xml_node tableOf(const pugi::xml_node& shape);
pugi::xml_node propertiesOfCell(pugi::xml_node cell); // made when missing
// Its words have several colours on bare cells: they say what its head or rows are.
bool speaksByInks(const pugi::xml_node& shape, const Theme& theme);
// Somebody has chosen colours for its cells, which tell its head from its rows, and these from the page.
bool isDressed(const pugi::xml_node& shape, const Theme& theme, const Inks& inks);
void anchorCells(const pugi::xml_node& shape); // in the middle of their rows, unless they say much
// Columns of them at the right end of the table. Heads stand above all that are aligned so.
bool alignNumbers(const pugi::xml_node& shape);
// Without the lines between them, where rules part the rows.
bool openColumns(const pugi::xml_node& shape);
// The frame, and its columns and rows.
void setMeasures(const pugi::xml_node& shape, const QRectF& box, const QVector<double>& widths,
                 const QVector<double>& heights);
void layTable(const pugi::xml_node& shape, const QPointF& corner, const TableFit& fit);

struct TableLook {
    pugi::xml_node model; // its rows: head, odd, even, ... and last, each with a first and other columns
    QString accent;       // empty: the slide's
    bool isOwn = false;   // the deck's: its pages can have any ground
};
// Cells and words that the user has coloured to stand out stay so.
void dressTable(const pugi::xml_node& shape, const TableLook& look, const Theme& former, const Inks& inks);

// What the painted slide shows of the user's dress.
struct TableColour {
    QString accent; // empty without any
    bool isOfHead = false;
};
TableColour colourOf(const SlideShape& table, const QRectF& box, const QImage& painted, const QSizeF& page,
                     const Inks& inks);
// Tinted cells, or lines in a colour that part its rows where nothing else dresses them.
bool hasColoursOfItsOwn(const pugi::xml_node& shape, const Theme& theme);
bool hasFilledCells(const pugi::xml_node& shape, const Theme& theme); // beside what its style gives them
// What is painted there is a light slab on a dark page.
bool glares(const QRectF& table, const QImage& painted, const QSizeF& page, const Inks& inks);
