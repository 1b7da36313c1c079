// Plays a script of steps in the running application: one step a line, words in quotes where they hold blanks,
// "#" begins a remark. The next step begins when no work is left open.
#pragma once

#include <QObject>
#include <QStringList>

class KxMainWindow;
class KxWebViewContainer;
class Shape;
class _Presentation;

class ScriptPlayer : public QObject
{
    Q_OBJECT

public:
    // Answers what is wrong with the script; empty when it can be played.
    QString load(const QString& path);
    // 0, or 1 after one line on standard error that names the step and the reason.
    int play();

private:
    struct Step {
        int line;
        QStringList words;
    };

    int playSteps();
    QString perform(const QStringList& words); // the reason when the step fails
    QString waitForWork();

    QString runCommand(const QStringList& words);
    QString select(const QStringList& words);
    QString type(const QStringList& words);
    QString press(const QStringList& words);
    QString drag(const QStringList& words);
    QString click(const QStringList& words);
    QString expect(const QStringList& words);
    QString picture(const QStringList& words);
    QString resize(const QStringList& words);
    QString tab(const QStringList& words);
    QString wait(const QStringList& words);
    QString save(const QStringList& words);
    QString answer(const QStringList& words);

    KxMainWindow* window() const;
    _Presentation* presentation() const;

    QList<Step> m_steps;
    bool m_quit = false;
};
