// The user's tables keep their cells and words, and get other measures or another dress.
#pragma once

#include "service/composing/inks.h"
#include "service/matching/tablefit.h"

pugi::xml_node tableOf(const pugi::xml_node& shape);
void layTable(const pugi::xml_node& shape, const QPointF& corner, const TableFit& fit);
// The model's rows are head, odd, even, ... and last, each with a first and other columns. Cells and words that the
// user has coloured to stand out stay so.
void dressTable(const pugi::xml_node& shape, const pugi::xml_node& model, const Theme& former, const Inks& inks);
