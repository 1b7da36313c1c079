/*
 * Brings diagrams from presentation files into the page, adds items to them and paints them in
 * other colour schemes. Inserting and adding both prepare the file's first slide and then go
 * through bring, which copies, recolours, renumbers and selects in one step. Adding also hands
 * bring a finish that moves the content over and removes the old diagram. Painting changes no
 * shape: it wraps the leaves in render models and gives them a theme with the other scheme. The
 * opened file has to live until its shapes are copied.
 */
#include "zenpando/document/diagrams/kpandobeautifydiagramtool.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/diagrams/diagram_content.h"
#include "zenpando/document/diagrams/diagram_numbers.h"
#include "zenpando/document/diagrams/diagram_place.h"
#include "zenpando/document/diagrams/diagrammodel.h"
#include "zenpando/document/diagrams/kdgmrendermodeldelegation.h"
#include "zenpando/document/diagrams/kfakethemeagent2.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/document/units/scheme_color_tags.h"

#include "host/document/application.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/ikview.h"

#include <QCoreApplication>
#include <QPainter>

#include <algorithm>
#include <deque>
#include <functional>
#include <limits>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The slide of a diagram file, made ready for a presentation: in its size, and with the roles of its colours on record.
// Null when the file can't be used.
_Slide* preparedSlide(_Presentation* file, _Presentation& target)
{
    _Slide* slide = getSlideByIndex(file, 1);
    if (!slide || slide->shapes().count() == 0 || failed(matchPresentationSlideSize(file, &target, false)))
        return nullptr;
    // Comes before the copying, while the shapes still stand in the file with its own theme.
    recordSlideSchemeColors(slide);
    return slide;
}

// On the ground of its new slide, which may be dark.
HRESULT makeVisible(_Slide& slide, const ShapeRange& diagram)
{
    // Accents are replaced first, so that texts are checked against the fills they end up on.
    const HRESULT code = replaceHiddenAccents(slide, diagram);
    return failed(code) ? code : keepNewTextsReadable(slide, diagram);
}

// Copies shapes to the page in one step. What else belongs to it comes before the copies are selected.
using Finish = std::function<HRESULT(const ShapeRange& copies)>;
HRESULT bring(const ShapeRange& shapes, SlideBase& page, const char* stepName, const Finish& finish = {})
{
    return inStep(page.presentation(), QCoreApplication::translate("zenpando_translate", stepName), [&] {
        ShapeRange copies;
        HRESULT code = shapes.copyTo(page, ShapeRange::TargetLook, &copies);
        // The cast gives null for a page that is no slide; its copies keep the colours they came
        // with.
        if (auto* slide = dynamic_cast<_Slide*>(&page); slide && succeeded(code))
            code = makeVisible(*slide, copies);
        if (succeeded(code) && finish)
            code = finish(copies);
        // Runs after finish, which may have removed an old diagram, so that one is no longer on
        // the page when the numbers are given.
        if (succeeded(code))
            code = renumberNewDiagrams(page, copies);
        return succeeded(code) ? copies.select() : code;
    });
}

std::unique_ptr<DiagramModel> diagramsAmong(const ShapeRange& shapes)
{
    return DiagramModel::build(KPandoBeautifyDiagramTool::instance(),
                               collectRangeShapes(shapes, Collect::GroupsAndLeaves));
}

// The new shapes take the old ones' place among the others, too.
HRESULT moveToLevelOf(const DrawingShapes& old, const ShapeRange& shapes)
{
    // The lowest position of the old shapes is where the new ones begin. With old shapes at 3 and
    // 5, two new ones go to 3 and 4. A shape inside a group counts with its outermost group.
    int level = std::numeric_limits<int>::max();
    for (drawing::AbstractShape* shape : old)
        level = std::min(level, getTopLevelShape(shape)->api().zOrderPosition());
    for (Shape* shape : shapes)
        if (const HRESULT code = shape->setZOrderPosition(level++); failed(code))
            return code;
    return S_OK;
}

// The page's edges and the other diagrams.
QVector<QRectF> obstaclesAround(const DiagramModel& diagrams, const DiagramNode& diagram, const SlideBase& page)
{
    const QSizeF size = getOwnerSlideSize(&page, SizeUnit::Twips);
    // Four strips one twip thick lie just outside the page, so a place that ends right at an edge
    // touches them without overlapping.
    QVector<QRectF> obstacles = {{0, -1, size.width(), 1},
                                 {-1, 0, 1, size.height()},
                                 {0, size.height(), size.width(), 1},
                                 {size.width(), 0, 1, size.height()}};
    // The diagram itself is no obstacle, since the new one takes its place. It is told by its
    // address, so it has to come from this same model.
    for (const DiagramModel::Diagram& other : diagrams.diagrams())
        if (other.node.get() != &diagram)
            for (const drawing::AbstractShape* shape : other.node->shapes())
                obstacles.append(drawing::CalcOutRect(*shape));
    return obstacles;
}

// Keeps the lines at the edge of a picture, which would end with the rectangles of the shapes.
class PictureFrame : public drawing::DelegateRubberRenderChildModel
{
public:
    // There is no model behind the frame, hence the null; it has nothing but its rectangle.
    explicit PictureFrame(const QRectF& rectangle)
        : DelegateRubberRenderChildModel(nullptr)
        , m_rectangle(rectangle)
    {
    }

    QRectF boundingRectangle(QTransform* toPage) const override
    {
        // The rectangle is in page coordinates already, so the way to the page is the identity.
        if (toPage)
            *toPage = QTransform();
        return m_rectangle;
    }

private:
    QRectF m_rectangle;
};

QRectF rectangleWithLines(const DrawingShapes& shapes)
{
    // Half of a line's width lies outside its shape. If the widest line has 4 points, which are 80
    // twips, the rectangle grows by 40 twips on each side. Invisible lines don't count.
    double widest = 0;
    for (drawing::AbstractShape* shape : shapes)
        if (shape->outline().isVisible())
            widest = std::max(widest, pointsToTwips(shape->api().lineFormat().weight()));
    const double margin = widest / 2;
    return shapesOuterRect(shapes).adjusted(-margin, -margin, margin, margin);
}

QImage paintInScheme(const DrawingShapes& shapes, const QRectF& rectangle, double dotsPerInch,
                     const drawing::ThemeColorScheme& scheme)
{
    const PictureFrame frame(rectangle);
    std::deque<drawing::DefaultRenderModel> ownModels; // keep their places while they grow
    std::deque<KDgmRenderModelDelegation> recolored;
    std::vector<const drawing::ShapeVisual*> models = {&frame};
    // Each shape gets a plain model and a recolouring one around it. The list holds pointers to
    // the outer ones, which point to the inner ones, so both deques have to last until the
    // painting is done.
    for (drawing::AbstractShape* shape : shapes)
        models.push_back(&recolored.emplace_back(&ownModels.emplace_back(*shape)));
    // The first shape's page provides the theme behind the scheme, so the list must not be empty.
    // The environment keeps a pointer to this local object.
    const KFakeThemeAgent2 theme(shapes.front()->page().themeAgent(), scheme);
    drawing::KDrawingEnvParam environment;
    environment.themeAgent = &theme;
    return drawing::paintShapes(models, dotsPerInch, environment);
}

} // namespace

HRESULT ZenPandoInterface::measureDiagramFile(const QString& path, QSizeF* points, const QString& password)
{
    return KPandoBeautifyDiagramTool::instance().measureDiagramFile(path, points, password);
}

HRESULT ZenPandoInterface::insertDiagramFile(IKView* view, const QString& path, const QString& password)
{
    return KPandoBeautifyDiagramTool::instance().insertDiagramFile(view, path, password);
}

const KPandoBeautifyDiagramTool& KPandoBeautifyDiagramTool::instance()
{
    // Made at the first call and shared from then on; the tool has no state of its own.
    static const KPandoBeautifyDiagramTool tool;
    return tool;
}

std::unique_ptr<KBeautifyUnitRoot> KPandoBeautifyDiagramTool::buildUnitTree(const DrawingShapes& shapes) const
{
    if (shapes.empty())
        return nullptr;
    auto root = std::make_unique<KBeautifyUnitRoot>(KBeautifyUnitRoot::Use::DiagramModel);
    for (drawing::AbstractShape* shape : shapes) {
        if (!shape)
            continue;
        auto unit = std::make_unique<KPandoBeautifyUnit>(getApiShape(shape));
        // Shapes that are no units are dropped here, so shapes without a single unit give an empty
        // root and not null.
        if (unit->isBeautifyUnit())
            root->addUnit(std::move(unit));
    }
    return root;
}

HRESULT KPandoBeautifyDiagramTool::measureDiagramFile(const QString& path, QSizeF* points,
                                                      const QString& password) const
{
    if (path.isEmpty() || !points)
        return E_FAIL;
    const OpenFreePresentationFileHelper file(path, password);
    // The size is read as the file has it, without fitting it to another presentation. The
    // caller's value is written on success alone.
    const QSizeF size = getSlideSize(file.GetPresentation());
    if (!size.isValid())
        return E_FAIL;
    *points = size;
    return S_OK;
}

HRESULT KPandoBeautifyDiagramTool::insertDiagramFile(IKView* view, const QString& path, const QString& password) const
{
    SlideBase* page = view ? view->page() : nullptr;
    if (!page || path.isEmpty())
        return E_FAIL;
    // Has to stay in scope until bring returns, because the shapes are copied out of this
    // presentation.
    const OpenFreePresentationFileHelper file(path, password);
    _Slide* source = preparedSlide(file.GetPresentation(), view->document());
    if (!source)
        return E_FAIL;
    return bring(source->shapes().range(), *page, "Insert Diagram");
}

HRESULT KPandoBeautifyDiagramTool::addDiagramItem(const ViewEditContext& context, const QString& path, bool after) const
{
    const DrawingShapes selected = context.isValid() ? context.selectedShapes() : DrawingShapes();
    // The one selected shape tells both which diagram grows and beside which item, so none or
    // several are refused.
    if (selected.size() != 1)
        return E_FAIL;
    const Shape& chosen = selected.front()->api();
    SlideBase& page = chosen.page();
    // The node found below belongs to this model, which therefore has to live until bring has run
    // the finish.
    const auto diagrams = diagramsAmong(page.shapes().range());
    const DiagramNode* old = diagrams->findDiagramWith(chosen);

    const OpenFreePresentationFileHelper file(path);
    _Slide* source = preparedSlide(file.GetPresentation(), page.presentation());
    const auto offered = source ? diagramsAmong(source->shapes().range()) : nullptr;
    // Fails before the document is touched: the chosen shape may be in no diagram, the file may be
    // unusable, or its slide may hold no diagram.
    if (!old || !offered || offered->diagrams().empty())
        return E_FAIL;
    const ShapeRange shapes = makeShapeRange(offered->diagrams().front().node->shapes(), false);
    // The new diagram is laid out while still in the file, whose slide already has the target's
    // size, so the copies arrive where they belong.
    const QRectF place =
        placeOfNewDiagram(shapes.outerRectangle().size(), shapesOuterRect(old->shapes()),
                          obstaclesAround(*diagrams, *old, page), getOwnerSlideSize(&page, SizeUnit::Twips));
    if (const HRESULT code = layoutShapesInRect(place, shapes); failed(code))
        return code;

    // Links to other slides only survive inside the presentation, so the content moves when the new shapes are there.
    return bring(shapes, page, "Add Item", [&](const ShapeRange& copies) {
        const auto added = diagramsAmong(copies);
        HRESULT code = copyDiagramContent(*old, *added->diagrams().front().node, chosen, after);
        if (succeeded(code))
            code = moveToLevelOf(old->shapes(), copies);
        // The removal comes last, since the content and the level are both read from the old
        // shapes.
        return failed(code) ? code : makeShapeRange(old->shapes(), false).remove();
    });
}

HRESULT KPandoBeautifyDiagramTool::renderDiagram(QPainter* painter, const QSizeF& box, const ShapeRange& shapes,
                                                 const drawing::ThemeColorScheme& scheme) const
{
    constexpr double twipsPerInch = 1440;
    const DrawingShapes leaves = collectRangeShapes(shapes, Collect::Leaves);
    if (!painter || box.isEmpty() || leaves.empty())
        return E_FAIL;
    const QRectF rectangle = rectangleWithLines(leaves);
    const QSizeF twips = rectangle.size() + QSizeF(1, 1); // a single line has an area, too
    const QSizeF fitted = fitSizeToAspect(twips.width() / twips.height(), box);
    // Counts the device pixels for one unit of the painter, so that a scaled painter gets a
    // picture with as many dots as it shows.
    const double pixelsPerUnit = painter->deviceTransform().mapRect(QRectF(0, 0, 1, 1)).width();
    // A diagram 2880 twips wide that is fitted to 200 units at one pixel each needs 1440 * 200 /
    // 2880 = 100 dots per inch. At two pixels for a unit it is 200.
    const double dotsPerInch = twipsPerInch * fitted.width() * pixelsPerUnit / twips.width();
    const QImage image = paintInScheme(leaves, rectangle, dotsPerInch, scheme);
    if (image.isNull())
        return E_FAIL;
    // The space left over is split evenly. A picture of 100 by 100 in a box of 200 by 100 begins
    // at 50, 0.
    const QSizeF margin = (box - fitted) / 2;
    // Keeps the render hint from staying on the caller's painter.
    painter->save();
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    painter->drawImage(QRectF(QPointF(margin.width(), margin.height()), fitted), image);
    painter->restore();
    return S_OK;
}
