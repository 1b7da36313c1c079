/*
 * Turns pictures into proposals for a theme: either one painted image of a whole slide or the
 * pictures in chosen shapes. Both ways collect their input on the calling thread, as functions
 * that yield an image, and pass it to start() with the theme's colours. The worker looks for the
 * best colour of each picture, and back in this object each colour becomes a scheme before the
 * signal goes out. The number of the run ties an answer to the request that it belongs to.
 */
#include "zenpando/fulltext/engine/colors/kxgetslidescolors.h"

#include "host/base/future.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/picture/common/picture_colors.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int schemeSize = 12;
constexpr int firstReplaced = 2; // the palette takes the places from dark 2 to accent 6

QJsonArray schemeFrom(const QColor& color, const QVector<QColor>& themeColors)
{
    QJsonArray names;
    if (!color.isValid() || themeColors.size() != schemeSize)
        return names;
    QVector<QColor> scheme = themeColors;
    const QVector<QColor> palette = paletteFromColor(color);
    // The palette may hold ten colours at most, since std::copy doesn't look at the end of the
    // scheme. Places that it doesn't reach keep the theme's colours, as the first two do.
    std::copy(palette.begin(), palette.end(), scheme.begin() + firstReplaced);
    for (const QColor& one : qAsConst(scheme))
        names.append(one.name());
    return names;
}

} // namespace

HRESULT KxGetSlidesColors::getSlideMainColorByThread(_Presentation* presentation, int slideNumber)
{
    constexpr int longestSide = 640; // pixels
    _Slide* slide = presentation ? presentation->slides().item(slideNumber) : nullptr;
    if (!slide)
        return E_FAIL;
    // Painted before the worker starts, which then gets the finished image and never touches the
    // slide.
    const QImage image = drawing::paintSlide(*slide, scaledSlideSize(presentation, {longestSide, longestSide}));
    if (image.isNull())
        return E_FAIL;
    start({[image] { return image; }}, themeColorsOfModel(slide));
    return S_OK;
}

HRESULT KxGetSlidesColors::getPictureMainColors(_Slide* slide, const QVector<int>& shapeIds)
{
    if (!slide)
        return E_FAIL;
    QVector<Picture> pictures;
    for (const int id : shapeIds) {
        Shape* shape = slide->presentation().findShapeById(slide->id(), id);
        // An id that yields no picture is passed over, so the results follow the pictures found
        // and not the places in shapeIds. The bytes are decoded later, on the worker.
        if (const drawing::PictureAtomPtr atom = getPictureBlipAtom(getDrawingShape(shape)))
            pictures.append([atom] { return QImage::fromData(atom->data()); });
    }
    start(pictures, themeColorsOfModel(slide));
    return S_OK;
}

void KxGetSlidesColors::start(const QVector<Picture>& pictures, const QVector<QColor>& themeColors)
{
    stop();
    const auto search = [pictures] {
        QVector<QColor> colors;
        for (const Picture& picture : pictures)
            colors.append(pickThemeColorsFromImage(picture()).best());
        return colors;
    };
    runOnWorker(search).finally(this, [this, themeColors, run = m_run](const Settled<QVector<QColor>>& found) {
        // stop() only raises the number; the answer of a run that was replaced or stopped is
        // dropped here.
        if (run != m_run)
            return;
        for (const QColor& color : found.valueOr({}))
            m_results.append(schemeFrom(color, themeColors));
        // No pictures, or a search that failed, still leave one empty scheme.
        if (m_results.isEmpty())
            m_results.append(QJsonArray());
        emit getColorsFinished();
    });
}

void KxGetSlidesColors::stop()
{
    ++m_run;
    m_results = {};
}
