#include "service/composing/workpiece/workpiece.h"

#include "service/composing/creativecrop.h"
#include "service/composing/setting/objects.h"
#include "service/matching/choice.h"
#include "service/matching/windows.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/sight.h"

#include <QCryptographicHash>

namespace
{

using Kind = SlideShape::Kind;

} // namespace

Subject Workpiece::subjectOf(const SlideShape& shape)
{
    const pugi::xml_node blip = pictureFill(shape.node).child("a:blip");
    const QByteArray bytes = m_file->bytes(m_file->targetOf(m_file->slide(), blip.attribute("r:embed").value()));
    const QRectF shown = shownPartOf(shape.node);
    QByteArray key = QCryptographicHash::hash(bytes, QCryptographicHash::Md5);
    for (const double side : {shown.left(), shown.top(), shown.right(), shown.bottom()})
        key += QByteArray::number(side, 'f', 4) + ' ';
    if (const Subject* known = m_findings.subjects[key])
        return *known;
    const Subject subject = lookAtPicture(bytes, shown);
    m_findings.subjects.insert(key, new Subject(subject));
    return subject;
}

// Words may lie on the empty edges of pictures.
SlideContent Workpiece::withDrawnParts(SlideContent content)
{
    for (SlideShape& shape : content.shapes)
        if (shape.kind == Kind::Picture && is(shape.node, "p:pic") && shape.rotation == 0)
            shape.box = transformBetween({0, 0, 1, 1}, shape.box).mapRect(subjectOf(shape).edges.drawn);
    return content;
}

bool Workpiece::mayCrop(const SlideShape& picture) const
{
    const auto told = m_order.pictureKinds.find(picture.id);
    return !m_order.denyCrop && (told == m_order.pictureKinds.end() || mayBeCropped(*told) || showsPeople(*told));
}

// The client must not put the former picture back.
bool Workpiece::takeCutouts()
{
    bool hasOne = false;
    for (SlideObject& object : m_reading.objects) {
        SlideShape& shape = m_content.shapes[object.shapes.first()];
        const QByteArray png = m_order.cutouts.value(shape.id);
        const QImage picture = QImage::fromData(png, "PNG");
        if (kindOf(m_content, object) != Kind::Picture || picture.isNull())
            continue;
        pugi::xml_node fill = ownPictureFill(shape.node);
        fill.remove_children();
        set(appendMarkup(fill, "<a:blip/><a:stretch><a:fillRect/></a:stretch>").previous_sibling(), "r:embed",
            m_file->addPicture(png));
        pugi::xml_node properties = shownForm(shape.node).child("p:spPr");
        properties.remove_children();
        appendMarkup(properties, "<a:prstGeom prst=\"rect\"><a:avLst/></a:prstGeom>");
        QMap<QString, QString> tags = m_file->tags(applicationPart(shape.node));
        tags.remove("REFSHAPE");
        m_file->setTags(applicationPart(shape.node), tags);
        shape.rotation = 0;
        object.box = shape.box =
            centredIn(shape.box, QSizeF(picture.size()).scaled(shape.box.size(), Qt::KeepAspectRatio));
        hasOne = true;
    }
    return hasOne;
}

// False when a picture would be lost on the look's ground.
bool Workpiece::lookAtPictures(const Reading& reading, bool changesBrightness, Stage& stage,
                               QHash<int, QRectF>& subjects)
{
    for (const SlideObject& object : reading.objects) {
        const int position = object.shapes.first();
        if (kindOf(m_content, object) != Kind::Picture || m_design->takes == "cutout")
            continue;
        const Subject subject = subjectOf(m_content.shapes[position]);
        if (subject.isSeeThrough && changesBrightness)
            return false;
        const QString told = m_order.pictureKinds.value(m_content.shapes[position].id, subject.kind);
        const bool isNamed = !object.caption.isEmpty(); // then it is what the slide talks about
        if (!m_order.denyCrop && !isNamed && !subject.isSeeThrough && mayBeCropped(told) && mayBeCropped(subject.kind))
            stage.croppable.insert(position);
        subjects.insert(position, subject.box);
    }
    return true;
}

Outcome Workpiece::cropPhoto()
{
    const SlideShape& picture = m_content.shapes[onlyPicture(m_content, m_reading)];
    const Subject subject = subjectOf(picture);
    const std::optional<SlideFile> design = SlideFile::open(m_designs.contentOf(*m_design));
    if (!design)
        return {Outcome::Failed, "the design can't be read"};
    const QRectF object = transformBetween({0, 0, 1, 1}, wholeBoxOf(picture)).mapRect(subject.box) & picture.box;
    if (m_order.denyCrop || !mayBeCropped(m_order.pictureKinds.value(picture.id, subject.kind)) ||
        shownThrough(*m_design, picture.box, object) < leastShownThrough)
        return {Outcome::Refused, "the picture would lose too much"};
    showThroughWindows(*m_file, picture, *m_design, *design);
    return {Outcome::Done, {}};
}
