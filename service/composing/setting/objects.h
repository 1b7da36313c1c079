// The user's pictures, charts and figures are moved, never rebuilt: they keep their marks, links and effects.
#pragma once

#include "service/composing/page/inks.h"
#include "service/reading/reading.h"

// Frames that their pictures don't fill become as large as what they show; in frames of another form the pictures would
// be distorted.
void dropAir(const SlideFile& file);
// All its shapes, and their letters, by one scale. A chart takes the form of the box.
void moveObject(const SlideFile& file, const SlideContent& content, const SlideObject& object, const QRectF& box);

void scaleLetters(const SlideFile& file, const pugi::xml_node& shapeOrCell, double by); // with their indents
void scaleText(const SlideFile& file, const pugi::xml_node& shapeOrCell, double by);    // and with the margins around

// `subject`: where the picture's main object is, in shares of the whole picture; null when nothing stands out.
void cropInto(const SlideShape& picture, const QRectF& box, const QRectF& subject);
// In a collage all pictures stand straight and have plain corners. Whole: nothing of it stays cut away.
enum class InFrame { AsItIs, Cropped, Whole };
void putInFrame(const SlideShape& picture, const QRectF& frame, InFrame how, const QRectF& subject);
// Of its file, in shares.
QRectF shownPartOf(const pugi::xml_node& picture);
// Shows this part of what it shows now, in the middle of a plate that is its own fill and reaches as far as the box.
void putOnPlate(const SlideShape& picture, const QRectF& part, const QRectF& box, double rim, const QColor& plate);
void takeOutline(const SlideShape& picture, const pugi::xml_node& model); // unless the user has given it one

// Some of the shapes hide things, or make them pale, by looking like the ground. On another one they would be patches.
bool hasPatches(const SlideContent& content, const QVector<int>& shapes, const Theme& theme, const QColor& ground);

// What lies right below the middle of a shape's letters, among these shapes on that ground. Invalid on a picture.
QColor groundWithin(const SlideContent& content, const QVector<int>& shapes, int shape, const Theme& theme,
                    QColor ground);

// Under another theme the letters of a figure keep their lines, and those of figures and charts can still be read.
void keepLegible(const SlideFile& file, const SlideContent& content, const SlideObject& object, const Theme& former,
                 const Inks& inks, const QColor& ground);
