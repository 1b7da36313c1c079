// Presentations as files: what pages want to know of them, and new presentations made after them.
#pragma once

#include "host/base/result.h"

#include <QMap>
#include <QSize>
#include <QStringList>

#include <functional>
#include <memory>

class CustomLayout;
class Design;
class SlideRange;
class _Presentation;

namespace BEAUTIFYDOCUMENT
{

QString presentationFilePath(_Presentation* presentation); // empty before the first save

// A few short texts of the active presentation, by which the service recommends others.
struct RecommendationSample {
    QString name;
    QString folder;
    QStringList texts;
};
HRESULT collectRecommendationTexts(RecommendationSample* out);

// Opens a file in the current window. Null when that fails.
_Presentation* openPresentationFile(const QString& path);

// A hidden presentation with the slide size of the file; the usual size when it can't be opened.
std::unique_ptr<_Presentation> createPresentationLikeFile(const QString& path, const QString& password = {},
                                                          bool keepFirstSlide = false);

// A hidden presentation of copies of the slides, all of one presentation, with the designs that they use and no other.
// The first one keeps its number.
// The choice says which layouts stay that no slide uses; empty: none. Null on failure.
using KeepsLayout = std::function<bool(const CustomLayout&)>;
std::unique_ptr<_Presentation> createPresentationOfSlides(const SlideRange& slides, const KeepsLayout& keeps = {});

constexpr int atTheEnd = -1;
// Brings one slide of a file into a presentation, in the presentation's size. Numbers count from 1. "schemeKey" gets
// the key of the colour list that the file's accents are equal to; else it stays.
HRESULT insertSlideFromFileMatchingScheme(_Presentation* target, int number, const QString& path,
                                          const QString& password, int sourceNumber, QString* schemeKey = nullptr,
                                          const QMap<QString, QStringList>& schemes = {});

QString renderSelectedSlidesThumbnail(const QSize& size); // path of a picture; empty on failure
QSize thumbnailSizeForScreenType(int screenType);         // pixels of the screen; not valid for unknown types

} // namespace BEAUTIFYDOCUMENT
