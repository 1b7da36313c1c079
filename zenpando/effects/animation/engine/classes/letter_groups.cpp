// Classes 22 and 24: titles with echoes of themselves.
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/units/kbeautifyunitbase.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/engine/classes/class_builders.h"
#include "zenpando/effects/animation/engine/sequence_classes.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QMap>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The template's shapes by their roles: a text for each kind of title, and the decorations that stand beside it.
struct Roles {
    // The first shape with a letter keeps the place, as later ones with the same letter aren't
    // inserted.
    QMap<QString, Shape*> texts;                 // by letter
    // All of an item's decorations, in the order in which the template's shapes are listed.
    QMap<QString, std::vector<Shape*>> echoes; // by the number of the item
};

Roles readRoles(_Slide* templateSlide)
{
    Roles roles;
    for (Shape* shape : selectAllSlideShapes(templateSlide)) {
        const KBeautifyShapeUnit unit(shape);
        const QString letter = unit.unitTypeLetter();
        if (letter == QLatin1String("i"))
            roles.echoes[unit.parentIndex()].push_back(shape);
        else if (!letter.isEmpty() && !roles.texts.contains(letter))
            roles.texts.insert(letter, shape);
    }
    // Decorations without an item's number gathered under the empty key. They have to go, as a
    // text whose own parentIndex is empty would otherwise find them and be given echoes that
    // aren't its own.
    roles.echoes.remove({});
    return roles;
}

// The order counts: the family tags are cleared before the decoration's are copied over them, an
// id that came with the copy is removed after it, and the subtype is written last so that the copy
// can't replace it.
HRESULT takeTags(Shape& echo, Shape& decoration)
{
    KBeautifyShapeUnit unit(&echo);
    HRESULT code = unit.clearTags(TagsToClear::Family);
    if (succeeded(code))
        code = unit.copyTagsFrom(&decoration, false);
    if (succeeded(code))
        code = unit.removeTag(TagKey::decorateShapeId);
    return failed(code) ? code : unit.setTag(TagKey::unitSubType, QStringLiteral("f"));
}

// A copy of the text, right behind it, which does what the template's decoration does.
Shape* addEcho(_Slide* slide, _Slide* templateSlide, Shape& text, Shape& decoration, bool takesTextColour)
{
    Shape* echo = text.duplicate();
    if (!echo)
        return nullptr;
    HRESULT code = echo->setName(decoration.name());
    if (succeeded(code) && takesTextColour)
        code = echo->textFrame().textRange().font().setColor(decoration.textFrame().textRange().font().color());
    // The echo takes the text's position and the text moves one up. With the text at 5, the first
    // echo gets 5 and the text 6; the second gets 6 and the text 7. Later echoes thus lie nearer
    // to the text than earlier ones.
    if (succeeded(code))
        code = echo->setZOrderPosition(text.zOrderPosition());
    if (succeeded(code))
        code = takeTags(*echo, decoration);
    // A decoration without effects is no failure: its echo is kept and linked like the others.
    if (succeeded(code) && !listShapeEffects(templateSlide, &decoration.drawing()).empty())
        code = copyShapeEffects(templateSlide, slide, &decoration.drawing(), &echo->drawing(), true);
    return succeeded(code) ? echo : nullptr;
}

// Links the echoes in one call, after all of them are made. Without decorations there is nothing
// to link, which counts as success.
HRESULT cloneDecorationsForShape(_Slide* slide, _Slide* templateSlide, drawing::AbstractShape* shape,
                                 const std::vector<Shape*>& decorations, bool takesTextColour)
{
    DrawingShapes echoes;
    for (Shape* decoration : decorations) {
        Shape* echo = addEcho(slide, templateSlide, shape->api(), *decoration, takesTextColour);
        if (!echo)
            return E_FAIL;
        echoes.push_back(&echo->drawing());
    }
    return echoes.empty() ? S_OK : linkDecorations(shape, echoes);
}

} // namespace

HRESULT animateLetterGroups(_Slide* slide, _Slide* templateSlide, const DrawingShapes& shapes, bool takesTextColour)
{
    if (!slide || !templateSlide)
        return E_FAIL;
    const Roles roles = readRoles(templateSlide);
    // All shapes with "a" get their effects before the first with "b". Shapes with other letters
    // stay as they are.
    for (const QString& letter : {QStringLiteral("a"), QStringLiteral("b")}) {
        Shape* model = roles.texts.value(letter);
        for (drawing::AbstractShape* shape : shapes) {
            // A shape that can't take the model's effects is passed over and gets no echoes, while
            // a failure among the echoes further down ends the whole run.
            if (!model || KBeautifyShapeUnit(&shape->api()).unitTypeLetter() != letter ||
                failed(copyShapeEffects(templateSlide, slide, &model->drawing(), shape, true)))
                continue;
            // Looked up by the model's item, not by the user's: two shapes with "a" and a model
            // with two decorations make four echoes.
            const std::vector<Shape*> decorations = roles.echoes.value(KBeautifyShapeUnit(model).parentIndex());
            const HRESULT code = cloneDecorationsForShape(slide, templateSlide, shape, decorations, takesTextColour);
            if (failed(code))
                return code;
        }
    }
    return S_OK;
}
