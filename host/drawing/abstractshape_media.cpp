// Pictures, sound and film of a shape.
#include "host/animation/shapeanimation.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/package/legacydrawing.h"

#include <string_view>

namespace drawing
{

namespace
{

// Values that mediaType returns and setMedia takes. NoMedia is an answer only: setMedia refuses
// it, and 1 as well.
enum MediaKind : int { NoMedia = -1, Video = 0, Sound = 2 };

// media() tries these in order, so a film link comes before a sound link, and removeMedia clears
// them all. mediaType spells the same names out itself, so a new name has to be added there too.
const char* const mediaElements[] = {"a:videoFile", "a:quickTimeFile", "a:audioFile", "a:wavAudioFile", "a:audioCd"};
constexpr const char* mediaExtension = "{DAA4B4D4-6D71-4841-9C94-3DE7FCFB9230}";
const QString mediaRelation = "http://schemas.microsoft.com/office/2007/relationships/media";
const QString relations = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";

bool isNamed(pugi::xml_node node, std::string_view name)
{
    return name == node.name();
}

// The uri is compared exactly, case included. Without the list or the entry the result is a null
// node, on which further child and attribute lookups give null again.
pugi::xml_node extensionOf(pugi::xml_node holder, std::string_view uri)
{
    for (pugi::xml_node extension : holder.child("p:extLst").children("p:ext"))
        if (uri == extension.attribute("uri").value())
            return extension;
    return {};
}

// Relationship ids that the element and what is below it use.
void collectLinks(pugi::xml_node node, QSet<QString>& ids)
{
    struct Walker : pugi::xml_tree_walker {
        QSet<QString>& ids;
        explicit Walker(QSet<QString>& ids)
            : ids(ids)
        {
        }
        bool for_each(pugi::xml_node& below) override
        {
            for (pugi::xml_attribute attribute : below.attributes())
                if (std::string_view(attribute.name()).substr(0, 2) == "r:")
                    ids.insert(QString::fromUtf8(attribute.value()));
            return true;
        }
    } walker(ids);
    node.traverse(walker);
    // pugixml's traverse visits the nodes below but not the starting one, whose own r:link would
    // be lost without this call.
    walker.for_each(node);
}

struct MediaFormat {
    const char* suffix;
    const char* contentType;
};

// Goes by the leading bytes; type decides where a container holds sound or film alike. Bytes with
// "ftyp" at 4 and "isom" at 8 become mp4, as audio/mp4 for Sound and video/mp4 for Video. Unknown
// data is not refused but labelled mp3 or mp4 by type.
MediaFormat formatOf(const QByteArray& bytes, int type)
{
    // mid gives a shorter array near the end of the data, so short input fails the comparison and
    // falls through to the default.
    const auto has = [&](int at, const char* mark) { return bytes.mid(at, int(qstrlen(mark))) == mark; };
    if (has(4, "ftyp"))
        return has(8, "M4A")  ? MediaFormat{"m4a", "audio/mp4"}
               : has(8, "qt") ? MediaFormat{"mov", "video/quicktime"}
                              : MediaFormat{"mp4", type == Sound ? "audio/mp4" : "video/mp4"};
    if (has(0, "RIFF"))
        return has(8, "AVI") ? MediaFormat{"avi", "video/x-msvideo"} : MediaFormat{"wav", "audio/x-wav"};
    if (has(0, "ID3") || has(0, "\xFF\xFB"))
        return {"mp3", "audio/mpeg"};
    if (has(0, "\x30\x26\xB2\x75"))
        return type == Sound ? MediaFormat{"wma", "audio/x-ms-wma"} : MediaFormat{"wmv", "video/x-ms-wmv"};
    return type == Sound ? MediaFormat{"mp3", "audio/mpeg"} : MediaFormat{"mp4", "video/mp4"};
}

} // namespace

// --- pictures ---

namespace
{

// Where the shape's picture is written; for all but picture shapes that is its fill.
pugi::xml_node pictureHolder(const Shape& shape)
{
    return std::string_view(shape.node().name()) == "p:pic" ? shape.node() : shapenode::properties(shape.node());
}

} // namespace

Fill AbstractShape::picture() const
{
    if (isFree())
        return {};
    if (!isPicture()) {
        const Fill fill = this->fill();
        return fill.kind() == FillType::Picture ? fill : Fill();
    }
    const pugi::xml_node element = Fill::elementIn(m_api.node());
    return element ? Fill::fromElement(element, m_api.part()) : Fill();
}

HRESULT AbstractShape::setPicture(const Fill& fill)
{
    if (isFree())
        return E_FAIL;
    if (fill.kind() != FillType::Picture)
        return E_INVALIDARG;
    if (!isPicture())
        return setFill(fill);
    if (fill == picture())
        return S_OK;
    return m_api.change([&] {
        m_api.journal().ensure(m_api.node(), "p:blipFill"); // fills of other shapes have another name
        fill.writeTo(m_api.journal(), *m_api.part(), pictureHolder(m_api));
        return S_OK;
    });
}

// Swaps the picture but keeps the rest of the fill, colour effects included, since Blip::setSvg
// touches just the two atoms.
HRESULT AbstractShape::setPicID(const PictureAtomPtr& atom)
{
    if (isFree())
        return E_FAIL;
    if (!atom)
        return E_POINTER;
    Fill fill = picture();
    if (!fill)
        fill = Fill::picture(atom);
    Blip blip = fill.blip();
    // A drawing needs a raster beside it, so one is made from its image. For other pictures the
    // null source clears an earlier drawing, which would otherwise stay as the SVG of a picture it
    // does not match.
    blip.setSvg(atom->type() == PictureAtom::Svg ? Svg(atom, PictureAtom::fromImage(atom->image().toImage()))
                                                 : Svg(nullptr, atom));
    fill.setBlip(blip);
    return setPicture(fill);
}

PictureAtomPtr AbstractShape::storedPicture() const
{
    // Formulas and web shapes are read as the picture shapes that the file has for them.
    const pugi::xml_node frame = isFree() ? pugi::xml_node() : m_api.node();
    if (!isNamed(frame, "p:graphicFrame"))
        return nullptr;
    const pugi::xml_node object = shapenode::embeddedObject(frame);
    const pugi::xml_node place = object ? object : shapetree::placeOf(frame);
    const pugi::xml_node blip = place.find_node([](pugi::xml_node node) { return isNamed(node, "a:blip"); });
    // A blip found here settles the answer even if its picture cannot be resolved; the legacy
    // drawing is asked only when there is no blip. Without an object the spid is empty and null is
    // returned.
    if (blip)
        return Blip::fromElement(blip, m_api.part()).blipAtom();
    const QString legacyId = QString::fromUtf8(object.attribute("spid").value());
    const package::Part* image = legacyId.isEmpty() ? nullptr : package::LegacyDrawing(*m_api.part()).picture(legacyId);
    return image ? PictureAtom::fromData(image->bytes()) : nullptr;
}

bool AbstractShape::hasSvg() const
{
    if (isFree())
        return false;
    const pugi::xml_node fill = Fill::elementIn(pictureHolder(m_api));
    return fill.child("a:blip").find_node(
        [](pugi::xml_node node) { return std::string_view(node.name()) == "asvg:svgBlip"; });
}

Svg AbstractShape::svg() const
{
    // Blip::svg() also carries the raster of a plain picture, so hasSvg is asked first to return
    // an Svg with both atoms null.
    return hasSvg() ? picture().blip().svg() : Svg();
}

HRESULT AbstractShape::setSvg(const Svg& svg)
{
    if (isFree())
        return E_FAIL;
    if (svg.isNull())
        return E_POINTER;
    Fill fill = picture();
    if (!fill)
        fill = Fill::picture(svg.getLatestBilpAtom());
    Blip blip = fill.blip();
    blip.setSvg(svg);
    fill.setBlip(blip);
    return setPicture(fill);
}

// --- media ---

int AbstractShape::mediaType() const
{
    // A free shape gives a null holder, which ends in NoMedia. Film is tested first, so a shape
    // with both kinds counts as Video.
    const pugi::xml_node holder = isFree() ? pugi::xml_node() : shapenode::applicationProperties(m_api.node());
    if (holder.child("a:videoFile") || holder.child("a:quickTimeFile"))
        return Video;
    return holder.child("a:audioFile") || holder.child("a:wavAudioFile") || holder.child("a:audioCd") ? Sound : NoMedia;
}

bool AbstractShape::hasMedia() const
{
    return mediaType() != NoMedia;
}

QByteArray AbstractShape::media() const
{
    if (!hasMedia())
        return {};
    const pugi::xml_node holder = shapenode::applicationProperties(m_api.node());
    const package::Part* part = m_api.part();
    // The embedded copy wins over the links in the other elements, which are tried in turn until
    // one leads to a part. Empty bytes can therefore mean no media or a link to no part; hasMedia
    // tells the two apart.
    const pugi::xml_node embedded = extensionOf(holder, mediaExtension).child("p14:media");
    const package::Part* found = part->target(QString::fromUtf8(embedded.attribute("r:embed").value()));
    for (const char* name : mediaElements) {
        const pugi::xml_node element = holder.child(name);
        const char* link = element.attribute("r:link") ? "r:link" : "r:embed";
        if (!found && element)
            found = part->target(QString::fromUtf8(element.attribute(link).value()));
    }
    return found ? found->bytes() : QByteArray();
}

HRESULT AbstractShape::setMedia(const QByteArray& bytes, int type)
{
    if (isFree())
        return E_FAIL;
    if (!isPicture())
        return E_NOTIMPL; // the format shows film and sound through a poster picture
    if (bytes.isEmpty() || (type != Video && type != Sound))
        return E_INVALIDARG;
    // Kind and bytes must both match, as the same bytes can be set as the other kind. Returning
    // here also keeps the playback that removeMedia would take away.
    if (type == mediaType() && bytes == media())
        return S_OK;
    return m_api.change([&] {
        // Has to come first: called later, it would remove the new elements and their
        // relationships. Its S_FALSE for a shape without media is of no concern here.
        removeMedia();
        package::Journal& journal = m_api.journal();
        package::Part& page = *m_api.part();
        const MediaFormat format = formatOf(bytes, type);
        package::Part& media = journal.addPart(
            page.package().freeName(QStringLiteral("/ppt/media/media%1.") + QLatin1String(format.suffix)),
            QString::fromLatin1(format.contentType), bytes);
        // One part gets two relationships, one for the a: element and one for the p14:media
        // extension, which media() reads first.
        const QString link = journal.addRelationship(page, relations + (type == Video ? "video" : "audio"), media);
        const QString embedded = journal.addRelationship(page, mediaRelation, media);

        const pugi::xml_node holder = shapenode::applicationProperties(m_api.node());
        const pugi::xml_node element = journal.ensure(holder, type == Video ? "a:videoFile" : "a:audioFile");
        journal.setAttribute(element, "r:link", link.toStdString());
        const pugi::xml_node extension = journal.insert(journal.ensure(holder, "p:extLst"), "p:ext");
        journal.setAttribute(extension, "uri", mediaExtension);
        journal.setAttribute(journal.insert(extension, "p14:media"), "r:embed", embedded.toStdString());
        return S_OK;
    });
}

HRESULT AbstractShape::removeMedia()
{
    if (isFree())
        return E_FAIL;
    if (!hasMedia())
        return S_FALSE;
    return m_api.change([&] {
        package::Journal& journal = m_api.journal();
        const pugi::xml_node holder = shapenode::applicationProperties(m_api.node());
        QSet<QString> links;
        for (const char* name : mediaElements)
            if (pugi::xml_node element = holder.child(name)) {
                collectLinks(element, links);
                journal.remove(element);
            }
        if (pugi::xml_node extension = extensionOf(holder, mediaExtension)) {
            collectLinks(extension, links);
            const pugi::xml_node list = extension.parent();
            // With a single entry the list goes too, so that no empty p:extLst is left; with two
            // or more, just this entry.
            journal.remove(list.first_child().next_sibling() ? extension : list);
        }
        const pugi::xml_node click = shapetree::nonVisual(m_api.node()).child("p:cNvPr").child("a:hlinkClick");
        if (std::string_view(click.attribute("action").value()) == "ppaction://media")
            journal.remove(click);
        animation::removePlayback(page(), m_api.id());

        QSet<QString> stillUsed; // a copy of the shape may show the same film
        // Gathered after the removals, or the shape's own references would keep the relationships
        // alive. If rId4 and rId5 were collected and a copy still uses rId4, just rId5 is removed.
        collectLinks(m_api.part()->root(), stillUsed);
        for (const QString& link : links - stillUsed)
            journal.removeRelationship(*m_api.part(), link);
        return S_OK;
    });
}

} // namespace drawing
