#include "zenpando/beautify/apply/memory/carried_effects.h"

#include "host/animation/timeline.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_text.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using animation::EffectClass;
using animation::Trigger;

namespace
{

QString wordsOf(const Shape& shape)
{
    return getShapeTextRange(const_cast<Shape*>(&shape)).text().simplified();
}

} // namespace

CarriedEffects::CarriedEffects(_Slide& slide, _Slide* former)
    : m_slide(slide)
    , m_former(former)
    , m_isCopy(!former && slide.timeline().mainSequenceCount() > 0)
{
    if (m_isCopy)
        m_former = slide.duplicate();
    for (int number = 1; m_former && number <= m_former->shapes().count(); ++number)
        if (const Shape* own = slide.shapes().item(number))
            m_ids.insert(m_former->shapes().item(number)->id(), own->id());
}

CarriedEffects::~CarriedEffects()
{
    if (m_isCopy && m_former && !m_former->isFree())
        m_former->remove();
}

Shape* CarriedEffects::successorOf(const Shape& former) const
{
    const QString words = wordsOf(former);
    if (words.isEmpty())
        return nullptr;
    Shape* found = nullptr;
    for (drawing::AbstractShape* leaf : collectSlideShapes(m_slide.shapes(), Collect::Leaves)) {
        if (!leaf->hasText() || !AllowAddAnimation(leaf->api()))
            continue;
        const QString now = wordsOf(leaf->api());
        if (now == words)
            return &leaf->api();
        if (!found && (now.contains(words) || words.contains(now)))
            found = &leaf->api();
    }
    return found;
}

// Those that are left keep their order, and the others come back between them.
void CarriedEffects::restore()
{
    if (!m_former || m_former->isFree())
        return;
    AnimationSequence sequence = m_slide.timeline().mainSequence();
    QSet<std::pair<int, int>> given; // a text that was built by paragraphs comes as a whole now
    int position = 0;
    bool waitsForClick = false;
    for (const AnimationEffect* effect : m_former->timeline().mainSequence().effects()) {
        const Shape* former = effect->target();
        if (!former)
            continue;
        if (m_slide.shapes().findById(m_ids.value(former->id()))) {
            ++position;
            waitsForClick = false;
            continue;
        }
        waitsForClick |= effect->triggerType() == Trigger::OnClick;
        Shape* now = successorOf(*former);
        const std::pair key(now ? now->id() : 0, int(effect->effectClass()));
        const bool comesOrGoes =
            effect->effectClass() == EffectClass::Entrance || effect->effectClass() == EffectClass::Exit;
        if (!now || (comesOrGoes && given.contains(key)))
            continue;
        given.insert(key);
        const Trigger trigger = waitsForClick ? Trigger::OnClick : effect->triggerType();
        position += sequence.copyEffect(*effect, *now, trigger, position) != nullptr;
        waitsForClick = false;
    }
}
