// A presentation: one object from opening to the end of the program (hidden ones: to their last holder).
#pragma once

#include "host/base/notify.h"
#include "host/base/result.h"
#include "host/document/design.h"
#include "host/document/modelregistry.h"
#include "host/document/pagesetup.h"
#include "host/document/slides.h"
#include "host/document/transactiontool.h"
#include "host/package/forward.h"

#include <functional>

class CustomProperties;
class Sections;
class Selection;

// What shows a presentation. Told after every change, whoever made it, undone and cancelled ones included.
class IPresentationView
{
public:
    virtual ~IPresentationView() = default;
    virtual void presentationChanged() = 0; // only marks itself for painting: no edits in here
};

class _Presentation
{
public:
    // Null on failure, with one line that says why. A hidden one is never active, has no window, sends no notice.
    static std::unique_ptr<_Presentation> open(const QString& path, const QString& password = {},
                                               QString* why = nullptr);
    static std::unique_ptr<_Presentation> open(const QByteArray& bytes, const QString& password = {},
                                               QString* why = nullptr);
    static std::unique_ptr<_Presentation> create(); // one design, one title slide
    // Without slides, for copies of the other's: as large, and plain texts look the same in it. Null on failure.
    static std::unique_ptr<_Presentation> createLike(_Presentation& other);
    ~_Presentation();

    quint32 id() const;                    // never 0, never used twice in a process
    const QString& integrityValue() const; // by which nobody can guess it: random, anew for each opening
    bool isHidden() const;
    bool isClosed() const;
    QString name() const;     // with extension
    QString path() const;     // folder; empty before the first save
    QString fullName() const; // never empty

    Slides& slides();
    Designs& designs();
    PageSetup& pageSetup();
    TransactionTool& transactionTool();
    Selection& selection();
    Sections& sections();
    CustomProperties& customProperties();
    Tags& tags();
    ModelRegistry& models() { return m_models; }
    package::Package& package() const { return *m_package; }
    package::Journal& journal() const { return *m_journal; }
    KNotifySource& notices(); // silent for hidden ones

    int saved() const; // -1 saved, 0 not
    HRESULT setSaved(bool saved);
    quint32 stateFlags() const; // bit 0: close without a question
    void setStateFlags(quint32 flags);
    int editFlag() const; // not 0 = edits are allowed
    bool isReadOnly() const;
    int lockState() const;      // 0 free, 2 locked
    int slideShowState() const; // 1 running
    void setSlideShowState(int state);
    int currentSlideNumber() const; // -1 without one
    int contentFlag() const;        // the same, but 0 without one
    int textEditState() const;      // 1 while text is being edited
    bool isBusy() const;            // an open preview or text being edited: no apply may start
    int option(int number) const;   // values that callers store here; they have no effect
    void setOption(int number, int value);
    bool isAutoSaveOn() const; // in memory only
    void setAutoSave(bool on);
    quint32 takeToken();               // never 0
    void giveBackToken(quint32 token); // as often as one likes

    enum Format { SaveAsDefault = 24, SaveDialogDefault = 6, CopyDefault = 11 };
    enum Fonts { FontsNotEmbedded = -2 };
    HRESULT save(QString* why = nullptr); // to the own path, with the password it was opened with
    HRESULT saveAs(const QString& path, int format = SaveAsDefault, int fonts = FontsNotEmbedded, int unused = 0,
                   QString* why = nullptr);
    HRESULT saveCopyAs(const QString& path, const QString& password, int format = CopyDefault,
                       int fonts = FontsNotEmbedded, QString* why = nullptr);
    HRESULT saveToBytes(QByteArray& bytes, int format = SaveAsDefault);
    std::unique_ptr<_Presentation> hiddenCopy() const; // all of it, under the same password. Null on failure
    HRESULT close();

    HRESULT refresh(int flag = 1);
    void beginBulk(); // notices and repaints wait until the outermost end
    void endBulk();

    _Slide* findSlideById(int id) const;
    Shape* findShapeById(int slideId, int shapeId) const;
    CustomLayout* layoutById(int id) const;
    HRESULT applyTemplate(const QString& path); // the file's first design replaces the slides' designs

    int takeShapeId();                           // new shapes count on from the highest id ever seen
    void noteShapeIds(pugi::xml_node container); // those that have come along with a copied page

    // Objects of parts that are slides, layouts and masters; null for others.
    SlideBase* pageOf(package::Part* part);
    _Slide* slideOf(package::Part* part);
    CustomLayout* layoutOf(package::Part* part);
    _Master* masterOf(package::Part* part);

    void addView(IPresentationView* view); // leaves before it dies
    void removeView(IPresentationView* view);
    void tellChanged(); // views paint again; waits for the end of bulk work
    // A notice to listeners: never from hidden presentations, and at the end of bulk work. Then a later one on the
    // same topic takes the place of an earlier one.
    void tellLater(std::function<void()> notice, const void* topic = nullptr);

private:
    friend class DocumentCollection;
    friend class TransactionTool;
    _Presentation();
    void show(const QString& nameOfNew, KNotifySource& parent); // from now on with a window
    void finishChange(bool hasEdits);                           // the last part of every change of the object model
    struct Private;

    static std::unique_ptr<_Presentation> take(std::unique_ptr<package::Package> package,
                                               const package::OpenFailure& failure, QString* why);
    HRESULT write(const QString& path, package::SaveKind kind, QString* why);
    void refreshThumbnail();

    std::unique_ptr<package::Package> m_package;
    std::unique_ptr<package::Journal> m_journal;
    ModelRegistry m_models;
    std::unique_ptr<Private> d;
};
