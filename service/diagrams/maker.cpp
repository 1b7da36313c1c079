/*
 * Turns an order into a slide file and its picture, and shares that work among equal orders. An
 * order is looked up by its key among finished diagrams, then joins those waiting for the same
 * key, and only the first of these starts work. Words go through compose, which paints the result
 * and lays it out again with more caution if the text overflows; orders without words get the
 * design with its samples fitted into the room. Both ways end in one callback that stores a
 * success and answers all who wait.
 */
#include "service/diagrams/maker.h"

#include "service/composing/page/inks.h"
#include "service/composing/setting/composition.h"
#include "service/composing/setting/looks.h"
#include "service/composing/workpiece/workpiece.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"

#include <QCryptographicHash>
#include <QJsonDocument>
#include <QTimer>

namespace
{

constexpr int pictureWidth = 960;
constexpr double mostCaution = 1.3;

QByteArray toText(const QRectF& box)
{
    const QJsonObject members{
        {"height", box.height()}, {"left", box.left()}, {"top", box.top()}, {"width", box.width()}};
    return QJsonDocument(members).toJson(QJsonDocument::Compact);
}

// By it clients know the diagram's room when they lay it into another.
void writeFrame(SlideFile& file, const QRectF& frame)
{
    const QString text = QString::fromUtf8(toText(frame));
    for (const char* kind : {"p:sp", "p:pic", "p:cxnSp"})
        for (const pugi::xml_node shape : descendants(file.shapeTree(), kind)) {
            QMap<QString, QString> tags = file.tags(applicationPart(shape));
            tags["OVO_VQ_DIAGRAM_VIRTUALLY_FRAME"] = text;
            file.setTags(applicationPart(shape), tags);
        }
}

void joinAccents(const SlideFile& file)
{
    for (pugi::xml_node color : descendants(file.shapeTree(), "a:schemeClr"))
        if (std::string_view(color.attribute("val").value()).starts_with("accent"))
            color.attribute("val") = "accent1";
}

// Grounds may be dark where the design's own is light.
void keepSamplesReadable(const SlideFile& file, const QSizeF& page)
{
    Inks inks(Theme(file), page);
    for (const pugi::xml_node shape : shapesIn(file.shapeTree())) {
        // A shape is covered before its runs are judged, so their ground takes in the shape itself
        // and those before it in the tree, but none that come after.
        inks.cover(shape);
        for (const pugi::xml_node run : descendants(shape, "a:r"))
            setFill(lettersOf(run), inks.readable(inkOf(lettersOf(run)), inks.groundOf(boxOf(shape))));
    }
}

// The design with its samples. Its picture places name the user's pictures, which clients put there.
QByteArray emptyDiagram(const DiagramMaker::Order& order, const QByteArray& design)
{
    std::optional<SlideFile> file = SlideFile::open(design);
    if (!file)
        return {};
    takeLook(*file, order.words, order.room);
    // Joining comes first, so that it can't overwrite what replaces the hidden accents.
    if (order.isInOneAccent)
        joinAccents(*file);
    replaceHiddenAccents(file->shapeTree(), Theme(*file));
    const QTransform transform = transformBetween(
        order.design->body, roomKeepingForm(*order.design, order.design->body.size(), order.room.area));
    for (const pugi::xml_node shape : shapesIn(file->shapeTree()))
        fitShape(shape, transform);
    // Grounds are looked up by the boxes of shapes, so these must be in their final places by now.
    keepSamplesReadable(*file, order.room.slide);
    for (const Place& place : order.design->places) {
        const pugi::xml_node shape = findShape(file->shapeTree(), place.shape);
        // Places count items from 1; a number outside the list gives an item without a picture and
        // is passed over.
        const QString picture = order.words.items.value(place.item - 1).picture;
        if (!shape || picture.isEmpty())
            continue;
        QMap<QString, QString> tags = file->tags(applicationPart(shape));
        tags["MH_SHAPE_GUID"] = picture;
        file->setTags(applicationPart(shape), tags);
    }
    writeFrame(*file, order.room.area);
    return file->save();
}

} // namespace

// toJson carries neither pictures, colours nor fonts, so they are hashed separately. A new member
// of Order that changes the file has to be added as well, or one order would be answered with
// another's diagram.
QByteArray DiagramMaker::Order::key() const
{
    QCryptographicHash hash(QCryptographicHash::Md5);
    hash.addData(QJsonDocument(words.toJson()).toJson(QJsonDocument::Compact));
    for (const DiagramWords::Item& item : words.items)
        hash.addData(item.picture.toUtf8() + ' ');
    hash.addData((words.colors + words.fonts).join(' ').toUtf8());
    hash.addData(toText(room.area) + toText({{}, room.slide}) + QByteArray::number(design->id) +
                 (isInOneAccent ? "one" : ""));
    return hash.result();
}

DiagramMaker::DiagramMaker(const Designs& designs, Painters& painters)
    : m_designs(designs)
    , m_painters(painters)
{
}

void DiagramMaker::make(const Order& order, const Done& done)
{
    const QByteArray key = order.key();
    // The result is copied because the cache may drop its entry before the timer fires.
    if (const Made* known = m_made[key])
        return QTimer::singleShot(0, &m_painters, [done, made = *known] { done(made); });
    QVector<Done>& waiting = m_underWay[key];
    waiting += done;
    if (waiting.size() > 1)
        return;
    // The result is stored and the list taken out before anyone is called, so a callback may order
    // the same diagram again without changing the list being walked.
    const Done end = [this, key](const Made& made) {
        if (!made.file.isEmpty()) // else the next try may succeed
            m_made.insert(key, new Made(made));
        for (const Done& one : m_underWay.take(key))
            one(made);
    };
    // compose can fail at once and call its callback directly, so it is put off until make has
    // returned.
    if (order.words.hasText())
        return QTimer::singleShot(0, &m_painters, [=, this] { compose(order, 1, end); });
    const QByteArray file = emptyDiagram(order, m_designs.contentOf(*order.design));
    m_painters.paint(file, pictureWidth, [file, end](const QVector<PaintedSlide>& painted) {
        end(painted.isEmpty() ? Made() : Made{file, painted.first().picture});
    });
}

void DiagramMaker::compose(const Order& order, double caution, const Done& done)
{
    const QByteArray model = m_designs.contentOf(*order.design);
    std::optional<Draft> draft = Draft::make(order.words, order.room, model);
    const std::optional<SlideFile> design = SlideFile::open(model);
    if (!draft || !design)
        return done({});
    if (order.isInOneAccent)
        joinAccents(*design);
    // The draft's theme already has the user's colours, through takeLook, and it is in that file
    // that the design's shapes will stand.
    replaceHiddenAccents(design->shapeTree(), Theme(draft->file));
    // Any other design takes the centre as an ordinary item, as the second search in diagramsFor
    // does.
    if (order.design->structure != Structure::centre)
        draft->reading.hasCentre = false;
    Stage stage = stageIn(*draft, order.room);
    stage.caution = caution;
    Measure measure;
    const std::optional<Plan> plan = planSlide(draft->content, draft->reading, *order.design, stage, measure);
    if (!plan)
        return done({});
    const Composition composition{draft->content, draft->reading, *order.design, *design, {}, {}, {}, {}, nullptr};
    const Heights heights = ::compose(draft->file, composition, *plan);
    writeFrame(draft->file, order.room.area);
    const QByteArray file = draft->file.save();
    m_painters.paint(file, pictureWidth, [=, this](const QVector<PaintedSlide>& painted) {
        const double full = painted.isEmpty() ? 0 : fullness(painted.first(), heights);
        // Each round starts afresh from the model. Caution 1 and fullness 1.1 lead to 1.13;
        // fullness 1.01 would give 1.04, which is raised to 1.08 so that no round is spent on a
        // tiny change. The cap on caution ends the rounds.
        if (full > 1 && caution < mostCaution)
            return compose(order, std::clamp(caution * full + 0.03, 1.08, mostCaution), done);
        // An overflow of up to 2 percent is let through, but only once caution has reached its
        // cap. An empty painting has fullness 0 and so fails without another round.
        done(painted.isEmpty() || full > 1.02 ? Made() : Made{file, painted.first().picture});
    });
}
