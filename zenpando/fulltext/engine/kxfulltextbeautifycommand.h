// What whole decks are changed with, slide by slide: one of four kinds of command works on the working copy of one
// slide. Each kind enters itself with a FullTextCommandItem.
#pragma once

#include "host/base/result.h"
#include "zenpando/core/keyeditems.h"
#include "zenpando/fulltext/engine/commandresult.h"

#include <QVariantMap>

#include <memory>
#include <vector>

class KxFullBeautifyController;
class _Presentation;
class _Slide;
struct KSlideRecognizeData;

class KxFullTextBeautifyCommand : public QObject
{
    Q_OBJECT
public:
    enum Type : int { None = -1, TidyLayout = 0, ChangeSkin = 1, ChangeFont = 2, ChangeColor = 3 };
    static constexpr int typeCount = 4;

    static int typeFromName(const QString& name); // whatever the case; None for an unknown one
    static QString undoTextOfType(int type);      // empty for None
    static std::unique_ptr<KxFullTextBeautifyCommand> create(const QString& name); // null for an unknown one

    ~KxFullTextBeautifyCommand() override;

    virtual int type() const = 0;
    QString undoName() const { return undoTextOfType(type()); }

    void setController(KxFullBeautifyController* controller) { m_controller = controller; } // it outlives the command
    void setParameters(const QVariantMap& parameters) { m_parameters = parameters; }
    // The record stays the controller's; null without one.
    void setSlide(_Slide* slide, KSlideRecognizeData* recognition);
    void setSkinFollows(bool follows) { m_skinFollows = follows; } // then a tidy layout leaves the background alone

    // Changes the slide wholly or not at all and says so in the result; `finished` comes in a later turn. A stopped
    // command does nothing, and neither does one whose result is final.
    void apply(CommandResult& result);
    void stop() { m_isStopped = true; }
    bool isStopped() const { return m_isStopped; }

signals:
    void finished(int slideIndex);

protected:
    // The work, inside a step of the working presentation that ends with it. Time limits of requests stand still.
    virtual HRESULT change(CommandResult& result) = 0;

    KxFullBeautifyController* controller() const { return m_controller; } // null for helpers of other features
    const QVariantMap& parameters() const { return m_parameters; }
    _Slide* slide() const; // null when it is gone
    KSlideRecognizeData* recognition() const { return m_recognition; }
    bool skinFollows() const { return m_skinFollows; }

private:
    KxFullBeautifyController* m_controller = nullptr;
    QVariantMap m_parameters;
    _Slide* m_slide = nullptr;
    std::weak_ptr<const void> m_slideLife;
    KSlideRecognizeData* m_recognition = nullptr;
    bool m_isStopped = false;
    bool m_skinFollows = false;
};

class FullTextCommandItemBase
{
public:
    explicit FullTextCommandItemBase(const char* name) { KeyedItems<FullTextCommandItemBase>::enter(name, this); }
    virtual ~FullTextCommandItemBase() = default;
    virtual std::unique_ptr<KxFullTextBeautifyCommand> make() const = 0;
};

template<class Command>
class FullTextCommandItem : public FullTextCommandItemBase
{
public:
    using FullTextCommandItemBase::FullTextCommandItemBase; // "TidyLayout", "ChangeSkin", "ChangeFont", "ChangeColor"
    std::unique_ptr<KxFullTextBeautifyCommand> make() const override { return std::make_unique<Command>(); }
};

// The whole numbers from 0 on in a list of the page's, sorted.
std::vector<int> readSortedIntList(const QVariantMap& parameters, const QString& key);
