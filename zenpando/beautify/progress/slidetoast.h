// A small modal bar over the slide, in the look that all such bars share. It stays centred where it was placed, or
// dragged to, while its width changes, and deletes itself when closed.
#pragma once

#include "host/shell/widgets/klitewidget.h"

#include <optional>

class KxView;

class SlideToast : public KLiteDialog
{
    Q_OBJECT
    Q_PROPERTY(int toastWidth READ width WRITE setFixedWidth)

public:
    static constexpr double usualPlace = 0.2; // of the slide's height, from its top

    explicit SlideToast(QWidget* parent, double placeInView = usualPlace);

protected:
    enum class Look { Work, Warning, Failure };
    void applyLook(Look look);

    // Of the bar's class in the skin, or of the class for one of its parts.
    static QString themeClassName(const char* part = nullptr);
    static int hint(const char* part, const QString& entry, int otherwise); // not yet scaled for the screen

    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void showEvent(QShowEvent* event) override;

private:
    const double m_placeInView;
    const QPointer<KxView> m_view;
    KLiteShadowBorder* m_shadow;
    Look m_look = Look::Work;
    std::optional<QPoint> m_centre; // on the screen, once it has been placed
};
