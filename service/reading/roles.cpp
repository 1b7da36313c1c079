/*
 * Gives the lines and objects of a slide their roles, working from a reading of the slide and a
 * picture of it. Title, number and bylines claim their lines first, then the cards, and a last
 * pass over the shapes gets what is left, so the order of these calls decides which role a line
 * ends up with. The set of claimed lines is the state they share: a line enters it once and later
 * claims skip it. Lines and shapes are named by index, so reading and content must belong
 * together.
 */
#include "service/reading/roles.h"

#include "service/package/geometry.h"
#include "service/reading/texts/points.h"

#include <QImage>
#include <QRegularExpression>
#include <QSet>

#include <map>

namespace
{

using Kind = SlideShape::Kind;

constexpr double groundShare = 0.8; // of the slide
// On a slide of 1280 by 720 these two limits come to 32256 and 110592 square units, or squares
// with sides of about 180 and 332.
constexpr double largestLogo = 0.035;
constexpr double largestCode = 0.12;
constexpr int longestByline = 90;

QRegularExpression words(const QString& pattern)
{
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

// No colour, and about as much dark as light, in many small fields.
bool looksLikeCode(const QImage& part)
{
    int coloured = 0, dark = 0, changes = 0;
    for (int y = 0; y < part.height(); ++y) {
        for (int x = 0; x < part.width(); ++x) {
            const QRgb dot = part.pixel(x, y);
            // A pure grey has a spread of 0 between its channels; a faint tint of up to 40 still
            // passes as colourless.
            coloured +=
                std::max({qRed(dot), qGreen(dot), qBlue(dot)}) - std::min({qRed(dot), qGreen(dot), qBlue(dot)}) > 40;
            dark += qGray(dot) < 128;
            // The test for x comes first because the first dot of a row has no left neighbour to
            // compare with.
            changes += x > 0 && (qGray(dot) < 128) != (qGray(part.pixel(x - 1, y)) < 128);
        }
    }
    const double dots = part.width() * part.height();
    // A part of 100 by 100 dots needs fewer than 1000 coloured dots, between 2000 and 7000 dark
    // ones and more than 500 changes. An empty part fails at once.
    return dots > 0 && coloured < 0.1 * dots && dark > 0.2 * dots && dark < 0.7 * dots && changes > 5 * part.height();
}

// Good for one run, since m_taken and m_roles are only added to. It refers to its three inputs
// without copying them, so they must outlive it.
class RoleFinder
{
public:
    RoleFinder(const SlideContent& content, const Reading& reading, const QImage& picture)
        : m_content(content)
        , m_reading(reading)
        , m_picture(picture)
        , m_page(QPointF(), content.size)
    {
    }

    SlideRoles run()
    {
        m_roles.type = m_reading.type;
        m_roles.elements += take(Role::Title, m_reading.title);
        m_roles.elements += take(Role::SectionNumber, m_reading.number);
        takeBylines();
        // If the items are no cards, their lines stay unclaimed and takeRestOf() hands them out
        // shape by shape.
        if (areCards())
            takeCards();
        // Has to come last because it claims all that is left in a shape.
        for (int shape = 0; shape < m_content.shapes.size(); ++shape)
            if (at(shape).placeholder != "footer" && !at(shape).isHidden)
                takeRestOf(shape);
        return m_roles;
    }

private:
    const SlideShape& at(int shape) const { return m_content.shapes[shape]; }

    // An element for each shape in which there are lines that have no role yet.
    Elements take(Role role, const Passages& passages)
    {
        Elements elements;
        for (const Passage& passage : passages) {
            for (const TextPart& part : passage.parts) {
                if (m_taken.contains({part.shape, part.line}))
                    continue;
                m_taken.insert({part.shape, part.line});
                // Only the last element is compared: parts in shapes 3, 3, 5, 3 give three
                // elements, the last one for shape 3 again.
                if (elements.isEmpty() || elements.last().shape != part.shape)
                    elements.append({role, part.shape, {}});
                elements.last().lines += part.line;
            }
        }
        return elements;
    }

    void takeBylines()
    {
        const bool isMessage = m_reading.subtitle.size() > 1; // in which a day may be named
        for (const Passage& passage : m_reading.subtitle) {
            for (const TextPart& part : passage.parts) {
                const Role role = roleOnCover(part);
                const bool fillsItsPlace = at(part.shape).placeholder == "subTitle" && at(part.shape).lines.size() == 1;
                // Text means that no pattern matched, which in a subtitle makes the line a
                // Subtitle. "2024" as the whole subtitle of a cover becomes a Year, but as the
                // single line of a subTitle placeholder it stays a Subtitle.
                addLine(role == Role::Text || fillsItsPlace || isMessage ? Role::Subtitle : role, part);
            }
        }
        for (const Passage& passage : m_reading.byline)
            for (const TextPart& part : passage.parts)
                addLine(roleOnCover(part), part);
    }

    Role roleOnCover(const TextPart& part) const
    {
        // On slides of other types no pattern is tried, so a date or a company there does not turn
        // a line into a byline.
        const bool isSigned = m_reading.type == "title" || m_reading.type == "endPage";
        return isSigned ? roleOfByline(lineOf(m_content, part).text.trimmed()) : Role::Text;
    }

    // Lines of one role that follow each other in a shape are one element.
    void addLine(Role role, const TextPart& part)
    {
        // With a single part, take() returns one element, or none if the line was claimed before.
        for (const Element& element : take(role, {{{part}}})) {
            Element* last = m_roles.elements.isEmpty() ? nullptr : &m_roles.elements.last();
            // Two lines of authors in a row share an element, while a Year keeps one to itself.
            if (last && last->role == role && last->shape == part.shape && role != Role::Year)
                last->lines += element.lines;
            else
                m_roles.elements += element;
        }
    }

    // Items are cards if no shape serves two of them or the lead as well, if all or none have
    // headings, and if their first lines are of similar size. Items need at least one passage with
    // a part.
    bool areCards() const
    {
        const QVector<SlideItem>& items = m_reading.items;
        std::map<int, const SlideItem*> owners;
        for (const Passage& passage : m_reading.lead)
            owners[passage.parts.first().shape] = nullptr;
        const auto firstLine = [&](const SlideItem& item) { return item.passages().first().parts.first(); };
        for (const SlideItem& item : items) {
            // try_emplace() leaves an earlier owner in place, so a shape that belongs to another
            // item, or to the lead with its null, differs from this item and ends the search.
            for (const Passage& passage : item.passages())
                for (const TextPart& part : passage.parts)
                    if (owners.try_emplace(part.shape, &item).first->second != &item)
                        return false;
            const double size = lineOf(m_content, firstLine(item)).size;
            // Two items that start in placeholders are the columns of a layout, not cards.
            const bool isColumn = items.size() == 2 && !at(firstLine(item).shape).placeholder.isEmpty();
            // With a first item of size 20, one of 18 passes (2 against 2.7) and one of 17 does
            // not (3 against 2.55).
            if (isColumn || item.heading.isEmpty() != items.first().heading.isEmpty() ||
                std::abs(size - lineOf(m_content, firstLine(items.first())).size) > 0.15 * size)
                return false;
        }
        return items.size() >= 2;
    }

    void takeCards()
    {
        m_roles.areCardsOrdered = m_reading.isOrdered;
        for (const SlideItem& item : m_reading.items) {
            // Heading and number count as such only on lines of their own.
            const Elements headings = item.separator.isEmpty() ? take(Role::Title, item.heading) : Elements();
            const Elements texts = take(Role::Text, item.passages());
            // The number leads the card but is claimed last: if it shares its line with heading or
            // text, that line is already taken and does not appear twice.
            m_roles.cards += take(Role::ItemNumber, {{item.number}}) + headings + texts;
        }
    }

    void takeRestOf(int shape)
    {
        static const std::map<Kind, Role> objects = {{Kind::Table, Role::Table},
                                                     {Kind::Chart, Role::Chart},
                                                     {Kind::Media, Role::Media},
                                                     {Kind::Diagram, Role::Object},
                                                     {Kind::Other, Role::Object}};
        const SlideShape& one = at(shape);
        // Asked before the kind, so a formula stays one even if its shape is a picture.
        if (one.isFormula) {
            m_roles.elements.append({Role::Formula, shape, {}});
        } else if (one.kind == Kind::Picture) {
            m_roles.elements.append({roleOfPicture(shape), shape, {}});
        } else if (objects.contains(one.kind)) {
            m_roles.elements.append({objects.at(one.kind), shape, {}});
        } else if (one.hasText()) {
            Elements rest = take(Role::Text, linesAsPassages(m_content, shape));
            // A shape that lost a line to another role keeps Text for the rest.
            if (!rest.isEmpty() && rest.first().lines.size() == one.lines.size() && isList(shape))
                rest.first().role = Role::List;
            m_roles.elements += rest;
        }
    }

    bool isList(int shape) const
    {
        const bool isNote = !m_reading.body.contains(shape);
        // Reads the first line, so the shape must have one; the caller's comparison of line counts
        // ensures it.
        return !isNote && !isMonospaced(at(shape).lines.first().face) && passagesOf(m_content, shape).size() > 1;
    }

    Role roleOfPicture(int shape) const
    {
        const QRectF box = at(shape).bounds();
        if (shareIn(m_page, box) >= groundShare)
            return Role::Background;
        // Stretching a slide from 4:3 to 16:9 makes a square 1.33 times as wide as high, which the
        // upper bound of 1.45 lets pass.
        const double share = areaOf(box) / areaOf(m_page);
        // Slides of the old form are told as if they were wide, too.
        const bool isSquare = box.width() > 0.9 * box.height() && box.width() < 1.45 * box.height();
        const QRect dots = transformBetween(m_page, QRectF(m_picture.rect())).mapRect(box & m_page).toRect();
        // Comes before the logo test, which would otherwise claim small codes. The size is checked
        // first, so pixels are only read for candidates.
        if (share < largestCode && isSquare && !dots.isEmpty() && looksLikeCode(m_picture.copy(dots)))
            return Role::QrCode;
        const bool isLogo = m_reading.fixed.contains(shape) || at(shape).unitType == "j";
        return share < largestLogo && isLogo ? Role::Logo : Role::Picture;
    }

    const SlideContent& m_content;
    const Reading& m_reading;
    const QImage& m_picture;
    const QRectF m_page;
    SlideRoles m_roles;
    QSet<QPair<int, int>> m_taken; // lines
};

} // namespace

SlideRoles rolesOf(const SlideContent& content, const Reading& reading, const QImage& picture)
{
    return RoleFinder(content, reading, picture).run();
}

Role roleOfByline(const QString& line)
{
    static const QString month = "(?:jan(?:uary)?|feb(?:ruary)?|mar(?:ch)?|apr(?:il)?|may|june?|july?|aug(?:ust)?|"
                                 "sep(?:t|tember)?|oct(?:ober)?|nov(?:ember)?|dec(?:ember)?)\\b\\.?";
    static const QString day = "\\d{1,2}(?:st|nd|rd|th)?";
    // The first match wins, so the order matters: "Presented by Example Ltd" is an Author, not a
    // Company. "2024-05-12" has eight digits, one too few for the phone number, and so reaches
    // Date. The last two forms depend on capitals and are therefore built without words().
    static const std::pair<Role, QRegularExpression> forms[] = {
        {Role::Year, words(R"(^(?:19|20)\d\d\s*(?:年度?)?$)")},
        {Role::Contact, words(R"(\S@\S+\.\w|^@\w+$|https?://|\bwww\.|^\+?\(?\d(?:[ ()-]{0,2}\d){8,}$)")},
        {Role::Contact, words(R"(^(?:tel|phone|mobile|fax|e-?mail|contact|web)\s*[.:：])")},
        {Role::Contact, words("^(?:联系|电话|手机|邮箱|网址|地址|微信)")},
        {Role::Author, words(R"(^(?:by|presented by|prepared by)\b|^(?:author|speaker|presenter)s?\s*[:：])")},
        {Role::Author, words("^(?:汇报|演讲|主讲|报告|答辩|制作|分享|述职)[人者]|^(?:作者|讲师|姓名|指导老师)")},
        {Role::Date, words(R"(^(?:date|日期|时间|汇报时间)\s*[:：]|\d\s*年\s*\d{1,2}\s*月|\d\s*月\s*\d{1,2}\s*日)")},
        {Role::Date, words(R"(^\d{4}[-./]\d\d?$|\b\d{4}[-./]\d\d?[-./]\d\d?\b|\b\d\d?[-./]\d\d?[-./]\d{2,4}\b)")},
        {Role::Date, words(QString(R"(\b%1,?\s+(?:%2\b|\d{4})|\b%2\s+(?:of\s+)?%1)").arg(month, day))},
        {Role::Company,
         words(R"(^(?:company|organi[sz]ation|单位|公司|部门)\s*[:：]|\b(?:inc|ltd|llc|gmbh|plc|corp)\b)")},
        {Role::Company, words(R"(\b(?:corporation|company|university|college|institute|department|foundation)\b)")},
        {Role::Company, words("(?:公司|集团|大学|学院|研究院|研究所|协会|中心|银行|部)$")},
        {Role::Author, QRegularExpression(R"(^(?:Dr|Prof|Mr|Mrs|Ms)\.? \p{Lu}|,\s*(?:Ph\.?D|M\.?D)\b)")},
        {Role::Author, QRegularExpression(R"(^\p{Lu}\p{Ll}+ \p{Lu}\. \p{Lu}\p{Ll}+$)")}};
    // Longer lines count as running text, whatever they contain.
    if (widthOf(line) <= longestByline)
        for (const auto& [role, form] : forms)
            if (line.contains(form))
                return role;
    return Role::Text;
}

SlideContent ungrouped(SlideContent content)
{
    QVector<SlideShape>& shapes = content.shapes;
    // Later shapes move up when a group goes, so shape indices from before do not fit the result.
    shapes.erase(std::remove_if(shapes.begin(), shapes.end(), [](auto& shape) { return shape.kind == Kind::Group; }),
                 shapes.end());
    for (SlideShape& shape : shapes)
        shape.group = -1;
    return content;
}
