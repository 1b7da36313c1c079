// What a whole slide holds, as the matching of designs needs it.
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/info/unitinfotree.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/units/kbeautifyslide.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Goes out as a number under "layoutType". For a slide read from the store, the reading's own
// value overwrites it afterwards.
enum LayoutType : int { WithoutDiagram = 1, WithDiagram = 2 };

// The letter is asked first, so a shape of another type stays however large it is.
bool isSlideCoveringPicture(const KPandoBeautifyUnit* unit)
{
    constexpr double mostOfTheSlide = 0.65;
    return unit->unitTypeLetter() == QLatin1String("d") &&
           shapeCoversSlide(getDrawingShape(unit->shape()), mostOfTheSlide);
}

UnitInfoTree::Units topLevelUnits(const KBeautifySlide& slide)
{
    return slide.findChildUnits({}, {}, {});
}

// A slide that is no beautify slide gets the fixed category "diagram". The template index and both
// entries of the master are written in either case.
void describeOrigin(const KBeautifySlide& slide, QVariantMap& info)
{
    info.insert(QStringLiteral("category"),
                slide.isBeautifySlide() ? slide.templateCategory() : QStringLiteral("diagram"));
    info.insert(QStringLiteral("tdx"), slide.templateIndex());
    info.insert(QStringLiteral("mCategory"), slide.masterTemplateCategory());
    info.insert(QStringLiteral("mTdx"), slide.masterTemplateIndex().toInt());
}

// The slide must have its units already: one caller builds them, the other splits the text slide.
// The tree works with its default options here.
void describeSlide(const KBeautifySlide& slide, QVariantMap& info)
{
    describeOrigin(slide, info);
    info.insert(QStringLiteral("tp"), slide.slideType());
    UnitInfoTree tree;
    tree.build(topLevelUnits(slide), info);
    // The tree counts diagrams while it builds, so the name of the count can be asked only after
    // that.
    info.insert(QStringLiteral("diagCnt"), tree.diagramCountName());
}

// As the current reading sees the slide, or as its tags do.
QVariantMap matchInfo(_Slide& page, const MatchInfoOptions& options)
{
    KBeautifySlide slide(&page);
    QVariantMap info;
    describeOrigin(slide, info);
    const QSizeF size = getSlideSize(&page.presentation());
    info.insert(QStringLiteral("size"), QVariantMap{{QStringLiteral("w"), pointsToTwips(size.width())},
                                                    {QStringLiteral("h"), pointsToTwips(size.height())}});
    const QString recognizedType = slide.recognizedSlideType();
    // A reading that names no type leaves the answer to the tags. The caller's output below still
    // gets the recognized type as it is, even when it is empty.
    info.insert(QStringLiteral("tp"), recognizedType.isEmpty() ? slide.slideType() : recognizedType);
    if (options.recognizedSlideType)
        *options.recognizedSlideType = recognizedType;

    slide.refreshUnits();
    UnitInfoTree::Units units = topLevelUnits(slide);
    // Filtered before the tree is built, so a dropped picture is missing from the shape ids and
    // unit ids as well as from the groups.
    if (options.dropsCoveringPictures)
        std::erase_if(units, isSlideCoveringPicture);
    UnitInfoTree tree(options);
    tree.build(units, info);
    if (options.measuresObjects)
        info.insert(QStringLiteral("featureSupportUids"),
                    QVariantMap{{QStringLiteral("commonPicture"), tree.pictureUnitIds()}});
    info.insert(QStringLiteral("diagCnt"), tree.diagramCountName());
    info.insert(QStringLiteral("layoutType"), int(tree.diagramCount() > 0 ? WithDiagram : WithoutDiagram));
    info.insert(QStringLiteral("shapeid"), tree.shapeIds());
    info.insert(QStringLiteral("uid"), tree.unitIds());
    return info;
}

void nameReading(QVariantMap& info, const QString& type, int index, int textUneven)
{
    info.insert(QStringLiteral("regType"), type);
    info.insert(QStringLiteral("regIndex"), index);
    info.insert(QStringLiteral("textUneven"), textUneven);
}

} // namespace

// Appends one map for each reading of the store, from the last to the first: with three readings
// the maps stand for the indexes 2, 1 and 0. When the store is missing, empty or about another
// slide, a single map made from the tags is appended, with the index -1.
void KBeautifyOperations::buildSlideMatchInfo(_Slide& slide, QVariantList& infos, const MatchInfoOptions& options)
{
    const QString normal = QStringLiteral("normal");
    // The outputs are single places, while several readings may be described. The copy without
    // them serves the readings that are not current, which would otherwise overwrite or mix with
    // what the current one wrote. The description by tags leaves the outputs untouched too.
    MatchInfoOptions withoutOutputs = options;
    withoutOutputs.shapeTypes = nullptr;
    withoutOutputs.recognizedSlideType = nullptr;

    const RecognitionStore store = recognitionStore();
    if (!store || store->readings().isEmpty() || !store->speaksOf(slide)) {
        QVariantMap info = matchInfo(slide, withoutOutputs);
        nameReading(info, normal, -1, 0);
        infos.append(info);
        return;
    }
    // Kept before the loop, which moves the current index itself. Afterwards the store stands at
    // index 0, whatever was current before.
    const int current = store->currentIndex();
    for (int index = store->readings().size() - 1; index >= 0; --index) {
        // matchInfo takes no index; it sees the slide through the current reading, so that has to
        // be set first.
        store->setCurrentUnit(index);
        const SlideRecUnit& reading = store->currentUnit();
        QVariantMap info = matchInfo(slide, index == current ? options : withoutOutputs);
        // The reading that was current on entry is called "normal", whatever type it bears itself.
        nameReading(info, index == current ? normal : reading.recType, index, reading.textUneven);
        // Replaces the value that matchInfo derived from the number of diagrams.
        info.insert(QStringLiteral("layoutType"), reading.layoutType);
        infos.append(info);
    }
}

void KBeautifyOperations::buildSlideMatchInfo(_Slide& slide, QVariantList& infos)
{
    buildSlideMatchInfo(slide, infos, {});
}

HRESULT KBeautifyOperations::getSlideBeautifyInfo(_Slide& slide, QVariantMap& info)
{
    KBeautifySlide units(&slide);
    units.buildUnits();
    describeSlide(units, info);
    return S_OK;
}

// Fails before anything is written to the map when the slide can't be split.
HRESULT KBeautifyOperations::getTextSlideBeautifyInfo(_Slide& slide, QVariantMap& info)
{
    KBeautifySlide units(&slide);
    if (!units.splitTextSlide())
        return E_FAIL;
    describeSlide(units, info);
    return S_OK;
}
