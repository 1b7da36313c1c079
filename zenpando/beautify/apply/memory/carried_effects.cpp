#include "zenpando/beautify/apply/memory/carried_effects.h"

#include "host/animation/timeline.h"
#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <QRegularExpression>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using animation::EffectClass;
using animation::Trigger;

namespace
{

// With a blank on either side, so that one text is found in another by whole words. Empty without any.
QString wordsIn(QString text)
{
    static const QRegularExpression gaps("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
    text = text.replace(gaps, QStringLiteral(" ")).trimmed();
    return text.isEmpty() ? text : ' ' + text + ' ';
}

QString wordsOf(Shape& shape)
{
    QString text;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&shape}), Collect::Leaves))
        if (leaf->hasText())
            text += ' ' + leaf->textBody()->text();
    return wordsIn(text);
}

// Those of a paragraph that comes by itself, else all.
QString movedWords(const AnimationEffect& effect)
{
    Shape& shape = *effect.target();
    const text::TextBody* body = shape.drawing().textBody();
    const int paragraph = effect.paragraph();
    if (!body || paragraph < 0 || paragraph >= body->paragraphCount())
        return wordsOf(shape);
    const text::TextSpan span = body->paragraph(paragraph);
    return wordsIn(body->text(span.start, span.length));
}

bool isSameObject(const Shape& one, const Shape& other)
{
    if (!one.picture().isNull() || !other.picture().isNull())
        return !one.picture().isNull() && !other.picture().isNull() && one.picture().atom() == other.picture().atom();
    return one.type() == other.type() && one.name() == other.name();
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

std::vector<Shape*> CarriedEffects::newShapes() const
{
    const QList<int> former = m_ids.values();
    std::vector<Shape*> shapes = m_slide.shapes().range().shapes();
    std::erase_if(shapes, [&](Shape* shape) { return former.contains(shape->id()) || !AllowAddAnimation(*shape); });
    return shapes;
}

// The text that has the words now, or all those over which they are spread, each with the card and the number that the
// design gives it.
std::vector<Shape*> CarriedEffects::successorsOf(const AnimationEffect& effect) const
{
    const QString words = movedWords(effect);
    const std::vector<Shape*> candidates = newShapes();
    std::vector<Shape*> found;
    for (Shape* shape : candidates) {
        const QString now = wordsOf(*shape);
        if (words.isEmpty() ? now.isEmpty() && isSameObject(*effect.target(), *shape) : now == words) {
            found = {shape};
            break;
        }
        if (!words.isEmpty() && !isCounter(now) && !now.isEmpty() && (now.contains(words) || words.contains(now)))
            found.push_back(shape);
    }
    if (words.isEmpty())
        return found;
    if (found.empty()) // it has joined a text that was there
        for (Shape* shape : m_slide.shapes().range())
            if (found.empty() && AllowAddAnimation(*shape) && wordsOf(*shape).contains(words))
                found.push_back(shape);

    std::vector<Shape*> all;
    for (Shape* text : found) {
        const QString item = KBeautifyShapeUnit(text).parentFullUnitId();
        for (Shape* shape : candidates)
            if (const QString now = wordsOf(*shape); shape != text && !item.isEmpty() &&
                                                     (now.isEmpty() || isCounter(now)) &&
                                                     KBeautifyShapeUnit(shape).parentFullUnitId() == item)
                all.push_back(shape);
        all.push_back(text);
    }
    return all;
}

// Those that are left keep their order, and the others come back between them.
void CarriedEffects::restore()
{
    if (!m_former || m_former->isFree())
        return;
    AnimationSequence sequence = m_slide.timeline().mainSequence();
    QSet<std::pair<int, int>> given; // several paragraphs may stand in one text now
    int position = 0;
    bool waitsForClick = false;
    for (const AnimationEffect* effect : m_former->timeline().mainSequence().effects()) {
        Shape* former = effect->target();
        if (!former)
            continue;
        if (m_slide.shapes().findById(m_ids.value(former->id()))) {
            ++position;
            waitsForClick = false;
            continue;
        }
        waitsForClick |= effect->triggerType() == Trigger::OnClick;
        const bool comesOrGoes =
            effect->effectClass() == EffectClass::Entrance || effect->effectClass() == EffectClass::Exit;
        bool isFirst = true;
        for (Shape* now : successorsOf(*effect)) {
            const std::pair key(now->id(), int(effect->effectClass()));
            if (comesOrGoes && given.contains(key))
                continue;
            given.insert(key);
            const Trigger trigger = !isFirst        ? Trigger::WithPrevious
                                    : waitsForClick ? Trigger::OnClick
                                                    : effect->triggerType();
            position += sequence.copyEffect(*effect, *now, trigger, position) != nullptr;
            if (const QString id = former->tags().value(TagKey::slideAnimationId); !id.isEmpty())
                now->tags().add(TagKey::slideAnimationId, id); // pages ask which animation the shapes have
            isFirst = waitsForClick = false;
        }
    }
}
