// "Colours" in the ribbon: a drop-down with the colour schemes for the deck.
#pragma once

#include "zenpando/theme/colorsfonts/schemegallery.h"

#include <QElapsedTimer>

class KxThemeColorsBeautifyJsApi;

class KxThemeColorsBeautifyCommand : public SchemeGalleryCommand
{
    Q_OBJECT

public:
    KxThemeColorsBeautifyCommand(KMainWindow* window, QObject* parent);

    QString customTip() const override;

protected:
    QWidget* createContentWidget(QWidget* parent) override;
};

// Without its online page it shows the one that came with the module, which has the user's own schemes.
class KxThemeColorsBeautifyWebDialog : public SchemeGalleryPage
{
    Q_OBJECT

public:
    KxThemeColorsBeautifyWebDialog(KCommand* command, QWidget* parent);

    QSize sizeHint() const override;

signals:
    void beautifyWebDialogHide();

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    QWidget* createWaitingWidget() override;
    void loadErrorPage() override;
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;

private:
    KxThemeColorsBeautifyJsApi* colorsApi() const;
    void reloadOnlinePage();

    QString m_pageType = QStringLiteral("online");
    QElapsedTimer m_shown; // invalid while it is hidden
};
