/*
 * Reads from a slide's tags which diagram it was made for and asks the add-in's operations which
 * one its text would make. Both answers have a form for missing data: an empty key, or a request
 * with an empty type and a count of "0".
 */
#include "zenpando/document/slides/slide_diagrams.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/slide.h"

#include <QRegularExpression>

namespace BEAUTIFYDOCUMENT
{

QString slideDiagramUnitKey(_Slide* slide, const QString& templateCategory)
{
    if (!slide)
        return {};
    static const QRegularExpression number(QStringLiteral("\\d+"));
    // Takes the first run of digits from the id. With category "c", id "s20" and group code "l1-1"
    // the key is "c*20*l1-1*l*1".
    const QString templateIndex = number.match(slide->tags().value(TagKey::slideId)).captured();
    const QString groupCode = slide->tags().value(TagKey::diagramGroupCode);
    if (templateIndex.isEmpty() || groupCode.isEmpty())
        return {};
    // Group codes begin with the letter of their diagram.
    return QStringList{templateCategory, templateIndex, groupCode, groupCode.left(1), QStringLiteral("1")}.join(
        QLatin1Char('*'));
}

void fillDiagramRequestInfo(Shape* shape, QVariantMap* request)
{
    if (!shape || !request)
        return;
    // Stays empty without a slide or operations, yet both entries are still written below.
    QVariantMap info;
    _Slide* slide = querySlideInterface(shape);
    if (IBeautifyOperations* operations = beautifyOperations(); slide && operations)
        operations->getTextSlideDiagramType(*slide, info);
    request->insert(QStringLiteral("unitType"), info.value(QStringLiteral("diagramType")).toString());
    request->insert(QStringLiteral("dgmItemCnt"), QString::number(info.value(QStringLiteral("diagramCnt")).toInt()));
}

} // namespace BEAUTIFYDOCUMENT
