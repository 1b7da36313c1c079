// Beautifies one slide of a working copy: the design that is chosen takes the slide's place there, and the user's own
// document stays as it is.
#pragma once

#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

class KxDirtyDocument;

namespace fulltext_beautify::proc
{

// The designs that the slides of one run have got, by the slides' numbers: neighbours are to differ.
using ChosenTemplates = QMap<int, int>;

struct SlideTask {
    int slideIndex = -1;                          // from 1
    QJsonValue recognizeResult;                   // null: the slide is recognised anew
    ChosenTemplates* chosenTemplateIds = nullptr; // outside a run there is none
    qint64 themeTemplateId = 0;
    UsedTemplates usedTemplates;                                           // before the run
    std::function<void(const std::function<void()>& choose)> chooseInTurn; // outside a run at once
};

class KxFullDocBeautifySingleService : public KxPandoBeautifySingleSlideService
{
    Q_OBJECT

public:
    KxFullDocBeautifySingleService(KxDirtyDocument& document, const SlideTask& task, QObject* parent);

    bool startBeautify(); // has the slide recognised and uploaded
    int taskIndex() const { return m_task.slideIndex; }

protected:
    _Presentation* activePresentation() const override;
    bool applyTemplateData(const QByteArray& file) override;
    bool deleteNoUseLayout() const override { return true; }
    bool skipCandidate(const QVariantMap& candidate) const override;
    void adjustCandidate(QVariantMap& candidate) override;
    UsedTemplates usedTemplates() const override;
    void chooseInTurn(const std::function<void()>& choose) override;

private:
    KxDirtyDocument& m_document;
    SlideTask m_task;
};

} // namespace fulltext_beautify::proc
