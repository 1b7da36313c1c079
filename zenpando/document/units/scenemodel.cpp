/*
 * Keeps one list of all scene models and searches it by type, command or tag. Models enter
 * themselves from their constructor, and each search returns the first that fits, or null. The
 * list holds bare pointers, so a model has to live as long as searches are made.
 */
#include "zenpando/document/units/scenemodel.h"

#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>
#include <vector>

namespace
{

// Static items enter themselves in no known order.
std::vector<const SceneModel*>& models()
{
    // Local to the function, so it is built on first use and is ready for models entered during
    // static initialisation.
    static std::vector<const SceneModel*> all;
    return all;
}

template<class Condition>
const SceneModel* findModel(const Condition& fits)
{
    const auto found = std::ranges::find_if(models(), [&](const SceneModel* model) { return fits(*model); });
    return found == models().end() ? nullptr : *found;
}

} // namespace

void SceneModel::enter() const
{
    models().push_back(this);
}

const SceneModel* SceneModel::find(const QString& modelType)
{
    return findModel([&](const SceneModel& model) { return model.type == modelType; });
}

const SceneModel* SceneModel::ofCommand(const QString& command)
{
    // Models without a command hold an empty one, which an empty question would otherwise match.
    return findModel([&](const SceneModel& model) { return !command.isEmpty() && command == model.command; });
}

const SceneModel* SceneModel::ofTags(const KPandoBeautifyUnit& unit)
{
    return findModel([&](const SceneModel& model) { return model.tag && !unit.tagValue(*model.tag).isEmpty(); });
}

bool SceneModel::isListType(const QString& modelType, Qt::CaseSensitivity letters)
{
    return findModel(
        [&](const SceneModel& model) { return model.isList && modelType.compare(model.type, letters) == 0; });
}
