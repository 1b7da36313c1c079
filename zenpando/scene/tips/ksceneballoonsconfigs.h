// How often tips about scenes may come. The service sets the limits, for each type of model and for all together; what
// was shown this week and today is kept in the settings. Without limits for a type it has no tips.
#pragma once

#include <QMap>
#include <QObject>
#include <QPointer>

#include <functional>

class KxRunnerBase;
class QNetworkAccessManager;

class KSceneBalloonsConfigs : public QObject
{
    Q_OBJECT

public:
    explicit KSceneBalloonsConfigs(QObject* parent = nullptr);

    // Asks for the limits when nobody has yet. Runs `then` once they are known, at once if they are; never when the
    // service can't be reached: then the next call asks again.
    void whenKnown(QObject* asker, const std::function<void()>& then);
    bool canShowTip(const QString& modelType); // counts the tip that it allows

    // Brings the button for new slides to the slide, from 1, and clicks it. The two texts tell its command what a tip
    // was about; both empty: it just adds a slide.
    bool triggerSlideSmartWidget(int slideIndex, const QString& modelType, const QString& action);

    void readLimits(const QByteArray& answer);

private:
    struct Counts {
        int week = 0;
        int day = 0;
        int process = 0;
    };
    struct Record {
        Counts most;
        Counts shown;

        bool hasRoom() const;
        void count();
    };

    void loadCounts();
    void saveCounts() const;

    QMap<QString, Record> m_records;
    QNetworkAccessManager* m_network;
    QPointer<KxRunnerBase> m_question;
    bool m_areCountsLoaded = false;
};
