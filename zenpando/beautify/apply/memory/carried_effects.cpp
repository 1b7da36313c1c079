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
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/effect_colours.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <QRegularExpression>

#include <algorithm>
#include <optional>
#include <set>
#include <tuple>
#include <utility>
#include <vector>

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

// Where others stand beside it. None for words that are spread over several.
int paragraphWith(const QString& words, const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    int filled = 0, found = -1;
    for (int number = 0; body && !words.isEmpty() && number < body->paragraphCount(); ++number) {
        const text::TextSpan span = body->paragraph(number);
        const QString own = wordsIn(body->text(span.start, span.length));
        filled += !own.isEmpty();
        if (found < 0 && own.contains(words))
            found = number;
    }
    return filled > 1 ? found : -1;
}

// Sections show their numbers as "2" here and as "02" there.
bool isSameNumber(const QString& one, const QString& other)
{
    const int number = one.toInt();
    return number > 0 && number == other.toInt();
}

// What a click on a shape started that has gone stands behind all else in the main sequence.
void removeLast(AnimationSequence main, const AnimationEffect& former, const Shape& target)
{
    const std::vector<AnimationEffect*> effects = main.effects();
    const auto found = std::find_if(effects.rbegin(), effects.rend(), [&](const AnimationEffect* effect) {
        return effect->target() == &target && effect->type() == former.type() &&
               effect->effectClass() == former.effectClass() && effect->paragraph() == former.paragraph();
    });
    if (found != effects.rend())
        main.remove(**found);
}

// Of diagrams with the same items.
bool isSamePart(Shape& one, Shape& other)
{
    const KBeautifyShapeUnit former(&one), now(&other);
    return !former.unitType().isEmpty() && former.unitTypeLetter() == now.unitTypeLetter() &&
           lastPathPart(former.parentIndex()) == lastPathPart(now.parentIndex());
}

// Copies take the colours of their new shapes, click by click: with the words their card may change, too.
class FittedColors
{
public:
    explicit FittedColors(_Slide& slide)
        : m_slide(slide)
    {
    }
    void add(AnimationEffect& copy, Shape& former)
    {
        if (copy.triggerType() == Trigger::OnClick)
            fit();
        if (givesColors(copy))
            m_copies.push_back({&copy, &former});
    }
    void fit();

private:
    struct Copy {
        AnimationEffect* effect;
        Shape* former;
    };
    _Slide& m_slide;
    std::vector<Copy> m_copies;                   // since the last click
    std::vector<std::pair<Shape*, QRgb>> m_cards; // in the order in which they light up
    std::optional<SlideGrounds> m_grounds;
};

void FittedColors::fit()
{
    if (!m_copies.empty() && !m_grounds)
        m_grounds.emplace(m_slide);
    std::ranges::stable_partition(m_copies, [](const Copy& copy) { return wordsOf(*copy.effect->target()).isEmpty(); });
    for (const auto& [effect, former] : m_copies) {
        Shape& shape = *effect->target();
        const QRectF words = shapeTextBounds(&shape);
        QRgb ground = m_grounds->behind(words).value_or(QColor(Qt::white)).rgb();
        for (const auto& [card, color] : m_cards)
            if (shapeRectF(card).contains(words.center()))
                ground = color;
        fitEffectColors(*effect, shape, *former, ground);
        if (const std::optional<drawing::Color> fill = effectFill(*effect); fill && wordsOf(shape).isEmpty())
            m_cards.emplace_back(&shape, fill->toRgb(m_slide.themeAgent().interpreter()));
    }
    m_copies.clear();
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
    , m_isCopy(!former && (slide.timeline().mainSequenceCount() > 0 || slide.timeline().interactiveSequenceCount() > 0))
{
    if (m_isCopy)
        m_former = slide.duplicate();
    if (!m_former)
        return;
    note(m_former->shapes().range(), slide.shapes().range());
    for (const Shape* shape : slide.shapes().range())
        m_outermost.insert(shape->id());
}

CarriedEffects::~CarriedEffects()
{
    if (m_isCopy && m_former && !m_former->isFree())
        m_former->remove();
}

// Members of groups have effects, too.
void CarriedEffects::note(const ShapeRange& former, const ShapeRange& own)
{
    for (int number = 1; number <= std::min(former.count(), own.count()); ++number) {
        m_ids.insert(former.item(number)->id(), own.item(number)->id());
        if (former.item(number)->drawing().isGroup() && own.item(number)->drawing().isGroup())
            note(former.item(number)->groupItems(), own.item(number)->groupItems());
    }
}

std::vector<Shape*> CarriedEffects::newShapes() const
{
    std::vector<Shape*> shapes = m_slide.shapes().range().shapes();
    std::erase_if(shapes,
                  [&](Shape* shape) { return m_outermost.contains(shape->id()) || !AllowAddAnimation(*shape); });
    return shapes;
}

// The text that has the words now, or all those over which they are spread, each with the card and the number that the
// design gives it.
std::vector<CarriedEffects::Heir> CarriedEffects::heirsOf(Shape& former, const QString& words, bool withCards) const
{
    const std::vector<Shape*> candidates = newShapes();
    std::vector<Shape*> found;
    for (Shape* shape : candidates) {
        const QString now = wordsOf(*shape);
        if (words.isEmpty() ? now.isEmpty() && isSameObject(former, *shape)
                            : now == words || isSameNumber(now, words)) {
            found = {shape};
            break;
        }
        if (!words.isEmpty() && !isCounter(now) && !now.isEmpty() && (now.contains(words) || words.contains(now)))
            found.push_back(shape);
    }
    if (found.empty() && words.isEmpty())
        for (Shape* shape : candidates)
            if (found.empty() && wordsOf(*shape).isEmpty() && isSamePart(former, *shape))
                found.push_back(shape);
    if (found.empty() && !words.isEmpty()) // it has joined a text that was there
        for (Shape* shape : m_slide.shapes().range())
            if (found.empty() && AllowAddAnimation(*shape) && wordsOf(*shape).contains(words))
                found.push_back(shape);

    std::vector<Heir> all;
    for (Shape* text : found) {
        const bool losesFill = former.fill() && !text->fill();
        const bool sharesCards = !words.isEmpty() && (withCards || losesFill);
        const QString item = sharesCards ? KBeautifyShapeUnit(text).parentFullUnitId() : QString();
        for (Shape* shape : candidates)
            if (const QString now = wordsOf(*shape); shape != text && !item.isEmpty() &&
                                                     (now.isEmpty() || isCounter(now)) &&
                                                     KBeautifyShapeUnit(shape).parentFullUnitId() == item)
                all.push_back({shape});
        all.push_back({text, paragraphWith(words, *text)});
    }
    return all;
}

void CarriedEffects::restore()
{
    if (!m_former || m_former->isFree())
        return;
    Timeline now = m_slide.timeline();
    Timeline before = m_former->timeline();
    restore(before.mainSequence(), now.mainSequence(), true);
    for (int number = 0; number < before.interactiveSequenceCount(); ++number) {
        const AnimationSequence sequence = before.sequenceAt(number);
        Shape* trigger = sequence.triggerShape();
        if (!trigger)
            continue;
        if (const Shape* own = m_slide.shapes().findById(m_ids.value(trigger->id()))) {
            restore(sequence, now.sequenceOf(*own), true);
            continue;
        }
        // Without a shape to click on, a click anywhere has to do.
        const std::vector<Heir> heirs = heirsOf(*trigger, wordsOf(*trigger));
        restore(sequence, heirs.empty() ? now.mainSequence() : now.sequenceOf(*heirs.back().shape), false);
    }
}

// Those that are left keep their order, and the others come back between them. A sequence that isn't kept has gone with
// the shape that started it.
void CarriedEffects::restore(const AnimationSequence& former, AnimationSequence sequence, bool isKept)
{
    for (const AnimationEffect* effect : isKept ? std::vector<AnimationEffect*>() : former.effects())
        if (const Shape* target = effect->target())
            if (const Shape* own = m_slide.shapes().findById(m_ids.value(target->id())))
                removeLast(m_slide.timeline().mainSequence(), *effect, *own);
    std::set<std::tuple<int, int, int>> given; // several paragraphs may stand in one text now
    int position = isKept ? 0 : sequence.count();
    bool waitsForClick = false;
    FittedColors colors(m_slide);
    for (const AnimationEffect* effect : former.effects()) {
        Shape* target = effect->target();
        if (!target)
            continue;
        Shape* own = m_slide.shapes().findById(m_ids.value(target->id()));
        if (own && isKept) {
            ++position;
            waitsForClick = false;
            continue;
        }
        waitsForClick |= effect->triggerType() == Trigger::OnClick;
        const bool comesOrGoes =
            effect->effectClass() == EffectClass::Entrance || effect->effectClass() == EffectClass::Exit;
        const bool withCards = comesOrGoes || target->drawing().isGroup(); // else they have effects of their own
        bool isFirst = true;
        const std::vector<Heir> heirs =
            own ? std::vector<Heir>{{own, effect->paragraph()}} : heirsOf(*target, movedWords(*effect), withCards);
        for (const auto& [now, paragraph] : heirs) {
            const std::tuple key(now->id(), paragraph, int(effect->effectClass()));
            if (!own && comesOrGoes && given.contains(key))
                continue;
            given.insert(key);
            const Trigger trigger = !isFirst        ? Trigger::WithPrevious
                                    : waitsForClick ? Trigger::OnClick
                                                    : effect->triggerType();
            if (AnimationEffect* copy = sequence.copyEffect(*effect, *now, trigger, position, paragraph)) {
                ++position;
                if (!own)
                    colors.add(*copy, *target);
            }
            if (const QString id = target->tags().value(TagKey::slideAnimationId); !id.isEmpty())
                now->tags().add(TagKey::slideAnimationId, id); // pages ask which animation the shapes have
            isFirst = waitsForClick = false;
        }
    }
    colors.fit();
}
