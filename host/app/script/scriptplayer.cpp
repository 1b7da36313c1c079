/*
 * Plays a script against the running application, one step after another. load() splits the file
 * into steps, play() waits until the application is quiet, and playFrom() performs a step, waits
 * for quiet again and goes on to the next. When a step fails, "quit" comes or none is left, end()
 * reports the result through ended(). The stages are joined by callbacks that get an empty text
 * for success or else the problem. Between them later() hands control back to the event loop, so
 * that windows and pages can do their work.
 */
#include "host/app/script/scriptplayer.h"

#include "host/base/openwork.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

#include <QAbstractEventDispatcher>
#include <QFile>
#include <QTimer>

#include <cstdio>

namespace
{

constexpr int LongestWork = 180000;  // ms
constexpr int LongestSearch = 30000; // ms
constexpr int Pause = 15;            // ms between two looks
// One more than this is needed: waitForWork() is content at the fourth quiet look in a row, so
// after 45 ms at the least.
constexpr int QuietLooks = 3;

// Words are parted by blanks; quotes hold a word together, and \n, \t, \" and \\ stand for what they do elsewhere.
QStringList wordsOf(const QString& line, bool* ok)
{
    QStringList words;
    QString word;
    bool quoted = false;
    // Tells an empty word from none: a pair of quotes with nothing between them sets this without
    // adding a letter, and so counts as a word.
    bool begun = false;
    for (int i = 0; i < line.size(); ++i) {
        const QChar letter = line[i];
        if (quoted && letter == QLatin1Char('\\') && i + 1 < line.size()) {
            const QChar next = line[++i];
            word += next == QLatin1Char('n') ? QLatin1Char('\n') : next == QLatin1Char('t') ? QLatin1Char('\t') : next;
        } else if (letter == QLatin1Char('"')) {
            quoted = !quoted;
            begun = true;
        } else if (quoted || !letter.isSpace()) {
            // Starts a comment only where a word could start; in "a#b" it is a letter like the
            // others.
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

QElapsedTimer now()
{
    QElapsedTimer timer;
    timer.start();
    return timer;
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
        // Counts blank lines and comments as well, so that messages give the line as an editor
        // shows it.
        ++number;
        if (!ok)
            return tr("line %1: a quote is missing").arg(number);
        if (!words.isEmpty())
            m_steps.append({number, words});
    }
    return {};
}

void ScriptPlayer::play()
{
    waitForWork([this](const QString& problem) { problem.isEmpty() ? playFrom(0) : end(problem); });
}

// The next step starts from a callback that has gone through later(), so a long script doesn't
// deepen the stack. load() keeps no step without words, so first() has something to return.
void ScriptPlayer::playFrom(int index)
{
    if (index == m_steps.size() || m_steps[index].words.first() == QLatin1String("quit"))
        return end({});

    const Step step = m_steps[index];
    const auto fail = [this, step](const QString& problem) {
        end(QStringLiteral("line %1 (%2): %3").arg(QString::number(step.line), step.words.join(' '), problem));
    };
    perform(step.words, [this, fail, index](const QString& problem) {
        if (!problem.isEmpty())
            return fail(problem);
        waitForWork([this, fail, index](const QString& open) { open.isEmpty() ? playFrom(index + 1) : fail(open); });
    });
}

void ScriptPlayer::end(const QString& message)
{
    if (!message.isEmpty())
        std::fprintf(stderr, "%s\n", qPrintable(message));
    // Nobody is there to answer; a script saves what it wants to keep.
    DocumentCollection& documents = DocumentCollection::instance();
    for (int i = 0; i < documents.count(); ++i)
        documents.item(i)->setStateFlags(documents.item(i)->stateFlags() | 1);
    emit ended(message.isEmpty() ? 0 : 1);
}

void ScriptPlayer::perform(const QStringList& words, const Done& done)
{
    // These return their problem and run inside act(). The searches below take the callback
    // instead, as they may have to try for a while before they can call it.
    static const QHash<QString, QString (ScriptPlayer::*)(const QStringList&)> actions = {
        {"run", &ScriptPlayer::runCommand},  {"select", &ScriptPlayer::select}, {"type", &ScriptPlayer::type},
        {"press", &ScriptPlayer::press},     {"drag", &ScriptPlayer::drag},     {"expect", &ScriptPlayer::expect},
        {"picture", &ScriptPlayer::picture}, {"save", &ScriptPlayer::save},     {"answer", &ScriptPlayer::answer},
        {"resize", &ScriptPlayer::resize},   {"tab", &ScriptPlayer::tab},       {"chat", &ScriptPlayer::chat},
    };
    static const QHash<QString, void (ScriptPlayer::*)(const QStringList&, const Done&)> searches = {
        {"click", &ScriptPlayer::click}, {"hover", &ScriptPlayer::hover}, {"pick", &ScriptPlayer::pick},
        {"push", &ScriptPlayer::push},   {"wait", &ScriptPlayer::wait},
    };
    const QString& name = words.first();
    const QStringList rest = words.mid(1);
    if (name == QLatin1String("undo") || name == QLatin1String("redo"))
        return perform({"run", name == QLatin1String("undo") ? "Undo" : "Redo"}, done);
    if (!presentation())
        return done(tr("no document is open"));
    if (name == QLatin1String("expect") && rest.value(0) == QLatin1String("page"))
        return expectInPage(rest.mid(1).join(' '), done);
    if (const auto search = searches.value(name))
        return (this->*search)(rest, done);
    const auto action = actions.value(name);
    if (!action)
        return done(tr("unknown step"));
    act([this, action, rest] { return (this->*action)(rest); }, done);
}

// Only when an event loop has nothing to do: never in the middle of long work that lets events pass.
void ScriptPlayer::later(int ms, const std::function<void()>& next)
{
    QTimer::singleShot(ms, this, [this, next] {
        auto* once = new QObject(this);
        QAbstractEventDispatcher* events = QAbstractEventDispatcher::instance();
        // The signal comes when the loop has nothing left to do. The connection is cut before the
        // call, since the call may open a loop of its own, which would send the signal again and
        // start the same work twice. The function is copied out first so that it outlives the
        // connection.
        connect(events, &QAbstractEventDispatcher::aboutToBlock, once, [events, once, next] {
            const std::function<void()> kept = next;
            events->disconnect(once);
            once->deleteLater();
            kept();
            events->wakeUp();
        });
        events->wakeUp();
    });
}

// An action that opens a modal window returns only when later steps have closed it; it counts as done meanwhile.
void ScriptPlayer::act(const std::function<QString()>& action, const Done& done)
{
    QTimer::singleShot(0, this, [this, action, done] {
        const auto problem = std::make_shared<QString>();
        // Has to be set up before the action runs. A usual action returns first, and done() gets
        // its problem. One that opens a modal window is still running when this fires in the
        // window's own loop; the text is empty then, and the script goes on to the steps that
        // close the window.
        later(0, [problem, done] { done(*problem); });
        *problem = action();
    });
}

// Until the attempt goes well, or its last problem when the time is over.
void ScriptPlayer::repeat(const Attempt& attempt, const QElapsedTimer& since, int limit, const Done& done)
{
    // The time is checked after the attempt, so there is at least one, and the last may start just
    // over the limit: a failure at 29990 of 30000 ms is followed by one more attempt some 15 ms
    // later.
    attempt([=, this](const QString& problem) {
        if (problem.isEmpty() || since.elapsed() > limit)
            return done(problem);
        later(Pause, [=, this] { repeat(attempt, since, limit, done); });
    });
}

void ScriptPlayer::keepTrying(const Attempt& attempt, const Done& done)
{
    repeat(attempt, now(), LongestSearch, done);
}

// Work may begin in the next turn or with a page's answer, so all has to be quiet for a moment.
void ScriptPlayer::waitForWork(const Done& done)
{
    struct Quiet {
        int looks = 0;
        QString activity;
    };
    const auto quiet = std::make_shared<Quiet>();
    const auto look = [this, quiet](const Done& looked) {
        askPages([quiet, looked](const QStringList& inPages, const QString& activity) {
            const QStringList open = OpenWork::all() + inPages;
            // Open work or a change in the pages' activity sets the count back to 0, so the quiet
            // looks must follow each other without a break.
            quiet->looks = open.isEmpty() && activity == quiet->activity ? quiet->looks + 1 : 0;
            quiet->activity = activity;
            const QString what = open.isEmpty() ? tr("the calls of a page") : open.join(QStringLiteral(", "));
            looked(quiet->looks > QuietLooks ? QString()
                                             : tr("still open after %1 s: %2").arg(LongestWork / 1000).arg(what));
        });
    };
    repeat(look, now(), LongestWork, done);
}

void ScriptPlayer::wait(const QStringList& words, const Done& done)
{
    // A plain number is a pause in ms. What is no number becomes 0 and only waits for the next
    // idle moment.
    if (words.value(0) != QLatin1String("for"))
        return later(words.value(0).toInt(), [done] { done({}); });
    const QString selector = words.mid(1).join(' ');
    keepTrying(
        [this, selector](const Done& tried) {
            withElement(selector, QStringLiteral("return true;"), [tried](const QVariant& found) {
                tried(found.toBool() ? QString() : tr("no page shows such an element"));
            });
        },
        done);
}

KxMainWindow* ScriptPlayer::window() const
{
    // Null when the current window is of another kind; presentation() passes that on, and
    // perform() then answers that no document is open.
    return qobject_cast<KxMainWindow*>(kxApp->currentMainWindow());
}

_Presentation* ScriptPlayer::presentation() const
{
    return window() ? window()->activePresentation() : nullptr;
}
