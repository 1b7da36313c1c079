// Finds the templates that the slides of a pass take, and fetches their files. There is one object for each kind of
// command that needs a template: the tidy layout and the skin. What it finds goes into the slide's CommandResult, with
// the status of the kind; then the slide's instance is told to go on. No slide is left waiting.
#pragma once

#include "host/base/result.h"
#include "zenpando/fulltext/engine/commandresult.h"
#include "zenpando/online/requests/kxrunnerbase.h"

#include <QJsonObject>
#include <QJsonValue>
#include <QPointer>
#include <QVariantMap>

#include <functional>
#include <memory>
#include <vector>

class KxFullBeautifyController;
class KxFullTextSlideInstance;
class QNetworkAccessManager;
class _Slide;
struct KSlideRecognizeData;
struct MatchQuestion;

class kxFullTextMatchDownload : public QObject
{
    Q_OBJECT
public:
    // Null for the kinds that need no template. The controller owns it, and outlives it.
    static std::unique_ptr<kxFullTextMatchDownload> createMatchDownload(int kind, KxFullBeautifyController& controller);

    void setEntrance(const QString& entrance) { m_entrance = entrance; } // names the asking feature to the service

    // Before each run: its slides, in their order.
    void startRun(const std::vector<int>& slides);
    void setStopped() { m_isStopped = true; } // until the next run nothing is asked for, and answers change nothing

    // The slide's instance has set the status to Waiting. The parameters are those of the command. E_FAIL: they name no
    // template, and nothing follows.
    HRESULT startSlideMatch(CommandResult& result, const QVariantMap& parameters);

protected:
    kxFullTextMatchDownload(KxFullBeautifyController& controller, int kind, int taskKind);

    virtual void reset() = 0;
    virtual bool prepare(CommandResult& result, const QVariantMap& parameters) = 0;
    virtual void matchSlide(CommandResult& result) = 0;
    // The slides that open a section, once all slides of the run have started: their designs depend on each other.
    virtual void matchSections(const std::vector<CommandResult*>& results) = 0;

    using Status = CommandResult::Status;
    void end(CommandResult& result, Status status); // the slide goes on; it may end the result
    void setStatus(CommandResult& result, Status status) { result.setStatus(m_kind, status); }
    void pushTask(int kind, CommandResult& result, const std::function<void(CommandResult&)>& work);

    // The data of an answer that says "ok"; undefined after a failure. The runner is released.
    void listen(KxRunnerBase& runner, const std::function<void(const QJsonValue& data)>& answer);
    MatchQuestion question(const QString& feature, const QVariantMap& parameters) const;
    void takeMatch(CommandResult& result, const QJsonObject& match) const; // features, pairs, category

    KxFullBeautifyController& controller() const { return m_controller; }
    QNetworkAccessManager* network() const { return m_network; }
    QString entrance() const { return m_entrance; }
    bool isStopped() const { return m_isStopped; }
    KSlideRecognizeData* recognitionOf(const CommandResult& result) const; // null without one
    _Slide* workingSlideOf(const CommandResult& result) const;
    CommandResult* resultOf(int slide) const;

private:
    void matchSectionsWhenAllStarted();

    KxFullBeautifyController& m_controller;
    const int m_kind;
    const int m_taskKind;
    QNetworkAccessManager* m_network;
    QString m_entrance = QStringLiteral("multibeautify");
    std::vector<int> m_slides;
    bool m_areSectionsMatched = false;
    bool m_isStopped = false;
};
