/*
 * Paints layouts, slides and the first slides of presentation files into small images, and packs
 * the lists as maps with a PNG in Base64. The helper holds a reference to one presentation, from
 * which the page size and the layouts come; presets are opened from a folder one at a time and
 * dropped after painting. Nothing is kept between calls, so each list is painted anew.
 */
#include "host/drawing/thumbnails.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/drawing/slidepainter.h"

#include <QBuffer>
#include <QDir>

#include <cmath>

namespace
{

constexpr double twipsPerPoint = 20;

QString base64Png(const QImage& image)
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "png");
    return QString::fromLatin1(bytes.toBase64());
}

// Picks the nearest of the three ratios by plain difference; on a tie 4:3 wins, then 16:9. A page
// of 16:10 has the ratio 1.6, which is 0.18 from 16:9 and 0.27 from 4:3, so it counts as Wide. A
// square one counts as Standard.
IKSlideLayoutHelp::SizeKind sizeKindOf(const PageSetup& setup)
{
    const double ratio = double(setup.width()) / setup.height();
    const double toWide = std::abs(ratio - 16.0 / 9);
    const double toStandard = std::abs(ratio - 4.0 / 3);
    const double toPhone = std::abs(ratio - 9.0 / 16);
    if (toStandard <= toWide && toStandard <= toPhone)
        return IKSlideLayoutHelp::Standard;
    return toWide <= toPhone ? IKSlideLayoutHelp::Wide : IKSlideLayoutHelp::Phone;
}

class SlideLayoutHelp : public IKSlideLayoutHelp
{
public:
    explicit SlideLayoutHelp(_Presentation& presentation)
        : m_presentation(presentation)
    {
    }

    QSizeF pageSize() const override
    {
        if (m_presentation.isClosed())
            return {};
        return QSizeF(m_presentation.pageSetup().width(), m_presentation.pageSetup().height()) * twipsPerPoint;
    }

    QImage slideImage(_Slide& slide, const QSize& pixels) const override { return drawing::paintSlide(slide, pixels); }

    // Layouts that can't be painted are skipped and don't use up the count, while "index" remains
    // the layout's number in the master. With start 2 and count 3, and layout 4 not paintable, the
    // list holds the layouts 3, 5 and 6.
    QVariantList layoutThumbnails(const SlideBase* page, const QSize& pixels, int start, int count) const override
    {
        const _Master* master = masterOf(page);
        if (!master || start < 0)
            return {};
        drawing::KDrawingEnvParam withPrompts; // without them most layouts are as white as the next
        withPrompts.paintsPrompts = true;
        QVariantList thumbnails;
        for (int number = start + 1; number <= master->layoutCount(); ++number) {
            if (count >= 0 && thumbnails.size() == count)
                break;
            CustomLayout* layout = master->layout(number);
            const QImage image = layout ? drawing::paintSlide(*layout, pixels, withPrompts) : QImage();
            if (image.isNull())
                continue;
            thumbnails.append(QVariantMap{{QStringLiteral("layoutId"), layout->id()},
                                          {QStringLiteral("name"), layout->name()},
                                          {QStringLiteral("index"), number},
                                          {QStringLiteral("thumb"), base64Png(image)}});
        }
        return thumbnails;
    }

    // The shape of a page is known only once its file is open, so the files before the wanted page
    // are opened again on each call. Only files that open, have a slide and match the shape are
    // counted: page 1 with a page size of 4 skips four matches and returns those with index 5 to
    // 8.
    QVariantList presetThumbnails(const QSize& pixels, int sizeKind, const QString& folder, int page,
                                  int pageSize) const override
    {
        if (folder.isEmpty() || page < 0 || pageSize <= 0)
            return {};
        const QFileInfoList files = QDir(folder).entryInfoList({QStringLiteral("*.pptx")}, QDir::Files, QDir::Name);
        const int first = page * pageSize;
        QVariantList thumbnails;
        int index = 0; // among the files with this shape of page
        for (const QFileInfo& file : files) {
            if (thumbnails.size() == pageSize)
                break;
            const std::unique_ptr<_Presentation> preset = _Presentation::open(file.absoluteFilePath());
            if (!preset || preset->slides().count() == 0 || sizeKindOf(preset->pageSetup()) != sizeKind)
                continue;
            if (++index <= first)
                continue;
            const QImage image = drawing::paintSlide(*preset->slides().item(1), pixels);
            thumbnails.append(QVariantMap{{QStringLiteral("path"), file.absoluteFilePath()},
                                          {QStringLiteral("name"), file.completeBaseName()},
                                          {QStringLiteral("index"), index},
                                          {QStringLiteral("thumb"), base64Png(image)}});
        }
        return thumbnails;
    }

private:
    // A free page is treated like a missing one and gets the master of the first design. Null when
    // the presentation is closed or has no design.
    const _Master* masterOf(const SlideBase* page) const
    {
        if (m_presentation.isClosed())
            return nullptr;
        if (page && !page->isFree())
            return page->master();
        const Design* first = m_presentation.designs().item(1);
        return first ? &first->master() : nullptr;
    }

    _Presentation& m_presentation;
};

} // namespace

std::unique_ptr<IKSlideLayoutHelp> CreateSlideLayoutHelp(_Presentation* presentation)
{
    // This covers only the moment of creation. The presentation may be closed later, which is why
    // pageSize() and masterOf() ask again.
    if (!presentation || presentation->isClosed())
        return nullptr;
    return std::make_unique<SlideLayoutHelp>(*presentation);
}
