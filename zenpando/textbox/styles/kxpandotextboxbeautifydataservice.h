// Styles for the text box that the user has selected: what kind of text it is, a style that is tried on it while the
// pointer rests on its tile, and the one that is kept. One for the module:
// ZenPandoManager::getTextboxBeautifyDataService.
//
// What is known holds for one box as long as its words are the same. Answers for another box, or for other words, are
// dropped.
#pragma once

#include "host/base/result.h"
#include "zenpando/online/templates/kpandobeautifyonlinedataservicebase.h"
#include "zenpando/textbox/styles/quicktextrecognisedatahelper.h"
#include "zenpando/textbox/styles/stylepreview.h"
#include "zenpando/textbox/styles/styletags.h"
#include "zenpando/textbox/styles/textadditions.h"

#include <QPointer>

class DocumentOpenHelper;
class KCommonHttpAccess;
class Shape;
class _Presentation;
class _Slide;

// A text box by its ids: it may be gone at any time.
struct TextboxReference {
    quint32 presentation = 0;
    int slide = -1;
    int shape = -1;

    bool operator==(const TextboxReference&) const = default;
};

// What the page is told of the box.
struct TextboxStyleInfo {
    QString templateId;
    QString textboxType; // the kind, with "_icon" when its points can have marks
    int fontSize = -1;
    int templateFontSize = -1; // that the next style gives
};

// The box and its text, as they were read.
struct TextboxState {
    QuickTextRecogniseDataHelper recognition;
    QString readText; // that the recognition is about
    TextboxKind kind = TextboxKind::None;
    int fontSize = -1; // points
    QString templateId;
};

class KxPandoTextboxBeautifyDataService : public KPandoBeautifyOnlineDataServiceBase
{
    Q_OBJECT

public:
    explicit KxPandoTextboxBeautifyDataService(QObject* parent = nullptr);
    ~KxPandoTextboxBeautifyDataService() override;

    bool isBusy() const { return m_busy; } // a tile was pointed at or clicked, and its style isn't there yet

    // --- Which text box, and what it holds ---
    HRESULT recordSelectedTextbox(); // E_FAIL while busy, and when the selection can have no style
    HRESULT recordTextbox(Shape* shape);
    Shape* recordedShape() const;      // null when it is gone, or another presentation is active
    HRESULT requestShapeRecognition(); // asks the service, once for each click
    bool isReadingValid() const;       // its recognition is of the recorded box, whose words are still the same
    HRESULT takeOverRecognition();     // reads the box anew; E_FAIL without a kind
    HRESULT currentTemplateInfo(TextboxStyleInfo* info, bool refresh);
    HRESULT recordedTemplateIdAndFontSize(QString* templateId, int* fontSize) const;
    void checkStyledShape(); // another selection, another size
    HRESULT selectStyledTextbox();

    // --- Styles ---
    enum class Choice { Hover, Click }; // a click keeps the style, and closes the page
    // What comes of it is told by "applySuccess", "applyCommited" or "applyFail", once, unless another choice or
    // "leaveTemplate" comes before. The asker is the page API; a size below 0 leaves it to the service.
    HRESULT selectTemplate(QObject* asker, const QString& id, int fontSize, Choice choice);
    HRESULT leaveTemplate(); // takes back what is shown, and leaves a click that is under way alone
    enum class Purpose { None, Outline, Style };
    // Fetches the style's file, that of the text box without an id. For an outline "showSelectOutlinePane" follows in
    // any case.
    HRESULT requestTemplate(Purpose purpose, const QString& id = {});
    _Presentation* styleFile(); // the one that was fetched last; null without one
    void resetApplyState();     // nothing is asked for or downloaded any longer
    void rollbackPreview();
    HRESULT removeStyleDecorations(Shape* shape); // inside the caller's step

signals:
    void updatedShapeInfo(); // the service has answered
    // With whatever the service has said, when all has been taken from it. Empty without an answer.
    void recognitionFinished(const QByteArray& reply);
    void beginApply();
    void applySuccess(); // the style is shown
    void applyFail();
    void applyCommited();
    void showSelectOutlinePane();

protected:
    QString currentTemplateId() override { return templateInfo().tid; }
    void doApplyTemplateCommand() override;
    bool applyTemplate() override;

private:
    bool prepareTextAdditions(bool* pending); // false when the style can't be applied
    HRESULT applyTemplateToSelection();
    HRESULT commitPreview();
    void fail();
    void finishApply();

    struct Question {
        TextboxReference box;
        QString text;
    };
    void onRecognitionReply(const Question& question, const QByteArray& reply);

    TextboxReference m_recorded;
    TextboxState m_state;
    QPointer<KCommonHttpAccess> m_recognitionRequest;
    Question m_question; // of that request
    int m_templateFontSize = -1;
    std::pair<QString, int> m_styledShapeKey{QString(), -1}; // guid and id of the box that the sizes are of

    Purpose m_purpose = Purpose::None;
    Choice m_choice = Choice::Hover;
    TextboxReference m_target; // of the choice
    TemplateType m_templateType = TemplateType::None;
    std::unique_ptr<DocumentOpenHelper> m_styleFile;
    QString m_styleFileKey; // address and checksum of the file that is open
    TextAdditions m_additions;
    StylePreview m_preview;
    bool m_busy = false;
};
