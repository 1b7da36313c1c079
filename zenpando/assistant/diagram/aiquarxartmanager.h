// The forms of hierarchies come with an add-on, or lie beside the program.
#pragma once

#include <QObject>
#include <QPointer>
#include <QVector>

#include <functional>

class KPlugin;

namespace ai_text_to_smartart
{

struct HierarchyForm {
    int key; // as the application numbers them
    const char* name;
    const char* icon; // on the server
};
const std::vector<HierarchyForm>& hierarchyForms(); // in the order in which they are offered

enum class FormsState { Unknown = 0, Failed = 1, Loaded = 2, Missing = 3 }; // of the add-on

class AiQuarxArtManager : public QObject
{
    Q_OBJECT

public:
    static AiQuarxArtManager* instance(); // null once the application has ended

    // Told whether the form can be used, now or when the add-on has come; not after the asker has gone.
    using Answer = std::function<void(FormsState state, bool ok)>;
    void request(int key, QObject* asker, const Answer& answer);
    void startLoad();

private:
    explicit AiQuarxArtManager(QObject* parent);
    void setState(FormsState state);
    QString resourceDir() const; // empty without the forms
    bool layoutDataExists(int key) const;

    struct Waiting {
        int key;
        QPointer<QObject> asker;
        Answer answer;
    };
    QPointer<KPlugin> m_plugin;
    QVector<Waiting> m_waiting; // one for each key
    FormsState m_state = FormsState::Unknown;
};

} // namespace ai_text_to_smartart
