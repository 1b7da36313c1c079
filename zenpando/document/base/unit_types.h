// The texts by which tags say what a shape is: unit types, unit indexes and template categories. Pure text functions.
#pragma once

#include <QString>

namespace BEAUTIFYDOCUMENT
{

// The short name that requests use for a type of one letter; empty for all else.
QString unitTypeShortName(const QString& letter);

// Each compares the whole text.
bool isTitleUnitType(const QString& type);
bool isSubTitleUnitType(const QString& type);
bool isTitleOrSubTitleUnitType(const QString& type);
bool isTextUnitType(const QString& type);
bool isTextBearingUnitType(const QString& type);
bool isTableUnitType(const QString& type);
bool isChartUnitType(const QString& type);
bool isUnitTypeEta(const QString& type); // smart art
bool isVideoUnitType(const QString& type);
bool isUnitTypeHA(const QString& type); // title, subtitle and text of a coupled pair
bool isUnitTypeHB(const QString& type);
bool isUnitTypeHF(const QString& type);

// Letters of containers: units that stand for a group of others.
bool isUnitTypeH(const QString& letter); // a coupled pair
bool isUnitTypeL(const QString& letter); // a sequence
bool isUnitTypeR(const QString& letter);
bool isUnitTypeEpsilon(const QString& letter);
bool isUnitTypeZeta(const QString& letter);
bool isDecorationUnitType(const QString& letter);
bool isGraphicUnitType(const QString& letter); // all containers but the pair
bool isUnitTypeHOrGraphic(const QString& letter);

bool isUnitTypeDOrJ(const QString& letter); // pictures
bool isFlashPictureModel(const QString& modelType);

// The letter's place in the numbering of diagram models; -1 for letters that have none.
int unitTypeLetterIndex(const QString& letter);

bool isCreativeCropKind(const QString& category);
bool isCustomOrBaseTag(const QString& category);
bool isValidTemplateCategory(const QString& category);

// Types and indexes are paths, joined by '_'. The parent of a path of one part is empty.
QString firstPathPart(const QString& path);
QString lastPathPart(const QString& path);
QString parentPath(const QString& path);
// The letter of the nearest diagram that holds a unit of this type; empty without one.
QString graphicTypeAbove(const QString& unitType);

enum UnitIndexPart : int { FirstPart = 1, SecondToLastPart = 2, LastPart = 3 };
// The index with one of its numbers shifted; unchanged when it has no such part.
QString shiftUnitIndex(const QString& index, int part, int delta);

} // namespace BEAUTIFYDOCUMENT
