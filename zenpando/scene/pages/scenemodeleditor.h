// How "Edit Design" opens a model that has no page among the scene pages. Who brings one puts a static item beside it:
//
//     const SceneModelEditor editor("placingPicture", SceneModelEditor::Command, "AdjustCollage");
#pragma once

#include "zenpando/core/keyeditems.h"

class SceneModelEditor
{
public:
    enum Kind {
        Command, // of the main window, by its name
        Page     // below the page server; its page API is registered under the model's key
    };

    SceneModelEditor(const char* modelType, Kind kind, const char* target)
        : kind(kind)
        , target(QString::fromLatin1(target))
    {
        KeyedItems<SceneModelEditor>::enter(modelType, this);
    }
    static const SceneModelEditor* find(const QString& modelType) { return KeyedItems<SceneModelEditor>::find(modelType); }

    const Kind kind;
    const QString target;
};
