/*
 * Keeps the list of designs and serves their records, files and thumbnails over HTTP. load() only
 * takes in the text of the list; it is parsed when something first asks for it. A tailored copy
 * lives on as a file name: copyId() gives that name a number, recordOf() turns the number back
 * into a record, and file() makes the bytes anew when a client fetches them. Thumbnails that
 * aren't stored are painted from the design's presentation and then kept in m_painted.
 */
#include "service/store/designs.h"

#include "service/http/answers.h"
#include "service/store/pictures.h"
#include "service/store/tailoring.h"

#include <QCryptographicHash>
#include <QFile>
#include <QRegularExpression>

namespace
{

// The failure text in addRoutes() states this number too, so both have to change together.
constexpr int idsLimit = 100;
constexpr int thumbnailWidth = 480; // pixels
constexpr int smartDiagramFile = 120;

// address() writes this prefix and the route cuts it off by its length, so the slash at the end
// matters to both.
const QString filesFolder = "/files/";

QByteArray typeOf(const QString& name)
{
    if (name.endsWith(".pptx"))
        return "application/vnd.openxmlformats-officedocument.presentationml.presentation";
    if (name.endsWith(".png"))
        return "image/png";
    if (name.endsWith(".svg"))
        return "image/svg+xml";
    return name.endsWith(".json") ? "application/json" : "application/octet-stream";
}

// What a page shows of a diagram, and what the application wants to be told of the one that is chosen.
QJsonObject diagramRecord(const HttpRequest& request, const Design& design)
{
    // The first place speaks for the whole diagram: type "l_h_f" gives "l" and the group code
    // "l1-1". Without places value(0) is an empty Place, and the letter is empty.
    const QString letter = design.places.value(0).type.section('_', 0, 0);
    return {{"style", design.variant},
            {"items", design.items},
            {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"templateInfo", QJsonObject{{"id", QString::number(design.id)},
                                         {"cat", design.category},
                                         {"tdx", QString::number(design.number)},
                                         {"sdx", design.index},
                                         {"stp", "text"},
                                         {"file_type", smartDiagramFile},
                                         {"sid", QString::number(design.id)},
                                         {"diagGroupCode", letter + "1-1"},
                                         {"unitType", letter},
                                         {"unitIndex", "1"}}}};
}

} // namespace

// Has to succeed before any design is looked up, because only then does m_list have something to
// wait for. On failure nothing is changed.
bool Designs::load(const QString& folder)
{
    QFile file(folder + "/designs.json");
    if (!file.open(QIODevice::ReadOnly))
        return false;
    m_folder = folder;
    m_words.emplace(folder + "/samples.json");
    // The file is read now, but readList() runs within the first get(), in the thread that calls
    // it. The task holds `this`, so the object has to stay where it is.
    m_list = std::async(std::launch::deferred, &Designs::readList, this, file.readAll());
    return true;
}

// A line for each design: taken apart one by one they need less than half the time, and little room at once.
Designs::List Designs::readList(const QByteArray& json) const
{
    List list;
    // Relies on how the file is laid out: the first brace opens a design, and each further one
    // opens at the start of a line, so nothing nested may do that. When m_isStopped is set, the
    // list stays incomplete.
    for (int start = json.indexOf('{'); start >= 0 && !m_isStopped;) {
        const int next = json.indexOf("\n{", start);
        // Searching backwards from the line break leaves out the comma between two designs. For
        // the last one `next` is -1, which lastIndexOf() takes as the end of the text, so a
        // closing bracket is left out as well.
        const int end = json.lastIndexOf('}', next);
        // Doesn't copy: `line` is valid only as long as `json` is.
        const QByteArray line = QByteArray::fromRawData(json.constData() + start, end + 1 - start);
        list.designs.append(Design::read(QJsonDocument::fromJson(line).object()));
        // Positions, not pointers, since append() may move the designs.
        list.byFile.insert(list.designs.last().file, list.designs.size() - 1);
        start = next < 0 ? next : next + 1;
    }
    return list;
}

const Design* Designs::byId(int id) const
{
    for (const Design& design : all())
        if (design.id == id)
            return &design;
    return nullptr;
}

const Design* Designs::byFile(const QString& name) const
{
    // Names of tailored copies are brought back to the design's own name first, so both lead to
    // the same entry.
    const int position = m_list.get().byFile.value(Tailoring::plainName(name), -1);
    return position < 0 ? nullptr : &all()[position];
}

QByteArray Designs::contentOf(const Design& design) const
{
    QFile file(m_folder + '/' + design.file);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

const Design* Designs::bySlideId(const QString& id, const QString& screen) const
{
    // "abc12_3" gives index 3. Comparing index and screen first saves putting together the id of
    // designs that can't match. The id doesn't contain the screen, so callers have to name it.
    const int index = id.section('_', -1).toInt();
    for (const Design& design : all())
        if (design.index == index && design.screen == screen && design.slideId() == id)
            return &design;
    return nullptr;
}

Theme Designs::themeOf(const Design& design) const
{
    // One theme serves all designs of a look, taken from whichever is asked about first. If its
    // file can't be opened as a slide, a default Theme is kept instead.
    if (!m_themes.contains(design.look)) {
        const std::optional<SlideFile> file = SlideFile::open(contentOf(design));
        m_themes.insert(design.look, file ? Theme(*file) : Theme());
    }
    return m_themes[design.look];
}

QString Designs::address(const HttpRequest& request, const QString& file)
{
    // Uses the host that the client itself has addressed, so the link leads back the same way.
    return "http://" + request.header("host") + filesFolder + SampleWords::pictureFor(request, file);
}

QJsonObject Designs::fileRecord(const HttpRequest& request, const Design& design)
{
    return {{"id", design.id},
            {"mb_url", address(request, design.file)},
            {"filesize", QString::number(design.size)},
            {"md5", QString::fromLatin1(design.md5)},
            {"filekey", design.file.section('.', 0, 0)}};
}

int Designs::copyId(const Design& design, const Tailoring& tailoring)
{
    // Bit 30 marks a copy and the 30 bits below come from the hash: 0xC0000005 becomes 0x40000005.
    // The result always fits a positive int. Ids of designs have to stay below this range, as
    // recordOf() tries those first.
    constexpr uint firstOfCopies = 0x40000000;
    const QString name = tailoring.fileName(design);
    if (name == design.file)
        return design.id;
    const int id = int(firstOfCopies | (qHash(name, 1) & (firstOfCopies - 1))); // the same in each run
    // recordOf() knows only the copies noted here, so this has to come before a client asks for
    // the record.
    m_copies.insert(id, name);
    return id;
}

std::optional<QJsonObject> Designs::recordOf(const HttpRequest& request, int id) const
{
    if (const Design* design = byId(id))
        return fileRecord(request, *design);
    const QString name = m_copies.value(id);
    const Design* design = name.isEmpty() ? nullptr : byFile(name);
    if (!design)
        return {};
    // Made just for its size and checksum. file() makes the copy again for the download, so the
    // same name has to give the same bytes, or the checksum won't fit.
    const QByteArray copy = Tailoring::ofName(name).apply(*design, contentOf(*design));
    QJsonObject record = fileRecord(request, *design);
    record["id"] = id;
    record["mb_url"] = address(request, name);
    record["filesize"] = QString::number(copy.size());
    record["md5"] = QString::fromLatin1(QCryptographicHash::hash(copy, QCryptographicHash::Md5).toHex());
    return record;
}

// Thumbnails are asked for as JPEG and lie here as they were painted, as PNG. Without a size: as wide as a thumbnail.
HttpReply Designs::picture(const QString& name, const QSize& size, bool asPng, Painters& painters)
{
    // Captures by value, because painting may call it after picture() has returned.
    const auto answer = [size, asPng](const QImage& image) {
        HttpReply reply;
        reply.type = asPng ? "image/png" : "image/jpeg";
        if (asPng)
            reply.body = toPng(image, size);
        else
            reply.body = size.isValid() ? toJpeg(image, size) : toJpeg(image, thumbnailWidth);
        reply.status = reply.body.isEmpty() ? 404 : 200;
        return reply;
    };
    // The key has no size in it, so one painted picture serves all sizes.
    if (const QImage* painted = m_painted.object(name))
        return answer(*painted);
    const bool isThumbnail = name.endsWith(".jpg");
    // "cover.jpg" is looked up as "cover.png"; other names are taken as they are.
    const QImage stored(m_folder + '/' + (isThumbnail ? name.chopped(3) + "png" : name));
    const QString plain = SampleWords::plainName(name);
    QFile deck(m_folder + '/' + plain.section('.', 0, -2) + ".pptx");
    // The presentation is opened last, and only for a thumbnail that isn't stored. Past this line
    // it is open for reading. Otherwise `stored` is the answer, even if it is null.
    if (!isThumbnail || !stored.isNull() || !deck.open(QIODevice::ReadOnly))
        return answer(stored);

    HttpReply reply;
    const QByteArray content = plain == name ? deck.readAll() : m_words->translate(deck.readAll());
    reply.later = [this, name, content, answer, &painters](const ReplyLater& done) {
        painters.paint(content, 2 * thumbnailWidth, [this, name, answer, done](const QVector<PaintedSlide>& slides) {
            const QImage image = slides.value(0).picture;
            // A failed painting isn't kept, so the next request tries again. The cache owns its
            // new QImage and may drop it at once, which is why the answer is made from `image`.
            if (!image.isNull())
                m_painted.insert(name, new QImage(image));
            done(answer(image));
        });
    };
    return reply;
}

HttpReply Designs::file(const QString& name, Painters& painters)
{
    // A picture's address may be followed by the size wanted: "photo.png/320X180.jpg", "cover.jpg/468x264.png".
    static const QRegularExpression sized("^([^/]+)/(\\d{1,4})[Xx](\\d{1,4})\\.(jpg|png)$");
    // "photo.png/320X180.jpg" asks for "photo.png" in 320 by 180, as JPEG: the last ending decides
    // the format.
    const QRegularExpressionMatch match = sized.match(name);
    const QString plain = match.hasMatch() ? match.captured(1) : name;
    HttpReply reply;
    reply.status = 404;
    // The name is joined to the folder below, so only a bare one passes. This has to follow the
    // match, which takes off the slash before a size.
    if (plain.startsWith('.') || plain.contains('/') || plain.contains('\\'))
        return reply;
    if (match.hasMatch())
        return picture(plain, {match.captured(2).toInt(), match.captured(3).toInt()}, match.captured(4) == "png",
                       painters);
    if (plain.endsWith(".jpg"))
        return picture(plain, {}, false, painters);

    reply.type = typeOf(name);
    // First what lies there: for other names the whole list has to be read.
    if (QFile file(m_folder + '/' + plain); file.open(QIODevice::ReadOnly))
        reply.body = file.readAll();
    else if (const Design* design = byFile(plain))
        reply.body = Tailoring::ofName(plain).apply(*design, contentOf(*design));
    // The 404 from above stands unless there is something to send.
    if (!reply.body.isEmpty())
        reply.status = 200;
    return reply;
}

void Designs::addRoutes(Routes& routes, const Keys& keys, Painters& painters)
{
    // The handlers hold `this` and a reference to `painters`, so both have to outlive the routes.
    routes.below("GET", filesFolder, [this, &painters](const HttpRequest& request) {
        return file(request.path.mid(filesFolder.size()), painters);
    });

    // This address doesn't lie below filesFolder and so needs a route of its own.
    routes.on("GET", "/quarx/cdnquarx/upload/official/template/2019-05-28/text_uint_calculation.pptx",
              [this, &painters](const HttpRequest&) { return file("text_uint_calculation.pptx", painters); });

    const auto fileUrls = [this](const HttpRequest& request) {
        const QJsonArray ids = request.json()["ids"].toArray();
        if (ids.isEmpty() || ids.size() > idsLimit)
            return resultFailure("ids: 1 to 100 numbers are needed");
        QJsonArray records;
        // Going through a variant accepts 12 as well as "12". Unknown ids are passed over, and the
        // request fails only if none is left.
        for (const QJsonValue id : ids)
            if (const std::optional<QJsonObject> record = recordOf(request, id.toVariant().toInt()))
                records.append(*record);
        if (records.isEmpty())
            return resultFailure("no record");
        return resultReply(QJsonObject{{"fetchResults", records}});
    };
    const QByteArray signature = keys.text("sign.template");
    routes.on("POST", "/proxy/easy/pandov3/fetch/fileurls", fileUrls);
    // Copies `fileUrls` and `signature`, which are local to addRoutes() and gone when requests
    // come.
    routes.on("POST", "/proxy/easy/pandov3/fetch/fileurlssig", [=](const HttpRequest& request) {
        return isSigned(request.json(), signature) ? fileUrls(request) : resultFailure("sig: wrong signature");
    });
    routes.on("POST", "/proxy/zqsuitmb/quibo/v1/diagram/fileurls", fileUrls);
    routes.on("POST", "/proxy/zqsuitmb/quibo/v1/diagram/list", [this](const HttpRequest& request) {
        const QJsonObject body = request.json();
        // A key that the client leaves out doesn't restrict anything. One that is there must match
        // in type as well: "items" 4 finds diagrams with four, the string "4" finds none.
        const auto passes = [&](const char* key, const QJsonValue& value) {
            return !body.contains(key) || body[key] == value;
        };
        QJsonArray diagrams;
        // Unlike the other conditions, the screen is compared even when the client doesn't send
        // it. Diagrams of the kind "smartdiagram" are left out.
        for (const Design& design : all())
            if (design.kind == "diagram" && design.screen == body["screen"].toString() &&
                passes("items", design.items) && passes("style", design.variant) && passes("tdx", design.number))
                diagrams.append(diagramRecord(request, design));
        return resultReply(QJsonObject{{"diagrams", diagrams}});
    });
    // Clients report what they use before they ask for its file; nobody counts it here.
    routes.on("POST", "/proxy/easy/pandov3/record/use", [](const HttpRequest&) { return resultReply(QJsonObject()); });
}
