// A template file, open as a hidden presentation for as long as this object lives.
#pragma once

#include <QString>

#include <memory>

class OpenFreePresentationFileHelper;
class _Presentation;

class KEditTransactionScope
{
public:
    explicit KEditTransactionScope(const QString& path, const QString& password = {});
    ~KEditTransactionScope();

    _Presentation* presentation() const; // null when the file can't be opened, and after close()
    void close();

private:
    std::unique_ptr<OpenFreePresentationFileHelper> m_file;
};

// Paths that come with the answer of a service may name only what was downloaded for it.
bool isInTemplateCache(const QString& path);
