/*
 * Asks a web service for colour schemes and recolours the presentation with one of them through a
 * KxThemeColorsBeautifyController. requestPostBody() fills the request, parse() keeps the returned
 * records in m_records and applies the first, and showResults() turns records into picture cards.
 * Result numbers are positions in m_records, so apply() and the cards both depend on that list
 * staying as parse() left it. The controller tells its progress and its end by signals, and
 * terminate() cuts these off before it cancels.
 */
#include "zenpando/assistant/deck/colorfunc.h"

#include "host/document/presentation.h"
#include "host/document/slide.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/document/slides/colours/background_colors.h"
#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifycontroller.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QJsonArray>

#include <utility>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int resultCount = 12;
constexpr int platform = 8;
constexpr int light = 1, dark = 3; // of the standard backgrounds

} // namespace

ColorFunc::~ColorFunc() = default;

QString ColorFunc::requestUrl() const
{
    return KPomraUtils::getDomainUrl("pomraapiquarx") + "/proxy/smart-color/api/search/v1/random";
}

void ColorFunc::requestPostBody()
{
    QVariantList colors = param("color").toList();
    const QVariantList styles = param("style").toList();
    // The action key is a substitute only: without "color", an "action_key" of "red" gives
    // color_tags ["red"], but colours that are given leave it unused.
    if (colors.isEmpty() && !param("action_key").isNull())
        colors.append(param("action_key"));
    m_requestBody = {{"platform", platform}, {"hid", KDcInfoCDetail::getHdid()}, {"size", resultCount}};
    // A list without entries leaves its member out of the body instead of sending an empty array.
    if (!colors.isEmpty())
        m_requestBody["color_tags"] = QJsonArray::fromVariantList(colors);
    if (!styles.isEmpty())
        m_requestBody["style_tags"] = QJsonArray::fromVariantList(styles);
    emit request();
}

// An empty string means success; any other is the error text.
QString ColorFunc::parse(const QJsonObject& reply)
{
    if (reply["data"].isNull() || reply["data"].isUndefined())
        return QStringLiteral("data is null");
    m_records = reply["data"]["records"].toArray().toVariantList();
    if (m_records.isEmpty())
        return QStringLiteral("records is empty");
    setResultCount(m_records.size());
    infoCollect().items = m_records;
    return apply(m_resultIds.first()) ? QString() : QStringLiteral("apply failed");
}

// The former result goes first: the working copy is to show the deck as it was before this call.
bool ColorFunc::apply(int index)
{
    if (!beginApply(index))
        return false;
    // The callback runs foreign code that may delete this object or take the presentation away.
    // The pointer is tested first, because presentation() must not be called on a deleted object.
    const QPointer<ColorFunc> self(this);
    invokeCallback(CallState::Abandoned, params());
    if (!self || !presentation())
        return false;

    using Controller = KxThemeColorsBeautifyController;
    m_controller = new Controller(this);
    // All signals are connected before apply() is called, so that one emitted during that call is
    // not lost.
    connect(m_controller, &Controller::slideThemeColorProcessing, this, [this](int done, int total) {
        showProgress(QObject::tr("Changing color (%1/%2 pages)").arg(done).arg(total));
    });
    connect(m_controller, &Controller::themeColorApplied, this, [this, index] { onApplied(index); });
    connect(m_controller, &SchemeController::applyFailed, this,
            [this] { callbackUiRequestFailed(QStringLiteral("apply failed")); });
    connect(m_controller, &SchemeController::applyCancelled, this, &ColorFunc::onBeautifyInterrupted);
    m_controller->setPresentation(presentation());
    m_controller->init();

    const QVariantMap record = m_records[index].toMap();
    QStringList colors;
    // The controller is given the colours with a leading '#': "4472C4" in the record becomes
    // "#4472C4".
    for (const QVariant& color : record["colors"].toList())
        colors.append('#' + color.toString());
    const QVariantMap parameters{{"color", QVariantMap{{"color_scheme", colors}}},
                                 {"method", "ChangeColor"},
                                 {"style", hasDarkGrounds(*presentation()) ? dark : light},
                                 {"smartChangeColor", true},
                                 {"changeTitleColor", false},
                                 {"templateId", record["id"].toInt()},
                                 {"hideApplyWindow", true}};
    return succeeded(m_controller->apply(parameters));
}

void ColorFunc::onApplied(int index)
{
    // The apply is closed first; a click is reported only when an action key started the call.
    finishApply();
    if (!param("action_key").toString().isEmpty())
        reportFunctionClick(index, 1);
}

void ColorFunc::showResults(int defaultId)
{
    const QString folder = KPomraUtils::getDomainUrl("img7filecache") + "/storage/svg/20230626/";
    const auto pictureOf = [&](int id) {
        return folder + QString::number(m_records[id].toMap()["id"].toInt()) + ".svg";
    };
    sendCards(nextCards(pictureOf), localWords({"red", "orange", "yellow", "green", "blue", "purple"}), defaultId);
}

void ColorFunc::terminate()
{
    // The member is emptied first, so a nested call finds nothing to do. The connections are cut
    // before cancelApply(), or applyCancelled would come back as onBeautifyInterrupted().
    if (KxThemeColorsBeautifyController* controller = std::exchange(m_controller, nullptr)) {
        controller->disconnect(this);
        controller->cancelApply();
        controller->deleteLater(); // it may be the one that calls
    }
}
