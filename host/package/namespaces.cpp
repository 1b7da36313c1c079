/*
 * Gives every namespace one prefix for the whole process when a tree is read, and puts the
 * declarations back when it is written. On reading, useOwnPrefixes leaves a tree alone if its
 * declarations fit already; otherwise Renamer walks down it with a stack of bindings and turns
 * strict addresses into transitional ones. On writing, Prefixes collects what the tree uses but
 * doesn't declare, and addDeclarations puts that on a copy, so the tree in memory doesn't change.
 * Both directions share one registry, which learns new namespaces while reading and keeps them
 * until the process ends. It has no lock, so calls must not overlap on several threads.
 */
#include "host/package/namespaces.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <unordered_map>
#include <vector>

namespace package
{

namespace
{

// Decides whether a prefix goes into mc:Ignorable on writing; a prefix that isn't in the table
// counts as an Extension.
enum class Kind {
    Base,      // every reader of the format knows it
    Extension, // readers may not know it: has to be listed as ignorable where it stands in the open
};

// One row ties our prefix to the transitional address, which is the form kept in memory. A null
// "strict" means that the address is written unchanged in both forms.
struct Known {
    const char* prefix;
    const char* address;
    const char* strict; // the strict form's address, where there is one
    Kind kind;
};

// Prefixes and addresses both have to be unique here: the registry fills its maps with emplace, so
// a second row with the same key would be passed over without a word.
constexpr Known knownNamespaces[] = {
    {"a", "http://schemas.openxmlformats.org/drawingml/2006/main", "http://purl.oclc.org/ooxml/drawingml/main",
     Kind::Base},
    {"r", "http://schemas.openxmlformats.org/officeDocument/2006/relationships",
     "http://purl.oclc.org/ooxml/officeDocument/relationships", Kind::Base},
    {"p", "http://schemas.openxmlformats.org/presentationml/2006/main",
     "http://purl.oclc.org/ooxml/presentationml/main", Kind::Base},
    {"c", "http://schemas.openxmlformats.org/drawingml/2006/chart", "http://purl.oclc.org/ooxml/drawingml/chart",
     Kind::Base},
    {"cdr", "http://schemas.openxmlformats.org/drawingml/2006/chartDrawing",
     "http://purl.oclc.org/ooxml/drawingml/chartDrawing", Kind::Base},
    {"dgm", "http://schemas.openxmlformats.org/drawingml/2006/diagram", "http://purl.oclc.org/ooxml/drawingml/diagram",
     Kind::Base},
    {"pic", "http://schemas.openxmlformats.org/drawingml/2006/picture", "http://purl.oclc.org/ooxml/drawingml/picture",
     Kind::Base},
    {"lc", "http://schemas.openxmlformats.org/drawingml/2006/lockedCanvas",
     "http://purl.oclc.org/ooxml/drawingml/lockedCanvas", Kind::Base},
    {"m", "http://schemas.openxmlformats.org/officeDocument/2006/math",
     "http://purl.oclc.org/ooxml/officeDocument/math", Kind::Base},
    {"ep", "http://schemas.openxmlformats.org/officeDocument/2006/extended-properties",
     "http://purl.oclc.org/ooxml/officeDocument/extendedProperties", Kind::Base},
    {"vt", "http://schemas.openxmlformats.org/officeDocument/2006/docPropsVTypes",
     "http://purl.oclc.org/ooxml/officeDocument/docPropsVTypes", Kind::Base},
    {"cusp", "http://schemas.openxmlformats.org/officeDocument/2006/custom-properties",
     "http://purl.oclc.org/ooxml/officeDocument/customProperties", Kind::Base},
    {"ds", "http://schemas.openxmlformats.org/officeDocument/2006/customXml",
     "http://purl.oclc.org/ooxml/officeDocument/customXml", Kind::Base},
    {"mc", "http://schemas.openxmlformats.org/markup-compatibility/2006", nullptr, Kind::Base},
    {"cp", "http://schemas.openxmlformats.org/package/2006/metadata/core-properties", nullptr, Kind::Base},
    {"dc", "http://purl.org/dc/elements/1.1/", nullptr, Kind::Base},
    {"dcterms", "http://purl.org/dc/terms/", nullptr, Kind::Base},
    {"dcmitype", "http://purl.org/dc/dcmitype/", nullptr, Kind::Base},
    {"xsi", "http://www.w3.org/2001/XMLSchema-instance", nullptr, Kind::Base},
    {"v", "urn:schemas-microsoft-com:vml", nullptr, Kind::Base},
    {"o", "urn:schemas-microsoft-com:office:office", nullptr, Kind::Base},
    {"ax", "http://schemas.microsoft.com/office/2006/activeX", nullptr, Kind::Base},
    {"p14", "http://schemas.microsoft.com/office/powerpoint/2010/main", nullptr, Kind::Extension},
    {"p15", "http://schemas.microsoft.com/office/powerpoint/2012/main", nullptr, Kind::Extension},
    {"p159", "http://schemas.microsoft.com/office/powerpoint/2015/09/main", nullptr, Kind::Extension},
    {"p188", "http://schemas.microsoft.com/office/powerpoint/2018/8/main", nullptr, Kind::Extension},
    {"a14", "http://schemas.microsoft.com/office/drawing/2010/main", nullptr, Kind::Extension},
    {"a15", "http://schemas.microsoft.com/office/drawing/2012/main", nullptr, Kind::Extension},
    {"a16", "http://schemas.microsoft.com/office/drawing/2014/main", nullptr, Kind::Extension},
    {"asvg", "http://schemas.microsoft.com/office/drawing/2016/SVG/main", nullptr, Kind::Extension},
    {"c14", "http://schemas.microsoft.com/office/drawing/2007/8/2/chart", nullptr, Kind::Extension},
    {"c15", "http://schemas.microsoft.com/office/drawing/2012/chart", nullptr, Kind::Extension},
    {"c16", "http://schemas.microsoft.com/office/drawing/2014/chart", nullptr, Kind::Extension},
    {"cx", "http://schemas.microsoft.com/office/drawing/2014/chartex", nullptr, Kind::Extension},
    {"dsp", "http://schemas.microsoft.com/office/drawing/2008/diagram", nullptr, Kind::Extension},
    {"thm15", "http://schemas.microsoft.com/office/thememl/2012/main", nullptr, Kind::Extension},
};

// What a Choice may require for us to read it.
constexpr std::string_view readableRequirements[] = {"a",   "p",   "r",   "c",   "p14", "p15",
                                                     "a14", "a15", "a16", "c14", "asvg"};

constexpr std::string_view declaration = "xmlns";

// "p:sld" gives "p", and "sld" gives an empty text. The answer points into the name it was given
// and must not outlive it.
std::string_view prefixOf(std::string_view name)
{
    const size_t colon = name.find(':');
    return colon == std::string_view::npos ? std::string_view() : name.substr(0, colon);
}

// "p" for xmlns:p, an empty text for xmlns; null data for other attributes.
std::string_view declaredPrefix(std::string_view attribute)
{
    // A name shorter than "xmlns" is no problem: substr from 0 just gives what there is, and the
    // comparison fails.
    if (attribute.substr(0, declaration.size()) != declaration)
        return {};
    // The empty text at the end of "xmlns" still has a data pointer, and that alone tells a
    // default declaration from no declaration. Callers therefore have to test data(), not empty().
    if (attribute.size() == declaration.size())
        return attribute.substr(declaration.size());
    // The colon is checked so that a name such as "xmlnsfoo" isn't taken for a declaration.
    return attribute[declaration.size()] == ':' ? attribute.substr(declaration.size() + 1) : std::string_view();
}

std::string declarationOf(std::string_view prefix)
{
    return std::string(declaration).append(":").append(prefix);
}

// All prefixes in use. One that a file brings along is kept when it is free, so that most files need no renaming.
class Registry
{
public:
    // The table goes in before any file is read, so its prefixes can't be taken by a file that
    // uses them for something else.
    Registry()
    {
        for (const Known& known : knownNamespaces) {
            m_prefixes.emplace(known.address, known.prefix);
            m_addresses.emplace(known.prefix, known.address);
            // Both directions are filled from the same row, so an address turned transitional on
            // reading can be turned back on writing.
            if (known.strict) {
                m_transitional.emplace(known.strict, known.address);
                m_strict.emplace(known.address, known.strict);
            }
        }
        // XML itself reserves this prefix and it needs no declaration. It is entered here so that
        // no other namespace can be given it.
        m_addresses.emplace("xml", "http://www.w3.org/XML/1998/namespace");
        m_prefixes.emplace("http://www.w3.org/XML/1998/namespace", "xml");
    }

    // A known address answers its prefix whatever is wanted. A new one gets the wanted prefix if
    // that is free, else the next free number: a file that binds "p" to an unknown address gets
    // "ns1", or "ns2" if "ns1" is taken as well. The entry stays, so later files get the same
    // answer. The reference stays good when the map grows, as unordered_map doesn't move its
    // elements.
    const std::string& prefix(const std::string& address, std::string_view wanted)
    {
        const auto found = m_prefixes.find(address);
        if (found != m_prefixes.end())
            return found->second;
        std::string prefix(wanted);
        while (prefix.empty() || m_addresses.count(prefix))
            prefix = "ns" + std::to_string(++m_counter);
        m_addresses.emplace(prefix, address);
        return m_prefixes.emplace(address, prefix).first->second;
    }

    // These three answer null for a text that isn't entered; unlike prefix(), they never add
    // anything.
    const std::string* address(const std::string& prefix) const { return find(m_addresses, prefix); }
    const std::string* transitional(const std::string& address) const { return find(m_transitional, address); }
    const std::string* strict(const std::string& address) const { return find(m_strict, address); }

private:
    using Texts = std::unordered_map<std::string, std::string>;

    static const std::string* find(const Texts& texts, const std::string& key)
    {
        const auto found = texts.find(key);
        return found == texts.end() ? nullptr : &found->second;
    }

    Texts m_prefixes;  // by address
    Texts m_addresses; // by prefix
    Texts m_transitional;
    Texts m_strict;
    int m_counter = 0;
};

// Built at the first call, so it is ready even if that call comes from another static object's
// constructor.
Registry& registry()
{
    static Registry instance;
    return instance;
}

// A prefix outside the table came with some file, so other readers can't be expected to know it
// either: "p14" and "ns1" are extensions, "a" is not.
bool isExtension(std::string_view prefix)
{
    if (prefix.empty() || prefix == "xml")
        return false;
    const auto known = std::find_if(std::begin(knownNamespaces), std::end(knownNamespaces),
                                    [&](const Known& each) { return prefix == each.prefix; });
    return known == std::end(knownNamespaces) || known->kind == Kind::Extension;
}

// Attributes whose values name prefixes, alone or in front of a name.
bool namesPrefixes(pugi::xml_node node, std::string_view attribute)
{
    // The element is compared by our prefix, so it must have been renamed before its attributes
    // are looked at.
    if (attribute == "Requires")
        return std::strcmp(node.name(), "mc:Choice") == 0;
    // The value is a qualified name such as "dcterms:W3CDTF", which would point nowhere if its
    // prefix were not renamed along.
    if (attribute == "xsi:type")
        return true;
    return attribute == "mc:Ignorable" || attribute == "mc:MustUnderstand" || attribute == "mc:ProcessContent" ||
           attribute == "mc:PreserveElements" || attribute == "mc:PreserveAttributes";
}

// Visits the words between blanks: " a14  p14" gives "a14" and "p14", an empty or blank text gives
// none. The words are views into the text.
template<class Visit>
void forEachWord(std::string_view text, Visit visit)
{
    constexpr std::string_view blanks = " \t\r\n";
    for (size_t start = text.find_first_not_of(blanks); start != std::string_view::npos;) {
        // The last word has no blank behind it; min turns the npos of that search into the end of
        // the text.
        const size_t end = std::min(text.find_first_of(blanks, start), text.size());
        visit(text.substr(start, end - start));
        start = text.find_first_not_of(blanks, end);
    }
}

// --- reading ---

class Renamer
{
public:
    // Set as soon as one declaration with a strict address is met, anywhere in the tree.
    bool sawStrict = false;

    // The order matters. Declarations come first, since an element may use a prefix that it
    // declares itself; then the element's name, since the values of its attributes are judged by
    // it; then the children, which inherit the bindings. Each level of the tree takes one call,
    // hence the header's demand on the depth.
    void rename(pugi::xml_node node)
    {
        const size_t outer = m_scope.size();
        declare(node);
        const std::string name = ownName(node.name(), true);
        if (name != node.name())
            node.set_name(name.c_str());
        for (pugi::xml_attribute attribute : node.attributes())
            renameAttribute(node, attribute);
        for (pugi::xml_node child : node.children())
            if (child.type() == pugi::node_element)
                rename(child);
        // Bindings made by this node end with it, so that its siblings don't see them.
        m_scope.resize(outer);
    }

private:
    // "written" is the file's prefix, empty for the default namespace. "own" is ours, empty where
    // xmlns="" takes the default away.
    struct Binding {
        std::string written;
        std::string own;
    };

    void declare(pugi::xml_node node)
    {
        for (pugi::xml_attribute attribute = node.first_attribute(); attribute;) {
            // Fetched beforehand, as the attribute may be removed below.
            const pugi::xml_attribute next = attribute.next_attribute();
            const std::string_view written = declaredPrefix(attribute.name());
            if (written.data()) {
                // "written" points into the attribute's name. bind stores a copy of it, which has
                // to happen before write changes that name.
                const std::string own = bind(written, attribute.value());
                // Two prefixes for one namespace become one; the declaration that takes all prefixes away goes too.
                const std::string name = declarationOf(own);
                // Only an earlier attribute of that name is a true double. A later one still waits
                // for its own turn: with xmlns:x and then xmlns:p for the same address, x becomes
                // xmlns:p first, and the second is removed when the loop gets to it. Where two
                // prefixes are swapped, the later one gets another name instead.
                const pugi::xml_attribute same = node.attribute(name.c_str());
                if (own.empty() || (same && same != attribute && isBefore(same, attribute)))
                    node.remove_attribute(attribute);
                else
                    write(attribute, name, *registry().address(own));
            }
            attribute = next;
        }
    }

    // Walks the list from "first" onwards. An attribute counts as before itself, so the caller has
    // to rule that case out.
    static bool isBefore(pugi::xml_attribute first, pugi::xml_attribute second)
    {
        for (; first; first = first.next_attribute())
            if (first == second)
                return true;
        return false;
    }

    // Texts that are right already are not set again, which spares the tree new memory for them.
    static void write(pugi::xml_attribute attribute, const std::string& name, const std::string& value)
    {
        if (name != attribute.name())
            attribute.set_name(name.c_str());
        if (value != attribute.value())
            attribute.set_value(value.c_str());
    }

    // A strict address is exchanged before the registry is asked; otherwise it would be entered as
    // a namespace of its own and get another prefix than its transitional twin.
    std::string bind(std::string_view written, std::string address)
    {
        if (const std::string* transitional = registry().transitional(address)) {
            sawStrict = true;
            address = *transitional;
        }
        const std::string own = address.empty() ? std::string() : registry().prefix(address, written);
        // An empty address is pushed too: it has to hide a default namespace declared further out.
        m_scope.push_back({std::string(written), own});
        return own;
    }

    std::string ownPrefix(std::string_view written) const
    {
        // Searched from the end, so that the innermost declaration of a prefix wins, as XML
        // demands.
        for (auto binding = m_scope.rbegin(); binding != m_scope.rend(); ++binding)
            if (binding->written == written)
                return binding->own;
        return std::string(written); // "xml", or never declared
    }

    // With a default namespace bound to "p", the element "sld" becomes "p:sld". An attribute
    // without prefix is in no namespace, whatever the default is, so it is passed with
    // takesDefault false and keeps its name.
    std::string ownName(std::string_view name, bool takesDefault) const
    {
        const std::string_view written = prefixOf(name);
        if (written.empty() && !takesDefault)
            return std::string(name);
        const std::string own = ownPrefix(written);
        const std::string_view local = written.empty() ? name : name.substr(written.size() + 1);
        return own.empty() ? std::string(local) : own + ":" + std::string(local);
    }

    void renameAttribute(pugi::xml_node node, pugi::xml_attribute attribute) const
    {
        // Declarations were dealt with in declare; their names must not go through the bindings
        // again.
        if (declaredPrefix(attribute.name()).data())
            return;
        const std::string name = ownName(attribute.name(), false);
        write(attribute, name, ownValue(node, name, attribute.value()));
    }

    // Expects the attribute's name and the node's name with our prefixes already.
    std::string ownValue(pugi::xml_node node, const std::string& name, const char* value) const
    {
        // This value is a namespace address and not a prefix, yet it differs between the two forms
        // just like a declaration.
        if (name == "uri" && std::strcmp(node.name(), "a:graphicData") == 0)
            return transitionalAddress(QString::fromUtf8(value)).toStdString();
        if (!namesPrefixes(node, name))
            return value;
        std::string own;
        // A word without a colon is a prefix by itself, as in Requires="p14"; one with a colon is
        // a name, of which only the front is exchanged. Words are joined again with single blanks.
        forEachWord(value, [&](std::string_view word) {
            if (!own.empty())
                own += ' ';
            own += word.find(':') == std::string_view::npos ? ownPrefix(word) : ownName(word, false);
        });
        return own;
    }

    // A stack of all bindings from the top of the tree down to the current node, the innermost
    // last.
    std::vector<Binding> m_scope;
};

// Nearly all declarations are these, and they are told without making texts.
bool isKnown(std::string_view prefix, const char* address)
{
    // Compares with transitional addresses only, so a strict one is never "known" and goes on to
    // the closer test.
    return std::any_of(std::begin(knownNamespaces), std::end(knownNamespaces), [&](const Known& known) {
        return prefix == known.prefix && std::strcmp(address, known.address) == 0;
    });
}

// True when no declaration in the tree needs a change. A negative count matches no root, so the
// whole tree is searched then.
bool hasOwnPrefixes(pugi::xml_node root, int declarations)
{
    const auto isForeign = [](pugi::xml_node node) {
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view prefix = declaredPrefix(attribute.name());
            if (!prefix.data() || isKnown(prefix, attribute.value()))
                continue;
            // The strict test has to come before the call of prefix, which enters addresses it
            // doesn't know. A new namespace whose prefix is free is thereby accepted as it stands,
            // and the tree needs no renaming for it.
            if (prefix.empty() || registry().transitional(attribute.value()) ||
                registry().prefix(attribute.value(), prefix) != prefix)
                return true;
        }
        return false;
    };
    // The root is asked separately because find_node looks only at the nodes below it.
    if (isForeign(root))
        return false;
    int atRoot = 0;
    for (const pugi::xml_attribute attribute : root.attributes())
        atRoot += declaredPrefix(attribute.name()).data() != nullptr;
    // If the file has 5 declarations and all 5 are at the root, there can be none further down and
    // the search is spared.
    return atRoot == declarations || !root.find_node(isForeign);
}

// --- writing ---

// An extension's own places need no mark: readers that don't know it skip them as a whole.
bool standsInTheOpen(pugi::xml_node node)
{
    // Starts with the node itself, so a Choice or an ext isn't in the open either.
    for (; node; node = node.parent()) {
        const std::string_view name = node.name();
        // The name alone is not enough: a:ext is also the element that holds a shape's size, and
        // that one has no "uri".
        if (name == "mc:Choice" || (name.size() > 4 && name.substr(name.size() - 4) == ":ext" && node.attribute("uri")))
            return false;
    }
    return true;
}

// Collects in one walk which prefixes are used without a declaration and which have to be marked
// as ignorable. The lists hold views into the tree's own texts, so the tree must stay unchanged as
// long as this object is in use.
class Prefixes
{
public:
    // If the root itself belongs to an extension, or has no prefix, nothing is marked: a reader
    // that ignored the root's namespace would have nothing left to read.
    explicit Prefixes(pugi::xml_node root)
        : m_root(root)
        , m_ofExtension(isExtension(prefixOf(root.name())) || prefixOf(root.name()).empty())
    {
        for (pugi::xml_attribute attribute : root.attributes())
            if (const std::string_view prefix = declaredPrefix(attribute.name()); prefix.data())
                m_declared.push_back(prefix);
        // Prefixes that the file lists already are remembered, so that they aren't added twice.
        forEachWord(root.attribute("mc:Ignorable").value(),
                    [&](std::string_view prefix) { m_ignorable.push_back(prefix); });
        visit(root);
        // The visitor answers false each time, as find_node would stop at the first true.
        root.find_node([this](pugi::xml_node node) { return visit(node), false; });
    }

    // In the order of first use, each prefix once.
    std::vector<std::string_view> undeclared;
    std::vector<std::string_view> toIgnore;

private:
    static bool contains(const std::vector<std::string_view>& list, std::string_view prefix)
    {
        return std::find(list.begin(), list.end(), prefix) != list.end();
    }

    void visit(pugi::xml_node node)
    {
        use(node, prefixOf(node.name()), true);
        for (pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            // A declaration is not a use; counting it would keep "xmlns" itself in the list of
            // prefixes to declare.
            if (declaredPrefix(name).data())
                continue;
            use(node, prefixOf(name), true);
            if (namesPrefixes(node, name))
                forEachWord(attribute.value(), [&](std::string_view word) {
                    // A prefix that is only named in a value has to be declared too, but no
                    // element or attribute of it stands there to be ignored, hence false.
                    use(node, word.find(':') == std::string_view::npos ? word : prefixOf(word), false);
                });
        }
    }

    void use(pugi::xml_node node, std::string_view prefix, bool asName)
    {
        if (prefix.empty() || prefix == "xml")
            return;
        // The short lists are asked first; the climb through the tree is made only for a prefix
        // that neither of them has.
        if (!contains(m_declared, prefix) && !contains(undeclared, prefix) && !isDeclaredAbove(node, prefix))
            undeclared.push_back(prefix);
        if (asName && !m_ofExtension && !contains(m_ignorable, prefix) && isExtension(prefix) &&
            !contains(toIgnore, prefix) && standsInTheOpen(node))
            toIgnore.push_back(prefix);
    }

    // Looks from the node itself up to just below the root, whose declarations are in m_declared
    // already.
    bool isDeclaredAbove(pugi::xml_node node, std::string_view prefix) const
    {
        const std::string name = declarationOf(prefix);
        for (; node && node != m_root; node = node.parent())
            if (node.attribute(name.c_str()))
                return true;
        return false;
    }

    pugi::xml_node m_root;
    bool m_ofExtension;
    std::vector<std::string_view> m_declared;
    std::vector<std::string_view> m_ignorable;
};

// pugixml hands over its output in pieces, which are appended one after the other. The array is
// only referred to and has to outlive the writer.
class ByteWriter : public pugi::xml_writer
{
public:
    explicit ByteWriter(QByteArray& bytes)
        : m_bytes(bytes)
    {
    }
    void write(const void* data, size_t size) override
    {
        m_bytes.append(static_cast<const char*>(data), static_cast<int>(size));
    }

private:
    QByteArray& m_bytes;
};

// Changes the tree in place, so it must get a copy. Names stay as they are, since only addresses
// differ between the forms; an address without a strict twin stays too.
void turnStrict(pugi::xml_node node)
{
    const auto turn = [](pugi::xml_attribute attribute) {
        if (const std::string* strict = registry().strict(attribute.value()))
            attribute.set_value(strict->c_str());
    };
    for (pugi::xml_attribute attribute : node.attributes())
        if (declaredPrefix(attribute.name()).data())
            turn(attribute);
    // Without a "uri" this does nothing: pugixml ignores set_value on an attribute that isn't
    // there.
    if (std::strcmp(node.name(), "a:graphicData") == 0)
        node.attribute("uri").set_value(
            strictAddress(QString::fromUtf8(node.attribute("uri").value())).toUtf8().constData());
    for (pugi::xml_node child : node.children())
        turnStrict(child);
}

// "head" needs the root's attributes already, so that an existing list is extended and not
// replaced: "p14" with a new "a14" becomes "p14 a14".
void addDeclarations(pugi::xml_node head, const Prefixes& prefixes)
{
    std::string ignorable = head.attribute("mc:Ignorable").value();
    for (std::string_view prefix : prefixes.toIgnore)
        ignorable.append(ignorable.empty() ? "" : " ").append(prefix);
    // mc:Ignorable has a prefix itself, which the tree may not have used so far. It is added once
    // only.
    std::vector<std::string_view> undeclared = prefixes.undeclared;
    if (!prefixes.toIgnore.empty() && !head.attribute("xmlns:mc") &&
        std::find(undeclared.begin(), undeclared.end(), "mc") == undeclared.end())
        undeclared.push_back("mc");

    // Each one is put in front, so going backwards keeps the order: from "p", "a" comes xmlns:p,
    // then xmlns:a, then the other attributes. A prefix that the registry doesn't know has no
    // address and is left out.
    for (auto prefix = undeclared.rbegin(); prefix != undeclared.rend(); ++prefix)
        if (const std::string* address = registry().address(std::string(*prefix)))
            head.prepend_attribute(declarationOf(*prefix).c_str()).set_value(address->c_str());
    if (prefixes.toIgnore.empty())
        return;
    pugi::xml_attribute list = head.attribute("mc:Ignorable");
    if (!list)
        list = head.append_attribute("mc:Ignorable");
    list.set_value(ignorable.c_str());
}

} // namespace

bool useOwnPrefixes(pugi::xml_node root, int declarations)
{
    // Such a tree can't be strict, as a single strict address makes hasOwnPrefixes answer false.
    if (hasOwnPrefixes(root, declarations))
        return false;
    Renamer renamer;
    renamer.rename(root);
    return renamer.sawStrict;
}

QByteArray writeXml(pugi::xml_node root, bool strict)
{
    QByteArray bytes("<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\r\n");
    ByteWriter writer(bytes);
    // Made from the whole tree before anything is copied: the short head used below has no
    // children whose prefixes could be found.
    const Prefixes prefixes(root);

    pugi::xml_document copy;
    // Addresses may have to change at any depth here, so the whole tree is copied. The
    // declarations must be added before turnStrict, because the registry gives them in their
    // transitional form.
    if (strict) {
        pugi::xml_node head = copy.append_copy(root);
        addDeclarations(head, prefixes);
        turnStrict(head);
        head.print(writer, "", pugi::format_raw, pugi::encoding_utf8);
        return bytes;
    }

    // Only the head is copied, to carry the declarations: the tree itself stays as it is.
    pugi::xml_node head = copy.append_child(root.name());
    for (pugi::xml_attribute attribute : root.attributes())
        head.append_copy(attribute);
    addDeclarations(head, prefixes);
    head.append_child(pugi::node_pcdata).set_value("|");
    QByteArray shell;
    ByteWriter shellWriter(shell);
    head.print(shellWriter, "", pugi::format_raw, pugi::encoding_utf8);
    // The last one is taken because the values of attributes in the start tag may hold the same
    // sign; the end tag can't.
    const int middle = shell.lastIndexOf('|');
    bytes += shell.left(middle);
    // The children go straight into "bytes" behind the start tag, without being copied first.
    for (pugi::xml_node child : root.children())
        child.print(writer, "", pugi::format_raw, pugi::encoding_utf8);
    bytes += shell.mid(middle + 1);
    return bytes;
}

QString transitionalAddress(const QString& address)
{
    // A type or kind is its namespace with a name behind it.
    if (!address.startsWith(QLatin1String("http://purl.oclc.org/ooxml/")))
        return address;
    const int slash = address.lastIndexOf('/');
    // The whole address is tried first, since graphic kinds such as chart are namespaces
    // themselves. A type that ends in relationships/slide isn't in the table, but the text before
    // /slide is: that start is exchanged and /slide put behind it. Other drawing addresses get at
    // least their beginning changed, and what fits nowhere comes back as it was.
    if (const std::string* whole = registry().transitional(address.toStdString()))
        return QString::fromStdString(*whole);
    const std::string* start = registry().transitional(address.left(slash).toStdString());
    return start ? QString::fromStdString(*start) + address.mid(slash)
                 : QString(address).replace(QLatin1String("http://purl.oclc.org/ooxml/drawingml/"),
                                            QLatin1String("http://schemas.openxmlformats.org/drawingml/2006/"));
}

QString strictAddress(const QString& address)
{
    if (const std::string* whole = registry().strict(address.toStdString()))
        return QString::fromStdString(*whole);
    // Without a slash, left(-1) is the whole text, which was just looked up in vain, so "start" is
    // null and mid is not reached.
    const int slash = address.lastIndexOf('/');
    const std::string* start = registry().strict(address.left(slash).toStdString());
    return start ? QString::fromStdString(*start) + address.mid(slash)
                 : QString(address).replace(QLatin1String("http://schemas.openxmlformats.org/drawingml/2006/"),
                                            QLatin1String("http://purl.oclc.org/ooxml/drawingml/"));
}

pugi::xml_node readBranch(pugi::xml_node alternateContent)
{
    const auto isReadable = [](pugi::xml_node choice) {
        bool readable = true;
        // Every word has to be in the list. A Choice with no requirements passes this test. The
        // words are compared by our prefixes, so the tree must have been renamed.
        forEachWord(choice.attribute("Requires").value(), [&](std::string_view prefix) {
            readable = readable && std::find(std::begin(readableRequirements), std::end(readableRequirements),
                                             prefix) != std::end(readableRequirements);
        });
        // Ink and formulas are declared as extensions that we know, but only their pictures can be shown.
        return readable && !choice.find_node([](pugi::xml_node node) {
            return std::strcmp(node.name(), "p:contentPart") == 0 || std::strcmp(node.name(), "p14:contentPart") == 0 ||
                   std::strcmp(node.name(), "a14:m") == 0;
        });
    };
    // The first that can be read wins, even if a later one would fit as well.
    for (pugi::xml_node choice : alternateContent.children("mc:Choice"))
        if (isReadable(choice))
            return choice;
    // A null node when there is no Fallback, so callers have to be ready for that.
    return alternateContent.child("mc:Fallback");
}

} // namespace package
