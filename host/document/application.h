// The application's side of the documents: which are open, which one is active.
#pragma once

#include "host/document/presentation.h"

#include <functional>
#include <memory>
#include <vector>

// Presentations with a window, from 0. Notices go from here on to the core application.
class DocumentCollection
{
public:
    static DocumentCollection& instance();

    int count() const;
    _Presentation* item(int position) const;
    _Presentation* findPresentationById(quint32 id) const;
    _Presentation* findPresentationByFile(const QString& path) const; // opened from there, or saved to it last
    _Presentation* active() const;
    void setActive(_Presentation* presentation); // the one of the current main window

    _Presentation* open(const QString& path, const QString& password = {}, QString* why = nullptr);
    _Presentation* create();
    void afterOpen(_Presentation& presentation); // its window exists: notices 15 and 9
    // Notices 16, 17; the object stays, closed. The function closes the window, between the two.
    HRESULT close(_Presentation& presentation, const std::function<void()>& closeWindow = {});

    KNotifySource& notices();

    void lockUpdates(); // counted; views repaint when the last lock goes
    void unlockUpdates();
    bool areUpdatesLocked() const;
    int lastSlideSwitch() const; // kept for callers; no effect, since an empty presentation is legal
    void setLastSlideSwitch(int value);

private:
    DocumentCollection();
    ~DocumentCollection();
    _Presentation* enter(std::unique_ptr<_Presentation> presentation);
    struct Private;
    std::unique_ptr<Private> d;
};

// A hidden presentation from a path or from bytes; closed at the latest with this object.
class OpenFreePresentationFileHelper
{
public:
    explicit OpenFreePresentationFileHelper(const QString& path, const QString& password = {});
    explicit OpenFreePresentationFileHelper(const QByteArray& bytes, const QString& password = {});
    ~OpenFreePresentationFileHelper();

    _Presentation* GetPresentation() const; // null on failure
    void ClosePresentation();

private:
    std::unique_ptr<_Presentation> m_presentation;
};
