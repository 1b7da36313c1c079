/*
 * Answers and edits the content types of a package's parts directly in the XML list. The
 * constructor fills two hash tables from the list once, so that a lookup needn't walk the tree,
 * and an entry for a part's own name wins over one for its extension. Edits go to the tree and the
 * tables together and are remembered for isChanged.
 */
#include "host/package/content_types.h"

#include "host/package/package_names.h"

namespace package
{

namespace
{

QString valueOf(pugi::xml_node entry, const char* name)
{
    return QString::fromUtf8(entry.attribute(name).value());
}

QString extensionOf(const QString& name)
{
    return name.mid(name.lastIndexOf('.') + 1).toLower();
}

} // namespace

ContentTypes::ContentTypes(pugi::xml_node list)
    : m_list(list)
{
    const std::string name = list.name();
    // A list named "ct:Types" gives "ct:". Without a colon find returns npos, npos + 1 wraps round
    // to 0, and the prefix is empty.
    m_prefix = name.substr(0, name.find(':') + 1);
    for (const pugi::xml_node entry : list.children()) {
        if (entry.attribute("PartName"))
            m_byName.insert(nameKey(valueOf(entry, "PartName")), entry);
        else
            m_byExtension.insert(valueOf(entry, "Extension").toLower(), valueOf(entry, "ContentType"));
    }
}

QString ContentTypes::typeOf(const QString& partName) const
{
    const pugi::xml_node own = m_byName.value(nameKey(partName));
    return own ? valueOf(own, "ContentType") : m_byExtension.value(extensionOf(partName));
}

void ContentTypes::set(const QString& partName, const QString& type)
{
    // A type that already holds, even if only through the extension, adds no entry and doesn't
    // count as a change.
    if (typeOf(partName) == type)
        return;
    m_changed = true;
    const QByteArray value = type.toUtf8();
    pugi::xml_node own = m_byName.value(nameKey(partName));
    const QString extension = extensionOf(partName);
    // Parts of many types end in "xml": none of them speaks for the others.
    if (!own && !m_byExtension.contains(extension) && extension != QLatin1String("xml")) {
        pugi::xml_node entry = m_list.prepend_child((m_prefix + "Default").c_str());
        entry.append_attribute("Extension") = extension.toUtf8().constData();
        entry.append_attribute("ContentType") = value.constData();
        m_byExtension.insert(extension, type);
        return;
    }
    if (!own) {
        own = m_list.append_child((m_prefix + "Override").c_str());
        own.append_attribute("PartName") = partName.toUtf8().constData();
        own.append_attribute("ContentType");
        m_byName.insert(nameKey(partName), own);
    }
    own.attribute("ContentType").set_value(value.constData());
}

void ContentTypes::remove(const QString& partName)
{
    const pugi::xml_node own = m_byName.take(nameKey(partName));
    // For a part without an entry of its own the node is null and remove_child returns false; an
    // earlier change stays recorded.
    m_changed = m_list.remove_child(own) || m_changed;
}

} // namespace package
