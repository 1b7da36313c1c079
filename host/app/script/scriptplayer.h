// Plays a script of steps in the running application: one step a line, words in quotes where they hold blanks,
// "#" begins a remark. The next step begins when no work is left open. The player never blocks, so it goes on inside
// modal windows too.
#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QStringList>

#include <functional>

class KxMainWindow;
class _Presentation;

class ScriptPlayer : public QObject
{
    Q_OBJECT

public:
    // Answers what is wrong with the script; empty when it can be played.
    QString load(const QString& path);
    void play();

signals:
    void ended(int code); // 0, or 1 after one line on standard error that names the step and the reason

private:
    struct Step {
        int line;
        QStringList words;
    };
    using Done = std::function<void(const QString& problem)>; // empty when all went well
    using Attempt = std::function<void(const Done&)>;

    void playFrom(int index);
    void end(const QString& message);
    void perform(const QStringList& words, const Done& done);

    void later(int ms, const std::function<void()>& next);
    void act(const std::function<QString()>& action, const Done& done);
    void repeat(const Attempt& attempt, const QElapsedTimer& since, int limit, const Done& done);
    void keepTrying(const Attempt& attempt, const Done& done);
    void waitForWork(const Done& done);

    // Steps that end at once, with the reason when they fail.
    QString runCommand(const QStringList& words);
    QString select(const QStringList& words);
    QString selectFirst(const QString& kind);
    QString type(const QStringList& words);
    QString press(const QStringList& words);
    QString drag(const QStringList& words);
    QString dragPicture(const QStringList& words);
    QString dragBorder(const QStringList& words);
    QString dragCorner(const QStringList& words);
    QString expect(const QStringList& words);
    QString picture(const QStringList& words);
    QString resize(const QStringList& words);
    QString tab(const QStringList& words);
    QString save(const QStringList& words);
    QString answer(const QStringList& words);
    QString chat(const QStringList& words);

    // Steps that wait for what they name.
    void click(const QStringList& words, const Done& done);
    void hover(const QStringList& words, const Done& done);
    void pick(const QStringList& words, const Done& done);
    void push(const QStringList& words, const Done& done);
    void wait(const QStringList& words, const Done& done);
    void expectInPage(const QString& selector, const Done& done);

    // Runs a script with the element as "found"; its answer is null while there is none that can be seen.
    void withElement(const QString& selector, const QString& script, const std::function<void(const QVariant&)>& next);
    // What the pages have under way, and a text that changes whenever one of them has done something.
    void askPages(const std::function<void(const QStringList& open, const QString& activity)>& next);

    KxMainWindow* window() const;
    _Presentation* presentation() const;

    QList<Step> m_steps;
};
