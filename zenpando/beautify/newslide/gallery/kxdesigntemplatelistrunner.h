// Asks for the designs of one form of slides. A list that has come is kept for a day, and answers in its place.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonArray>

class KxDesignTemplateListRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    using KxRunnerBase::KxRunnerBase;

    void request(QNetworkAccessManager* network, int screenType, const QString& ratioText); // may answer inside the call

    static bool isGood(const QJsonDocument& reply);
    static QJsonArray slidesOf(const QJsonDocument& reply);
};
