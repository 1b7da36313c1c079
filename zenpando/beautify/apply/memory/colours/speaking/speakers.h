// The things on a slide whose colours say something beside those of the others: warnings and states, steps that grow
// urgent, parts of a drawing, marked cells, yes and no. These are to stay.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include <vector>

// The constructor runs all finders in a fixed order. From addStates() on they skip what isOne()
// already knows, and addStates() builds on what the three before it have found, so moving one
// changes the results of others.
class Speakers
{
public:
    Speakers(const std::vector<colored::Thing>& things, const colored::Dress& dress); // both are to live as long

    // Compares addresses, not contents: ask with an element of the vector given to the
    // constructor, as a copy of it is not found.
    bool isOne(const colored::Thing& thing) const;
    bool isStep(const colored::Thing& thing) const;
    // Taken right after findWarnings(), so states, steps and marked cells found later are not
    // among them.
    const colored::Things& warnings() const { return m_warnings; }
    const colored::Things& opposites() const { return m_opposites; }

private:
    void findWarnings();
    void findReds();
    bool isSignal(const colored::Paint& paint) const;
    bool isPin(const colored::Thing& thing) const;
    bool isWritten(QRgb color) const;
    static bool isMarked(const colored::Paint& paint);
    static bool isLoud(const colored::Paint& paint);
    bool isInHead(const colored::Thing& cell) const;
    void findMarkedCells();
    static bool isFilled(const colored::Thing& cell); // by itself
    static bool runsAlong(const colored::Things& line, const colored::Thing& cell);
    bool hasOtherHues(const colored::Thing& thing) const;
    static bool isLikeInOtherHue(const colored::Thing& thing, const colored::Thing& other);
    bool isSign(const colored::Thing& thing) const;
    bool isRare(const colored::Thing& thing) const;
    bool isAmongMany(const colored::Thing& thing) const;
    bool isOfPalette(const colored::Thing& thing) const;
    void findDrawing();
    void findSequence();
    colored::Things fieldsFrom(const colored::Thing& first) const;
    // Takes its list by value because it erases neighbours of one colour, while fieldsFrom() still
    // needs the whole list to compare sizes.
    static colored::Things stepsOf(colored::Things fields);
    static int calmnessOf(const colored::Thing* thing);
    static bool becomesUrgent(colored::Things line);
    static bool growsFromGreenToRed(colored::Things bars);
    static bool areAligned(const std::vector<const colored::Thing*>& line);
    void addStates();
    bool isWrittenIn(colored::Tone tone) const;
    void findOpposites();
    void addTintsOfOpposites();
    bool isOneAmongDecks(const std::vector<const colored::Thing*>& equal) const;

    const std::vector<colored::Thing>& m_things;
    const colored::Dress& m_dress;
    // Points into m_things and may hold a thing twice, as a step can be a warning, too: good for
    // look-ups, not for counting.
    colored::Things m_found;
    colored::Things m_warnings;
    colored::Things m_steps;
    colored::Things m_opposites;
};
