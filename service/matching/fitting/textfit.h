// The user's texts as paragraphs of a place, and the sizes at which they fit it.
#pragma once

#include "service/matching/plan.h"

using Paragraphs = QVector<PlannedParagraph>;

Paragraphs plainParagraphs(const Passages& passages);
Paragraphs detailParagraphs(const SlideContent& content, const SlideItem& item);
Paragraphs pointParagraphs(const SlideContent& content, const Reading& reading,
                           int item); // all of it, without its own mark
Paragraphs listParagraphs(const SlideContent& content, const Reading& reading, int first, int count, bool marksLines);

class TextFitter
{
public:
    TextFitter(const SlideContent& content, const Stage& stage, double scale, Measure& measure);

    // Gives the texts one size: the largest, up to their places', at which all fit. False when there is none.
    bool fit(const QVector<PlannedText*>& texts, double largest = 1000);
    // Lays it out at that size; false when it overflows, or a word would be broken.
    bool set(PlannedText& text, double size);
    double smallestFor(const PlannedText& text) const;
    double largestFor(const PlannedText& text) const;
    double usersFor(const PlannedText& text) const;  // on an average
    double airAround(const PlannedText& text) const; // that large letters need on their card

private:
    bool fitAsDrawn(const QVector<PlannedText*>& texts, double largest);

    const SlideContent& m_content;
    const Stage& m_stage;
    const double m_scale;
    double m_headline = 0; // letters, if it has a place of its own
    Measure& m_measure;
};
