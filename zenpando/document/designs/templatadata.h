// One template on its way from those who fetch it to those who apply it: a file, bytes, or what was opened from them.
// A value; all copies share the opened presentation, which closes with the last of them.
#pragma once

#include "host/base/result.h"

#include <QByteArray>
#include <QMetaType>
#include <QString>

#include <memory>

class Design;
class OpenFreePresentationFileHelper;
class _Presentation;

namespace slide_theme
{

class TemplataData
{
public:
    // Both open at once. Empty ones change nothing.
    void setFilePath(const QString& path, const QString& password = {});
    void setFileData(const QByteArray& bytes, const QString& password = {});

    bool isEmpty() const { return !m_opened; } // nothing was given; whether it could be opened is another question
    _Presentation* presentation() const;       // null when it can't be opened
    qint64 fileSize() const { return m_size; }

    int mode() const { return m_mode; } // whoever sets it tells those who read it; nothing here depends on it
    void setMode(int mode) { m_mode = mode; }

    // The template's first design as the last of the target, in the target's slide size. It stays when no slide uses
    // it.
    Design* importDesign(_Presentation& target) const;

private:
    std::shared_ptr<OpenFreePresentationFileHelper> m_opened;
    qint64 m_size = 0;
    int m_mode = 1;
};

} // namespace slide_theme

Q_DECLARE_METATYPE(slide_theme::TemplataData)
