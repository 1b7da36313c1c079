#include "service/composing/workpiece.h"

#include "service/composing/below.h"
#include "service/composing/blank_lines.h"
#include "service/composing/collagerecord.h"
#include "service/composing/creativecrop.h"
#include "service/composing/gain.h"
#include "service/composing/harm.h"
#include "service/composing/looks.h"
#include "service/composing/meant_places.h"
#include "service/composing/objects.h"
#include "service/composing/ownlook.h"
#include "service/composing/painted_rows.h"
#include "service/composing/paper.h"
#include "service/composing/shown_colours.h"
#include "service/composing/tidying/calm_ground.h"
#include "service/composing/tidying/drawing.h"
#include "service/composing/tidying/tidying.h"
#include "service/matching/choice.h"
#include "service/matching/ranks.h"
#include "service/matching/rearrangements.h"
#include "service/matching/windows.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"
#include "service/reading/neighbours.h"
#include "service/reading/points.h"
#include "service/reading/recognition.h"
#include "service/reading/sight.h"

#include <QCryptographicHash>
#include <QJsonDocument>
#include <QRegularExpression>

namespace
{

using Kind = SlideShape::Kind;

constexpr int longestName = 100; // of a face
constexpr int sampleSide = 640;
constexpr double mostLoss = 0.25;
constexpr double mostSmaller = 0.06; // letters
constexpr double leastScale = 0.85;  // of a large picture or drawing
constexpr double hardlySmaller = 0.94;
constexpr double nearlyAsLarge = 0.98;
constexpr double slightlyWorse = 0.05;
constexpr double mild = 1.03, leastCaution = 1.08;
constexpr double mostCaution = 1.3;
constexpr double gainOfPanel = 0.03; // behind texts, against larger letters and pictures
constexpr double visibleGain = 0.1;
constexpr double leastBesidePanel = 0.03; // gained
constexpr double leastOnPanels = 0.07;    // growth of letters

// Screenshots often come with the soft shadow of their window.
QRectF solidPart(const QImage& picture)
{
    constexpr int side = 128, solid = 160; // of 255; logos may have letters that the page shines through
    const QImage alpha = picture.scaled(side, side).convertToFormat(QImage::Format_Alpha8);
    QRect found;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            if (alpha.constScanLine(y)[x] >= solid)
                found |= QRect(x, y, 1, 1);
    return found.isNull() ? QRectF(0, 0, 1, 1) : transformBetween(alpha.rect(), {0, 0, 1, 1}).mapRect(QRectF(found));
}

bool hasClearPixels(const QImage& picture)
{
    const QImage alpha = picture.scaled(32, 32).convertToFormat(QImage::Format_Alpha8);
    return std::any_of(alpha.constBits(), alpha.constBits() + alpha.sizeInBytes(),
                       [](uchar value) { return value < 128; });
}

// More of it than before, without clear edges.
bool runsOffPage(const SlideContent& former, const SlideContent& now)
{
    constexpr double hardly = 0.01; // of a picture
    const QRectF page({}, now.size);
    QHash<int, double> before; // by shape id
    for (const SlideShape& shape : former.shapes)
        before[shape.id] = shareIn(shape.box, page);
    return std::any_of(now.shapes.begin(), now.shapes.end(), [&](const SlideShape& shape) {
        return shape.kind == Kind::Picture && before.contains(shape.id) &&
               shareIn(shape.box, page) < before[shape.id] - hardly;
    });
}

QString faceOfTables(const SlideContent& content, const Reading& reading)
{
    for (const SlideObject& object : reading.objects)
        for (const int shape : object.shapes)
            if (const SlideShape& table = content.shapes[shape]; !table.cellFace.isEmpty())
                return table.cellFace;
    return {};
}

// That of most letters in the points; without any, in a table.
QString bodyFace(const SlideContent& content, const Reading& reading)
{
    QMap<QString, int> letters;
    for (const SlideItem& item : reading.items)
        for (const Passage& passage : item.passages())
            letters[lineOf(content, passage.parts.first()).face] += passage.parts.first().length;
    return letters.isEmpty() ? faceOfTables(content, reading) : std::max_element(letters.begin(), letters.end()).key();
}

// Points that stand on arrows follow each other. Descriptions don't tell the forms of shapes.
bool standsOnArrows(const SlideContent& content, const Reading& reading)
{
    static const QRegularExpression arrows("Arrow|chevron|homePlate");
    const QVector<int> shapes = shapesThatGo(content, reading, true);
    return reading.items.size() > 1 && std::any_of(shapes.begin(), shapes.end(), [&](int shape) {
               const pugi::xml_node properties = content.shapes[shape].node.child("p:spPr");
               const pugi::xml_node form = properties.child("a:prstGeom"), line = properties.child("a:ln");
               const auto hasHead = [&](const char* end) {
                   return !QStringList{"", "none"}.contains(line.child(end).attribute("type").value());
               };
               return hasHead("a:headEnd") || hasHead("a:tailEnd") ||
                      (content.shapes[shape].isPainted && QString(form.attribute("prst").value()).contains(arrows));
           });
}

// And no tables, which designs dress.
bool hasPictures(const SlideContent& content, const Reading& reading)
{
    const auto are = [&](std::initializer_list<Kind> kinds) {
        return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
            return std::find(kinds.begin(), kinds.end(), kindOf(content, object)) != kinds.end();
        });
    };
    return are({Kind::Picture, Kind::Media, Kind::Group}) && !are({Kind::Table});
}

// A picture that was put on the slide as large as it is.
bool hidesWords(const SlideContent& content, const Reading& reading)
{
    constexpr double least = 0.2; // of a text
    return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
        const int picture = object.shapes.first();
        return kindOf(content, object) == Kind::Picture &&
               std::any_of(reading.body.begin(), reading.body.end(), [&](int text) {
                   return text < picture && content.shapes[text].hasText() &&
                          shareIn(content.shapes[text].seen(), object.box) > least;
               });
    });
}

bool isMostlyFirstColumn(const SlideShape& table)
{
    int balance = 0;
    for (const TableCell& cell : table.cells)
        balance += cell.lines.join(QString()).size() * (cell.column == 0 ? 3 : -2);
    return balance > 0;
}

// Its lines show where to write.
bool isToBeFilledIn(const SlideContent& content, const Reading& reading)
{
    const auto hasEmptyColumn = [](const SlideShape& table) {
        constexpr int fewest = 3;
        QMap<int, QVector<bool>> columns; // whether their cells are empty, from the top
        for (const TableCell& cell : table.cells)
            columns[cell.column] += cell.lines.join(QString()).trimmed().isEmpty();
        return std::any_of(columns.begin(), columns.end(), [](const QVector<bool>& column) {
            return column.size() > fewest && !column.first() &&
                   std::count(column.begin() + 1, column.end(), false) == 0;
        });
    };
    return std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
        return hasEmptyColumn(content.shapes[object.shapes.first()]);
    });
}

} // namespace

Subject lookAtPicture(const QByteArray& bytes, const QRectF& shown)
{
    Subject subject;
    if (QImage picture = QImage::fromData(bytes); !picture.isNull()) {
        const QRect part = transformBetween({0, 0, 1, 1}, picture.rect()).mapRect(shown).toRect();
        const Edges edges = lookAtEdges(picture, part);
        const bool isOnScreen = isPainted(picture);
        if (std::max(picture.width(), picture.height()) > sampleSide)
            picture =
                picture.scaled(picture.size().scaled(sampleSide, sampleSide, Qt::KeepAspectRatio).expandedTo({1, 1}));
        const Sight sight = lookAt(picture);
        subject = {sight.kind == "photo" && isOnScreen ? "tubiao" : sight.kind,
                   transformBetween(picture.rect(), {0, 0, 1, 1}).mapRect(QRectF(sight.object)),
                   hasClearPixels(picture),
                   solidPart(picture),
                   edges,
                   part.size()};
    }
    return subject;
}

Workpiece::Workpiece(const Designs& designs, Findings& findings, const SlideOrder& order)
    : m_designs(designs)
    , m_findings(findings)
    , m_order(order)
    , m_design(order.design)
{
}

bool Workpiece::read(SlideFile& file)
{
    m_file = &file;
    if (file.size().isEmpty())
        return false;
    if (!m_design->tidies()) // which keeps every frame
        dropAir(file);
    m_changesTitle = needsBareSlide() && dropBlankLinesOfTitle(file);
    m_content = readSlide(file);
    m_marks = PageMarks(file);
    m_formerColours = coloursOfForms(m_content, Theme(file));
    if (m_order.neighbours)
        m_order.neighbours->tell(m_content);
    if (m_design->kind == "collage")
        bringBackUserCrops(file, m_content);
    std::optional<Reading> carried;
    if (m_order.description.isEmpty()) {
        m_content.type = !m_order.kind.isEmpty()      ? m_order.kind
                         : m_design->holds == "cover" ? m_design->kind
                                                      : m_content.type;
    } else {
        const SlideContent told = readDescription(m_order.description);
        markFilms(m_content, told);
        carried = carryOver(recognise(told), told, m_content);
        std::tie(m_content.index, m_content.count) = std::pair(told.index, told.count);
    }
    m_reading = carried ? *carried : recognise(m_content);
    sortByNumbers(m_content, m_reading);
    m_needsOrder = standsOnArrows(m_content, m_reading);
    m_reading.isOrdered |= m_needsOrder;
    if (needsBareSlide())
        bringTitleBack(file, m_content, m_reading);
    return true;
}

bool Workpiece::suitsFile(const Design& design) const
{
    const bool keepsOrder = design.ordered || design.numbered || design.holds == "none";
    if (design.kind == Feature::crop)
        return onlyPicture(m_content, m_reading) >= 0;
    return design.kind == "table" ||
           ((keepsOrder || !m_needsOrder) && suits(design, m_content, readingFor(design, m_content, m_reading)));
}

bool Workpiece::findDesign()
{
    if (suitsFile(*m_design))
        return true;
    if (m_design->tidies() && !m_design->rearranges) { // taken for a cover, or for none
        const auto same = std::find_if(m_designs.all().begin(), m_designs.all().end(), [&](const Design& other) {
            return other.own && other.screen == m_design->screen && !other.rearranges &&
                   ::tidies(other, m_content, m_reading) && suitsFile(other);
        });
        if (same != m_designs.all().end()) {
            m_design = &*same;
            return true;
        }
    }
    QVector<const Design*> others;
    for (const Design* other : chooseDesigns(m_designs, m_content, m_reading, {featureOf(*m_design), {}}))
        if (other->look == m_design->look && other->own == m_design->own && !other->tidies() && suitsFile(*other))
            others += other;
    if (!others.isEmpty())
        m_design = others[(m_design->index + m_design->number) % others.size()];
    return !others.isEmpty();
}

Reading Workpiece::reading() const
{
    if (tidies())
        return drawingOn(m_content, m_reading, m_marks, !m_design->rearranges);
    if (isForOwnLook(*m_design) && m_reading.isCover())
        return withTitleInBody(m_content, m_reading);
    if (m_design->kind != "table")
        return readingFor(*m_design, m_content, m_reading);
    Reading tables;
    for (int i = 0; i < m_content.shapes.size(); ++i)
        if (m_content.shapes[i].kind == Kind::Table && m_content.shapes[i].group < 0)
            tables.objects += objectOf(m_content, {i});
    return tables;
}

bool Workpiece::needsBareSlide() const
{
    return isForOwnLook(*m_design) && m_design->kind != Feature::crop;
}

bool Workpiece::tidies() const
{
    return m_keepsTables || ::tidies(*m_design, m_content, m_reading);
}

// Where they can't be set anew, they stay as they are, with all around them.
bool Workpiece::mayKeepTables() const
{
    return m_design->tidies() && !tidies() && !m_users.picture.isNull();
}

// It has more to say than its frame holds, and runs over what stands below it, or off the page.
bool Workpiece::hasTableOnWords() const
{
    constexpr double touching = 3; // points
    const QList<int> all = m_users.bounds.keys();
    return std::any_of(m_content.shapes.begin(), m_content.shapes.end(), [&](const SlideShape& table) {
        const QRectF box = grown(m_users.bounds.value(table.id), -touching);
        return table.kind == Kind::Table &&
               (box.bottom() > m_content.size.height() || std::any_of(all.begin(), all.end(), [&](int other) {
                    return other != table.id && m_users.bounds[other].intersects(box);
                }));
    });
}

bool Workpiece::needsUsersSlide() const
{
    return tidies() || (isForOwnLook(*m_design) && featureOf(*m_design) == Feature::wholeSlide) ||
           std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                       [](auto& shape) { return shape.kind == Kind::Table; });
}

bool Workpiece::showsCode() const
{
    return std::any_of(m_content.shapes.begin(), m_content.shapes.end(), [](const SlideShape& shape) {
        return std::any_of(shape.lines.begin(), shape.lines.end(), [](auto& line) { return isMonospaced(line.face); });
    });
}

QStringList Workpiece::faces() const
{
    const Stage stage = stageOf(Theme(*m_file));
    QStringList faces = {stage.heading.latin, stage.body.latin, bodyFace(m_content, reading())};
    for (const SlideShape& shape : m_content.shapes)
        for (const TableCell& cell : shape.cells)
            faces += cell.face;
    faces.removeDuplicates();
    for (QString& face : faces)
        face.truncate(longestName);
    return faces;
}

QByteArray Workpiece::layoutAlone() const
{
    const std::optional<SlideFile> design =
        m_design->artOnLayout ? SlideFile::open(m_designs.contentOf(*m_design)) : std::nullopt;
    if (!design)
        return {};
    for (pugi::xml_node shape : shapesIn(design->shapeTree()))
        shape.parent().remove_child(shape);
    return design->save();
}

void Workpiece::removeBody()
{
    ::removeBody(*m_file, m_content, reading());
}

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

// In the deck's own look tables keep their colour.
TableColour Workpiece::tableColour(const Reading& reading) const
{
    const Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    for (const SlideObject& object : reading.objects)
        if (const SlideShape& table = m_content.shapes[object.shapes.first()];
            table.kind == Kind::Table && isForOwnLook(*m_design) && featureOf(*m_design) == Feature::wholeSlide)
            return colourOf(table, m_users.bounds.value(idOf(table.node), table.box), m_users.picture, m_content.size,
                            inks);
    return {};
}

// Else a head in it would be foreign to the deck.
bool Workpiece::showsAccentAt(const QRectF& box) const
{
    const Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    return shows(m_bare.picture, inks.theme().color(inks.accentOn(inks.groundOf(box))));
}

// Tables in a whole design take one of its look's dresses; neighbours among the offers differ. One with a head of its
// own keeps that.
std::optional<SlideFile> Workpiece::tableModelFile(const Reading& reading, bool hasHead) const
{
    const auto table = std::find_if(reading.objects.begin(), reading.objects.end(),
                                    [&](auto& object) { return kindOf(m_content, object) == Kind::Table; });
    if (table == reading.objects.end())
        return {};
    const SlideShape& shape = m_content.shapes[table->shapes.first()];
    const bool isOwn = isForOwnLook(*m_design);
    const bool isQuiet = isOwn && (speaksByInks(shape.node, Theme(*m_file)) || (!hasHead && !showsAccentAt(shape.box)));
    const auto suits = [&](const QString& dress) {
        if (isQuiet)
            return dress == "table-lines" && !hasHead;
        return isOwn || hasHead ? dress == "table-banded" : dress != "table-column" || !isMostlyFirstColumn(shape);
    };
    QVector<const Design*> dresses;
    for (const Design& other : m_designs.all())
        if (other.kind == "table" && other.look == m_design->look && other.screen == m_design->screen &&
            suits(other.arrangement))
            dresses += &other;
    if (dresses.isEmpty())
        return {};
    const Design* dress =
        m_design->kind == "table" ? m_design : dresses[(m_design->index + m_design->number) % dresses.size()];
    return SlideFile::open(m_designs.contentOf(*dress));
}

// Styles are made for white pages, and often in a grey that the deck shows nowhere else.
void Workpiece::suitTablesToPage(const Inks& inks) const
{
    if (m_order.keepsTableLook || m_keepsPaper || isToBeFilledIn(m_content, m_reading))
        return;
    TableColour colour = tableColour(m_reading);
    const bool isGrey = colour.isOfHead && isPlain(inks.theme().color(colour.accent));
    if (isGrey)
        colour.accent.clear();
    for (const SlideShape& table : m_content.shapes) {
        if (table.kind != Kind::Table || hasFilledCells(table.node, inks.theme()) ||
            !((isGrey && showsAccentAt(table.box)) ||
              glares(m_users.bounds.value(table.id, table.box), m_users.picture, m_content.size, inks)))
            continue;
        if (const std::optional<SlideFile> dress = tableModelFile(m_reading, colour.isOfHead))
            dressTable(table.node, {dress->shapeTree().child("p:graphicFrame"), colour.accent, true}, inks.theme(),
                       inks);
    }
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

std::optional<double> Workpiece::gainOfTidying() const
{
    QCryptographicHash key(QCryptographicHash::Md5);
    key.addData(m_file->bytes(m_file->slide()));
    key.addData(QJsonDocument(m_order.description).toJson(QJsonDocument::Compact) + m_order.kind.toUtf8());
    for (const QImage& picture : {m_bare.picture, m_users.picture})
        key.addData(reinterpret_cast<const char*>(picture.constBits()), int(picture.sizeInBytes()));
    if (const std::optional<double>* known = m_findings.gains[key.result()])
        return *known;
    const std::optional<double> gain = findGainOfTidying();
    m_findings.gains.insert(key.result(), new std::optional(gain));
    return gain;
}

std::optional<double> Workpiece::findGainOfTidying() const
{
    const auto design = std::find_if(m_designs.all().begin(), m_designs.all().end(), [&](const Design& one) {
        return one.own && one.tidies() && !one.rearranges && one.screen == m_design->screen;
    });
    std::optional<SlideFile> file = SlideFile::open(m_file->save());
    SlideOrder order = m_order;
    order.design = design == m_designs.all().end() ? nullptr : &*design;
    Workpiece other(m_designs, m_findings, order);
    if (!file || !order.design || !other.read(*file) || !other.tidies())
        return {};
    other.setBareSlide(m_bare);
    other.setUsers(m_users);
    Heights heights;
    if (other.compose(heights).outcome != Outcome::Done)
        return {};
    return gainOf(m_content, readSlide(*file));
}

// The face that shows it.
QString Workpiece::installed(const QString& face) const
{
    return m_bare.families.value(face, face).toString();
}

int Workpiece::headline() const
{
    return m_reading.title.isEmpty() ? -1 : m_content.shapes[m_reading.title.first().parts.first().shape].id;
}

Outcome Workpiece::tidyDrawing(const Reading& drawing, Heights& heights)
{
    m_former = withDrawnParts(m_content);
    if (m_relations.isEmpty())
        m_relations = Relations({m_former, m_users}, Theme(*m_file), headline());
    const Rearrangement* rearrangement = rearrangementOf(*m_design);
    const bool isLoud = rearrangement && rearrangement->isLoud;
    const bool hasRival = // else other designs come before it
        rearrangement && !m_order.isWanted && (m_reading.items.isEmpty() || hasPictures(m_content, m_reading));
    const std::optional<double> other = hasRival ? gainOfTidying() : std::nullopt;
    const double caution = m_users.picture.isNull() ? keepsLetters : m_caution; // nobody knows where they stand
    Inks inks(Theme(*m_file), m_content.size, m_bare.picture);
    inks.takeColoursOf(m_content);
    suitTablesToPage(inks);
    m_needsLines = false;
    const std::optional<Heights> tidied = tidy(*m_file, {m_content,
                                                         drawing,
                                                         m_users,
                                                         inks,
                                                         m_bare.picture,
                                                         m_marks,
                                                         roomForBody(*m_file, m_content, drawing, m_bare),
                                                         areaForBody(*m_file, m_content, drawing, m_bare),
                                                         [this](const SlideShape& shape) { return subjectOf(shape); },
                                                         [this](const SlideShape& shape) { return mayCrop(shape); },
                                                         caution,
                                                         m_cautions,
                                                         m_harmed,
                                                         m_unlike,
                                                         m_largest,
                                                         m_keepsGround || m_keepsPaper,
                                                         m_keepsPaper,
                                                         m_design->rearranges ? m_design->arrangement : QString(),
                                                         m_lines ? &*m_lines : nullptr,
                                                         &m_needsLines,
                                                         m_changesTitle,
                                                         installed(faceOfTables(m_content, drawing)),
                                                         m_staysPut});
    if (!tidied)
        return {Outcome::Refused,
                m_design->rearranges ? "it gains nothing by this arrangement" : "it would be what the user has"};
    const SlideContent now = readSlide(*m_file);
    const double gain = isLoud || hasRival ? gainOf(m_content, now) : 0;
    if (isLoud && gain < leastBesidePanel)
        return {Outcome::Refused, "texts and pictures gain nothing beside a panel"};
    if (hasRival && gain + rearrangement->worth < other.value_or(-1))
        return {Outcome::Refused, "texts and pictures gain more where they stand"};
    heights = *tidied;
    m_tidied = withDrawnParts(now);
    if (runsOffPage(m_former, m_tidied))
        return {Outcome::Refused, "a picture would run off the page"};
    return {Outcome::Done, {}};
}

// Empty when there is nothing to say against it.
QString Workpiece::problemIn(const Reading& reading) const
{
    if (featureOf(*m_design) == Feature::wholeSlide && isTypedInPlace(m_content, reading))
        return "its lines stay where they were typed";
    if (m_design->arrangement == "carded" && reading.items.isEmpty()) {
        const Theme users(*m_file);
        QVector<int> drawn;
        for (const SlideObject& object : reading.objects)
            drawn += object.shapes;
        if (hasPatches(m_content, drawn, users, users.color("bg1")))
            return "parts of the drawing would show as patches";
    }
    if (isForOwnLook(*m_design) && isOneMessage(*m_file, m_content, reading))
        return "its lines are one message";
    if (isForOwnLook(*m_design) && hasColouredParts(m_content, reading, Theme(*m_file)))
        return "its parts would lose their colours";
    if (featureOf(*m_design) == Feature::wholeSlide && announcesObjects(m_content, reading))
        return "what its lines announce would stand elsewhere";
    if (featureOf(*m_design) == Feature::wholeSlide && isPointedAt(m_content, reading))
        return "an arrow would lead nowhere";
    if (featureOf(*m_design) == Feature::wholeSlide && hasRemark(m_content, reading))
        return "a remark would become a point";
    if (isForOwnLook(*m_design) && !reading.items.isEmpty() && !captionsAmongNotes(m_content, reading).isEmpty())
        return "a caption would leave its picture";
    if (losesLink(m_content, reading, isForOwnLook(*m_design)))
        return "a link would be lost";
    return {};
}

// What shows no photos mustn't be cut, which only the file tells. As long as no layout was chosen, it stays whole; the
// further offers would all be the same then.
std::optional<Plan> Workpiece::planCollage(const Reading& reading, Stage stage, Measure& measure) const
{
    const std::optional<Plan> plan = planSlide(m_content, reading, *m_design, stage, measure);
    if (plan || !stage.collage.crops || !stage.collage.schema.isEmpty() || stage.collage.rank != 0)
        return plan;
    stage.collage.crops = false;
    return planSlide(m_content, reading, *m_design, stage, measure);
}

bool Workpiece::keepsSizes(const Reading& reading, const Plan& plan) const
{
    const bool isFramed = std::any_of(m_reading.spent.begin(), m_reading.spent.end(), [&](int shape) {
        const SlideShape& one = m_content.shapes[shape];
        return one.unitType == "i" && reading.objects.size() == 1 && one.box.contains(reading.objects.first().box);
    });
    const bool runsOff = std::any_of(reading.objects.begin(), reading.objects.end(), [&](const SlideObject& object) {
        const SlideShape& one = m_content.shapes[object.shapes.first()];
        return one.kind == Kind::Table &&
               m_users.bounds.value(idOf(one.node), one.box).bottom() > m_content.size.height();
    });
    const double least = hidesWords(m_content, reading) || runsOff ? 0
                         : isFramed                                ? nearlyAsLarge // else it would shrink each time
                         : m_design->own                           ? hardlySmaller // tidied, they stay as large
                                                                   : leastScale;
    return plan.loss <= mostLoss && plan.smaller <= mostSmaller && plan.leastScale >= least;
}

// Where a cover says much no look has room for letters as large. The least loss is better than no offer.
bool Workpiece::isBestForCover(const Plan& plan) const
{
    constexpr double smallest = 12; // letters, on a slide of the usual size
    constexpr double same = 0.001;
    const auto isTiny = [&](const PlannedText& text) {
        return std::any_of(text.paragraphs.begin(), text.paragraphs.end(),
                           [&](auto& one) { return one.size < smallest * m_content.scale(); });
    };
    if (!m_reading.isCover() || plan.leastScale < leastScale ||
        std::any_of(plan.texts.begin(), plan.texts.end(), isTiny))
        return false;
    const QVector<const Design*> covers = chooseDesigns(m_designs, m_content, m_reading, {featureOf(*m_design), {}});
    Measure measure;
    return std::all_of(covers.begin(), covers.end(), [&](const Design* other) {
        if (other->own)
            return true;
        const auto found = planSlide(m_content, m_reading, *other, stageOf(m_designs.themeOf(*other)), measure);
        return !found || (!keepsSizes(m_reading, *found) && found->loss > plan.loss - same);
    });
}

// Far more than the user's slide does: once painted, it would be refused.
bool Workpiece::needsManyLines(const Plan& plan) const
{
    constexpr double line = 1.2; // by the size of its letters
    constexpr double most = 1.5; // times as many
    QSet<int> texts;
    double needed = 0, present = 0;
    for (const PlannedText& text : plan.texts)
        if (text.place.role != "title" && text.size > 0) {
            needed += text.height / (line * text.size);
            for (const PlannedParagraph& paragraph : text.paragraphs)
                texts += m_content.shapes[paragraph.parts.first().shape].id;
        }
    for (const int text : qAsConst(texts))
        present += m_users.lines.value(text).size();
    return present > 0 && needed > most * present;
}

// That is set in the deck's own look, and loses nothing. Those that come before this one have failed, or there is no
// need for this; those that come after another look are too late.
Outcome Workpiece::setInDesign(const Reading& reading, Heights& heights, QMap<QString, QString>* masters)
{
    const bool isOwn = isForOwnLook(*m_design);
    const QRectF room =
        isOwn ? inLineWithPanels(roomForBody(*m_file, m_content, reading, m_bare), m_content, reading, m_bare)
              : QRectF();
    if (isOwn && !room.isEmpty()) // the form of the room counts, not that of the slide
        if (const Design* other =
                m_designs.bySlideId(m_design->slideId(), room.width() > 1.9 * room.height() ? "16:9" : "4:3"))
            m_design = other;
    std::optional<SlideFile> designFile = SlideFile::open(m_designs.contentOf(*m_design));
    if (!designFile)
        return {Outcome::Failed, "the design can't be read"};
    recolour(*designFile, m_order.colors);

    const Theme theme(isOwn ? *m_file : *designFile);
    Stage stage = stageOf(theme);
    stage.room = room;
    stage.caution = m_caution;
    stage.collage = m_order.collage;
    stage.collage.crops = stage.collage.crops && !m_order.denyCrop;
    stage.collage.keepsOrder = isOneCollage(*m_file, m_content, reading);
    const TableColour colour = tableColour(reading);
    const bool keepsTableLook = m_order.keepsTableLook || m_keepsPaper || (isOwn && isToBeFilledIn(m_content, reading));
    const std::optional<SlideFile> dress = keepsTableLook ? std::nullopt : tableModelFile(reading, colour.isOfHead);
    Composition composition{m_content, reading, *m_design, *designFile, {}, {}, m_bare.picture, {}, masters};
    if (const QString face = isOwn ? bodyFace(m_content, reading) : QString();
        !face.isEmpty() && face != stage.body.latin)
        stage.body.latin = composition.face = face;
    for (Face* face : {&stage.heading, &stage.body})
        face->latin = installed(face->latin);
    if (const QString face = isOwn ? faceOfTables(m_content, reading) : QString(); !face.isEmpty())
        stage.cellFace = installed(face);
    composition.tableLook = {dress ? dress->shapeTree().child("p:graphicFrame") : pugi::xml_node(), colour.accent,
                             isOwn};
    if (!lookAtPictures(reading, !isOwn && theme.isDark() != m_content.isDark(), stage, composition.subjects))
        return {Outcome::Refused, "a picture can't be made out on this ground"};

    if (m_design->kind == "table") {
        if (reading.objects.isEmpty())
            return {Outcome::Refused, "the slide has no table"};
        heights = dressTables(*m_file, composition, stage);
        return {Outcome::Done, {}};
    }
    const bool isCollage = m_design->kind == "collage";
    if (isCollage && m_order.collagesPhotosOnly && 2 * stage.croppable.size() <= reading.objects.size())
        return {Outcome::Refused, "they aren't photos"};
    Measure measure;
    if (isCollage && m_order.collage.isSecond && !m_order.denyCrop) {
        Stage first = stage;
        first.collage.crops = true;
        if (!planSlide(m_content, reading, *m_design, first, measure)) // then that one shows them whole
            return {Outcome::Refused, "it would be the same as the first collage"};
    }
    std::optional<Plan> plan;
    if (!isOwn || !room.isEmpty())
        plan =
            isCollage ? planCollage(reading, stage, measure) : planSlide(m_content, reading, *m_design, stage, measure);
    if (!plan)
        return {Outcome::Refused, "the slide doesn't fit this design"};
    if (featureOf(*m_design) == Feature::wholeSlide) {
        // Whole decks change together, whatever it costs one of their slides.
        if (!masters && !keepsSizes(reading, *plan) && !isBestForCover(*plan))
            return {Outcome::Refused, "the user's own slide shows it larger"};
        Stage aligned = stage;
        aligned.room = isOwn ? belowTitle(room, m_content, reading, m_bare) : room;
        if (aligned.room != room)
            if (const auto other = planSlide(m_content, reading, *m_design, aligned, measure);
                other && other->merit > plan->merit - slightlyWorse && keepsSizes(reading, *other))
                plan = other;
        if (const QString problem = isOwn && !masters ? lostRank(m_content, reading, *plan) : QString();
            !problem.isEmpty())
            return {Outcome::Refused, problem};
    }
    // Where somebody has put pictures, the tidied slide may show them and the words larger.
    const bool hasRival =
        isOwn && !masters && featureOf(*m_design) == Feature::wholeSlide && hasPictures(m_content, reading);
    const std::optional<double> rival = hasRival ? gainOfTidying() : std::nullopt;
    if (m_wordsInRows.size() == plan->rows.size() && !plan->rows.isEmpty())
        fitRows(*plan, m_wordsInRows);
    m_rows = plan->rows;
    heights = ::compose(*m_file, composition, *plan);
    if (!hasRival)
        return {Outcome::Done, {}};
    const SlideContent now = readSlide(*m_file);
    if (changesSides(m_content, now))
        return {Outcome::Refused, "text and picture would change places"};
    if (standsOnPanels(*m_design) && growthOfLetters(m_content, now) < leastOnPanels)
        return {Outcome::Refused, "panels beside a picture need larger letters"};
    const double gain = gainOf(m_content, now);
    if (rival && (gain < visibleGain || gain + (standsOnPanels(*m_design) ? gainOfPanel : 0) < *rival))
        return {Outcome::Refused, "texts and pictures gain more where they stand"};
    return {Outcome::Done, {}};
}

Outcome Workpiece::compose(Heights& heights, QMap<QString, QString>* masters)
{
    if (m_design->kind == Feature::crop)
        return cropPhoto();
    if (m_design->takes == "cutout" && !takeCutouts())
        return {Outcome::Refused, "replacePics: no cut-out picture for this slide"};
    for (SlideShape& shape : m_content.shapes)
        for (TableCell& cell : shape.cells)
            cell.face = installed(cell.face);
    m_keepsPaper = !masters && isOnPaper();
    const Outcome outcome = arrange(reading(), heights, masters);
    if (m_keepsPaper && outcome.outcome == Outcome::Done && bringsAreas(m_content, readSlide(*m_file)))
        return {Outcome::Refused, "panels would look stuck on this page"};
    return outcome;
}

// Dark pages have none: through a panel in their own tone the texture still shows.
bool Workpiece::isOnPaper() const
{
    return !(m_reading.grounds.isEmpty() && m_content.isDark()) && isForOwnLook(*m_design) &&
           featureOf(*m_design) == Feature::wholeSlide &&
           liesWellOnPaper({m_content, m_users}, drawingOn(m_content, m_reading, m_marks, false).body, m_bare.picture);
}

Outcome Workpiece::arrange(const Reading& reading, Heights& heights, QMap<QString, QString>* masters)
{
    // A table with a head in a colour has a look of its own.
    if (m_lookOfTable == Untried && mayKeepTables() && tableColour(reading).isOfHead && !hasTableOnWords()) {
        m_keepsTables = true;
        m_lookOfTable = Tried;
    }
    if (tidies())
        return tidyDrawing(this->reading(), heights);
    const QString problem = problemIn(reading);
    const Outcome outcome =
        problem.isEmpty() ? setInDesign(reading, heights, masters) : Outcome{Outcome::Refused, problem};
    if (outcome.outcome != Outcome::Refused || !mayKeepTables())
        return outcome;
    m_keepsTables = true;
    return tidyDrawing(this->reading(), heights);
}

bool Workpiece::leavesLookOfTable()
{
    if (m_lookOfTable != Tried)
        return false;
    m_lookOfTable = Left;
    m_keepsTables = false;
    m_caution = 1;
    return true;
}

// Of the texts that run over their places.
static QHash<int, double> cautionsFor(const PaintedSlide& painted, const Heights& heights)
{
    QHash<int, double> cautions;
    for (auto height = heights.begin(); height != heights.end(); ++height)
        if (const double full = painted.bounds.value(height.key()).height() / *height; full > 1)
            cautions.insert(height.key(), std::clamp(full + 0.04, leastCaution, mostCaution));
    return cautions;
}

double fullness(const PaintedSlide& painted, const Heights& heights)
{
    double worst = 0;
    for (auto height = heights.begin(); height != heights.end(); ++height)
        worst = std::max(worst, painted.bounds.value(height.key()).height() / *height);
    return worst;
}

// Texts that lie over each other, but didn't before, touch the slide's edge or have left the panel that they stood on.
bool Workpiece::hasSpoiltTexts(const PaintedSlide& painted) const
{
    constexpr double least = 0.1;
    const auto overlap = [](const PaintedSlide& slide, int one, int other) {
        const QRectF box = slide.bounds.value(one), there = slide.bounds.value(other);
        return areaOf(box & there) / std::max(1.0, std::min(areaOf(box), areaOf(there)));
    };
    const auto withAir = [&](int text, const QRectF& words) {
        constexpr double air = 0.35; // of a line's height
        const QVector<PaintedLine> lines = painted.lines.value(text);
        const double beside = lines.isEmpty() ? 0 : air * lines.first().box.height();
        return words.adjusted(-beside, 0, beside, 0);
    };
    constexpr double margin = 0.01; // of the page's width
    const QRectF page({}, m_content.size), inner = grown(page, -margin * page.width());
    const QList<int> texts = painted.bounds.keys();
    return std::any_of(texts.begin(), texts.end(), [&](int one) {
        const QRectF now = painted.bounds[one], former = m_users.bounds.value(one, now);
        return now.height() > page.height() || !holds(inner | former, now) ||
               (m_reading.grounds.isEmpty() && // photos have edges
                (crossesEdge(m_bare.picture, page, former, now) ||
                 crossesEdge(m_bare.picture, page, withAir(one, former), withAir(one, now)))) ||
               std::any_of(texts.begin(), texts.end(), [&](int other) {
                   return one < other && m_users.bounds.contains(one) && m_users.bounds.contains(other) &&
                          overlap(painted, one, other) > overlap(m_users, one, other) + least;
               });
    });
}

// There is a short line or a few letters in another colour at most, and no tint on the page.
bool Workpiece::seemsUnchanged(const QImage& picture) const
{
    constexpr int width = 160;                           // pixels, where the edges of letters melt
    constexpr int clear = 40, faint = 12;                // of 255
    constexpr double mostClear = 0.002, mostFaint = 0.1; // of the page
    if (!tidies() || m_changesTitle || m_users.picture.isNull())
        return false;
    const QImage before = m_users.picture.scaledToWidth(width, Qt::SmoothTransformation);
    const QImage after = picture.scaled(before.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    int clearOnes = 0, faintOnes = 0;
    for (int y = 0; y < before.height(); ++y)
        for (int x = 0; x < width; ++x) {
            const QRgb one = before.pixel(x, y), other = after.pixel(x, y);
            const int change = std::max({std::abs(qRed(one) - qRed(other)), std::abs(qGreen(one) - qGreen(other)),
                                         std::abs(qBlue(one) - qBlue(other))});
            clearOnes += change > clear;
            faintOnes += change > faint;
        }
    const double all = width * before.height();
    return clearOnes < mostClear * all && faintOnes < mostFaint * all;
}

static QRectF placeOf(int id, const SlideContent& content, const PaintedSlide& painted)
{
    const auto shape =
        std::find_if(content.shapes.begin(), content.shapes.end(), [&](auto& one) { return one.id == id; });
    return painted.bounds.value(id, shape == content.shapes.end() ? QRectF() : shape->box);
}

static constexpr double clearOfArt = 4; // points

const PageArt& Workpiece::artOfPage() const
{
    if (!m_art) {
        const int title = m_reading.title.isEmpty() ? -1 : m_reading.title.first().parts.first().shape;
        m_art.emplace(m_bare.picture, m_users, m_content.size, title < 0 ? QRectF() : m_content.shapes[title].seen(),
                      m_marks.texts());
    }
    return *m_art;
}

bool Workpiece::hidesArtBelowCards() const
{
    const auto isNew = [&](const SlideShape& shape) {
        return shape.isPainted && std::none_of(m_former.shapes.begin(), m_former.shapes.end(),
                                               [&](const SlideShape& former) { return former.id == shape.id; });
    };
    const PageArt& art = artOfPage();
    const Theme theme(*m_file);
    const auto isOnArt = [&](const QRectF& words) { return art.isHiddenBy(words); };
    if (std::any_of(m_users.bounds.begin(), m_users.bounds.end(), isOnArt)) // such words need a calm panel
        return false;
    return std::any_of(m_tidied.shapes.begin(), m_tidied.shapes.end(), [&](const SlideShape& shape) {
        return isNew(shape) &&
               art.isHiddenBy(grown(shape.box, clearOfArt), isHeadBand(shape) ? theme.fillOf(shape.node) : QColor());
    });
}

// That the page itself has, such as a footer.
bool Workpiece::bringsPanelsOntoWords(const SlideContent& after) const
{
    return std::any_of(after.shapes.begin(), after.shapes.end(), [&](const SlideShape& shape) {
        return shape.unitType == "i" && shape.isPainted && artOfPage().hasWordsIn(grown(shape.box, clearOfArt));
    });
}

static bool isShown(const SlideShape& shape)
{
    return shape.kind == Kind::Picture || shape.kind == Kind::Chart || shape.kind == Kind::Media;
}

// Pictures, charts and frames that lay within one area or frame of the page and don't any more, or that hide what it
// shows.
QSet<int> Workpiece::shapesOnEdges(const SlideContent& before, const SlideContent& after) const
{
    const QRectF page({}, m_content.size);
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        if (isShown(shape) || (shape.kind == Kind::Text && shape.isPainted))
            former.insert(shape.id, shape.bounds());
    const PageArt& art = artOfPage();
    const auto isOnArt = [&](const QRectF& box) { return art.isHiddenBy(box); };
    const auto isOnEdge = [&](const QRectF& box) { return liesOnEdge(m_bare.picture, page, box); };
    QSet<int> found;
    for (const SlideShape& shape : after.shapes) {
        const QRectF was = former.value(shape.id), now = shape.bounds();
        if (former.contains(shape.id) && was != now &&
            ((!isOnEdge(was) && isOnEdge(now)) || (isShown(shape) && m_marks.frame(was) && !m_marks.frame(now)) ||
             (!isOnArt(was) && isOnArt(shape.kind == Kind::Picture ? grown(now, clearOfArt) : now))))
            found += shape.id;
    }
    return found;
}

// Lines between columns that run down to the page's end look cut off.
static QSet<int> rulesAtFoot(const SlideContent& before, const SlideContent& after)
{
    constexpr double lowest = 0.95; // of the page's height
    QHash<int, QRectF> former;
    for (const SlideShape& shape : before.shapes)
        if (shape.kind == Kind::Line && shape.box.height() > shape.box.width())
            former.insert(shape.id, shape.box);
    QSet<int> found;
    for (const SlideShape& shape : after.shapes)
        if (former.contains(shape.id) &&
            shape.box.bottom() > std::max(former[shape.id].bottom(), lowest * before.size.height()))
            found += shape.id;
    return found;
}

// Where texts are set anew, no shape is there on both slides to tell. New cards hide what lies below them.
bool Workpiece::bringsTextsOntoEdges(const PaintedSlide& painted, const SlideContent& after) const
{
    const auto areOnEdge = [&](const PaintedSlide& slide, const PaintedSlide& other, const SlideContent& content) {
        const QList<int> texts = slide.bounds.keys();
        return std::any_of(texts.begin(), texts.end(), [&](int text) {
            const QRectF& words = slide.bounds[text];
            return !other.bounds.contains(text) && liesOnEdge(m_bare.picture, {{}, m_content.size}, words) &&
                   std::none_of(content.shapes.begin(), content.shapes.end(),
                                [&](const SlideShape& shape) { return shape.isPainted && shape.box.contains(words); });
        });
    };
    return areOnEdge(painted, m_users, after) && !areOnEdge(m_users, painted, m_content);
}

bool Workpiece::harmsWhatIsSetAnew(const PaintedSlide& painted) const
{
    const SlideContent now = readSlide(*m_file);
    PaintedLines points = m_users.lines; // and what else is set anew
    for (const SlideObject& object : m_reading.objects)
        for (const int shape : object.shapes)
            points.remove(m_content.shapes[shape].id);
    return (isForOwnLook(*m_design) &&
            (shrinksLetters(m_users.lines, painted.lines, m_content.scale()) ||
             shrinksFigures(m_users.lines, painted.lines) || fillsPanels({m_content, m_users}, {now, painted}) ||
             crowds(m_users.lines, painted.lines) || bringsTextsOntoEdges(painted, now) ||
             !shapesOnEdges(m_content, now).isEmpty() || (m_marks.cut(painted.lines) && !m_marks.cut(m_users.lines)) ||
             tearsHeadline(m_users.lines, painted.lines, headline()) || bringsPanelsOntoWords(now) ||
             losesHue(m_formerColours, coloursOfForms(now, Theme(*m_file))))) ||
           breaksLines(m_users.lines, painted.lines) || breaksRows(m_content, m_users.lines, painted.lines) ||
           turnsOrder(points, painted.lines) || partsComparison(m_users.lines, painted.lines) ||
           leavesCaption({m_content, m_users}, {now, painted}) || leavesSign({m_content, m_users}, {now, painted}) ||
           (!m_reading.objects.isEmpty() && squeezesLines(m_users.lines, painted.lines));
}

// What has torn the slide apart needn't keep its letters small.
Workpiece::Fit Workpiece::stayPut()
{
    m_staysPut = true;
    m_caution = 1;
    m_harmed.clear();
    m_unlike.clear();
    m_largest.clear();
    m_triedEvenness = false;
    return FitsWithCaution;
}

Workpiece::Fit Workpiece::judge(const PaintedSlide& painted, const Heights& heights)
{
    const bool isSpoilt = tidies() && hasSpoiltTexts(painted);
    const double worst = isSpoilt ? mostCaution : fullness(painted, heights);
    QSet<int> harmed =
        tidies() && worst <= 1 ? harmedTexts({m_former, m_users}, {m_tidied, painted}, m_bare.picture) : QSet<int>();
    if (!tidies() && worst <= 1 && !m_users.lines.isEmpty() && harmsWhatIsSetAnew(painted))
        return Breaks;
    if (m_design->rearranges && worst <= 1 && partsComparison(m_users.lines, painted.lines))
        return Breaks;
    Relations::Torn torn;
    if (tidies() && worst <= 1 && !m_users.lines.isEmpty())
        torn = m_relations.tornIn(Relations({m_tidied, painted}, Theme(*m_file), headline()));
    if (!m_keepsGround &&
        (torn.hasSpoiltGround || (tidies() && worst <= 1 && hidesArtBelowCards()) ||
         (tidies() && worst <= 1 && leavesPanels({m_former, m_users}, {m_tidied, painted})) ||
         (tidies() && worst <= 1 && bringsToLight({m_former, m_users}, {m_tidied, painted}, Theme(*m_file))))) {
        m_keepsGround = true;
        return FitsWithCaution;
    }
    for (const int one : torn.smaller) // to come off an edge in the page's art they may
        if (!m_reading.grounds.isEmpty() ||
            !crossesEdge(m_bare.picture, {{}, m_content.size}, placeOf(one, m_tidied, painted),
                         placeOf(one, m_former, m_users)))
            harmed += one;
    const Growths largest = tidies() && worst <= 1 && !m_users.lines.isEmpty() && !m_reading.isCover()
                                ? outgrown({m_former, m_users}, {m_tidied, painted})
                                : Growths();
    if (m_largest.isEmpty() && !largest.isEmpty()) {
        m_largest = largest;
        return FitsWithCaution;
    }
    for (const int one : largest.keys())
        harmed += one;
    if (tidies() && worst <= 1 && !m_users.lines.isEmpty())
        harmed += textsLeft({m_former, m_users}, {m_tidied, painted});
    if (tidies() && worst <= 1)
        harmed += shapesOnEdges(m_former, m_tidied) + rulesAtFoot(m_former, m_tidied);
    harmed += torn.apart + (m_design->rearranges ? QSet<int>() : torn.moved);
    if (const bool isFirst = !m_triedEvenness;
        harmed.isEmpty() && !torn.unlike.isEmpty() &&
        (isFirst || (!m_unlike.isEmpty() && torn.unlike.size() >= m_unlike.size()))) {
        m_triedEvenness = true;
        m_unlike = isFirst ? torn.unlike : QSet<int>(); // it has helped nobody
        return FitsWithCaution;
    }
    if (!tidies() && worst <= 1 && m_wordsInRows.isEmpty()) {
        m_wordsInRows = unevenRows(m_rows, painted, heights);
        if (!m_wordsInRows.isEmpty())
            return FitsWithCaution;
    }
    const bool fits = worst <= 1 && harmed.isEmpty();
    const bool mayStayPut = tidies() && !m_design->rearranges && !m_staysPut;
    if (fits && !m_needsLines && (!mayStayPut || m_caution < raisesNone || !seemsUnchanged(painted.picture)))
        return Fits;
    if (fits && !m_needsLines)
        return stayPut();
    if (fits || (m_lines && !m_lines->isEmpty())) { // else without panels behind its points
        m_lines = fits ? painted.lines : PaintedLines();
        return FitsWithCaution;
    }
    if (!harmed.isEmpty() && m_harmed.isEmpty()) { // the others may gain nevertheless
        m_harmed = harmed;
        return FitsWithCaution;
    }
    if (tidies() && !m_design->rearranges && !isSpoilt && worst > 1 && m_caution == 1 && m_cautions.isEmpty()) {
        m_cautions = cautionsFor(painted, heights); // the others may grow nevertheless
        return FitsWithCaution;
    }
    const QVector<double> steps{raisesNone, keepsLetters, keepsPlaces};
    const Rearrangement* rearrangement = rearrangementOf(*m_design);
    const auto suits = [&](double step) { // panels that words don't fill are tried again with smaller ones
        return !rearrangement || step == keepsLetters || (rearrangement->isLoud && step == raisesNone);
    };
    const auto next = std::find_if(steps.begin(), steps.end(), [&](double step) {
        return step > m_caution && suits(step) && (step < keepsPlaces || worst > 1 || !m_harmed.isEmpty());
    });
    if (mayStayPut && next != steps.end() && *next == keepsPlaces)
        return stayPut();
    if (tidies() && (m_caution > 1 || !harmed.isEmpty()) && next != steps.end()) {
        if (*next == keepsPlaces)
            m_harmed.clear(); // broken words are mended even then, but for those that it harms
        m_keepsGround |= *next == keepsPlaces && isSpoilt; // panels would lie across what the texts stand on
        m_caution = *next;
        return FitsWithCaution;
    }
    if (m_caution > 1 && mayKeepTables()) {
        m_keepsTables = true;
        m_caution = 1;
        return FitsWithCaution;
    }
    if (tidies() && !m_design->rearranges && m_caution == keepsPlaces) { // as the user has it
        if (m_keepsGround)
            return Fits;
        m_keepsGround = true;
        return FitsWithCaution;
    }
    if (m_caution >= leastCaution)
        return Overflows;
    // A line that is hardly too long needs a second one: then hardly smaller letters will do.
    m_caution = m_caution == 1 && !tidies() ? mild : std::clamp(worst + 0.04, leastCaution, mostCaution);
    return FitsWithCaution;
}
