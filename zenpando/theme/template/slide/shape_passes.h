// What is done to the shapes of a slide before and after it takes a theme's layout. All of it stands inside the
// caller's step.
#pragma once

#include <QSet>
#include <QString>

class _Slide;

namespace theme_template
{

inline bool isOrnamentUnitType(const QString& letter)
{
    return letter == QLatin1String("i");
}

// Both answer whether they removed something. With the count check slides of few shapes stay as they are.
bool removeFullSlidePictures(_Slide& slide, bool countCheck); // only the ground of a text: a photo alone is content
bool removeFullSlideDecorations(_Slide& slide, bool countCheck, bool keepsPictures = false);

// A large copy of the ground can't be told from it, until the slide gets another one.
void removeGroundPatches(_Slide& slide);

bool isRealTemplateSlide(_Slide& slide); // made from a template that is not one of the blank ones

void renumberSections(_Slide& slide, int offset); // the numbers of an agenda's items
void removePromptTextShapes(_Slide& slide);

// The places that show a template's example text, each by its type and subtype.
QSet<QString> exampleUnitsOf(_Slide& slide);
// Places of a template that nothing went into go, but for the kept ones. A title stays, empty, to be typed into.
void removeExampleTexts(_Slide& slide, const QSet<QString>& kept);

// A title, subtitle or object placeholder and another shape lie on each other by more than a fifth of one of them.
bool hasOverlappedPlaceholder(_Slide& slide);

} // namespace theme_template
