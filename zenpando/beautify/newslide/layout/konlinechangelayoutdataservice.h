// A slide takes another layout: of an online template, which keeps the user's content, or one of the deck's own. One
// for the module: ZenPandoManager::getOnlineChangeLayoutDataService.
//
// Numbers of slides count from 1, in the active presentation.
#pragma once

#include "host/base/result.h"
#include "zenpando/beautify/newslide/layout/templaterequest.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/slides/slidereference.h"
#include "zenpando/online/templates/kpandobeautifyonlinedataservicebase.h"

#include <QSize>

#include <functional>
#include <memory>

struct LayoutRequest : TemplateRequest {
    bool takesDesign = false; // the template's colours and fonts come along
    bool asNewSlide = false;  // behind the slide, which stays as it is
};

class KOnlineChangeLayoutDataService : public KPandoBeautifyOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KOnlineChangeLayoutDataService(QObject* parent = nullptr);

    // The result comes by signals. E_FAIL: nothing begins, and there is nothing to wait for.
    HRESULT changeOnlineLayout(const LayoutRequest& request);
    // "layoutId", of one of the deck's layouts: for all selected slides, at once.
    HRESULT changeLocalLayout(const TemplateRequest& request);

    // False for several slides, and for one of which nothing has been recognised.
    bool canMatchLayout(int slide) const;
    bool isFetchAllSameSlideTypeLayout(int slide) const; // not for an empty slide
    // Offers stay those for the slide that they were matched with: where the last step has applied one, the next takes
    // its place. On top of each other, each would make the words and pictures smaller that the last one had shrunk.
    HRESULT changeInTurn(_Slide& slide, const std::function<HRESULT()>& change);
    _Slide* offeredSlide(_Slide* slide) const; // as it was before such a step; a copy. Else itself
    void forgetPairs();                        // with that step: what is offered next is for the slide as it is now

    // What layouts are matched by. Whoever asks knows the slide as it is now.
    QVariantList getRelativeSlideBeautifyInfo(int slide);
    QString getSlideRequestId(int slide); // the same for all requests for one slide; empty without it

    // Layouts of all designs are counted, those of the shown page's master are pictured. Without a size: that for the
    // screen type.
    int getMasterLayoutThumbnailCount() const;
    QVariantList getMasterLayoutThumbnails(int screenType, int start, int count, const QSize& size,
                                           bool keepsPageRatio) const;

    void downloadTextUnitTemplate(); // unless it is there

    bool pageHandlesDownloadFailure() const override { return false; }
    int operationCode() override { return 2; }
    QString slideBackgroundColorText() override;

signals:
    void afterChangeLayout();

protected:
    bool parseTemplateInfo(const QVariantMap& info) override;
    bool applyTemplate() override;

    bool m_takesDesign = false;

private:
    HRESULT applyChangeLayout();
    bool isLastChange(const _Slide& slide) const;

    SlideReference m_slide;
    bool m_asNewSlide = false;
    QVariantMap m_infoCollect;
    BEAUTIFYDOCUMENT::RecognitionStore m_recognition; // in force when the layout was chosen

    // The user's units got other names when a layout was applied. Further offers that were matched before still use the
    // former ones.
    SlideReference m_changedSlide;
    quint32 m_changingStep = 0;
    std::unique_ptr<_Presentation> m_former; // the slide before that step
    KMatchTemplateInfo::UnitPairs m_formerPairs;

    QMap<QString, QString> m_requestIds; // by presentation and slide
};
