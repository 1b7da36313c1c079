// The strong colours that a slide's own shapes and words show, the most seen first.
#pragma once

#include "service/package/theme.h"
#include "service/reading/slidecontent.h"

QVector<QColor> coloursOfFills(const SlideContent& content, const Theme& theme);
// The headline's before those of tables' cells.
QVector<QColor> coloursOfWords(const SlideContent& content, const Theme& theme);

bool isStrong(const QColor& colour);
bool isColoured(const QColor& ground); // be it pale

QVector<QColor> coloursOfForms(const SlideContent& content, const Theme& theme); // of fills and outlines
// None of the later ones has the hue that one had before, such as the red frame of a warning.
bool losesHue(const QVector<QColor>& before, const QVector<QColor>& after);

QVector<QColor> coloursInTexts(const SlideContent& content, const Theme& theme); // that words have been given
// The same for words that hues tell apart, such as a green "Pro" and a red "Con".
bool losesHueOfWords(const QVector<QColor>& before, const QVector<QColor>& after);
