// Another look for the whole deck: the first that the service finds is applied, the others are cards.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"

#include <QJsonArray>

class KCommonHttpAccess;
class KxFullBeautifyControllerTp;

class ChangeSkinFunc : public AiBeautifyFunc
{
    Q_OBJECT

public:
    using AiBeautifyFunc::AiBeautifyFunc;
    ~ChangeSkinFunc() override; // an apply that is under way ends without a trace

    int type() const override { return Skin; }
    QString requestUrl() const override;
    void requestPostBody() override;
    QString parse(const QJsonObject& reply) override;
    void showResults(int defaultId = -1) override;
    void terminate() override;

private:
    QJsonArray colorFilter() const;
    QJsonArray styleFilter() const;
    bool apply(int index) override;
    void onFetchSupportingFinished(const KCommonHttpAccess& access);
    void applySkin(const QJsonArray& pages);
    void onSlideFinished(int done, int total);
    void onChangeSkinFinished(bool ok);

    QJsonArray m_results;
    QPointer<KCommonHttpAccess> m_fetch;
    KxFullBeautifyControllerTp* m_controller = nullptr; // a child, of the current apply
};
