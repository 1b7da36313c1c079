/*
 * Collects the lines in one growing byte array; the free functions add a null check, so a null
 * content refuses pairs and serializes to nothing.
 */
#include "host/runtime/datacontent.h"

bool KDataContent::add(const QString& key, const QString& value)
{
    if (key.isEmpty() || key.contains(QLatin1Char('=')) || key.contains(QLatin1Char('\n')))
        return false;
    QByteArray line = value.toUtf8();
    // Each character is replaced by itself, so a "\r\n" becomes two blanks.
    line.replace('\r', ' ').replace('\n', ' ');
    m_text += key.toUtf8() + '=' + line + '\n';
    return true;
}

std::unique_ptr<KDataContent> CreateDataContent(const QString& kind)
{
    return kind == QLatin1String("D1") ? std::make_unique<KDataContent>() : nullptr;
}

bool AddKeyValueSS(KDataContent* content, const QString& key, const QString& value)
{
    return content && content->add(key, value);
}

QByteArray Serialize_S1(const KDataContent* content)
{
    return content ? content->text() : QByteArray();
}
