// Looks, copies and what else other programs put on a shape.
#include "host/document/kpandocopypasteimpl.h"
#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape_p.h"
#include "host/document/shapenode.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <string_view>

drawing::Fill Shape::fill() const
{
    return drawing().fill();
}

HRESULT Shape::setFill(const drawing::Fill& fill)
{
    return drawing().setFill(fill);
}

drawing::Outline Shape::line() const
{
    return drawing().outline();
}

HRESULT Shape::setLine(const drawing::Outline& line)
{
    return drawing().setOutline(line);
}

drawing::Effects Shape::effects() const
{
    return drawing().effects();
}

HRESULT Shape::setEffects(const drawing::Effects& effects)
{
    return drawing().setEffects(effects);
}

// --- formats that are carried from one shape to another ---

namespace
{

// What pickUp takes from one shape and applyPickedUp gives to another. When hasText is false the
// two property sets are empty and the target's text is not touched.
struct PickedUp {
    drawing::Fill fill;
    drawing::Outline line;
    drawing::Effects effects;
    bool hasText = false;
    text::PropertySet characters{text::PropertySet::Kind::Run};
    text::PropertySet paragraph{text::PropertySet::Kind::Paragraph};
};

// One store for the whole process, filled on the first pickUp and replaced by each later one. It
// holds copies, so the source shape may change or go in the meantime.
std::optional<PickedUp>& pickedUp()
{
    static std::optional<PickedUp> formats;
    return formats;
}

// Links and proofing marks belong to the words, not to their look.
text::PropertySet lookOf(text::PropertySet set, std::initializer_list<quint32> ids)
{
    // An id that the set lacks is left out rather than given a default, so applying the look does
    // not overwrite that property.
    text::PropertySet look(set.kind());
    for (quint32 id : ids)
        if (const text::PropertyValue* value = set.find(id))
            look.put(id, *value);
    return look;
}

} // namespace

HRESULT Shape::pickUp() const
{
    if (isFree())
        return E_FAIL;
    PickedUp formats{fill(), line(), effects()};
    if (const text::TextBody* body = drawing().textBody()) {
        using namespace text;
        formats.hasText = true;
        // Only the start of the text is asked. If the first word is bold and the rest is not,
        // applying makes the whole target text bold.
        formats.characters = lookOf(body->runProperties(0),
                                    {RunItalic, RunUnderline, RunStrike, RunSize, RunBold, RunSpacing, RunLatinFace,
                                     RunEastAsianFace, RunComplexFace, RunCapitals, RunFill, RunOutline, RunEffects});
        formats.paragraph =
            lookOf(body->paragraphProperties(0), {ParagraphAlignment, LineSpacing, SpaceBefore, SpaceAfter});
    }
    pickedUp() = std::move(formats);
    return S_OK;
}

// Answers S_FALSE when nothing was picked up yet, which is no error but changes nothing.
HRESULT Shape::applyPickedUp()
{
    if (isFree())
        return E_FAIL;
    if (!pickedUp())
        return S_FALSE;
    return change([&] {
        // The list in the loop is built first, so fill, line and effects have all been tried
        // before the first code is looked at. Only E_FAIL ends the step; other codes count as a
        // format this kind of shape does not have.
        const PickedUp& formats = *pickedUp();
        // Kinds of shapes that have no such format keep what they have.
        for (const HRESULT code : {setFill(formats.fill), setLine(formats.line), setEffects(formats.effects)})
            if (code == E_FAIL)
                return code;
        text::TextBody* body = drawing().textBody();
        if (!body || !formats.hasText)
            return S_OK;
        const HRESULT code = body->apply(formats.characters, 0, body->length());
        return failed(code) ? code : body->apply(formats.paragraph, 0, body->length());
    });
}

// --- copies ---

Shape* Shape::duplicate()
{
    if (isFree() || !takesTags())
        return nullptr;
    // Receives the copy that copyTo makes on the same page; the range held one shape, so its first
    // item is the duplicate.
    ShapeRange copies;
    ShapeRange({this}).copyTo(page(), ShapeRange::KeepLook, &copies);
    return copies.item(1);
}

HRESULT Shape::copy() const
{
    // The cast only serves the range, which holds pointers to shapes that may be changed.
    return isFree() ? E_FAIL : KPandoCopyPasteImpl::copy(ShapeRange({const_cast<Shape*>(this)}));
}

// --- a picture in a placeholder ---

HRESULT Shape::insertPicture(const drawing::PictureAtomPtr& atom)
{
    if (acceptsPicture() != TriTrue)
        return E_FAIL;
    if (!atom || atom->image().isNull())
        return E_INVALIDARG;
    return change([&] {
        // The element turns into that of a picture; the shape itself stays the same one.
        const pugi::xml_node shape = node();
        // Both non-visual elements are looked up by their old names, so this must happen before
        // the renames below. The handles stay with their elements while the names change.
        const pugi::xml_node nonVisual = shapetree::nonVisual(shape);
        // A p:pic has no place for a text body, and its non-visual properties know neither txBox
        // nor noTextEdit. These have to go before the element becomes a picture.
        journal().removeChildren(shape, {"p:txBody"});
        const pugi::xml_node own = nonVisual.child("p:cNvSpPr");
        journal().removeAttribute(own, "txBox");
        if (const pugi::xml_node locks = own.child("a:spLocks")) {
            journal().removeAttribute(locks, "noTextEdit");
            journal().rename(locks, "a:picLocks");
        }
        journal().rename(own, "p:cNvPicPr");
        journal().rename(nonVisual, "p:nvPicPr");
        journal().rename(shape, "p:pic");
        // The schema wants p:blipFill between p:nvPicPr and p:spPr, hence the insertion before
        // p:spPr. It is still empty here; setPicID comes next and cropToFill last, since it needs
        // the picture to be there.
        journal().insert(shape, "p:blipFill", shape.child("p:spPr"));
        if (HRESULT code = drawing().setPicID(atom); failed(code))
            return code;
        return picture().cropToFill();
    });
}

// --- texts that other programs leave on a shape ---

namespace
{

// Compared with the uri of each p:ext, so entries of other programs in the same list are passed
// over.
constexpr const char* dataExtension = "{6E2C7A51-0B8F-4D0C-9A43-51D7C2F0B6E4}";

// Finds the first entry with exactly this name, compared as UTF-8 bytes, so case matters. A
// missing list simply gives no rounds of the loop, and the result is then a null node.
pugi::xml_node findData(pugi::xml_node shape, const QByteArray& name)
{
    for (pugi::xml_node extension : shapenode::applicationProperties(shape).child("p:extLst").children("p:ext"))
        if (std::string_view(extension.attribute("uri").value()) == dataExtension)
            for (pugi::xml_node data : extension.children())
                if (name == data.attribute("name").value())
                    return data;
    return {};
}

} // namespace

QString Shape::extData(const QString& name) const
{
    // A null node yields an empty value, so an unknown name reads the same as one stored with an
    // empty text.
    return isFree() ? QString() : QString::fromUtf8(findData(node(), name.toUtf8()).attribute("value").value());
}

QStringList Shape::extDataNames() const
{
    QStringList names;
    if (!isFree())
        for (pugi::xml_node extension : shapenode::applicationProperties(node()).child("p:extLst").children("p:ext"))
            if (std::string_view(extension.attribute("uri").value()) == dataExtension)
                for (pugi::xml_node data : extension.children())
                    names.append(QString::fromUtf8(data.attribute("name").value()));
    return names;
}

HRESULT Shape::addExtData(const QString& name, const QString& value)
{
    if (!isFree() && !takesTags())
        return E_NOTIMPL;
    return change([&] {
        const package::Journal::AllBranches keep(journal()); // only we read them
        // A name that exists already gets its value replaced; otherwise an extension with a single
        // entry is added for it.
        pugi::xml_node data = findData(node(), name.toUtf8());
        if (!data) {
            const pugi::xml_node list = journal().ensure(shapenode::applicationProperties(node()), "p:extLst");
            const pugi::xml_node extension =
                journal().insertXml(list, std::string("<p:ext uri=\"") + dataExtension +
                                              "\"><pando:data xmlns:pando=\"urn:pando:shape-data\"/></p:ext>");
            data = extension.first_child();
            // Set as an attribute and not joined into the XML text above, so quotes or ampersands
            // in a name cannot break the markup.
            journal().setAttribute(data, "name", name.toStdString());
        }
        journal().setAttribute(data, "value", value.toStdString());
        return S_OK;
    });
}
