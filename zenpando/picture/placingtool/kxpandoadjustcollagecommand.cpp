/*
 * Offers a command for a selected collage picture and opens the adjusting tool on its collage.
 * update() and trigger() each ask selectedCollage() anew, so no selection is stored between them.
 * An empty key means that no collage is selected.
 */
#include "zenpando/picture/placingtool/kxpandoadjustcollagecommand.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/picture/collage/kplacingpicturescontext.h"
#include "zenpando/picture/placingtool/kxplacingpicturesscreenshottool.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoAdjustCollageCommand, KxMainWindow> item("KxPandoAdjustCollageCommand");
const SceneModel model("placingPicture", {.editor = "AdjustCollage"});

// Of the first selected picture that is in one of two or more.
QString selectedCollage()
{
    _Slide* slide = getActiveViewSlide();
    // Without a slide the loop gets an empty list and the key stays empty. A picture that is alone
    // in its collage is passed over, as the tool refuses fewer than two.
    for (drawing::AbstractShape* shape :
         slide ? collectRangeShapes(getSelectionShapeRange(), Collect::Leaves) : DrawingShapes())
        if (const QString key = readPlacingInfo(*getApiShape(shape));
            !key.isEmpty() && collectCollagePictures(*slide, key).size() > 1)
            return key;
    return {};
}

} // namespace

KxPandoAdjustCollageCommand::KxPandoAdjustCollageCommand(KMainWindow* window, QObject* parent)
    : KCommand(window, parent)
{
    setVisible(false);
}

void KxPandoAdjustCollageCommand::update()
{
    const bool fits = !selectedCollage().isEmpty();
    setVisible(fits);
    // In a presentation that can't be edited the command is visible but disabled. editFlag() is
    // asked only after a collage was found, which takes an active slide.
    setEnabled(fits && getActivePresentation()->editFlag() != 0);
}

QString KxPandoAdjustCollageCommand::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate",
                           "Adjust the collage: swap its pictures and move the borders between them");
}

void KxPandoAdjustCollageCommand::trigger()
{
    if (IKView* view = getActiveView())
        KxPlacingPicturesScreenShotTool::open(view->view(), selectedCollage());
    KCommand::trigger();
}
