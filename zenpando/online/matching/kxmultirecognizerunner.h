// Asks the service what the shapes of several slides are. Slides without content are left out, so the answer has an
// entry for each of the others, in their order.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <vector>

class _Presentation;

class KxMultiRecognizeRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    using KxRunnerBase::KxRunnerBase;

    enum class Reading { Features, Texts };
    // Slides count from 0. Where none has content, `done` comes inside the call.
    void request(const QString& entrance, QNetworkAccessManager* manager, _Presentation* presentation,
                 const std::vector<int>& slideIndexes, const QString& recognizeId, Reading reading);

    const std::vector<int>& slideIndexes() const { return m_slideIndexes; } // as asked for
    QString recognizeId() const { return m_recognizeId; }       // by which late answers to older requests are told
    qint64 descriptionBuildTime() const { return m_buildTime; } // ms

private:
    std::vector<int> m_slideIndexes;
    QString m_recognizeId;
    qint64 m_buildTime = 0;
};
