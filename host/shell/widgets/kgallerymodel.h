// What a gallery shows: tiles that paint themselves.
#pragma once

#include <QList>
#include <QObject>
#include <QSize>

class QPainter;
class QRect;

class KGalleryModelAbstractItem : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual QSize itemSize() const = 0; // pixels
    virtual void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const = 0;
    virtual QString tip() const { return {}; }
    virtual bool isEnabled() const { return true; }

    // Where galleries have several lines.
    enum class Span { InLine, StartsLine, WholeLine };
    virtual Span span() const { return Span::InLine; }
};

class KGalleryAbstractModel : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual bool prepareItems() { return true; } // each gallery calls it before it shows anything
    int count() const { return m_items.size(); }
    KGalleryModelAbstractItem* element(int index) const { return m_items.value(index); } // null outside
    void addElement(KGalleryModelAbstractItem* item);                                    // becomes a child
    void update() { emit changed(); }

signals:
    void changed();
    void indexClicked(int index);
    void indexHovered(int index); // -1: none any more

private:
    QList<KGalleryModelAbstractItem*> m_items;
};
