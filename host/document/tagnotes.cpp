/*
 * Counts the living TagNotes in one static number, so that with nested ones areBeingMade stays
 * true until the last is gone.
 */
#include "host/document/tagnotes.h"

static int notesBeingMade = 0;

TagNotes::TagNotes()
{
    ++notesBeingMade;
}

TagNotes::~TagNotes()
{
    --notesBeingMade;
}

bool TagNotes::areBeingMade()
{
    return notesBeingMade > 0;
}
