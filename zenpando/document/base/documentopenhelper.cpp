/*
 * Opens the file at the first request that finds it and hands out the same presentation from then
 * on.
 */
#include "zenpando/document/base/documentopenhelper.h"

#include "host/document/application.h"

#include <QFile>

DocumentOpenHelper::DocumentOpenHelper(const QString& path, const QString& password)
    : m_path(path)
    , m_password(password)
{
}

// Defined here because the unique_ptr needs the complete type, which the header only declares.
DocumentOpenHelper::~DocumentOpenHelper() = default;

_Presentation* DocumentOpenHelper::presentation()
{
    if (!m_opened && QFile::exists(m_path))
        m_opened = std::make_unique<OpenFreePresentationFileHelper>(m_path, m_password);
    return m_opened ? m_opened->GetPresentation() : nullptr;
}
