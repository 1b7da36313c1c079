// Of the add-on library "kpomracore": questions by name, the feature pane, what of the resources is used.
#pragma once

#include <QString>
#include <QVariantMap>
#include <QVector>

class KMainWindow;
class KTemplatePreviewWidget;
class QWidget;
class Shape;
class _Presentation;

class IFeaturePane
{
public:
    virtual ~IFeaturePane() = default;
    virtual bool isAvailable(int = 0) const { return false; }
    virtual bool open(KMainWindow*, const QVariantMap&) { return false; }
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
    virtual bool userOption(const QString& name) const; // false for an unknown one
    virtual void setUserOption(const QString& name, bool on); // stored
    virtual KTemplatePreviewWidget* createWidget(QWidget* parent, const QString& className); // null for other classes
    virtual IFeaturePane* featurePane() { return &m_featurePane; }
    virtual IResourceUse* resourceUse() { return &m_resourceUse; }
    virtual bool isResourceShape(const Shape&) const { return false; } // a part of something that this library made

private:
    IFeaturePane m_featurePane;
    IResourceUse m_resourceUse;
};

IKPomraCore* pomraCore();
