#include "host/drawing/pictureatom.h"

#include "host/drawing/digest.h"
#include "host/drawing/keptpictures.h"

#include <QBuffer>
#include <QCache>
#include <QFile>
#include <QHash>

#include <mutex>

namespace drawing
{

namespace
{

constexpr double standardDpi = 96;
constexpr double pointsPerInch = 72;
constexpr double sharpestDpi = 200; // more can't be seen

struct Format {
    const char* name;
    const char* suffix;
    const char* contentType;
    PictureAtom::Type type;
};

constexpr Format formats[] = {
    {"png", "png", "image/png", PictureAtom::Png},      {"jpeg", "jpeg", "image/jpeg", PictureAtom::Jpeg},
    {"bmp", "bmp", "image/bmp", PictureAtom::Bitmap},   {"svg", "svg", "image/svg+xml", PictureAtom::Svg},
    {"gif", "gif", "image/gif", PictureAtom::Other},    {"tiff", "tiff", "image/tiff", PictureAtom::Other},
    {"webp", "webp", "image/webp", PictureAtom::Other}, {"emf", "emf", "image/x-emf", PictureAtom::Other},
    {"wmf", "wmf", "image/x-wmf", PictureAtom::Other},
};

const Format* formatNamed(const QByteArray& name)
{
    for (const Format& format : formats)
        if (name == format.name)
            return &format;
    return nullptr;
}

// All atoms that are in use, by content. Bytes that are shared with an atom are recognised by their address.
struct Registry {
    std::mutex mutex;
    QHash<QByteArray, std::weak_ptr<const PictureAtom>> byDigest;
    QHash<const char*, std::weak_ptr<const PictureAtom>> byAddress;
    // Equal bytes elsewhere, as in another file. They are held, so that their address can't come to mean others.
    std::vector<QByteArray> twins;

    void addTwin(const QByteArray& bytes, const PictureAtomPtr& atom)
    {
        std::erase_if(twins, [&](const QByteArray& twin) {
            const bool isUnused = twin.isDetached();
            if (isUnused)
                byAddress.remove(twin.constData());
            return isUnused || twin.constData() == bytes.constData();
        });
        twins.push_back(bytes);
        byAddress.insert(bytes.constData(), atom);
    }
};

Registry& registry()
{
    static auto* all = new Registry; // atoms may go after everything else
    return *all;
}

// A page that is painted after each typed letter asks for its pictures anew each time, and whoever goes through a deck
// comes back to its first. Those of late stay, with what they have unpacked; their bytes are those of their file.
struct Lately {
    std::mutex mutex; // atoms may end under it, as they take another one
    QCache<const PictureAtom*, PictureAtomPtr> atoms{128 << 10}; // kilobytes
};

Lately& lately()
{
    static auto* all = new Lately;
    return *all;
}

PictureAtomPtr kept(const PictureAtomPtr& atom)
{
    if (!atom)
        return atom;
    Lately& all = lately();
    const std::lock_guard lock(all.mutex);
    if (!all.atoms.object(atom.get()))
        all.atoms.insert(atom.get(), new PictureAtomPtr(atom), atom->data().size() / 1024 + 1);
    return atom;
}

QByteArray encoded(const QImage& image, const char* format, int quality)
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    return image.save(&buffer, format, quality) ? bytes : QByteArray();
}

} // namespace

PictureAtom::PictureAtom(const QByteArray& bytes, const QByteArray& digest)
    : m_bytes(bytes)
    , m_digest(digest)
    , m_image(ovpt::VariantImage::fromRawData(bytes))
{
    const Format* known = formatNamed(format());
    m_type = known ? known->type : m_image.isNull() ? Unknown : Other;
}

PictureAtom::~PictureAtom()
{
    Registry& all = registry();
    const std::lock_guard lock(all.mutex);
    // Another atom with the same content may have been made since the last owner let go of this one.
    if (all.byDigest.value(m_digest).expired())
        all.byDigest.remove(m_digest);
    if (all.byAddress.value(m_bytes.constData()).expired())
        all.byAddress.remove(m_bytes.constData());
}

PictureAtomPtr PictureAtom::fromData(const QByteArray& bytes)
{
    if (bytes.isEmpty())
        return nullptr;
    // Atoms take the lock when they end, so none may end while it is held.
    Registry& all = registry();
    PictureAtomPtr same;
    {
        const std::lock_guard lock(all.mutex);
        same = all.byAddress.value(bytes.constData()).lock();
    }
    if (same && same->data().size() == bytes.size())
        return kept(same);
    const QByteArray digest = digestOf(bytes);
    PictureAtomPtr made(new PictureAtom(bytes, digest));
    PictureAtomPtr known;
    {
        const std::lock_guard lock(all.mutex);
        known = all.byDigest.value(digest).lock();
        if (known) {
            all.addTwin(bytes, known);
        } else {
            all.byDigest.insert(digest, made);
            all.byAddress.insert(bytes.constData(), made);
        }
    }
    return kept(known ? known : made);
}

PictureAtomPtr PictureAtom::fromFile(const QString& path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? fromData(file.readAll()) : nullptr;
}

PictureAtomPtr PictureAtom::fromImage(const QImage& image, Type type, int quality)
{
    const char* format = type == Bitmap ? "bmp" : type == Jpeg ? "jpeg" : "png";
    return fromData(encoded(image, format, quality));
}

PictureAtomPtr PictureAtom::fromBitmap(int type, const ovpt::NativeBitmap& bitmap, const PictureAtomPtr& old)
{
    if (bitmap.isNull())
        return nullptr;
    QImage image = bitmap.toImage();
    if (old && image.dotsPerMeterX() <= 0) {
        image.setDotsPerMeterX(qRound(old->image().originalDpiX() / 0.0254));
        image.setDotsPerMeterY(qRound(old->image().originalDpiY() / 0.0254));
    }
    constexpr int goodQuality = 90;
    return fromImage(image, static_cast<Type>(type), type == Jpeg ? goodQuality : -1);
}

void letKeptPicturesGo()
{
    Lately& all = lately();
    const std::lock_guard lock(all.mutex);
    all.atoms.clear();
}

QByteArray PictureAtom::contentType() const
{
    const Format* known = formatNamed(format());
    return known ? known->contentType : "application/octet-stream";
}

QByteArray PictureAtom::suffix() const
{
    const Format* known = formatNamed(format());
    return known ? known->suffix : "bin";
}

QSizeF PictureAtom::naturalSize() const
{
    const auto points = [](int pixels, double dpi) { return pixels * pointsPerInch / (dpi < 1 ? standardDpi : dpi); };
    return {points(m_image.orgWidth(), m_image.originalDpiX()), points(m_image.orgHeight(), m_image.originalDpiY())};
}

PictureAtomPtr convertBlipToPng(const PictureAtomPtr& atom)
{
    if (!atom || atom->type() == PictureAtom::Png)
        return atom;
    const QImage image = atom->image().toImage();
    return image.isNull() ? nullptr : PictureAtom::fromImage(image);
}

bool CanDecreaseDPI(const PictureAtom& atom, const QSizeF& shownPoints)
{
    if (shownPoints.isEmpty() || !atom.image().isRasterImage())
        return false;
    const double x = atom.image().orgWidth() * pointsPerInch / shownPoints.width();
    const double y = atom.image().orgHeight() * pointsPerInch / shownPoints.height();
    return std::max(x, y) > sharpestDpi;
}

} // namespace drawing
