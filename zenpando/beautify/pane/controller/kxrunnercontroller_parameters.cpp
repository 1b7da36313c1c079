// What the match is told of the slide, and what pages may ask of it.
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"

#include "host/addons/kpomraaccount.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/beautify/pane/controller/shape_statistics.h"
#include "zenpando/beautify/pane/controller/slide_features.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/online/requests/client_body.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int DesignsOnPage = 14;
constexpr int UsesOwnLook = 2; // "useSourceFormatType"

KxSmartBeautifyService& service()
{
    return *ZenPandoManager::instance()->getSmartBeautifyService();
}

// A picture that was not classified has no type entry and gives an empty string, which matches
// none of the types compared here.
QString typeOfPicture(const QVariant& info)
{
    return info.toMap().value("type").toString();
}

// Pictures that lose their sense when a part is cut off. A type can be several, joined by '#'.
bool _denyCropOf(const QVariantMap& imageInfos)
{
    static const QSet<QString> whole{"biaoge",         "tubiao",   "logo",
                                     "doc_real_shot",  "wenzi",    "phone_screenshot",
                                     "phone_pc_frame", "portrait", "license_certificate",
                                     "decoration",     "phone_pc_frame_user_info"};
    return std::any_of(imageInfos.begin(), imageInfos.end(), [](const QVariant& info) {
        // One matching part is enough: "logo#other" is split into "logo" and "other", and the
        // first denies the crop.
        return std::ranges::any_of(typeOfPicture(info).split('#'),
                                   [](const QString& type) { return whole.contains(type); });
    });
}

QStringList usedTemplateIndexes(_Slide& slide)
{
    QVariantList keys;
    collectUsedTemplateCatIdx(&slide.presentation(), slide.index(), &keys);
    QStringList indexes;
    // Keys have the form tag*index. With an accepted tag, "tag*12" adds "12"; a key with no star
    // or with more than one is passed over.
    for (const QVariant& key : std::as_const(keys))
        if (const QStringList parts = key.toString().split('*');
            parts.size() == 2 && isCustomOrBaseTag(parts[0]))
            indexes.append(parts[1]);
    return indexes;
}

} // namespace

bool KxRunnerController::hasFeature(const QString& name, bool only) const
{
    const QJsonArray features = m_extParams["features"].toArray();
    return features.contains(name) && (!only || features.size() == 1);
}

QString KxRunnerController::usedStyleCatTdx() const
{
    const QJsonValue style = m_extParams["usedStyleCatTdx"];
    // Category and index are joined without a separator, so "a" and 12 give "a12", the same form
    // as the keys of masterTypes in _onMasterInfoRequestDone. Without a style object the result is
    // empty.
    return style.isObject() ? style["cat"].toString() + QString::number(style["tdx"].toInt()) : QString();
}

void KxRunnerController::_collectRecParams(_Slide& slide)
{
    const QString ratio = screenTypeOf(&m_presentation) == StandardScreen ? "4:3" : "16:9";
    const KPomraAccount* account = getPomraAccount();
    // Goes in first, so that the values below win where both name the same key.
    m_known.matchParams.insert(clientBody());
    m_known.matchParams.insert({{"aspectRatio", ratio},
                                {"aspectRatioAdapt", ratio},
                                {"tdxs", usedTemplateIndexes(slide)},
                                {"entrance", "smartmenu"},
                                {"Origin", 0},
                                {"layoutType", 0},
                                {"preSlideType", m_known.slideType},
                                {"protocolVersion", "2.3"},
                                {"pageNum", DesignsOnPage},
                                {"hdid", KDcInfoCDetail::getHdid()},
                                {"userid", account ? account->userId().toLongLong() : 0}});
}

// Runs when the later of the two recognitions has ended, that of the slide or that of its pictures.
void KxRunnerController::_catchMatchExtraParam()
{
    // The picture recognition only has to have ended, while that of the slide must have succeeded.
    // Both reply handlers call this method, and the call that comes too early returns here.
    _Slide* slide = m_imageRecognition.state && m_recognition.hasSucceeded() ? slideToAskFor() : nullptr;
    if (!slide)
        return;
    const KRecognitionStoreScope recognition(m_known.store);
    KBeautifyOperations& operations = KBeautifyOperations::instance();
    QVariantMap& parameters = m_known.matchParams;

    // A copy, so that m_known.imageInfos keeps what the recognition said, whatever the marks
    // change.
    QVariantMap pictures = m_known.imageInfos;
    m_known.imageInfoMerged = operations.applyShapeTypeMarks(pictures);
    _collectSlideInfo(*slide);
    // The type must be exactly "portrait" and the picture the only one; "portrait#logo" does not
    // count here, though it does deny the crop. The key has to be set before _collectFeatures,
    // which looks for it.
    if (pictures.size() == 1 && typeOfPicture(pictures.first()) == "portrait")
        parameters.insert("creativecutout", "portrait");
    if (const QStringList variants = collectSlideVariants(&m_presentation, slide->index()); !variants.isEmpty())
        parameters.insert("usedDiagMbIds", variants);
    // Comes before tellDenyCrop and _collectFeatures, since both ask deniesCrop, which reads this
    // flag.
    m_known.hasPicturesToKeepWhole = _denyCropOf(pictures);
    tellDenyCrop();
    parameters.insert("features", _collectFeatures(*slide));

    QVariantList infos;
    operations.buildSlideMatchInfo(
        *slide, infos,
        {.measuresObjects = true, .includesTexts = bool(featureFlags() & FeatureTextToDiagram), .pictureInfo = pictures});
    parameters.insert("slideInfos", infos);
    parameters.insert("options", QVariantMap{{"mergeMultiFonts", true}, {"emptyText", m_hasUserText ? 0 : 1}});
}

bool KxRunnerController::deniesCrop() const
{
    return m_known.hasPicturesToKeepWhole || service().denyCrop();
}

void KxRunnerController::tellDenyCrop()
{
    // The parameters outlive a single match, so a former denial has to be taken out again and not
    // just left unset.
    if (deniesCrop())
        m_known.matchParams.insert("denyCrop", 1);
    else
        m_known.matchParams.remove("denyCrop");
}

// The cutout takes a request of its own, so it is matched only when it is asked for alone.
QStringList KxRunnerController::_collectFeatures(_Slide& slide)
{
    // Found once for the slide and then kept; a later call for a changed crop setting uses the
    // same flags.
    if (!m_known.featureFlags)
        m_known.featureFlags = slideFeatureFlags(slide);
    if (m_known.matchParams.contains("creativecutout"))
        *m_known.featureFlags |= FeatureCreativeCutout;
    // The exclusions are masked out of the answer only, not out of the kept flags, so cropping
    // comes back once it is no longer denied. With crop denied and no cutout wanted, both bits are
    // dropped.
    const unsigned leftOut = (deniesCrop() ? FeatureCreativeCrop : 0U) | (wantsCutout() ? 0U : FeatureCreativeCutout);
    return featureNames(featureFlags() & ~leftOut);
}

void KxRunnerController::_collectSlideInfo(_Slide& slide)
{
    m_known.shapeUnitTypes = collectShapeUnitTypes(slide);
    ShapeStatistics statistics;
    for (Shape* shape : slide.shapes().range()) {
        const QString type = m_known.shapeUnitTypes.value(shape->id());
        const bool isLogo = type == "j";
        // Shapes of type "j" and those with a table's type that are not real tables stay out of
        // the statistics. If nothing countable is left, isOk below becomes false.
        if (!isLogo && (!isTableUnitType(type) || isRealTable(shape)))
            statistics.add(*shape, type);
    }
    const QVariantMap kinds = statistics.shapeTypeInfo();
    m_known.slideInfo = {{"isOk", !kinds.isEmpty()}, {"data", QVariantMap{{"shapeTypeInfo", kinds}}}};
}

// The look that new designs should fit: the slide's, else its nearest neighbour's, else the presentation's own.
void KxRunnerController::_completeExtParams(const QJsonObject& designInfo)
{
    // The first entry that has a style ends the search, so the order of slidesScheme decides. If
    // the selected slide comes first without a style and a neighbour follows with one,
    // nearStyleCatTdx is set.
    for (const QJsonValue entry : designInfo["slidesScheme"].toArray()) {
        if (entry["catAndTdx"].isUndefined())
            continue;
        m_extParams.insert(entry["bSelectedSlide"].toBool() ? "curSlideStyleCatTdx" : "nearStyleCatTdx",
                           entry["catAndTdx"]);
        return;
    }
    if (designInfo["isOrgBlank"].toBool())
        m_extParams.insert("blankTdx", designInfo["blankTdx"].toInt());
    else
        m_extParams.insert("useSourceFormatType", UsesOwnLook);
}
