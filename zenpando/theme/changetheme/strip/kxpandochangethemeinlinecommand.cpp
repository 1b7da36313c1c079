/*
 * Puts the strip of themes in the ribbon and shows one shared preview for both the strip and its
 * drop-down page. The model belongs to the command, and the strips made here only signal to it:
 * the first showing asks for the list, a hover comes back through the model, and a click goes to
 * the tile. Hovers from the strip and from the page meet in showHoverPreview, which makes the
 * preview window when it is first needed and then moves it about.
 */
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinecommand.h"

#include "host/addons/kpomracore.h"
#include "host/addons/ktemplatepreviewwidget.h"
#include "host/runtime/configvalues.h"
#include "host/runtime/folders.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/theme/changetheme/pageapi/changethemesettingsstore.h"
#include "zenpando/theme/changetheme/strip/kxpandochangethemegalleryinline.h"
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinemodel.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/host_access.h"

#include <QRegularExpression>

namespace
{

const KCommandFactoryItem<KxPandoChangeThemeInlineCommand, KxMainWindow> item("KxPandoChangeThemeInlineCommand");

// Empty unless the id is a number and the last address ends as that of a picture: both come from outside.
QString localImagePath(const QString& id, const QString& urls)
{
    // For id 123 and addresses ending in "a.png,b.jpg" the name is 123.jpg. An address with a
    // query after the ending, or an ending in capitals, does not match. The folder is made only
    // after the name has passed.
    static const QRegularExpression plain(QRegularExpression::anchoredPattern("[0-9]{1,20}\\.(jpe?g|png)"));
    const QString name = id + '.' + urls.section('.', -1);
    const QString folder = ovrt::dirs::zavuriData() + "/zenpando/template_hover/";
    return plain.match(name).hasMatch() && makePrivateFolder(folder) ? folder + name : QString();
}

} // namespace

KxPandoChangeThemeInlineCommand::KxPandoChangeThemeInlineCommand(KMainWindow* window, QObject* parent)
    : KxBeautifyDocumentWebGalleryCommand(window, parent)
    , m_model(new KxPandoChangeThemeInlineModel(*this))
{
    connect(m_model, &KGalleryAbstractModel::indexClicked, this, &KxPandoChangeThemeInlineCommand::onIndexClicked);
}

KGalleryAbstractModel* KxPandoChangeThemeInlineCommand::model() const
{
    return m_model;
}

void KxPandoChangeThemeInlineCommand::update()
{
    // A refused presentation greys the strip out but leaves it in place; only the two conditions
    // below take it away.
    setEnabled(!isThemeChangeRefused(getActivePresentation()));
    setVisible(isMoreThemeTabShown() &&
               !ovrt::oventrycontrol::isEntryNeedHide(QStringLiteral("cmd/tab/KxPandoChangeThemeInline")));
}

QWidget* KxPandoChangeThemeInlineCommand::createInlineWidget(QWidget* parent)
{
    using Strip = KxPandoChangeThemeGalleryInline;
    auto* strip = new Strip(*this, parent);
    connect(strip, &Strip::sigFirstShow, m_model, &KxPandoChangeThemeInlineModel::requestThemeList);
    connect(strip, &Strip::postExtendButtonClickedMsg, m_model,
            &KxPandoChangeThemeInlineModel::onPostextendButtonClickedMsg);
    // The strips share one model, so a hover in one reaches them all. Comparing with the strip's
    // own index keeps the preview from opening beside another strip. The strip is the context, so
    // the connection ends with it.
    connect(m_model, &KGalleryAbstractModel::indexHovered, strip, [this, strip](int index) {
        if (index == strip->hoveredIndex())
            onIndexHovered(index, *strip);
    });
    return strip;
}

void KxPandoChangeThemeInlineCommand::onIndexClicked(int index)
{
    // The preview goes first, as the click may bring up a sign-in or start a change of theme.
    hidePreview();
    if (KxPandoChangeThemeInlineItem* tile = m_model->tile(index))
        tile->clicked();
}

void KxPandoChangeThemeInlineCommand::onIndexHovered(int index, const QWidget& strip)
{
    const KxPandoChangeThemeInlineItem* tile = m_model->tile(index);
    // A tile with nothing to show must still hide the preview, or that of the tile before would
    // stay. No hover is reported for it either.
    if (!tile || tile->status() != KxPandoChangeThemeInlineItem::Status::Ready || tile->previewUrls().isEmpty())
        return hidePreview();
    showHoverPreview(QString::number(tile->resourceId()), tile->previewUrls(), strip, true);
    m_model->onPostItemActStateMsg(index);
}

void KxPandoChangeThemeInlineCommand::onShowHoverPreview(const QVariantMap& args, const QWidget& page)
{
    // A message from the page can arrive after its popup has closed, and the check of visibility
    // keeps it from opening a preview with no page beside it. The type only has to be present.
    if (page.isVisible() && args.contains("id") && args.contains("moban_type") && args.contains("urls"))
        showHoverPreview(args.value("id").toString(), args.value("urls").toString(), page, false);
}

void KxPandoChangeThemeInlineCommand::showHoverPreview(const QString& id, const QString& urls, const QWidget& anchor,
                                                       bool fromStrip)
{
    // The pointer turns null if the main window destroys the preview, and the next hover then
    // makes another. Without the core there is no preview, and the hover passes without effect.
    if (IKPomraCore* core = getPomraCore(); core && !m_preview)
        m_preview = core->createWidget(mainWindow(), QStringLiteral("KTemplatePreviewWidget"));
    if (!m_preview)
        return;
    m_preview->setData({fromStrip ? TemplatePreviewData::Below : TemplatePreviewData::Beside, urls,
                        localImagePath(id, urls), tr("Image Preview"), QSize(scaled(370), scaled(452))});
    m_preview->showNextTo(anchor);
}

void KxPandoChangeThemeInlineCommand::hidePreview()
{
    if (m_preview)
        m_preview->hide();
}
