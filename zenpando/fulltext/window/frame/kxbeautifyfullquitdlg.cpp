/*
 * Fills a two-button question, apply and quit or just quit, and adds a feedback button to its
 * title bar. That button only hands an address to the given function, so the owner decides how to
 * open it, and the question stays open.
 */
#include "zenpando/fulltext/window/frame/kxbeautifyfullquitdlg.h"

#include "host/runtime/addresses.h"
#include "host/runtime/appinfo.h"
#include "host/runtime/kdcinfoc.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/fulltext/window/frame/kxbeautifyfullcommondialog.h"
#include "zenpando/web/utils/service_urls.h"

#include <QUrl>

namespace
{

QString feedbackAddress()
{
    return getDomainUrlWithPath("get", "/feedback/pc") +
           "?product_name=" + QUrl::toPercentEncoding(QStringLiteral("AI全文美化")) +
           "&app_type=client&app_name=pando&app_version=" + KDcInfoCDetail::getVersion() +
           "&app_dist=" + KDcInfoCDetail::getMC() + "&app_hdid=" + KDcInfoCDetail::getHdid() + "&tofeedback=true";
}

} // namespace

KxBeautifyFullQuitDlg::KxBeautifyFullQuitDlg(QWidget* parent, std::function<void(const QString&)> feedback)
    : KLiteContentDlg(parent)
{
    using Frame = KxBeautifyFullCommonDialog;
    // The texts are looked up in the translation context of the frame, not of this class.
    setTitle(Frame::tr("Apply beautification?"));
    setContent(Frame::tr("The beautification has not been completed, apply?"));
    setButtonTexts(Frame::tr("Apply and Quit"), Frame::tr("Quit"));
    button(FirstButton)->setProperty("qtspyName", "quitdlg_use");
    button(SecondButton)->setProperty("qtspyName", "quitdlg_quit");

    auto* ask = new KLiteButton(this);
    ask->setIcon(KDrawHelper::loadIcon("tpresource_feedback"));
    ask->setIconSize({scaled(16), scaled(16)});
    ask->setToolTip(Frame::tr("Feedback"));
    ask->setProperty("qtspyName", "feedback");
    connect(ask, &QAbstractButton::clicked, this, [feedback = std::move(feedback)] {
        const QString address = feedbackAddress();
        // Calling an empty std::function would throw, and an address that the check refuses is
        // dropped silently.
        if (feedback && ovrt::ovsafe::KProcess::checkUrl(address))
            feedback(address);
    });
    addTitleButton(ask);
}
