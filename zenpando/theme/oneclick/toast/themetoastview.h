// A row of labels and buttons inside the bar, which fade in and out together.
#pragma once

#include <QWidget>

class KLiteButton;
class KLiteLabel;
class QAbstractAnimation;

namespace slide_theme
{

class ThemeToastView : public QWidget
{
public:
    using QWidget::QWidget;

    void resetOpacity();
    void setButtonsEnabled(bool enabled);
    // New ones, for a group to take over.
    QAbstractAnimation* fadeInAnimation() { return fade(0, 1); }
    QAbstractAnimation* fadeOutAnimation() { return fade(1, 0); }

protected:
    // The suffix is that of the class in the skin.
    KLiteLabel* makeLabel(const char* suffix, const QString& text = {});
    KLiteButton* makeButton(const char* suffix, const QString& text, const QIcon& icon);

private:
    QAbstractAnimation* fade(double from, double to);
};

} // namespace slide_theme
