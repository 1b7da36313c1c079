// The palette that a page opens to have a colour chosen: the document's own with their tints, recent ones, some usual
// ones, and the ways to any other.
#pragma once

#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/kscrollgalleryview.h"

#include <QColor>
#include <QVariantMap>

#include <functional>

class KxColorSelector : public KPopupWidget
{
    Q_OBJECT

public:
    // "rgb", a name or "transparent"; "themeIndex" and "themeRow" of a theme colour; "noFillText" for a choice of none;
    // "x" and "y", the place in the parent. The answer comes once, after it has closed: "rgb", "select" (has the user
    // chosen?), "noFill", "colorPos", and for theme colours "themeIndex" and "themeRow".
    using Answer = std::function<void(const QVariantMap& chosen)>;
    static void open(QWidget* parent, const QVariantMap& arguments, const Answer& answer);

private:
    enum class Kind { Title, Color, NoFill, MoreColors, ScreenColor };
    struct Entry {
        Kind kind;
        QColor color;
        int position = -1;   // as pages count them
        int themeIndex = -1; // of theme colours
        int themeRow = -1;
    };
    struct Choice {
        QColor color;
        int themeIndex = -1;
        int themeRow = -1;
        bool isNoFill = false;
        bool isMade = false;
    };

    KxColorSelector(QWidget* parent, const QVariantMap& arguments, Answer answer);

    void fill(const QString& noFillText);
    void add(KGalleryModelAbstractItem* item, const Entry& entry);
    void addColors(const char* title, const QVector<QColor>& colors, int firstPosition, const QStringList& tips = {});
    int matchingEntry() const;
    QPoint placeFor(const QVariantMap& arguments) const;
    void onIndexClicked(int index);
    void takeOtherColor(const QColor& color);
    void tellAnswer();

    KGalleryAbstractModel* m_model;
    QPointer<KScrollGalleryView> m_view;
    QVector<Entry> m_entries;
    Choice m_choice;
    int m_current = -1;
    bool m_wantsScreenColor = false;
    Answer m_answer;
};
