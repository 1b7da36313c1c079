// What a style of a text box leaves in the file: tags on the styled box and on the ornaments that belong to it, and on
// the shapes of style files.
#pragma once

#include "host/document/shape.h"
#include "zenpando/document/base/tag_keys.h"

#include <QString>

#include <optional>

namespace StyleTag
{

inline const QString guid = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_GUID"); // one for a box and its ornaments
inline const QString shapeType = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_SHAPETYPE");   // see ShapeRole
inline const QString kind = TagKey::textBoxStyle;                                        // see TextboxKind
inline const QString templateId = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_TEMPLATEID"); // of an icon: the icon's
inline const QString templateType = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_TEMPLATETYPE");

// The colour that the user gave a title, as an element, for when a style with a ground of its own has gone again.
inline const QString titleColor = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_TITLECOLOR");

// The paragraph, from 0, or the point, from 1, that an ornament belongs to. 0 marks the spare one for further points.
inline const QString decorateIndex = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_DECORATEINDEX");

// Where an ornament stands: see PlacementRule.
inline const QString adjustLeft = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_ADJUSTLEFT");
inline const QString adjustTop = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_ADJUSTTOP");
inline const QString adjustWidth = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_ADJUSTWIDTH");
inline const QString adjustHeight = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_ADJUSTHEIGTH"); // as files have it
inline const QString followWidth = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_FOLLOWWIDTH");   // keeps its proportions
inline const QString followHeight = QStringLiteral("OVO_VQ_UNIT_TEXTBOXSTYLE_FOLLOWHEIGHT"); // the same

} // namespace StyleTag

enum class ShapeRole : int { None = -1, Text = 0, Ornament = 1 };

enum class TextboxKind : int {
    None = 0,
    CoverTitle = 1,
    BottomTitle = 2,
    TextTitle = 3,
    OtherTitle = 4,
    SmallTextTitle = 5,
    OtherText = 6,
    MultPara = 8,
    MultOutline = 9
};

enum class TemplateType : int {
    None = -1,
    Normal = 0,
    Decorate = 1,
    FadeOut = 2,
    AddPinyi = 3,
    AddEnglish = 4,
    Icon = 5,
    Emphasize = 6,
    Animation = 7,
    AiIcon = 8,
    NumberIcon = 9,
    AiIcon2 = 10
};

TextboxKind textboxKind(const QString& label); // the name by which services and pages know it
bool isTitle(TextboxKind kind);
QString templateTypeName(TemplateType type); // for reports; empty for others

// A share of the text's width or height, and points on top of it: "50_-10". Other texts are no rule.
struct PlacementRule {
    double percent = 0;
    double offset = 0;

    double of(double length) const { return percent / 100 * length + offset; }
};
std::optional<PlacementRule> placementRule(Shape& shape, const QString& key);

// An absent and an empty tag are the same. Texts that are no numbers count as 0.
int numberTag(Shape& shape, const QString& key, int otherwise = -1);
QString styleGuidOf(Shape& shape);
QString templateIdOf(Shape& shape);
int shapeTypeOf(Shape& shape);
TemplateType templateTypeOf(Shape& shape);

bool hasOwnText(Shape& shape); // not only the example that a template has put there
// A single shape with words of the user's, and no ornament of a style.
bool isTextboxBeautifiable(Shape& shape);
Shape* singleSelectedShape(); // null unless exactly one is selected
QString newGuidString();
