// What galleries of colours are made of.
#pragma once

#include "host/shell/widgets/kgallerymodel.h"

#include <QColor>

class KxColorItem : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    KxColorItem(const QColor& color, const QString& tip, Span span = Span::InLine);

    const QColor& color() const { return m_color; }

    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    QString tip() const override { return m_tip; }
    Span span() const override { return m_span; }

private:
    QColor m_color;
    QString m_tip;
    Span m_span;
};

// A line of text: the title of those below it, or something to choose.
class KGalleryTextItem : public KGalleryModelAbstractItem
{
    Q_OBJECT

public:
    enum class Role { Title, Action };
    KGalleryTextItem(const QString& text, Role role);

    QSize itemSize() const override;
    void drawItem(QPainter& painter, const QRect& rect, bool isHovered) const override;
    bool isEnabled() const override { return m_role == Role::Action; }
    Span span() const override { return Span::WholeLine; }

private:
    QString m_text;
    Role m_role;
};
