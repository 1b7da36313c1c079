// The selected shapes as what a diagram can be made of.
#pragma once

#include "host/document/shaperange.h"
#include "zenpando/diagram/run/texttodiagram_values.h"

#include <QStringList>

class _Slide;

// Members stand for their groups. 1 when a diagram can be made of the selection, else 0.
int textToDiagramSelectionState();

QString shapeDisplayText(Shape* shape);           // in one line; empty for a template's example
QStringList shapeParagraphs(const Shape& shape);  // those with text, each in one line
QStringList shapeTexts(const ShapeRange& shapes); // those that there are
Shape* singleTextShape(const ShapeRange& shapes); // the one with text; null when there are several

// The colours and fonts that texts have on the slide go along: a diagram is made to be read there.
void addLook(QJsonObject& diagram, _Slide& slide);

bool holdsAllWords(const QJsonObject& diagram, const Shape& text);

// Points that have numbers, of the list or typed, are steps; unless the tree says that they are something else.
void tellSteps(RecognizeData& data, const Shape& text);

// The structure of one text, by its paragraphs, and of several, by their places. Nothing without words.
RecognizeData outlineOfText(Shape& shape);
RecognizeData diagramOfTexts(_Slide& slide, const ShapeRange& shapes);
RecognizeData emptyDiagram(int items);
