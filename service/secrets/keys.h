// The secrets that the clients and this service share. They live in one file of the user's data folder, readable by
// the user alone, and are made on the first start.
#pragma once

#include "service/secrets/codec.h"

#include <QHash>
#include <QString>

#include <optional>

class Keys
{
public:
    // Nothing when the file can be neither read nor written.
    static std::optional<Keys> load(const QString& folder);

    QByteArray text(const QString& name) const { return m_texts.value(name); }
    RsaPair pair(const QString& name) const { return m_pairs.value(name); }

private:
    QHash<QString, QByteArray> m_texts;
    QHash<QString, RsaPair> m_pairs;
};
