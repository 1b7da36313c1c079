// A presentation in a file that is opened only when somebody needs it, hidden, and closes with this object.
#pragma once

#include <QString>

#include <memory>

class OpenFreePresentationFileHelper;
class _Presentation;

class DocumentOpenHelper
{
public:
    explicit DocumentOpenHelper(const QString& path, const QString& password = {});
    ~DocumentOpenHelper();

    // Null as long as there is no file, and for good when it can't be opened.
    _Presentation* presentation();

private:
    QString m_path;
    QString m_password;
    std::unique_ptr<OpenFreePresentationFileHelper> m_opened;
};
