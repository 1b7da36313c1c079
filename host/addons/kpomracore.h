// Of the add-on library "kpomracore": questions by name, the feature pane, what of the resources is used.
#pragma once

#include <QString>
#include <QVariantMap>
#include <QVector>

class KLoadingToast;
class KMainWindow;
class KTemplatePreviewWidget;
class KxView;
class QWidget;
class Shape;
class _Presentation;

// The pane "PomraTpFeature" of a main window.
class IFeaturePane
{
public:
    virtual ~IFeaturePane() = default;
    virtual bool isAvailable(int = 0) const; // are there related diagrams?
    virtual void prepare(KMainWindow*) {}
    virtual void takeClosing(QWidget*) {} // a small window of the add-on that closes; it still deletes itself
    // "targetid" names the feature, all else is for that; false for an unknown one.
    virtual bool open(KMainWindow* window, const QVariantMap& parameters);
};

struct ResourceUse {
    quint32 presentation;
    int kind;
    QString id;
    int number;
};

class IResourceUse
{
public:
    virtual ~IResourceUse() = default;
    virtual void record(const _Presentation& presentation, int kind, const QString& id, int number);
    const QVector<ResourceUse>& records() const { return m_records; }

private:
    QVector<ResourceUse> m_records;
};

class IKPomraCore
{
public:
    virtual ~IKPomraCore() = default;

    // "isPandoPlaying" → {"result"}; "isDocumentReadOnly" → {"isReadOnly"}; an unknown name → {}.
    // "canShowChangeTheme" and "showChangeTheme" are about the pane "tpCmdId", and answer under their own names.
    virtual QVariantMap call(const QString& name, const QVariantMap& arguments);
    virtual bool userOption(const QString& name) const;                                      // false for an unknown one
    virtual void setUserOption(const QString& name, bool on);                                // stored
    virtual KTemplatePreviewWidget* createWidget(QWidget* parent, const QString& className); // null for other classes
    // A large picture of what a page offers, beside its popup. It takes no focus.
    virtual KTemplatePreviewWidget* previewWindow(QWidget* parent)
    {
        return createWidget(parent, "KTemplatePreviewWidget");
    }
    virtual IFeaturePane* featurePane() { return &m_featurePane; }
    virtual IResourceUse* resourceUse() { return &m_resourceUse; }
    virtual bool isResourceShape(const Shape&) const { return false; } // a part of something that this library made
    virtual bool isPictureSet(const Shape&) const { return false; }    // a group of two that this library made
    virtual bool isChart(const Shape& shape) const;
    virtual bool isBeingTyped(const Shape& shape) const; // it has the caret
    virtual void setWindowState(KMainWindow*, bool) {}
    virtual void holdPreview(KMainWindow*, bool) {} // while a preview is taken back the window keeps its state
    virtual int pictureState(const KMainWindow*) const { return 0; } // what the selected picture was given: 2 to 9

    virtual int kindOfModel(const QString&) const { return 0; } // how pictures of such a model are worked on: 5 to 7

    // Over the slide of the view. An empty text for a failure gives the usual one. The caller shows and closes it.
    virtual KLoadingToast* loadingToast(const QString& text, const QString& failure, KxView* view);

private:
    IFeaturePane m_featurePane;
    IResourceUse m_resourceUse;
};

IKPomraCore* pomraCore();
