/*
 * Carries the animation of a text or shape over to other text, marks or shapes, by copying effect
 * nodes within a slide's timing. Renewal does it for a text that has just been rewritten: run
 * looks at the effects already there and hands them to joinWhole, follow or spread, which insert
 * through add. Picking up copies a shape's effects into a store kept for the whole process, and
 * applying reads that store, so it fails until something has been picked up. Changes to a slide
 * run inside a transaction of its presentation, while picking up changes no slide.
 */
#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string_view>

using namespace animation;

namespace
{

struct PickedUp {
    // A document of its own, so the copies live on when the slide they came from is changed or
    // closed.
    pugi::xml_document effects;
    bool byParagraphs = false; // then they are those of the first one
};

PickedUp& pickedUp()
{
    static PickedUp picked;
    return picked;
}

// Sounds stay with the presentation that they came from.
void dropSounds(pugi::xml_node effect)
{
    // Climbs from the sound's target to the node that stands directly in a time node list, since
    // the whole behaviour has to go and not just its target. A list left empty goes too, because
    // the file format wants at least one node in it.
    for (pugi::xml_node sound : package::findNamed(effect, "p:sndTgt")) {
        pugi::xml_node node = sound;
        while (node.parent() && std::string_view(node.parent().name()) != "p:subTnLst" &&
               std::string_view(node.parent().name()) != "p:childTnLst")
            node = node.parent();
        pugi::xml_node list = node.parent();
        list.remove_child(node);
        if (!list.first_child())
            list.parent().remove_child(list);
    }
}

// Marks join only these effects: they must show and hide with their point, but need not take part
// when it is merely stressed or moved.
bool comesOrGoes(pugi::xml_node effect)
{
    const EffectClass kind = classOf(effect);
    return kind == EffectClass::Entrance || kind == EffectClass::Exit;
}

int levelOf(const text::TextBody& body, int paragraph)
{
    const text::TextSpan span = body.paragraph(paragraph);
    // ParagraphFormat wants a body it may write to, hence the cast; only the level is read here.
    // Level 1 or less is a main point with a mark, anything above is a detail without one.
    return ParagraphFormat(const_cast<text::TextBody*>(&body), span.start, span.length).level();
}

// A text's animation while it is written anew.
class Renewal
{
public:
    Renewal(Shape& text, const std::vector<Shape*>& marks, const std::vector<int>& formerNumbers)
        : m_text(text)
        , m_marks(marks)
        , m_formerNumbers(formerNumbers)
        , m_tree(text.page())
    {
    }

    // The first effect on the text decides for all of them. If it plays the whole shape, the
    // text's effects stay and only the marks are added; otherwise the paragraphs are renumbered
    // when former numbers are given, or built anew when there are none. S_FALSE means that the
    // text had no effects.
    HRESULT run()
    {
        const std::vector<pugi::xml_node> all = effectsIn(mainSequenceOf(m_text.page()));
        std::vector<int> places;
        for (int i = 0; i < int(all.size()); ++i)
            if (targetShapeOf(all[size_t(i)]) == m_text.id() && !isMediaCall(all[size_t(i)]))
                places.push_back(i);
        if (places.empty())
            return S_FALSE;
        if (paragraphOf(all[size_t(places.front())]) < 0) {
            // The last one first, so that the other places stay true.
            for (auto place = places.rbegin(); place != places.rend(); ++place)
                joinWhole(all[size_t(*place)], *place + 1);
            return S_OK;
        }
        if (!m_formerNumbers.empty()) {
            follow(all, places);
            return S_OK;
        }
        std::vector<pugi::xml_node> former;
        for (int place : places)
            if (paragraphOf(all[size_t(place)]) >= 0)
                former.push_back(all[size_t(place)]);
        spread(former, places.front());
        return S_OK;
    }

private:
    // The copies stand right behind their effect, in the order of the marks: with two marks, the
    // effect at place 5 gets copies at 6 and 7. Each starts with the previous one, so no further
    // click is needed.
    void joinWhole(pugi::xml_node effect, int position)
    {
        for (const Shape* mark : m_marks)
            if (comesOrGoes(effect))
                add(effect, mark->id(), -1, Trigger::WithPrevious, position++);
    }

    // The same points, perhaps with other numbers: each keeps its effects, and its mark joins them.
    void follow(const std::vector<pugi::xml_node>& all, const std::vector<int>& places)
    {
        struct Point {
            int paragraph = 0;
            const Shape* mark = nullptr;
        };
        // Pairs former numbers with the non-blank paragraphs in order, so there must be one number
        // for each point. With former numbers 0 and 2 and a new text without the blank line, 2
        // leads to paragraph 1.
        std::map<int, Point> points; // by the former number
        const text::TextBody& body = *m_text.drawing().textBody();
        auto former = m_formerNumbers.begin();
        auto mark = m_marks.begin();
        for (int paragraph = 0; paragraph < body.paragraphCount() && former != m_formerNumbers.end(); ++paragraph) {
            if (body.isBlank(paragraph))
                continue;
            Point& point = points[*former++];
            point.paragraph = paragraph;
            if (levelOf(body, paragraph) <= 1 && mark != m_marks.end())
                point.mark = *mark++;
        }
        // The last one first, so that the other places stay true.
        for (auto place = places.rbegin(); place != places.rend(); ++place) {
            const pugi::xml_node effect = all[size_t(*place)];
            const int start = paragraphOf(effect);
            if (start < 0)
                continue;
            // Mostly one, but an effect may bring several.
            const auto first = points.lower_bound(start);
            // The range runs from the first point at or after the start to the last at or before
            // the end, so blank lines at its edges drop out. The maximum covers an end that lies
            // before the start.
            const auto next = points.upper_bound(std::max(start, paragraphOf(effect, "end")));
            if (first == next) { // a blank line
                m_tree.remove(effect);
                continue;
            }
            aim(effect, "st", first->second.paragraph);
            aim(effect, "end", std::prev(next)->second.paragraph);
            int position = *place + 1;
            for (auto point = first; point != next; ++point)
                if (point->second.mark && comesOrGoes(effect))
                    add(effect, point->second.mark->id(), -1, Trigger::WithPrevious, position++);
        }
    }

    void aim(pugi::xml_node effect, const char* end, int paragraph)
    {
        // Writes through the journal and only when the number differs, so an unchanged text adds
        // nothing to it.
        for (pugi::xml_node target : targetsIn(effect))
            if (const pugi::xml_node range = target.child("p:txEl").child("p:pRg");
                range && range.attribute(end).as_int() != paragraph)
                m_text.page().journal().setAttribute(range, end, static_cast<long long>(paragraph));
    }

    // The points come as they did: each with a click, if any but the first one waited for it.
    void spread(const std::vector<pugi::xml_node>& former, int position)
    {
        pugi::xml_document effects;
        // The trigger for the first effect of each later point. The first one found counts until a
        // click turns up, which then stays: with previous, on click, after previous gives on
        // click.
        std::optional<Trigger> next;
        for (pugi::xml_node effect : former) {
            if (paragraphOf(effect) == paragraphOf(former.front()))
                effects.append_copy(effect);
            else if (!next || triggerOf(effect) == Trigger::OnClick)
                next = triggerOf(effect);
        }
        // The pattern was copied into its own document above, so the old nodes can go. Nothing
        // before the given position is removed, so it still fits.
        for (pugi::xml_node effect : former)
            m_tree.remove(effect);
        m_tree.ensureMainSequence();

        const text::TextBody& body = *m_text.drawing().textBody();
        auto mark = m_marks.begin();
        bool hasBegun = false;
        for (int paragraph = 0; paragraph < body.paragraphCount(); ++paragraph) {
            if (body.isBlank(paragraph))
                continue;
            const bool isDetail = levelOf(body, paragraph) > 1;
            for (pugi::xml_node effect : effects.children()) {
                // Only the first effect of a later point gets a new trigger; the others keep their
                // timing relative to it. For levels 1, 2, 1 and a click in next, the points start
                // by the old trigger, with the previous one, and on a click.
                const bool goesOn = hasBegun && effect == effects.first_child();
                const Trigger trigger = !goesOn    ? triggerOf(effect)
                                        : isDetail ? Trigger::WithPrevious
                                                   : next.value_or(triggerOf(effect));
                add(effect, m_text.id(), paragraph, trigger, position++);
                if (!isDetail && mark != m_marks.end() && comesOrGoes(effect))
                    add(effect, (*mark)->id(), -1, Trigger::WithPrevious, position++);
            }
            hasBegun = true;
            if (!isDetail && mark != m_marks.end())
                ++mark;
        }
    }

    void add(pugi::xml_node effect, int shape, int paragraph, Trigger trigger, int position)
    {
        // The copy belongs to this local document and dies with it, so its target, paragraph and
        // trigger are set before it is added to the tree.
        pugi::xml_document built;
        const pugi::xml_node copy = built.append_copy(effect);
        TimingTree::setTarget(copy, targetShapeOf(copy), shape);
        if (paragraph >= 0)
            TimingTree::aimAtParagraph(copy, paragraph);
        TimingTree::setTriggerOf(copy, trigger);
        m_tree.enterBuild(copy);
        m_tree.add(mainSequenceOf(m_text.page()), copy, position);
    }

    Shape& m_text;
    const std::vector<Shape*>& m_marks;
    const std::vector<int>& m_formerNumbers;
    TimingTree m_tree;
};

} // namespace

HRESULT renewAnimation(Shape& text, const std::vector<Shape*>& marks, const std::vector<int>& formerNumbers)
{
    if (!AllowAddAnimation(text) || !text.drawing().hasText())
        return E_FAIL;
    return text.page().presentation().transactionTool().change(
        [&] { return Renewal(text, marks, formerNumbers).run(); });
}

// Needed for receiving effects only: picking up asks no more than that the shape isn't free, so a
// shape that can't be animated here may still serve as a source.
bool AllowAddAnimation(const Shape& shape)
{
    return !shape.isFree() && shape.takesTags() && !shape.parentGroup() && shape.page().kind() == PageKind::Slide;
}

HRESULT pickUpAnimation(const Shape& shape)
{
    PickedUp& picked = pickedUp();
    // Emptied before any check, so a failed attempt also forgets what was picked up earlier.
    picked.effects.reset();
    picked.byParagraphs = false;
    if (shape.isFree())
        return E_FAIL;
    int first = -1;
    for (pugi::xml_node effect : effectsIn(mainSequenceOf(shape.page()))) {
        if (targetShapeOf(effect) != shape.id() || isMediaCall(effect))
            continue;
        const int paragraph = paragraphOf(effect);
        if (!picked.effects.first_child()) {
            first = paragraph;
            picked.byParagraphs = paragraph >= 0;
        }
        // One paragraph serves as the pattern for all: effects on paragraphs 0, 0, 1, 1 leave the
        // two of paragraph 0. For a whole shape the value is negative throughout. Sounds are
        // dropped from the copy, so the source keeps its own.
        if (paragraph == first)
            dropSounds(picked.effects.append_copy(effect));
    }
    return picked.effects.first_child() ? S_OK : S_FALSE;
}

HRESULT applyPickedUpAnimation(Shape& shape)
{
    const PickedUp& picked = pickedUp();
    if (!picked.effects.first_child() || !AllowAddAnimation(shape))
        return E_FAIL;
    SlideBase& page = shape.page();
    const text::TextBody* body = shape.drawing().textBody();
    return page.presentation().transactionTool().change([&] {
        TimingTree tree(page);
        const pugi::xml_node sequence = tree.ensureMainSequence();
        const auto add = [&](int paragraph, bool withTheOneAbove) {
            for (pugi::xml_node effect : picked.effects.children()) {
                pugi::xml_document built;
                const pugi::xml_node copy = built.append_copy(effect);
                TimingTree::setTarget(copy, targetShapeOf(copy), shape.id());
                if (paragraph >= 0)
                    TimingTree::aimAtParagraph(copy, paragraph);
                if (withTheOneAbove && effect == picked.effects.first_child())
                    TimingTree::setTriggerOf(copy, Trigger::WithPrevious);
                tree.enterBuild(copy);
                tree.add(sequence, copy);
            }
        };
        // Effects by paragraph need paragraphs to land on; without text they are added once, for
        // the shape as a whole.
        if (!picked.byParagraphs || !body || !body->hasText()) {
            add(-1, false);
            return S_OK;
        }
        bool isFirst = true;
        for (int paragraph = 0; paragraph < body->paragraphCount(); ++paragraph) {
            if (body->isBlank(paragraph))
                continue;
            // A detail comes along with the point above it. The first non-blank paragraph has none
            // above and keeps the trigger that was picked up, whatever its level.
            add(paragraph, levelOf(*body, paragraph) > 1 && !isFirst);
            isFirst = false;
        }
        return S_OK;
    });
}
