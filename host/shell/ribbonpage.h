// The groups of buttons of one ribbon tab. When the window gets narrow the groups shrink, the last one first: small
// buttons lose their texts, then large ones become small.
#pragma once

#include <QWidget>

#include <vector>

class KGalleryInline;
class KToolButton;

class RibbonGroup : public QWidget
{
    Q_OBJECT

public:
    enum Size {
        Large, // the icon above the text, as high as the ribbon
        Row,   // icon and text; two of them stand in one column
        Icon   // the icon alone, in two rows
    };
    using QWidget::QWidget;

    void add(KToolButton* button, Size size);
    void setStrip(KGalleryInline* strip); // stands before the buttons, and shows fewer tiles at each level

    static constexpr int SmallestLevel = 2;
    static constexpr int SmallestStripLevel = 3;
    int level() const { return m_level; }
    void setLevel(int level, int stripLevel); // 0 as designed; sets the group's own size, too
    bool hasStrip() const { return m_strip; }
    bool isEmpty() const { return m_empty; } // no button can be seen

signals:
    void buttonsChanged();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    struct Entry {
        KToolButton* button;
        Size size;
    };
    Size sizeOf(const Entry& entry) const; // at this level

    std::vector<Entry> m_buttons;
    KGalleryInline* m_strip = nullptr;
    int m_level = 0;
    int m_stripLevel = 0;
    bool m_empty = true;
    bool m_arranging = false;
};

class RibbonPage : public QWidget
{
    Q_OBJECT

public:
    using QWidget::QWidget;

    void add(RibbonGroup* group);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return {0, sizeHint().height()}; }

protected:
    void resizeEvent(QResizeEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void arrange();
    int neededWidth() const;

    std::vector<RibbonGroup*> m_groups;
};
