/*
 * Plays a text script against the running application, much as a user with mouse, keyboard and
 * dialogs would. load turns the file into numbered word lists; play takes them in order and hands
 * each to perform, which finds the method for the first word and passes on the rest. A step
 * answers with an empty string when it worked and with the reason when it didn't, and the first
 * reason ends the run. Between steps waitForWork turns the event loop until no work is open, so a
 * step finds the effects of the one before.
 */
#include "host/app/scriptplayer.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/commandrows.h"
#include "host/shell/dialogs.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/web/kxwebviewcontainer.h"

#include <QElapsedTimer>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QTimer>
#include <QWebEnginePage>
#include <QWebEngineView>

#include <cstdio>

namespace
{

constexpr int LongestWork = 60000; // ms

// Words are parted by blanks; quotes hold a word together, and \n, \t, \" and \\ stand for what they do elsewhere.
QStringList wordsOf(const QString& line, bool* ok)
{
    QStringList words;
    QString word;
    bool quoted = false;
    bool begun = false;
    for (int i = 0; i < line.size(); ++i) {
        const QChar letter = line[i];
        // Only inside quotes is a backslash special: "C:\new" gets a line break, while C:\new
        // without quotes stays as written. Any other escaped letter stands for itself, and a
        // backslash at the very end of the line is kept.
        if (quoted && letter == QLatin1Char('\\') && i + 1 < line.size()) {
            const QChar next = line[++i];
            word += next == QLatin1Char('n') ? QLatin1Char('\n') : next == QLatin1Char('t') ? QLatin1Char('\t') : next;
        } else if (letter == QLatin1Char('"')) {
            quoted = !quoted;
            begun = true;
        } else if (quoted || !letter.isSpace()) {
            // A remark can begin only where a word could: click #ok leaves the single word click,
            // whereas click "#ok" and click a#ok keep the selector.
            if (!quoted && letter == QLatin1Char('#') && !begun)
                break;
            word += letter;
            begun = true;
        } else if (begun) {
            words.append(std::exchange(word, {}));
            begun = false;
        }
    }
    if (begun)
        words.append(word);
    *ok = !quoted;
    return words;
}

// Makes at least one pass, so turns(0) still delivers what is waiting.
void turns(int ms)
{
    QElapsedTimer timer;
    timer.start();
    do {
        QCoreApplication::processEvents(QEventLoop::AllEvents, 20);
        // processEvents doesn't carry out deleteLater by itself, so such objects would otherwise
        // stay alive until the script returns to the main loop.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    } while (timer.elapsed() < ms);
}

// The page in front: the newest browser that can be seen.
KxWebViewContainer* pageInFront()
{
    const QList<KxWebViewContainer*> pages = KxWebViewHost::instances();
    for (auto page = pages.rbegin(); page != pages.rend(); ++page)
        if ((*page)->isVisible() && (*page)->isScriptReady())
            return *page;
    return nullptr;
}

// Makes the asynchronous answer of the page look like a plain return value by turning the event
// loop until the callback has run. After LongestWork without an answer the result is an invalid
// QVariant, which toBool turns into false for the callers.
QVariant runInPage(KxWebViewContainer& page, const QString& script)
{
    QVariant result;
    bool done = false;
    page.getWebView()->page()->runJavaScript(script, [&](const QVariant& value) {
        result = value;
        done = true;
    });
    QElapsedTimer timer;
    timer.start();
    while (!done && timer.elapsed() < LongestWork)
        turns(0);
    return result;
}

// JSON escapes text the way a script literal needs it. The text goes in as a list of one and the
// brackets come off again: ["#ok"] has 7 characters, and the 5 from index 1 are "#ok" with its
// quotes.
QString quoted(const QString& text)
{
    const QString list = QString::fromUtf8(QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact));
    return list.mid(1, list.size() - 2);
}

} // namespace

QString ScriptPlayer::load(const QString& path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        return tr("%1 can't be read").arg(path);
    int number = 0;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(QLatin1Char('\n'))) {
        bool ok = false;
        const QStringList words = wordsOf(line, &ok);
        // Blank lines and remarks count too, so the number matches what an editor shows.
        ++number;
        if (!ok)
            return tr("line %1: a quote is missing").arg(number);
        if (!words.isEmpty())
            m_steps.append({number, words});
    }
    return {};
}

int ScriptPlayer::play()
{
    const int code = playSteps();
    // Nobody is there to answer; a script saves what it wants to keep.
    DocumentCollection& documents = DocumentCollection::instance();
    for (int i = 0; i < documents.count(); ++i)
        documents.item(i)->setStateFlags(documents.item(i)->stateFlags() | 1);
    return code;
}

int ScriptPlayer::playSteps()
{
    // Starting up may have left work open. If this wait fails, the loop reports it against the
    // first step without performing that step.
    QString problem = waitForWork();
    for (const Step& step : qAsConst(m_steps)) {
        if (problem.isEmpty())
            problem = perform(step.words);
        if (problem.isEmpty() && !m_quit)
            problem = waitForWork();
        if (!problem.isEmpty()) {
            std::fprintf(stderr, "line %d (%s): %s\n", step.line, qPrintable(step.words.join(QLatin1Char(' '))),
                         qPrintable(problem));
            return 1;
        }
        if (m_quit)
            break;
    }
    return 0;
}

QString ScriptPlayer::waitForWork()
{
    QElapsedTimer timer;
    timer.start();
    // Work may begin in the next turn, so it has to be quiet for a moment.
    for (int quiet = 0; quiet < 3;) {
        turns(15);
        // Three quiet rounds have to follow each other: open work in the third sets the count from
        // 2 back to 0, so at least three more rounds are needed.
        quiet = OpenWork::all().isEmpty() ? quiet + 1 : 0;
        if (timer.elapsed() > LongestWork)
            return tr("still open after %1 s: %2")
                .arg(LongestWork / 1000)
                .arg(OpenWork::all().join(QStringLiteral(", ")));
    }
    return {};
}

KxMainWindow* ScriptPlayer::window() const
{
    return qobject_cast<KxMainWindow*>(kxApp->currentMainWindow());
}

_Presentation* ScriptPlayer::presentation() const
{
    return window() ? window()->activePresentation() : nullptr;
}

QString ScriptPlayer::perform(const QStringList& words)
{
    using Method = QString (ScriptPlayer::*)(const QStringList&);
    static const QHash<QString, Method> steps = {
        {QStringLiteral("run"), &ScriptPlayer::runCommand}, {QStringLiteral("select"), &ScriptPlayer::select},
        {QStringLiteral("type"), &ScriptPlayer::type},      {QStringLiteral("press"), &ScriptPlayer::press},
        {QStringLiteral("drag"), &ScriptPlayer::drag},      {QStringLiteral("click"), &ScriptPlayer::click},
        {QStringLiteral("expect"), &ScriptPlayer::expect},  {QStringLiteral("picture"), &ScriptPlayer::picture},
        {QStringLiteral("wait"), &ScriptPlayer::wait},      {QStringLiteral("save"), &ScriptPlayer::save},
        {QStringLiteral("answer"), &ScriptPlayer::answer},  {QStringLiteral("resize"), &ScriptPlayer::resize},
        {QStringLiteral("tab"), &ScriptPlayer::tab},
    };
    const QString& name = words.first();
    if (name == QLatin1String("quit")) {
        m_quit = true;
        return {};
    }
    if (name == QLatin1String("undo") || name == QLatin1String("redo"))
        return runCommand({name, name == QLatin1String("undo") ? QStringLiteral("Undo") : QStringLiteral("Redo")});
    // The methods in the table use the window and the document without asking, so both must be
    // there before one of them is called. A new step that works without a document belongs above
    // this line.
    if (!window() || !presentation())
        return tr("no document is open");
    const Method step = steps.value(name);
    return step ? (this->*step)(words.mid(1)) : tr("unknown step");
}

QString ScriptPlayer::runCommand(const QStringList& words)
{
    KCommand* command = commandNamed(*window(), words.last());
    if (!command)
        return tr("no such command");
    // The enabled state is only as fresh as the last update, so it is refreshed before it is asked
    // for.
    command->update();
    if (!command->isEnabled())
        return tr("the command can't be used now");
    command->trigger();
    return {};
}

// select slide 2 | select slides 2 3 | select shape "Title 1" ["Picture 2" ...] | select nothing
QString ScriptPlayer::select(const QStringList& words)
{
    // For slides and shapes the selection changes only after all the words have been found, so a
    // wrong name or number leaves the old selection in place.
    Selection& selection = presentation()->selection();
    const QString kind = words.value(0);
    if (kind == QLatin1String("nothing")) {
        selection.unselect();
        return {};
    }
    if (words.size() < 2)
        return tr("say what to select");
    if (kind == QLatin1String("slide") || kind == QLatin1String("slides")) {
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
        // The quotes are gone by now, so a word that reads as a number is an index even if it was
        // quoted; a shape named 2 has to be selected by its index.
        bool isNumber = false;
        const int number = word.toInt(&isNumber);
        Shape* shape = !page ? nullptr : isNumber ? page->shapes().item(number) : page->shapes().item(word);
        if (!shape)
            return tr("there is no shape %1").arg(word);
        shapes.push_back(shape);
    }
    selection.setShapes(ShapeRange(std::move(shapes)));
    return {};
}

// Replaces what is selected; in a shape that isn't being edited, all of its text.
QString ScriptPlayer::type(const QStringList& words)
{
    SlideEditor& editor = window()->getActiveView()->editor();
    const ShapeRange shapes = presentation()->selection().shapes();
    if (!editor.isTyping()) {
        if (shapes.count() != 1)
            return tr("select one shape first");
        editor.beginTyping(*shapes.item(1));
        if (!editor.isTyping())
            return tr("the shape holds no text");
        // Selects the whole text through the view's own key handling, so that insertText below
        // replaces it instead of adding to it.
        press({QStringLiteral("Ctrl+A")});
    }
    QString text = words.join(QLatin1Char(' '));
    return editor.insertText(text.replace(QLatin1Char('\n'), QLatin1Char('\r'))) ? QString()
                                                                                 : tr("the text can't be changed now");
}

QString ScriptPlayer::press(const QStringList& words)
{
    for (const QString& word : words) {
        const QKeySequence keys(word);
        if (keys.isEmpty() || keys[0] == Qt::Key_unknown)
            return tr("%1 is no key").arg(word);
        // One number holds the key and its modifiers: Ctrl+A is Qt::ControlModifier combined with
        // Qt::Key_A, and the mask takes them apart. Only the first chord of a sequence is used,
        // and the event carries no text.
        const auto modifiers = Qt::KeyboardModifiers(keys[0] & int(Qt::KeyboardModifierMask));
        QKeyEvent event(QEvent::KeyPress, keys[0] & ~int(Qt::KeyboardModifierMask), modifiers);
        QCoreApplication::sendEvent(window()->getActiveView(), &event);
    }
    return {};
}

// drag SHAPE DX DY: with the mouse, in points.
QString ScriptPlayer::drag(const QStringList& words)
{
    if (words.size() != 3)
        return tr("say a shape and two distances");
    if (const QString problem = select({QStringLiteral("shape"), words[0]}); !problem.isEmpty())
        return problem;
    KxView* view = window()->getActiveView();
    const Shape* shape = presentation()->selection().shapes().item(1);
    // The scale applies first: a center at (100, 50) becomes (2000, 1000) before pageToView maps
    // it to the view, and with distances 36 and 0 the target is (2720, 1000).
    const QTransform points = QTransform::fromScale(20, 20) * view->pageToView();
    const QPointF from = points.map(shape->frame().center());
    const QPointF to = points.map(shape->frame().center() + QPointF(words[1].toDouble(), words[2].toDouble()));
    const auto send = [&](QEvent::Type type, const QPointF& at, Qt::MouseButton button, Qt::MouseButtons buttons) {
        QMouseEvent event(type, at, view->mapToGlobal(at.toPoint()), button, buttons, Qt::NoModifier);
        QCoreApplication::sendEvent(view, &event);
    };
    // Both ends were worked out before the press, so a shape that moves along during the drag
    // doesn't shift the target. The release names the left button but no longer lists it among
    // those held, as Qt does for a real mouse.
    send(QEvent::MouseButtonPress, from, Qt::LeftButton, Qt::LeftButton);
    send(QEvent::MouseMove, (from + to) / 2, Qt::NoButton, Qt::LeftButton);
    send(QEvent::MouseMove, to, Qt::NoButton, Qt::LeftButton);
    send(QEvent::MouseButtonRelease, to, Qt::LeftButton, Qt::NoButton);
    return {};
}

// click SELECTOR: an element of the page in front.
QString ScriptPlayer::click(const QStringList& words)
{
    QElapsedTimer timer;
    timer.start();
    // The click comes after the answer, since it may close the page.
    const QString script = QStringLiteral("(function () { const found = document.querySelector(%1);"
                                          " if (found) setTimeout(function () { found.click(); });"
                                          " return found !== null; })()")
                               .arg(quoted(words.join(QLatin1Char(' '))));
    // The page is looked for again in every round, so the step also waits for a browser that is
    // still opening or being replaced. The limit is 10 s, but it is checked only between rounds; a
    // page that doesn't answer can hold one round for the whole of LongestWork.
    while (timer.elapsed() < LongestWork / 6) {
        KxWebViewContainer* page = pageInFront();
        if (page && runInPage(*page, script).toBool())
            return {};
        turns(50);
    }
    return pageInFront() ? tr("the page has no such element") : tr("no page is shown");
}

// expect shape NAME TEXT | expect slides N | expect page SELECTOR
QString ScriptPlayer::expect(const QStringList& words)
{
    const QString kind = words.value(0);
    if (kind == QLatin1String("slides")) {
        const int count = presentation()->slides().count();
        return count == words.value(1).toInt() ? QString() : tr("there are %1").arg(count);
    }
    if (kind == QLatin1String("shape")) {
        const Shape* shape = window()->getActiveView()->page()->shapes().item(words.value(1));
        if (!shape)
            return tr("there is no such shape");
        const QString text = shape->textFrame().textRange().text();
        return text == words.value(2) ? QString() : tr("its text is \"%1\"").arg(text);
    }
    if (kind == QLatin1String("page")) {
        KxWebViewContainer* page = pageInFront();
        // Only one word is taken, where click joins all of them, so a selector with blanks must be
        // in quotes here.
        const QString script = QStringLiteral("document.querySelector(%1) !== null").arg(quoted(words.value(1)));
        return page && runInPage(*page, script).toBool() ? QString() : tr("the page has no such element");
    }
    return tr("say a shape, slides or a page");
}

// picture window FILE | picture slide N FILE | picture page FILE
QString ScriptPlayer::picture(const QStringList& words)
{
    const QString path = words.last();
    QImage image;
    kxApp->forceIdle(); // buttons and bars show what has just happened
    if (words.value(0) == QLatin1String("window")) {
        image = window()->grab().toImage();
    } else if (words.value(0) == QLatin1String("page")) {
        if (KxWebViewContainer* page = pageInFront())
            image = page->window()->grab().toImage();
    } else if (_Slide* slide = presentation()->slides().item(words.value(1).toInt())) {
        image = drawing::paintSlide(*slide);
    }
    // One check covers a missing page, a missing slide and a picture that couldn't be made.
    if (image.isNull())
        return tr("there is nothing to see");
    return image.save(path) ? QString() : tr("%1 can't be written").arg(path);
}

QString ScriptPlayer::resize(const QStringList& words)
{
    const QSize size(words.value(0).toInt(), words.value(1).toInt());
    window()->resize(size);
    return size.isEmpty() ? tr("say a width and a height") : QString();
}

// tab Insert: of the ribbon, by its English name.
QString ScriptPlayer::tab(const QStringList& words)
{
    KRbSubTabBar* tabs = window()->headerBar()->subTabBar();
    for (int i = 0; i < tabs->count(); ++i) {
        if (tabs->tabObject(i)->property("id").toString() == words.join(QLatin1Char(' '))) {
            tabs->setCurrentIndex(i);
            return {};
        }
    }
    return tr("there is no such tab");
}

QString ScriptPlayer::wait(const QStringList& words)
{
    // Milliseconds; without a number, or with a word that isn't one, the event loop makes a single
    // pass.
    turns(words.value(0, QStringLiteral("0")).toInt());
    return {};
}

QString ScriptPlayer::save(const QStringList& words)
{
    if (words.isEmpty())
        return saveDocument(*presentation(), window()) ? QString() : tr("saving failed");
    QString why;
    return succeeded(presentation()->saveAs(words.first(), _Presentation::SaveDialogDefault,
                                            _Presentation::FontsNotEmbedded, 0, &why))
               ? QString()
               : why;
}

// The next dialogs don't show and take these answers.
QString ScriptPlayer::answer(const QStringList& words)
{
    // This step has to come before the one that opens the dialog. answer 6 report queues the
    // number 6 and then the text report, one entry for each word.
    for (const QString& word : words) {
        bool isNumber = false;
        const int number = word.toInt(&isNumber);
        queueDialogAnswer(isNumber ? QVariant(number) : QVariant(word));
    }
    return {};
}
