// Uploads the current slide of an adapter as a presentation of its own, and tells the adapter how it ended.
#pragma once

#include "zenpando/beautify/pageapi/upload/kxsmartbeautifyadapter.h"

#include <QObject>
#include <QPointer>

class ZenLayoutZr4Assistant;

class KxFileUploader : public QObject
{
    Q_OBJECT

public:
    using State = KxSmartBeautifyAdapter::UploaderState;

    explicit KxFileUploader(KxSmartBeautifyAdapter& owner);

    void start(); // when no file can be made, the owner hears it inside the call
    const State& state() const { return m_state; }
    void setState(const State& state); // an upload under way is given up
    void release();                    // instead of deleting it; the owner hears nothing more

private:
    void onUploadFileFinished(bool failed, const QStringList& objectKeys, int code);
    void releaseAssistant();

    KxSmartBeautifyAdapter& m_owner;
    QPointer<ZenLayoutZr4Assistant> m_assistant;
    State m_state;
    qint64 m_slideKey = 0;
    // The file stays after a failure, for as long as the slide is the same.
    SlideReference m_slide;
    QByteArray m_file;
};
