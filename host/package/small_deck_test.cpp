/*
 * Builds the deck that the tests start from and the means to alter, zip and unzip it. smallDeck
 * gives a list of entries; with, without and changed take such a list by value and return an
 * altered one, so calls can be nested. zip turns the list into an archive in memory, and unzip and
 * entry read one back through libzip, independently of Package.
 */
#include "host/package/small_deck_test.h"

#include <zip.h>

#include <algorithm>
#include <stdexcept>

namespace package::test
{

namespace
{

#define OFFICE "http://schemas.openxmlformats.org/officeDocument/2006/relationships"
#define NAMESPACES                                                                                                     \
    "xmlns:a=\"http://schemas.openxmlformats.org/drawingml/2006/main\" xmlns:r=\"" OFFICE "\" "                        \
    "xmlns:p=\"http://schemas.openxmlformats.org/presentationml/2006/main\""

constexpr char head[] = "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\r\n";
// Opens each shape tree and takes id 1, so the shapes start at 2.
constexpr char emptyTree[] =
    "<p:nvGrpSpPr><p:cNvPr id=\"1\" name=\"\"/><p:cNvGrpSpPr/><p:nvPr/></p:nvGrpSpPr><p:grpSpPr/>";

struct Link {
    const char* id;
    const char* type;
    const char* target;
};

// Values go in without escaping, so they may not contain quotes, & or <.
QByteArray links(std::initializer_list<Link> all)
{
    QByteArray xml = head;
    xml += "<Relationships xmlns=\"http://schemas.openxmlformats.org/package/2006/relationships\">";
    for (const Link& link : all)
        xml += QByteArray("<Relationship Id=\"") + link.id + "\" Type=\"" + link.type + "\" Target=\"" + link.target +
               "\"/>";
    return xml + "</Relationships>";
}

// more goes inside p:nvPr, where the first slide keeps the reference to its tags. The text isn't
// escaped.
QByteArray textShape(int id, const char* text, const char* more = "")
{
    return "<p:sp><p:nvSpPr><p:cNvPr id=\"" + QByteArray::number(id) + "\" name=\"Text " + QByteArray::number(id) +
           "\"/><p:cNvSpPr/><p:nvPr>" + more + "</p:nvPr></p:nvSpPr><p:spPr/><p:txBody><a:bodyPr/><a:p><a:r><a:t>" +
           text + "</a:t></a:r></a:p></p:txBody></p:sp>";
}

// rest follows the p:cSld element, where the master has its colour map and its list of layouts.
QByteArray page(const char* name, const QByteArray& shapes, const char* rest = "")
{
    return QByteArray(head) + "<p:" + name + " " NAMESPACES "><p:cSld><p:spTree>" + emptyTree + shapes +
           "</p:spTree></p:cSld>" + rest + "</p:" + name + ">";
}

// Accepts a null source, so callers can pass on the result of a create call unchecked and get an
// exception for either failure.
zip_t* open(zip_source_t* source, int flags)
{
    zip_t* archive = source ? zip_open_from_source(source, flags, nullptr) : nullptr;
    if (!archive)
        throw std::runtime_error("no archive");
    return archive;
}

} // namespace

// Two slides share a layout, which has a master and a theme. On the first slide rId1 is the
// layout, rId2 the picture, rId3 the tags of the text shape and rId4 the second slide, to which a
// shape jumps. Tests use these ids, words and paths literally, so a change here can break them or
// leave a replacement with nothing to find.
Entries smallDeck()
{
    const QByteArray picture =
        "<p:pic><p:nvPicPr><p:cNvPr id=\"3\" name=\"Picture\"/><p:cNvPicPr/><p:nvPr/></p:nvPicPr>"
        "<p:blipFill><a:blip r:embed=\"rId2\"/><a:stretch/></p:blipFill><p:spPr/></p:pic>";
    const QByteArray jump =
        "<p:sp><p:nvSpPr><p:cNvPr id=\"4\" name=\"Jump\"><a:hlinkClick r:id=\"rId4\" "
        "action=\"ppaction://hlinksldjump\"/></p:cNvPr><p:cNvSpPr/><p:nvPr/></p:nvSpPr><p:spPr/></p:sp>";
    // The signature has no zero byte, so the constructor takes all 8 bytes; the loop adds 6000
    // more. The largest square, 5999 * 5999 = 35988001, still fits an int.
    QByteArray bytesOfPicture("\x89PNG\r\n\x1a\n");
    for (int i = 0; i < 6000; ++i)
        bytesOfPicture += char(i * i % 251);

    // The first slide names its layout by a relative target and the second by one from the root,
    // so opening the deck needs both ways of resolving.
    return {
        {"[Content_Types].xml",
         QByteArray(head) +
             "<Types xmlns=\"http://schemas.openxmlformats.org/package/2006/content-types\">"
             "<Default Extension=\"rels\" ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>"
             "<Default Extension=\"xml\" ContentType=\"application/xml\"/>"
             "<Default Extension=\"png\" ContentType=\"image/png\"/>"
#define TYPE(name, type)                                                                                               \
    "<Override PartName=\"" name "\" "                                                                                 \
    "ContentType=\"application/vnd.openxmlformats-officedocument." type "+xml\"/>"
             TYPE("/ppt/presentation.xml", "presentationml.presentation.main")
                 TYPE("/ppt/slides/slide1.xml", "presentationml.slide")
                     TYPE("/ppt/slides/slide2.xml", "presentationml.slide") TYPE("/ppt/slideLayouts/slideLayout1.xml",
                                                                                 "presentationml.slideLayout")
                         TYPE("/ppt/slideMasters/slideMaster1.xml", "presentationml.slideMaster")
                             TYPE("/ppt/theme/theme1.xml", "theme") TYPE("/ppt/tags/tag1.xml", "presentationml.tags")
#undef TYPE
                                 "</Types>"},
        {"_rels/.rels",
         links({{"rId1", OFFICE "/officeDocument", "ppt/presentation.xml"},
                {"rId2", "http://schemas.openxmlformats.org/package/2006/relationships/metadata/thumbnail",
                 "docProps/thumbnail.png"}})},
        {"docProps/thumbnail.png", "a small picture"},
        {"ppt/presentation.xml",
         QByteArray(head) + "<p:presentation " NAMESPACES
                            "><p:sldMasterIdLst><p:sldMasterId id=\"2147483648\" r:id=\"rId1\"/></p:sldMasterIdLst>"
                            "<p:sldIdLst><p:sldId id=\"256\" r:id=\"rId2\"/><p:sldId id=\"257\" r:id=\"rId3\"/>"
                            "</p:sldIdLst><p:sldSz cx=\"9144000\" cy=\"6858000\"/><p:notesSz cx=\"6858000\" "
                            "cy=\"9144000\"/></p:presentation>"},
        {"ppt/_rels/presentation.xml.rels", links({{"rId1", OFFICE "/slideMaster", "slideMasters/slideMaster1.xml"},
                                                   {"rId2", OFFICE "/slide", "slides/slide1.xml"},
                                                   {"rId3", OFFICE "/slide", "slides/slide2.xml"}})},
        {"ppt/slides/slide1.xml",
         page("sld", textShape(2, "Hello", "<p:custDataLst><p:tags r:id=\"rId3\"/></p:custDataLst>") + picture + jump)},
        {"ppt/slides/_rels/slide1.xml.rels", links({{"rId1", OFFICE "/slideLayout", "../slideLayouts/slideLayout1.xml"},
                                                    {"rId2", OFFICE "/image", "../media/image1.png"},
                                                    {"rId3", OFFICE "/tags", "../tags/tag1.xml"},
                                                    {"rId4", OFFICE "/slide", "slide2.xml"}})},
        {"ppt/slides/slide2.xml", page("sld", textShape(2, "World"))},
        {"ppt/slides/_rels/slide2.xml.rels",
         links({{"rId1", OFFICE "/slideLayout", "/ppt/slideLayouts/slideLayout1.xml"}})},
        {"ppt/media/image1.png", bytesOfPicture},
        {"ppt/tags/tag1.xml", QByteArray(head) + "<p:tagLst " NAMESPACES "><p:tag name=\"UNIT\" val=\"title\"/>"
                                                 "<p:tag name=\"STYLE\" val=\"7\"/></p:tagLst>"},
        {"ppt/slideLayouts/slideLayout1.xml", page("sldLayout", textShape(2, "Layout"))},
        {"ppt/slideLayouts/_rels/slideLayout1.xml.rels",
         links({{"rId1", OFFICE "/slideMaster", "../slideMasters/slideMaster1.xml"}})},
        {"ppt/slideMasters/slideMaster1.xml",
         page("sldMaster", textShape(2, "Master"),
              "<p:clrMap bg1=\"lt1\" tx1=\"dk1\" bg2=\"lt2\" tx2=\"dk2\" accent1=\"accent1\" accent2=\"accent2\" "
              "accent3=\"accent3\" accent4=\"accent4\" accent5=\"accent5\" accent6=\"accent6\" hlink=\"hlink\" "
              "folHlink=\"folHlink\"/><p:sldLayoutIdLst><p:sldLayoutId id=\"2147483649\" "
              "r:id=\"rId1\"/></p:sldLayoutIdLst>")},
        {"ppt/slideMasters/_rels/slideMaster1.xml.rels",
         links({{"rId1", OFFICE "/slideLayout", "../slideLayouts/slideLayout1.xml"},
                {"rId2", OFFICE "/theme", "../theme/theme1.xml"}})},
        {"ppt/theme/theme1.xml",
         QByteArray(head) + "<a:theme " NAMESPACES " name=\"Plain\"><a:themeElements/></a:theme>"},
    };
}

// An entry of the same name is replaced, but the new one goes to the end of the list. Case
// matters, so ppt/Presentation.xml joins ppt/presentation.xml and doesn't replace it.
Entries with(Entries entries, const QByteArray& name, const QByteArray& bytes)
{
    entries = without(std::move(entries), name);
    entries.push_back({name, bytes});
    return entries;
}

// A name that isn't in the list changes nothing and raises no error.
Entries without(Entries entries, const QByteArray& name)
{
    entries.erase(std::remove_if(entries.begin(), entries.end(), [&](const Entry& each) { return each.name == name; }),
                  entries.end());
    return entries;
}

// Replaces each occurrence in the entry: p:sldLayout to p:x alters the opening and the closing tag
// alike. It throws if the text isn't there, so a test can't run on a deck that was left unaltered
// by mistake.
Entries changed(Entries entries, const QByteArray& name, const QByteArray& from, const QByteArray& to)
{
    for (Entry& each : entries)
        if (each.name == name && each.bytes.contains(from)) {
            each.bytes.replace(from, to);
            return entries;
        }
    throw std::runtime_error("nothing to change in the deck");
}

QByteArray zip(const Entries& entries)
{
    zip_source_t* source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    // zip_close gives up the archive's reference to the source. The extra one taken here keeps the
    // written bytes alive until they are read, and zip_source_free below returns it.
    zip_source_keep(source);
    zip_t* archive = open(source, ZIP_CREATE | ZIP_TRUNCATE);
    // libzip doesn't copy these buffers and reads them at zip_close, so the entries have to stay
    // in place until then.
    for (const Entry& each : entries)
        zip_file_add(archive, each.name.constData(),
                     zip_source_buffer(archive, each.bytes.constData(), each.bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    if (zip_close(archive) != 0)
        throw std::runtime_error("the archive can't be written");

    zip_stat_t stat;
    zip_source_stat(source, &stat);
    QByteArray bytes(int(stat.size), Qt::Uninitialized);
    zip_source_open(source);
    zip_source_read(source, bytes.data(), stat.size);
    zip_source_close(source);
    zip_source_free(source);
    return bytes;
}

Entries unzip(const QByteArray& bytes)
{
    // The archive reads straight from bytes, which must outlive it.
    zip_t* archive = open(zip_source_buffer_create(bytes.constData(), bytes.size(), 0, nullptr), ZIP_RDONLY);
    Entries entries;
    for (zip_int64_t index = 0; index < zip_get_num_entries(archive, 0); ++index) {
        zip_stat_t stat;
        zip_stat_index(archive, index, 0, &stat);
        QByteArray content(int(stat.size), Qt::Uninitialized);
        zip_file_t* file = zip_fopen_index(archive, index, 0);
        // A short read counts as a failure, so no uninitialised rest of content gets into the
        // list.
        if (!file || zip_fread(file, content.data(), stat.size) != zip_int64_t(stat.size))
            throw std::runtime_error("an entry can't be read");
        zip_fclose(file);
        entries.push_back({stat.name, content});
    }
    zip_discard(archive);
    return entries;
}

// Unpacks the whole archive at each call. A missing entry gives a null array, which tests check
// with isNull().
QByteArray entry(const QByteArray& archive, const QByteArray& name)
{
    for (const Entry& each : unzip(archive))
        if (each.name == name)
            return each.bytes;
    return {};
}

} // namespace package::test
