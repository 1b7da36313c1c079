// Turns the selected text into a diagram of a named kind, chosen by chance. For chats that let the module read the
// text.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"
#include "zenpando/diagram/apply/aitexttosmartartdata.h"
#include "zenpando/document/slides/slidereference.h"

#include <QJsonArray>

class Shape;

class TextToSmartArtFunc : public AiBeautifyFunc
{
    Q_OBJECT

public:
    TextToSmartArtFunc(const ChatCall& call, QObject* parent);
    ~TextToSmartArtFunc() override;

    int type() const override { return SmartArt; }
    QString requestUrl() const override;
    void requestPostBody() override;
    QString parse(const QJsonObject& reply) override;
    void showResults(int defaultId) override;
    void terminate() override; // takes the result back
    void discard() override { terminate(); }
    void callbackUiRequestFailed(const QString& error, const QString& detail) override;

private:
    bool apply(int index) override;
    void onAddress(const QByteArray& reply);
    void onApplyFinish(bool ok);
    void fail(const QString& message);
    Shape* text() const; // the one that was selected when the chat asked

    SlideReference m_slide;
    int m_textId = -1;
    QJsonObject m_reading;
    QJsonArray m_results;
    std::unique_ptr<ai_text_to_smartart::TransCountHelper> m_steps;
    int m_request = 0; // 0: none
    bool m_isApplying = false;
};
