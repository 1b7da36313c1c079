#include "service/store/samplewords.h"

#include "service/package/markup.h"
#include "service/package/slidefile.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>

namespace
{

const QString pictureEnding = QStringLiteral(".jpg");
const QString chineseEnding = QStringLiteral("-zh.jpg");

} // namespace

SampleWords::SampleWords(const QString& path)
    : m_path(path)
{
}

QString SampleWords::pictureFor(const HttpRequest& request, const QString& name)
{
    const bool isInChinese = name.endsWith(pictureEnding) && request.header("accept-language").startsWith("zh");
    return isInChinese ? name.chopped(pictureEnding.size()) + chineseEnding : name;
}

QString SampleWords::plainName(const QString& name)
{
    return name.endsWith(chineseEnding) ? name.chopped(chineseEnding.size()) + pictureEnding : name;
}

QByteArray SampleWords::translate(const QByteArray& deck)
{
    if (QFile file(m_path); m_chinese.isEmpty() && file.open(QIODevice::ReadOnly)) {
        const QJsonObject words = QJsonDocument::fromJson(file.readAll()).object();
        for (auto word = words.begin(); word != words.end(); ++word)
            m_chinese.insert(word.key(), word.value().toString());
    }
    const std::optional<SlideFile> file = SlideFile::open(deck);
    if (!file)
        return deck;
    for (pugi::xml_node text : descendants(file->shapeTree(), "a:t"))
        if (const auto word = m_chinese.constFind(QString::fromUtf8(text.text().get())); word != m_chinese.constEnd())
            text.text().set(word->toUtf8().constData());
    return file->save();
}
