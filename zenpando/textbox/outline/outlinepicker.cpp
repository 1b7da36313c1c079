/*
 * Keeps a button beside the paragraph being typed in and gives that paragraph the chosen level.
 * The caret's shape and text are read anew from the selection at each call; between calls only the
 * shape's id, the caret and its place in the view are kept. A request for levels ends in
 * "levelsReady", at once or when the style has arrived, and that opens the command's popup. The
 * choice is then written as one step for undo.
 */
#include "zenpando/textbox/outline/outlinepicker.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/textbox/outline/kxpandoselectoutlinecommand.h"
#include "zenpando/textbox/outline/kxpandotextboxbeautifynotify.h"
#include "zenpando/textbox/outline/outline_levels.h"
#include "zenpando/textbox/styles/kxpandotextboxbeautifydataservice.h"
#include "zenpando/textbox/styles/style_shapes.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Both pass through dpiScaled before they are used with places in the view.
constexpr double distance = 10;    // of the button from its paragraph
constexpr double buttonWidth = 43; // with its shadow
constexpr double twipsPerPoint = 20;

// A text box or placeholder with the caret in it. Cells of tables have no outline.
struct TypedText {
    Shape* shape = nullptr;
    text::TextBody* body = nullptr;
    int caret = -1; // the start of what is selected

    explicit operator bool() const { return body; }
};

TypedText typedText()
{
    const Selection* selection = getSelection();
    if (!selection)
        return {};
    const SelectionState state = selection->state();
    Shape* shape = state.textShape;
    // Text in one of several selected shapes doesn't count either.
    if (!shape || shape->isFree() || shape->isCell() || shape != singleSelectedShape())
        return {};
    text::TextBody* body = shape->drawing().textBody();
    // A caret behind the last character is pulled back into the text: with a length of 11,
    // position 11 becomes 10. The caret kept for later comparison is this bounded one too.
    return body ? TypedText{shape, body, qBound(0, state.textStart, body->length() - 1)} : TypedText();
}

// Other styles say nothing about levels.
bool hasOutlineStyle(Shape& shape)
{
    return !templateIdOf(shape).isEmpty() && numberTag(shape, StyleTag::kind) == int(TextboxKind::MultOutline);
}

KxPandoTextboxBeautifyDataService* styles()
{
    return ZenPandoManager::instance()->getTextboxBeautifyDataService();
}

} // namespace

OutlinePicker* OutlinePicker::instance()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    if (!module || module->isQuitting())
        return nullptr;
    return module->service<OutlinePicker>([] { return new OutlinePicker; });
}

OutlinePicker::OutlinePicker()
{
    if (KxPandoTextboxBeautifyDataService* service = styles())
        connect(service, &KxPandoTextboxBeautifyDataService::showSelectOutlinePane, this, [this] {
            // The flag is cleared whatever follows. An answer that this object didn't ask for, or
            // one that comes after the button has gone, opens nothing.
            if (std::exchange(m_isAsking, false) && m_isShown)
                emit levelsReady();
        });
}

OutlinePicker::~OutlinePicker()
{
    delete m_command;
}

KxPandoSelectOutlineCommand* OutlinePicker::outlineCommand()
{
    KMainWindow* window = kxApp ? kxApp->currentMainWindow() : nullptr;
    // A command belongs to one main window, so it is replaced when another becomes current.
    if (m_command && m_command->mainWindow() != window) {
        m_command->hideButton();
        m_command->deleteLater(); // it can be inside its own event filter
        // Until the event loop deletes the old command the pointer would still hold it, and no new
        // one would be made below.
        m_command.clear();
    }
    if (!m_command && window) {
        m_command = new KxPandoSelectOutlineCommand(window, window);
        connect(this, &OutlinePicker::levelsReady, m_command, &KxPandoSelectOutlineCommand::popupLevels);
    }
    return m_command;
}

void OutlinePicker::placeOutlineButton()
{
    const TypedText typed = typedText();
    const IKView* view = getActiveView();
    // An outline needs at least two paragraphs, and the view must be editing text.
    if (!typed || typed.body->paragraphCount() < 2 || !view || view->targetState() != IKView::TextEditing)
        return hideOutlineButton();
    const QRectF caret = view->caretRectangle();
    const QRectF paragraph = view->paragraphRectangle();
    KxPandoSelectOutlineCommand* command = outlineCommand();
    // A paragraph scrolled out of sight gets no button.
    if (!command || !QRectF(view->view().rect()).intersects(paragraph))
        return hideOutlineButton();

    const double gap = KQUARXStyle::dpiScaled(distance);
    // The frame is in points, the page in twips; mapRect then turns the box into places in the
    // view.
    QRectF box(typed.shape->frame().topLeft() * twipsPerPoint, typed.shape->frame().size() * twipsPerPoint);
    view->mapRect(box, IKView::PageToViewExact);
    const bool isVertical = typed.body->layout().isVertical();
    // Above a further paragraph stand the words of the one before.
    const bool isBesideBox = !isVertical && typed.body->paragraphAt(typed.caret) > 0 &&
                             box.left() - gap >= KQUARXStyle::dpiScaled(buttonWidth);
    // Sideways the button points at the caret's height from the left, otherwise at the paragraph's
    // top from above. At a scale of 1 the box must begin at pixel 53 or further right (10 + 43) to
    // leave room beside it.
    const bool isSideways = isVertical || isBesideBox;
    const QPointF at = isSideways ? QPointF((isVertical ? paragraph : box).left() - gap, caret.center().y())
                                  : QPointF(caret.center().x(), paragraph.top() - gap);
    // What is kept here is what hideOutlineButtonIfMoved compares, so it must change together with
    // the button's place.
    m_isShown = true;
    m_caretPlace = caret.topLeft().toPoint();
    m_caret = typed.caret;
    m_shape = typed.shape->id();
    command->showButtonAt(view->view().mapToGlobal(at.toPoint()), isSideways);
}

void OutlinePicker::hideOutlineButtonIfMoved()
{
    if (!m_isShown)
        return;
    const TypedText typed = typedText();
    const IKView* view = getActiveView();
    // The caret's place catches scrolling and zooming, which change neither the shape nor the
    // position in the text. The tests for text and view come first because the later ones use
    // them.
    const bool stays = typed && view && !isSlideShowRunning() && view->view().isVisible() &&
                       typed.shape->id() == m_shape && typed.caret == m_caret &&
                       view->caretRectangle().topLeft().toPoint() == m_caretPlace;
    if (!stays)
        hideOutlineButton();
}

void OutlinePicker::hideOutlineButton()
{
    m_isShown = false;
    if (m_command)
        m_command->hideButton();
}

const text::TextBody* OutlinePicker::sampleText(Shape& shape) const
{
    KxPandoTextboxBeautifyDataService* service = styles();
    // The service may hold the file of another style, whose levels must not be lent to this shape.
    if (!service || !hasOutlineStyle(shape) || service->templateInfo().tid != templateIdOf(shape))
        return nullptr;
    _Presentation* file = service->styleFile();
    const Shape* sample = file ? findTemplateMainShape(*file->slides().item(1)) : nullptr;
    return sample ? sample->drawing().textBody() : nullptr;
}

void OutlinePicker::requestLevels()
{
    const TypedText typed = typedText();
    KxPandoTextboxBeautifyDataService* service = styles();
    if (!typed || !service)
        return;
    // Three cases are answered at once: the style says nothing about levels, the service is
    // occupied, or the sample is already there. Without a sample the picker shows the text's own
    // bullets.
    if (!hasOutlineStyle(*typed.shape) || service->isBusy() || sampleText(*typed.shape)) {
        emit levelsReady();
        return;
    }
    // Set before the request, so that an answer arriving during the call is already expected. A
    // failed request takes it back.
    m_isAsking = true;
    if (failed(service->requestTemplate(KxPandoTextboxBeautifyDataService::Purpose::Outline)))
        m_isAsking = false;
}

QStringList OutlinePicker::bulletsForPicker()
{
    const TypedText typed = typedText();
    if (!typed)
        return {};
    const text::TextBody* sample = sampleText(*typed.shape);
    return sample ? bulletsOfSample(*sample) : bulletsOfText(*typed.body);
}

int OutlinePicker::caretParagraphLevel() const
{
    const TypedText typed = typedText();
    return typed ? levelAt(*typed.body, typed.caret) : -1;
}

HRESULT OutlinePicker::selectOutlineLevel(int level)
{
    // Comes first, so the button goes even when no level can be set, and a late answer finds it
    // hidden.
    hideOutlineButton();
    const TypedText typed = typedText();
    if (!typed)
        return E_FAIL;
    TransactionTool& tool = typed.shape->page().presentation().transactionTool();
    if (!tool.readyForUser())
        return E_FAIL;
    KUndoTransactionGuard step(tool,
                               ovrt::kCachedTr("zenpando_translate", "select outline", "ZenBeautify_SelectOutline"));
    if (const HRESULT code = setOutlineLevel(*typed.body, typed.caret, level, sampleText(*typed.shape)); failed(code))
        return code;
    // Reached only once the level is set; the return above leaves the step without success.
    step.setSuccess();
    if (const HRESULT code = step.finish(); failed(code))
        return code;
    m_isApplied = true;
    if (KxPandoTextboxBeautifyNotify* notify = ZenPandoManager::instance()->getTextboxBeautifyNotify())
        notify->setOutlineApplied(true);
    return S_OK;
}
