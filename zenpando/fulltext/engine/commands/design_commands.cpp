#include "zenpando/fulltext/engine/commands/design_commands.h"

#include "host/document/design.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/beautify/apply/deck/shape_pairing.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/kdoceditguard.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slide_backgrounds.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/unit_tags.h"
#include "zenpando/fulltext/engine/commands/color_rebinding.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/table/skin/ktableskin.h"
#include "zenpando/theme/colour/changer/kslidethemecolorchanger.h"

#include <QRegularExpression>

#include <algorithm>
#include <functional>
#include <numeric>

using namespace BEAUTIFYDOCUMENT;

static const FullTextCommandItem<KxChangeSkin> skinItem("ChangeSkin");
static const FullTextCommandItem<KxTidyLayout> layoutItem("TidyLayout");

namespace
{

using Flag = KSlideThemeColorChanger::Flag;

const QString textPage = QStringLiteral("text");
const QString sectionPage = QStringLiteral("sectionTitle");

HRESULT recolor(_Slide& slide, const KSlideRecognizeData& recognition, const QVector<QColor>& colors, int flags)
{
    KSlideThemeColorChanger changer;
    changer.setRecognitionContext(*recognition.store);
    return changer.applyThemeColors(&slide, colors, flags, BackgroundLight2);
}

// On the deck's own ground its titles can be read, and keep their colours.
HRESULT correctColorsBesideTitle(_Slide& slide, const KSlideRecognizeData& recognition)
{
    const SlideRecContext reading = *recognition.store;
    std::vector<Shape*> shapes;
    for (Shape* shape : slide.shapes().range())
        if (!isTitleUnitType(readUnitTypeAndTextSubtype(shape, &reading, true).type))
            shapes.push_back(shape);
    KSlideThemeColorChanger changer;
    changer.setRecognitionContext(reading);
    return changer.applyThemeColorsToSlide(&slide, ShapeRange(shapes), {}, Flag::CorrectTexts | Flag::CorrectShapes,
                                           BackgroundLight2);
}

QString backgroundKindOf(_Slide& slide)
{
    const QString own = slide.tags().value(TagKey::slideBackgroundType);
    return own.isEmpty() ? slideBackgroundStyle(slide.tags().value(TagKey::slideBackgroundKinds)) : own;
}

void pairByTemplate(CommandResult& result, _Presentation& design, KSlideRecognizeData& recognition, int slideId)
{
    const FeatureResult::UidPairs pairs = pairFirstSlideWithRecognition(&design, *recognition.store, slideId);
    if (pairs.isEmpty())
        return;
    if (!result.pairing)
        result.pairing = CommandResult::ShapePairing();
    result.pairing->units += pairs;
}

// The new fonts may be wider. Labels that reach out of their shapes are meant to.
HRESULT keepTextsInFrames(_Slide& slide)
{
    constexpr int fewestLines = 3;
    constexpr double tolerance = 20; // twips
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const text::TextBody* body = shape->hasText() ? shape->textBody() : nullptr;
        TextFrame frame = shape->api().textFrame();
        if (!body || shape->api().table() || frame.textRange().lineCount() < fewestLines ||
            body->textRectangle().height() <= body->outerRectangle().height() + tolerance)
            continue;
        if (const HRESULT code = frame.setAutoSize(FitShrinkText); failed(code))
            return code;
    }
    return S_OK;
}

// Arrows, and labelled boxes in labelled boxes, tell what belongs to what. No arrangement has a place for that.
bool isDrawnFigure(_Slide& slide)
{
    QVector<QRectF> labels;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const Shape& api = shape->api();
        const drawing::Outline line = api.type() == ShapeType::Line ? shape->outline() : drawing::Outline();
        if (line.headEndType() != drawing::LineEndType::None || line.tailEndType() != drawing::LineEndType::None)
            return true;
        if (shape->hasText() && !api.isPlaceholder())
            labels.append(api.frame());
    }
    return std::any_of(labels.begin(), labels.end(), [&](const QRectF& outer) {
        return std::any_of(labels.begin(), labels.end(),
                           [&](const QRectF& inner) { return inner != outer && outer.contains(inner); });
    });
}

bool isContent(const drawing::AbstractShape& shape)
{
    const Shape& api = shape.api();
    return shape.hasText() || shape.isPicture() || api.table() || api.hasChart();
}

// As it is seen: a picture may lie on its side.
QRectF seenFrame(const Shape& shape)
{
    const QRectF frame = shape.frame();
    return rotatedRectBounds(frame, shape.rotation(), frame.center());
}

QVector<QRectF> contentFrames(_Slide& slide)
{
    QVector<QRectF> frames;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape))
            frames.append(seenFrame(shape->api()));
    return frames;
}

// How much of the slide its pictures, tables and charts have.
double areaOfObjects(_Slide& slide)
{
    double area = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape) && !shape->hasText()) {
            const QRectF visible = shape->api().frame() & QRectF({}, slide.size());
            area += visible.width() * visible.height();
        }
    return area;
}

// How many things lie on each other.
int overlapCount(const QVector<QRectF>& frames)
{
    constexpr double leastShare = 0.15; // of the smaller one
    const auto area = [](const QRectF& frame) { return frame.width() * frame.height(); };
    int count = 0;
    for (int i = 0; i < frames.size(); ++i)
        for (int k = i + 1; k < frames.size(); ++k)
            count += area(frames[i] & frames[k]) > leastShare * std::min(area(frames[i]), area(frames[k]));
    return count;
}

bool isTitle(const Shape& shape)
{
    return shape.isPlaceholder() && placeholder::isTitle(PlaceholderKind(shape.placeholderKind()));
}

// What stands on the slide beside its title.
QRectF bodyFrame(_Slide& slide)
{
    QRectF frame;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isContent(*shape) && !isTitle(shape->api()))
            frame |= seenFrame(shape->api());
    return frame & QRectF({}, slide.size());
}

// Where the deck lets it stand: around it is the art of its master.
QRectF roomForBody(_Slide& slide)
{
    constexpr double tolerance = 0.03; // of the slide's width
    constexpr double toleranceAtTop = 0.01;
    QRectF title;
    QRectF offered;
    for (const Shape* shape : slide.layout() ? slide.layout()->shapes().range() : ShapeRange())
        if (shape->isPlaceholder() && !isHeaderOrFooter(*shape))
            (isTitle(*shape) ? title : offered) |= shape->frame();
    if (offered.isNull() && !title.isNull())
        offered = QRectF(title.bottomLeft(), QPointF(title.right(), slide.size().height()));
    else if (!title.isNull() && title.bottom() < offered.top())
        offered.setTop(title.bottom());
    const double width = slide.size().width();
    return (bodyFrame(slide) | offered)
        .adjusted(-tolerance * width, -toleranceAtTop * width, tolerance * width, tolerance * width);
}

int numberedParagraphs(_Slide& slide)
{
    int count = 0;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const text::TextBody* body = shape->hasText() ? shape->textBody() : nullptr)
            for (int i = 0; i < body->paragraphCount(); ++i)
                count += body->paragraphProperties(body->paragraph(i).start).bulletKind() == BulletNumbered;
    return count;
}

// A number or a mark that was typed before a paragraph may become a real one.
QStringList wordsOf(_Slide& slide)
{
    static const QRegularExpression typedMark("^\\s*(\\d+[.)]|\\W+)\\s*", QRegularExpression::MultilineOption);
    static const QRegularExpression gaps("[^\\w]+", QRegularExpression::UseUnicodePropertiesOption);
    QStringList words;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (shape->hasText())
            words += shape->textBody()->text().replace('\r', '\n').remove(typedMark).split(gaps, Qt::SkipEmptyParts);
    words.sort();
    return words;
}

// A layout is for the slide only when everything that it says is there, where the deck has its content, nothing lies
// on something else, numbers stay, and what its pictures show can still be made out.
class LayoutCheck
{
public:
    explicit LayoutCheck(_Slide& slide)
        : m_slide(slide)
        , m_words(wordsOf(slide))
        , m_room(roomForBody(slide))
        , m_overlaps(overlapCount(contentFrames(slide)))
        , m_objects(areaOfObjects(slide))
        , m_numbers(numberedParagraphs(slide))
    {
    }
    bool isFulfilled() const
    {
        constexpr double leastShare = 0.9;
        const QStringList words = wordsOf(m_slide);
        const bool hasNumbers = numberedParagraphs(m_slide) >= m_numbers || // else shapes of the design show them
                                words.size() >= m_words.size() + m_numbers;
        return std::includes(words.begin(), words.end(), m_words.begin(), m_words.end()) && hasNumbers &&
               m_room.contains(bodyFrame(m_slide)) && overlapCount(contentFrames(m_slide)) <= m_overlaps &&
               areaOfObjects(m_slide) >= leastShare * m_objects;
    }

private:
    _Slide& m_slide;
    QStringList m_words;
    QRectF m_room;
    int m_overlaps;
    double m_objects;
    int m_numbers;
};

// Places that get nothing of the user's would show their samples. The file is open for other slides, too: the guard
// gives them back.
class WithoutSamples
{
public:
    WithoutSamples(_Presentation& design, const FeatureResult::UidPairs& pairs)
        : m_step(design.transactionTool(), QStringLiteral("Samples"))
    {
        static const QString letters = QStringLiteral("abcdf"); // numbers and ornaments stay
        _Slide* slide = design.slides().item(1);
        for (Shape* shape : slide ? slide->shapes().range() : ShapeRange()) {
            const QString id = shape->tags().value(TagKey::unitId);
            const QString type = shape->tags().value(TagKey::unitType);
            const bool isPaired =
                std::any_of(pairs.begin(), pairs.end(), [&](auto& pair) { return pair.second == id; });
            if (!id.isEmpty() && !type.isEmpty() && letters.contains(type.back()) && !isPaired)
                shape->remove();
        }
    }

private:
    KUndoTransactionGuard m_step; // never successful
};

} // namespace

HRESULT KxChangeSkin::change(CommandResult& result)
{
    _Presentation* design = controller() && !result.skinTemplateFile.isEmpty()
                                ? controller()->templateFile(result.skinTemplateFile)
                                : nullptr;
    if (!design || !slide() || !recognition() || !recognition()->store || !controller()->workingCopy())
        return E_FAIL;
    const KDocEditGuard edits(*design);
    const KRecognitionStoreScope reading(recognition()->store);
    bindStoreToSlide(slide(), recognition()->store);
    rebindSlideColors(*controller(), *slide());

    HRESULT code = result.pageType == textPage ? dressTextSlide(*design, result) : dressOtherSlide(*design, result);
    const QVector<QColor> colors = themeColorsOfModel(slide());
    if (succeeded(code))
        code = recolor(*slide(), *recognition(), colors,
                       Flag::RecolourShapes | Flag::RecolourTexts | Flag::CorrectShapes | Flag::CorrectTexts);
    return failed(code) ? code : KTableSkin::recolorTables(*slide(), colors);
}

HRESULT KxChangeSkin::dressTextSlide(_Presentation& design, const CommandResult& result)
{
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes())
        if (const HRESULT code = repeated->stripSlide(*slide(), recognition()->store.get(), result.slideIndex(), false);
            failed(code))
            return code;
    TemplateSlide look;
    look.backgroundKind = backgroundKindOf(*slide());
    const HRESULT code = applyTemplateSlide(&slide()->presentation(), slide(), &design, look);
    return failed(code) ? code : keepTextsInFrames(*slide());
}

HRESULT KxChangeSkin::dressOtherSlide(_Presentation& design, CommandResult& result)
{
    if (const HRESULT code = removeBackgroundShapes(slide(), recognition()->store.get(), false); failed(code))
        return code;
    if (result.pairing)
        rebaseUnitKeys(*result.pairing, slide()->id());
    else
        pairByTemplate(result, design, *recognition(), slide()->id());
    if (!result.pairing) {
        TemplateSlide look;
        look.slideKind = result.pageType;
        return applyTemplateSlide(&slide()->presentation(), slide(), &design, look);
    }

    if (!result.features)
        result.features.emplace();
    result.features->textUnitReferenceFile = controller()->layoutApplyContext();
    if (result.pageType == sectionPage)
        result.features->itemCount = result.templateIndex;
    const WithoutSamples tailored(design, result.pairing->units);
    LayoutChoice choice;
    choice.category = result.pairing->category;
    choice.takesDesign = true;
    choice.followsMasterBackground = true;
    choice.features = &*result.features;
    return KBeautifyOperations::instance().applyLayoutForChangeSkin(*slide(), design, result.pairing->units, choice);
}

HRESULT KxTidyLayout::change(CommandResult& result)
{
    KxDirtyDocument* copy = controller() ? controller()->workingCopy() : nullptr;
    KxDirtyDocument* tidied = controller() ? controller()->priorWorkingCopy() : nullptr;
    _Presentation* design =
        copy && !result.layoutTemplateFile.isEmpty() ? controller()->templateFile(result.layoutTemplateFile) : nullptr;
    if (!design || !tidied || !slide() || !recognition() || !recognition()->store || isDrawnFigure(*slide()))
        return E_FAIL;
    const KDocEditGuard edits(*design);
    const KRecognitionStoreScope reading(recognition()->store);
    bindStoreToSlide(slide(), recognition()->store);
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes())
        if (const HRESULT code = repeated->stripSlide(*slide(), recognition()->store.get(), result.slideIndex(), true);
            failed(code))
            return code;

    const LayoutCheck check(*slide());
    if (result.pairing && result.pairing->currentReading >= 0)
        recognition()->store->setCurrentUnit(result.pairing->currentReading);
    if (result.pageType == sectionPage) {
        result.pairing.reset();
        recognition()->selectTagRecord();
        pairByTemplate(result, *design, *recognition(), slide()->id());
    }
    if (!result.pairing)
        return E_FAIL;
    rebaseUnitKeys(*result.pairing, slide()->id());
    slide()->design()->setPreserved(true);

    HRESULT code = result.pageType == textPage ? arrangeTextSlide(*design, result) : arrangeOtherSlide(*design, result);
    if (succeeded(code))
        code = correctColorsBesideTitle(*slide(), *recognition());
    if (succeeded(code) && !check.isFulfilled())
        code = E_FAIL;
    if (failed(code))
        return code;
    tidied->setPriorDocument(copy);
    return tidied->copyPriorSlide(result.slideIndex());
}

FeatureResult& KxTidyLayout::preparedFeatures(CommandResult& result) const
{
    if (!result.features)
        result.features.emplace();
    result.features->textUnitReferenceFile = controller()->layoutApplyContext();
    result.features->pairHints = result.pairing->extras;
    return *result.features;
}

HRESULT KxTidyLayout::arrangeTextSlide(_Presentation& design, CommandResult& result)
{
    const KBeautifySlide model(slide());
    const bool hasOwnGround = model.isBeautifySlide() || model.isBeautifyMaster();
    LayoutChoice choice;
    choice.category = result.pairing->category;
    choice.features = &preparedFeatures(result);
    HRESULT code = KBeautifyOperations::instance().applyLayoutForTidy(*slide(), design, result.pairing->units, choice);
    if (succeeded(code) && hasOwnGround && !skinFollows()) {
        TemplateSlide look; // its own background once more
        look.design = slide()->design()->index();
        look.backgroundKind = backgroundKindOf(*slide());
        _Presentation& own = slide()->presentation();
        code = applyTemplateSlide(&own, slide(), &own, look);
    }
    if (KRepeatedShapeGroups* repeated = controller()->repeatedShapes(); repeated && succeeded(code))
        code = repeated->restoreBackgrounds(*slide(), result.slideIndex());
    return code;
}

HRESULT KxTidyLayout::arrangeOtherSlide(_Presentation& design, CommandResult& result)
{
    FeatureResult& features = preparedFeatures(result);
    if (result.pageType == sectionPage)
        if (const int number = controller()->templatePageIndexOf(result.slideIndex()); number >= 0) {
            features.itemCount = number;
            controller()->recordTemplatePageIndex(result.slideIndex(), number);
        }
    const WithoutSamples tailored(design, result.pairing->units);
    return KBeautifyOperations::instance().tidyContentArea(*slide(), design, result.pairing->units,
                                                           recognition()->contentRect, false, features);
}
