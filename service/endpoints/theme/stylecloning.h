// Makes themes of presentations, and keeps the drive that these can come from.
#pragma once

#include "service/http/routes.h"
#include "service/painting/painters.h"
#include "service/store/uploads.h"

class StyleCloning
{
public:
    // `bareTheme`: the file that all are made from.
    StyleCloning(const QString& dataFolder, const QString& bareTheme, Uploads& uploads, Painters& painters);

    void addRoutes(Routes& routes);

private:
    QString pathOf(qint64 group, qint64 file) const; // empty for numbers that can't be; group 0: whichever has it
    HttpReply convert(const HttpRequest& request);
    HttpReply metadata(const HttpRequest& request) const;
    HttpReply remove(const HttpRequest& request) const;

    const QString m_drive;
    const QString m_bareTheme;
    Uploads& m_uploads;
    Painters& m_painters;
};
