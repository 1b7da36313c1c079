#include "zenpando/document/designs/presentation_files.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide_numbers.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

QString sampled(const QString& text)
{
    constexpr int longest = 40;
    QString letters;
    std::copy_if(text.begin(), text.end(), std::back_inserter(letters),
                 [](QChar c) { return c != QLatin1Char('.') && !c.isSpace(); });
    return letters.left(longest);
}

// What a slide uses refuses to go.
void stripToSlideDesigns(_Presentation& presentation, const KeepsLayout& keeps)
{
    for (_Master* master : std::vector(presentation.designs().masters())) {
        if (succeeded(master->design()->remove()))
            continue;
        for (CustomLayout* layout : std::vector(master->layouts()))
            if (!keeps || !keeps(*layout))
                layout->remove();
    }
}

} // namespace

QString presentationFilePath(_Presentation* presentation)
{
    if (!presentation || presentation->path().isEmpty())
        return {};
    return QFileInfo(QDir(presentation->path()), presentation->name()).absoluteFilePath();
}

HRESULT collectRecommendationTexts(RecommendationSample* out)
{
    constexpr int most = 10; // slides, shapes of a slide, and texts before the last slide that is read
    _Presentation* presentation = getActivePresentation();
    if (!presentation || !out)
        return E_FAIL;
    out->name = presentation->name();
    out->folder = presentation->path();
    out->texts.clear();
    const int slides = std::min(presentation->slides().count(), most);
    for (int number = 1; number <= slides && out->texts.size() < most; ++number) {
        Shapes& shapes = presentation->slides().item(number)->shapes();
        for (int i = 1; i <= std::min(shapes.count(), most); ++i)
            if (QString text; succeeded(getShapeText(shapes.item(i), &text)) && !text.isEmpty())
                out->texts.append(sampled(text));
    }
    return S_OK;
}

_Presentation* openPresentationFile(const QString& path)
{
    auto* window = kxApp ? qobject_cast<KxMainWindow*>(kxApp->currentMainWindow()) : nullptr;
    if (!window || !QFileInfo(path).isFile())
        return nullptr;
    _Presentation* opened = DocumentCollection::instance().open(path);
    if (opened)
        window->showDocument(*opened);
    return opened;
}

std::unique_ptr<_Presentation> createPresentationLikeFile(const QString& path, const QString& password,
                                                          bool keepFirstSlide)
{
    std::unique_ptr<_Presentation> created = _Presentation::create();
    if (!created)
        return nullptr;
    if (!path.isEmpty()) {
        const OpenFreePresentationFileHelper file(path, password);
        if (_Presentation* like = file.GetPresentation())
            adaptSlideSize(like, created.get(), true);
    }
    if (_Slide* first = keepFirstSlide ? nullptr : created->slides().item(1))
        first->remove();
    return created;
}

std::unique_ptr<_Presentation> createPresentationOfSlides(const SlideRange& slides, const KeepsLayout& keeps)
{
    std::unique_ptr<_Presentation> created =
        slides.count() > 0 ? _Presentation::createLike(slides.item(1)->presentation()) : nullptr;
    if (!created || failed(slides.copyTo(*created, 0, nullptr)) ||
        failed(setFirstNumber(*created, shownNumber(*slides.item(1)))))
        return nullptr;
    stripToSlideDesigns(*created, keeps);
    return created;
}

HRESULT insertSlideFromFileMatchingScheme(_Presentation* target, int number, const QString& path,
                                          const QString& password, int sourceNumber, QString* schemeKey,
                                          const QMap<QString, QStringList>& schemes)
{
    if (!target || (number < 1 && number != atTheEnd))
        return E_FAIL;
    const OpenFreePresentationFileHelper file(path, password);
    _Presentation* source = file.GetPresentation();
    _Slide* slide = getSlideByIndex(source, sourceNumber);
    if (!slide)
        return E_FAIL;
    if (const HRESULT code = matchPresentationSlideSize(target, source, true); failed(code))
        return code;
    const int position = number == atTheEnd ? target->slides().count() : number - 1;
    SlideRange inserted;
    const HRESULT code = SlideRange({slide}).copyTo(*target, position, &inserted);
    if (failed(code))
        return code;
    processSlideRangeShapes(inserted);
    if (!schemeKey)
        return code;
    const QStringList accents = accentColorNames(source);
    const auto found = std::find(schemes.begin(), schemes.end(), accents);
    if (found != schemes.end())
        *schemeKey = found.key();
    return code;
}

QString renderSelectedSlidesThumbnail(const QSize& size)
{
    return exportSlideRangeThumbnail(getSelectionSlideRange(), size);
}

QSize thumbnailSizeForScreenType(int screenType)
{
    QSizeF size;
    switch (screenType) {
    case StandardScreen:
        size = {120, 90};
        break;
    case WideScreen:
        size = {160, 90};
        break;
    case PhoneScreen:
        size = {120, 213};
        break;
    default:
        return {};
    }
    return KQUARXStyle::dpiScaledSize(size).toSize();
}

} // namespace BEAUTIFYDOCUMENT
