// What designs say until the user has words of his own. Their pictures say it in his language.
#pragma once

#include "service/http/http.h"

#include <QHash>
#include <QString>

class SampleWords
{
public:
    explicit SampleWords(const QString& path); // read when first needed

    // The picture's name for the language of whoever asks: "cover.jpg", or "cover-zh.jpg".
    static QString pictureFor(const HttpRequest& request, const QString& name);
    static QString plainName(const QString& name); // for all languages
    QByteArray translate(const QByteArray& deck);  // into Chinese

private:
    QString m_path;
    QHash<QString, QString> m_chinese;
};
