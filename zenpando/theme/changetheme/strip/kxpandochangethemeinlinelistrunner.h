// Asks for the themes of a strip. A good answer is kept for a day, and answers in its place.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonArray>

class KxPandoChangeThemeInlineListRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    KxPandoChangeThemeInlineListRunner(const QString& position, QObject* parent);

    void start(); // a kept answer comes inside the call

    static QJsonArray itemsOf(const QJsonDocument& reply); // none of a refusal

private:
    QJsonObject keptData() const;

    const QString m_position;
};
