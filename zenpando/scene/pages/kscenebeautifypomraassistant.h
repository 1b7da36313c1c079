// Knows where the slides of presentations come from that were made of an online template and not saved yet. There is one:
// ZenPandoManager::getSceneBeautifyPomraAssistant.
#pragma once

#include <QObject>
#include <QSet>
#include <QString>

class _Presentation;

class KSceneBeautifyPomraAssistant : public QObject
{
    Q_OBJECT

public:
    static bool isBeautifiedFirstSlide(_Presentation* presentation);
    static bool isBeautifiedNewDocument(_Presentation* presentation);

    // Follows the presentation when it is such a new one. Its slides without a source are marked as having none.
    void markSpecialSource(_Presentation* presentation);
    void forgetDocument(_Presentation* presentation);

    // Of the current slide, else of the first one, else "newfile2019"; empty for presentations that aren't followed.
    QString documentSource(_Presentation* presentation) const;

private:
    QSet<quint32> m_followed; // by their ids
};
