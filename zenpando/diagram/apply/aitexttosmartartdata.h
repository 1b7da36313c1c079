// What the user had selected when he asked for a diagram, and the steps that diagrams have left since. Whoever sets one
// on the slide shares it with whoever asked.
#pragma once

#include "host/document/shaperange.h"

#include <QHash>
#include <QVariantMap>

#include <memory>

class QNetworkRequest;
class _Presentation;
class _Slide;

namespace ai_text_to_smartart
{

enum class AITextToSmartArtError {
    None = 0,
    EncryptFailed = 1,
    NetworkFailed = 2,
    NothingSelected = 3,
    NotRecognized = 4,
    DownloadFailed = 5,
    AnswerInvalid = 6,
    ApplyFailed = 7,
    SeveralTexts = 8,
    NothingFits = 9,
    ParameterMissing = 10,
    PresentationMissing = 11,
    SelectionEmpty = 12
};

// Remembers the undo steps of one request, so that a new result can take the former one's place.
class TransCountHelper
{
public:
    explicit TransCountHelper(_Presentation& presentation);

    void setEnabled(bool on);   // off forgets what was counted
    void onTransactionCommit(); // the newest step is one of the request's; one inside an open step doesn't count
    void undoCounted();         // as long as they are the newest: what the user did since stays, with all below it
    void redoUndone();          // what the last undoCounted() took, when nothing came in its place
    bool hasCounted() const;    // undoCounted() would take something back

private:
    _Presentation& m_presentation;
    std::weak_ptr<const void> m_life;
    std::vector<quint32> m_steps; // the newest last
    int m_undone = 0;
    bool m_isEnabled = true;
};

class AITextToSmartArtData
{
public:
    virtual ~AITextToSmartArtData() = default;

    // "presentation" (a pointer), "SelectSlideID" and "SelectShapeIDs", as describeSelection() gives them.
    virtual bool init(const QVariantMap& parameters);
    AITextToSmartArtError errorCode() const { return m_error; }

    _Presentation* presentation() const; // null once it has closed
    _Slide* selectionSlide() const;
    std::vector<Shape*> targetShapes() const; // members stand for their groups. Those that are gone are left out
    bool isUnchanged() const;                 // all are still there, with the texts that they had
    TransCountHelper* transCountHelper() const { return m_counter.get(); } // null before init

    bool hasSelection() const { return !m_shapeIds.isEmpty(); }
    bool isSingleSelection() const { return m_shapeIds.size() == 1; }
    bool isMultipleSelection() const { return m_shapeIds.size() > 1; }
    Shape* selectedDrawingShape() const;    // the first one
    Shape* selectedShape() const;           // the first one, or the outermost group around it
    ShapeRange selectionShapeRange() const; // what is selected now
    bool isWholeSlideSelected() const;      // nothing else stands on the slide

protected:
    void begin(const QVariantMap& parameters);

    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_life;
    int m_slideId = -1;
    QVector<int> m_shapeIds;
    QHash<int, QString> m_texts;
    AITextToSmartArtError m_error = AITextToSmartArtError::None;
    std::unique_ptr<TransCountHelper> m_counter;
};

// For a diagram that comes in addition to what is there.
class KExcludeSelectedShapeSmartArtData : public AITextToSmartArtData
{
public:
    bool init(const QVariantMap& parameters) override;
};

// Of the active presentation; without its keys as far as there is nothing. A title or page number that is selected with
// other shapes stays what it is.
QVariantMap describeSelection();

// The one selected text becomes a hierarchy of the form with this key. Stands inside the caller's step.
bool convertSingleShapeToSmartArt(const AITextToSmartArtData& data, int layout);

void setAiRequestHeaders(QNetworkRequest& request);

void logTextToSmartArtInfo(const QString& function, const QString& message = {});

} // namespace ai_text_to_smartart
