/*
 * Paints whole pages and loose groups of shapes into images, and writes page images to files. A
 * page is painted from the back: background, then the shapes of its master and layout, then its
 * own, all with the theme and page of the one being looked at. Requests for a page picture first
 * try a cache whose key is built from the page's state, unless the environment holds something the
 * key leaves out. Large photos are unpacked in parallel before painting starts. Loose shapes take
 * another path: their models are shifted so that their common bounds begin at the image's corner.
 */
#include "host/drawing/slidepainter.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/devicelayer.h"
#include "host/drawing/fillpainter.h"
#include "host/drawing/mediacovers.h"
#include "host/drawing/pixelallowance.h"
#include "host/drawing/shapepainter.h"
#include "host/package/package.h"
#include "host/text/fonts.h"

#include <QBuffer>
#include <QCache>
#include <QImageWriter>
#include <QSaveFile>
#include <QThreadPool>

#include <cmath>

namespace drawing
{

namespace
{

constexpr double twipsPerPoint = 20;
constexpr double twipsPerInch = 1440;
constexpr double pixelsPerPoint = 96.0 / 72;
constexpr double emuPerTwip = 635;
constexpr double inchesPerMeter = 1 / 0.0254;
constexpr QSize usualPage(960, 540); // pixels

QSizeF pageSize(const SlideBase& page)
{
    const PageSetup& setup = page.presentation().pageSetup();
    return QSizeF(setup.width(), setup.height()) * twipsPerPoint;
}

QImage emptyImage(const QSize& pixels, double dotsPerInch = 96)
{
    QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
    // The image is null for an empty size or when memory runs out, and callers check for that.
    if (image.isNull())
        return image;
    // A new QImage holds arbitrary pixels, so it is made transparent first.
    image.fill(0);
    // 96 dots per inch are 96 / 0.0254 = 3779.5, rounded to 3780 per metre.
    image.setDotsPerMeterX(qRound(dotsPerInch * inchesPerMeter));
    image.setDotsPerMeterY(qRound(dotsPerInch * inchesPerMeter));
    return image;
}

void setRenderHints(QPainter& painter)
{
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing | QPainter::SmoothPixmapTransform);
}

// Pictures of unchanged pages. The key holds all that a picture depends on, so nothing has to be dropped by hand.
class PictureCache
{
public:
    static PictureCache& instance()
    {
        static PictureCache cache;
        return cache;
    }

    // The environment's theme agent, paintsText and paintsOwnShapes are not part of the key.
    // Whoever uses the cache has to keep pictures that depend on them out of it. A new setting
    // that changes the look must be added here or kept out in the same way.
    static QByteArray keyOf(const SlideBase& page, const QSize& pixels, const KDrawingEnvParam& environment)
    {
        const _Presentation& presentation = page.presentation();
        const pugi::xml_node main = presentation.package().mainPart()->root();
        QByteArray key;
        QDataStream stream(&key, QIODevice::WriteOnly);
        stream << presentation.id() << quint64(reinterpret_cast<quintptr>(&page)) << pixels << pageSize(page)
               << page.lookRevision() << text::fontsRevision() << main.attribute("firstSlideNum").as_int(1)
               << environment.paintsPrompts << quint64(reinterpret_cast<quintptr>(environment.typedShape))
               << (environment.paintsPrompts ? drawing::AbstractShape::visibleSelfRevision() : 0);
        // A slide moved to another position gets another key, as its number may be visible on it.
        if (const auto* slide = dynamic_cast<const _Slide*>(&page))
            stream << slide->index();
        // All parents count, even beyond a page that hides its master's shapes.
        for (const SlideBase* seen = &page; seen; seen = seen->parentPage())
            stream << quint64(reinterpret_cast<quintptr>(seen)) << chart::revisionWithCharts(*seen)
                   << mediaCoverLooks(*seen);
        return key;
    }

    QImage find(const QByteArray& key) const
    {
        const QImage* image = m_images.object(key);
        return image ? *image : QImage();
    }

    void insert(const QByteArray& key, const QImage& image)
    {
        // The cache owns the copy, which shares its pixels with the caller's image. The cost is in
        // kilobytes: 1920 by 1080 pixels of 4 bytes are 8100, so 16 such pictures fit into the
        // limit. Older ones drop out by themselves, and a picture above the limit is not kept.
        m_images.insert(key, new QImage(image), int(image.sizeInBytes() / 1024));
    }

    void clear() { m_images.clear(); }

private:
    static constexpr int limit = 128 * 1024; // kilobytes

    QCache<QByteArray, QImage> m_images{limit};
};

// What a page shows from the back: its master's shapes, its layout's, its own.
std::vector<SlideBase*> seenPages(SlideBase& page)
{
    std::vector<SlideBase*> pages{&page};
    // The page at the front is asked each time, so a layout can hide the master while the slide
    // still shows the layout. The list grows from [slide] to [layout, slide] to [master, layout,
    // slide].
    while (pages.front()->displayMasterShapes() != TriFalse) {
        SlideBase* parent = pages.front()->parentPage();
        if (!parent)
            break;
        pages.insert(pages.begin(), parent);
    }
    return pages;
}

// Photos take most of a page's time. They are unpacked side by side, so that painting finds them ready.
void unpackPhotos(SlideBase& page, const QSizeF& pixelsPerTwip)
{
    constexpr double worthAThread = 1e6; // pixels
    constexpr double mostAtOnce = 1.2e8; // the others wait for their turn
    double pixelsLeft = mostAtOnce;
    struct Photo {
        PictureAtomPtr atom;
        QSizeF shown;
    };
    std::vector<Photo> photos;
    for (SlideBase* seen : seenPages(page)) {
        for (const Shape* shape : seen->shapes().range()) {
            const Fill fill = shape->drawing().isPicture() ? shape->drawing().picture() : Fill();
            const PictureAtomPtr atom = fill.hasBlip() ? fill.blip().blipAtom() : nullptr;
            const bool isRaster = atom && atom->image().isRasterImage();
            // Whatever is no raster image counts 0 pixels and so falls below the bound.
            const double pixels = isRaster ? double(atom->image().orgWidth()) * atom->image().orgHeight() : 0;
            // One photo may take at most a third of the total, 40 million pixels, and no more than
            // is left. Photos passed over here are simply unpacked when they are painted.
            if (pixels < worthAThread || pixels > std::min(pixelsLeft, mostAtOnce / 3))
                continue;
            pixelsLeft -= pixels;
            const RelativeRectangle& crop = fill.sourceRectangle();
            // The size wanted is that of the whole picture, of which the shape shows only the
            // uncropped part. With 0.25 cut off left and right, 0.5 remains, so a shape 2000 twips
            // wide needs the picture at 4000.
            const QSizeF seenPart(1 - crop.left - crop.right, 1 - crop.top - crop.bottom);
            const QSizeF size = shape->drawing().frame().boundingRectangle(nullptr).size();
            if (seenPart.width() > 0 && seenPart.height() > 0) // else nothing is painted
                photos.push_back({atom, QSizeF(size.width() / seenPart.width() * pixelsPerTwip.width(),
                                               size.height() / seenPart.height() * pixelsPerTwip.height())});
        }
    }
    // A single photo gains nothing from a thread of its own.
    if (photos.size() < 2)
        return;
    // The tasks refer to elements of photos, so the pool must be declared after it: it is
    // destroyed first and waits for the tasks while the list still exists.
    QThreadPool pool; // waits for its work at the end
    for (const Photo& photo : photos)
        pool.start([&photo] { photo.atom->image().toImageFor(photo.shown); });
}

void paintShapesOf(QPainter& painter, SlideBase& page, bool withPlaceholders, const KDrawingEnvParam& environment)
{
    for (const Shape* shape : page.shapes().range()) {
        // Placeholders of a layout or master are patterns for the slide's own and are not shown
        // through it.
        if (!withPlaceholders && shape->isPlaceholder())
            continue;
        DefaultRenderModel(shape->drawing()).draw(painter, environment);
    }
}

// The shape as if the page began at another point. Counts in whole EMU, so that what stands at different places
// comes to lie on exactly the same numbers.
class MovedModel : public DelegateRubberRenderChildModel
{
public:
    // This one only borrows its source, which has to outlive it. The other constructor takes
    // ownership, as child models are made on the way and nobody else holds them.
    MovedModel(const ShapeVisual* source, const QPointF& origin)
        : DelegateRubberRenderChildModel(source)
        , m_origin(origin)
    {
    }
    MovedModel(std::unique_ptr<ShapeVisual> source, const QPointF& origin)
        : DelegateRubberRenderChildModel(source.get())
        , m_origin(origin)
        , m_owned(std::move(source))
    {
    }

    QRectF boundingRectangle(QTransform* toPage) const override
    {
        QTransform sourceToPage;
        const QRectF own = DelegateRubberRenderChildModel::boundingRectangle(&sourceToPage);
        if (!toPage)
            return QRectF(QPointF(), own.size());
        // The shape's corner is folded into the transform, so the rectangle begins at (0, 0) and
        // the whole place sits in dx and dy. Only these two are moved and rounded, while rotation
        // and scale stay exact.
        const QTransform local = QTransform::fromTranslate(own.x(), own.y()) * sourceToPage;
        *toPage = QTransform(local.m11(), local.m12(), local.m21(), local.m22(), moved(local.dx(), m_origin.x()),
                             moved(local.dy(), m_origin.y()));
        return QRectF(QPointF(), own.size());
    }

    std::unique_ptr<ShapeVisual> childModel(AbstractShape& child) const override
    {
        std::unique_ptr<ShapeVisual> model = DelegateRubberRenderChildModel::childModel(child);
        // Members are wrapped as well, otherwise a group's children would stay at their old place
        // on the page.
        return model ? std::make_unique<MovedModel>(std::move(model), m_origin) : nullptr;
    }

private:
    // From 1000.25 with the origin at 1000, 0.25 twips are 158.75 EMU, rounded to 159 and turned
    // back into twips.
    static double moved(double place, double origin) { return std::round((place - origin) * emuPerTwip) / emuPerTwip; }

    QPointF m_origin;
    std::unique_ptr<ShapeVisual> m_owned;
};

} // namespace

void paintBackground(QPainter& painter, SlideBase& page, const KDrawingEnvParam& environment)
{
    const ShapeRange background = page.background();
    // Items count from 1. Without a background nothing is painted and what lies below stays
    // visible.
    const Shape* item = background.item(1);
    if (!item)
        return;
    const FillFetcher fill = DefaultRenderModel(item->drawing()).fillFetcher(environment);
    FillArea area;
    area.bounds = QRectF(QPointF(), pageSize(page));
    area.path.addRect(area.bounds);
    const PainterStateGuard guard(painter);
    painter.setRenderHint(QPainter::Antialiasing, false); // the page's edge is the picture's edge
    paintFill(painter, area, fill.fill(), fill.interpreter());
}

void paintPage(QPainter& painter, SlideBase& page, const KDrawingEnvParam& environment)
{
    if (page.isFree())
        return;
    const PainterStateGuard guard(painter);
    setRenderHints(painter);
    const QSizeF scale = deviceScale(painter);
    const QSizeF size = pageSize(page);
    // Measured in the device's pixels for the whole page, and held until the page is finished.
    const ovpt::PixelAllowance allowance({size.width() * scale.width(), size.height() * scale.height()});
    // The copy carries this page's theme and the page itself, so that shapes of the layout and
    // master take their colours and background from the page looked at. An agent given by the
    // caller is kept.
    KDrawingEnvParam seenFromPage = environment;
    if (!seenFromPage.themeAgent)
        seenFromPage.themeAgent = &page.themeAgent();
    seenFromPage.page = &page;
    paintBackground(painter, page, seenFromPage);
    for (SlideBase* seen : seenPages(page))
        if (seen != &page || environment.paintsOwnShapes)
            paintShapesOf(painter, *seen, seen == &page, seenFromPage);
}

static QImage paintAnew(SlideBase& page, const QSize& pixels, const KDrawingEnvParam& environment)
{
    QImage image = emptyImage(pixels);
    if (image.isNull())
        return {};
    image.fill(Qt::white); // what a page without a background looks like
    ovpt::PainterExt painter(&image);
    const QSizeF size = pageSize(page);
    // Width and height have their own scale, so the page fills the image even if the proportions
    // differ. A page of 19200 twips on 1920 pixels gives 0.1.
    const QSizeF scale(pixels.width() / size.width(), pixels.height() / size.height());
    if (environment.paintsOwnShapes)
        unpackPhotos(page, scale);
    painter.scale(scale.width(), scale.height());
    paintPage(painter, page, environment);
    // Painting must have ended before the image is handed out.
    painter.end();
    return image;
}

QImage paintSlide(SlideBase& page, double factor)
{
    if (page.isFree())
        return {};
    const QSizeF points = pageSize(page) / twipsPerPoint;
    // With factor 1, a page of 960 by 540 points becomes 1280 by 720 pixels.
    return paintSlide(page, (points * pixelsPerPoint * factor).toSize());
}

QImage paintSlide(SlideBase& page, const QSize& pixels)
{
    return paintSlide(page, pixels, KDrawingEnvParam());
}

QImage paintSlide(SlideBase& page, const QSize& pixels, const KDrawingEnvParam& environment)
{
    if (page.isFree() || pixels.isEmpty())
        return {};
    // These settings change the picture but are not in the key, so such pictures neither come from
    // the cache nor go into it.
    if (environment.themeAgent || !environment.paintsText || !environment.paintsOwnShapes)
        return paintAnew(page, pixels, environment);
    const QByteArray key = PictureCache::keyOf(page, pixels, environment);
    QImage image = PictureCache::instance().find(key);
    if (!image.isNull())
        return image;
    image = paintAnew(page, pixels, environment);
    // A failed picture is not kept, so the next call tries again.
    if (!image.isNull())
        PictureCache::instance().insert(key, image);
    return image;
}

QImage paintSlideOnce(SlideBase& page, const QSize& pixels)
{
    // Neither looks into the cache nor adds to it.
    return page.isFree() || pixels.isEmpty() ? QImage() : paintAnew(page, pixels, {});
}

QImage keptPicture(const SlideBase& page, const QSize& pixels)
{
    // Never paints: the image is null unless a picture of this size and the present state is kept.
    // The key is that of a default environment.
    return page.isFree() ? QImage() : PictureCache::instance().find(PictureCache::keyOf(page, pixels, {}));
}

HRESULT exportSlide(SlideBase& page, QIODevice& device, const char* format, const QSize& pixels)
{
    // An empty size asks for the page's usual size.
    const QImage image = pixels.isEmpty() ? paintSlide(page) : paintSlide(page, pixels);
    if (image.isNull())
        return E_FAIL;
    return QImageWriter(&device, format).write(image) ? S_OK : E_FAIL;
}

void forgetPaintedSlides()
{
    PictureCache::instance().clear();
}

HRESULT exportSlide(SlideBase& page, const QString& path, const char* format, const QSize& pixels)
{
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return E_FAIL;
    // Returning without commit drops what was written, and a file already at the path stays as it
    // was. Only commit puts the new one in its place.
    if (const HRESULT code = exportSlide(page, file, format, pixels); failed(code))
        return code;
    return file.flush() && file.commit() ? S_OK : E_FAIL;
}

QImage paintShapes(const std::vector<AbstractShape*>& shapes, double dotsPerInch, const KDrawingEnvParam& environment)
{
    std::vector<DefaultRenderModel> models;
    for (AbstractShape* shape : shapes)
        if (shape && !shape->isFree())
            models.emplace_back(*shape);
    // Addresses are taken only once the list of models is complete, because growing it may move
    // them.
    std::vector<const ShapeVisual*> visuals;
    for (const DefaultRenderModel& model : models)
        visuals.push_back(&model);
    return paintShapes(visuals, dotsPerInch, environment);
}

QImage paintShapes(const std::vector<const ShapeVisual*>& models, double dotsPerInch,
                   const KDrawingEnvParam& environment)
{
    QRectF bounds;
    for (const ShapeVisual* model : models) {
        QTransform toPage;
        const QRectF own = model->boundingRectangle(&toPage);
        // A rotated shape counts with the upright rectangle around it.
        bounds |= toPage.mapRect(own);
    }
    const double pixelsPerTwip = dotsPerInch / twipsPerInch;
    // One twip more and rounding up keep the far edge inside. At 96 dots per inch, 1440 twips give
    // 1441 / 15 = 96.07, so 97 pixels. Without any models the result is a single transparent
    // pixel.
    const QSize pixels(int(std::ceil((bounds.width() + 1) * pixelsPerTwip)),
                       int(std::ceil((bounds.height() + 1) * pixelsPerTwip)));
    QImage image = emptyImage(pixels, dotsPerInch);
    if (image.isNull())
        return {};
    const ovpt::PixelAllowance allowance(pixels.expandedTo(usualPage)); // small shapes keep what they have on a page
    ovpt::PainterExt painter(&image);
    setRenderHints(painter);
    painter.scale(pixelsPerTwip, pixelsPerTwip);
    for (const ShapeVisual* model : models)
        MovedModel(model, bounds.topLeft()).draw(painter, environment);
    painter.end();
    return image;
}

} // namespace drawing
