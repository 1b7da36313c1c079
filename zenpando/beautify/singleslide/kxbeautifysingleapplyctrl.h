// Gives the whole presentation a theme: text pages take its look as they are; the cover, the contents, sections and the
// end get designs of the theme for their kind. All is one step, under a toast that can stop it and that offers to try
// again after a failure. A blank presentation takes the theme's own slides.
#pragma once

#include "host/addons/kloadingtoast.h"
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

#include <QPointer>

#include <memory>
#include <vector>

class KUndoTransactionGuard;
class _Presentation;

namespace slide_theme
{
class ThemeLocker;
}
namespace theme
{
class KxApplyTheme;
class KxThemeReplaceDoc;
} // namespace theme

struct SingleApplyParams {
    QVariantMap themeTemplateInfo; // "templateInfo" is the theme's record, "fonts" has "lists"
    QVariantList templateSids;     // designs for the title, the contents, sections and the end
    bool followUserLayout = false;
};

class KxBeautifySingleApplyCtrl : public QObject
{
    Q_OBJECT

public:
    explicit KxBeautifySingleApplyCtrl(QObject* parent);
    ~KxBeautifySingleApplyCtrl() override; // takes back what is under way

    // False when nothing has started; no signal comes then. What was under way is to be cancelled before.
    bool applyWithUi(_Presentation* presentation, const SingleApplyParams& params);
    void cancelApplyWithUi();

signals:
    // One of the two ends each start, and each further try after a failure.
    void sigApplyFinish(StatusCode status);
    void sigApplyCancelled();

private:
    _Presentation* presentation() const; // null once it is closed
    _Slide* slideOf(int id) const;

    void startApply();
    void later(std::function<void()> work);
    void replaceDoc();
    void recognizeAndMarkingTag();
    void onRecognizeAndMarkingTagFinish();
    void applyChangeTheme();
    void onApplyThemeFinish();
    void goOn();
    void beginSingleBeautify(_Slide& slide);
    void onPrepareCommonDataFinish();
    void onSingleBeautifyFinish(StatusCode status);
    void followReferenceLayout(_Slide& slide);
    void applyFinish(StatusCode status);

    void onCancelApply();
    void onRetryApply();
    void releaseWorkers();
    void closeToast();

    SingleApplyParams m_params;
    quint32 m_documentId = 0;
    int m_run = 0; // grows with each start
    int m_startSlide = -1;     // ids, here and below
    int m_referenceSlide = -1; // whose master the others move to
    std::vector<int> m_themedSlides;
    std::vector<int> m_singleSlides;
    size_t m_nextSingle = 0;
    int m_failed = 0; // slides
    bool m_hasThemeFailed = false;
    bool m_isPreparing = false; // the slide that is being beautified

    std::unique_ptr<theme::KxApplyTheme> m_themeApplier;
    std::unique_ptr<theme::KxThemeReplaceDoc> m_themeReplacer;
    std::unique_ptr<beautify_ai_recognize::IRecognizeMarkingTag> m_recognizer;
    std::unique_ptr<KxPandoBeautifySingleSlideService> m_service;
    std::unique_ptr<slide_theme::ThemeLocker> m_saving;
    std::unique_ptr<KUndoTransactionGuard> m_undoGuard;
    QPointer<KLoadingToast> m_toast;
};
