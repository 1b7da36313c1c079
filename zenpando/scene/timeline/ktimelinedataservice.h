// Timelines run over one slide or several. Inserts them, changes their style, number of events, colours and emphasis, and
// shows how a choice would look. One for the module: ZenPandoManager::getTimelineDataService.
//
// A change is told with "timeLineChanged" in the end, whatever way it takes; a preview that can't be made ends as a
// failed download or apply.
#pragma once

#include "zenpando/beautify/newslide/newslideplace.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"
#include "zenpando/scene/pages/kscenecolorschemetool.h"

#include "host/base/result.h"

#include <QSize>

struct TimelineChoice {
    // "cat", "tdx", "id", and in "slides" the files: those of the slides, then how an event looks that is emphasised, then
    // how the others look beside it.
    QVariantMap templateInfo;
    QVariantMap files; // what the page knows of them
    QStringList emphasis; // numbers of events, from 1 on the first of these slides
    QString colorId;      // "0": the slide's own; empty: as they come
    QString emphasisStyle; // "1": the look of those files; "0" or empty: none; with the others the events move
    QVariantMap animation; // how: "storageUrl", "md5"

    bool hasEmphasis() const;
};

enum class TimelineChange : int { Template = 1, Color = 2, Emphasis = 3 }; // as pages number them

class KTimelineDataService : public KPandoBeautifyMultiOnlineDataServiceBase, public KSceneColorSchemeTool
{
    Q_OBJECT

public:
    explicit KTimelineDataService(QObject* parent = nullptr);

    // Slides count from 1. The asker is the page API that it is for; only it is told of the end.
    void insertTimeLine(int slideIndex, const TimelineChoice& choice, QObject* asker);
    void changeTimeLine(int slideIndex, const TimelineChoice& choice, TimelineChange change, QObject* asker);
    void requestTimeLinePreview(int slideIndex, const TimelineChoice& choice, const QSize& size, QObject* asker);

    // Of the current slide; empty where it has no timeline. The first also remembers the slide's colours for "0".
    QString getCurrentTimeLineInfo();
    QString getTimeLineItemCount() const;
    QString getMinMaxCount() const;
    QString getTimeLineType() const;
    QStringList getSlideColorScheme(_Slide* slide) const; // as it was remembered

public slots:
    void previewSlide(); // plays what moves

signals:
    void getTimeLinePreview(const QString& json); // "list" of pictures, "colorid", "direction"
    void timeLineGetPreviewProgress(int step);    // 1 asked, 2 building, 3 emphasis or 4 colours, 5 painting
    void timeLineChanged(bool ok);
    void sigNeedSelectDiagram();

protected:
    bool parseTemplateInfo(const QVariantMap& templateInfo) override;
    void onDownloadTemplateData() override;
    bool applyTemplate() override;

private:
    enum class Task { None, Insert, Change, Preview };
    struct Request {
        Task task = Task::None;
        TimelineChoice choice;
        NewSlidePlace place;  // of what is inserted
        SlideReference slide; // that changes
        TimelineChange change = TimelineChange::Template;
        QSize size;
    };

    void begin(const Request& request, QObject* asker);
    void end(bool ok);
    int slideCount() const { return int(m_templateInfoList.size()) - 2; } // the last two files show how events look

    HRESULT insertSlides(_Presentation& presentation, int position);
    bool insertForUser();
    bool changeForUser();
    bool preview();

    HRESULT replaceDiagram(_Slide& slide);
    HRESULT recolor(_Presentation& presentation, int number);
    HRESULT emphasize(_Presentation& presentation, int number, const QStringList& items);
    HRESULT animate(_Slide& slide);

    Request m_request;
    bool m_isEnded = true;
    KMatchTemplateInfo m_animationFile; // of this request; no slide
    QMap<QPair<quint32, int>, QStringList> m_slideColors; // by presentation and slide
};
