/*
 * Turns the name of a kind into a command and runs its work once on the working copy of a slide.
 * The name gives a type, the type finds the entered item, and the item makes the command. Its
 * owner hands over controller, parameters and slide before apply() runs change() inside a named
 * step, writes status and times into the result and queues the task that reports the end.
 */
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/online/requests/kxrunnertimercontrol.h"

#include <QDateTime>

#include <algorithm>
#include <array>

namespace
{

// In the order of the values of Type, since a type is the index here. Items are looked up under
// this very spelling.
constexpr std::array names{"TidyLayout", "ChangeSkin", "ChangeFont", "ChangeColor"};

} // namespace

int KxFullTextBeautifyCommand::typeFromName(const QString& name)
{
    for (int type = 0; type < typeCount; ++type)
        if (name.compare(QLatin1String(names[type]), Qt::CaseInsensitive) == 0)
            return type;
    return None;
}

QString KxFullTextBeautifyCommand::undoTextOfType(int type)
{
    constexpr auto context = "zenpando_translate";
    switch (type) {
    case TidyLayout:
        return ovrt::kCachedTr(context, "full beautify tidy layout", "ZenPando_FullBeautify_TidyLayout");
    case ChangeSkin:
        return ovrt::kCachedTr(context, "full beautify change skin", "ZenPando_FullBeautify_ChangeSkin");
    case ChangeFont:
        return ovrt::kCachedTr(context, "full beautify change font", "ZenPando_FullBeautify_ChangeFont");
    case ChangeColor:
        return ovrt::kCachedTr(context, "full beautify change color", "ZenPando_FullBeautify_ChangeColor");
    }
    return {};
}

std::unique_ptr<KxFullTextBeautifyCommand> KxFullTextBeautifyCommand::create(const QString& name)
{
    const int type = typeFromName(name);
    // For "changeskin" the lookup goes by names[1], "ChangeSkin", so the registry need not care
    // about the case of the request.
    const FullTextCommandItemBase* item =
        type == None ? nullptr : KeyedItems<FullTextCommandItemBase>::find(QLatin1String(names[type]));
    return item ? item->make() : nullptr;
}

KxFullTextBeautifyCommand::~KxFullTextBeautifyCommand() = default;

void KxFullTextBeautifyCommand::setSlide(_Slide* slide, KSlideRecognizeData* recognition)
{
    m_slide = slide;
    m_slideLife.reset();
    if (slide)
        m_slideLife = slide->presentation().transactionTool().life();
    m_recognition = recognition;
}

_Slide* KxFullTextBeautifyCommand::slide() const
{
    // The life is asked first, because the pointer may dangle once the presentation is gone. After
    // setSlide(nullptr) the life is empty and counts as expired, so the null pointer is not
    // followed.
    return m_slideLife.expired() || m_slide->isFree() ? nullptr : m_slide;
}

void KxFullTextBeautifyCommand::apply(CommandResult& result)
{
    if (m_isStopped || CommandResult::isFinal(result.status(type())))
        return;
    const KxRunnerTimerPauseGuard pause;
    if (m_controller && m_controller->workingCopy())
        m_controller->workingCopy()->takeCopyDuration(&result.timing.copy);
    result.timing.applyStart = QDateTime::currentMSecsSinceEpoch();
    _Slide* target = slide();
    const HRESULT code =
        target ? BEAUTIFYDOCUMENT::inStep(target->presentation(), undoName(), [&] { return change(result); }) : E_FAIL;
    result.timing.applyEnd = QDateTime::currentMSecsSinceEpoch();
    result.setStatus(type(), succeeded(code) ? CommandResult::Applied : CommandResult::Failed);
    // Comes after the status: the slide that hears of the end checks whether its result has ended.
    if (m_controller)
        m_controller->pushTask(std::make_unique<DoFinishedTask>(*this, result), true);
}

std::vector<int> readSortedIntList(const QVariantMap& parameters, const QString& key)
{
    std::vector<int> numbers;
    // A missing key gives an empty list. Of [3, "1", -2, "x", 3] the numbers 3, 1 and 3 stay, and
    // the end is 1, 3.
    for (const QVariant& value : parameters.value(key).toList()) {
        bool isNumber = false;
        if (const int number = value.toInt(&isNumber); isNumber && number >= 0)
            numbers.push_back(number);
    }
    std::ranges::sort(numbers);
    numbers.erase(std::ranges::unique(numbers).begin(), numbers.end());
    return numbers;
}
