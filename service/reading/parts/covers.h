// First and last slides, and those that begin a section.
#pragma once

#include "service/reading/reading.h"

constexpr double smallLetters = 14.5; // points, on a slide of the usual size
constexpr double footZone = 0.8;      // of the slide's height, from its top

struct CoverParts {
    int title;                   // -1: there is none
    const QVector<int>& shapes;  // that have no role yet
    const QVector<int>& running; // heads and feet that hardly change
};
// False when the slide is none of these; then the reading stays as it was.
bool readCover(const SlideContent& content, const CoverParts& parts, Reading& reading);

// A first slide of few words, whatever is drawn around them.
bool opensDeck(const SlideContent& content);
bool announcesContents(const SlideContent& content, const Reading& reading); // by its title
bool thanksTheAudience(const QString& title);                                // as those of last slides do
bool beginsWithThanks(const QString& text);
