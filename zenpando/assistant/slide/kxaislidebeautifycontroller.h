// Designs for the slide on the screen, for a chat: the first one is applied at once, or all are shown to choose from.
// What is known of the slide serves several calls, until the user edits it or goes to another.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"
#include "zenpando/beautify/pane/controller/kxrunnercontrolleradapter.h"
#include "zenpando/online/matching/kxapplyrunners.h"

#include <QSize>

#include <vector>

class KxAiSlideBeautifyApplyItem;
class KxRunnerController;
class KxView;

class KxAiSlideBeautifyController : public QObject, private KxRunnerControllerAdapter
{
    Q_OBJECT

public:
    explicit KxAiSlideBeautifyController(QObject* parent = nullptr);
    ~KxAiSlideBeautifyController() override;

    // Each call gets one final answer, in a later turn; not after `stop`.
    void request(const ChatCall& call, bool appliesFirst);
    void apply(const ChatCall& call);       // the card "image_id"
    void changeBatch(const ChatCall& call); // the next cards
    void abandon();                         // takes its own design back, if nothing came after it
    void stop();
    void rewind(); // forgets a slide that has changed
    void reportCurrentResult(const QString& actionKey);

    // For the items.
    const QVariantMap& params() const { return m_call.params; }
    QString requestKey() const { return m_requestKey; }
    QString entrance() override { return QStringLiteral("smartmenu"); }
    KxApplyRunner::Task taskFor(const QJsonObject& design) const;
    bool replaceSlide(const QString& path);

private:
    using Item = KxAiSlideBeautifyApplyItem;
    using RunnerResult = BEAUTIFYDOCUMENT::RunnerResult;
    static constexpr int mostShown = 12;
    enum class Mode { AppliesFirst, Browse, NextCards, Choice };
    enum class Problem { NoAnswer, NothingFits };

    QString pathId() override { return {}; }
    void editStarted() override;
    void slideSwitched() override { m_isStale = true; }
    void undoRedo(bool reset, int steps) override;
    void recCacheResult(bool failed, const QString& callback, const QString& structureKey,
                        const QString& slideKey) override;

    bool hasAllPages() const { return m_totalPages >= 0 && m_nextPage > m_totalPages; }
    KxView* view() const; // of the slide that is asked for; null when it isn't seen
    void startMatch();
    void askForPage();
    void onMatched(RunnerResult result, const QJsonDocument& reply);
    void gatherCards();
    bool hasAllCards() const;
    void goToNextPage();
    void turnPage();
    void advance(); // shows the page, waits, or asks for more
    void setCurrentItem(Item& item);
    void applyItem(Item& item);
    void onItemApplied(Item& item, bool ok, RunnerResult result);
    void cancelPendingApply();

    void answer(const std::function<void(const ChatCall&)>& tell); // the final one
    void sendCards();
    void sendApplyState(const QString& state, RunnerResult result = RunnerResult::Success);
    void fail(Problem problem);
    void reset();
    void reportResult(const QString& actionKey, int index, bool success);
    void reportFunctionClick(const QString& actionKey, int kind);
    bool isOwnStepNewest() const;

    ChatCall m_call; // whose answer is still to come
    Mode m_mode = Mode::AppliesFirst;
    KxRunnerController* m_runner = nullptr; // a child
    std::vector<Item*> m_items;             // children, in the order in which they are shown
    std::vector<int> m_cards;               // the places there of those that can be made, which a chat gets to see
    int m_triedCount = 0;                   // of the items, from the first on
    int m_silentCount = 0;                  // the last ones of these, if the service has said nothing of them
    Item* m_currentItem = nullptr;          // whose apply is under way
    QString m_requestKey;
    QString m_slideKey;
    QString m_recognitionKey;
    QSize m_thumbSize;
    int m_pageSize = 4;
    int m_pageStart = 0;
    int m_nextPage = 1;
    int m_totalPages = -1; // unknown
    int m_currentImage = -1;
    bool m_isMatching = false;
    bool m_hasSentCards = false; // of this slide
    bool m_isFirstApplyDone = false;
    bool m_isStale = false;
    quint32 m_ownStep = 0;
    int m_ownSlide = 0; // that it has changed
    quint32 m_reportFlags = 0;
    std::unique_ptr<copilot_info_collect::ICopilotInfoCollect> m_infoCollect;
};
