#include "zenpando/document/designs/templatadata.h"

#include "zenpando/document/designs/heading_face.h"

#include "host/document/application.h"
#include "host/document/design.h"
#include "host/document/pagescale.h"
#include "host/document/presentation.h"

#include <QFileInfo>

namespace
{

// For signals that wait in the event loop.
[[maybe_unused]] const int registered = qRegisterMetaType<slide_theme::TemplataData>("slide_theme::TemplataData");

} // namespace

namespace slide_theme
{

void TemplataData::setFilePath(const QString& path, const QString& password)
{
    if (path.isEmpty())
        return;
    m_size = QFileInfo(path).size();
    m_opened = std::make_shared<OpenFreePresentationFileHelper>(path, password);
}

void TemplataData::setFileData(const QByteArray& bytes, const QString& password)
{
    if (bytes.isEmpty())
        return;
    m_size = bytes.size();
    m_opened = std::make_shared<OpenFreePresentationFileHelper>(bytes, password);
}

_Presentation* TemplataData::presentation() const
{
    return m_opened ? m_opened->GetPresentation() : nullptr;
}

Design* TemplataData::importDesign(_Presentation& target) const
{
    _Presentation* source = presentation();
    if (!source || source == &target)
        return nullptr;
    const _Slide* first = source->slides().item(1);
    const Design* design = first ? first->design() : source->designs().item(1);
    Design* copy = design ? insertSpreadCopy(target, design->master()) : nullptr;
    if (copy && (failed(BEAUTIFYDOCUMENT::completeHeadingFaces({&copy->master()}, target)) ||
                 failed(copy->setPreserved(true)))) {
        copy->remove();
        return nullptr;
    }
    return copy;
}

} // namespace slide_theme
