// New colours for the whole deck: the first scheme that the service finds is applied, the others are cards.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"

class KxThemeColorsBeautifyController;

class ColorFunc : public AiBeautifyFunc
{
    Q_OBJECT

public:
    using AiBeautifyFunc::AiBeautifyFunc;
    ~ColorFunc() override; // an apply that is under way ends without a trace

    int type() const override { return Colors; }
    QString requestUrl() const override;
    void requestPostBody() override;
    QString parse(const QJsonObject& reply) override;
    void showResults(int defaultId = -1) override;
    void terminate() override;

private:
    bool apply(int index) override;
    void onApplied(int index);

    QVariantList m_records;
    KxThemeColorsBeautifyController* m_controller = nullptr; // a child, of the current apply
};
