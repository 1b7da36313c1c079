// The points that texts make: by levels, bullets, bold lines, typed numbers and "heading: detail".
#pragma once

#include "service/reading/reading.h"

// In Latin letters.
constexpr int shortLine = 44; // a heading at most
constexpr int longSentence = 75;

Passages linesAsPassages(const SlideContent& content, int shape); // each line by itself
Passages passagesOf(const SlideContent& content, int shape);      // with levels, broken lines joined
// Two lines of one text: somebody has ended the first, though the next word had room there.
bool standApart(const SlideContent& content, const TextPart& above, const TextPart& below);
Passages asOnePassage(const SlideContent& content, int shape);

TextPart without(TextPart part, int letters); // the first ones

// Takes from the passages the sentence that leads to all others; nothing when there is none.
Passages takeLead(const SlideContent& content, Passages& passages);
QVector<SlideItem> itemsOf(const Passages& passages);
// Cuts a paragraph where it counts: "(1) ... (2) ...". What stands before is the lead. False when it doesn't count.
bool cutAtEnumeration(const SlideContent& content, Reading& reading);
QVector<SlideItem> sentencesOf(const SlideContent& content, const SlideItem& item);

// Finds numbers, dates and headings within the reading's items.
void refineItems(const SlideContent& content, Reading& reading);
// Boxes in columns are read in rows, but their numbers tell better. Masked letters tell nothing.
void sortByNumbers(const SlideContent& content, Reading& reading);
// "Heading – detail": masks hide such a dash. False where there was nothing to find.
bool findHeadings(const SlideContent& content, Reading& reading);
bool endsSentence(const QString& text);
bool endsInColon(const QString& text);
int typedNumberLength(const QString& text); // "1. ", "(2) ", "三、" at its start, with the blanks
bool isNumeral(const QString& text);
bool hasOnlySigns(const QString& text); // no letter and no number: "!" on a triangle, a tick on a circle
