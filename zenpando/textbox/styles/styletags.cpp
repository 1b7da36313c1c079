/*
 * Reads the tags that styles leave on shapes and turns them into kinds, roles, numbers and
 * placement rules. Nearly all the readers go through the tags of a shape, and an absent tag ends
 * as an empty text, as -1 or as no rule, not as an error. The remaining functions decide from
 * these tags and from the words whether a shape can take a style.
 */
#include "zenpando/textbox/styles/styletags.h"

#include "host/document/selection.h"
#include "host/document/shaperange.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"

#include <QStringList>
#include <QUuid>

using namespace BEAUTIFYDOCUMENT;

// The match is exact and minds the case: "MultPara" is found, "multpara" gives None. The table is
// built at the first call and kept.
TextboxKind textboxKind(const QString& label)
{
    static const QHash<QString, TextboxKind> kinds{{QStringLiteral("CoverTitle"), TextboxKind::CoverTitle},
                                                   {QStringLiteral("BottomTitle"), TextboxKind::BottomTitle},
                                                   {QStringLiteral("TextTitle"), TextboxKind::TextTitle},
                                                   {QStringLiteral("OtherTitle"), TextboxKind::OtherTitle},
                                                   {QStringLiteral("SmallTextTitle"), TextboxKind::SmallTextTitle},
                                                   {QStringLiteral("OtherText"), TextboxKind::OtherText},
                                                   {QStringLiteral("MultPara"), TextboxKind::MultPara},
                                                   {QStringLiteral("MultOutline"), TextboxKind::MultOutline}};
    return kinds.value(label, TextboxKind::None);
}

bool isTitle(TextboxKind kind)
{
    // Relies on the order of the enum, where the titles fill 1 to 5 without a gap. A new kind of
    // title has to get a number inside this range.
    return kind >= TextboxKind::CoverTitle && kind <= TextboxKind::SmallTextTitle;
}

QString templateTypeName(TemplateType type)
{
    // The position in the list is the number in TemplateType, so both must grow together. None is
    // -1, lies outside the list and gives an empty name.
    static const QStringList names{"Normal",    "Decorate",  "FadeOut", "AddPinyi",   "AddEnglish", "Icon",
                                   "Emphasize", "Animation", "AiIcon",  "NumberIcon", "AiIcon2"};
    return names.value(int(type));
}

std::optional<PlacementRule> placementRule(Shape& shape, const QString& key)
{
    // "50_-10" gives 50 percent and -10 points. An empty tag splits into one part and "1_2_3" into
    // three, so neither is a rule. A part that is no number becomes 0.
    const QStringList parts = shape.tags().value(key).split(QLatin1Char('_'));
    if (parts.size() != 2)
        return std::nullopt;
    return PlacementRule{parts[0].toDouble(), parts[1].toDouble()};
}

int numberTag(Shape& shape, const QString& key, int otherwise)
{
    const QString value = shape.tags().value(key);
    return value.isEmpty() ? otherwise : value.toInt();
}

QString styleGuidOf(Shape& shape)
{
    return shape.tags().value(StyleTag::guid);
}

QString templateIdOf(Shape& shape)
{
    return shape.tags().value(StyleTag::templateId);
}

int shapeTypeOf(Shape& shape)
{
    return numberTag(shape, StyleTag::shapeType);
}

TemplateType templateTypeOf(Shape& shape)
{
    // An absent tag becomes -1, which is None. Other numbers are cast without a check, so a value
    // outside the enum can come out.
    return TemplateType(numberTag(shape, StyleTag::templateType));
}

bool hasOwnText(Shape& shape)
{
    const text::TextBody* body = getShapeTextBody(getDrawingShape(&shape));
    // The length counts the closing paragraph mark, which the comparison below leaves out. A body
    // shorter than 2 therefore has no words.
    if (!body || body->length() < 2)
        return false;
    // Both sides are simplified, so a preset text that differs only in spaces or line breaks still
    // counts as the preset.
    return body->text(0, body->length() - 1).simplified() != shapePresetText(&shape).simplified();
}

bool isTextboxBeautifiable(Shape& shape)
{
    // A shape without the role tag passes, as only the ornament's role is turned away; a box need
    // not have been styled before.
    return shape.type() != ShapeType::Group && hasOwnText(shape) && shapeTypeOf(shape) != int(ShapeRole::Ornament);
}

Shape* singleSelectedShape()
{
    return getFirstSelectedShape();
}

QString newGuidString()
{
    return QUuid::createUuid().toString();
}
