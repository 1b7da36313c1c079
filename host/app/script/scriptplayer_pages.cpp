// The steps that use web pages.
#include "host/app/script/scriptplayer.h"

#include "host/app/script/pages.h"
#include "host/web/kxwebviewcontainer.h"

#include <QApplication>
#include <QJsonArray>
#include <QJsonDocument>
#include <QMouseEvent>
#include <QTimer>
#include <QWebEnginePage>
#include <QWebEngineView>

namespace
{

// The limit for one answer from one page; after it the asker gets an invalid value instead.
constexpr int LongestAnswer = 20000; // ms

// Pages that can't be seen or can't run scripts yet are left out, so nothing waits for them. The
// order is that of instances(), and pageInFront falls back on its last entry.
QList<KxWebViewContainer*> shownPages()
{
    QList<KxWebViewContainer*> pages;
    for (KxWebViewContainer* page : KxWebViewHost::instances())
        if (page->isVisible() && page->isScriptReady())
            pages.append(page);
    return pages;
}

// One answer, also from a page that goes meanwhile. It can come while the page is being destroyed.
void runInPage(KxWebViewContainer& page, const QString& script, QObject& asker,
               const std::function<void(const QVariant&)>& next)
{
    // The timer is also the mark that the answer is still due. It belongs to the asker: when that
    // goes, the timer goes too and a late answer finds a null pointer, so next isn't called on
    // something that has died.
    auto* limit = new QTimer(&asker);
    const auto answer = [limit = QPointer<QTimer>(limit), next](const QVariant& value) {
        if (!limit || limit->signalsBlocked())
            return;
        // Blocked signals mark the question as answered, since deleteLater leaves the timer alive
        // until the event loop runs again. The timer can't be deleted directly, as this may run
        // inside its own timeout. Both come before next, so that a second answer meanwhile finds
        // the mark.
        limit->blockSignals(true);
        limit->deleteLater();
        next(value);
    };
    QObject::connect(limit, &QTimer::timeout, limit, [answer] { answer({}); });
    limit->start(LongestAnswer);
    page.getWebView()->page()->runJavaScript(script, answer);
}

// Gives a JavaScript string literal with its quotation marks. The text a"b becomes ["a\"b"] as a
// JSON list, and without the brackets "a\"b" remains.
QString quoted(const QString& text)
{
    const QString list = QString::fromUtf8(QJsonDocument(QJsonArray{text}).toJson(QJsonDocument::Compact));
    return list.mid(1, list.size() - 2);
}

QString missingElement()
{
    return script::pageInFront() ? ScriptPlayer::tr("the page has no such element")
                                 : ScriptPlayer::tr("no page is shown");
}

} // namespace

KxWebViewContainer* script::pageInFront()
{
    const QList<KxWebViewContainer*> pages = shownPages();
    // A popup goes before a modal window. Where there is neither, the pointer is null and matches
    // no page.
    for (const QWidget* front : {QApplication::activePopupWidget(), QApplication::activeModalWidget()})
        for (KxWebViewContainer* page : pages)
            if (page->window() == front)
                return page;
    return pages.isEmpty() ? nullptr : pages.last();
}

void ScriptPlayer::askPages(const std::function<void(const QStringList&, const QString&)>& next)
{
    struct Answers {
        int missing;
        QStringList open;
        int activity = 0;
    };
    const QList<KxWebViewContainer*> pages = shownPages();
    if (pages.isEmpty())
        return next({}, {});
    // The count is complete before the first page is asked, so an early answer can't end the round
    // too soon. runInPage answers once for each page, if need be by its time limit, which brings
    // the count to 0.
    const auto answers = std::make_shared<Answers>(Answers{pages.size(), {}});
    for (KxWebViewContainer* page : pages) {
        // A page without "host" gives no map, so it adds no open work and no activity.
        runInPage(*page, QStringLiteral("window.host && host.work()"), *this, [=, this](const QVariant& value) {
            answers->open += value.toMap().value(QStringLiteral("open")).toStringList();
            // The activities are added up: 3 and 4 give "7", and the text changes when one page
            // counts on.
            answers->activity += value.toMap().value(QStringLiteral("activity")).toInt();
            // Goes through later because the last answer may come while its page is being
            // destroyed; next shouldn't run in the middle of that.
            if (--answers->missing == 0)
                later(0, [answers, next] { next(answers->open, QString::number(answers->activity)); });
        });
    }
}

void ScriptPlayer::withElement(const QString& selector, const QString& script,
                               const std::function<void(const QVariant&)>& next)
{
    KxWebViewContainer* page = script::pageInFront();
    if (!page)
        return next({});
    // An element without client rectangles isn't laid out, so the first match that has some is
    // taken. The function around it lets the given script use "return" and "found".
    const QString whole = QStringLiteral("(function () { const found = [...document.querySelectorAll(%1)]"
                                         ".find(one => one.getClientRects().length > 0);"
                                         " if (!found) return null; %2 })()")
                              .arg(quoted(selector), script);
    runInPage(*page, whole, *this, [this, next](const QVariant& value) { later(0, [next, value] { next(value); }); });
}

// click SELECTOR: an element of the page in front.
void ScriptPlayer::click(const QStringList& words, const Done& done)
{
    // The click comes after the answer, since it may close the page.
    const QString script =
        QStringLiteral("if (found.disabled) return null; setTimeout(() => found.click()); return true;");
    keepTrying(
        [this, script, selector = words.join(' ')](const Done& tried) {
            // A disabled element answers null like a missing one, so the attempt fails and can be
            // made again until the element is enabled.
            withElement(selector, script,
                        [tried](const QVariant& found) { tried(found.toBool() ? QString() : missingElement()); });
        },
        done);
}

// hover SELECTOR: the pointer goes to the middle of the element.
void ScriptPlayer::hover(const QStringList& words, const Done& done)
{
    const QString script =
        QStringLiteral("found.scrollIntoView({block: 'nearest', inline: 'nearest', behavior: 'auto'});"
                       " const box = found.getBoundingClientRect();"
                       " return [box.x + box.width / 2, box.y + box.height / 2, found.matches(':hover')];");
    // Success is what the page itself reports through ":hover". An attempt that has to move the
    // pointer therefore still ends with a problem, and a later one finds the element hovered.
    const auto moveTo = [](const QVariantList& place) {
        KxWebViewContainer* page = script::pageInFront();
        if (!page || place.size() != 3)
            return missingElement();
        if (place[2].toBool())
            return QString();
        QWebEngineView* view = page->getWebView();
        // The page measures in CSS pixels, the view in its own: (100, 40) at a zoom of 1.5 is
        // (150, 60).
        const QPointF at = QPointF(place[0].toDouble(), place[1].toDouble()) * view->zoomFactor();
        QMouseEvent move(QEvent::MouseMove, at, view->mapToGlobal(at.toPoint()), Qt::NoButton, {}, {});
        // The view's focus proxy is the inner widget that takes the input for the page; the view
        // itself is used when there is none.
        QCoreApplication::sendEvent(view->focusProxy() ? view->focusProxy() : view, &move);
        return tr("the pointer doesn't reach the element");
    };
    keepTrying(
        [this, script, moveTo, selector = words.join(' ')](const Done& tried) {
            withElement(selector, script, [moveTo, tried](const QVariant& place) { tried(moveTo(place.toList())); });
        },
        done);
}

// Asks once and doesn't try again by itself; an element counts when it is laid out, as withElement
// sees it.
void ScriptPlayer::expectInPage(const QString& selector, const Done& done)
{
    withElement(selector, QStringLiteral("return true;"),
                [done](const QVariant& found) { done(found.toBool() ? QString() : missingElement()); });
}
