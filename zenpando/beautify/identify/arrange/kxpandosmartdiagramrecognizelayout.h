// The other arrangements of the diagram on one slide: their list, their pictures, and applying one. It is of no more
// use once the slide has changed: then it paints nothing and applies nothing. UI thread.
#pragma once

#include "zenpando/beautify/identify/arrange/diagramoperate.h"
#include "zenpando/beautify/identify/arrange/layoutfinished.h"

#include "host/base/result.h"

class KxSmartDiagramRecognizeData;

class KxPandoSmartDiagramRecognizeLayout : public QObject
{
    Q_OBJECT

public:
    // For that many items; 0: for one to six. Null without a diagram, for one of an old template, and without room.
    static KxPandoSmartDiagramRecognizeLayout* createRecognizeLayout(_Slide& slide, QObject* parent,
                                                                     size_t itemCount = 0);
    ~KxPandoSmartDiagramRecognizeLayout() override;

    const identify::layout::Schemes& schemes() const { return m_schemes; } // fewer items first, then larger ones
    size_t itemCount() const { return m_diagram.sections.size(); }
    QString currentScheme() const; // the first of the form that the diagram has; or empty
    bool isFor(const _Slide& slide) const;

    bool addListener(std::unique_ptr<LayoutFinished> listener); // false: it has one for the same purpose
    void markTags();                                            // the listeners get all pictures, then one end

    // One step of the user's list; a failure leaves nothing. The diagram's shapes have tags afterwards.
    HRESULT applyScheme(const QString& name);

signals:
    void finished(); // of a listener

private:
    KxPandoSmartDiagramRecognizeLayout(identify::diagram::Diagram diagram, QObject* parent);
    void onFinished(const QString& name);
    void onEnded();
    void onRecognizeDataDestroyed();

    identify::diagram::Diagram m_diagram;
    identify::layout::Schemes m_schemes;
    std::unique_ptr<identify::exten::DiagramOperate> m_operate;
    std::vector<std::unique_ptr<LayoutFinished>> m_listeners;
    bool m_endIsDue = false;
};

// The last few that were made, for pages that ask again. It owns none; they leave when they die or lose their use,
// as after any undo.
class KxPandoSmartDiagramRecognizeLayoutCache
{
public:
    static void add(KxPandoSmartDiagramRecognizeLayout* layout);
    static KxPandoSmartDiagramRecognizeLayout* find(const _Slide& slide);
    static void remove(KxPandoSmartDiagramRecognizeLayout* layout);
};

// What the identification has found on the slide, else what its tags tell, else what it finds now: nothing, maybe. Null
// for a slide that is gone.
KxSmartDiagramRecognizeData* getOrRecognizeSlide(_Slide& slide);

// Can the items change places? Also true for diagrams of old templates. Strict: recognised
// diagrams count when their items are built alike; else they never do.
bool hasUniformItems(_Slide& slide, bool strict);
bool currentSlideHasUniformItems(bool strict);
