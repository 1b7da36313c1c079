/*
 * Shows the tiles as one row of fixed width and has the model filled when the strip comes into
 * view, so a strip nobody opens asks for no list.
 */
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplategalleryinline.h"

#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplateinlinecommand.h"
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplatemodel.h"

KDododIvedodOnlineTemplateGalleryInline::KDododIvedodOnlineTemplateGalleryInline(
    KDododIvedodOnlineTemplateInlineCommand& command, QWidget* parent)
    : KGalleryInline(command, parent)
{
    setColumns(KDododIvedodOnlineTemplateModel::TileCount);
    setFixedWidth(sizeHint().width());
}

void KDododIvedodOnlineTemplateGalleryInline::setButtonState(bool enabled)
{
    setButtonsEnabled(enabled);
}

void KDododIvedodOnlineTemplateGalleryInline::showEvent(QShowEvent* event)
{
    KGalleryInline::showEvent(event);
    // Showing the strip again costs nothing, as fill() returns at once after its first run.
    if (auto* designs = qobject_cast<KDododIvedodOnlineTemplateModel*>(command() ? command()->model() : nullptr))
        designs->fill();
}
