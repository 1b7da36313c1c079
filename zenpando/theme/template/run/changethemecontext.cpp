#include "zenpando/theme/template/run/changethemecontext.h"

#include "host/document/pagescale.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_kinds.h"

using namespace BEAUTIFYDOCUMENT;

namespace slide_theme
{

ChangeThemeContext::ChangeThemeContext(_Presentation* target)
    : m_target(target)
{
    if (target)
        m_targetLife = target->transactionTool().life();
}

_Presentation* ChangeThemeContext::presentation() const
{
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
        if (tags.value(TagKey::unitType).contains(QLatin1Char('_')))
            count = std::max<int>(count, tags.value(TagKey::unitIndex).section(QLatin1Char('_'), 1, 1).toShort());
    }
    return count;
}

} // namespace slide_theme
