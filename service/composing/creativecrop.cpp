#include "service/composing/creativecrop.h"

#include "service/matching/windows.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QDateTime>

namespace
{

using Tags = QMap<QString, QString>;

constexpr double whole = 100000; // of shares in the file

const QString groupCode = "OVO_VQ_DIAGRAM_GROUP_CODE";

QString textOf(double number)
{
    return QString::number(number, 'g', 6);
}

void addBox(Tags& tags, const QString& start, const QRectF& box)
{
    tags[start + "_LEFT"] = textOf(box.left());
    tags[start + "_TOP"] = textOf(box.top());
    tags[start + "_WIDTH"] = textOf(box.width());
    tags[start + "_HEIGHT"] = textOf(box.height());
}

// How far the picture lies within each side of the window, in shares of the window; negative where it reaches beyond.
struct Insets {
    double left, top, right, bottom;
};
Insets insetsOf(const QRectF& picture, const QRectF& window)
{
    return {(picture.left() - window.left()) / window.width(), (picture.top() - window.top()) / window.height(),
            (window.right() - picture.right()) / window.width(),
            (window.bottom() - picture.bottom()) / window.height()};
}

void addInsets(Tags& tags, const Insets& insets)
{
    const QPair<const char*, double> sides[] = {
        {"LEFT", insets.left}, {"TOP", insets.top}, {"RIGHT", insets.right}, {"BOTTOM", insets.bottom}};
    for (const auto& [name, share] : sides)
        tags["OVO_VQ_BLIP_RECT_" + QString(name)] = QString::number(std::lround(share * 100));
}

// One for all shapes of this crop, and for no others of the slide.
int freeGroupCode(const SlideFile& slide)
{
    QSet<QString> taken;
    for (const char* kind : {"p:sp", "p:pic"})
        for (const pugi::xml_node shape : descendants(slide.shapeTree(), kind))
            taken.insert(slide.tags(applicationPart(shape)).value(groupCode));
    int code = int(QDateTime::currentMSecsSinceEpoch() >> 10);
    while (taken.contains(QString::number(code)))
        ++code;
    return code;
}

void fillWindow(const pugi::xml_node& window, const pugi::xml_node& blip, const QRectF& picture)
{
    pugi::xml_node fill = window.child("p:spPr").child("a:blipFill");
    fill.insert_copy_before(blip, fill.child("a:blip"));
    fill.remove_child(fill.child("a:blip").next_sibling());
    const pugi::xml_node cut = fill.child("a:srcRect");
    const QRectF box = boxOf(window);
    set(cut, "l", std::lround((box.left() - picture.left()) / picture.width() * whole));
    set(cut, "t", std::lround((box.top() - picture.top()) / picture.height() * whole));
    set(cut, "r", std::lround((picture.right() - box.right()) / picture.width() * whole));
    set(cut, "b", std::lround((picture.bottom() - box.bottom()) / picture.height() * whole));
}

void copyIdentity(const pugi::xml_node& from, pugi::xml_node to)
{
    if (const pugi::xml_attribute text = from.attribute("descr"))
        set(to, "descr", text.value());
    for (const char* link : {"a:hlinkHover", "a:hlinkClick"})
        if (from.child(link))
            to.prepend_copy(from.child(link));
}

} // namespace

QRectF wholeBoxOf(const SlideShape& picture)
{
    const pugi::xml_node cut = pictureFill(picture.node).child("a:srcRect");
    const QSizeF size = wholeSizeOf(picture);
    const QPointF hidden(size.width() * cut.attribute("l").as_double() / whole,
                         size.height() * cut.attribute("t").as_double() / whole);
    return {picture.box.topLeft() - hidden, size};
}

void showThroughWindows(SlideFile& slide, const SlideShape& picture, const Design& design, const SlideFile& designFile)
{
    const pugi::xml_node model = shapesIn(designFile.shapeTree()).front();
    const pugi::xml_node blip = pictureFill(picture.node).child("a:blip");
    const QRectF shown = wholeBoxOf(picture);
    const QTransform move = windowsOver(design, picture.box);
    const Tags former = slide.tags(applicationPart(picture.node));
    const int code = freeGroupCode(slide);
    int lastId = slide.lastShapeId();

    set(slide.root(slide.slide()), "xmlns:r", designFile.root(designFile.slide()).attribute("xmlns:r").value());
    pugi::xml_node group = slide.shapeTree().insert_copy_after(model, picture.node);
    QRectF bounds;
    for (const pugi::xml_node shape : shapesIn(group)) {
        Tags tags = designFile.tags(applicationPart(findShape(model, idOf(shape))));
        applicationPart(shape).remove_child("p:custDataLst");
        set(identityOf(shape), "id", ++lastId);
        const QRectF box = move.mapRect(boxOf(shape));
        setBox(shape, box);
        bounds |= box;
        if (tags["OVO_VQ_UNIT_TYPE"] == "d") {
            fillWindow(shape, blip, shown);
            addInsets(tags, insetsOf(shown, box));
            copyIdentity(identityOf(picture.node), identityOf(shape));
        }
        tags[groupCode] = QString::number(code);
        addBox(tags, "OVO_VQ_CREATIVE_CROP_ORG", picture.box);
        addBox(tags, "OVO_VQ_CREATIVE_CROP_SHAPE", box);
        for (const char* name : {"REFSHAPE", "FEATURENAME", "VQ_BEAUTIFY_ZORDER_FLAG_TAG"})
            if (former.contains(name))
                tags[name] = former[name];
        slide.setTags(applicationPart(shape), tags);
    }

    // It turns with the picture.
    setBox(group, bounds);
    pugi::xml_node frame = frameOf(group);
    for (const char* name : {"rot", "flipH", "flipV"})
        if (const pugi::xml_attribute turn = frameOf(picture.node).attribute(name))
            set(frame, name, turn.value());
    for (const char* side : {"x", "y"})
        set(frame.child("a:chOff"), side, frame.child("a:off").attribute(side).value());
    for (const char* side : {"cx", "cy"})
        set(frame.child("a:chExt"), side, frame.child("a:ext").attribute(side).value());
    Tags ofGroup;
    for (const char* name : {"OVO_VQ_UNIT_CREATIVECROP_PICSHAPE_ID", "VQ_BEAUTIFY_ZORDER_FLAG_TAG"})
        if (!former.value(name).isEmpty())
            ofGroup[name] = former[name];
    if (!ofGroup.isEmpty())
        slide.setTags(applicationPart(group), ofGroup);
    set(identityOf(group), "name", identityOf(picture.node).attribute("name").value());
    set(identityOf(group), "id", idOf(picture.node));
    slide.shapeTree().remove_child(picture.node);
    slide.removeUnused();
}
