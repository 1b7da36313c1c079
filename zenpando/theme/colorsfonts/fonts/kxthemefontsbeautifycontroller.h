// Gives a deck the pair of fonts that a page has chosen: shows it on the slide on the screen, with a toast that offers
// to apply it, or applies it at once. Fonts that the machine lacks are fetched first.
#pragma once

#include "zenpando/theme/colorsfonts/fonts/fontaddresses.h"
#include "zenpando/theme/colorsfonts/schemecontroller.h"

#include <QElapsedTimer>

class KFontAssistant;
class KxBeautifyToastWidget;
class KxUnitedFontProgressDialog;

class KxThemeFontsBeautifyController : public SchemeController
{
    Q_OBJECT

public:
    explicit KxThemeFontsBeautifyController(QObject* parent = nullptr);
    ~KxThemeFontsBeautifyController() override;

    // The parameters are the page's: "method" "ChangeFont", "font", a font scheme, "applySelectSlide", and "points" for
    // reports.
    HRESULT preview(const QVariantMap& parameters);
    HRESULT apply(const QVariantMap& parameters) override;
    void setReplaceAllText(bool replaces) { m_replaceAllText = replaces; } // also what has a face of its own
    void endPreview();                                                     // with its toast; nothing during an apply
    void cancelApply() override;

signals:
    void previewLeaves();  // for another slide
    void previewStopped(); // by its toast; whoever shows the slide takes it away and calls endPreview
    void fontsProgress(int groupId, int percent);
    void fontsReady(int groupId);
    void fontsFailed(int groupId);

protected:
    HRESULT changeDesigns() override;
    void onSlideFinished(int slideIndex, int status) override;

private:
    HRESULT begin();
    void fetchFonts();
    void onFontsEnded(int groupId, bool areThere);
    void changeSlides();
    HRESULT changeOnlyDesigns();
    int groupId() const;
    bool isForSelectedSlides() const;
    QVariantMap commandParameters() const;

    KxBeautifyToastWidget* toast();
    void showLoading();
    void onPreviewFinished(const QImage& slide);
    void showPreviewFailed();
    void onStopClicked();
    void onApplyClicked();
    void onRetryClicked();
    void onSlideWanted(int by);
    void previewAgain();

    void showProgress();
    void onApplyFailed();
    void dropFetches();

    QVariantMap m_parameters; // of the present or the last run
    bool m_replaceAllText = true;
    std::vector<int> m_slides;   // of an apply
    QVector<int> m_chosenSlides; // that the user had selected, while he looks at others
    std::unique_ptr<FontAddresses> m_addresses;
    bool m_awaitsFonts = false;
    int m_fetch = 0; // what earlier ones have queued does nothing
    QPointer<KxBeautifyToastWidget> m_toast;
    QPointer<KxUnitedFontProgressDialog> m_progress;
    QElapsedTimer m_loading; // since the preview was asked for
};
