/*
 * Runs a presentation from opening to closing: it owns the package, the journal that records edits
 * to it, and the registry of model objects. Both ways of opening and the making of a blank one
 * meet in take(), which sets up these three in that order. Repaints and notices pass through a
 * bulk counter that holds them back until the outermost bulk ends. Saves to the own path go
 * through write(), which renews the thumbnail first and marks the state as saved on success.
 * Closing swaps in an empty package, so objects that callers still hold find something to ask.
 */
#include "host/document/presentation.h"

#include "host/base/sinklist.h"
#include "host/document/blankpresentation.h"
#include "host/document/branches.h"
#include "host/document/customproperties.h"
#include "host/document/filestate.h"
#include "host/document/jumps.h"
#include "host/document/notespage.h"
#include "host/document/sections.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/document/shapetree.h"
#include "host/document/textdefaults.h"
#include "host/drawing/charts/chartelements.h"
#include "host/drawing/mediacovers.h"
#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QUuid>

#include <string_view>

namespace
{

// Ids above this are left alone by the counter, so that a file with a huge one doesn't use all of them up.
constexpr int lastCountedId = 1 << 30;

// Counts up before it returns, so the first id is 1 and 0 stays free.
quint32 nextPresentationId()
{
    static quint32 last = 0;
    return ++last;
}

// The height follows from the slide: one of 960 by 540 points gives a picture of 256 by 144.
constexpr int thumbnailWidth = 256;

// Compared as a whole, so a change in one field is enough for a new picture. The slide pointer
// serves for comparison and is not followed; null means that no picture was made since opening or
// since the last reset.
struct ThumbnailState {
    const _Slide* slide = nullptr;
    quint64 slideRevision = 0;
    quint64 look = 0;
    QByteArray covers;
    bool operator==(const ThumbnailState&) const = default;
};

// The presentation as an owner of tags.
class TagOwner : public AbstractModel
{
public:
    TagOwner(_Presentation& presentation, pugi::xml_node root)
        : AbstractModel(presentation, root)
        , tags(*this)
    {
    }

    Tags tags;
};

// The topic is compared by address alone. Notices with a null topic are not replaced by later
// ones.
struct Notice {
    std::function<void()> send;
    const void* topic = nullptr;
};

} // namespace

// Built inside the initialiser of d, so d isn't set yet and there is no package. Members made here
// may keep the reference, but can't use accessors that read d.
struct _Presentation::Private {
    explicit Private(_Presentation& presentation)
        : slides(presentation)
        , designs(presentation)
        , pageSetup(presentation)
        , tool(presentation)
        , sections(presentation)
        , customProperties(presentation)
    {
    }

    const quint32 id = nextPresentationId();
    const QString integrityValue = QUuid::createUuid().toString(QUuid::Id128);
    QString filePath; // empty before the first save
    QString name;
    QString password;
    package::SaveKind saveKind = package::SaveKind::Same;
    // Starts as true; show() clears it and nothing sets it again.
    bool isHidden = true;
    bool isClosed = false;
    // What the file allowed at opening. The method of the same name also asks whether the
    // presentation is hidden.
    bool isReadOnly = false;
    bool isAutoSaveOn = true;
    quint32 stateFlags = 0;
    int slideShowState = 0;
    // 0 means that the pages haven't been searched for ids yet.
    int lastShapeId = 0;
    QHash<int, int> options;
    QSet<quint32> tokens;
    quint32 lastToken = 0;
    int bulkDepth = 0;
    std::vector<Notice> waiting;
    // One flag does for any number of held-back repaints, as views are merely told to paint again.
    bool isChangeWaiting = false;
    ThumbnailState thumbnail; // what the file's picture was made from

    KNotifySource notices;
    SinkList<IPresentationView> views;
    Slides slides;
    Designs designs;
    PageSetup pageSetup;
    TransactionTool tool;
    Sections sections;
    CustomProperties customProperties;
    std::unique_ptr<Selection> selection;
    // Owned by the registry, which gets it in take(). Null before that.
    TagOwner* tagOwner = nullptr;
};

_Presentation::_Presentation()
    : d(new Private(*this))
{
    // Made here and not in Private, because by now d is set.
    d->selection = std::make_unique<Selection>(*this);
    // Goes with isHidden, which starts as true; show() turns both around.
    d->notices.setNotifySilent(true);
}

_Presentation::~_Presentation()
{
    // Does nothing after an explicit close, which close() notices by its flag.
    close();
}

// --- opening and closing ---

std::unique_ptr<_Presentation> _Presentation::take(std::unique_ptr<package::Package> package,
                                                   const package::OpenFailure& failure, QString* why)
{
    // A package that opens but has no main part fails as well. The reason given by the package
    // goes first; the general sentence fills in when there is none.
    if (!package || !package->mainPart()) {
        if (why)
            *why = failure.text.isEmpty() ? QCoreApplication::translate("Presentation", "This is no presentation.")
                                          : failure.text;
        return nullptr;
    }
    std::unique_ptr<_Presentation> presentation(new _Presentation);
    presentation->m_package = std::move(package);
    presentation->m_journal = std::make_unique<package::Journal>(*presentation->m_package);
    // From here on the registry hears of edits. The journal holds a plain pointer to it, which
    // close() takes away again.
    presentation->m_journal->setListener(&presentation->m_models);
    const pugi::xml_node root = presentation->m_package->mainPart()->root();
    presentation->d->tagOwner =
        presentation->m_models.obtain<TagOwner>(root, [&] { return std::make_unique<TagOwner>(*presentation, root); });
    return presentation;
}

std::unique_ptr<_Presentation> _Presentation::open(const QString& path, const QString& password, QString* why)
{
    package::OpenFailure failure;
    // The failure goes to take() by reference, so what the package writes into it while opening is
    // there when take() reads it.
    std::unique_ptr<_Presentation> presentation = take(package::Package::open(path, password, &failure), failure, why);
    if (!presentation)
        return nullptr;
    const QFileInfo file(path);
    presentation->d->filePath = file.absoluteFilePath();
    presentation->d->name = file.fileName();
    presentation->d->password = password;
    presentation->d->isReadOnly = !file.isWritable();
    return presentation;
}

std::unique_ptr<_Presentation> _Presentation::open(const QByteArray& bytes, const QString& password, QString* why)
{
    package::OpenFailure failure;
    // Bytes bring neither path nor name, so save() refuses until saveAs() has given the
    // presentation a file.
    std::unique_ptr<_Presentation> presentation = take(package::Package::open(bytes, password, &failure), failure, why);
    if (presentation)
        presentation->d->password = password;
    return presentation;
}

std::unique_ptr<_Presentation> _Presentation::create()
{
    std::unique_ptr<package::Package> package = package::Package::create();
    fillBlankPackage(*package);
    std::unique_ptr<_Presentation> presentation = take(std::move(package), {}, nullptr);
    if (!presentation)
        return nullptr;
    presentation->d->tool.change([&] {
        markAsDefaultBlank(presentation->d->designs.item(1)->master());
        return presentation->d->slides.addFresh(1).count() == 1 ? S_OK : E_FAIL;
    });
    // The mark and the slide made above are edits; without this line a new presentation would
    // count as changed.
    presentation->d->tool.setSaved(true);
    return presentation;
}

std::unique_ptr<_Presentation> _Presentation::createLike(_Presentation& other)
{
    std::unique_ptr<_Presentation> created = other.isClosed() ? nullptr : create();
    if (!created)
        return nullptr;
    const HRESULT code = created->d->tool.change([&] {
        // create() has put in a title slide, and the result is to have none.
        if (const HRESULT removed = created->slides().range().remove(); failed(removed))
            return removed;
        // The size comes before the text defaults because it scales them. The other way round, the
        // sizes just copied would be scaled and no longer match the other presentation.
        const HRESULT sized =
            created->pageSetup().setSize(other.pageSetup().width(), other.pageSetup().height()); // scales defaults, too
        // An equal size is answered with S_FALSE, which is no failure, so the copying goes on.
        if (failed(sized))
            return sized;
        return copyTextDefaults(other, *created);
    });
    return succeeded(code) ? std::move(created) : nullptr;
}

void _Presentation::show(const QString& nameOfNew, KNotifySource& parent)
{
    d->isHidden = false;
    // One opened from a path keeps the name of its file; the given name is for those without one.
    if (d->name.isEmpty())
        d->name = nameOfNew;
    d->notices.setNotifySilent(false);
    d->notices.addNotifyParent(&parent);
}

HRESULT _Presentation::close()
{
    if (d->isClosed)
        return S_FALSE;
    // The tool closes first, while the journal and the trees are still there.
    d->tool.close();
    d->isClosed = true;
    // Notices still held back by bulk work are dropped, not sent.
    d->waiting.clear();
    d->notices.setNotifySilent(true);
    // The objects let go of their nodes before the package that holds these nodes is replaced.
    m_models.releaseTrees();
    if (m_journal)
        m_journal->setListener(nullptr);
    // Objects outlive the trees; what they still ask for is answered by an empty package.
    m_journal.reset();
    // The old package dies here. The journal that refers to it had to go first, and a new one is
    // made for the empty package.
    m_package = package::Package::create();
    m_journal = std::make_unique<package::Journal>(*m_package);
    return S_OK;
}

// --- facts ---

quint32 _Presentation::id() const
{
    return d->id;
}

const QString& _Presentation::integrityValue() const
{
    return d->integrityValue;
}

bool _Presentation::isHidden() const
{
    return d->isHidden;
}

bool _Presentation::isClosed() const
{
    return d->isClosed;
}

QString _Presentation::name() const
{
    return d->name;
}

QString _Presentation::path() const
{
    return d->filePath.isEmpty() ? QString() : QFileInfo(d->filePath).absolutePath();
}

QString _Presentation::fullName() const
{
    // Without a file this is the bare name. A hidden presentation made in memory has neither, so
    // the answer is empty.
    return d->filePath.isEmpty() ? d->name : d->filePath;
}

Slides& _Presentation::slides()
{
    return d->slides;
}

Designs& _Presentation::designs()
{
    return d->designs;
}

PageSetup& _Presentation::pageSetup()
{
    return d->pageSetup;
}

TransactionTool& _Presentation::transactionTool()
{
    return d->tool;
}

Selection& _Presentation::selection()
{
    return *d->selection;
}

Sections& _Presentation::sections()
{
    return d->sections;
}

CustomProperties& _Presentation::customProperties()
{
    return d->customProperties;
}

Tags& _Presentation::tags()
{
    return d->tagOwner->tags;
}

KNotifySource& _Presentation::notices()
{
    return d->notices;
}

int _Presentation::saved() const
{
    return triState(d->tool.isSaved());
}

HRESULT _Presentation::setSaved(bool saved)
{
    if (d->isClosed)
        return E_FAIL;
    d->tool.setSaved(saved);
    return S_OK;
}

quint32 _Presentation::stateFlags() const
{
    return d->stateFlags;
}

void _Presentation::setStateFlags(quint32 flags)
{
    d->stateFlags = flags;
}

int _Presentation::editFlag() const
{
    return !d->isClosed && !isReadOnly();
}

bool _Presentation::isReadOnly() const
{
    // A hidden presentation answers false even if its file can't be written. Edits in memory are
    // thus allowed, and save() goes on to the actual writing.
    return d->isReadOnly && !d->isHidden;
}

int _Presentation::lockState() const
{
    return isReadOnly() ? 2 : 0;
}

int _Presentation::slideShowState() const
{
    return d->slideShowState;
}

void _Presentation::setSlideShowState(int state)
{
    d->slideShowState = state;
}

int _Presentation::currentSlideNumber() const
{
    // The selection isn't asked once the presentation is closed.
    const _Slide* slide = d->isClosed ? nullptr : d->selection->currentSlide();
    return slide ? slide->index() : -1;
}

int _Presentation::contentFlag() const
{
    return std::max(currentSlideNumber(), 0);
}

int _Presentation::textEditState() const
{
    return !d->isClosed && d->selection->textRange() ? 1 : 0;
}

bool _Presentation::isBusy() const
{
    return d->tool.isPreviewing() || textEditState() == 1;
}

bool _Presentation::isAutoSaveOn() const
{
    return d->isAutoSaveOn;
}

void _Presentation::setAutoSave(bool on)
{
    d->isAutoSaveOn = on;
}

int _Presentation::option(int number) const
{
    // A number that was never stored gives 0, the default of the hash.
    return d->options.value(number);
}

void _Presentation::setOption(int number, int value)
{
    d->options.insert(number, value);
}

quint32 _Presentation::takeToken()
{
    // Raised before use, so the first token is 1. Giving a token back doesn't lower the counter,
    // so its number isn't handed out again.
    d->tokens.insert(++d->lastToken);
    return d->lastToken;
}

void _Presentation::giveBackToken(quint32 token)
{
    d->tokens.remove(token);
}

// --- pages and shapes ---

_Slide* _Presentation::slideOf(package::Part* part)
{
    // The root element decides, not the part's name or content type. The string_view makes this a
    // comparison of text instead of pointers.
    if (!part || std::string_view(part->root().name()) != "p:sld")
        return nullptr;
    // The root node is the key, so the lambda is needed only if the registry has no object for
    // this slide yet.
    return m_models.obtain<_Slide>(part->root(), [&] { return std::make_unique<_Slide>(*this, *part); });
}

CustomLayout* _Presentation::layoutOf(package::Part* part)
{
    if (!part || std::string_view(part->root().name()) != "p:sldLayout")
        return nullptr;
    return m_models.obtain<CustomLayout>(part->root(), [&] { return std::make_unique<CustomLayout>(*this, *part); });
}

_Master* _Presentation::masterOf(package::Part* part)
{
    if (!part || std::string_view(part->root().name()) != "p:sldMaster")
        return nullptr;
    return m_models.obtain<_Master>(part->root(), [&] { return std::make_unique<_Master>(*this, *part); });
}

SlideBase* _Presentation::pageOf(package::Part* part)
{
    // The first three tries exclude one another, as each wants a different root element. Whatever
    // is left goes to the notes pages.
    if (SlideBase* slide = slideOf(part))
        return slide;
    if (SlideBase* layout = layoutOf(part))
        return layout;
    if (SlideBase* master = masterOf(part))
        return master;
    return NotesPage::of(*this, part);
}

_Slide* _Presentation::findSlideById(int id) const
{
    return d->slides.findById(id);
}

Shape* _Presentation::findShapeById(int slideId, int shapeId) const
{
    _Slide* slide = findSlideById(slideId);
    return slide ? slide->shapes().findById(shapeId) : nullptr;
}

CustomLayout* _Presentation::layoutById(int id) const
{
    // Ids of 0 and below match nothing, so an object that answers with such an id can't be found
    // by it.
    if (id > 0)
        for (const _Master* master : d->designs.masters())
            for (CustomLayout* layout : master->layouts())
                if (layout->id() == id)
                    return layout;
    return nullptr;
}

HRESULT _Presentation::applyTemplate(const QString& path)
{
    return d->designs.applyTemplate(path);
}

int _Presentation::takeShapeId()
{
    // The search through the package happens once, at the first new shape. If 7 is the highest id
    // found, that shape gets 8; without any shapes it gets 2.
    if (d->lastShapeId == 0) {
        // Must stand before the loop: noteShapeIds() returns at once while the counter is 0.
        d->lastShapeId = 1; // that of the shape tree itself
        for (const package::Part* part : m_package->parts())
            noteShapeIds(part->root().child("p:cSld").child("p:spTree"));
    }
    return ++d->lastShapeId;
}

void _Presentation::noteShapeIds(pugi::xml_node container)
{
    if (d->lastShapeId == 0)
        return; // the first new id looks at all pages
    for (pugi::xml_node shape = shapetree::firstShape(container); shape; shape = shapetree::nextShape(shape)) {
        const int id = shapetree::idOf(shape);
        // With the ids 5 and 1 << 30 on a page the counter stays at 5, and the next shape gets 6.
        if (id < lastCountedId)
            d->lastShapeId = std::max(d->lastShapeId, id);
        // Shapes inside groups share the numbering, so groups are searched to any depth.
        if (std::string_view(shape.name()) == "p:grpSp")
            noteShapeIds(shape);
    }
}

// Ids that the registry has given to shapes with repeated ones are written along with real edits.
// Without edits they stay in the registry for a later change. Jumps and selection are settled in
// both cases.
void _Presentation::finishChange(bool hasEdits)
{
    // They only go along: by themselves they would cost the user his redo steps.
    if (hasEdits)
        for (const auto& [shape, id] : m_models.takeShapeIdsToWrite())
            branches::setId(*m_journal, shape, id);
    jumps::settle(*this);
    d->selection->dropFreed();
}

// --- notices ---

HRESULT _Presentation::refresh(int)
{
    if (d->isClosed)
        return E_FAIL;
    tellChanged();
    return S_OK;
}

void _Presentation::beginBulk()
{
    ++d->bulkDepth;
}

void _Presentation::endBulk()
{
    // An end without a beginning is ignored, and inner ends merely lower the depth.
    if (d->bulkDepth == 0 || --d->bulkDepth > 0)
        return;
    // The flag is cleared before the views are told, so a change that comes up meanwhile is noted
    // anew.
    if (std::exchange(d->isChangeWaiting, false))
        tellChanged();
    // The list is emptied before sending. A notice that starts bulk work itself then fills a new
    // list, not the one being walked through.
    for (const Notice& notice : std::exchange(d->waiting, {}))
        notice.send();
}

void _Presentation::addView(IPresentationView* view)
{
    d->views.add(view);
}

void _Presentation::removeView(IPresentationView* view)
{
    d->views.remove(view);
}

void _Presentation::tellChanged()
{
    if (d->bulkDepth > 0)
        d->isChangeWaiting = true;
    else
        d->views.forEach([](IPresentationView* view) { view->presentationChanged(); });
}

void _Presentation::tellLater(std::function<void()> notice, const void* topic)
{
    // Dropped for good: show() doesn't send them later.
    if (d->isHidden || d->isClosed)
        return;
    if (d->bulkDepth == 0) {
        notice();
        return;
    }
    // The later notice goes to the end instead of taking the earlier one's position: A1, B1, A2
    // leaves B1, A2.
    if (topic)
        std::erase_if(d->waiting, [topic](const Notice& earlier) { return earlier.topic == topic; });
    d->waiting.push_back({std::move(notice), topic});
}

// --- saving ---

HRESULT _Presentation::save(QString* why)
{
    if (d->isClosed || d->filePath.isEmpty() || isReadOnly()) {
        if (why)
            *why = QCoreApplication::translate("Presentation", "There is no file to save to.");
        return E_FAIL;
    }
    return write(d->filePath, d->saveKind, why);
}

HRESULT _Presentation::saveAs(const QString& path, int format, int fonts, int, QString* why)
{
    if (d->isClosed)
        return E_FAIL;
    // Refused before anything is written, so no file appears for an unsupported format.
    if ((format != SaveAsDefault && format != SaveDialogDefault) || fonts != FontsNotEmbedded)
        return E_NOTIMPL;
    // Path, name and kind change after a successful write only. A failed one leaves the
    // presentation tied to its former file.
    const HRESULT code = write(path, package::SaveKind::Presentation, why);
    if (failed(code))
        return code;
    const QFileInfo file(path);
    d->filePath = file.absoluteFilePath();
    d->name = file.fileName();
    d->saveKind = package::SaveKind::Presentation;
    // The file has just been written, so a lock found at opening no longer counts.
    d->isReadOnly = false;
    return code;
}

HRESULT _Presentation::saveCopyAs(const QString& path, const QString& password, int format, int fonts, QString* why)
{
    if (d->isClosed)
        return E_FAIL;
    if ((format != SaveAsDefault && format != SaveDialogDefault && format != CopyDefault) || fonts != FontsNotEmbedded)
        return E_NOTIMPL;
    // Goes past write(): path, name, saved state and thumbnail stay as they are, and the password
    // is the caller's, not the own one.
    return m_package->save(path, password, why, package::SaveKind::Presentation);
}

HRESULT _Presentation::saveToBytes(QByteArray& bytes, int format)
{
    if (d->isClosed)
        return E_FAIL;
    if (format != SaveAsDefault && format != SaveDialogDefault)
        return E_NOTIMPL;
    return m_package->save(bytes, {}, nullptr, package::SaveKind::Presentation);
}

std::unique_ptr<_Presentation> _Presentation::hiddenCopy() const
{
    QByteArray bytes;
    if (d->isClosed || failed(m_package->save(bytes, {}, nullptr, package::SaveKind::Presentation)))
        return nullptr;
    // The bytes were saved without the password, so they open without one. It is put back
    // afterwards for later saves of the copy.
    std::unique_ptr<_Presentation> copy = open(bytes);
    if (copy)
        copy->d->password = d->password;
    return copy;
}

// Only for saves that the user asked for, and only when the first slide doesn't look as it did.
void _Presentation::refreshThumbnail()
{
    _Slide* first = d->slides.item(1);
    if (d->isHidden || !first)
        return;
    if (m_journal->position() == 0) { // all is undone, which the revisions don't tell
        m_package->setThumbnail({});
        // A state without a slide equals no real one, so a picture made before the undo can't pass
        // for the current one.
        d->thumbnail = {};
        return;
    }
    const ThumbnailState now{first, chart::revisionWithCharts(*first), first->lookRevision(),
                             drawing::mediaCoverLooks(*first)};
    // As long as nothing was painted and no revision has moved, the picture from the file still
    // holds. The main part counts too: the order of slides stands there, and another slide may
    // have become the first.
    const bool isAsOpened = !d->thumbnail.slide && m_models.revision(*m_package->mainPart()) == 0 &&
                            now.slideRevision == 0 && now.look == 0 && now.covers.isEmpty();
    if (isAsOpened || now == d->thumbnail)
        return;
    const QSizeF size = first->size();
    const QImage image =
        drawing::paintSlide(*first, QSize(thumbnailWidth, qRound(thumbnailWidth * size.height() / size.width())));
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    // On failure the former picture and state stay, so the next save tries again.
    if (image.isNull() || !image.save(&buffer, "png"))
        return;
    m_package->setThumbnail(png);
    d->thumbnail = now;
}

HRESULT _Presentation::write(const QString& path, package::SaveKind kind, QString* why)
{
    // Before the save, since the picture is part of the package.
    refreshThumbnail();
    const HRESULT code = m_package->save(path, d->password, why, kind);
    if (succeeded(code))
        d->tool.setSaved(true);
    if (succeeded(code) && !d->isHidden) // hidden ones live too short
        FileState(path).remember(*this);
    return code;
}
