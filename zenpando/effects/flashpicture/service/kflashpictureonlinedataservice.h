// The carousel on the current slide: what its page shows and changes, and the templates that make one of the slide's
// pictures. Each edit is one step. One for the module: ZenPandoManager::getFlashPictureOnlineDataService.
#pragma once

#include "zenpando/document/slides/slidereference.h"
#include "zenpando/effects/flashpicture/frames/carousel_room.h"
#include "zenpando/effects/flashpicture/frames/carousel_show.h"
#include "zenpando/online/templates/kpandobeautifymultionlinedataservicebase.h"

#include <functional>

class KFlashPictureOnlineDataService : public KPandoBeautifyMultiOnlineDataServiceBase
{
    Q_OBJECT

public:
    using KPandoBeautifyMultiOnlineDataServiceBase::KPandoBeautifyMultiOnlineDataServiceBase;

    Carousel loadFlashPictures() const; // empty without one
    int detectLayoutType() const;       // which kinds have room: see CarouselRoom::Types
    FlashSettings settings() const;
    bool configStatus() const;

    // These answer whether it was done.
    bool addPictures(const QString& pictureId); // asks for files. With an id the first one takes that picture's place
    bool deletePicture(const QString& pictureId);
    bool changePictures(int source, int destination); // places in the show, from 1
    bool setFlashMode(int mode);
    bool setFlashRate(int rate);
    bool setFlashTimes(int times);
    bool setConfigStatus(bool on); // no edit of the user's

    // The layout's name, the record of the template, and "data" with its file. What follows comes by signals. A preview
    // is shown on the slide until the module's preview ends; it can be kept once it is there.
    bool applyOnlineTemplate(const QString& layout, const QVariantMap& record, const QVariantMap& files,
                             QObject* asker = nullptr);
    bool beginTemplatePreview(const QString& layout, const QVariantMap& record, const QVariantMap& files,
                              QObject* asker = nullptr);
    bool isPreviewShown(const QVariantMap& files) const; // of this template, on the slide that is current

    HRESULT refreshView(); // plays the slide's effects in its view

    bool isBusy() const { return m_isBusy; } // it deletes pictures by itself
    void onShapeAboutToBeDeleted(int shapeId);

signals:
    void applyFlashPictureFinish();     // a template is on the slide
    void showFlashPictureToolBarTips(); // the user deletes a picture of the carousel

protected:
    bool applyTemplate() override;
    bool parseDownloadLists(const QVariantMap& lists) override;
    bool useSignedRequest() override { return m_isPreview; }

private:
    bool request(const QString& layout, const QVariantMap& record, const QVariantMap& files, QObject* asker);
    HRESULT applyTemplateFile(_Slide& slide, _Slide& templateSlide);
    bool edit(const char* context, const char* text, const char* id, const std::function<HRESULT(Carousel&)>& change);

    SlideReference m_target;
    FlashLayout m_layout = FlashLayout::Unknown;
    bool m_isPreview = false;
    QString m_shownUrl; // of the template that the preview shows
    bool m_isBusy = false;
};
