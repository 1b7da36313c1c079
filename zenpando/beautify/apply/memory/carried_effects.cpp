/*
 * Gives the animation effects of shapes that were replaced on a slide to the shapes that now have
 * their words, their picture or their place in a design. The constructor pairs the shapes of the
 * slide and its former state by position, so it has to run before the slide is changed, and
 * restore() afterwards. That goes through the main sequence, then through those started by a click
 * on a shape. Heirs are found by words in heirsOf, or under OtherItems by place in sameAs.
 */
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
#include "zenpando/document/slides/colours/copied_effects.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <QRegularExpression>

#include <algorithm>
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
    // "Q3: plan" becomes " Q3 plan ", in which " plan " is found but " lan " isn't.
    static const QRegularExpression gaps("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
    text = text.replace(gaps, QStringLiteral(" ")).trimmed();
    return text.isEmpty() ? text : ' ' + text + ' ';
}

// A design's examples are none.
QString wordsOf(Shape& shape)
{
    QString all;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&shape}), Collect::Leaves)) {
        const QString text = leaf->hasText() ? wordsIn(leaf->textBody()->text()) : QString();
        if (isCounter(text) || !KBeautifyShapeUnit(&leaf->api()).isPresetTextUnchanged())
            all += text;
    }
    // " Plan " and " Cost " join with two blanks between them; the second pass leaves one, so that
    // words can be compared across leaves.
    return wordsIn(all);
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
    // The loop goes on after a hit because filled has to count all paragraphs. With a single
    // filled one the result is -1, which movedWords reads as the whole shape.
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

bool isPartOfItem(Shape& shape)
{
    return !parentPath(KBeautifyShapeUnit(&shape).unitType()).isEmpty();
}

// A picture is matched only by one with the same atom, whatever its name. For the rest type and
// name must agree, and where both are parts of items, their place among the items too.
bool isSameObject(Shape& one, Shape& other)
{
    if (!one.picture().isNull() || !other.picture().isNull())
        return !one.picture().isNull() && !other.picture().isNull() && one.picture().atom() == other.picture().atom();
    return one.type() == other.type() && one.name() == other.name() &&
           (!isPartOfItem(one) || !isPartOfItem(other) || isSamePart(one, other));
}

} // namespace

// Without a former slide, one that has effects is duplicated as the record to copy from. If it has
// none, m_former stays null and restore() returns at once.
CarriedEffects::CarriedEffects(_Slide& slide, _Slide* former, Change change)
    : m_slide(slide)
    , m_former(former)
    , m_isCopy(!former && (slide.timeline().mainSequenceCount() > 0 || slide.timeline().interactiveSequenceCount() > 0))
    , m_change(change)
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
    // Only the constructor's own duplicate is removed; a former slide that was handed in stays.
    if (m_isCopy && m_former && !m_former->isFree())
        m_former->remove();
}

// Members of groups have effects, too.
void CarriedEffects::note(const ShapeRange& former, const ShapeRange& own)
{
    // Shapes are paired by number, the third with the third, up to the shorter count; ids and
    // names aren't compared. Members are noted only where both sides are groups.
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
    // An equal text or number ends the search and drops what was gathered before it. Otherwise
    // each new text that holds the words or is held by them is kept: " Plan Cost " goes to both "
    // Plan " and " Cost ". Counters are left out of this, as " 2 " may occur in many texts.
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
        // If a filled shape's words now stand in a text without fill, the wordless shapes and
        // counters of its item share the effect even when withCards is false.
        const bool losesFill = former.fill() && !text->fill();
        const bool sharesCards = !words.isEmpty() && (withCards || losesFill);
        const QString item = sharesCards ? KBeautifyShapeUnit(text).parentFullUnitId() : QString();
        for (Shape* shape : candidates)
            if (const QString now = wordsOf(*shape); shape != text && !item.isEmpty() &&
                                                     (now.isEmpty() || isCounter(now)) &&
                                                     KBeautifyShapeUnit(shape).parentFullUnitId() == item)
                all.push_back({shape});
        // The text goes behind its cards: restore() gives the trigger to the first heir and takes
        // the last one, a text, as the shape to click on.
        all.push_back({text, paragraphWith(words, *text)});
    }
    return all;
}

// Parts of the same design are known by their place in it, whatever words have joined them.
void CarriedEffects::findSameParts()
{
    // For the index "7_2_1" the place is "2_1" and the item is 2. The first part is ignored, so it
    // may differ between the slides. "7_2" has too few parts and gives item 0.
    const auto placeOf = [](Shape& part) {
        const KBeautifyShapeUnit unit(&part);
        return std::tuple(unit.unitType(), unit.unitSubType(), unit.unitIndex().section(QLatin1Char('_'), 1));
    };
    const auto itemOf = [](Shape& part) { // 0 beside the items
        const QString index = KBeautifyShapeUnit(&part).unitIndex();
        return index.count(QLatin1Char('_')) > 1 ? index.section(QLatin1Char('_'), 1, 1).toInt() : 0;
    };
    const QList<int> own = m_ids.values();
    const QSet<int> present(own.begin(), own.end());
    std::vector<Shape*> added;
    for (drawing::AbstractShape* leaf : collectSlideShapes(m_slide.shapes(), Collect::Leaves)) {
        if (present.contains(leaf->id()))
            continue;
        added.push_back(&leaf->api());
        if (const int item = itemOf(leaf->api()); item > 0)
            m_items[item].push_back(&leaf->api());
    }
    for (drawing::AbstractShape* leaf : collectSlideShapes(m_former->shapes(), Collect::Leaves)) {
        if (m_slide.shapes().findById(m_ids.value(leaf->id())))
            continue;
        m_formerItems = std::max(m_formerItems, itemOf(leaf->api()));
        const auto same = std::ranges::find(added, placeOf(leaf->api()), [&](Shape* part) { return placeOf(*part); });
        if (same != added.end()) {
            m_sameParts.insert(leaf->id(), *same);
            // Each new part is given away once, so a second former part with the same place has to
            // find another.
            added.erase(same);
        }
    }
}

Shape* CarriedEffects::sameAs(Shape& former) const
{
    // m_sameParts is keyed by leaves, so a group has to be put together from its own: those still
    // there by id, the rest by place. Null if none is found.
    if (!former.drawing().isGroup())
        return m_sameParts.value(former.id());
    ItemShapes parts;
    for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&former}), Collect::Leaves)) {
        Shape* own = m_slide.shapes().findById(m_ids.value(leaf->id()));
        if (Shape* part = own ? own : m_sameParts.value(leaf->id()))
            parts.push_back(part);
    }
    return parts.empty() ? nullptr : groupOf(parts);
}

void CarriedEffects::restore()
{
    if (!m_former || m_former->isFree())
        return;
    // Has to come before the sequences, since sameAs() reads what it finds.
    if (m_change == OtherItems)
        findSameParts();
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
        if (m_change == OtherItems) {
            if (const Shape* same = sameAs(*trigger))
                restore(sequence, now.sequenceOf(*same), false);
            continue; // else it was about an item that has gone
        }
        // Without a shape to click on, a click anywhere has to do.
        const std::vector<Heir> heirs = heirsOf(*trigger, wordsOf(*trigger));
        restore(sequence, heirs.empty() ? now.mainSequence() : now.sequenceOf(*heirs.back().shape), false);
    }
    std::vector<ItemShapes> items;
    for (const auto& [number, parts] : m_items)
        items.push_back(parts);
    // With 3 items before and 5 now the count is 3, and with 5 before and 3 now it is 3 as well.
    // Under other changes m_items is empty and the count 0.
    animateNewItems(m_slide, items, std::min(items.size(), size_t(m_formerItems)));
}

// Those that are left keep their order, and the others come back between them. A sequence that isn't kept has gone with
// the shape that started it.
void CarriedEffects::restore(const AnimationSequence& former, AnimationSequence sequence, bool isKept)
{
    // Effects on surviving shapes are copied below too when the sequence isn't kept; if they
    // stayed in the main sequence as well, they would play twice.
    for (const AnimationEffect* effect : isKept ? std::vector<AnimationEffect*>() : former.effects())
        if (const Shape* target = effect->target())
            if (const Shape* own = m_slide.shapes().findById(m_ids.value(target->id())))
                removeLast(m_slide.timeline().mainSequence(), *effect, *own);
    std::set<std::tuple<int, int, int>> given; // several paragraphs may stand in one text now
    // The number of effects in front of the next copy. If B's shape has gone from a kept sequence
    // A, B, C, then A makes it 1, the copy of B goes in there and makes it 2, and C makes it 3.
    // Otherwise copies go to the end, counted after the removals above, which can shorten the same
    // sequence.
    int position = isKept ? 0 : sequence.count();
    bool waitsForClick = false;
    CopiedEffects colors(m_slide);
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
        // A click stays owed until an heir takes it. If an effect on click finds no heir, the next
        // one to be copied gets the click, or it would run along with what came before. A
        // surviving effect has its own trigger and ends the debt.
        waitsForClick |= effect->triggerType() == Trigger::OnClick;
        const bool comesOrGoes =
            effect->effectClass() == EffectClass::Entrance || effect->effectClass() == EffectClass::Exit;
        const bool withCards = comesOrGoes || target->drawing().isGroup(); // else they have effects of their own
        bool isFirst = true;
        // Under OtherItems words aren't asked: if a shape has gone and nothing has its place, its
        // effect is dropped.
        Shape* same = own || m_change != OtherItems ? own : sameAs(*target);
        std::vector<Heir> heirs;
        if (same)
            heirs = {{same, effect->paragraph()}};
        else if (m_change != OtherItems)
            heirs = heirsOf(*target, movedWords(*effect), withCards);
        for (const auto& [now, paragraph] : heirs) {
            const std::tuple key(now->id(), paragraph, int(effect->effectClass()));
            // Two former paragraphs in one text would make it come in twice; effects of other
            // classes may repeat. Skipping leaves isFirst and waitsForClick untouched, so the
            // click passes to the next heir.
            if (!own && comesOrGoes && given.contains(key))
                continue;
            given.insert(key);
            // One click brings card, number and text together: the first heir gets the click, the
            // others run with it.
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
