// Brings the fonts of a theme: those that the application lacks are fetched, and the open documents then show them.
#pragma once

#include <QObject>
#include <QSet>
#include <QVariantList>

class KFontAssistant;

namespace slide_theme
{

class CloudFont : public QObject
{
    Q_OBJECT

public:
    // Each font is a map as KFontAssistant takes it. Those to be fetched are one group, which ends with one of the two
    // signals in a later turn. With nothing to fetch there is no signal: ask isIdle.
    void download(const QVariantList& fonts);
    bool isIdle() const { return m_assistants.isEmpty(); }       // already true inside the last group's signal
    const QStringList& fontNames() const { return m_fontNames; } // what the last download had to fetch
    void finish();                                               // also stops what is under way, without a signal

signals:
    void downloadFontSuccess();
    void downloadFontFailure();
    void downloadFontProgress(int group, int percent);

private:
    bool loadFromFolder(const QString& name);
    void startGroup(const QVariantList& fonts);
    void onGroupEnded(const KFontAssistant& assistant, int group, bool ok);

    QList<KFontAssistant*> m_assistants; // children
    QStringList m_fontNames;
    QSet<int> m_inFlightIds;
    QStringList m_loadedNames; // faces
    int m_finishedGroups = 0;
};

// Takes fetched fonts away again, with their files and what is left of their downloads.
void removeFetchedFonts(const QStringList& names);

} // namespace slide_theme
