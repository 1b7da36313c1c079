/*
 * Reads and edits the user-defined properties in the package's custom properties part. Readers
 * walk the list anew on each call, by position from 1 or by name, and turn the typed value into a
 * QVariant; without the part they find nothing. A change removes the old element and inserts a new
 * one in the same transaction, so positions that a caller remembers may mean other properties
 * afterwards.
 */
#include "host/document/customproperties.h"

#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/package/journal.h"

namespace
{

// Every property names this set.
constexpr const char* userDefined = "{D5CDD505-2E9C-101B-9397-08002B2CF9AE}";
// The property set format reserves the ids 0 and 1.
constexpr int firstPropertyId = 2;

// The vt prefix has to be declared here, since set writes the values as vt: elements.
constexpr std::string_view emptyList =
    "<Properties xmlns=\"http://schemas.openxmlformats.org/officeDocument/2006/custom-properties\" "
    "xmlns:vt=\"http://schemas.openxmlformats.org/officeDocument/2006/docPropsVTypes\"/>";

std::string_view plainName(pugi::xml_node node)
{
    const std::string_view name = node.name();
    const size_t colon = name.find(':');
    return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

pugi::xml_node findByName(pugi::xml_node list, const QString& name)
{
    // Names are compared byte by byte, so case matters.
    const QByteArray wanted = name.toUtf8();
    for (pugi::xml_node property : list.children())
        if (wanted == property.attribute("name").value())
            return property;
    return {};
}

// The local name of the value's element decides: vt:i4 with 42 gives an int, vt:bool with 1 gives
// true. Types not listed here, dates among them, come back as text, and a property without a value
// element gives an empty text, which is still a valid QVariant.
QVariant read(pugi::xml_node value)
{
    const std::string_view type = plainName(value);
    const char* text = value.child_value();
    if (type == "i1" || type == "i2" || type == "i4" || type == "i8" || type == "int" || type == "ui4" ||
        type == "uint")
        return QByteArray(text).toInt();
    if (type == "bool")
        return std::string_view(text) == "true" || std::string_view(text) == "1";
    if (type == "r4" || type == "r8" || type == "decimal")
        return QByteArray(text).toDouble();
    return QString::fromUtf8(text);
}

} // namespace

CustomProperties::CustomProperties(_Presentation& presentation)
    : m_presentation(presentation)
{
}

pugi::xml_node CustomProperties::item(int number) const
{
    const package::Part* part = m_presentation.package().rootPart().firstTarget("/custom-properties");
    // For number 3 the loop takes two steps, to the third child. Beyond the last child pugixml
    // returns a null node, which ends the walk.
    pugi::xml_node found = part && number >= 1 ? part->root().first_child() : pugi::xml_node();
    while (found && --number > 0)
        found = found.next_sibling();
    return found;
}

int CustomProperties::count() const
{
    int count = 0;
    while (item(count + 1))
        ++count;
    return count;
}

QString CustomProperties::name(int number) const
{
    return QString::fromUtf8(item(number).attribute("name").value());
}

QVariant CustomProperties::value(int number) const
{
    const pugi::xml_node property = item(number);
    return property ? read(property.first_child()) : QVariant();
}

CustomProperties::Type CustomProperties::type(int number) const
{
    // The type follows from what read made of the value, so an i8 is a Number and a date is Text.
    // Unreadable means that there is no such property.
    switch (value(number).type()) {
    case QVariant::Invalid:
        return Unreadable;
    case QVariant::Int:
        return Number;
    case QVariant::Bool:
        return YesNo;
    case QVariant::Double:
        return Float;
    default:
        return Text;
    }
}

QVariant CustomProperties::value(const QString& name) const
{
    // On an empty list item(1) is null and so is its parent; pugixml allows calls on null nodes,
    // so the search just finds nothing.
    const pugi::xml_node property = findByName(item(1).parent(), name);
    return property ? read(property.first_child()) : QVariant();
}

HRESULT CustomProperties::set(const QString& name, const QVariant& value)
{
    if (m_presentation.isClosed())
        return E_FAIL;
    if (name.isEmpty())
        return E_INVALIDARG;
    // This also catches the removal of a property that doesn't exist, as both values are invalid
    // then, and no part is created for it.
    if (this->value(name) == value)
        return S_FALSE;
    return m_presentation.transactionTool().change([&] {
        package::Journal& journal = m_presentation.journal();
        package::Part& root = m_presentation.package().rootPart();
        package::Part* part = root.firstTarget("/custom-properties");
        if (!part) {
            part = &journal.addPart(QStringLiteral("/docProps/custom.xml"), content::customProperties, emptyList);
            journal.addRelationship(root, relation::customProperties, *part);
        }
        const pugi::xml_node list = part->root();
        if (pugi::xml_node old = findByName(list, name))
            journal.remove(old);
        if (!value.isValid())
            return S_OK;

        // With no other property the new id is 2; beside 2 and 5 it is 6, as gaps are not filled.
        int last = firstPropertyId - 1;
        for (pugi::xml_node property : list.children())
            last = std::max(last, property.attribute("pid").as_int());
        // The new element takes the prefix of the list. For "op:Properties" that is "op:"; for
        // "Properties" find returns npos, and npos + 1 wraps to 0, which leaves the prefix empty.
        const std::string prefix = std::string(list.name()).substr(0, std::string_view(list.name()).find(':') + 1);
        const pugi::xml_node property = journal.insert(list, (prefix + "property").c_str());
        journal.setAttribute(property, "fmtid", userDefined);
        journal.setAttribute(property, "pid", static_cast<long long>(last + 1));
        journal.setAttribute(property, "name", name.toStdString());
        const bool isWhole = value.type() == QVariant::Int;
        // Values of other types, a long long for instance, are written as text and come back as
        // such.
        const char* type = value.type() == QVariant::Bool     ? "vt:bool"
                           : isWhole                          ? "vt:i4"
                           : value.type() == QVariant::Double ? "vt:r8"
                                                              : "vt:lpwstr";
        journal.setText(journal.insert(property, type), value.toString().toStdString());
        return S_OK;
    });
}
