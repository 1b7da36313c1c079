// The rules propose diagrams generously; the best one takes what lies on it, and the checks decide whether it is real.
#include "zenpando/beautify/identify/identify.h"

#include "zenpando/beautify/identify/model/decoration_numbers.h"
#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/pass/acceptance.h"
#include "zenpando/beautify/identify/pass/arearules.h"
#include "zenpando/beautify/identify/pass/fragments.h"
#include "zenpando/beautify/identify/pass/leftover_shapes.h"
#include "zenpando/beautify/identify/pass/missed_items.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"
#include "zenpando/beautify/identify/pass/textrules.h"
#include "zenpando/beautify/identify/pass/unittypeidentify.h"

namespace identify::diagram
{

namespace
{

constexpr size_t mostShapes = 1024;
constexpr int mostTexts = 29;
constexpr size_t fewestShapesOfAnother = 3;

// Takes the best candidate out of the pool, again and again.
Diagrams takeCandidates(ShapeList pool, Diagrams& rejected)
{
    // Shared by all rounds, so the number of tries is bounded for the whole slide and not for each
    // diagram.
    TryBudget budget;
    Diagrams taken;
    // The first round runs however small the pool is; the limit holds only for further ones.
    do {
        Diagrams candidates = TextRules(pool, budget).identify();
        for (Diagram& candidate : candidates)
            AreaRules(pool, budget).rebalance(candidate);
        // Sorted after the rebalancing, so that candidates are compared in their final shape, and
        // before the best is taken from the front.
        insertionSort(candidates, isBetterCandidate);
        rejectWeakStructures(candidates, &rejected);
        if (candidates.empty())
            break;
        Diagram& best = taken.emplace_back(std::move(candidates.front()));
        // What the best one uses leaves the pool, so the next round can't build on the same
        // shapes.
        pool = freeShapes(pool, &best);
        absorbFreeShapes(best, pool);
        identifyDecorationNumbers(best, true);
    } while (pool.size() >= fewestShapesOfAnother);
    return taken;
}

} // namespace

void Identify::identifyDiagrams(Diagrams& out)
{
    ShapeList all = shapes.list();
    std::erase_if(all, [](const OriginalShape* shape) { return shape->isSetApart; });
    // Shapes set apart are already gone and don't count. 29 texts still pass; with 30 nothing is
    // added to either list.
    if (all.size() > mostShapes || std::ranges::count_if(all, &OriginalShape::hasText) > mostTexts)
        return;

    ShapeList pool;
    for (OriginalShape* shape : all) {
        // Links left by an earlier pass would otherwise change the answer for the same records.
        shape->attached = nullptr;
        for (QString* mark : {&shape->unitType, &shape->unitIndex, &shape->role}) // of tags or of a pass before
            mark->clear();
        // Larger shapes can't become part of a candidate, but they stay in the full list, which
        // the later steps get.
        if (area(shape->rect) <= backdropArea)
            pool.push_back(shape);
    }
    mergeAttachedFragments(pool);

    // The member list of rejected diagrams isn't emptied first, so it grows over several passes.
    Diagrams found = takeCandidates(std::move(pool), rejected);
    filterResults(found, &rejected, all);
    for (Diagram& diagram : found) {
        takeMissedItems(diagram, all);
        attachFreeShapes(all, diagram);
    }
    // Types are given only after missed items and free shapes have joined, so these get theirs
    // too. The checks that follow then see each diagram with all its shapes.
    UnitTypeIdentify(found).identify();
    rejectUntitled(found, &rejected);
    rejectDecorationText(found, &rejected);
    rejectForeignShapesInBounds(found, &rejected, all);
    // Adds to what the caller's list already holds.
    for (Diagram& diagram : found) {
        checkSections(diagram);
        out.push_back(std::move(diagram));
    }
}

} // namespace identify::diagram
