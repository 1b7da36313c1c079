// The list that says what each part of a package is: by its name, else by its extension.
#pragma once

#include <QHash>
#include <QString>

#include <pugixml.hpp>

#include <string>

namespace package
{

// A view on the list's tree, which has to outlive it.
class ContentTypes
{
public:
    explicit ContentTypes(pugi::xml_node list);

    QString typeOf(const QString& partName) const; // empty when nothing is said
    void set(const QString& partName, const QString& type);
    void remove(const QString& partName);
    bool isChanged() const { return m_changed; }

private:
    pugi::xml_node m_list;
    std::string m_prefix; // of the list's elements, if its author chose one
    QHash<QString, pugi::xml_node> m_byName;
    QHash<QString, QString> m_byExtension;
    bool m_changed = false;
};

} // namespace package
