/*
 * Holds a presentation file open through a helper that the scope owns alone, and tests whether a
 * path lies in the cache of online templates.
 */
#include "zenpando/beautify/apply/kedittransactionscope.h"

#include "host/document/application.h"
#include "host/runtime/localpaths.h"
#include "zenpando/web/utils/local_folders.h"

KEditTransactionScope::KEditTransactionScope(const QString& path, const QString& password)
    : m_file(std::make_unique<OpenFreePresentationFileHelper>(path, password))
{
}

KEditTransactionScope::~KEditTransactionScope()
{
    // Also runs after an early close(), so the helper is then asked to close a second time.
    close();
}

_Presentation* KEditTransactionScope::presentation() const
{
    return m_file->GetPresentation();
}

void KEditTransactionScope::close()
{
    m_file->ClosePresentation(); // no view shows it, so none has to be held still meanwhile
}

bool isInTemplateCache(const QString& path)
{
    return !path.isEmpty() && LocalPaths::inside(getOnlineTemplateCacheDir(), path);
}
