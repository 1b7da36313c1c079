/*
 * Sorts objects of other programs by their program name and finds the name to show for them.
 * isUnknownOleObject looks at the shape's type first and only then asks isKnownObjectProgram about
 * the program.
 */
#include "zenpando/document/shapes/embedded_objects.h"

#include "host/document/shape.h"
#include "host/document/shapenode.h"

#include <QStringList>

namespace BEAUTIFYDOCUMENT
{

bool isKnownObjectProgram(const QString& programId)
{
    // Whole names, compared with case: another version number after the last dot makes a program
    // unknown.
    static const QStringList known = {"Paint.Picture",
                                      "Excel.Sheet.8",
                                      "Excel.Chart.8",
                                      "Excel.SheetBinaryMacroEnabled.12",
                                      "Excel.SheetMacroEnabled.12",
                                      "Excel.Sheet.12",
                                      "MSGraph.Chart.8"};
    return known.contains(programId);
}

bool isUnknownOleObject(const Shape* shape)
{
    // Null becomes Unreadable, which is none of the three types below, so programId isn't called
    // on it.
    const ShapeType type = shape ? shape->type() : ShapeType::Unreadable;
    return (type == ShapeType::EmbeddedObject || type == ShapeType::LinkedObject || type == ShapeType::Control) &&
           !isKnownObjectProgram(shape->programId());
}

QString objectClass(const Shape& shape)
{
    const QString name = QString::fromUtf8(shapenode::embeddedObject(shape.node()).attribute("name").value());
    return name.isEmpty() ? shape.programId() : name;
}

} // namespace BEAUTIFYDOCUMENT
