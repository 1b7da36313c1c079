// Gives slides the animations that scene pages offer: each is a file whose first slide shows it. One assistant works for
// one page, and by the page's model; see kaniassfactory.h.
#pragma once

#include "host/base/result.h"
#include "zenpando/beautify/apply/kedittransactionscope.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/effects/animation/engine/structure_codes.h"

#include <QJsonObject>
#include <QObject>
#include <QPointer>

class KDownloadTask;

class KAniAssBase : public QObject
{
    Q_OBJECT

public:
    ~KAniAssBase() override; // gives a download up

    void setDiagramId(const QString& id) { m_diagramId = id; }

    // At once when the file is here, which is the answer then. Else once it has come, to the same slide, and `applyed`
    // tells the end. A new request takes the place of one that still waits.
    HRESULT downloadAndApply(int id, const QString& url, const QString& key, const QString& md5, _Slide& slide);

    // All or nothing, each a step of its own. The key opens a protected file.
    virtual HRESULT applyAnimation(int id, const QString& path, const QString& key, _Slide& slide) = 0;
    virtual HRESULT cleanAnimation(_Slide& slide) = 0;
    virtual bool isAnimated(_Slide& slide) const = 0; // wherever the animation comes from
    // What the slide lacks, so that pages leave out the animations which need it.
    virtual HRESULT getExtFilter(_Slide& slide, QJsonObject& filter);

signals:
    void applyed(int id, bool ok, const QString& message);

protected:
    const QString& diagramId() const { return m_diagramId; }

    // A file with an animation, open as long as this lives.
    class Demo
    {
    public:
        Demo(const QString& path, const QString& key);
        bool isValid() const { return slide && kind != noAnimationClass; }

    private:
        KEditTransactionScope m_file;

    public:
        _Slide* slide;
        AnimationClass kind;
    };

    // Runs the edit as a step of that name and shows the result.
    static HRESULT animate(_Slide& slide, const Demo& demo, int id, const std::function<HRESULT()>& edit);
    static HRESULT clean(_Slide& slide, const std::function<HRESULT()>& edit);
    static bool hasEffects(_Slide& slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes);

private:
    struct Request {
        int id = 0;
        QString path;
        QString key;
        SlideReference slide;
    };
    void end(const QString& problem);
    void onDownloaded();
    void giveUp();

    QString m_diagramId;
    Request m_request;
    QPointer<KDownloadTask> m_download;
};
