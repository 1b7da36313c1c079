/*
 * Tells askers whether the layout file of a hierarchy form can be used, loading the "quarxart"
 * add-on on first need. A request is answered at once when the state is known, and otherwise is
 * kept in m_waiting until setState() answers it. Whether a form is usable depends on its file and
 * not on the state: forms that lie beside the program can be used even if the add-on failed or is
 * missing.
 */
#include "zenpando/assistant/diagram/aiquarxartmanager.h"

#include "host/addons/kpluginmanager.h"
#include "host/runtime/folders.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <algorithm>

namespace ai_text_to_smartart
{

namespace
{

// An empty name marks an unknown key, and request() refuses such keys by it.
QString nameOf(int key)
{
    const std::vector<HierarchyForm>& forms = hierarchyForms();
    const auto form =
        std::find_if(forms.begin(), forms.end(), [key](const HierarchyForm& one) { return one.key == key; });
    return form == forms.end() ? QString() : QString::fromLatin1(form->name);
}

} // namespace

const std::vector<HierarchyForm>& hierarchyForms()
{
    // Built once and never changed, so references to the list and its strings stay valid. The keys
    // are not sorted; look a form up by searching, not by position.
    static const std::vector<HierarchyForm> forms{
        {82, "orgChart1", "/60/68/4888/sa-gallery-orgChart1.svg"},
        {49, "hierarchy1", "/60/68/4881/sa-gallery-hierarchy1.svg"},
        {50, "hierarchy2", "/60/68/4882/sa-gallery-hierarchy2.svg"},
        {61, "HorizontalMultiLevelHierarchy",
         "/resources/60/68/4885/sa-gallery-HorizontalMultiLevelHierarchy.svg"}, // the server has it so
        {51, "hierarchy3", "/60/68/4883/sa-gallery-hierarchy3.svg"},
        {52, "hierarchy4", "/60/68/4884/sa-gallery-hierarchy4.svg"},
        {72, "LinedList", "/60/68/4886/sa-gallery-LinedList.svg"},
        {80, "NameandTitleOrganizationalChart", "/60/68/4887/sa-gallery-NameandTitleOrganizationalChart.svg"},
    };
    return forms;
}

AiQuarxArtManager* AiQuarxArtManager::instance()
{
    // The application owns the manager and deletes it; the QPointer then turns null, and no second
    // manager is made.
    static const QPointer<AiQuarxArtManager> manager(new AiQuarxArtManager(QCoreApplication::instance()));
    return manager;
}

AiQuarxArtManager::AiQuarxArtManager(QObject* parent)
    : QObject(parent)
{
}

void AiQuarxArtManager::request(int key, QObject* asker, const Answer& answer)
{
    if (nameOf(key).isEmpty())
        return answer(m_state, false);
    if (m_state == FormsState::Unknown)
        startLoad();
    // Tested again because startLoad() may have settled the state within the call, as when the
    // add-on is missing or already loaded.
    if (m_state != FormsState::Unknown)
        return answer(m_state, layoutDataExists(key));
    // A later request for the same key takes the place of the earlier one, whose answer is then
    // never called.
    m_waiting.erase(
        std::remove_if(m_waiting.begin(), m_waiting.end(), [key](const Waiting& one) { return one.key == key; }),
        m_waiting.end());
    m_waiting.append({key, asker, answer});
}

void AiQuarxArtManager::startLoad()
{
    // The add-on is looked up and connected once, so another startLoad() does not connect the
    // signals twice.
    if (!m_plugin) {
        KPluginManager* plugins = KPluginManager::getInstance();
        m_plugin = plugins ? plugins->getPlugin(QStringLiteral("quarxart")) : nullptr;
        if (!m_plugin)
            return setState(FormsState::Missing);
        connect(m_plugin, &KPlugin::loadSuccess, this, [this] { setState(FormsState::Loaded); });
        connect(m_plugin, &KPlugin::loadFailed, this, [this] { setState(FormsState::Failed); });
    }
    if (m_plugin->load(0, 1) == KPlugin::Loaded)
        setState(FormsState::Loaded);
}

void AiQuarxArtManager::setState(FormsState state)
{
    m_state = state;
    // The list is taken out before the answers run, since an answer may call request() and change
    // m_waiting during the loop. Each asker is tested just before its turn, because an earlier
    // answer may have deleted it.
    const QVector<Waiting> waiting = std::exchange(m_waiting, {});
    for (const Waiting& one : waiting)
        if (one.asker)
            one.answer(state, layoutDataExists(one.key));
}

QString AiQuarxArtManager::resourceDir() const
{
    const bool isLoaded = m_plugin && m_plugin->state() == KPlugin::Loaded;
    const QString folder = isLoaded ? m_plugin->localPath() : ovrt::dirs::frameworks() + QStringLiteral("/quarxart");
    // The folder counts only if it holds smartarts_res.xml. The add-on's own folder is used only
    // while it is loaded.
    return QFileInfo::exists(folder + QStringLiteral("/smartarts_res.xml")) ? folder : QString();
}

bool AiQuarxArtManager::layoutDataExists(int key) const
{
    const QString folder = resourceDir();
    // Key 82, for example, needs data/orgChart1.xml in that folder.
    return !folder.isEmpty() && QFileInfo::exists(folder + "/data/" + nameOf(key) + ".xml");
}

} // namespace ai_text_to_smartart
