/*
 * Turns groups of like or numbered texts into candidate diagrams and sorts them with
 * isBetterResult. The first text of a group stands for the whole series when it is tested. Styled
 * series get their sections extended before they are checked for balance, while numbered ones are
 * checked as they are.
 */
#include "zenpando/beautify/identify/pass/textrules.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"
#include "zenpando/beautify/identify/pass/shape_likeness.h"

namespace identify::diagram
{

namespace
{

bool canHeadSeries(const OriginalShape& shape)
{
    constexpr float displaySize = 88;
    constexpr double footOfSlide = 496;
    const bool isSmallPrint = shape.fontSize <= 8 && shape.text.size() >= 4;
    // Four characters at size 8 are small print, but "01" at size 8 can still head a series.
    return shape.fontSize < displaySize && shape.rect.bottom() < footOfSlide && !isSmallPrint &&
           !isContentsTitle(shape);
}

bool isShortLabel(const OriginalShape& shape)
{
    // Ten characters at size 14 give 140 and are a label; twelve at size 12 give 144 and are not.
    return shape.text.size() < 16 && float(shape.text.size()) * shape.fontSize < 144;
}

Diagram sectionPerShape(const ShapeList& shapes)
{
    Diagram diagram;
    std::ranges::transform(shapes, std::back_inserter(diagram.sections), Section::of);
    return diagram;
}

} // namespace

Diagrams TextRules::identify()
{
    Diagrams candidates;
    collectStyledSeries(candidates);
    collectNumberedSeries(candidates);
    insertionSort(candidates, isBetterResult);
    return candidates;
}

void TextRules::collectStyledSeries(Diagrams& out)
{
    for (const Section& series : groupAlikeTexts(m_pool, nullptr)) {
        const OriginalShape& first = *series.shapes.front();
        if (!canHeadSeries(first))
            continue;
        Diagram diagram = sectionPerShape(series.shapes);
        m_balance.extendSections(diagram);
        // Short labels must be balanced to count. A series of longer texts is kept even when it is
        // not.
        if (BalanceRules::sectionsBalanced(diagram) || !isShortLabel(first))
            out.push_back(std::move(diagram));
    }
}

void TextRules::collectNumberedSeries(Diagrams& out) const
{
    for (const Section& series : groupNumberedTexts(m_pool, nullptr))
        if (Diagram diagram = sectionPerShape(series.shapes);
            canHeadSeries(*series.shapes.front()) && BalanceRules::sectionsBalanced(diagram))
            out.push_back(std::move(diagram));
}

} // namespace identify::diagram
