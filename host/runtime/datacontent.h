// The content of a usage event: "key=value" lines in UTF-8.
#pragma once

#include <QByteArray>
#include <QString>

#include <memory>

class KDataContent
{
public:
    // Line breaks in a value become blanks, so that it cannot pass for another line.
    // False for a key that is empty or holds "=" or a line break.
    bool add(const QString& key, const QString& value);
    const QByteArray& text() const { return m_text; }

private:
    QByteArray m_text;
};

std::unique_ptr<KDataContent> CreateDataContent(const QString& kind); // null unless "D1"
bool AddKeyValueSS(KDataContent* content, const QString& key, const QString& value);
QByteArray Serialize_S1(const KDataContent* content);
