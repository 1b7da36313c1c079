#include "service/store/tailoring.h"

#include "service/package/markup.h"
#include "service/package/slidefile.h"

#include <QRegularExpression>
#include <QStringList>

namespace
{

constexpr int mostObjects = 64;
constexpr double gap = 12; // points

const QString ending = ".pptx";
const QRegularExpression wishes("(_[xsnd]\\d{1,4})+\\.pptx$");

// A lead sentence or a caption takes its room from the shapes that stand there.
void makeRoom(pugi::xml_node tree, const Design& design, const Place& spare)
{
    const Place* object = design.place("object");
    if (const pugi::xml_node shape = object ? findShape(tree, object->shape) : pugi::xml_node();
        shape && spare.role == "caption") {
        QRectF box = boxOf(shape);
        box.setBottom(spare.box.top() - gap / 2);
        setBox(shape, box);
    }
    if (spare.role != "lead" || design.body.isNull())
        return;
    const double top = spare.box.bottom() + gap;
    const double scale = (design.body.bottom() - top) / design.body.height();
    for (const pugi::xml_node shape : shapesIn(tree)) {
        if (idOf(shape) < design.firstOfBody)
            continue;
        const QRectF box = boxOf(shape);
        const bool isRound = qAbs(box.width() - box.height()) < 1;
        QRectF moved(0, 0, box.width() * (isRound ? scale : 1), box.height() * scale);
        moved.moveCenter({box.center().x(), top + (box.center().y() - design.body.top()) * scale});
        setBox(shape, moved);
    }
}

void numberPoints(const pugi::xml_node& shape)
{
    constexpr int emuOfSize = 127 * 8 / 5; // a hundredth of a point; numbers are wider than letters
    for (pugi::xml_node paragraph : shape.child("p:txBody").children("a:p")) {
        pugi::xml_node format = paragraph.child("a:pPr");
        for (const char* bullet : {"a:buNone", "a:buChar", "a:buAutoNum"})
            if (pugi::xml_node former = format.child(bullet)) {
                set(format.insert_child_before("a:buAutoNum", former), "type", "arabicPeriod");
                format.remove_child(former);
                const int room = emuOfSize * paragraph.child("a:r").child("a:rPr").attribute("sz").as_int(1800);
                set(format, "marL", room);
                set(format, "indent", -room);
                break;
            }
    }
}

void divideObjectPlace(SlideFile& file, const Design& design, int count, int& lastId)
{
    Place place = *design.place("object");
    const pugi::xml_node first = findShape(file.shapeTree(), place.shape);
    const QRectF room = boxOf(first);
    const int columns = int(std::ceil(std::sqrt(count)));
    const int rows = (count + columns - 1) / columns;
    const QSizeF cell((room.width() - gap * (columns - 1)) / columns, (room.height() - gap * (rows - 1)) / rows);
    pugi::xml_node shape = first;
    for (int i = 0; i < count; ++i) {
        if (i > 0) {
            shape = file.shapeTree().insert_copy_after(first, shape);
            set(identityOf(shape), "id", ++lastId);
            place.index = QString::number(i + 1);
            file.setTags(applicationPart(shape), design.unitTags(place));
        }
        const QPointF offset(i % columns * (cell.width() + gap), i / columns * (cell.height() + gap));
        setBox(shape, {room.topLeft() + offset, cell});
    }
}

} // namespace

QString Tailoring::fileName(const Design& design) const
{
    QString name = design.file.chopped(ending.size());
    for (const int shape : removed)
        name += "_x" + QString::number(shape);
    for (const int spare : added)
        name += "_s" + QString::number(spare);
    for (const int shape : numbered)
        name += "_n" + QString::number(shape);
    if (objects > 1)
        name += "_d" + QString::number(objects);
    return name + ending;
}

Tailoring Tailoring::ofName(const QString& name)
{
    Tailoring tailoring;
    for (const QString& wish : wishes.match(name).captured().remove(ending).split('_', Qt::SkipEmptyParts)) {
        const int number = wish.mid(1).toInt();
        if (wish[0] == 'x')
            tailoring.removed.insert(number);
        else if (wish[0] == 's')
            tailoring.added.insert(number);
        else if (wish[0] == 'n')
            tailoring.numbered.insert(number);
        else
            tailoring.objects = std::min(number, mostObjects);
    }
    return tailoring;
}

QString Tailoring::plainName(const QString& name)
{
    return QString(name).replace(wishes, ending);
}

QByteArray Tailoring::apply(const Design& design, const QByteArray& bytes) const
{
    std::optional<SlideFile> file = SlideFile::open(bytes);
    if (!file)
        return {};
    pugi::xml_node tree = file->shapeTree();
    int lastId = file->lastShapeId();
    for (const int id : removed)
        tree.remove_child(findShape(tree, id));
    for (const int id : numbered)
        numberPoints(findShape(tree, id));

    QVector<Place> spares;
    for (const int position : added)
        if (position < design.spare.size())
            spares.append(design.spare[position]);
    for (const Place& spare : spares)
        makeRoom(tree, design, spare);
    if (objects > 1 && design.place("object"))
        divideObjectPlace(*file, design, objects, lastId);
    for (const Place& spare : spares) {
        const QString sample = "Add text";
        const pugi::xml_node shape = appendTextBox(
            tree, ++lastId, "Text", spare.box, {spare.size, spare.ink, spare.align, spare.anchor, spare.bold}, sample);
        QMap<QString, QString> tags = design.unitTags(spare);
        tags["OVO_VQ_UNIT_PRESET_TEXT"] = sample;
        file->setTags(applicationPart(shape), tags);
    }
    file->removeUnused();
    return file->save();
}
