// The numbers that the slides of sections show: "03", "Part 3", "Chapter Three", "第三章". Edits stand inside the
// caller's step.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

// The first whole number from 1 to 20 becomes the given one, written in the same way. False, with the text as it is,
// without one, and when there is no word for the new one.
bool renumberSectionTitle(QString& text, int number);

bool isSectionNumberText(const QString& text); // nothing but a number and its word; an empty text, too

int shownSectionNumber(_Slide& slide); // as its tagged unit says, else the beginning of its title; 0 without one
int typedSectionNumber(_Slide& slide); // also where nothing is tagged yet
// Its number is shown, or an agenda lists it. A quotation or a question that looks like a section is none.
bool isCountedSection(_Slide& slide);

// A unit of a section's number, also in a group, shows this one. With onlyUnchanged not when the user wrote into it.
HRESULT applyPresetTextNumber(Shape& shape, int number, bool onlyUnchanged);
HRESULT applyPresetTextCount(_Slide& slide, int number, bool onlyUnchanged); // all of the slide; E_FAIL below 1

// The user's own numbers make way for those of a template: they leave the pairs, and go when they say nothing else.
HRESULT removeSectionNumberShapes(_Slide& slide, UnitPairs& pairs);

// Once a template shows the section's number itself: a typed one that says no more goes. 0: the slide is no section.
HRESULT removeRepeatedNumber(_Slide& slide, int number);
HRESULT removeSampleNumbers(_Slide& slide);        // of a template, for a section without a number
HRESULT numberSampleAs(_Slide& slide, int number); // both: what a template shows becomes this one; 0: it has none
bool countsByLetters(_Slide& slide);               // "A" stands on it alone
