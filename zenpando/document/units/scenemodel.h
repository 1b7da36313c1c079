// What follows from the model type of a diagram or another object (model_types.h), in one record. Who brings the model
// puts it beside its code:
//
//     const SceneModel timeline("timeline", {.isList = true, .command = "InsertTimeline"});
#pragma once

#include <QString>

class KPandoBeautifyUnit;

struct SceneModelTraits {
    bool isList = false;          // pages can restyle it, and it counts as a smart diagram
    bool isAlsoDrawn = false;     // its page takes hand-drawn ones, too
    const QString* tag = nullptr; // that each of its shapes has

    const char* command = ""; // of the main window: inserts one
    const char* editor = "";  // of the main window: opens for "Edit Design" in place of a page
    const char* page = "";    // its own page, below the page server; else it is one of the scene pages
    const char* pageOf = "";  // the model whose scene page it shares

    const char* tipPicture = "";
    const char* tip = ""; // offers the model beside the slide list; in the context "KxSceneTips"
};

class SceneModel : public SceneModelTraits
{
public:
    SceneModel(const char* modelType, const SceneModelTraits& traits)
        : SceneModelTraits(traits)
        , type(QString::fromLatin1(modelType))
    {
        enter();
    }

    static const SceneModel* find(const QString& modelType);
    static const SceneModel* ofCommand(const QString& command); // null for one that inserts none
    static const SceneModel* ofTags(const KPandoBeautifyUnit& unit);
    static bool isListType(const QString& modelType, Qt::CaseSensitivity letters = Qt::CaseSensitive);

    const QString type;

private:
    void enter() const;
};
