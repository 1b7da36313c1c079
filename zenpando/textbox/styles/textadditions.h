// What some styles add to the user's words and no file can carry: a translation, or an icon for each point. Answers are
// kept with the words that they belong to, so each is asked for once.
#pragma once

#include "zenpando/textbox/styles/item_marks.h"

#include <QObject>
#include <QPointer>

class KCommonHttpAccess;
class KMultiDownloadTasks;
class QNetworkRequest;

class TextAdditions : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    bool hasTranslation(const QString& text) const { return !text.isEmpty() && m_source == text; }
    QString translation() const { return m_translation; } // the text itself when there is no other
    bool hasIcons(const QStringList& texts) const { return !texts.isEmpty() && m_itemTexts == texts; }
    const std::vector<IconFile>& icons() const { return m_icons; } // on disk, one for each text

    // One at a time. Both end in "finished", in a later turn, unless "cancel" comes first.
    void requestTranslation(const QString& text);
    void requestAiIconList(const QStringList& texts);
    void cancel();

signals:
    void finished(bool ok);

private:
    using Reader = void (TextAdditions::*)(const QByteArray& reply);
    void post(const QString& name, const QNetworkRequest& request, const QByteArray& body, int timeoutMs, Reader read);
    void later(bool ok);
    void parseTranslateReply(const QByteArray& reply);
    void parseAiIconFileUrls(const QByteArray& reply);
    void downloadAiIconFiles();
    void takeIcons();

    QString m_source; // the words of the translation
    QString m_translation;
    QStringList m_itemTexts; // the words of the icons
    std::vector<IconFile> m_icons;

    // Under way.
    QString m_text;
    QStringList m_texts;
    std::vector<IconFile> m_files;
    QPointer<KCommonHttpAccess> m_request;
    QPointer<KMultiDownloadTasks> m_downloads;
    int m_round = 0; // what comes later belongs to one
};
