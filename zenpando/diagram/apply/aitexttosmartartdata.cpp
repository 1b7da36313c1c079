/*
 * Remembers which shapes of a slide were chosen for conversion to SmartArt, and what they said, so
 * that later steps can find them again and notice changes. describeSelection() packs the current
 * selection into a map, and init() checks that map and stores ids and texts instead of shape
 * pointers. Each later question looks the shapes up afresh through the presentation, whose life is
 * watched by a weak pointer. TransCountHelper keeps the undo steps made meanwhile, so that they
 * can be taken back and brought again.
 */
#include "zenpando/diagram/apply/aitexttosmartartdata.h"

#include "host/document/hierarchies/texttosmartarthelper.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/slides.h"
#include "host/document/transactiontool.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kxloggerlite.h"
#include "host/text/textbody.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/textbox/styles/style_shapes.h"

#include <QNetworkRequest>
#include <QSet>

using namespace BEAUTIFYDOCUMENT;

namespace ai_text_to_smartart
{

namespace
{

// describeSelection() writes these keys and init() reads them, so both sides must use the same
// names.
const QString presentationKey = QStringLiteral("presentation");
const QString slideKey = QStringLiteral("SelectSlideID");
const QString shapesKey = QStringLiteral("SelectShapeIDs");

QString textOf(const Shape& shape)
{
    // A shape without a text body and one with an empty body both give an empty string, so they
    // compare as equal.
    const text::TextBody* body = shape.drawing().textBody();
    return body && body->hasText() ? body->text() : QString();
}

} // namespace

TransCountHelper::TransCountHelper(_Presentation& presentation)
    : m_presentation(presentation)
    , m_life(presentation.transactionTool().life())
{
}

void TransCountHelper::setEnabled(bool on)
{
    m_isEnabled = on;
    if (!on)
        m_steps.clear();
}

void TransCountHelper::onTransactionCommit()
{
    if (!m_isEnabled || m_life.expired())
        return;
    const TransactionTool& tool = m_presentation.transactionTool();
    // Inside an outer transaction the depth is not 0 and the step is not finished, so nothing is
    // counted yet.
    const quint32 step = tool.depth() == 0 ? tool.topStep() : 0;
    // A second notice for the same step adds nothing: after 4, 5, 5 the list is 4, 5.
    if (step != 0 && (m_steps.empty() || m_steps.back() != step))
        m_steps.push_back(step);
}

// True only while the newest counted step is also on top of the undo stack. If 6 was counted last
// and the user then made 7, the answer is false.
bool TransCountHelper::hasCounted() const
{
    if (m_steps.empty() || m_life.expired())
        return false;
    const TransactionTool& tool = m_presentation.transactionTool();
    return tool.depth() == 0 && tool.topStep() == m_steps.back();
}

void TransCountHelper::undoCounted()
{
    m_undone = 0;
    // The condition is tested again after each undo. With 4, 5, 6 counted and 6 on top, three are
    // undone; if an uncounted step lies between, the loop stops there and leaves the user's work
    // alone.
    while (hasCounted() && m_presentation.transactionTool().undo() == S_OK) {
        m_steps.pop_back();
        ++m_undone;
    }
    // Steps that could not be reached are forgotten, while m_undone keeps the number for
    // redoUndone().
    m_steps.clear();
}

void TransCountHelper::redoUndone()
{
    while (m_undone > 0 && !m_life.expired() && m_presentation.transactionTool().redo() == S_OK) {
        --m_undone;
        // Each step brought back is entered in the list again, so that undoCounted() can take it
        // back once more. This needs the helper to be enabled.
        onTransactionCommit();
    }
    m_undone = 0;
}

void AITextToSmartArtData::begin(const QVariantMap& parameters)
{
    // The map carries a void pointer, so the value must have been stored as a _Presentation*, as
    // describeSelection() does.
    m_presentation = static_cast<_Presentation*>(parameters.value(presentationKey).value<void*>());
    m_slideId = parameters.value(slideKey, -1).toInt();
    // Without a presentation the weak pointer is empty and counts as expired, which makes
    // presentation() return null.
    m_life = m_presentation ? m_presentation->transactionTool().life() : std::weak_ptr<const void>();
    m_counter = m_presentation ? std::make_unique<TransCountHelper>(*m_presentation) : nullptr;
}

// All refusals come before begin(), so a refused call changes only m_error and leaves the earlier
// selection as it was. A slide that does not exist is not refused: the texts are then empty.
bool AITextToSmartArtData::init(const QVariantMap& parameters)
{
    const auto refuse = [this](AITextToSmartArtError error) {
        m_error = error;
        return false;
    };
    for (const QString& key : {presentationKey, slideKey, shapesKey})
        if (!parameters.contains(key))
            return refuse(AITextToSmartArtError::ParameterMissing);
    if (!parameters.value(presentationKey).value<void*>())
        return refuse(AITextToSmartArtError::PresentationMissing);
    const QVariantList ids = parameters.value(shapesKey).toList();
    if (ids.isEmpty())
        return refuse(AITextToSmartArtError::SelectionEmpty);

    begin(parameters);
    m_error = AITextToSmartArtError::None;
    m_shapeIds.clear();
    for (const QVariant& id : ids)
        m_shapeIds.append(id.toInt());
    m_texts.clear();
    // targetShapes() reads the presentation, the slide id and m_shapeIds, so all three must be set
    // by now. The texts are kept per leaf, not per chosen id.
    for (const Shape* shape : targetShapes())
        m_texts.insert(shape->id(), textOf(*shape));
    return true;
}

// Takes over the presentation and the slide without checks and reads no shape ids. A missing slide
// becomes -1.
bool KExcludeSelectedShapeSmartArtData::init(const QVariantMap& parameters)
{
    begin(parameters);
    return true;
}

_Presentation* AITextToSmartArtData::presentation() const
{
    // The order matters: m_presentation may be null or dangling unless its life is still held.
    return m_life.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

_Slide* AITextToSmartArtData::selectionSlide() const
{
    const _Presentation* open = presentation();
    return open ? open->findSlideById(m_slideId) : nullptr;
}

// Ids of deleted shapes are passed over, and a group is replaced by its leaves: a group 5 that
// holds 7 and 8 gives 7 and 8. The pointers are good for the moment only and should be fetched
// anew after an edit.
std::vector<Shape*> AITextToSmartArtData::targetShapes() const
{
    _Slide* slide = selectionSlide();
    std::vector<Shape*> found;
    for (const int id : m_shapeIds)
        if (Shape* shape = slide ? slide->shapes().findById(id) : nullptr)
            for (drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({shape}), Collect::Leaves))
                found.push_back(&leaf->api());
    return found;
}

bool AITextToSmartArtData::isUnchanged() const
{
    const std::vector<Shape*> shapes = targetShapes();
    // The number is compared first, since a deleted shape would otherwise go unnoticed: three
    // remembered and two found means changed. After that each leaf must be known and have the same
    // text.
    return int(shapes.size()) == m_texts.size() && std::all_of(shapes.begin(), shapes.end(), [this](const Shape* one) {
               return m_texts.contains(one->id()) && m_texts.value(one->id()) == textOf(*one);
           });
}

Shape* AITextToSmartArtData::selectedDrawingShape() const
{
    const std::vector<Shape*> shapes = targetShapes();
    return shapes.empty() ? nullptr : shapes.front();
}

Shape* AITextToSmartArtData::selectedShape() const
{
    Shape* first = selectedDrawingShape();
    // Climbs from the first leaf to its top-level shape, so a leaf inside a group stands for the
    // whole group.
    return first ? getApiShape(getTopLevelShape(&first->drawing())) : nullptr;
}

ShapeRange AITextToSmartArtData::selectionShapeRange() const
{
    // This is the selection of the moment, which may differ from the ids remembered by init().
    _Presentation* open = presentation();
    return open ? open->selection().shapes() : ShapeRange();
}

bool AITextToSmartArtData::isWholeSlideSelected() const
{
    _Slide* slide = selectionSlide();
    if (!slide)
        return false;
    // Starts with all leaves of the slide and takes away the chosen ones; whatever remains was not
    // chosen. A slide without shapes therefore counts as wholly selected.
    QSet<const Shape*> others;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide->shapes(), Collect::Leaves))
        others.insert(&leaf->api());
    for (const Shape* shape : targetShapes())
        others.remove(shape);
    return others.isEmpty();
}

// Without a presentation the map is empty, and without a slide it lacks that key; init() refuses
// both with ParameterMissing.
QVariantMap describeSelection()
{
    _Presentation* presentation = getActivePresentation();
    if (!presentation)
        return {};
    QVariantMap selection{{presentationKey, QVariant::fromValue(static_cast<void*>(presentation))}};
    if (const _Slide* slide = getCurrentSlide())
        selection.insert(slideKey, slide->id());
    const ShapeRange members = getSelectionSubRange();
    // Shapes selected inside another one go before the selection that contains them.
    const DrawingShapes leaves =
        collectRangeShapes(members.count() > 0 ? members : getSelectionShapeRange(), Collect::Leaves);
    QVariantList ids;
    for (const drawing::AbstractShape* shape : leaves) {
        const PlaceholderKind kind = PlaceholderKind(shape->api().placeholderKind());
        // Titles, headers and footers are left out unless the leaf is the only one: a title with
        // two boxes gives two ids, a title alone gives one.
        if (leaves.size() == 1 || (!placeholder::isTitle(kind) && !placeholder::isHeaderOrFooter(kind)))
            ids.append(shape->api().id());
    }
    // Entered even when empty, so that init() can answer SelectionEmpty instead of
    // ParameterMissing.
    selection.insert(shapesKey, ids);
    return selection;
}

bool convertSingleShapeToSmartArt(const AITextToSmartArtData& data, int layout)
{
    Shape* text = data.isSingleSelection() ? data.selectedShape() : nullptr;
    // The accessories of a text style go first, and if removing them fails no conversion is tried.
    return text && succeeded(removeStyleAccessories(*text)) &&
           succeeded(texttosmartarthelper::textToSmartArtByShape(*text, layout));
}

void setAiRequestHeaders(QNetworkRequest& request)
{
    request.setRawHeader("X-Client-Type", "personal");
    request.setRawHeader("X-Client-Entrance", "aigc");
    request.setRawHeader("X-Client-Version", KDcInfoCDetail::getVersion().toUtf8());
    request.setRawHeader("X-Pomra-Version", "3.0");
    request.setRawHeader("Content-Type", "application/json;charset=utf-8");
}

void logTextToSmartArtInfo(const QString& function, const QString& message)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"), function + QLatin1Char(' ') + message);
}

} // namespace ai_text_to_smartart
