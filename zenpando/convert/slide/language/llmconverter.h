// Has the assistant find years, companies, telephone numbers and mail addresses in the texts of a slide.
#pragma once

#include "zenpando/convert/slide/iconverter.h"
#include "zenpando/document/slides/slidereference.h"

#include "host/addons/copilot.h"

#include <QSet>
#include <QTimer>

namespace pando_aigc
{
class IPandoAigcProxy;
}

namespace slide_convert
{

class LLMConverter : public IConverter
{
    Q_OBJECT

public:
    LLMConverter();
    ~LLMConverter() override;

    void start(const ConvertParams& params) override;
    RootPtr buildTree(const ShapeGuids& guids) override; // the default tree when nothing was found

private slots:
    void onPandoSlideBeautifyIdentifyPrompt(const QString& requestId, const ovcopilot::RErazodoIpcResult& result);

private:
    struct IdentifyResult { // of one text
        QStringList years;
        QStringList telephoneNumbers;
        QStringList mails;
        QStringList companys; // spelt as the service does
    };

    void onChatSession(const QString& chatSessionId);
    QJsonObject buildQuestion(_Slide& slide);
    bool parseContent(const QString& content);
    bool parseResultItem(const QJsonValue& item);
    void finish(bool isUsable);

    SlideReference m_slide;
    std::unique_ptr<pando_aigc::IPandoAigcProxy> m_proxy;
    QTimer m_timeLimit;
    bool m_isRunning = false;
    QSet<QString> m_askedTexts; // their ids
    QList<IdentifyResult> m_results;
};

} // namespace slide_convert
