// The timing tree of a page as it stands in the file. A sequence holds groups that wait for a click, a group holds
// steps that follow each other, a step the effects that run together. What changes the tree through here keeps these
// levels, the steps' delays, the numbers and the list of builds true.
#pragma once

#include <pugixml.hpp>

#include <vector>

class SlideBase;

namespace package
{
class Journal;
class Part;
} // namespace package

namespace animation
{

enum class Trigger : int { OnClick = 1, WithPrevious = 2, AfterPrevious = 3 };

// --- reading ---
pugi::xml_node timingOf(const SlideBase& page);                 // null on pages that animate nothing
pugi::xml_node rootListOf(pugi::xml_node timing);               // sequences, films and sounds
pugi::xml_node mainSequenceOf(const SlideBase& page);           // null until something is in it
std::vector<pugi::xml_node> clickSequencesOf(const SlideBase&); // those that a click on a shape starts
int triggerShapeOf(pugi::xml_node sequence);                    // that shape's id; 0 for the main sequence

bool isEffect(pugi::xml_node node);
bool isMedia(pugi::xml_node node);       // plays a film or sound
bool isMediaCall(pugi::xml_node effect); // starts or stops one
std::vector<pugi::xml_node> effectsIn(pugi::xml_node top);
Trigger triggerOf(pugi::xml_node effect);

// What a node moves or waits for: elements that name a shape.
std::vector<pugi::xml_node> targetsIn(pugi::xml_node top);
bool isStartCondition(pugi::xml_node target); // names a shape whose click starts something
int shapeOf(pugi::xml_node target);
int targetShapeOf(pugi::xml_node effect); // 0 = none
int paragraphOf(pugi::xml_node effect, const char* end = "st"); // from 0, the first or the "end"; −1 = the whole shape

// In milliseconds. Repetitions count; what goes on until the end of the slide counts once.
int delayOf(pugi::xml_node timeNode); // p:cTn
int lengthOf(pugi::xml_node node);    // with its delay, from the start of what holds it

// --- edits; they stand inside the caller's change of the document ---
class TimingTree
{
public:
    explicit TimingTree(SlideBase& page);

    pugi::xml_node ensureRootList();
    pugi::xml_node ensureMainSequence();
    pugi::xml_node addClickSequence(int triggerShape);

    // An effect from any tree, with numbers of this one; "home" has the sounds that it names. Position −1 = at the end.
    // It keeps its trigger; the effects behind it keep their order and theirs.
    pugi::xml_node add(pugi::xml_node sequence, pugi::xml_node effect, int position = -1,
                       package::Part* home = nullptr);
    void remove(pugi::xml_node timeNode); // an effect, film or sound; what it leaves empty goes too
    void removeSequence(pugi::xml_node sequence);
    void move(pugi::xml_node effect, pugi::xml_node before); // null = to the end of its sequence
    void setTrigger(pugi::xml_node effect, Trigger trigger);
    void timesChanged(pugi::xml_node effect); // the steps behind it start when it ends
    void retarget(pugi::xml_node effect, int shape);

    // For trees that stand outside of the document.
    void giveNumbers(pugi::xml_node tree);
    static void setTarget(pugi::xml_node tree, int from, int to); // the whole shape, unless it stays the same
    static void aimAtParagraph(pugi::xml_node effect, int paragraph); // of its shape
    static void setTriggerOf(pugi::xml_node effect, Trigger trigger);
    void enterBuild(pugi::xml_node effect); // in the list of builds, if its shape has text

    void copyBuild(pugi::xml_node build, int shape); // for effects that keep their place in it

private:
    pugi::xml_node newGroup(pugi::xml_node list, pugi::xml_node before);
    pugi::xml_node newStep(pugi::xml_node group, pugi::xml_node before, int delay);
    void regroup(pugi::xml_node sequence, pugi::xml_node first);
    bool settle(pugi::xml_node effect, pugi::xml_node previous);
    void settleSteps(pugi::xml_node group);
    void settleStart(pugi::xml_node sequence);
    void removeEmptied(pugi::xml_node list);
    int takeBuild(int shape, int paragraph);
    bool isBuilt(int shape, int build, int paragraph) const;
    void leaveBuild(pugi::xml_node effect);

    SlideBase& m_page;
    package::Journal& m_journal;
};

} // namespace animation
