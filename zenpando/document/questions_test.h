// Everything that can be asked about documents, with its answers as texts. Whoever adds a question adds it here: none
// may change what it is asked about, or depend on what was asked before.
#pragma once

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/description/slide_description.h"
#include "zenpando/document/designs/background_styles.h"
#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/document/designs/presentation_files.h"
#include "zenpando/document/designs/template_slides.h"
#include "zenpando/document/designs/template_summaries.h"
#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/designs/theme_info.h"
#include "zenpando/document/diagrams/diagrammodel.h"
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/shapes/embedded_objects.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/document/shapes/prompt_texts.h"
#include "zenpando/document/shapes/shape_comparison.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/blank_templates.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/document/slides/fetchshapesinfoop.h"
#include "zenpando/document/slides/fresh_slides.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/masked_pictures.h"
#include "zenpando/document/slides/slide_backgrounds.h"
#include "zenpando/document/slides/slide_diagrams.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/slide_zones.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/model_types.h"
#include "zenpando/document/units/scheme_color_tags.h"
#include "zenpando/document/units/shape_identity.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/document/units/unit_tags.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/kxapplication.h"

#include <QDebug>
#include <QJsonArray>
#include <QJsonDocument>

#include <functional>
#include <vector>

namespace questions
{

using namespace BEAUTIFYDOCUMENT;

// Writes the values through QDebug, with a space after each, and trims the last one: told(2, 3)
// gives "2 3". Strings come out in quotes, so an empty string still differs from no answer. Any
// type that QDebug can print will do; the overloads below take the types that need another form.
template<typename... Values>
QString told(const Values&... values)
{
    // QDebug may hold text back until it is destroyed. The temporary dies at the end of the next
    // statement, so the text is complete before it is trimmed.
    QString text;
    (QDebug(&text) << ... << values);
    return text.trimmed();
}

// Being no template, this wins over the one above for a Shape*, which would otherwise be printed
// as an address.
inline QString told(Shape* shape)
{
    return shape ? QString::number(shape->id()) : QStringLiteral("none");
}

// Tells only the number, so two ranges of equally many shapes read alike.
inline QString told(const ShapeRange& range)
{
    return QString::number(range.count());
}

// The ids in the order of the list, so a changed order changes the answer too. An empty list gives
// an empty text.
inline QString told(const DrawingShapes& shapes)
{
    QStringList ids;
    for (drawing::AbstractShape* shape : shapes)
        ids += told(getApiShape(shape));
    return ids.join(QLatin1Char(' '));
}

// For questions that answer a code and write the value.
template<typename Value>
QString written(const std::function<HRESULT(Value*)>& ask)
{
    // Starts from the default value, so a question that succeeds without writing anything still
    // gives the same answer each time. Callers have to name Value, as it can't be deduced from a
    // lambda.
    Value value{};
    // The value is read only after success. A failure is an answer as well, and has to come again
    // when asked twice.
    return succeeded(ask(&value)) ? told(value) : QStringLiteral("failed");
}

// Type, index, text and children of a unit, and the same for each child in turn. A unit of type f
// and index 1 with the text Hello and no children reads: f 1 "Hello" []. Only the first 40
// characters of the text are shown, so a difference after these goes unseen.
inline QString treeOf(const KPandoBeautifyUnit& unit)
{
    QStringList below;
    for (const KPandoBeautifyUnit* child : unit.children())
        below += treeOf(*child);
    return unit.unitType() + QLatin1Char(' ') + unit.unitIndex() + QLatin1String(" \"") + unit.unitText().left(40) +
           QLatin1String("\" [") + below.join(QLatin1String(", ")) + QLatin1Char(']');
}

// Chosen for a whole set of units, such as a KBeautifySlide, while the call inside goes to the
// overload for one unit. It walks what units() gives and builds nothing, so callers fill the set
// first.
inline QString treeOf(const KBeautifyUnitRoot& root)
{
    QStringList trees;
    // Only units whose type is empty without its letter start a tree. The others appear just where
    // they are children of one, which keeps them from being listed twice.
    for (const KPandoBeautifyUnit* unit : root.units())
        if (unit->unitTypeWithoutLetter().isEmpty())
            trees += treeOf(*unit);
    return trees.join(QLatin1String("; "));
}

// The slide as a service would read it that takes each shape for a text of one line.
inline QString recognizedAsTexts(_Slide* slide)
{
    // Parsed once and used for each shape, whatever the length of its text.
    const QJsonArray line = QJsonDocument::fromJson("[[[0, 9, 1]]]").array();
    QJsonArray shapes;
    // One entry per shape in the range of the slide, each naming its shape by id in a list of its
    // own.
    for (const Shape* shape : slide->shapes().range())
        shapes.append(QJsonObject{{"label", QJsonObject{{TagKey::unitType, "f"}}},
                                  {"shape_id", QJsonArray{shape->id()}},
                                  {"text_range", line}});
    const auto recognition = std::make_shared<SlideRecContext>();
    recognition->loadShapes(*slide, {QJsonObject{{"shapes", shapes}}});
    // Has to stand before the units are refreshed, so that they are read while this recognition is
    // in force. It lives until the function returns, which covers treeOf as well, and units is
    // destroyed before it.
    const KRecognitionStoreScope scope(recognition);
    KBeautifySlide units(slide);
    units.refreshUnits();
    return treeOf(units);
}

// The start of a text as the only item of a list.
inline QJsonObject listOfOneItem()
{
    // Parsed anew at each call from a fixed text, so each question that takes it gets an equal
    // object of its own. The list in shape_id is empty: the item names no shape.
    return QJsonDocument::fromJson(R"({"shapes": [{"shape_id": [], "text_range": [[[0, 3, 1]]],
        "label": {"OVO_VQ_UNIT_TYPE": "l_h_f", "OVO_VQ_UNIT_INDEX": "1_1_1"}}]})")
        .object();
}

// A question about one shape, which gets both sides of it. The name is a bare pointer and is not
// copied, so it must be a literal or live as long as the list.
struct OfShape {
    const char* name;
    std::function<QString(Shape*, drawing::AbstractShape*)> ask;
};
// Asked for each slide of the presentation in turn, before the shapes on that slide.
struct OfSlide {
    const char* name;
    std::function<QString(_Slide*)> ask;
};
// Asked first of all, once per round.
struct OfPresentation {
    const char* name;
    std::function<QString(_Presentation*)> ask;
};

// Takes no argument: what it is asked about comes from the state of the running application, so
// these need a fixture that has one.
struct OfApplication {
    const char* name;
    std::function<QString()> ask;
};

// The question as it would stand in the code, and its answer. "shape" is the automation side, "drawn" the other one.
#define ASK_SHAPE(call)                                                                                                \
    {                                                                                                                  \
#call, [](Shape* shape, drawing::AbstractShape* drawn) { (void)drawn, (void)shape; return told(call); }                \
    }
// The call is used twice, as text for the name and as code in the body. It can only refer to its
// subject as slide, the name of the parameter here. The call is made when the question is asked,
// not when the list is built.
#define ASK_SLIDE(call)                                                                                                \
    {                                                                                                                  \
#call, [](_Slide * slide) { return told(call); }                                                               \
    }
// As above, with presentation as the only name that the call can use.
#define ASK_PRESENTATION(call)                                                                                         \
    {                                                                                                                  \
#call, [](_Presentation * presentation) { return told(call); }                                                 \
    }

// These are put to groups, tables, lines, pictures and texts alike, so each entry has to cope with
// a shape that it does not fit. Where a question does not apply, the written out entries mostly
// give an empty text or "failed". Entries that need a variable to write into are lambdas, the
// others go through the macro.
inline const std::vector<OfShape> ofShape = {
    ASK_SHAPE(isGroupDrawingShape(drawn)),
    ASK_SHAPE(getApiShape(getTopLevelShape(drawn))),
    ASK_SHAPE(countShapeTextLines(drawn)),
    ASK_SHAPE(getDrawingShapeKindProp(drawn)),
    ASK_SHAPE(isMediaShape(drawn)),
    ASK_SHAPE(isVideoShape(shape)),
    ASK_SHAPE(getShapeOutRect(shape)),
    ASK_SHAPE(shapesOuterRect({drawn})),

    ASK_SHAPE(shapeRectF(shape)),
    {"shapeTextRect",
     [](Shape* shape, auto*) {
         // The type of out follows from the argument of written, here QRectF*.
         return written<QRectF>([&](auto* out) { return shapeTextRect(shape, TextRectMode::TextOrTurned, out); });
     }},
    ASK_SHAPE(isPlainTextShape(shape)),
    ASK_SHAPE(drawingShapeRect(drawn)),
    ASK_SHAPE(drawingShapeRect(drawn, true)),
    {"getTextBodyRects",
     [](Shape*, drawing::AbstractShape* drawn) {
         // Both frames are told in one answer, and only if the call says that it has filled them.
         // Otherwise the answer is empty.
         QRectF frame;
         QRectF text;
         return getTextBodyRects(drawn, &frame, &text) ? told(frame, text) : QString();
     }},
    ASK_SHAPE(adjustedShapeRect(drawn, shape->textFrame().textRange().text(), int(shape->type()), false)),
    ASK_SHAPE(shapeTextBounds(shape)),
    ASK_SHAPE(textOverflowsFrame(drawn)),
    ASK_SHAPE(shapeCoversSlide(drawn, 0.65)),
    {"getSlideZoneInfos",
     [](Shape* shape, auto*) {
         // The zones come as a list, so their order is part of the answer.
         return written<QVector<QRect>>([&](auto* out) { return getSlideZoneInfos(shape, out); });
     }},

    {"getShapeText",
     [](Shape* shape, auto*) { return written<QString>([&](auto* out) { return getShapeText(shape, out); }); }},
    ASK_SHAPE(shapeHasText(shape)),
    ASK_SHAPE(isTextlessShape(shape)),
    ASK_SHAPE(isTextChangedFromPreset(shape)),
    ASK_SHAPE(countTextSegments(shape)),
    ASK_SHAPE(hasMultipleParagraphs(drawn)),
    ASK_SHAPE(canChangeTextToDiagram(shape)),
    ASK_SHAPE(shapePresetText(shape)),
    {"getShapeTextColor",
     [](Shape* shape, auto*) { return written<QColor>([&](auto* out) { return getShapeTextColor(shape, out); }); }},
    {"getShapeTextFont",
     [](Shape* shape, auto*) {
         // Told by size, name and boldness, so other traits of the font are not compared. No font
         // gives an empty text.
         const std::optional<Font> font = getShapeTextFont(shape);
         return font ? told(font->size(), font->name(), font->bold()) : QString();
     }},

    {"getTableSize",
     [](Shape* shape, auto*) {
         // Only S_OK counts here. Any other code, even one for success, gives an empty text.
         int rows = 0;
         int columns = 0;
         return getTableSize(shape, &rows, &columns) == S_OK ? told(rows, columns) : QString();
     }},
    {"KTableGridModel",
     [](Shape* shape, auto*) {
         // Built afresh for each question, so no grid is carried over from the shape before. Its
         // rows are asked about only after build has succeeded.
         KTableGridModel grid;
         return succeeded(grid.build(shape)) ? told(grid.headerRowIndex(), grid.hasTitleRow(), grid.hasTwoLevelHeader())
                                             : QString();
     }},
    ASK_SHAPE(shapeFillColor(shape)),
    ASK_SHAPE(shapeLineColor(shape)),
    {"isFillKindZero",
     [](Shape* shape, auto*) { return written<bool>([&](auto* out) { return isFillKindZero(shape, out); }); }},
    {"countFillColors",
     [](Shape*, drawing::AbstractShape* drawn) {
         // A QMap is sorted by its keys, so the answer does not depend on the order in which the
         // colours were met.
         QMap<QRgb, int> counts;
         countFillColors(drawn, counts);
         return told(counts);
     }},

    ASK_SHAPE(isPictureShape(drawn)),
    ASK_SHAPE(blipFormatName(getPictureBlipAtom(drawn))),
    ASK_SHAPE(computeFitCrop(getPictureBlipAtom(drawn), QRectF(0, 0, 100, 100), PictureFit::Fill).left),
    ASK_SHAPE(isMaskedPicture(shape, QStringLiteral("key"))),
    ASK_SHAPE(objectClass(*shape)),
    ASK_SHAPE(isUnknownOleObject(shape)),

    ASK_SHAPE(KBeautifyShapeUnit(shape).isBeautifyUnit()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).isBeautifyUnit()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).fullUnitId()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).unitText()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).textLength()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).hasUserContent(true, false)),
    ASK_SHAPE(KPandoBeautifyUnit(shape).pictureSize()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).isPictureFillShape()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).isTextLikeUnit()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).isHostValueInRange()),
    ASK_SHAPE(KPandoBeautifyUnit(shape).isInCurrentRecognizedUnit()),
    ASK_SHAPE(readUnitTypeAndTextSubtype(shape, nullptr, true).type),
    ASK_SHAPE(readUnitIndex(shape, nullptr)),
    ASK_SHAPE(int(readChipFillAreaRule(3, KBeautifyShapeUnit(shape)).fit)),
    ASK_SHAPE(isMediaCoverShape(shape)),
    ASK_SHAPE(hasTableEmphasis(shape)),
    ASK_SHAPE(shapeModelType(drawn)),
    ASK_SHAPE(shapesModelType({drawn})),
    ASK_SHAPE(hasStripeEnumShape({drawn})),
    ASK_SHAPE(int(diagramTypeOfShape(drawn))),
    ASK_SHAPE(unitKey(drawn)),
    ASK_SHAPE(recognizedUnitGraphicType(drawn)),
    ASK_SHAPE(getZOrderFlag(shape)),
    ASK_SHAPE(shapeHasIdentity(shape, QStringLiteral("key"))),
    ASK_SHAPE(readSchemeColorIds(*drawn).fill),
    ASK_SHAPE(hasRecordedTextColor(*drawn)),
    ASK_SHAPE(shapesEquivalent(drawn, drawn)),
    ASK_SHAPE(drawingShapesEqual(drawn, drawn)),
    {"shapesEquivalent, drawingShapesEqual: with the first shape",
     [](Shape* shape, drawing::AbstractShape* drawn) {
         // Items count from 1. The two entries before this one compare a shape with itself; here
         // it meets the first shape of its slide, so pairs of different shapes are compared too.
         // For the first shape itself both sides are the same.
         drawing::AbstractShape* first = &querySlideInterface(shape)->shapes().item(1)->drawing();
         return told(shapesEquivalent(first, drawn), drawingShapesEqual(first, drawn));
     }},
    {"readPictureCrop",
     [](Shape* shape, auto*) {
         // Two values stand for the whole crop; the rest of it is not compared.
         CropState crop;
         return succeeded(readPictureCrop(shape, &crop)) ? told(crop.pictureWidth, crop.frameLeft) : QString();
     }},
    ASK_SHAPE(fillInRole(*drawn, drawn->fill()).hasBlip()),

    {"getTextToSmartArtInfo",
     [](Shape* shape, auto*) {
         // The shape gets the made-up list of one item instead of a reading of its own.
         return written<QVariantMap>([&](auto* out) { return getTextToSmartArtInfo(shape, listOfOneItem(), out); });
     }},
    {"buildCommonDataTree",
     [](Shape* shape, auto*) {
         // Given an equal list to the one above, but it answers with a JSON object.
         return written<QJsonObject>([&](auto* out) { return buildCommonDataTree(shape, listOfOneItem(), out); });
     }},
    {"addStoreUnits",
     [](Shape* shape, auto*) {
         QVariantMap info;
         // Must come before addStoreUnits. What it writes to info is not used, and whether it
         // succeeds is not looked at.
         getTextToSmartArtInfo(shape, listOfOneItem(), &info); // the reading that it goes by
         // Made for the slide that holds the shape, and new for each question, so units added for
         // one shape do not turn up in the answer for the next.
         KBeautifySlide units(querySlideInterface(shape));
         return units.addStoreUnits(shape) ? treeOf(units) : QString();
     }},
    {"getShapeTextToSmartArtInfo",
     [](Shape* shape, auto*) {
         // Unlike getTextToSmartArtInfo above, this one gets no list from the caller.
         return written<QVariantMap>([&](auto* out) { return getShapeTextToSmartArtInfo(shape, out); });
     }},
    {"textToSmartArtItemCount",
     [](Shape* shape, auto*) { return written<int>([&](auto* out) { return textToSmartArtItemCount(shape, out); }); }},
    {"fillDiagramRequestInfo",
     [](Shape* shape, auto*) {
         // The map is told whatever the call returns, so what it holds after a failure has to be
         // the same each time as well.
         QVariantMap request;
         fillDiagramRequestInfo(shape, &request);
         return told(request);
     }},
};

// Asked for every slide, so the entries that compare with slide 1 also compare that slide with
// itself. Each mention of KBeautifySlide(slide) makes a new object, so no entry here relies on
// units that another has built. The flags false and true of one call are entries of their own,
// which keeps both paths covered.
inline const std::vector<OfSlide> ofSlide = {
    ASK_SLIDE(slideTypeOf(slide)),
    ASK_SLIDE(int(KSceneBeautifyAssistant::getSceneSlideType(slide))),
    ASK_SLIDE(isTitleSlide(slide)),
    ASK_SLIDE(slideHasGraphicUnit(slide)),
    ASK_SLIDE(int(itemArrangement(slide))),
    ASK_SLIDE(isDefaultBlankSlide(slide)),
    ASK_SLIDE(isEmptyTitleSlide(slide)),
    ASK_SLIDE(slideHasContent(slide)),
    ASK_SLIDE(hasPlainShapes(slide)),
    ASK_SLIDE(collectSlidePictures(slide)),
    ASK_SLIDE(collectBackgroundAndDecorations(slide, nullptr, false).backgrounds),
    ASK_SLIDE(collectBackgroundAndDecorations(slide, nullptr, false).decorations),
    ASK_SLIDE(collectBackgroundAndDecorations(slide, nullptr, true).backgrounds),
    ASK_SLIDE(collectBackgroundAndDecorations(slide, nullptr, true).decorations),
    ASK_SLIDE(slideDiagramUnitKey(slide, QStringLiteral("diagram"))),
    ASK_SLIDE(hasTimelineType(slide)),
    ASK_SLIDE(firstGroupedUnitTemplateIndex(slide)),
    ASK_SLIDE(collectNeighbourSlideTemplateInfo(slide)),
    ASK_SLIDE(slideHasNoAnimation(&slide->presentation(), slide->index())),
    ASK_SLIDE(slideMatchesFreshSlide(&slide->presentation(), slide->index())),
    ASK_SLIDE(contentTreesEqual(slide, getSlideByIndex(&slide->presentation(), 1))),
    ASK_SLIDE(singleShapeRangesEqual(slide->background(), slide->master()->background())),
    ASK_SLIDE(backgroundStyleIndex(slide)),
    ASK_SLIDE(backgroundStyleNumber(slide)),
    ASK_SLIDE(backgroundColorOfSlide(*slide)),
    ASK_SLIDE(backgroundColorOfSlideWithLayout(*slide)),
    ASK_SLIDE(placeholderFrames(slide)),
    ASK_SLIDE(themeColorNames(slide)),
    ASK_SLIDE(slidesUsingLayout(slide->layout())),
    ASK_SLIDE(getSlideMasterId(slide)),
    ASK_SLIDE(collectSlideShapes(slide->shapes(), Collect::TopLevel)),
    ASK_SLIDE(collectSlideShapes(slide->shapes(), Collect::Leaves)),
    ASK_SLIDE(toTopLevelShapes(collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves))),
    ASK_SLIDE(KBeautifySlide(slide).masterTemplateCategory()),
    ASK_SLIDE(KBeautifySlide(slide).isBeautifySlide()),
    ASK_SLIDE(KBeautifySlide(slide).textBodyShape()),
    ASK_SLIDE(KBeautifySlide(slide).slideType()),
    ASK_SLIDE(KBeautifySlide(slide).isBeautifyMaster()),
    ASK_SLIDE(KBeautifySlide(slide).diagramItemShapes(1).size()),
    ASK_SLIDE(findShapeById(slide, 3)),
    ASK_SLIDE(findShapeByIdentity(slide, QStringLiteral("key"))),
    ASK_SLIDE(findShapeByTagValue(slide, TagKey::beautifyFlag, TagKey::beautifyFlagValue)),
    ASK_SLIDE(recognizedAsTexts(slide)),
    ASK_SLIDE(exportSlideRangeThumbnail(SlideRange({slide}), QSize(96, 54)).isEmpty()),
    {"collectSlideUnits",
     [](_Slide* slide) {
         // As the value is a DrawingShapes, the answer is the ids of the shapes found, in their
         // order.
         return written<DrawingShapes>(
             [&](auto* out) { return collectSlideUnits(slide, QStringLiteral("diagram**l1-1*l*1"), out); });
     }},
    {"slideTemplateInfo",
     [](_Slide* slide) {
         // The slide is handed over as a presentation and an index, which are taken from the slide
         // at the time of asking.
         return written<QVariantMap>(
             [&](auto* out) { return slideTemplateInfo(&slide->presentation(), slide->index(), out); });
     }},
    {"buildSlideDesignIndexes",
     [](_Slide* slide) {
         // Takes the presentation along with the slide, while the entry after it asks with the
         // slide alone.
         return written<QVariantMap>(
             [&](auto* out) { return buildSlideDesignIndexes(&slide->presentation(), slide, out); });
     }},
    {"buildSingleDesignIndexes",
     [](_Slide* slide) {
         return written<QVariantMap>([&](auto* out) { return buildSingleDesignIndexes(slide, out); });
     }},
    {"buildUnits",
     [](_Slide* slide) {
         KBeautifySlide units(slide);
         // treeOf shows only what the object holds, so the units are built first. Here no
         // recognition is put in force beforehand, unlike in recognizedAsTexts.
         units.buildUnits();
         return treeOf(units);
     }},
    {"splitTextSlide",
     [](_Slide* slide) {
         // Works on a new set of units, and the tree is told only if the split reports success.
         KBeautifySlide units(slide);
         return units.splitTextSlide() ? treeOf(units) : QString();
     }},
    {"extractSlideModel",
     [](_Slide* slide) {
         // Type and id are told together, each in quotes, so an empty one can still be seen.
         QString type;
         QString id;
         return extractSlideModel(slide, &type, &id) ? told(type, id) : QString();
     }},
    {"FetchShapesInfoOp",
     [](_Slide* slide) {
         // The visit fills the counters, so they are read only after it. A new object per question
         // starts the counting over.
         FetchShapesInfoOp counted;
         visitSlideLeafShapes(*slide, counted);
         return told(counted.pictureCount(), counted.videoCount(), counted.hasGraphicUnit(), counted.hasTableHead());
     }},
    {"DiagramModel",
     [](_Slide* slide) {
         // Built from groups as well as leaves. There may be no model, which gives an empty text;
         // otherwise only the number of its diagrams is told, not what they contain.
         const auto model = DiagramModel::build(KPandoBeautifyDiagramTool::instance(),
                                                collectSlideShapes(slide->shapes(), Collect::GroupsAndLeaves));
         return model ? told(int(model->diagrams().size())) : QString();
     }},
    {"slideDiagramInfoAt",
     [](_Slide* slide) {
         // Again by index instead of by slide, with the result written to a map.
         return written<QVariantMap>([&](auto* out) {
             return slideDiagramInfoAt(&slide->presentation(), slide->index(), QStringLiteral("diagram***l*1"), out);
         });
     }},
    {"slideMatchInfoAt, slideDiagramMatchInfoAt",
     [](_Slide* slide) {
         // Two readings of the same slide in one answer. The codes that the calls return are not
         // looked at, so one that writes nothing is told as an empty list or map.
         QVariantList readings;
         QVariantMap asList;
         slideMatchInfoAt(&slide->presentation(), slide->index(), readings);
         slideDiagramMatchInfoAt(&slide->presentation(), slide->index(), asList);
         return told(readings, asList);
     }},
    {"buildSlideDescriptionJson",
     [](_Slide* slide) {
         // The third argument is left at its empty value. The whole JSON is told, so a difference
         // at any depth shows up.
         return written<QJsonObject>(
             [&](auto* out) { return buildSlideDescriptionJson(&slide->presentation(), slide, {}, out); });
     }},
};

// Several entries go by the first design, its first layout or slide 1, so the presentation must
// have all of these. Items count from 1.
inline const std::vector<OfPresentation> ofPresentation = {
    ASK_PRESENTATION(int(slideSizeKind(presentation))),
    ASK_PRESENTATION(aspectRatioText(presentation)),
    ASK_PRESENTATION(int(screenTypeOf(presentation))),
    ASK_PRESENTATION(getSlideSize(presentation)),
    ASK_PRESENTATION(getOwnerSlideSize(presentation->designs().item(1)->master().layout(1), SizeUnit::Twips)),
    ASK_PRESENTATION(exportSlideThumbnails(presentation, QSize(96, 54)).size()),
    ASK_PRESENTATION(scaledSlideSize(presentation, QSize(480, 480))),
    ASK_PRESENTATION(slideFitScale(presentation, QSize(480, 480))),
    ASK_PRESENTATION(isBlankPresentation(presentation)),
    ASK_PRESENTATION(findSlideOfType(presentation, QStringLiteral("contents")) != nullptr),
    ASK_PRESENTATION(slideItemCount(presentation, 1)),
    ASK_PRESENTATION(accentColorNames(presentation)),
    ASK_PRESENTATION(presentationFilePath(presentation)),
    ASK_PRESENTATION(int(masterBackgroundFillType(presentation))),
    ASK_PRESENTATION(collectSlidesTemplateInfo(presentation)),
    ASK_PRESENTATION(collectSlideVariants(presentation, 1)),
    ASK_PRESENTATION(templateOf(presentation->designs().item(1)).index),
    ASK_PRESENTATION(themeColorKey(presentation->designs().item(1))),
    ASK_PRESENTATION(slidesUsingDesign(presentation->designs().item(1))),
    ASK_PRESENTATION(slidesOfTemplateDesigns(presentation, QStringLiteral("custom"), QStringLiteral("20205081"))),
    ASK_PRESENTATION(isOrgBlankTemplate(presentation->designs().item(1)->master(), 20205081)),
    {"collectDesignTemplateCatIdx",
     [](_Presentation* presentation) {
         // The answer is a list, so the order of the entries counts too, not just which ones there
         // are.
         return written<QVariantList>([&](auto* out) { return collectDesignTemplateCatIdx(presentation, out); });
     }},
    {"collectUsedTemplateCatIdx",
     [](_Presentation* presentation) {
         // The same form of answer as above, but this call also takes a number, here 1.
         return written<QVariantList>([&](auto* out) { return collectUsedTemplateCatIdx(presentation, 1, out); });
     }},
    ASK_PRESENTATION(findMatchingDesign(presentation, presentation->designs().item(1))->index()),
};

// For calls without a subject: the lambda has no parameter and captures nothing, so the call can
// use only what is visible here and literals.
#define ASK(call)                                                                                                      \
    {                                                                                                                  \
#call, [] { return told(call); }                                                                               \
    }

// About what the user is working on.
inline const std::vector<OfApplication> ofApplication = {
    ASK(getActivePresentationSlideCount()),
    ASK(getCurrentSlideIndex()),
    ASK(getCurrentSlideId()),
    ASK(getSelectionShapeRange().count()),
    ASK(getSelectionSubRangeCount()),
    ASK(getSelectionSlideRange().count()),
    ASK(getFirstSelectedShape()),
    ASK(getActiveViewSlideId()),
    ASK(getActiveWindowViewType()),
    ASK(getActiveViewKey()),
    ASK(getViewSingleSelectedShape(getActiveView())),
    ASK(shapeRectInView(getActiveView(), getFirstSelectedShape())),
    ASK(mapRectToView(getActiveView(), QRect(0, 0, 90, 60))),
    {"getViewSelectedShapes",
     [] {
         // Starts from the main window, while the entries above go by the active view. The answer
         // is only how many shapes there are, as told gives the count of a range.
         return written<ShapeRange>([](auto* out) { return getViewSelectedShapes(kxApp->currentMainWindow(), out); });
     }},

    ASK(getCurrentSlideState(getActiveView(), false).shapeCount),
    ASK(getCurrentSlideState(getActiveView(), true).hasContent),

    ASK(getSelectedSlideIndexes()),
    ASK(getSortedSelectedSlideIndexes()),
    ASK(collectSelectedMasterIds().size()),
    ASK(getSlidesSharingSelectedMasters(getActivePresentation())),
    ASK(collectTargetSlideIndexes(getActivePresentation())),
    ASK(getSelectedMasterLayoutCount()),

    ASK(isActivePresentationEditable()),
    ASK(canChangeActivePresentation()),
    ASK(isSlideShowRunning()),
    ASK(isEditModeNormal()),
    ASK(canEditInCurrentMode()),
    ASK(activePresentationHasContent()),
    ASK(activePresentationAllowsEditing()),

    ASK(currentSlideType()),
    ASK(currentSlideItemCount()),
    ASK(currentSlideTagText(TagKey::slideType)),
    ASK(getCurrentSlideThemeColors()),
    ASK(getPresentationThemeInfo().colors),
    ASK(themeColorAt(1, 4).brightness()),
    ASK(currentViewBackgroundStyleNumber()),
    ASK(hasOnlineDiagramInfo(1)),
    ASK(int(modelTypeKind(QStringLiteral("stripeEnum")))),
    ASK(int(activePresentationScreenType())),
    {"currentSlideTimelineInfo", [] { return written<QVariantMap>(currentSlideTimelineInfo); }},
    {"currentSlideTimelineItemRange", [] { return written<QString>(currentSlideTimelineItemRange); }},
    {"collectRecommendationTexts",
     [] {
         // Only the texts of the sample are told, and only after success.
         RecommendationSample sample;
         return succeeded(collectRecommendationTexts(&sample)) ? told(sample.texts) : QString();
     }},
    {"getCurrentSlideZoneInfos",
     [] {
         // The call wants a place for this frame, but it is left out of the answer. Only the zones
         // are compared.
         QRect unit;
         return written<QVector<QRect>>(
             [&](auto* out) { return getCurrentSlideZoneInfos(QStringLiteral("diagram**l1-1*l*1"), &unit, out); });
     }},
    // A picture of the slides, in a new file each time.
    ASK(renderSelectedSlidesThumbnail(QSize(96, 54)).isEmpty()),
};

#undef ASK
#undef ASK_SHAPE
#undef ASK_SLIDE
#undef ASK_PRESENTATION

} // namespace questions
