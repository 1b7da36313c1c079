/*
 * Tells what a shape is from the texts in its tag, by comparing and cutting them; the only thing
 * it keeps is a constant table of names. The tests for one letter look at the size as well, so a
 * path such as "h_a" doesn't pass as its letter "h". Whoever holds a path cuts a part out of it
 * before asking about a letter, the way graphicTypeAbove does on its way upwards.
 */
#include "zenpando/document/base/unit_types.h"

#include <QHash>
#include <QStringList>

#include <algorithm>
#include <initializer_list>

namespace BEAUTIFYDOCUMENT
{

namespace
{

bool isOneOf(const QString& text, std::initializer_list<const char*> texts)
{
    return std::any_of(texts.begin(), texts.end(), [&](const char* one) { return text == QLatin1String(one); });
}

bool isLetter(const QString& type, char16_t letter)
{
    return type.size() == 1 && type.front() == QChar(letter);
}

} // namespace

QString unitTypeShortName(const QString& letter)
{
    // The keys are UTF-16 units because the Greek letters don't fit into a plain char. A letter
    // without an entry, such as "i", gets an empty name.
    static const QHash<char16_t, QLatin1String> names = {
        {u'a', QLatin1String("tit")},  {u'b', QLatin1String("suT")},  {u'c', QLatin1String("tH")},
        {u'd', QLatin1String("pic")},  {u'e', QLatin1String("scN")},  {u'f', QLatin1String("txt")},
        {u'g', QLatin1String("bNt")},  {u'h', QLatin1String("cpl")},  {u'j', QLatin1String("pLg")},
        {u'k', QLatin1String("tLg")},  {u'l', QLatin1String("seq")},  {u'm', QLatin1String("stp")},
        {u'n', QLatin1String("dis")},  {u'o', QLatin1String("pyr")},  {u'p', QLatin1String("tr")},
        {u'q', QLatin1String("cir")},  {u'r', QLatin1String("cst")},  {u's', QLatin1String("tbH")},
        {u't', QLatin1String("iTit")}, {u'u', QLatin1String("dTit")}, {u'v', QLatin1String("cstT")},
        {u'w', QLatin1String("dNt")},  {u'x', QLatin1String("icon")}, {u'α', QLatin1String("cht")},
        {u'β', QLatin1String("tbl")},  {u'δ', QLatin1String("rtr")},  {u'ε', QLatin1String("num")},
        {u'ζ', QLatin1String("com")},  {u'η', QLatin1String("smt")},  {u'θ', QLatin1String("vid")},
    };
    return letter.size() == 1 ? QString(names.value(letter.front().unicode())) : QString();
}

bool isTitleUnitType(const QString& type)
{
    return isLetter(type, u'a');
}

bool isSubTitleUnitType(const QString& type)
{
    return isLetter(type, u'b');
}

bool isTitleOrSubTitleUnitType(const QString& type)
{
    return isTitleUnitType(type) || isSubTitleUnitType(type);
}

bool isTextUnitType(const QString& type)
{
    return isLetter(type, u'f');
}

bool isTextBearingUnitType(const QString& type)
{
    return isOneOf(type, {"t", "u", "v", "w", "a", "b", "c", "e", "f", "g"});
}

bool isTableUnitType(const QString& type)
{
    return isLetter(type, u'β');
}

bool isChartUnitType(const QString& type)
{
    return isLetter(type, u'α');
}

bool isUnitTypeEta(const QString& type)
{
    return isLetter(type, u'η');
}

bool isVideoUnitType(const QString& type)
{
    return isLetter(type, u'θ');
}

bool isUnitTypeHA(const QString& type)
{
    return type == QLatin1String("h_a");
}

bool isUnitTypeHB(const QString& type)
{
    return type == QLatin1String("h_b");
}

bool isUnitTypeHF(const QString& type)
{
    return type == QLatin1String("h_f");
}

bool isUnitTypeH(const QString& letter)
{
    return isLetter(letter, u'h');
}

bool isUnitTypeL(const QString& letter)
{
    return isLetter(letter, u'l');
}

bool isUnitTypeR(const QString& letter)
{
    return isLetter(letter, u'r');
}

bool isUnitTypeEpsilon(const QString& letter)
{
    return isLetter(letter, u'ε');
}

bool isUnitTypeZeta(const QString& letter)
{
    return isLetter(letter, u'ζ');
}

bool isDecorationUnitType(const QString& letter)
{
    // contains() alone would also accept an empty text or neighbouring letters such as "mn", so
    // the size is checked first.
    return letter.size() == 1 && QStringLiteral("mnopqδ").contains(letter);
}

bool isGraphicUnitType(const QString& letter)
{
    return letter.size() == 1 && QStringLiteral("lrmnopqδεζ").contains(letter);
}

bool isUnitTypeHOrGraphic(const QString& letter)
{
    return isUnitTypeH(letter) || isGraphicUnitType(letter);
}

bool isUnitTypeDOrJ(const QString& letter)
{
    return isLetter(letter, u'd') || isLetter(letter, u'j');
}

bool isFlashPictureModel(const QString& modelType)
{
    return modelType == QLatin1String("flashPicture");
}

int unitTypeLetterIndex(const QString& letter)
{
    // The place follows this list and not the alphabet: δ and ε stand between q and r, so q is 16,
    // δ 17 and r 19. Without the size check an empty text would be found at 0.
    return letter.size() == 1 ? QStringLiteral("abcdefghijklmnopqδεrstuvw").indexOf(letter) : -1;
}

QString firstPathPart(const QString& path)
{
    // Without a '_' indexOf gives -1, and left(-1) returns the whole text.
    return path.left(path.indexOf(QLatin1Char('_')));
}

QString lastPathPart(const QString& path)
{
    return path.mid(path.lastIndexOf(QLatin1Char('_')) + 1);
}

QString parentPath(const QString& path)
{
    const int end = path.lastIndexOf(QLatin1Char('_'));
    return end < 0 ? QString() : path.left(end);
}

bool isCreativeCropKind(const QString& category)
{
    return category == QLatin1String("creativeCrop");
}

bool isCustomOrBaseTag(const QString& category)
{
    return isOneOf(category, {"custom", "basetag", "background"});
}

bool isValidTemplateCategory(const QString& category)
{
    return isOneOf(category, {"preset", "diagram", "custom", "quarxdiag", "background", "crop", "mixed"});
}

QString graphicTypeAbove(const QString& unitType)
{
    // The search starts at the parent, so the unit's own letter doesn't count. "l_h_a" becomes
    // "l_h", whose h is no graphic type, then "l", which is the answer; "h_a" runs out of parts
    // and gives an empty text.
    QString above = parentPath(unitType);
    while (!above.isEmpty() && !isGraphicUnitType(lastPathPart(above)))
        above = parentPath(above);
    return lastPathPart(above);
}

QString shiftUnitIndex(const QString& index, int part, int delta)
{
    QStringList numbers = index.split(QLatin1Char('_'));
    // Any value but the two others means the first part. For an index of one part,
    // SecondToLastPart gives -1 and the index goes back as it is.
    const int at = part == SecondToLastPart ? numbers.size() - 2 : part == LastPart ? numbers.size() - 1 : 0;
    if (at < 0)
        return index;
    // The sum is made in 64 bits, so a shift at the end of the int range can't overflow. With
    // SecondToLastPart and 1, "4_2_7" becomes "4_3_7"; text that is no number counts as 0.
    numbers[at] = QString::number(qint64(numbers[at].toInt()) + delta);
    return numbers.join(QLatin1Char('_'));
}

} // namespace BEAUTIFYDOCUMENT
