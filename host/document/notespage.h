// The notes of a slide: a page of its own behind it.
#pragma once

#include "host/document/slidebase.h"

class _Slide;

class NotesPage : public SlideBase
{
public:
    NotesPage(_Presentation& presentation, package::Part& part);

    static NotesPage* of(_Presentation& presentation, package::Part* part); // null for parts that are no notes
    static NotesPage* make(_Slide& slide);                                  // stands inside the caller's edit

    PageKind kind() const override { return PageKind::Notes; }
    int id() const override { return -1; }
    SlideBase* parentPage() const override { return nullptr; }
    Shape* textShape(); // the one with the notes; null when somebody deleted it
};
