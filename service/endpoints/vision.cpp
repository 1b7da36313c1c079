/*
 * Two routes answer questions about pictures, and both rest on lookAt(). It shrinks the picture to
 * a small sample, takes the colours that are common along its edge as background, gathers the
 * remaining pixels into connected areas and joins the large ones into one object. The kind, the
 * box and the mask come from that object, the latter two scaled back to the picture's size.
 * classify() decrypts a list of pictures and reports kind and box; cutOut() checks the request's
 * signature, loads one picture from the uploads and stores its object there as a PNG.
 */
#include "service/endpoints/vision.h"

#include "service/http/answers.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QJsonArray>
#include <QMessageAuthenticationCode>
#include <QPainter>
#include <QUrl>

#include <algorithm>
#include <numeric>
#include <vector>

namespace
{

constexpr int sampleSide = 160;          // pixels; finer details don't matter
constexpr double commonAtBorder = 0.02;  // share of the border from which on a colour belongs to the background
constexpr double smallestObject = 0.005; // share of the picture
constexpr double skinOfPortrait = 0.25;  // share of the object's upper half
constexpr int coloursOfLogo = 4;         // that cover nearly all of the object
constexpr double nearlyAll = 0.9;

// A colour in a coarse grid, so that shades fall together. Nothing at all is a colour of its own.
int coarse(QRgb colour)
{
    // Three bits remain of each channel, which makes 0 to 511: red 200, green 100, blue 50 become
    // 6, 3, 1 and so 6 * 64 + 3 * 8 + 1 = 409. Less than about half opaque counts as nothing, 512.
    return qAlpha(colour) < 128 ? 512 : (qRed(colour) >> 5) << 6 | (qGreen(colour) >> 5) << 3 | qBlue(colour) >> 5;
}
// Tables indexed by coarse() need this size: 8 * 8 * 8 colours and the one for nothing.
constexpr int coarseColours = 513;

bool isSkin(QRgb colour)
{
    // Red must lead green by 16 to 89: (220, 170, 140) passes with 50, while a grey fails with 0.
    const int red = qRed(colour), green = qGreen(colour), blue = qBlue(colour);
    return red > 95 && green > 40 && blue > 20 && red - green > 15 && red - green < 90 && green > blue;
}

// Which colours the edge of the picture is made of.
std::vector<bool> backgroundOf(const QImage& sample)
{
    // Corners are counted twice, in the counts and in the total alike. A sample of 160 x 90 gives
    // a total of 500, so a colour is background from 10 counts on.
    std::vector<int> counts(coarseColours);
    int total = 0;
    const auto count = [&](int x, int y) {
        ++counts[coarse(sample.pixel(x, y))];
        ++total;
    };
    for (int x = 0; x < sample.width(); ++x) {
        count(x, 0);
        count(x, sample.height() - 1);
    }
    for (int y = 0; y < sample.height(); ++y) {
        count(0, y);
        count(sample.width() - 1, y);
    }
    std::vector<bool> background(coarseColours);
    for (int i = 0; i < coarseColours; ++i)
        background[i] = counts[i] >= commonAtBorder * total;
    return background;
}

// The parts of the picture that are not background, the largest first. What reaches from side to side is ground or sky.
std::vector<std::vector<QPoint>> areasOf(const QImage& sample, const std::vector<bool>& background)
{
    std::vector<bool> seen(std::size_t(sample.width()) * sample.height());
    const auto isNew = [&](const QPoint& point) {
        // Points outside must go first, as neither pixel() nor the index into seen is valid for
        // them. Asking also marks the point, so it is new only once and lands in one area.
        if (!sample.rect().contains(point) || background[coarse(sample.pixel(point))])
            return false;
        const std::size_t place = std::size_t(point.y()) * sample.width() + point.x();
        const bool isKnown = seen[place];
        seen[place] = true;
        return !isKnown;
    };
    std::vector<std::vector<QPoint>> areas;
    for (int y = 0; y < sample.height(); ++y) {
        for (int x = 0; x < sample.width(); ++x) {
            if (!isNew({x, y}))
                continue;
            std::vector<QPoint> area{{x, y}};
            // The area is its own queue: it grows while the loop runs, until no point has a new
            // neighbour. An index survives when push_back() moves the elements; an iterator
            // wouldn't.
            for (std::size_t i = 0; i < area.size(); ++i)
                for (const QPoint step : {QPoint(1, 0), QPoint(-1, 0), QPoint(0, 1), QPoint(0, -1)})
                    if (const QPoint next = area[i] + step; isNew(next))
                        area.push_back(next);
            // Only the width is tested; an area that reaches from top to bottom stays.
            const auto [left, right] =
                std::minmax_element(area.begin(), area.end(), [](auto& a, auto& b) { return a.x() < b.x(); });
            if (left->x() > 0 || right->x() < sample.width() - 1)
                areas.push_back(std::move(area));
        }
    }
    // lookAt() relies on this order: it stops at the first area that is too small and measures
    // against areas[0].
    std::sort(areas.begin(), areas.end(), [](auto& a, auto& b) { return a.size() > b.size(); });
    return areas;
}

QString kindOf(const QImage& sample, const std::vector<QPoint>& object, const QRect& box, bool isPlainAround)
{
    std::vector<int> counts(coarseColours);
    int upper = 0, skin = 0;
    for (const QPoint& point : object) {
        const QRgb colour = sample.pixel(point);
        ++counts[coarse(colour)];
        if (point.y() > box.center().y())
            continue;
        ++upper;
        skin += isSkin(colour);
    }
    // Descending, so that the commonest colours come first. An object of 1000 points on a plain
    // ground is a logo when four coarse colours cover 900 of them. This is asked before skin, so a
    // logo in skin tones stays a logo.
    std::sort(counts.rbegin(), counts.rend());
    const int few = std::accumulate(counts.begin(), counts.begin() + coloursOfLogo, 0);
    if (!object.empty() && isPlainAround && few >= nearlyAll * double(object.size()))
        return "logo";
    return upper > 0 && skin >= skinOfPortrait * upper ? "portrait" : "photo";
}

// -- the services ----------------------------------------------------------------------------------------------------

HttpReply classify(const HttpRequest& request, const Keys& keys)
{
    QJsonArray items;
    for (const QJsonValue entry : request.json()["imgs"].toArray()) {
        // The picture is wrapped twice: base64 around the cipher text, and base64 again inside it.
        // An entry that can't be decrypted ends the whole request, whereas one that is no picture
        // gets a failure of its own, so that the answers keep the order of "imgs".
        const QByteArray secret = QByteArray::fromBase64(entry["data"].toString().toLatin1());
        const auto text = decryptAesCbc(keys.text("picture.key"), keys.text("picture.iv"), secret);
        if (!text)
            return jsonReply({{"status", 403}, {"msg", "imgs: can't be decrypted"}});
        const QImage picture = QImage::fromData(QByteArray::fromBase64(*text));
        if (picture.isNull()) {
            items.append(QJsonObject{{"cr", QJsonObject{{"status", "fail"}, {"msg", "no picture"}}},
                                     {"sd", QJsonObject{{"code", 400}, {"msg", "no picture"}}}});
            continue;
        }
        const Sight sight = lookAt(picture);
        // Stays like this when there is no object; the kind is told in "cr" all the same.
        QJsonObject object{{"code", 404}, {"msg", "nothing stands out"}, {"time", 0}};
        if (!sight.object.isNull())
            object = {{"code", 200},
                      {"msg", ""},
                      {"time", 0},
                      {"coordinate",
                       QJsonArray{sight.object.x(), sight.object.y(), sight.object.width(), sight.object.height()}}};
        items.append(
            QJsonObject{{"cr", QJsonObject{{"status", "ok"}, {"res", sight.kind}, {"msg", ""}}}, {"sd", object}});
    }
    return jsonReply({{"status", 0}, {"time", 0}, {"data", items}});
}

bool isPermitted(const HttpRequest& request, const Keys& keys)
{
    // The signed text has five lines: method, MD5 of the body in hex, content type, date and path.
    // The digest is computed from the body received and must also equal the header. The method is
    // fixed because the route takes only POST.
    const QByteArray digest = QCryptographicHash::hash(request.body, QCryptographicHash::Md5).toHex();
    const QByteArray text =
        QByteArrayList{"POST", digest, request.header("content-type"), request.header("date"), request.path.toUtf8()}
            .join('\n');
    const QByteArray signature =
        QMessageAuthenticationCode::hash(text, keys.text("cutout.secret"), QCryptographicHash::Sha1).toBase64();
    return request.header("content-md5") == digest &&
           request.header("authorization") ==
               keys.text("cutout.scheme") + ':' + keys.text("cutout.id") + ':' + signature;
}

HttpReply cutOut(const HttpRequest& request, const Keys& keys, Uploads& uploads)
{
    const auto fail = [](int code, const QString& message) { return jsonReply({{"code", code}, {"msg", message}}); };
    if (!isPermitted(request, keys))
        return fail(403, "Authorization: wrong signature");
    // Only the path of the address counts, without its leading slash: "/a/b.png" asks for
    // "a/b.png". A missing object leaves the picture null, like one that can't be read.
    const auto data = uploads.object(QUrl(request.json()["image"].toString()).path().mid(1));
    QImage picture = data ? QImage::fromData(*data) : QImage();
    if (picture.isNull())
        return fail(404, "image: no such picture, or it has expired");
    const Sight sight = lookAt(picture);
    if (sight.object.isNull())
        return fail(422, "nothing stands out from the background");

    picture = picture.convertToFormat(QImage::Format_ARGB32);
    // Has to be taken before the mask goes into the alpha channel. The painter multiplies by it,
    // so a pixel with alpha 0 ends at 0 even where the mask is white.
    const QImage own = picture.convertToFormat(QImage::Format_Alpha8);
    picture.setAlphaChannel(sight.mask);
    QPainter painter(&picture);
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn); // what was transparent stays so
    painter.drawImage(0, 0, own);
    painter.end();
    QBuffer png;
    png.open(QIODevice::WriteOnly);
    picture.copy(sight.object).save(&png, "PNG");

    // The folder follows from the uploaded bytes, so the same picture leads to the same folder
    // again. The answer names the folder, not the file in it.
    const QByteArray digest = QCryptographicHash::hash(*data, QCryptographicHash::Sha256).toHex();
    const QString folder = "objects/" + QString::fromLatin1(digest) + "/cutout";
    if (!uploads.store(folder + "/object.png", png.data()))
        return fail(500, "the result can't be kept");
    return jsonReply(
        {{"code", 200},
         {"data", QJsonObject{{"eff_dir", Uploads::address(request, folder)},
                              {"output_shape", QJsonArray{sight.object.width(), sight.object.height()}}}}});
}

} // namespace

Sight lookAt(const QImage& picture)
{
    // 1600 x 900 becomes 160 x 90. A very flat picture such as 2000 x 5 would come to 160 x 0;
    // expandedTo() keeps each side at 1 or more.
    const QImage sample =
        picture.convertToFormat(QImage::Format_ARGB32)
            .scaled(picture.size().scaled(sampleSide, sampleSide, Qt::KeepAspectRatio).expandedTo({1, 1}));
    const std::vector<bool> background = backgroundOf(sample);
    const auto areas = areasOf(sample, background);

    // Letters and marks are several parts: all belong together that are not much smaller than the largest.
    QImage mask(sample.size(), QImage::Format_Grayscale8);
    mask.fill(0);
    QRect box;
    std::vector<QPoint> object;
    for (const std::vector<QPoint>& area : areas) {
        // In a sample of 160 x 90 an area needs 72 points, and also a twentieth of the largest:
        // 200 beside one of 4000. If even the first is too small, object and box stay empty.
        if (area.size() < smallestObject * sample.width() * sample.height() || area.size() * 20 < areas[0].size())
            break;
        object.insert(object.end(), area.begin(), area.end());
        for (const QPoint& point : area) {
            mask.scanLine(point.y())[point.x()] = 255;
            box |= QRect(point, point);
        }
    }

    Sight sight;
    sight.kind = kindOf(sample, object, box, std::count(background.begin(), background.end(), true) <= 2);
    sight.mask = mask.scaled(picture.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                     .convertToFormat(QImage::Format_Grayscale8);
    // With a picture 1600 wide and a sample of 160, x is 10, and a box at 20 that is 50 wide comes
    // to 200 and 500. The intersection takes off what rounding may add beyond the edge.
    const double x = double(picture.width()) / sample.width();
    const double y = double(picture.height()) / sample.height();
    if (!box.isNull())
        sight.object = QRectF(box.x() * x, box.y() * y, box.width() * x, box.height() * y).toRect() & picture.rect();
    return sight;
}

void addVisionRoutes(Routes& routes, const Keys& keys, Uploads& uploads)
{
    // The handlers hold a copy of the keys but only refer to the uploads, which must therefore
    // outlive the routes.
    routes.on("POST", "/proxy/ai-quibo/cr_sd/v2", [keys](auto& request) { return classify(request, keys); });
    routes.on("POST", "/Interface/cv/salient-object-detection/dist",
              [keys, &uploads](auto& request) { return cutOut(request, keys, uploads); });
}
