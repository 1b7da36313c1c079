#include "zenpando/document/shapes/kept_faces.h"

#include <QRegularExpression>

namespace BEAUTIFYDOCUMENT
{

bool isSymbolFace(const QString& face)
{
    return face == "Symbol" || face == "Webdings" || face.startsWith("Wingdings");
}

bool isFixedWidthFace(const QString& face)
{
    static const QRegularExpression names("mono\\b|courier|consol|menlo|monaco|\\bcode\\b|typewriter|fixedsys",
                                          QRegularExpression::CaseInsensitiveOption);
    return face.contains(names);
}

} // namespace BEAUTIFYDOCUMENT
