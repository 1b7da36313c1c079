/*
 * Keeps what one theme change works on: the presentation, watched through its life token, the
 * theme with the design taken from it, and the chosen slides, held by id rather than by position.
 * Slide lookups go through presentation() first, so they yield nothing once it is closed.
 * setTemplate has to come before openTemplate, which in turn fills templateDesign. The remaining
 * methods read tags and words of slides, to number sections and agenda entries.
 */
#include "zenpando/theme/template/run/changethemecontext.h"

#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/deck/section_numbers.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slide_kinds.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace slide_theme
{

ChangeThemeContext::ChangeThemeContext(_Presentation* target)
    : m_target(target)
{
    // A null target leaves the weak pointer empty, which counts as expired, so presentation()
    // answers null.
    if (target)
        m_targetLife = target->transactionTool().life();
}

_Presentation* ChangeThemeContext::presentation() const
{
    // The life is tested first, because isClosed may be called only on an object that still
    // exists.
    return m_targetLife.expired() || m_target->isClosed() ? nullptr : m_target;
}

void ChangeThemeContext::setTemplate(const TemplataData& data, bool flag)
{
    m_templateData = data;
    m_templateFlag = flag;
}

bool ChangeThemeContext::openTemplate()
{
    _Presentation* target = presentation();
    _Presentation* theme = m_templateData.presentation();
    if (!target || !theme)
        return false;
    // The theme is resized before its design is taken over. If either fails, the design stays null
    // and the next call tries again.
    if (!m_templateDesign && succeeded(spreadPresentation(*theme, getSlideSize(target))))
        m_templateDesign = m_templateData.importDesign(*target);
    return m_templateDesign;
}

_Slide* ChangeThemeContext::templateSlide(const QString& pageKind) const
{
    return pageKind.isEmpty() ? nullptr : findSlideOfType(m_templateData.presentation(), pageKind);
}

void ChangeThemeContext::addSlides(const std::vector<int>& indexes)
{
    // The slide collection counts from 1, so index 0 asks for item 1. An index that is already
    // held keeps its first id.
    for (const int index : indexes)
        if (const _Slide* found = presentation() && !hasSlide(index) ? m_target->slides().item(index + 1) : nullptr)
            m_slideIds.insert(index, found->id());
}

_Slide* ChangeThemeContext::slide(int index) const
{
    return presentation() && hasSlide(index) ? m_target->findSlideById(m_slideIds.value(index)) : nullptr;
}

int ChangeThemeContext::contentsItemCount(int index) const
{
    int count = 1;
    _Slide* agenda = slide(index);
    if (!agenda)
        return count;
    for (const drawing::AbstractShape* shape : collectSlideShapes(agenda->shapes(), Collect::GroupsAndLeaves)) {
        const Tags& tags = shape->api().tags();
        // An index tag "2_3" gives 3. A missing or unreadable second part gives 0, which never
        // lowers the count.
        if (tags.value(TagKey::unitType).contains(QLatin1Char('_')))
            count = std::max<int>(count, tags.value(TagKey::unitIndex).section(QLatin1Char('_'), 1, 1).toShort());
    }
    return count;
}

QStringList ChangeThemeContext::contentsEntries(int index) const
{
    // Sorted by item number. A title and a text of the same item both stay, in the order they were
    // collected.
    std::multimap<int, QString> entries;
    _Slide* agenda = slide(index);
    for (const drawing::AbstractShape* shape :
         agenda ? collectSlideShapes(agenda->shapes(), Collect::Leaves) : DrawingShapes()) {
        const Tags& tags = shape->api().tags();
        const QString letter = lastPathPart(tags.value(TagKey::unitType));
        const int item = tags.value(TagKey::unitIndex).section(QLatin1Char('_'), 1, 1).toInt();
        if (item > 0 && (isTitleOrSubTitleUnitType(letter) || isTextUnitType(letter)))
            entries.emplace(item, getShapeTextRange(&shape->api()).text().simplified());
    }
    QStringList words;
    for (const auto& [item, text] : entries)
        words << text;
    return words;
}

QHash<int, int> ChangeThemeContext::sectionNumbers() const
{
    QHash<int, int> numbers;
    int last = 0;
    bool areCounted = false;
    for (_Slide* slide : presentation() ? m_target->slides().all() : std::vector<_Slide*>()) {
        if (slide->tags().value(TagKey::slideType) != QLatin1String("sectionTitle"))
            continue;
        const int shown = shownSectionNumber(*slide);
        areCounted = areCounted || shown > 0;
        // Such a section gets no entry and doesn't move the count.
        if (shown == 0 && (countsByLetters(*slide) || !isCountedSection(*slide)))
            continue;
        const bool isOwn = shown > 0 && std::ranges::find(numbers, shown) == numbers.end();
        // Counted sections that show 1, nothing, 2 and 5 get 1, 2, 3 and 5: the 2 is already
        // taken, so that one goes on from the section before.
        last = isOwn ? shown : last + 1;
        numbers.insert(slide->id(), last);
    }
    if (numbers.size() == 1 && !areCounted) // there is nothing to count
        numbers.clear();
    return numbers;
}

} // namespace slide_theme
