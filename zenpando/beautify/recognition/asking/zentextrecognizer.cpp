/*
 * Each question gets a runner of its own, whose reply is passed on signal to signal; one still
 * open is cut off first.
 */
#include "zenpando/beautify/recognition/asking/zentextrecognizer.h"

#include "zenpando/web/utils/kxnetworkmanager.h"

namespace beautify_ai_recognize
{

bool ZenTextRecognizer::recognize(_Presentation* presentation, Shape* shape, const QString& requestId)
{
    if (!shape)
        return false;
    // The member is a QPointer, so a runner that is already deleted counts as none here.
    if (m_runner) {
        m_runner->disconnect(this);
        m_runner->release(); // it may be the sender
    }
    m_runner = new KTextRecognizeRunner(this);
    connect(m_runner, &KxRunnerBase::done, this, &ZenTextRecognizer::recognizeFinished);
    m_runner->start(QStringLiteral("aigc"), KxNetworkManager::instance()->networkAccessManager(), presentation, shape,
                    requestId);
    return true;
}

} // namespace beautify_ai_recognize
