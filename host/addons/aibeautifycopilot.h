// What a chat can have done to a deck, and how it hears of it.
#pragma once

#include <QMetaType>
#include <QObject>
#include <QVariantMap>

// The functions that a chat can ask for, by the number under "function_code".
enum class AiBeatifyIntentionCode : int {
    BeautifySlide = 1, // with the first design that fits, at once
    Diagram = 2,       // of the selected text
    Colors = 4,        // of the whole deck, like those below
    Look = 8,
    Fonts = 16,
    SlideDesigns = 32,  // designs for the slide to choose from; nothing changes before a choice
    DownloadFonts = 64, // "lists"; answers with one bool
};

// What an answer is about.
enum class CallState : int {
    Failed = 1, // "text", "enableRetry", "replyStatus"
    Requesting = 2,
    Executing = 3,    // also progress: "index" of "total"
    ResultsReady = 4, // "images", "defaultIdx", "subTexts"
    Applying = 7,     // "image_id", "state": "start", then "end" or "error"
    ChangingImages = 8,
    Abandoned = 10, // the deck is to be as it was before this call
    RequestFailed = 12,
};

namespace copilotprotocol::reply
{

// A card: one result among several.
struct GraphicImg {
    QString id;  // the "image_id" with which it is chosen
    QString url; // its picture
    QVariantMap extra;
};

} // namespace copilotprotocol::reply

Q_DECLARE_METATYPE(AiBeatifyIntentionCode)
Q_DECLARE_METATYPE(CallState)
Q_DECLARE_METATYPE(copilotprotocol::reply::GraphicImg) // "images" holds a QList of them

// Each call names its function by "function_code" and goes to the last one of that kind. Answers go to the receiver's
// method of the given name, by a direct call with (CallState, const QVariantMap&), with (const QString&, const
// QVariantMap&) for a slide without designs, or with (bool) for fonts. Who has gone hears nothing. Every call ends with
// one answer, except those that have no receiver. False: it can't be done, and no answer comes.
class IPandoAiBeautifyCopilot
{
public:
    virtual ~IPandoAiBeautifyCopilot() = default;

    virtual bool ExecCopilotAction(QObject* receiver, const QString& method, const QVariantMap& parameters) = 0;
    // The card "image_id" of those that were shown.
    virtual bool TriggerBeautifyApply(QObject* receiver, const QString& method, const QVariantMap& parameters) = 0;
    // The next cards of the same request.
    virtual bool TriggerBeautifyChangeImages(QObject* receiver, const QString& method,
                                             const QVariantMap& parameters) = 0;
    // Another request, for the word under "action_key". For slides: their next cards.
    virtual bool TriggerBeautifyChangeBatch(QObject* receiver, const QString& method,
                                            const QVariantMap& parameters) = 0;
    virtual bool TriggerBeautifyRetry(const QVariantMap& parameters) = 0;   // "key" is "pomra_retry"
    virtual void TriggerBeautifyAbandon(const QVariantMap& parameters) = 0; // takes the result back
    virtual void TriggerBeautifyStop(const QVariantMap& parameters) = 0;    // ends what is under way
    virtual void TriggerBeautifyReport(const QVariantMap& parameters, const QString& actionKey) = 0; // "use" ...
    virtual int TriggerBeautifyRewind(const QVariantMap& parameters) = 0; // the next cards are the last ones again
};
