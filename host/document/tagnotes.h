// While one lives, tags are notes beside the document's steps, also inside an open one: nothing takes them back. For
// what painting writes down.
#pragma once

class TagNotes
{
public:
    TagNotes();
    ~TagNotes();
    TagNotes(const TagNotes&) = delete;

    static bool areBeingMade();
};
