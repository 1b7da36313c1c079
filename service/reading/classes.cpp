/*
 * Answers what is on a page as JSON with class numbers. Each function builds a Page, which reads
 * the measured shapes into its content and maps their boxes back into the picture. Slides go
 * through recognise() and rolesOf(), and the roles found are translated by the tables below;
 * layouts are judged by their placeholders and proportions alone, and outlines by the reading of
 * each text. Page::entry() shapes the result for all but the lists and diagrams around it.
 */
#include "service/reading/classes.h"

#include "service/package/geometry.h"
#include "service/reading/recognition.h"
#include "service/reading/roles.h"
#include "service/reading/texts/points.h"

#include <map>

namespace
{

// These values go into the answers as they are, so they can't be renumbered freely.
enum PageClass { ItemTitle = 0, ItemNumber = 1, ItemText = 2, DiagramClass = 16, OutlineClass = 17 };
enum DiagramKind { Sequence = 0, Steps = 2 };
enum ThemeClass { ThemePicture = 3, ThemeText = 5, ThemeDiagram = 20, ThemeItem = 21 };

// classifyPage() looks roles up with at(), which throws for one that is absent: a role that can
// occur outside the cards needs a line here.
const std::map<Role, int> pageClasses = {
    {Role::Title, 0},  {Role::Subtitle, 1}, {Role::Background, 2},     {Role::Logo, 3},
    {Role::QrCode, 4}, {Role::Text, 6},     {Role::Author, 7},         {Role::Company, 8},
    {Role::Year, 9},   {Role::Date, 10},    {Role::Contact, 11},       {Role::Picture, 12},
    {Role::Table, 13}, {Role::Chart, 14},   {Role::SectionNumber, 15}, {Role::List, OutlineClass},
    {Role::Media, 18}, {Role::Object, 20},  {Role::Formula, 21}};
// All other texts are text there, all other objects pictures.
const std::map<Role, int> themeClasses = {{Role::Title, 0},         {Role::Subtitle, 1},   {Role::ItemNumber, 2},
                                          {Role::SectionNumber, 4}, {Role::Background, 6}, {Role::Logo, 6},
                                          {Role::QrCode, 6},        {Role::Author, 7},     {Role::Date, 8},
                                          {Role::Year, 9},          {Role::Company, 10},   {Role::Contact, 11}};
// The place in the list is the number answered: "text" is 3 here and 4 in the list for themes. A
// type that isn't listed gives -1.
const QStringList pageTypes = {"title", "contents", "sectionTitle", "text", "endPage"};
const QStringList themePageTypes = {"", "contents", "endPage", "sectionTitle", "text", "title"};

// Names things by their places in the picture.
class Page
{
public:
    explicit Page(const Outlook& outlook)
        : content(readOutlook(outlook.shapes, outlook.slideCount, outlook.picture))
        , m_toPicture(transformBetween(QRectF(QPointF(), content.size), QRectF(outlook.picture.rect())))
    {
    }

    QJsonObject entry(const QJsonValue& classId, const Element& element) const
    {
        // Without lines the box of the whole shape counts; with lines only the area they cover,
        // and each line's own box is added.
        const SlideShape& shape = content.shapes[element.shape];
        if (element.lines.isEmpty())
            return {{"class_id", classId}, {"position", position(shape.box)}};
        QRectF around;
        QJsonArray lines;
        for (const int line : element.lines) {
            around |= shape.lines[line].box;
            lines.append(position(shape.lines[line].box));
        }
        return {{"class_id", classId}, {"position", position(around)}, {"ori_positions", lines}};
    }

    // Called "1", "1_1", "1_2", "2" ... by their levels.
    QJsonArray outline(const Passages& passages) const
    {
        QJsonArray items;
        QVector<int> path;
        for (const Passage& passage : passages) {
            // One counter for each level. Cutting the path drops the counters of deeper levels,
            // and a new one starts from 0. The minimum keeps a leap in levels from leaving gaps:
            // level 3 right after "1" is called "1_1".
            path.resize(std::min(passage.level, path.size()) + 1);
            ++path.last();
            QStringList name;
            for (const int number : qAsConst(path))
                name += QString::number(number);
            Element element{Role::Text, passage.parts.first().shape, {}};
            // Several parts may lie on one line, whose box is wanted only once.
            for (const TextPart& part : passage.parts)
                if (!element.lines.contains(part.line))
                    element.lines += part.line;
            QJsonObject item = entry(name.join('_'), element);
            item["position_text"] = textOf(content, passage.parts);
            items.append(item);
        }
        return items;
    }

    // Must stay declared before m_toPicture: members are initialised in this order, and the
    // transform needs the size read here.
    const SlideContent content;

private:
    QJsonArray position(const QRectF& points) const
    {
        // Corners, not a size: left, top, right, bottom.
        const QRectF box = m_toPicture.mapRect(points);
        return {box.left(), box.top(), box.right(), box.bottom()};
    }

    const QTransform m_toPicture;
};

QJsonObject diagramEntry(const Page& page, const SlideRoles& roles)
{
    QJsonArray groups;
    for (const Elements& card : roles.cards) {
        QJsonArray group;
        for (const Element& element : card) {
            const bool isNumber = element.role == Role::ItemNumber;
            group.append(page.entry(element.role == Role::Title ? ItemTitle
                                    : isNumber                  ? ItemNumber
                                                                : ItemText,
                                    element));
        }
        groups.append(group);
    }
    // Ordered cards are steps only on a text page; on a contents page, say, they are a sequence.
    const DiagramKind kind = roles.areCardsOrdered && roles.type == "text" ? Steps : Sequence;
    return {{"class_id", DiagramClass}, {"diagram", QJsonObject{{"class_id", kind}, {"groups", groups}}}};
}

QJsonArray themeBoxes(const Page& page, const Elements& elements)
{
    QJsonArray boxes;
    for (const Element& element : elements) {
        const auto own = themeClasses.find(element.role);
        const int other = element.lines.isEmpty() ? ThemePicture : ThemeText;
        boxes.append(page.entry(own == themeClasses.end() ? other : own->second, element));
    }
    return boxes;
}

// The lead above all, each heading above its details.
Passages pointsOf(const Reading& reading)
{
    // With a lead, headings move down to level 1, and the details of an item with one heading
    // start at 2. Without a lead these are 0 and 1.
    Passages points = reading.lead;
    const int top = reading.lead.isEmpty() ? 0 : 1;
    for (const SlideItem& item : reading.items) {
        for (const Passage& heading : item.heading)
            points.append({heading.parts, top});
        for (const Passage& detail : item.detail)
            points.append({detail.parts, top + item.heading.size() + detail.level});
    }
    return points;
}

// -- layouts ---------------------------------------------------------------------------------------------------------

enum LayoutType {
    // The values are the "page_type" of a layout, from 0 for the master to 11 for the end slide,
    // so new ones can't be put in between.
    Master,
    TitleSlide,
    TitleAndContent,
    Contents,
    SectionHeader,
    TwoContents,
    Comparison,
    TitleOnly,
    Blank,
    ContentOnly,
    TitleAndSubtitle,
    EndSlide
};
enum LayoutClass {
    LayoutTitle = 0,
    LayoutSubtitle = 1,
    LayoutNumber = 2,
    LayoutText = 3,
    LayoutOrnament = 4,
    Untagged = 5
};

bool isStrip(const QRectF& box)
{
    return box.height() < 0.25 * outlookSize.height();
}

// Counts the placeholders, with bodies split into low strips and larger areas, and then goes from
// the surest sign to the weakest. The order matters: each test relies on the earlier ones having
// failed, and after the second there is a title.
LayoutType layoutTypeOf(const SlideContent& layout)
{
    const SlideShape* title = nullptr;
    int subtitles = 0, strips = 0, areas = 0;
    for (const SlideShape& shape : layout.shapes) {
        if (shape.placeholder == "title")
            title = &shape;
        subtitles += shape.placeholder == "subTitle";
        if (shape.placeholder == "body")
            ++(isStrip(shape.box) ? strips : areas);
    }
    if (layout.index == 0)
        return Master;
    if (!title)
        return subtitles + strips + areas == 0 ? Blank : ContentOnly;
    if (layout.layout == "title")
        return layout.index > 3 ? EndSlide : TitleSlide; // a family of layouts begins with its cover
    // A title whose middle lies in the upper 30% of the page heads other things; one further down
    // is itself the matter of the page.
    const bool isHeadline = title->box.center().y() < 0.3 * outlookSize.height();
    if (strips >= 3 && areas == 0)
        return Contents;
    if (areas == 0 && strips + subtitles == 0)
        return isHeadline ? TitleOnly : SectionHeader;
    if (areas == 0)
        return isHeadline ? TitleAndSubtitle : SectionHeader;
    // At least one area is left here. Two areas with two strips, as headings over them, make a
    // comparison; two areas with fewer strips are just two contents.
    return areas == 1 ? TitleAndContent : strips >= 2 ? Comparison : TwoContents;
}

LayoutClass layoutClassOf(const SlideShape& shape, LayoutType type)
{
    if (shape.placeholder.isEmpty())
        return LayoutOrnament;
    if (shape.placeholder == "footer")
        return Untagged;
    if (shape.placeholder != "body")
        return shape.placeholder == "title" ? LayoutTitle : LayoutSubtitle;
    // Asked before the rule below, which would make a subtitle of this body too: on a section
    // header, one narrower than a quarter of the page holds the number.
    if (type == SectionHeader && shape.box.width() < 0.25 * outlookSize.width())
        return LayoutNumber;
    return type == SectionHeader || type == TitleAndSubtitle ? LayoutSubtitle : LayoutText;
}

} // namespace

QJsonValue classifyPage(const Outlook& slide)
{
    const Page page(slide);
    const SlideRoles roles = rolesOf(page.content, recognise(page.content), slide.picture);
    QJsonArray entries;
    for (const Element& element : roles.elements) {
        QJsonObject entry = page.entry(pageClasses.at(element.role), element);
        // The outline is made from all passages of the shape, in addition to the list's own
        // position.
        if (element.role == Role::List)
            entry["outline"] = page.outline(passagesOf(page.content, element.shape));
        entries.append(entry);
    }
    // All cards together make one entry, after the single elements.
    if (!roles.cards.isEmpty())
        entries.append(diagramEntry(page, roles));
    return QJsonObject{{"page_type", pageTypes.indexOf(roles.type)}, {"page_shapes", entries}};
}

QJsonValue classifyThemeSlide(const Outlook& slide)
{
    const Page page(slide);
    const SlideRoles roles = rolesOf(page.content, recognise(page.content), slide.picture);
    // The elements outside the cards and those in each card are numbered by the same table; each
    // card becomes an item with its own boxes, and the items share one diagram.
    QJsonArray boxes = themeBoxes(page, roles.elements), items;
    for (const Elements& card : roles.cards)
        items.append(QJsonObject{{"class_id", ThemeItem}, {"shapes", themeBoxes(page, card)}});
    if (!items.isEmpty())
        boxes.append(QJsonObject{{"class_id", ThemeDiagram}, {"items", items}});
    return QJsonObject{{"page_type", themePageTypes.indexOf(roles.type)}, {"boxes", boxes}};
}

QJsonValue classifyLayout(const Outlook& layout)
{
    const Page page(layout);
    // The type comes first, as the class of a body depends on it.
    const LayoutType type = layoutTypeOf(page.content);
    QJsonArray boxes;
    for (int i = 0; i < page.content.shapes.size(); ++i)
        boxes.append(page.entry(layoutClassOf(page.content.shapes[i], type), {Role::Text, i, {}}));
    return QJsonObject{{"page_type", type}, {"boxes", boxes}};
}

QJsonValue classifyOutline(const Outlook& texts)
{
    const Page page(texts);
    QJsonArray outlines;
    // One list for each shape, in the order of the shapes, so that answers can be matched by
    // place.
    for (int shape = 0; shape < page.content.shapes.size(); ++shape)
        outlines.append(page.outline(pointsOf(recogniseText(page.content, shape))));
    return outlines;
}
