// Gives all text of a presentation one pair of fonts, whatever faces it has, in one step. Missing fonts are fetched and
// the slides recognised first, side by side; then the slides change one after the other, each in a turn of its own.
#pragma once

#include "host/base/openwork.h"
#include "host/base/result.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/online/requests/kxrunnerbase.h"
#include "zenpando/theme/colorsfonts/change_font.h"
#include "zenpando/theme/colorsfonts/kfontassistant.h"

#include <memory>
#include <optional>
#include <set>

class KUndoTransactionGuard;
class KxMultiRecognizeRunner;
class _Presentation;

class KxUnitedFontAssistant : public QObject
{
    Q_OBJECT

public:
    KxUnitedFontAssistant(QObject* parent, _Presentation* presentation);
    ~KxUnitedFontAssistant() override; // what is under way is taken back

    // See KFontAssistant. With `downloadSuccess` the apply may start.
    int downloadGroupFonts(int groupId, const QVariantList& fonts, QString* resultJson = nullptr);
    void startApply(int groupId); // ends in `applyFinished`, in a later turn
    void discardPendingChanges(); // takes an apply back, without a word

public slots:
    void cancelApply(); // the apply ends with "cancel"

signals:
    void downloadProgress(int groupId, int percent);
    void downloadSuccess(int groupId);
    void downloadError(int groupId);
    void beforeApplyTemplate();
    void slideFontProcessing(int slideNumber, int slideCount);
    void applyProgress(int halfPages);                     // a page is recognised, then changed
    void applyFinished(int groupId, const QString& error); // no error: everything is done

private:
    _Presentation* presentation() const; // null once it is closed
    void requestRecognition();
    void onRecognized(KxMultiRecognizeRunner& runner, const std::vector<int>& slides,
                      BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer);
    void changeWhenReady();
    void changeNextSlide();
    void end(const QString& error);

    _Presentation* m_presentation;
    std::weak_ptr<const void> m_presentationLife;
    KFontAssistant m_fonts;
    std::map<int, KSlideRecognizeData> m_recognitions; // by the ids of the slides
    std::set<int> m_awaited;                           // slides whose recognition is still to come
    int m_groupId = -1;
    std::optional<FontCommand> m_command; // of the apply that waits or runs
    std::unique_ptr<KUndoTransactionGuard> m_step;
    std::vector<int> m_slides; // still to be changed, the last one first
    int m_slideCount = 0;
    int m_run = 0; // what earlier ones have queued does nothing
    std::optional<OpenWork> m_work;
};
