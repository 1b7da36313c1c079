// What the services that recommend themes are told about a slide, under a key that only they can unwrap.
#pragma once

#include <QJsonObject>
#include <QVariantMap>

class _Presentation;

// Equal data keep their ciphertext, so that pages can tell that nothing has changed.
struct PageDataCache {
    QJsonObject data;
    QString token;
    QString encryptedData;
};

// Adds "kv", "token", "encrypt_data" and, for one of the standard backgrounds, "background_index". Nothing without such
// a slide or a key. The number counts from 1.
void buildEncryptedPageData(QVariantMap& result, PageDataCache& cache, _Presentation* presentation, int slideNumber);
