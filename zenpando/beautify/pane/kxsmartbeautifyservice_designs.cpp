// The designs of a presentation, as matches want to know them.
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/designs/theme_colors.h"

#include <QSet>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int DefaultBlankTemplate = 20205081;
constexpr int OwnMaster = 1; // the type of templates that bring one
constexpr int SchemeColorCount = 12;

void appendSlideSchemeEntry(const QVariantList& designs, int designIndex, int slideIndex, bool isCurrentSlide,
                            _Presentation* presentation, QVariantList& scheme)
{
    // The index counts from 1, so 1 means designs[0]. 0 or a number past the end adds nothing.
    if (designIndex < 1 || designIndex > designs.size())
        return;
    const QVariantMap design = designs[designIndex - 1].toMap();
    const bool hasLook = design.value("masterType").toInt() == OwnMaster;
    // A neighbour without a master of its own has no look to offer. The current slide is listed
    // even so, with its indexes and the mark alone.
    if (!hasLook && !isCurrentSlide)
        return;
    QVariantMap entry{{"designIdx", designIndex}, {"slideIdx", slideIndex}};
    if (isCurrentSlide)
        entry.insert("bSelectedSlide", true);
    if (hasLook) {
        entry.insert("catAndTdx", QVariantMap{{"cat", design["cat"].toString()}, {"tdx", design["tdx"].toInt()}});
        _Slide* slide = getSlideByIndex(presentation, slideIndex);
        // Only a full set of twelve colours is passed on; a slide that isn't found yields none.
        if (const QStringList colors = slide ? themeColorNames(slide) : QStringList();
            colors.size() == SchemeColorCount)
            entry.insert("colors", colors);
    }
    scheme.append(entry);
}

// Each design once, at the nearest slide that has it.
QVariantList buildSlidesScheme(const QVariantMap& info, _Presentation* presentation, bool withNeighbours)
{
    const QVariantMap slide = info["slide"].toMap();
    const QVariantList designs = info["designs"].toList();
    // Left empty without neighbours, so the loop below makes no rounds and the current slide is
    // the sole candidate.
    const QVariantList designsOfSlides = withNeighbours ? info["slideDesignIdxs"].toList() : QVariantList();
    const int current = slide["slideIndex"].toInt();
    // An empty scheme makes buildDesignInfo() leave out "slidesScheme".
    if (withNeighbours && (current < 1 || current > designsOfSlides.size()))
        return {};

    QVariantList scheme;
    // Starts with the current slide's design, so that a neighbour sharing it isn't listed again.
    QSet<int> seen{slide["designIndex"].toInt()};
    appendSlideSchemeEntry(designs, slide["designIndex"].toInt(), current, true, presentation, scheme);
    // With five slides and the second one current, the pairs are 1 and 3, 0 and 4, -1 and 5, -2
    // and 6. Numbers outside the list give an invalid value, which isKnown sorts out. The last
    // distance, one less than the count, reaches from one end to the other.
    for (int distance = 1; distance < designsOfSlides.size(); ++distance) {
        for (const int number : {current - distance, current + distance}) {
            bool isKnown = false;
            // These indexes count from 0, those in "designIndex" from 1.
            const int design = designsOfSlides.value(number - 1).toInt(&isKnown) + 1;
            if (!isKnown || seen.contains(design))
                continue;
            // Noted even if no entry follows, since a design without a look has none at a farther
            // slide either.
            seen.insert(design);
            appendSlideSchemeEntry(designs, design, number, false, presentation, scheme);
        }
    }
    return scheme;
}

} // namespace

QJsonObject KxSmartBeautifyService::buildDesignInfo(const QVariantMap& indexes, const QMap<QString, int>& masterTypes,
                                                    _Presentation* presentation, bool withNeighbours)
{
    QVariantMap info = indexes;
    info.insert("blankTdx", DefaultBlankTemplate);
    info.insert("isOrgBlank", false);
    QVariantList designs = indexes["designs"].toList();
    for (QVariant& entry : designs) {
        QVariantMap design = entry.toMap();
        // "cat" and "tdx" are joined without a separator, so "ab" and 7 look up "ab7". An unknown
        // key gives 0, which isn't OwnMaster.
        const QString key = design.value("cat").toString() + QString::number(design.value("tdx").toInt());
        design.insert("masterType", design.contains("cat") ? masterTypes.value(key) : 0);
        // A sole design that names its own blank template replaces the defaults set above; take()
        // moves both values out of the design.
        if (designs.size() == 1 && design.contains("blankTdx")) {
            info.insert("blankTdx", design.take("blankTdx").toInt());
            info.insert("isOrgBlank", design.take("isOrgBlank").toBool());
        }
        entry = design;
    }
    // Must come before buildSlidesScheme(), which reads the "masterType" just added.
    info.insert("designs", designs);
    if (const QVariantList scheme = buildSlidesScheme(info, presentation, withNeighbours); !scheme.isEmpty())
        info.insert("slidesScheme", scheme);
    return QJsonObject::fromVariantMap(info);
}
