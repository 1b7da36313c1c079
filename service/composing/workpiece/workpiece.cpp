/*
 * Takes a slide from its file into a design. read() fills the content and the reading,
 * findDesign() replaces a design that doesn't suit them, and compose() crops a photo, tidies the
 * drawing that is there or sets the slide in the design. tidies() decides between the last two,
 * and reading() gives each way its own view of the slide; m_keepsTables can turn both in the midst
 * of compose. The pictures of the user's slide and of the bare one have to be set before compose,
 * where they are needed.
 */
#include "service/composing/workpiece/workpiece.h"

#include "service/composing/page/ownlook.h"
#include "service/composing/page/paper.h"
#include "service/composing/page/shown_colours.h"
#include "service/composing/setting/collagerecord.h"
#include "service/composing/setting/objects.h"
#include "service/composing/tidying/tidying.h"
#include "service/composing/workpiece/blank_lines.h"
#include "service/composing/workpiece/body_facts.h"
#include "service/matching/choice.h"
#include "service/matching/windows.h"
#include "service/package/geometry.h"
#include "service/package/markup.h"
#include "service/reading/neighbours.h"
#include "service/reading/recognition.h"
#include "service/reading/texts/points.h"

namespace
{

using Kind = SlideShape::Kind;

constexpr int longestName = 100; // of a face

} // namespace

Workpiece::Workpiece(const Designs& designs, Findings& findings, const SlideOrder& order)
    : m_designs(designs)
    , m_findings(findings)
    , m_order(order)
    , m_design(order.design)
{
}

bool Workpiece::read(SlideFile& file)
{
    // The file is borrowed: it has to outlive the later calls, which read and change it through
    // this pointer.
    m_file = &file;
    if (file.size().isEmpty())
        return false;
    if (!m_design->tidies()) // which keeps every frame
        dropAir(file);
    // Before readSlide, so that the content is read without these lines.
    m_changesTitle = needsBareSlide() && dropBlankLinesOfTitle(file);
    m_content = readSlide(file);
    m_marks = PageMarks(file);
    m_formerColours = coloursOfForms(m_content, Theme(file));
    m_formerInks = coloursInTexts(m_content, Theme(file));
    if (m_order.neighbours)
        m_order.neighbours->tell(m_content);
    if (m_design->kind == "collage")
        bringBackUserCrops(file, m_content);
    std::optional<Reading> carried;
    if (m_order.description.isEmpty()) {
        // What the client says comes first, then the kind of a cover design, then what was read
        // from the file.
        m_content.type = !m_order.kind.isEmpty()      ? m_order.kind
                         : m_design->holds == "cover" ? m_design->kind
                                                      : m_content.type;
    } else {
        const SlideContent told = readDescription(m_order.description);
        markFilms(m_content, told);
        // The description is recognised by itself, then carried over to the shapes of the file. If
        // that fails, the content from the file is recognised below, but index, count and deck
        // colours still come from the description.
        carried = carryOver(recognise(told), told, m_content);
        std::tie(m_content.index, m_content.count) = std::pair(told.index, told.count);
        m_content.deckColours = told.deckColours;
    }
    m_reading = carried ? *carried : recognise(m_content);
    sortByNumbers(m_content, m_reading);
    m_needsOrder = standsOnArrows(m_content, m_reading);
    // Arrows can add an order to the reading, but their absence doesn't take one away.
    m_reading.isOrdered |= m_needsOrder;
    if (carried && findHeadings(m_content, m_reading))
        takeDesignWithHeadings();
    if (needsBareSlide())
        bringTitleBack(file, m_content, m_reading);
    return true;
}

bool Workpiece::suitsFile(const Design& design) const
{
    // Points on arrows rule out designs that are neither ordered nor numbered, unless these hold
    // "none". Designs for tables skip this check and that of `suits`.
    const bool keepsOrder = design.ordered || design.numbered || design.holds == "none";
    if (design.kind == Feature::crop)
        return onlyPicture(m_content, m_reading) >= 0;
    return design.kind == "table" ||
           ((keepsOrder || !m_needsOrder) && suits(design, m_content, readingFor(design, m_content, m_reading)));
}

// It was chosen for points without any.
void Workpiece::takeDesignWithHeadings()
{
    // Takes the first that differs in holding headings but agrees in look, screen, arrangement and
    // number of items. Without one, the design stays, and findDesign judges it.
    for (const Design& other : m_designs.all())
        if (other.holds == "headed" && other.own == m_design->own && other.look == m_design->look &&
            other.screen == m_design->screen && other.arrangement == m_design->arrangement &&
            other.items == m_design->items && suitsFile(other)) {
            m_design = &other;
            return;
        }
}

bool Workpiece::findDesign()
{
    // The search widens by steps: the design itself, another that tidies on the same screen, then
    // any of the same look. If all fail, m_design is still the one from before.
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
    // Asked first, because kept tables make this the answer for designs of any kind.
    if (tidies())
        return drawingOn(m_content, m_reading, m_marks, !m_design->rearranges);
    if (isForOwnLook(*m_design) && m_reading.isCover())
        return withTitleInBody(m_content, m_reading);
    if (m_design->kind != "table")
        return readingFor(*m_design, m_content, m_reading);
    // Title and points stay empty: a design for tables is to touch nothing else. Tables within
    // groups are left out.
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
    // The colons matter: without them the member would hide the free function of the same name.
    return m_keepsTables || ::tidies(*m_design, m_content, m_reading);
}

bool Workpiece::needsUsersSlide() const
{
    // Any table is reason enough, as arrange may still turn to tidying for its sake, when it is
    // too late to ask for a picture.
    return tidies() || (isForOwnLook(*m_design) && featureOf(*m_design) == Feature::wholeSlide) ||
           std::any_of(m_content.shapes.begin(), m_content.shapes.end(),
                       [](auto& shape) { return shape.kind == Kind::Table; });
}

bool Workpiece::mustKeepAll() const
{
    // Designs in another look are held to this when they show the whole slide and none of these
    // three wishes was made.
    const bool isAskedFor = m_order.isWanted || m_order.changesVisibly || m_order.neighbours;
    return isForOwnLook(*m_design) || (!isAskedFor && featureOf(*m_design) == Feature::wholeSlide);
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

// The face that shows it.
QString Workpiece::installed(const QString& face) const
{
    // A face that the painter told nothing about keeps its name.
    return m_bare.families.value(face, face).toString();
}

int Workpiece::headline() const
{
    // Parts refer to shapes by their place in the list; outside, shapes go by their ids.
    return m_reading.title.isEmpty() ? -1 : m_content.shapes[m_reading.title.first().parts.first().shape].id;
}

Outcome Workpiece::compose(Heights& heights, QMap<QString, QString>* masters)
{
    if (m_design->kind == Feature::crop)
        return cropPhoto();
    if (m_design->takes == "cutout" && !takeCutouts())
        return {Outcome::Refused, "replacePics: no cut-out picture for this slide"};
    // Before anything is arranged, so that cells are measured with the faces that will show them.
    for (SlideShape& shape : m_content.shapes)
        for (TableCell& cell : shape.cells)
            cell.face = installed(cell.face);
    m_keepsPaper = !masters && isOnPaper();
    const Outcome outcome = arrange(reading(), heights, masters);
    // The file has been changed by now and is read again, to compare its areas with those of the
    // user's slide.
    if (m_keepsPaper && outcome.outcome == Outcome::Done && bringsAreas(m_content, readSlide(*m_file)))
        return {Outcome::Refused, "panels would look stuck on this page"};
    return outcome;
}

// Dark pages have none: through a panel in their own tone the texture still shows.
bool Workpiece::isOnPaper() const
{
    // A dark page with grounds of its own still passes. The picture is looked at last, once all
    // else speaks for it.
    return !(m_reading.grounds.isEmpty() && m_content.isDark()) && isForOwnLook(*m_design) &&
           featureOf(*m_design) == Feature::wholeSlide &&
           liesWellOnPaper({m_content, m_users}, drawingOn(m_content, m_reading, m_marks, false).body, m_bare.picture);
}

Outcome Workpiece::arrange(const Reading& reading, Heights& heights, QMap<QString, QString>* masters)
{
    // A table with a head in a colour has a look of its own.
    if (m_lookOfTable == Untried && mayKeepTables() && tableColour(reading).isOfHead && !hasTableOnWords()) {
        // Done once: after that m_lookOfTable is no longer Untried, and a later attempt can go on
        // to the design's look.
        m_keepsTables = true;
        m_lookOfTable = Tried;
    }
    if (tidies())
        return tidyDrawing(this->reading(), heights);
    const QString problem = problemIn(reading);
    const Outcome outcome =
        problem.isEmpty() ? setInDesign(reading, heights, masters) : Outcome{Outcome::Refused, problem};
    // A refusal leaves one more way, tidying around the tables as they are. A failure is handed
    // on.
    if (outcome.outcome != Outcome::Refused || !mayKeepTables())
        return outcome;
    m_keepsTables = true;
    return tidyDrawing(this->reading(), heights);
}
