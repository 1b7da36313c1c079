// What becomes of one slide in a pass: how far each kind of command is, and which templates were found for it.
#pragma once

#include "zenpando/online/matching/featureresult.h"

#include <QObject>
#include <QStringList>

#include <array>
#include <memory>
#include <optional>

class CommandResult : public QObject
{
    Q_OBJECT
public:
    enum Status : int {
        NoCommand = -1,
        Waiting = 0, // for the answer of a match
        MatchFailed = 1,
        Downloading = 3,
        PreparationFailed = 4, // the command runs all the same
        Ready = 5,
        Queued = 6,
        Applied = 7,
        Failed = 8
    };

    // Which unit of the slide goes where in the template. Keys of the slide's units begin with its id and "*".
    struct ShapePairing {
        FeatureResult::UidPairs units;
        FeatureResult::UidPairs extras;
        QString category;
        int currentReading = -1;
    };

    // Milliseconds; the last two since the epoch.
    struct Timing {
        qint64 match = 0;
        qint64 copy = 0;
        qint64 applyStart = 0;
        qint64 applyEnd = 0;
    };

    explicit CommandResult(int slideIndex);

    int slideIndex() const { return m_slideIndex; }

    // By the kinds of KxFullTextBeautifyCommand; others are ignored.
    Status status(int kind) const;
    void setStatus(int kind, Status status);
    static bool isFinal(Status status) { return status == Applied || status == Failed; }
    bool allReady() const;        // nothing waits or downloads
    bool allEnded() const;        // applied or failed
    Status overallStatus() const; // applied when any command was

    // --- While templates are looked for ---
    void addPendingId(const QString& id); // a part of the layout whose file is still to come
    void removePendingId(int id);
    const QStringList& pendingIds() const { return m_pendingIds; }
    void setWaitingForIds(bool waits) { m_waitsForIds = waits; }
    bool isLayoutReady() const;

    QString pageType; // "text", "title", "contents", "sectionTitle", "endPage"; empty when the slide wasn't recognised
    int templateIndex = -1; // the number that a section's slide is to show; 0 = none
    int fontGroupIndex = -1;
    int skinTemplateId = -1;
    QString skinTemplateFile; // local paths; see KxFullBeautifyController::templateFile
    QString layoutTemplateFile;
    std::optional<ShapePairing> pairing;
    std::optional<FeatureResult> features;
    Timing timing;

private:
    const int m_slideIndex;
    std::array<Status, 4> m_statuses{NoCommand, NoCommand, NoCommand, NoCommand};
    QStringList m_pendingIds;
    bool m_waitsForIds = false;
};

// The slide's units are named after the slide with this id from now on.
void rebaseUnitKeys(CommandResult::ShapePairing& pairing, int slideId);
