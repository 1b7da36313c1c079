#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/package/nodes.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <string_view>

using namespace animation;

namespace
{

struct PickedUp {
    pugi::xml_document effects;
    bool byParagraphs = false; // then they are those of the first one
};

PickedUp& pickedUp()
{
    static PickedUp picked;
    return picked;
}

int paragraphOf(pugi::xml_node effect)
{
    for (pugi::xml_node target : targetsIn(effect))
        if (const pugi::xml_attribute first = target.child("p:txEl").child("p:pRg").attribute("st"))
            return first.as_int();
    return -1;
}

// Sounds stay with the presentation that they came from.
void dropSounds(pugi::xml_node effect)
{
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

void aimAtParagraph(pugi::xml_node effect, int paragraph)
{
    for (pugi::xml_node target : targetsIn(effect)) {
        if (isStartCondition(target))
            continue;
        target.remove_children();
        pugi::xml_node range = target.append_child("p:txEl").append_child("p:pRg");
        range.append_attribute("st").set_value(paragraph);
        range.append_attribute("end").set_value(paragraph);
    }
}

bool isBlank(const text::TextBody& body, int paragraph)
{
    const text::TextSpan span = body.paragraph(paragraph);
    return body.text(span.start, span.length).trimmed().isEmpty();
}

} // namespace

bool AllowAddAnimation(const Shape& shape)
{
    return !shape.isFree() && shape.takesTags() && !shape.parentGroup() && shape.page().kind() == PageKind::Slide;
}

HRESULT pickUpAnimation(const Shape& shape)
{
    PickedUp& picked = pickedUp();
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
                    aimAtParagraph(copy, paragraph);
                if (withTheOneAbove && effect == picked.effects.first_child())
                    TimingTree::setTriggerOf(copy, Trigger::WithPrevious);
                tree.enterBuild(copy);
                tree.add(sequence, copy);
            }
        };
        if (!picked.byParagraphs || !body || !body->hasText()) {
            add(-1, false);
            return S_OK;
        }
        bool isFirst = true;
        for (int paragraph = 0; paragraph < body->paragraphCount(); ++paragraph) {
            if (isBlank(*body, paragraph))
                continue;
            const text::TextSpan span = body->paragraph(paragraph);
            const int level = ParagraphFormat(const_cast<text::TextBody*>(body), span.start, span.length).level();
            add(paragraph, level > 1 && !isFirst);
            isFirst = false;
        }
        return S_OK;
    });
}
