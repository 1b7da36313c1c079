#include "zenpando/document/base/slide_size.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/model.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/tags.h"

#include <QStringList>

#include <algorithm>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// Options under which a presentation remembers its first slide size, in twips.
enum : int { OriginalWidth = 0x5A01, OriginalHeight = 0x5A02 };

struct Form {
    SlideSizeKind kind;
    ScreenType screen;
    double ratio;
    const char* ratioText;
    const char* name;
};

constexpr Form wide = {WideSlides, WideScreen, 16.0 / 9, "16:9", "wide"};
// A ratio in the middle between two forms is that of the earlier one.
constexpr Form forms[] = {{StandardSlides, StandardScreen, 4.0 / 3, "4:3", "standard"},
                          wide,
                          {PhoneSlides, PhoneScreen, 9.0 / 16, "9:16", "phone"}};

const Form& formOf(int screenType)
{
    const auto* found = std::find_if(std::begin(forms), std::end(forms),
                                     [screenType](const Form& form) { return form.screen == screenType; });
    return found == std::end(forms) ? wide : *found;
}

const Form& formOf(_Presentation* presentation)
{
    const QSizeF size = getSlideSize(presentation);
    if (size.isEmpty())
        return wide;
    const double ratio = size.width() / size.height();
    return *std::min_element(std::begin(forms), std::end(forms), [ratio](const Form& a, const Form& b) {
        return std::abs(a.ratio - ratio) < std::abs(b.ratio - ratio);
    });
}

bool isSameSize(const QSizeF& a, const QSizeF& b)
{
    return qFuzzyCompare(float(a.width()), float(b.width())) && qFuzzyCompare(float(a.height()), float(b.height()));
}

} // namespace

namespace
{

// Shapes that show a value have on record how long they may grow, and how far others stand from them.
class RecordedLengths
{
public:
    explicit RecordedLengths(_Presentation& presentation)
    {
        for (_Slide* slide : presentation.slides().range())
            for (Shape* shape : slide->shapes().range())
                if (!shape->tags().value(TagKey::numVisualMaxWidth).isEmpty() ||
                    !shape->tags().value(TagKey::numVisualMaxHeight).isEmpty() ||
                    !shape->tags().value(TagKey::followerGaps).isEmpty())
                    m_shapes.push_back({shape, std::max(shape->width(), shape->height())});
    }

    HRESULT scale() const
    {
        const auto longest = std::ranges::max_element(m_shapes, {}, &Measured::length);
        if (longest == m_shapes.end() || longest->length <= 0)
            return S_OK;
        const double factor = std::max(longest->shape->width(), longest->shape->height()) / longest->length;
        for (const Measured& one : m_shapes)
            for (const QString& tag : {TagKey::numVisualMaxWidth, TagKey::numVisualMaxHeight, TagKey::followerGaps})
                if (const HRESULT code = scaleTag(one.shape->tags(), tag, factor); failed(code))
                    return code;
        return S_OK;
    }

private:
    struct Measured {
        Shape* shape;
        double length; // before
    };

    static HRESULT scaleTag(Tags& tags, const QString& tag, double factor)
    {
        QStringList lengths = tags.value(tag).split(QLatin1Char(';'), Qt::SkipEmptyParts);
        if (lengths.isEmpty())
            return S_OK;
        for (QString& length : lengths)
            length = QString::number(length.toDouble() * factor, 'f', 3);
        return tags.add(tag, lengths.join(QLatin1Char(';')));
    }

    std::vector<Measured> m_shapes;
};

} // namespace

SlideSizeKind slideSizeKind(_Presentation* presentation)
{
    return formOf(presentation).kind;
}

QString aspectRatioText(_Presentation* presentation)
{
    return QLatin1String(formOf(presentation).ratioText);
}

ScreenType screenTypeOf(_Presentation* presentation)
{
    return formOf(presentation).screen;
}

ScreenType activePresentationScreenType()
{
    return screenTypeOf(getActivePresentation());
}

QString screenTypeRatioText(int screenType)
{
    return QLatin1String(formOf(screenType).ratioText);
}

QString screenTypeName(int screenType)
{
    return QLatin1String(formOf(screenType).name);
}

QSizeF getSlideSize(_Presentation* presentation)
{
    float width = 0;
    float height = 0;
    if (!presentation || failed(presentation->pageSetup().getWidth(&width)) ||
        failed(presentation->pageSetup().getHeight(&height)))
        return {};
    return {width, height};
}

QSizeF getOwnerSlideSize(const AbstractModel* object, SizeUnit unit)
{
    const QSizeF size = object ? getSlideSize(&object->presentation()) : QSizeF();
    if (unit == SizeUnit::Points || !size.isValid())
        return size;
    return {pointsToTwips(size.width()), pointsToTwips(size.height())};
}

QSize scaledSlideSize(_Presentation* presentation, const QSize& box)
{
    const QSizeF size = getSlideSize(presentation);
    if (size.isEmpty())
        return box;
    const double ratioX = box.width() / size.width();
    const double ratioY = box.height() / size.height();
    if (ratioY > ratioX)
        return {box.width(), int(std::lround(size.height() * ratioX))};
    return {int(std::lround(size.width() * ratioY)), box.height()};
}

HRESULT matchPresentationSlideSize(_Presentation* first, _Presentation* second, bool resizeSecond, ScaleMode mode)
{
    const QSizeF firstSize = getSlideSize(first);
    const QSizeF secondSize = getSlideSize(second);
    if (firstSize.isEmpty() || secondSize.isEmpty())
        return E_FAIL;
    if (isSameSize(firstSize, secondSize))
        return S_OK;
    _Presentation& resized = resizeSecond ? *second : *first;
    const QSizeF original = originalSlideSize(&resized);
    resized.setOption(OriginalWidth, qRound(pointsToTwips(original.width())));
    resized.setOption(OriginalHeight, qRound(pointsToTwips(original.height())));

    PageSetup& setup = resized.pageSetup();
    const QSizeF& wanted = resizeSecond ? firstSize : secondSize;
    const RecordedLengths lengths(resized);
    HRESULT code = setup.setScaleMode(mode);
    if (succeeded(code))
        code = setup.setSize(float(wanted.width()), float(wanted.height()));
    return failed(code) ? code : lengths.scale();
}

HRESULT adaptSlideSize(_Presentation* first, _Presentation* second, bool resizeSecond)
{
    return matchPresentationSlideSize(first, second, resizeSecond, ScaleMode::KeepFullBleed);
}

QSizeF originalSlideSize(_Presentation* presentation)
{
    if (!presentation || presentation->option(OriginalWidth) <= 0)
        return getSlideSize(presentation);
    return {twipsToPoints(presentation->option(OriginalWidth)), twipsToPoints(presentation->option(OriginalHeight))};
}

bool slideSizesEqual(_Presentation* first, _Presentation* second)
{
    const QSizeF firstSize = getSlideSize(first);
    const QSizeF secondSize = getSlideSize(second);
    return !firstSize.isValid() || !secondSize.isValid() || isSameSize(firstSize, secondSize);
}

} // namespace BEAUTIFYDOCUMENT
