// A pair of fonts for the whole deck: the first that the service finds is applied, the others are cards.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"

class KxUnitedFontAssistant;

class FontFunc : public AiBeautifyFunc
{
    Q_OBJECT

public:
    using AiBeautifyFunc::AiBeautifyFunc;
    ~FontFunc() override; // an apply that is under way ends without a trace

    int type() const override { return Fonts; }
    QString requestUrl() const override;
    void requestPostBody() override;
    QString parse(const QJsonObject& reply) override;
    void showResults(int defaultId = -1) override;
    void terminate() override;

private:
    bool apply(int index) override;
    QString styleKeyword() const;
    void onFilesKnown(int group, const QByteArray& reply);
    void onApplyFinished(const QString& error);
    void fail(const QString& error);

    QVariantList m_records;
    KxUnitedFontAssistant* m_assistant = nullptr; // a child, of the current apply
    int m_request = 0;                            // for the group's files; 0: none
};
