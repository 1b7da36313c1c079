// The steps that select, edit and ask the document.
#include "host/app/script/scriptplayer.h"

#include "host/addons/aibeautifytool.h"
#include "host/animation/runningnumber.h"
#include "host/animation/timeline.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"

#include <QCoreApplication>
#include <QMouseEvent>

namespace
{

using ShapeTest = bool (*)(const Shape&);

PlaceholderKind kindOf(const Shape& shape)
{
    return PlaceholderKind(shape.placeholderKind());
}

// Type 0 is the film here and a type below 0 means no media, as isPicture reads it; a shape of
// type 1 would pass neither test.
bool isVideo(const Shape& shape)
{
    return shape.drawing().mediaType() == 0;
}

// The second test keeps out a film whose drawing is a picture as well, so "select pictures" and
// "select first picture" leave films alone.
bool isPicture(const Shape& shape)
{
    return shape.drawing().isPicture() && shape.drawing().mediaType() < 0;
}

bool isTitle(const Shape& shape)
{
    return shape.isTitle();
}

// The frame is asked for first, so textFrame() isn't reached for a shape that has none.
bool hasText(const Shape& shape)
{
    return shape.hasTextFrame() && shape.textFrame().hasText();
}

bool isBodyText(const Shape& shape)
{
    return hasText(shape) && !isTitle(shape) && !placeholder::isHeaderOrFooter(kindOf(shape));
}

// Reads the text frame without asking whether there is one, so the caller has to have passed
// isBodyText or hasText before. A null text, not an empty one, is the sign that no number was
// found.
bool holdsNumber(const Shape& shape)
{
    return !animation::firstNumber(shape.textFrame().textRange().text()).text.isNull();
}

// One that the add-on has found, or an item of one that came from a template.
bool isOfDiagram(const Shape& shape)
{
    // A group counts as soon as one member does, and the call goes down through groups within
    // groups. The tags of the group itself aren't looked at.
    if (shape.type() == ShapeType::Group)
        return std::ranges::any_of(shape.groupItems(), [](const Shape* member) { return isOfDiagram(*member); });
    // There may be no tool; then the tag alone decides. The tag is read first, so the tool is
    // asked just about shapes that don't carry it.
    IPandoAiBeautifyTool* tool = presentationTool();
    return shape.drawing().api().tags().value(QStringLiteral("OVO_VQ_UNIT_TYPE")).contains(QLatin1String("_h_")) ||
           (tool && tool->isRecognizedDiagramShape(shape.presentation().id(), shape.page().id(), shape.id()));
}

// Visible shapes that pass the test, in the order of the page, which selectFirst relies on when it
// takes the first. Numbers start at 1. Without a page the list is empty, and the callers turn that
// into their message.
std::vector<Shape*> shapesOf(SlideBase* page, ShapeTest fits)
{
    std::vector<Shape*> shapes;
    for (int number = 1; page && number <= page->shapes().count(); ++number)
        if (Shape* shape = page->shapes().item(number); shape->visible() && fits(*shape))
            shapes.push_back(shape);
    return shapes;
}

// Both shapes need a text frame; isBodyText has seen to that for the shapes of a "list". The
// comparison has to stay a strict "less" for std::max_element.
bool hasFewerParagraphs(const Shape* one, const Shape* other)
{
    return one->textFrame().textRange().paragraphCount() < other->textFrame().textRange().paragraphCount();
}

} // namespace

// select slide 2 | select slides 2 3 | select shape "Title 1" ["Picture 2" ...] | select nothing
// select pictures | select first table
QString ScriptPlayer::select(const QStringList& words)
{
    Selection& selection = presentation()->selection();
    const QString kind = words.value(0);
    if (kind == QLatin1String("nothing")) {
        selection.unselect();
        return {};
    }
    if (kind == QLatin1String("pictures")) {
        // The pictures are gathered before the selection is touched, so a slide without any keeps
        // what was selected.
        std::vector<Shape*> pictures = shapesOf(window()->getActiveView()->page(), isPicture);
        if (pictures.empty())
            return tr("the slide has no picture");
        selection.setShapes(ShapeRange(std::move(pictures)));
        return {};
    }
    // The remaining words become one again, so "select first text box" finds the kind "text box"
    // without quotes.
    if (kind == QLatin1String("first"))
        return selectFirst(words.mid(1).join(' '));
    if (words.size() < 2)
        return tr("say what to select");
    if (kind == QLatin1String("slide") || kind == QLatin1String("slides")) {
        // All slides are looked up before any is selected: in "select slides 2 99" on a deck of
        // five, the step fails at 99 and the old selection stays. A word that is no number is
        // looked up as 0.
        std::vector<_Slide*> slides;
        for (const QString& word : words.mid(1)) {
            _Slide* slide = presentation()->slides().item(word.toInt());
            if (!slide)
                return tr("there is no slide %1").arg(word);
            slides.push_back(slide);
        }
        selection.setSlides(SlideRange(std::move(slides)));
        return {};
    }
    SlideBase* page = window()->getActiveView()->page();
    std::vector<Shape*> shapes;
    for (const QString& word : words.mid(1)) {
        bool isNumber = false;
        const int number = word.toInt(&isNumber);
        // A word that reads as a number is a position on the page, anything else a name: "2" is
        // the second shape, "Title 1" the one called so. A shape whose name is just "7" can
        // therefore be reached by its position, not by that name. Without a page, the step ends
        // with the same message as for an unknown shape.
        Shape* shape = !page ? nullptr : isNumber ? page->shapes().item(number) : page->shapes().item(word);
        if (!shape)
            return tr("there is no shape %1").arg(word);
        shapes.push_back(shape);
    }
    selection.setShapes(ShapeRange(std::move(shapes)));
    return {};
}

QString ScriptPlayer::selectFirst(const QString& kind)
{
    // The keys are the words that a script may use after "first". For "number" the order matters,
    // as isBodyText makes sure of the text that holdsNumber reads.
    static const QHash<QString, ShapeTest> kinds = {
        {"table", [](const Shape& shape) { return shape.hasTable() != 0; }},
        {"chart", [](const Shape& shape) { return shape.hasChart() != 0; }},
        {"picture", isPicture},
        {"video", isVideo},
        {"title", isTitle},
        {"text box", [](const Shape& shape) { return shape.type() == ShapeType::TextBox && hasText(shape); }},
        {"list", isBodyText},
        {"number", [](const Shape& shape) { return isBodyText(shape) && holdsNumber(shape); }},
        {"diagram", isOfDiagram},
    };
    // Has to come before kinds[kind]: for an unknown word the constant hash would give a null
    // function, and shapesOf would call it.
    if (!kinds.contains(kind))
        return tr("say what to select");
    const std::vector<Shape*> shapes = shapesOf(window()->getActiveView()->page(), kinds[kind]);
    if (shapes.empty())
        return tr("the slide has no %1").arg(kind);
    // A list is the body text with the most paragraphs, and the earlier shape wins a tie: with 3,
    // 5 and 5 paragraphs it is the second one. The other kinds take the first match. Both ways
    // need the list to hold something, which the check above ensures.
    Shape* first =
        kind == QLatin1String("list") ? *std::max_element(shapes.begin(), shapes.end(), hasFewerParagraphs) : shapes[0];
    presentation()->selection().setShapes(ShapeRange(std::vector<Shape*>{first}));
    return {};
}

// Replaces what is selected; in a shape that isn't being edited, all of its text.
QString ScriptPlayer::type(const QStringList& words)
{
    SlideEditor& editor = window()->getActiveView()->editor();
    const ShapeRange shapes = presentation()->selection().shapes();
    // While text is being edited, the number of selected shapes doesn't matter and the text goes
    // where the editor stands. Otherwise editing begins here, and the editor is asked again
    // afterwards because it may refuse the shape.
    if (!editor.isTyping()) {
        if (shapes.count() != 1)
            return tr("select one shape first");
        editor.beginTyping(*shapes.item(1));
        if (!editor.isTyping())
            return tr("the shape holds no text");
        // Selects the whole text, so that insertText replaces it instead of adding to it.
        press({QStringLiteral("Ctrl+A")});
    }
    QString text = words.join(QLatin1Char(' '));
    return editor.insertText(text.replace(QLatin1Char('\n'), QLatin1Char('\r'))) ? QString()
                                                                                 : tr("the text can't be changed now");
}

namespace
{

// What lies over the slide there gets the mouse, as it would.
void dragOver(QWidget& view, const QPointF& from, const QPointF& to)
{
    // Chosen once, at the press. The moves and the release then go to the same widget even when
    // the pointer has left it, as they do while a real button is held.
    QWidget* child = view.childAt(from.toPoint());
    QWidget& target = child ? *child : view;
    const auto send = [&](QEvent::Type type, const QPointF& at, Qt::MouseButton button, Qt::MouseButtons buttons) {
        // Positions come in the view's coordinates. The way over the screen turns them into those
        // of the target, which differ when a child was hit.
        const QPoint global = view.mapToGlobal(at.toPoint());
        QMouseEvent event(type, target.mapFromGlobal(global), global, button, buttons, Qt::NoModifier);
        QCoreApplication::sendEvent(&target, &event);
    };
    // Each event names the button that changed and those still held: a move changes none but holds
    // the left one, and at the release none is held any more. A drag from (100, 100) to (200, 140)
    // passes (150, 120). sendEvent delivers at once, so all four have been handled on return.
    send(QEvent::MouseButtonPress, from, Qt::LeftButton, Qt::LeftButton);
    send(QEvent::MouseMove, (from + to) / 2, Qt::NoButton, Qt::LeftButton);
    send(QEvent::MouseMove, to, Qt::NoButton, Qt::LeftButton);
    send(QEvent::MouseButtonRelease, to, Qt::LeftButton, Qt::NoButton);
}

} // namespace

// drag picture N M: onto another one; both are counted from the back.
QString ScriptPlayer::dragPicture(const QStringList& words)
{
    KxView* view = window()->getActiveView();
    // The left matrix applies first: points become twentieths of a point, the unit of the page,
    // and then pixels of the view. The point (10, 5) enters pageToView as (200, 100).
    const QTransform points = QTransform::fromScale(20, 20) * view->pageToView();
    QVector<QPointF> centres;
    // Asks the drawing alone, not isPicture above, so hidden pictures and films with a picture
    // count towards N and M too.
    for (const Shape* shape : view->page()->shapes().range())
        if (shape->drawing().isPicture())
            centres += points.map(shape->frame().center());
    // drag has made sure of three words. A word that is no number becomes -1 and is turned down
    // below; with three pictures, "1 4" gives 0 and 3, and 3 is too far.
    const int from = words[1].toInt() - 1;
    const int to = words[2].toInt() - 1;
    if (from < 0 || to < 0 || std::max(from, to) >= centres.size())
        return tr("there are %1 pictures").arg(centres.size());
    dragOver(*view, centres[from], centres[to]);
    return {};
}

// Points, or a share of a side: "-50%".
static double distance(const QString& word, double side)
{
    // With a side of 200, "-50%" gives -50 / 100 * 200 = -100, while "-50" stays -50 points.
    return word.endsWith('%') ? word.chopped(1).toDouble() / 100 * side : word.toDouble();
}

// drag corner DX DY: the lower right one of the selected shape.
QString ScriptPlayer::dragCorner(const QStringList& words)
{
    KxView* view = window()->getActiveView();
    const ShapeRange shapes = presentation()->selection().shapes();
    if (shapes.count() != 1)
        return tr("select one shape first");
    const QTransform points = QTransform::fromScale(20, 20) * view->pageToView();
    QRectF frame = shapes.item(1)->frame();
    constexpr double emuPerPoint = 12700;
    // A table can be shown taller than its frame, and its corner lies where it is shown. A shown
    // height of 2540000 EMU is 200 points, which wins over a frame of 150.
    if (const Table* table = shapes.item(1)->table())
        frame.setHeight(std::max(frame.height(), table->shownSize().height() / emuPerPoint));
    const QPointF from = points.map(frame.bottomRight());
    // Shares refer to the height corrected above, so "50%" of that table is 100 points.
    const QPointF way(distance(words[1], frame.width()), distance(words[2], frame.height()));
    // The horizontal scale serves both directions, which holds as long as the view zooms evenly
    // and isn't turned.
    dragOver(*view, from, from + way * points.m11());
    return {};
}

// drag border N DX DY: of a tool that lies over the slide and has the property "borders"; N counts from 1.
QString ScriptPlayer::dragBorder(const QStringList& words)
{
    KxView* view = window()->getActiveView();
    const double scale = (QTransform::fromScale(20, 20) * view->pageToView()).m11();
    for (const QWidget* tool : view->findChildren<QWidget*>()) {
        const QVariantList borders = tool->property("borders").toList();
        // The first visible tool with borders is the one used; a later one isn't tried, even when
        // N is too high for this one.
        if (!tool->isVisible() || borders.isEmpty())
            continue;
        // value() gives an invalid variant outside the list, and that becomes a null rectangle. So
        // N = 0, N = 5 of four borders and a word that is no number all end in the message.
        const QRect border = borders.value(words[1].toInt() - 1).toRect();
        if (border.isNull())
            return tr("there are %1 borders").arg(borders.size());
        const QPointF from = tool->mapTo(view, border.center());
        dragOver(*view, from, from + QPointF(words[2].toDouble(), words[3].toDouble()) * scale);
        return {};
    }
    return tr("there is no border to drag");
}

// drag SHAPE DX DY: with the mouse, in points.
QString ScriptPlayer::drag(const QStringList& words)
{
    // Keyword and word count are tested together. "drag border 10 20" has three words and so moves
    // a shape called "border", whereas "picture" and "corner" with three words are taken as
    // keywords.
    if (words.size() == 4 && words[0] == QLatin1String("border"))
        return dragBorder(words);
    if (words.size() == 3 && words[0] == QLatin1String("picture"))
        return dragPicture(words);
    if (words.size() == 3 && words[0] == QLatin1String("corner"))
        return dragCorner(words);
    if (words.size() != 3)
        return tr("say a shape and two distances");
    // select finds the shape by name or number and leaves it as the whole selection, so item(1)
    // below is the one that was named.
    if (const QString problem = select({QStringLiteral("shape"), words[0]}); !problem.isEmpty())
        return problem;
    KxView* view = window()->getActiveView();
    const Shape* shape = presentation()->selection().shapes().item(1);
    const QTransform points = QTransform::fromScale(20, 20) * view->pageToView();
    const QPointF from = points.map(shape->frame().center());
    // The distance is added before the mapping, so it follows the zoom: at 2 pixels a point, a DX
    // of 30 moves the mouse by 60 pixels.
    const QPointF to = points.map(shape->frame().center() + QPointF(words[1].toDouble(), words[2].toDouble()));
    dragOver(*view, from, to);
    return {};
}

// All effects of the slide, but those that start and stop films.
static int countEffects(_Slide& slide)
{
    // A list of its own, so adding the effects of the interactive sequences leaves the main
    // sequence as it is. Those sequences count from 0, unlike shapes.
    std::vector<AnimationEffect*> effects = slide.timeline().mainSequence().effects();
    for (int number = 0; number < slide.timeline().interactiveSequenceCount(); ++number)
        std::ranges::copy(slide.timeline().sequenceAt(number).effects(), std::back_inserter(effects));
    return int(std::ranges::count_if(effects, [](const AnimationEffect* effect) { return !effect->isMediaCall(); }));
}

// expect shape NAME TEXT | expect slides N | expect effects N
QString ScriptPlayer::expect(const QStringList& words)
{
    const QString kind = words.value(0);
    if (kind == QLatin1String("slides")) {
        const int count = presentation()->slides().count();
        return count == words.value(1).toInt() ? QString() : tr("there are %1").arg(count);
    }
    if (kind == QLatin1String("effects")) {
        // Without a current slide the count is 0, so "expect effects 0" holds then.
        _Slide* slide = presentation()->selection().currentSlide();
        const int count = slide ? countEffects(*slide) : 0;
        return count == words.value(1).toInt() ? QString() : tr("there are %1").arg(count);
    }
    if (kind == QLatin1String("shape")) {
        const Shape* shape = window()->getActiveView()->page()->shapes().item(words.value(1));
        if (!shape)
            return tr("there is no such shape");
        const QString text = shape->textFrame().textRange().text();
        // The whole text has to match, capitals and blanks included. Without TEXT the step expects
        // an empty one.
        return text == words.value(2) ? QString() : tr("its text is \"%1\"").arg(text);
    }
    // A change is something that can be undone; an empty undo list counts as none.
    if (kind == QLatin1String("change"))
        return presentation()->transactionTool().undoCount() > 0 ? QString() : tr("nothing has changed");
    return tr("say a shape, slides, effects, a change or a page");
}

QString ScriptPlayer::save(const QStringList& words)
{
    // Without a word the document is saved through saveDocument, else under the path given. Just
    // the first word is used, so a path with blanks needs quotes.
    if (words.isEmpty())
        return saveDocument(*presentation(), window()) ? QString() : tr("saving failed");
    QString why;
    return succeeded(presentation()->saveAs(words.first(), _Presentation::SaveDialogDefault,
                                            _Presentation::FontsNotEmbedded, 0, &why))
               ? QString()
               : why;
}
