#include "zenpando/diagram/run/selected_texts.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/slidepainter.h"
#include "host/drawing/theme.h"
#include "host/runtime/configvalues.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/text_outlines.h"
#include "zenpando/beautify/identify/identify.h"
#include "zenpando/convert/slide/layout/paragraph_outlines.h"
#include "zenpando/convert/slide/layout/placeholder_pairs.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyunitbase.h"

#include <algorithm>
#include <utility>

using namespace BEAUTIFYDOCUMENT;
using namespace beautify_common_data;

namespace
{

using DiagramPtr = std::unique_ptr<Diagram>;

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
    if (type == PlaceholderType::Object || type == PlaceholderType::VerticalObject)
        return !shapeHasText(&shape);
    return type > PlaceholderType::Object && type <= PlaceholderType::Picture;
}

RecognizeData written(DiagramPtr diagram)
{
    RecognizeData data;
    if (!diagram)
        return data;
    // A single entry with parts stands for them.
    const ContainerNode* counted = diagram.get();
    if (counted->children().size() == 1)
        if (const auto* only = dynamic_cast<const ContainerNode*>(counted->children().front().get());
            only && !only->children().empty())
            counted = only;
    data.itemCount = int(std::count_if(counted->children().begin(), counted->children().end(), [](const NodePtr& one) {
        return one->nodeType() == NodeType::Span || one->nodeType() == NodeType::DiagramItem;
    }));
    Root root;
    root.describeType = DescribeType::Diagram;
    root.rootNode = std::move(diagram);
    root.toJson(data.diagram);
    return data;
}

void addTitleNode(ContainerNode& item, const QString& text)
{
    if (text.isEmpty())
        return;
    auto title = std::make_unique<Title>();
    title->text = text;
    item.addChild(std::move(title));
}

void addOutline(ContainerNode& item, std::unique_ptr<OutLine> outline)
{
    if (!outline || outline->children().empty())
        return;
    outline->isDiagram = false;
    item.addChild(std::move(outline));
}

void addItem(Diagram& diagram, std::unique_ptr<DiagramItem> item)
{
    if (!item->children().empty())
        diagram.addChild(std::move(item));
}

// As it is seen where diagrams stand: gradients and pictures have no colour of the theme.
QColor groundOf(_Slide& slide)
{
    drawing::KDrawingEnvParam bare;
    bare.paintsOwnShapes = false;
    const QImage page = drawing::paintSlide(slide, QSize(64, 36), bare).copy(6, 10, 52, 22);
    QHash<QRgb, int> counts; // of colours that look alike
    QRgb most = 0;
    for (int y = 0; y < page.height(); ++y)
        for (int x = 0; x < page.width(); ++x)
            if (const QRgb like = page.pixel(x, y) & 0xFFF0F0F0; ++counts[like] > counts.value(most))
                most = like;
    for (int y = 0; y < page.height(); ++y)
        for (int x = 0; x < page.width(); ++x)
            if ((page.pixel(x, y) & 0xFFF0F0F0) == most)
                return page.pixelColor(x, y);
    return {};
}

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
        if (level < top) {
            points = numbered = 0;
            typed.clear();
        }
        top = level;
        ++points;
        numbered += paragraphBulletKind(format) == BulletNumbered;
        typed.append(text.left(text.size() - withoutTypedNumber(text).size()));
    }
    return points > 1 && 2 * std::max(numbered, countersAmong(typed).size()) > points;
}

// Two headings of a layout with the content below them.
DiagramPtr fourShapeDiagram(const ShapeRange& shapes)
{
    slide_convert::Placeholders placeholders;
    QMap<PlaceholderKind, int> kinds;
    for (Shape* shape : shapes) {
        const auto kind = PlaceholderKind(shape->placeholderKind());
        if (!shape->isPlaceholder() || !shape->hasTextFrame())
            return nullptr;
        placeholders.insert(shape->id(), {slide_convert::shapeRectInPoints(*shape), kind, shape});
        ++kinds[kind];
    }
    if (shapes.count() != 4 || kinds.value(PlaceholderKind::Body) != 2 || kinds.value(PlaceholderKind::Object) != 2)
        return nullptr;
    const auto pairs = slide_convert::pairNearestPlaceholders(placeholders);
    if (!pairs)
        return nullptr;

    auto diagram = std::make_unique<Diagram>();
    for (const slide_convert::PlaceholderInfo& heading : qAsConst(placeholders)) {
        if (heading.kind != PlaceholderKind::Body)
            continue;
        auto item = std::make_unique<DiagramItem>();
        addTitleNode(*item, shapeDisplayText(heading.shape));
        addOutline(*item,
                   slide_convert::outlineFromShape(*placeholders.value(pairs->value(heading.shape->id())).shape));
        addItem(*diagram, std::move(item));
    }
    return diagram;
}

// As the user has drawn it. It counts only when it has a place for every text.
DiagramPtr identifySelectionDiagram(_Slide& slide, const ShapeRange& shapes)
{
    identify::diagram::Identify identification;
    for (Shape* shape : shapes)
        identification.shapes.addShape(*shape);
    identify::diagram::Diagrams found;
    identification.identifyDiagrams(found);
    if (found.size() != 1)
        return nullptr;

    const QStringList counters = countersAmong(shapeTexts(shapes));
    auto diagram = std::make_unique<Diagram>();
    int texts = 0;
    for (const identify::diagram::Section& section : found.front().sections) {
        auto item = std::make_unique<DiagramItem>();
        for (const identify::diagram::OriginalShape* shape : section.shapes) {
            if (!shape->hasText() || shape->fromPresetText)
                continue;
            ++texts;
            const QString letter = shape->unitType.section(QLatin1Char('_'), -1);
            Shape* source = slide.shapes().findById(shape->id);
            if (shape == section.numberShape && !counters.contains(shapeDisplayText(source)))
                return nullptr; // it says more than a number
            if (shape == section.numberShape || !source)
                continue;
            if (isTitleUnitType(letter) || letter == QLatin1String("b"))
                addTitleNode(*item, shapeDisplayText(source));
            else if (isTextUnitType(letter))
                addOutline(*item, slide_convert::outlineFromShape(*source));
            else
                return nullptr;
        }
        addItem(*diagram, std::move(item));
    }
    return texts == shapeTexts(shapes).size() ? std::move(diagram) : nullptr;
}

// A heading may begin a little below the text to its right.
bool isInLineWith(const Shape& first, const Shape& other)
{
    constexpr double sameLine = 4; // points
    const double below = other.top() - first.top();
    const bool isBeside = other.left() >= first.left() + first.width() || other.left() + other.width() <= first.left();
    return below <= sameLine || (isBeside && below < first.height() / 2);
}

// From above; side by side from the left.
DiagramPtr diagramByPlaces(const ShapeRange& shapes)
{
    const QStringList counters = countersAmong(shapeTexts(shapes));
    std::vector<Shape*> ordered;
    for (Shape* shape : shapes)
        if (const QString text = shapeDisplayText(shape); !text.isEmpty() && !counters.contains(text))
            ordered.push_back(shape);
    std::sort(ordered.begin(), ordered.end(), [](Shape* a, Shape* b) { return a->top() < b->top(); });
    for (auto line = ordered.begin(); line != ordered.end();) {
        const auto end = std::find_if(line, ordered.end(), [&](Shape* shape) { return !isInLineWith(**line, *shape); });
        std::sort(line, end, [](Shape* a, Shape* b) { return a->left() < b->left(); });
        line = end;
    }
    auto diagram = std::make_unique<Diagram>();
    for (Shape* shape : ordered) {
        auto item = std::make_unique<DiagramItem>();
        addOutline(*item, slide_convert::outlineFromShape(*shape));
        addItem(*diagram, std::move(item));
    }
    return diagram;
}

} // namespace

int textToDiagramSelectionState()
{
    const ShapeRange shapes = selectedLeaves();
    if (shapes.count() == 0 || std::any_of(shapes.begin(), shapes.end(), [](Shape* one) { return isBarred(*one); }))
        return 0;
    if (ovrt::ovcmc::boolValue("PANDOBeautify", "EmptyTextBoxToDiagramService"))
        return 1;
    return shapeTexts(shapes).isEmpty() ? 0 : 1;
}

QString shapeDisplayText(Shape* shape)
{
    QString text;
    if (!shape || shape->hasTable() || failed(getShapeText(shape, &text)))
        return {};
    return text.simplified();
}

QStringList shapeParagraphs(const Shape& shape)
{
    const text::TextBody* body = shape.drawing().textBody();
    QStringList paragraphs;
    for (const QString& paragraph : (body ? body->text() : QString()).split(QChar::CarriageReturn))
        if (const QString text = paragraph.simplified(); !text.isEmpty())
            paragraphs.append(text);
    return paragraphs;
}

QStringList shapeTexts(const ShapeRange& shapes)
{
    QStringList texts;
    for (Shape* shape : shapes)
        if (const QString text = shapeDisplayText(shape); !text.isEmpty())
            texts.append(text);
    return texts;
}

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
    for (const Color::SchemeColor slot :
         {Color::Text1, Color::Background1, Color::Text2, Color::Background2, Color::Accent1, Color::Accent2,
          Color::Accent3, Color::Accent4, Color::Accent5, Color::Accent6, Color::Link, Color::FollowedLink})
        theme.colors.append(int(Color(slot).toRgb(agent.interpreter()) & RGB_MASK));
    if (const QColor ground = groundOf(slide); ground.isValid())
        if (const int own = std::exchange(theme.colors[1], int(ground.rgb() & RGB_MASK));
            drawing::contrast(QRgb(theme.colors[0]), ground.rgb()) < drawing::visibleContrast)
            theme.colors[0] = own; // a dark slide in a light deck
    if (const drawing::ThemeFontScheme* fonts = agent.fontScheme())
        theme.fonts = QStringList{fonts->majorFont().latinFont(), fonts->minorFont().latinFont()};
    theme.toJson(diagram);
}

bool holdsAllWords(const QJsonObject& diagram, const Shape& text)
{
    return !diagram.isEmpty() && DiagramWords(textsOf(diagram)).take(text) == DiagramWords::Taken::All;
}

void tellSteps(RecognizeData& data, const Shape& text)
{
    const QString type = QStringLiteral("diagram_type");
    QJsonObject diagram = data.diagram["root_node"].toObject();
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
    DiagramPtr diagram = fourShapeDiagram(shapes);
    if (!diagram)
        diagram = identifySelectionDiagram(slide, shapes);
    if (!diagram)
        diagram = diagramByPlaces(shapes);
    return diagram->children().empty() ? RecognizeData() : written(std::move(diagram));
}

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
