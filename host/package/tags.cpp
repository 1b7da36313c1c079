#include "host/package/tags.h"

#include <QRegularExpression>
#include <QSet>

#include <cstring>

namespace package
{

namespace
{

constexpr char tagsType[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/tags";
constexpr char tagsContentType[] = "application/vnd.openxmlformats-officedocument.presentationml.tags+xml";
constexpr char emptyTags[] = "<p:tagLst xmlns:p=\"http://schemas.openxmlformats.org/presentationml/2006/main\"/>";

// Where the owner keeps its custom data.
pugi::xml_node holderOf(pugi::xml_node owner)
{
    if (const pugi::xml_node page = owner.child("p:cSld"))
        return page;
    if (std::strcmp(owner.name(), "p:presentation") == 0)
        return owner;
    return owner.first_child().child("p:nvPr"); // p:nvSpPr, p:nvPicPr ...
}

QString idOf(pugi::xml_node entry)
{
    return QString::fromUtf8(entry.attribute("r:id").value());
}

// XML has no place for control characters, and values may hold any text: they are written as _x000B_,
// and an underscore that looks like the start of one as _x005F_.
const QRegularExpression& escapes()
{
    static const QRegularExpression expression(QStringLiteral("_x(00[01][0-9A-F]|005F)_"));
    return expression;
}

QString escape(ushort letter)
{
    return QStringLiteral("_x%1_").arg(QString::number(letter, 16).toUpper(), 4, QLatin1Char('0'));
}

std::string written(const QString& text)
{
    QString result;
    for (int place = 0; place < text.size(); ++place) {
        const ushort letter = text[place].unicode();
        const bool isControl = letter < 0x20 && letter != '\t' && letter != '\n' && letter != '\r';
        const bool isMisleading = letter == '_' && escapes()
                                                       .match(text, place, QRegularExpression::NormalMatch,
                                                              QRegularExpression::AnchoredMatchOption)
                                                       .hasMatch();
        if (isControl || isMisleading)
            result += escape(letter);
        else
            result += text[place];
    }
    return result.toStdString();
}

QString read(pugi::xml_attribute attribute)
{
    QString text = QString::fromUtf8(attribute.value());
    for (int place = text.indexOf(QLatin1String("_x00")); place >= 0;
         place = text.indexOf(QLatin1String("_x00"), place)) {
        const QRegularExpressionMatch match =
            escapes().match(text, place, QRegularExpression::NormalMatch, QRegularExpression::AnchoredMatchOption);
        if (match.hasMatch())
            text.replace(place, match.capturedLength(), QChar(match.captured(1).toUShort(nullptr, 16)));
        ++place;
    }
    return text;
}

// Thousands of shapes have tags of a few names. They share their texts, so that looking for one is quick.
QString shared(const QString& name)
{
    constexpr int most = 1000; // files may hold any names
    static thread_local QSet<QString> names;
    const auto known = names.constFind(name);
    if (known != names.constEnd())
        return *known;
    if (names.size() < most)
        names.insert(name);
    return name;
}

} // namespace

std::vector<TagStore::Entry> readTags(const Part& part, pugi::xml_node owner)
{
    TagStore tags;
    const pugi::xml_node entry = descend(holderOf(owner), {"p:custDataLst", "p:tags"});
    const Part* list = part.target(idOf(entry));
    if (!list)
        return {};
    for (const pugi::xml_node tag : list->root().children("p:tag")) {
        const QString name = read(tag.attribute("name"));
        const QString value = read(tag.attribute("val"));
        // A file may repeat a name: the last value wins.
        const int index = tags.indexOf(name);
        if (index < 0)
            tags.entries.push_back({shared(name), value});
        else
            tags.entries[index].value = value;
    }
    return tags.entries;
}

// Copies of a shape may share one part in the file.
bool TagWriter::isShared(const Part& list)
{
    if (!m_uses) {
        m_uses.emplace();
        for (const Part* part : list.package().parts())
            part->root().find_node([&](pugi::xml_node node) {
                if (std::strcmp(node.name(), "p:tags") == 0)
                    if (const Part* target = part->target(idOf(node)))
                        ++(*m_uses)[target];
                return false;
            });
    }
    return m_uses->value(&list) > 1;
}

Part& TagWriter::newList(const Package& package)
{
    QString name;
    do {
        name = QStringLiteral("/ppt/tags/tag%1.xml").arg(++m_lastNumber);
    } while (package.part(name));
    return m_journal.addPart(name, QString::fromLatin1(tagsContentType), std::string_view(emptyTags));
}

void TagWriter::write(Part& part, pugi::xml_node owner, const TagStore& tags)
{
    const pugi::xml_node holder = holderOf(owner);
    if (!holder)
        return;
    pugi::xml_node entry = descend(holder, {"p:custDataLst", "p:tags"});
    Part* list = part.target(idOf(entry));
    const bool isOwn = list && !isShared(*list);

    if (tags.entries.empty()) {
        if (!entry)
            return;
        const pugi::xml_node all = entry.parent();
        if (isOwn)
            m_journal.removeRelationship(part, idOf(entry));
        m_journal.remove(entry);
        if (!all.first_child())
            m_journal.remove(all);
        return;
    }

    if (isOwn)
        m_journal.removeChildren(list->root(), {"p:tag"});
    else
        list = &newList(part.package());
    for (const TagStore::Entry& tag : tags.entries) {
        const pugi::xml_node node = m_journal.insertOrdered(list->root(), "p:tag");
        m_journal.setAttribute(node, "name", written(tag.name));
        m_journal.setAttribute(node, "val", written(tag.value));
    }
    if (!entry)
        entry = m_journal.ensure(m_journal.ensure(holder, "p:custDataLst"), "p:tags");
    m_journal.setAttribute(entry, "r:id",
                           m_journal.addRelationship(part, QString::fromLatin1(tagsType), *list).toStdString());
}

} // namespace package
