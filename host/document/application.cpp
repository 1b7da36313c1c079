/*
 * Keeps presentations in two lists: one owns those ever entered, the other points at those still
 * open and serves the count and the lookups. Both open and create pass through enter, which names
 * and registers the new object; close later takes it off the open list but leaves it alive, so
 * pointers handed out earlier stay good while the collection lives. A separate helper owns a
 * hidden presentation that never joins these lists.
 */
#include "host/document/application.h"

#include "host/document/filestate.h"
#include "host/drawing/keptpictures.h"
#include "host/package/package.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QPointer>

struct DocumentCollection::Private {
    // Made before all others, so that what packages share outlives the presentations at the program's end.
    const std::unique_ptr<package::Package> first = package::Package::create();
    std::vector<std::unique_ptr<_Presentation>> all; // closed ones stay: somebody may still hold their objects
    std::vector<_Presentation*> open;
    _Presentation* active = nullptr;
    KNotifySource notices;
    // Never falls, so a number isn't given out again after its presentation is closed.
    int newOnes = 0;
    int updateLocks = 0;
    int lastSlideSwitch = 0;
};

DocumentCollection::DocumentCollection()
    : d(new Private)
{
}

DocumentCollection::~DocumentCollection() = default;

DocumentCollection& DocumentCollection::instance()
{
    static DocumentCollection collection;
    return collection;
}

int DocumentCollection::count() const
{
    return int(d->open.size());
}

_Presentation* DocumentCollection::item(int position) const
{
    return position >= 0 && position < count() ? d->open[position] : nullptr;
}

_Presentation* DocumentCollection::findPresentationById(quint32 id) const
{
    for (_Presentation* presentation : d->open)
        if (presentation->id() == id)
            return presentation;
    return nullptr;
}

_Presentation* DocumentCollection::findPresentationByFile(const QString& path) const
{
    const QFileInfo file(path);
    const auto isSame = [&](const QFileInfo& own) { // the toolkit takes all missing files for one
        // A file on disk is compared as a file, so two spellings of its path match. A missing one
        // can only be compared by its absolute path.
        return file.exists() ? own == file : own.absoluteFilePath() == file.absoluteFilePath();
    };
    for (_Presentation* presentation : d->open)
        if (!presentation->isClosed() && !presentation->path().isEmpty() && isSame(QFileInfo(presentation->fullName())))
            return presentation;
    return nullptr;
}

_Presentation* DocumentCollection::active() const
{
    return d->active;
}

void DocumentCollection::setActive(_Presentation* presentation)
{
    d->active = presentation && !presentation->isClosed() ? presentation : nullptr;
}

_Presentation* DocumentCollection::enter(std::unique_ptr<_Presentation> presentation)
{
    if (!presentation)
        return nullptr;
    // The number counts only if the presentation has no name yet. With newOnes at 2, an unnamed
    // one is offered number 3 and newOnes becomes 3; one that has a name leaves it at 2.
    const QString name = QCoreApplication::translate("Presentation", "Presentation%1").arg(d->newOnes + 1);
    if (presentation->name().isEmpty())
        ++d->newOnes;
    presentation->show(name, d->notices);
    d->all.push_back(std::move(presentation));
    d->open.push_back(d->all.back().get());
    return d->open.back();
}

_Presentation* DocumentCollection::open(const QString& path, const QString& password, QString* why)
{
    const FileState state(path); // what others write while it is read counts as later
    _Presentation* opened = enter(_Presentation::open(path, password, why));
    if (opened)
        state.remember(*opened);
    return opened;
}

_Presentation* DocumentCollection::create()
{
    return enter(_Presentation::create());
}

void DocumentCollection::afterOpen(_Presentation& presentation)
{
    presentation.notices().sendNotify(NotifyOpened);
    presentation.notices().sendNotify(NotifySourceKnown);
}

HRESULT DocumentCollection::close(_Presentation& presentation, const std::function<void()>& closeWindow)
{
    // A second close of the same presentation ends here, before any notice is sent.
    if (std::find(d->open.begin(), d->open.end(), &presentation) == d->open.end())
        return E_FAIL;
    presentation.notices().sendNotify(NotifyClosing);
    if (closeWindow)
        closeWindow();
    // It leaves the list and stops being active before the last notice, so a listener that asks
    // the collection no longer finds it.
    std::erase(d->open, &presentation);
    if (d->active == &presentation)
        d->active = nullptr;
    presentation.notices().sendNotify(NotifyClosed);
    const HRESULT code = presentation.close();
    drawing::letKeptPicturesGo();
    return code;
}

KNotifySource& DocumentCollection::notices()
{
    return d->notices;
}

void DocumentCollection::lockUpdates()
{
    ++d->updateLocks;
}

void DocumentCollection::unlockUpdates()
{
    // One unlock too many is ignored, which keeps the count from going below 0. After two locks
    // the first unlock leaves 1 and returns; the second reaches 0 and goes on.
    if (d->updateLocks == 0 || --d->updateLocks > 0)
        return;
    // Goes over a copy, so that opening or closing a presentation during tellChanged can't break
    // the loop.
    for (_Presentation* presentation : std::vector(d->open))
        presentation->tellChanged();
}

bool DocumentCollection::areUpdatesLocked() const
{
    return d->updateLocks > 0;
}

int DocumentCollection::lastSlideSwitch() const
{
    return d->lastSlideSwitch;
}

void DocumentCollection::setLastSlideSwitch(int value)
{
    d->lastSlideSwitch = value;
}

OpenFreePresentationFileHelper::OpenFreePresentationFileHelper(const QString& path, const QString& password)
    : m_presentation(_Presentation::open(path, password))
{
}

OpenFreePresentationFileHelper::OpenFreePresentationFileHelper(const QByteArray& bytes, const QString& password)
    : m_presentation(_Presentation::open(bytes, password))
{
}

OpenFreePresentationFileHelper::~OpenFreePresentationFileHelper() = default;

_Presentation* OpenFreePresentationFileHelper::GetPresentation() const
{
    // A closed presentation is still owned here but is answered as null, like one that failed to
    // open.
    return m_presentation && !m_presentation->isClosed() ? m_presentation.get() : nullptr;
}

void OpenFreePresentationFileHelper::ClosePresentation()
{
    if (m_presentation)
        m_presentation->close();
}
