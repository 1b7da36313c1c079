#include "zenpando/scene/pages/kxscenecommand.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "zenpando/core/jsapifactory.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/slides/kscenebeautifyassistant.h"
#include "zenpando/document/slides/timeline_slides.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/document/units/unit_key.h"
#include "zenpando/scene/pages/kxscenebeautifywebdialog.h"
#include "zenpando/table/emphasis/ktableabstractemphasize.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr QSize insertingSize(960, 640);
constexpr int editingWidth = 360;
constexpr int editingHeight = 680;
const QString otherSlide = QStringLiteral("null");
const QString anyDiagram = QStringLiteral("normal");
const QString selectedTable = QStringLiteral("smartTable");

const KCommandFactoryItem<KxSceneCommand, KxMainWindow> item("KxSceneCommand");

QString modelToInsert(const QString& command) // empty for the one that edits
{
    const SceneModel* model = SceneModel::ofCommand(command);
    return model ? model->type : QString();
}

// Every diagram of a template can be edited as such, also where its kind has no page of its own. Slides without any
// model get the page of slides that go with them, and so do hand-drawn diagrams, unless they are rows of items: the
// others are arranged.
QString pageOfModel(const QString& modelType, const QString& id)
{
    const SceneModel* model = SceneModel::find(modelType);
    if (model && *model->pageOf)
        return model->pageOf;
    if (isAiDiagramId(id) && !(model && model->isAlsoDrawn))
        return otherSlide;
    // A timeline that was copied here has no record on its slide, which its page goes by.
    const bool hasRecord = modelType != QLatin1String("timeline") || hasTimelineType();
    if (hasRecord && jsApiKeys().contains(modelType))
        return modelType;
    const bool isDiagram = id.count('*') == 4;
    return isDiagram && jsApiKeys().contains(anyDiagram) ? anyDiagram : otherSlide;
}

// In a lower corner of the main window, so that the slide stays in sight: the right one, unless it hides more of the
// shape.
QPoint placeBeside(Shape* shape, const QRect& window, const QSize& size)
{
    const QPoint right = window.bottomRight() - QPoint(size.width(), size.height());
    const QPoint left(window.left(), right.y());
    IKView* view = getActiveView();
    if (!shape || !view)
        return right;
    const QRect inView = shapeRectInView(view, shape);
    const QRect seen(view->view().mapToGlobal(inView.topLeft()), inView.size());
    const auto hidden = [&](const QPoint& corner) { return seen.intersected(QRect(corner, size)).width(); };
    return hidden(left) < hidden(right) ? left : right;
}

} // namespace

void KxSceneCommand::update()
{
    const QString modelType = modelToInsert(commandName());
    setVisible(modelType.isEmpty() || jsApiKeys().contains(modelType));
    setEnabled(getActiveViewSlide() && canChangeActivePresentation());
}

void KxSceneCommand::onTriggered()
{
    const QString modelType = modelToInsert(commandName());
    if (modelType.isEmpty())
        editSlide();
    else
        insertModel(modelType);
}

void KxSceneCommand::insertModel(const QString& modelType)
{
    setProperty("diagramID", QString());
    open(modelType, insertingSize, true);
}

void KxSceneCommand::editSlide()
{
    QString modelType;
    QString id;
    Shape* selected = getFirstSelectedShape();
    if (Shape* table = selected ? findEmphasizedTable(*selected) : nullptr) {
        table->select(); // its highlighted row has no design of its own
        selected = table;
    }
    const bool isTable = selected && selected->table();
    const bool isPartOfSlide = KSceneBeautifyAssistant::getSceneSlideType(getCurrentSlide()) !=
                               KSceneBeautifyAssistant::OtherSlide; // covers and the like are edited as a whole
    if (isTable)
        modelType = selectedTable;
    else if (isPartOfSlide || !KSceneBeautifyAssistant::extractModel(selected, &modelType, &id))
        KSceneBeautifyAssistant::extractModel(&modelType, &id);
    setProperty("diagramID", id);
    if (const SceneModel* model = SceneModel::find(modelType); model && *model->editor) {
        if (KCommand* command = findHostCommand(model->editor))
            command->trigger();
        return;
    }
    const int room = int(mainWindow()->height() / KQUARXStyle::dpi());
    open(pageOfModel(modelType, id), {editingWidth, qMin(editingHeight, room)}, false);
    if (!m_dialog)
        return;
    m_dialog->move(placeBeside(isTable ? selected : nullptr, mainWindow()->frameGeometry(), m_dialog->size()));
}

void KxSceneCommand::open(const QString& modelType, const QSize& size, bool inserts)
{
    if (m_dialog)
        m_dialog->close();
    setProperty("relatedSlideIndex", getCurrentSlideIndex());
    m_dialog = KxSceneBeautifyWebDialog::show(modelType, scenePageUrl(modelType), size.width(), size.height(),
                                              {{"inserts", inserts}}, this);
}

bool openTippedScene(const KCommand& button)
{
    const SceneModel* model = SceneModel::find(button.property("modelType").toString());
    const QString name = model && *model->command ? model->command : "EditDesign";
    auto* command = button.property("isTip").toBool() ? qobject_cast<KxSceneCommand*>(findHostCommand(name)) : nullptr;
    if (!command)
        return false;
    command->trigger();
    return true;
}
