// The windows of the colour schemes: all of them, and two that make new ones, of chosen colours or of a picture's. Each
// is made when it is first needed, keeps its page, and is hidden when it is closed.
#pragma once

#include "zenpando/theme/colorsfonts/colors/kxthemecolorsbeautifyjsapi.h"
#include "zenpando/web/kxquarxnewurlcachedwidget.h"

// The arguments come from the page that opens them: "entrance", and a hand-over for the new page. Each does nothing
// without a main window.
void showMoreThemeColorWidget(const QVariantMap& arguments);
void showSelectColorWidget(const QVariantMap& arguments, QWidget* opener);
void showPictureColorWidget(const QVariantMap& arguments, QWidget* opener);

class KxThemeColorWidget : public KxQuarxNewUrlCachedWidget
{
    Q_OBJECT

public:
    KxThemeColorWidget(QWidget* parent, const QString& name, const QString& entrance);

    void showWith(const QVariantMap& arguments);

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    virtual KxThemeColorsBeautifyJsApi* makeColorsApi();
    void hideEvent(QHideEvent* event) override;

private:
    QVariant m_entrance;
};

// One that makes schemes. Back is the window of all schemes, when that has opened it.
class KxGetColorWidget : public KxThemeColorWidget
{
    Q_OBJECT

public:
    KxGetColorWidget(QWidget* parent, const QString& name, const QString& entrance, const QString& title);

    void openFrom(QWidget* opener, const QVariantMap& arguments);
    void closeAndBackToLastWidget();
    void closeWidget();

protected:
    QWidget* createWaitingWidget() override;

private:
    QString m_title;
    QPointer<QWidget> m_backTarget;
};

class KxSelectColorWidget : public KxGetColorWidget
{
    Q_OBJECT

public:
    using KxGetColorWidget::KxGetColorWidget;

protected:
    KxThemeColorsBeautifyJsApi* makeColorsApi() override;
};

class KxGetPictureColorWidget : public KxGetColorWidget
{
    Q_OBJECT

public:
    using KxGetColorWidget::KxGetColorWidget;

protected:
    KxThemeColorsBeautifyJsApi* makeColorsApi() override;
};

class KxGenerateColorAbstractJsApi : public KxThemeColorsBeautifyJsApi
{
    Q_OBJECT

public:
    using KxThemeColorsBeautifyJsApi::KxThemeColorsBeautifyJsApi;

public slots:
    void closeAndBackToLastWidget(KxWebViewJSContext& context);
    void closeWidget(KxWebViewJSContext& context);
};

class KxSelectColorJsApi : public KxGenerateColorAbstractJsApi
{
    Q_OBJECT

public:
    using KxGenerateColorAbstractJsApi::KxGenerateColorAbstractJsApi;

public slots:
    void getSelectColor(KxWebViewJSContext& context); // see KxColorSelector; the answer comes when the palette closes
};
