/*
 * Spreads the groups of like shapes from BalanceRules over a candidate's sections, one shape per
 * section and round. rebalance repeats dealOut on a group until a round fails; dealOut lets a
 * DiagramBalance search the pairings and changes sections and group only if it found one. Each
 * round widens the section rectangles, and the later rounds and groups are measured against these.
 * Attached fragments come back last, when the dealing is over.
 */
#include "zenpando/beautify/identify/pass/arearules.h"

#include "zenpando/document/base/geometry.h"

#include <limits>

namespace identify::diagram
{

namespace
{

enum class SectionSizes { Similar, Any };

// largestArea is the best score so far: a box beyond it cannot lead to a better way, so its whole
// branch is cut. A shape without text may not stretch a section to 648 or wider.
bool fitsSectionBox(const QRectF& box, double largestArea, bool newcomerHasText)
{
    constexpr double bannerWidth = 648;
    constexpr double edgeOfSlide = 1e-5;
    return (newcomerHasText || box.width() < bannerWidth) && box.left() > edgeOfSlide && box.top() > edgeOfSlide &&
           area(box) <= largestArea;
}

// The larger box sets the limit: areas of 100 and 20 may overlap fully, as 20 < 30, but two of 100
// must share less than 30.
bool overlapsLittle(const QRectF& a, const QRectF& b)
{
    return area(a & b) < 0.3 * std::max(area(a), area(b));
}

// One search for the best way to give each section one shape of a group.
class DiagramBalance
{
public:
    DiagramBalance(const Diagram& diagram, const ShapeList& group, SectionSizes sizes, TryBudget& budget)
        : m_sections(diagram.sections)
        , m_group(group)
        , m_sizes(sizes)
        , m_budget(budget)
    {
    }

    // A shape for each section; empty when there is no way.
    ShapeList searchAssignment()
    {
        m_budget.beginSearch();
        placeNext();
        return m_best;
    }

private:
    // Depth-first with backtracking. The number of chosen shapes is also the index of the next
    // section, so m_chosen and m_bounds must grow and shrink together. Three sections and five
    // shapes give up to 5 * 4 * 3 = 60 full ways.
    void placeNext()
    {
        if (m_chosen.size() == m_sections.size())
            return tryAssignment();
        const QRectF section = m_sections[m_chosen.size()].rect;
        for (OriginalShape* shape : m_group) {
            if (std::ranges::find(m_chosen, shape) != m_chosen.end())
                continue;
            if (!m_budget.takeTry())
                return;
            if (!placementFits(section, *shape))
                continue;
            m_chosen.push_back(shape);
            m_bounds.push_back(section | shape->rect);
            placeNext();
            m_chosen.pop_back();
            m_bounds.pop_back();
        }
    }

    bool placementFits(const QRectF& section, const OriginalShape& shape) const
    {
        constexpr double farthest = 200;
        const QRectF bound = section | shape.rect;
        return fitsSectionBox(bound, m_bestScore, shape.hasText()) &&
               BEAUTIFYDOCUMENT::gapBetween(section, shape.rect) <= farthest &&
               std::ranges::all_of(m_bounds, [&](const QRectF& earlier) {
                   return (m_sizes == SectionSizes::Any || isSimilarSize(bound, earlier, 0.3)) &&
                          overlapsLittle(bound, earlier);
               });
    }

    void tryAssignment()
    {
        const double score = area(std::ranges::max(m_bounds, {}, area));
        // Of equally compact ways the first one found stays. m_bounds has an entry here because
        // rebalance turns away candidates without sections.
        if (score < m_bestScore && centreBalance(m_bounds, 0.15) == Balance::Both) {
            m_bestScore = score;
            m_best = m_chosen;
        }
    }

    const std::vector<Section>& m_sections;
    const ShapeList& m_group;
    SectionSizes m_sizes;
    TryBudget& m_budget;
    ShapeList m_chosen;
    Rects m_bounds; // of the sections with their chosen shapes
    ShapeList m_best;
    double m_bestScore = std::numeric_limits<double>::max(); // the area of the largest section
};

bool canBeDealtOut(const ShapeList& group, const Diagram& diagram)
{
    constexpr double tinyArea = 256;
    if (group.size() < diagram.sections.size())
        return false;
    // Limits the orders to search: with a first shape of 15 by 15 (225) the group may have 12
    // shapes, with one of 16 by 16 (256) it may have 15.
    return group.size() <= (area(group.front()->rect) < tinyArea ? 12 : 15);
}

// One round: each section takes one shape out of the group, or none does.
bool dealOut(ShapeList& group, Diagram& diagram, SectionSizes sizes, TryBudget& budget)
{
    if (!canBeDealtOut(group, diagram))
        return false;
    const ShapeList chosen = DiagramBalance(diagram, group, sizes, budget).searchAssignment();
    for (size_t i = 0; i < chosen.size(); ++i) {
        diagram.sections[i].addShape(chosen[i]);
        diagram.sections[i].updateBound();
        // Shapes dealt out leave the group, so the rounds come to an end: 7 shapes for 3 sections
        // allow two rounds and leave one over.
        std::erase(group, chosen[i]);
    }
    return !chosen.empty();
}

void returnFragments(Section& section)
{
    // Counts down from the size at the start, so pieces added on the way are not visited and their
    // part of the chain is not added twice.
    for (size_t i = section.shapes.size(); i-- > 0;)
        for (OriginalShape* piece = section.shapes[i]->attached; piece; piece = piece->attached)
            section.addShape(piece);
}

} // namespace

void AreaRules::rebalance(Diagram& candidate)
{
    Groups groups = BalanceRules(m_pool, m_budget).group(candidate);
    if (groups.empty() || candidate.sections.empty())
        return;
    for (Section& group : groups) {
        group.shapes = freeShapes(group.shapes, &candidate); // groups of texts may have grown into each other
        while (dealOut(group.shapes, candidate, SectionSizes::Similar, m_budget)) {
        }
        // Texts that stand in line belong to the items however long they are.
        if (std::ranges::all_of(group.shapes, &OriginalShape::hasText) && isBalanced(rectsOf(group.shapes)))
            dealOut(group.shapes, candidate, SectionSizes::Any, m_budget);
    }
    std::ranges::for_each(candidate.sections, returnFragments);
}

} // namespace identify::diagram
