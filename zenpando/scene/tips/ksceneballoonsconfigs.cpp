/*
 * Decides whether a tip balloon may be shown, and clicks the smart widget at a slide on its
 * behalf. whenKnown fetches the limits for each model type, and one for "total", from the server.
 * canShowTip measures them against what was shown in this process, day and week, and keeps the day
 * and week counts in the settings. The limits must be there first, since a type without a record
 * is refused.
 */
#include "zenpando/scene/tips/ksceneballoonsconfigs.h"

#include "host/runtime/language.h"
#include "host/runtime/settings.h"
#include "host/shell/kcommand.h"
#include "host/shell/quickhelp.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/scene/tips/slide_smart_widget.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDate>
#include <QJsonObject>
#include <QNetworkAccessManager>

namespace
{

constexpr int timeoutMs = 10000;
const QString total = QStringLiteral("total");
const QString weekKey = QStringLiteral("weekly");
const QString dayKey = QStringLiteral("daily");

class LimitsRunner : public KxRunnerBase
{
public:
    using KxRunnerBase::KxRunnerBase;
    void ask(QNetworkAccessManager* manager)
    {
        get(manager, getDomainUrlWithPath("pomraapiquarx", "/beautify/scene/v1/tips"), timeoutMs);
    }
};

class BalloonsSettings : public ovrt::KPluginsSettings
{
public:
    BalloonsSettings()
    {
        beginGroup(getModuleAppTag());
        beginGroup("sceneballoons");
    }
};

QString today()
{
    return QDate::currentDate().toString(Qt::ISODate);
}

// Names the week by the date of its Monday. Qt counts Monday as 1 and Sunday as 7, so a Wednesday
// goes back 1 - 3 = -2 days and a Sunday -6.
QString monday()
{
    const QDate date = QDate::currentDate();
    return date.addDays(1 - date.dayOfWeek()).toString(Qt::ISODate);
}

} // namespace

KSceneBalloonsConfigs* ZenPandoManager::getSceneBalloonsConfigs()
{
    return service<KSceneBalloonsConfigs>([] { return new KSceneBalloonsConfigs; });
}

KSceneBalloonsConfigs::KSceneBalloonsConfigs(QObject* parent)
    : QObject(parent)
    , m_network(new QNetworkAccessManager(this))
{
}

// The limits are numbers of tips allowed: with a daily limit of 2, the third tip of a day is
// refused, and a limit of 0 refuses them all.
bool KSceneBalloonsConfigs::Record::hasRoom() const
{
    return shown.process < most.process && shown.day < most.day && shown.week < most.week;
}

void KSceneBalloonsConfigs::Record::count()
{
    ++shown.process;
    ++shown.day;
    ++shown.week;
}

// Calls then at once when limits are known, otherwise after the answer. A caller that comes while
// a question is under way is dropped and its then is not called.
void KSceneBalloonsConfigs::whenKnown(QObject* asker, const std::function<void()>& then)
{
    if (!m_records.isEmpty())
        return then();
    if (m_question) // the next time will do
        return;
    auto* runner = new LimitsRunner(this);
    m_question = runner;
    // The asker is held by a QPointer, because it may be destroyed before the answer comes; then()
    // is skipped in that case, but the limits are still kept.
    connect(runner, &KxRunnerBase::done, this,
            [this, runner, then, asker = QPointer(asker)](BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer) {
                runner->release();
                // Cleared after a failure too, so that a later call can ask again.
                m_question = nullptr;
                if (result == BEAUTIFYDOCUMENT::RunnerResult::Success)
                    readLimits(answer.toJson());
                if (asker && !m_records.isEmpty())
                    then();
            });
    runner->ask(m_network);
}

void KSceneBalloonsConfigs::readLimits(const QByteArray& answer)
{
    const QJsonObject reply = QJsonDocument::fromJson(answer).object();
    if (reply["result"] != "ok")
        return;
    const QJsonObject data = reply["data"].toObject();
    for (auto entry = data.begin(); entry != data.end(); ++entry) {
        const QJsonObject limits = entry->toObject();
        // An entry that lacks one of the three numbers is skipped whole, which leaves its type
        // without tips. A record that already exists keeps its limits and counts.
        const bool isComplete = limits["weekly"].isDouble() && limits["daily"].isDouble() && limits["process"].isDouble();
        if (isComplete && !m_records.contains(entry.key()))
            m_records.insert(entry.key(),
                             {{limits["weekly"].toInt(), limits["daily"].toInt(), limits["process"].toInt()}, {}});
    }
}

void KSceneBalloonsConfigs::loadCounts()
{
    // Read only once, as the counts in memory are the newer ones afterwards. The records must
    // exist by then, because the loop below fills only those it finds.
    if (std::exchange(m_areCountsLoaded, true))
        return;
    const BalloonsSettings settings;
    // Another Monday means the stored counts are from another week, so all of them start from 0.
    if (settings.value(weekKey) != monday())
        return;
    const bool isSameDay = settings.value(dayKey) == today();
    for (auto record = m_records.begin(); record != m_records.end(); ++record) {
        // "5,2" means five this week and two today; "5" alone gives 0 for the day. On a later day
        // of the same week only the first number counts.
        const QStringList counts = settings.value(record.key()).toString().split(',');
        record->shown.week = counts.value(0).toInt();
        record->shown.day = isSameDay ? counts.value(1).toInt() : 0;
    }
}

void KSceneBalloonsConfigs::saveCounts() const
{
    BalloonsSettings settings;
    settings.setValue(weekKey, monday());
    settings.setValue(dayKey, today());
    for (auto record = m_records.begin(); record != m_records.end(); ++record) {
        const QString week = QString::number(record->shown.week);
        // Types not shown this week lose their entry, so old counts do not linger under the new
        // week's date. The process count is not stored and starts at 0 in each run.
        if (record->shown.week == 0)
            settings.remove(record.key());
        else
            settings.setValue(record.key(),
                              record->shown.day == 0 ? week : week + ',' + QString::number(record->shown.day));
    }
}

// A yes already counts the tip as shown, for its type and for the total, and saves it. Call this
// only when the tip is about to appear, not as a mere question.
bool KSceneBalloonsConfigs::canShowTip(const QString& modelType)
{
    const auto own = m_records.find(modelType);
    if (own == m_records.end())
        return false;
    loadCounts();
    const auto all = m_records.find(total);
    // The total may be missing from the server's answer; then the type's own limits decide alone.
    if (!own->hasRoom() || (all != m_records.end() && !all->hasRoom()))
        return false;
    own->count();
    if (all != m_records.end())
        all->count();
    saveCounts();
    return true;
}

bool KSceneBalloonsConfigs::triggerSlideSmartWidget(int slideIndex, const QString& modelType, const QString& action)
{
    KQuickHelpShadowButton* button = nullptr;
    KxPandoSlideSmartWidget* widget = nullptr;
    if (!showSmartWidgetAtSlide(slideIndex, &button, &widget))
        return false;
    // Held by a QPointer because the click may destroy the command; the test after the click
    // relies on it.
    const QPointer<KCommand> command = button->getDefaultCommand();
    if (!command)
        return false;
    const bool isTip = !modelType.isEmpty() || !action.isEmpty();
    // The properties are there only during the click, for whatever the command runs to read. They
    // are reset afterwards, so that a later click by the user does not pass for a tip.
    if (isTip) {
        command->setProperty("modelType", modelType);
        command->setProperty("isTip", true);
    }
    button->click();
    if (isTip && command) {
        command->setProperty("modelType", QString());
        command->setProperty("isTip", false);
    }
    return true;
}
