/*
 * Reads the selected shapes and packs what they hold into RecognizeData: a diagram tree as JSON
 * and the number of its items. Both the outline of one text and the diagram of several end in
 * written(), which counts the items and serializes the tree; for a single text tellSteps then
 * works on that JSON. What counts as text is decided by shapeDisplayText, on which the lists of
 * texts and the search for a single one rest. The colours and fonts of the slide are added
 * separately, by addLook, to an object of the caller.
 */
#include "zenpando/diagram/run/selected_texts.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/theme.h"
#include "host/runtime/configvalues.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/apply/text_outlines.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/diagram/run/text_items.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>
#include <utility>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{

using DiagramPtr = std::unique_ptr<Diagram>;

// Shapes picked inside a group win over the selection as a whole, which is used only when there
// are none. Either way groups are broken up into their leaves.
ShapeRange selectedLeaves()
{
    const ShapeRange members = getSelectionSubRange();
    std::vector<Shape*> leaves;
    for (drawing::AbstractShape* shape :
         collectRangeShapes(members.count() > 0 ? members : getSelectionShapeRange(), Collect::Leaves))
        leaves.push_back(&shape->api());
    return ShapeRange(leaves);
}

// Charts, tables, dates and the like. What a placeholder for any content holds decides for itself.
bool isBarred(Shape& shape)
{
    const auto type = PlaceholderType(shape.placeholderType());
    // A placeholder for any content is barred only as long as it has no text of its own.
    if (type == PlaceholderType::Object || type == PlaceholderType::VerticalObject)
        return !shapeHasText(&shape);
    // Rests on the order of the enumerators: a value added between Object and Picture would be
    // barred too.
    return type > PlaceholderType::Object && type <= PlaceholderType::Picture;
}

// Takes the tree over. A null tree gives data without a diagram.
RecognizeData written(DiagramPtr diagram)
{
    RecognizeData data;
    if (!diagram)
        return data;
    // A single entry with parts stands for them.
    const ContainerNode* counted = diagram.get();
    // One container that holds four items counts as 4, not as 1. Only one such level is skipped.
    if (counted->children().size() == 1)
        if (const auto* only = dynamic_cast<const ContainerNode*>(counted->children().front().get());
            only && !only->children().empty())
            counted = only;
    // Children of other kinds stay in the tree but aren't counted.
    data.itemCount = int(std::count_if(counted->children().begin(), counted->children().end(), [](const NodePtr& one) {
        return one->nodeType() == NodeType::Span || one->nodeType() == NodeType::DiagramItem;
    }));
    Root root;
    root.describeType = DescribeType::Diagram;
    root.rootNode = std::move(diagram);
    root.toJson(data.diagram);
    return data;
}

// As it is seen where diagrams stand: gradients and pictures have no colour of the theme.
QColor groundOf(_Slide& slide)
{
    constexpr int samples = 1000;
    const QSizeF page = slide.size();
    // On a page of 960 by 540 this is the area from 96 to 864 across and from 151.2 to 475.2 down,
    // so the band at the top has no say.
    const QRectF middle(0.1 * page.width(), 0.28 * page.height(), 0.8 * page.width(), 0.6 * page.height());
    const std::vector<QRgb> seen = SlideGrounds(slide, SlideGrounds::PageAlone).colorsBehind(middle, samples);
    // Drops the lower four bits of each channel: 1A2B3C and 152F31 both become 102030. Neighbours
    // on either side of a step, such as 1F and 20, still fall apart.
    const auto kindOf = [](QRgb color) { return color & 0xFFF0F0F0; }; // the same for colours that look alike
    QHash<QRgb, int> counts;
    QRgb most = 0;
    // Keeps the leader while counting. The comparison is strict, so on a tie the earlier leader
    // stays.
    for (const QRgb color : seen)
        if (const QRgb kind = kindOf(color); ++counts[kind] > counts.value(most))
            most = kind;
    // The kind is a rounded value that may not occur on the slide, so the first sample of that
    // kind stands for it. Without samples the colour is invalid, and addLook leaves the theme's
    // colours alone.
    const auto example = std::ranges::find(seen, most, kindOf);
    return example == seen.end() ? QColor() : QColor(*example);
}

// The carriage return after each value keeps the words of neighbours apart. Values of another type
// convert to an empty string, array or object, so no test of the type is needed. Keys aren't
// collected.
QString textsOf(const QJsonValue& tree)
{
    QString texts = tree.toString() + QChar::CarriageReturn;
    for (const QJsonValue entry : tree.toArray())
        texts += textsOf(entry);
    for (const QJsonValue member : tree.toObject())
        texts += textsOf(member);
    return texts;
}

// Most of its points, those of the highest level.
bool hasNumberedPoints(const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    int top = paragraphLevelCount;
    int points = 0;
    int numbered = 0;
    QStringList typed; // what stands before a point
    for (int number = 0; body && number < body->paragraphCount(); ++number) {
        const text::TextSpan span = body->paragraph(number);
        const text::PropertySet format = body->paragraphProperties(span.start);
        const QString text = body->text(span.start, span.length).simplified();
        const int level = paragraphLevel(format);
        if (text.isEmpty() || level > top)
            continue;
        // A higher level starts the count anew: with levels 1, 1, 0, 0 only the last two
        // paragraphs remain as points.
        if (level < top) {
            points = numbered = 0;
            typed.clear();
        }
        top = level;
        ++points;
        numbered += paragraphBulletKind(format) == BulletNumbered;
        // What withoutTypedNumber takes away, by length; an empty string for a point without a
        // typed number.
        typed.append(text.left(text.size() - withoutTypedNumber(text).size()));
    }
    // The larger count is used, not the sum, so points that have both kinds of number don't count
    // twice. It must be more than half: 3 of 4 will do, 2 of 4 won't.
    return points > 1 && 2 * std::max(numbered, countersAmong(typed).size()) > points;
}

} // namespace

int textToDiagramSelectionState()
{
    const ShapeRange shapes = selectedLeaves();
    // One barred shape rules out the whole selection, even beside others with text.
    if (shapes.count() == 0 || std::any_of(shapes.begin(), shapes.end(), [](Shape* one) { return isBarred(*one); }))
        return 0;
    // With this setting the shapes needn't have any text.
    if (ovrt::ovcmc::boolValue("PANDOBeautify", "EmptyTextBoxToDiagramService"))
        return 1;
    return shapeTexts(shapes).isEmpty() ? 0 : 1;
}

// A null shape, a table and a failed read all give an empty string, so callers need one test only.
// Paragraph breaks become spaces: "Dig\rSow" reads "Dig Sow".
QString shapeDisplayText(Shape* shape)
{
    QString text;
    if (!shape || shape->hasTable() || failed(getShapeText(shape, &text)))
        return {};
    return text.simplified();
}

// Goes to the text body directly, without the tests of shapeDisplayText. Without a body the list
// is empty.
QStringList shapeParagraphs(const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    QStringList paragraphs;
    for (const QString& paragraph : (body ? body->text() : QString()).split(QChar::CarriageReturn))
        if (const QString text = paragraph.simplified(); !text.isEmpty())
            paragraphs.append(text);
    return paragraphs;
}

// Shapes without text leave no gap, so an index into the result is no index into the shapes.
QStringList shapeTexts(const ShapeRange& shapes)
{
    QStringList texts;
    for (Shape* shape : shapes)
        if (const QString text = shapeDisplayText(shape); !text.isEmpty())
            texts.append(text);
    return texts;
}

// Null also when no shape has text.
Shape* singleTextShape(const ShapeRange& shapes)
{
    Shape* found = nullptr;
    for (Shape* shape : shapes) {
        if (shapeDisplayText(shape).isEmpty())
            continue;
        if (found)
            return nullptr;
        found = shape;
    }
    return found;
}

void addLook(QJsonObject& diagram, _Slide& slide)
{
    using drawing::Color;
    const drawing::IThemeAgent& agent = slide.themeAgent();
    Theme theme;
    // The order matters: below, index 0 is taken as the text colour and index 1 as the background.
    for (const Color::SchemeColor slot :
         {Color::Text1, Color::Background1, Color::Text2, Color::Background2, Color::Accent1, Color::Accent2,
          Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6, Color::Link, Color::FollowedLink})
        theme.colors.append(int(Color(slot).toRgb(agent.interpreter()) & RGB_MASK));
    // The colour seen on the slide replaces the background, whose old value is kept in own. With
    // black text, a white background and a nearly black slide, the text would hardly show, so it
    // takes the old white.
    if (const QColor ground = groundOf(slide); ground.isValid())
        if (const int own = std::exchange(theme.colors[1], int(ground.rgb() & RGB_MASK));
            drawing::contrast(QRgb(theme.colors[0]), ground.rgb()) < drawing::visibleContrast)
            theme.colors[0] = own; // a dark slide in a light deck
    if (const drawing::ThemeFontScheme* fonts = agent.fontScheme())
        theme.fonts = QStringList{fonts->majorFont().latinFont(), fonts->minorFont().latinFont()};
    theme.toJson(diagram);
}

// Anything less than All is a no, and so is an empty tree.
bool holdsAllWords(const QJsonObject& diagram, const Shape& text)
{
    return !diagram.isEmpty() && DiagramWords(textsOf(diagram)).take(text) == DiagramWords::Taken::All;
}

void tellSteps(RecognizeData& data, const Shape& text)
{
    const QString type = QStringLiteral("diagram_type");
    // This is a copy; the change reaches data only because the object is put back at the end.
    QJsonObject diagram = data.diagram["root_node"].toObject();
    // The type is compared first, so the paragraphs are read only for a sequence.
    if (diagram[type].toString() != diagramTypeName(DiagramType::Sequence) || !hasNumberedPoints(text))
        return;
    diagram[type] = diagramTypeName(DiagramType::Step);
    data.diagram["root_node"] = diagram;
}

RecognizeData outlineOfText(Shape& shape)
{
    RecognizeData data = written(buildTextDiagramOutline(shape, true));
    tellSteps(data, shape);
    return data;
}

RecognizeData diagramOfTexts(_Slide& slide, const ShapeRange& shapes)
{
    DiagramPtr diagram = diagramOfItems(textItems(slide, shapes));
    // diagramOfItems drops items without content, so a tree without children means that there were
    // no words.
    return diagram->children().empty() ? RecognizeData() : written(std::move(diagram));
}

// Each item gets a title without text. A count of zero or less gives a diagram without items.
RecognizeData emptyDiagram(int items)
{
    auto diagram = std::make_unique<Diagram>();
    for (int item = 0; item < items; ++item) {
        auto empty = std::make_unique<DiagramItem>();
        empty->addChild(std::make_unique<Title>());
        diagram->addChild(std::move(empty));
    }
    return written(std::move(diagram));
}
