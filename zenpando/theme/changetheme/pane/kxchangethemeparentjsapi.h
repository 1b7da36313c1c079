// The page API of the pane. Each tab has one of its own behind it; "commandType" says which is meant.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KxThemeColorsBeautifyJsApi;
class KxThemeFontsBeautifyJsApi;
class KxThemeJsApi;

enum ThemePaneTab { ThemesTab = 0, ColorsTab = 1, FontsTab = 2 }; // the values come from the page

class KxChangeThemeParentJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    KxChangeThemeParentJsApi(KxWebViewContainer* container, QWidget* pageWidget);

    KxThemeJsApi* themeJsApi() const { return m_themeJsApi; }

public slots:
    void apply(KxWebViewJSContext& context);
    void showSeparateWidget(KxWebViewJSContext& context);
    void webLoadFinish(KxWebViewJSContext& context);
    void switchThemeWidget(KxWebViewJSContext& context); // "widgetType": the tab
    void getEntrance(KxWebViewJSContext& context);
    void getAutoDisplayData(KxWebViewJSContext& context);
    void getDocumentData(KxWebViewJSContext& context); // "preview_id": the theme of the slide on the screen

    // Those of the colours' and the fonts' tabs.
    void preview(KxWebViewJSContext& context);
    void stopPreview(KxWebViewJSContext& context);
    void changeBeautifyMode(KxWebViewJSContext& context);
    void getThemeColorSwitchData(KxWebViewJSContext& context);
    void setThemeColorSwitchData(KxWebViewJSContext& context);
    void isShowGuideWidget(KxWebViewJSContext& context);
    void notShowGuideWidget(KxWebViewJSContext& context);
    void showMoreThemeColor(KxWebViewJSContext& context);
    void showSelectColorDialog(KxWebViewJSContext& context);
    void showPictureColorDialog(KxWebViewJSContext& context);
    void getFontSwitchData(KxWebViewJSContext& context);
    void setFontSwitchData(KxWebViewJSContext& context);

    // Those of the themes' tab.
    void getSlidePageCount(KxWebViewJSContext& context);
    void getRecommendData(KxWebViewJSContext& context);
    void enableOneKeyApply(KxWebViewJSContext& context);
    void OneKeyApply(KxWebViewJSContext& context);
    void convertSelectPres(KxWebViewJSContext& context);
    void openCloudDoc(KxWebViewJSContext& context);
    void deleteCloudDoc(KxWebViewJSContext& context);

signals:
    void closeSideWidget();
    void switchThemeWidget(int tab);

protected:
    bool event(QEvent* event) override;

private:
    void tellViewKind();

    KxThemeJsApi* m_themeJsApi;
    KxThemeColorsBeautifyJsApi* m_colorsJsApi;
    KxThemeFontsBeautifyJsApi* m_fontsJsApi;
    bool m_pageLoaded = false;
    bool m_normalView = true; // as the page knows it
};
