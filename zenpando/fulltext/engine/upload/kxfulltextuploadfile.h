// Brings a presentation, one slide of it, or a file to the object storage, for the service that beautifies whole
// documents. The user's presentation stays as it is: what goes out is a copy.
#pragma once

#include "host/base/result.h"
#include "zenpando/web/utils/telemetry.h"

#include <QObject>
#include <QPointer>
#include <QSet>

#include <memory>

class KSlideMappingData;
class SlideRange;
class _Presentation;
class kxFullTextUploadFileAssistant;

class kxFullTextUploadFile : public QObject
{
    Q_OBJECT
public:
    explicit kxFullTextUploadFile(QObject* parent = nullptr);
    ~kxFullTextUploadFile() override; // ends what is under way without a word; no local copy stays

    // Remembers the pictures and media that the copy goes without; needed for whole presentations.
    void setMappingData(const std::shared_ptr<KSlideMappingData>& mapping) { m_mapping = mapping; }
    void setObjectKey(const QString& key) { m_objectKey = key; } // for presentations and files; else a new one
    // Gets the time and the sizes of the preparation; it must live as long as this object.
    void setDurationMap(DurationMap* durations) { m_durations = durations; }

    // With success the end comes later as a signal; a failure has none. While a presentation is being prepared, events
    // go on: progress is told, and the owner may stop the work or delete this object.
    HRESULT uploadPresentation(_Presentation& presentation);
    HRESULT uploadSingleSlide(_Presentation& presentation, int index); // from 0; with its pictures as they are
    void uploadFile(const QString& path);                              // the file is deleted afterwards

    void setStopped(bool stopped) { m_isStopped = stopped; } // the preparation, not a transfer
    void releaseAssistant();                                 // gives a transfer up, without a word

signals:
    void uploadFileFinished(const QString& objectKey); // empty after a failure
    void uploadFileProgress(qlonglong total, qlonglong done);

private:
    QString savedCopy(_Presentation& copy); // its path; empty on failure
    void startUpload(const QString& path, const QString& key);
    void onUploadFileFinished(bool failed, const QStringList& objectKeys);

    std::shared_ptr<KSlideMappingData> m_mapping;
    DurationMap* m_durations = nullptr;
    QString m_objectKey;
    QPointer<kxFullTextUploadFileAssistant> m_assistant;
    QSet<QString> m_temporaryFiles;
    bool m_isStopped = false;
};
